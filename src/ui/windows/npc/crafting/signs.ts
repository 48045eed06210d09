// What the signs of the crafting stations' skins say.
import type { TextKey } from "../../../../core/text";
import type { Signs } from "../../shared/signs";
import { purseSigns } from "../kit/signs";
import { craftPlaces as at, craftMoney } from "./geometry";

const station = (title: TextKey, luck: TextKey): Signs[string] => [
  [74, 0, 950, 1024],
  [title, 250, 2, 320, 58],
  ...purseSigns(craftMoney),
  ["สูตรทั้งหมด", 188, 106, 70, 32],
  [luck, at.luck[0], at.luck[1], at.luck[2], 66],
  ["โอกาสสำเร็จ", 780, at.chance[1] - 6, 150, 40],
];

// biome-ignore format: a sign a line
export const craftingSigns: Signs = {
  "compound/blacksmithwindow": station("ช่างตีเหล็ก", "โชคที่ซื้อเพิ่มด้วย Jil"),
  "compound/bistrowindow":     station("ร้านอาหาร", "โชคที่ซื้อเพิ่มด้วย Gil"),
  "compound/alchemistwindow":  station("ห้องแล็บนักเล่นแร่", "โชคที่ซื้อเพิ่มด้วย Gil"),
  "compound/workshopwindow":   station("ห้องแล็บวิศวกร", "โชคที่ซื้อเพิ่มด้วย Gil"),
  "compound/drop": "ชิ้นที่จะหลอม",
  "compound/replica": "ชิ้นที่จะคัดลอก",
  "compound/success": "สำเร็จ!",
  "compound/fail": "ไม่สำเร็จ",
};

/** By the buttons' pictures. */
export const makeNames = {
  compound: "หลอมไอเทม",
  cook: "ทำอาหาร",
  mix: "ผสมยา",
  workshop: "ประดิษฐ์",
} as const;

export const craftTabNames: Readonly<Record<string, TextKey>> = {
  weapon: "อาวุธ",
  armor: "ชุด",
  accessory: "เครื่องประดับ",
  material: "วัตถุดิบ",
  special: "งานช่องหลอม",
  food: "อาหาร",
  drink: "เครื่องดื่ม",
  dessert: "ของหวาน",
};
