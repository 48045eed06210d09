// What the signs of the shop's skin say.

import type { Signs } from "../../shared/signs";
import { purseSigns } from "../kit/signs";
import { shopPlaces as at, shopMoney } from "./geometry";

// biome-ignore format: a sign a line
export const shopSigns: Signs = {
  "shop/window": [
    [74, 0, 950, 1024],
    ["ร้านค้า", 244, 2, 226, 58],
    ...purseSigns(shopMoney),
    ["ไอเทม", at.rowName[0], 102, 60, 28],
    ["ราคา", at.rowPrice[0], 102, at.rowPrice[2], 28],
  ],
  "shop/rankshop_top": [
    at.rankTop,
    ["RP ของคุณ", at.rankTop[0] + 8, 8, 178, 60],
    ["ยศของคุณ", at.rankTop[0] + 224, 8, 62, 60],
  ],
  "shop/ranktoolow": "ยศยังไม่ถึง",
};
