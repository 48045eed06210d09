// What the signs of the stalls' skin say.

import type { Signs } from "../../shared/signs";
import { bagSign, purseSigns } from "../kit/signs";
import { stallPlaces as at, stallMoney } from "./geometry";

// biome-ignore format: a sign a line
export const stallSigns: Signs = {
  "mall/mallwindow": [
    [300, 0, 550, 1024],
    ["แผงขายของ", 464, 2, 340, 34],
    ...purseSigns(stallMoney, 0),
    bagSign(at.bag),
  ],
};
