// What the signs of the ice mixer say.
import type { Signs } from "../../shared/signs";
import { mixerPlaces as at } from "./geometry";

// biome-ignore format: a sign a line
export const mixerSigns: Signs = {
  "icemixer/icemixerwindow": [
    at.background,
    ["เครื่องผสมน้ำแข็ง", 140, 168, 290, 56],
    ["ราคาหมุนหนึ่งครั้ง (Jil)", 200, 736, 130, 34],
  ],
  "icemixer/helpbar": "หมุนเป็นวงกลม",
  "icemixer/icemixercomplete": "ผสมเสร็จแล้ว!",
};
