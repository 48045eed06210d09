// What the signs of the bank's skin say.

import type { Signs } from "../../shared/signs";
import { bagSign, purseSigns } from "../kit/signs";
import { bankPlaces as at, bankMoney } from "./geometry";

const [barX, barY, barWidth, barHeight] = at.sellBar;

// biome-ignore format: a sign a line
export const bankSigns: Signs = {
  "bank/bankwindow": [
    [300, 0, 550, 1024],
    ["ธนาคาร", 464, 2, 340, 34],
    ...purseSigns(bankMoney, 0),
    ["ซื้อทองแท่งเล็ก: 10,000 Gil บวกเท่านี้", at.asked[0] - 140, at.asked[1] - 46, 186, 98],
    ["ขายทองแท่งเล็ก: 10,000 Gil บวกเท่านี้", at.paid[0] - 140, at.paid[1] - 46, 186, 98],
    ["ทองแท่ง", 390, 268, 200, 28],
    ["ซื้อทองแท่ง", barX, barY, barWidth, 40],
    bagSign(at.bag),
  ],
  "bank/sellbar": [
    [barX, barY, barWidth, barHeight],
    ["ขายทองแท่ง", barX, barY, barWidth, 40],
  ],
};
