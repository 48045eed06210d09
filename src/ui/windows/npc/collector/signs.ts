// What the signs say on the skins of the collector and of the pet shop.
import type { TextKey } from "../../../../core/text";
import type { NamedArea, Signs } from "../../shared/signs";
import { bagSign, purseSigns } from "../kit/signs";
import { tradeMoney, tradePlaces, trainingPlaces } from "./geometry";

const [, rowY] = tradePlaces.row;

const common: readonly NamedArea[] = [
  ...purseSigns(tradeMoney, 0),
  ["สิ่งที่จะได้", tradePlaces.product[0], rowY - 30, 80, 30],
  ["สิ่งที่ต้องให้", tradePlaces.material[0], rowY - 30, 80, 30],
  bagSign(tradePlaces.bag),
];

// biome-ignore format: a sign a line
export const collectorSigns: Signs = {
  "collector/collectorwindow": [
    [300, 0, 550, 1024],
    ["ร้านแลกของ", 464, 6, 232, 32],
    ...common,
  ],
  "petshop/window_petshop": [
    [300, 0, 550, 1024],
    ["ร้านขายสัตว์เลี้ยง", 464, 2, 340, 34],
    ...common,
  ],
  "petshop/window_petupgrade": [
    trainingPlaces.panel,
    ["หลังฝึก", 390, 512, 56, 36],
  ],
};

export const tradeTabNames: Readonly<Record<string, TextKey>> = {
  item: "ไอเทม",
  equipment: "อุปกรณ์สวมใส่",
  coin: "เหรียญ",
  trade: "แลกสัตว์เลี้ยง",
  upgrade: "อัปเกรดสัตว์เลี้ยง",
};
