// What the signs of the storage box's skin say.

import type { Signs } from "../../shared/signs";
import { bagSign } from "../kit/signs";
import { storagePlaces as at } from "./geometry";

// biome-ignore format: a sign a line
export const storageSigns: Signs = {
  "storage/window": [
    [0, 0, 578, 1024],
    ["คลังเก็บของ", 166, 2, 150, 58],
    bagSign(at.bag),
  ],
  "storage/key1": "กุญแจที่ใช้แล้ว: เปิดช่องคลังเพิ่ม",
  "storage/key2": "กุญแจที่ใช้แล้ว: เปิดช่องคลังเพิ่ม",
  "storage/key3": "กุญแจที่ใช้แล้ว: เปิดช่องคลังเพิ่ม",
  "storage/key4": "กุญแจที่ใช้แล้ว: เปิดช่องคลังเพิ่ม",
  "storage/key5": "กุญแจที่ใช้แล้ว: เปิดช่องคลังเพิ่ม",
};
