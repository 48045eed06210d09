// What the signs of the guild window's skin say.

import type { TextKey } from "../../../../core/text";
import type { NamedArea, Signs } from "../../shared/signs";
import { purseSigns } from "../kit/signs";
import { guildPlaces as at, guildMoney, registerPlaces, summaryStep } from "./geometry";

const figures: readonly TextKey[] = [
  "จำนวนสมาชิก",
  "เลเวลรวม",
  "เงินกิลด์",
  "ความสำเร็จของกิลด์",
  "ไอเทมกิลด์",
  "กิลด์พันธมิตร",
];
const [sheetX, sheetY, sheetWidth] = registerPlaces.sheet;

// biome-ignore format: a sign a line
export const guildSigns: Signs = {
  "guildwindow/guildwindow": [
    [0, 0, 950, 1024],
    ["กิลด์", 236, 2, 270, 58],
    ...purseSigns(guildMoney),
    ...figures.map((name, i): NamedArea => [name, 186, at.value[1] + i * summaryStep, 312, 26]),
    ["บริจาค Gil ให้กิลด์", at.giving[0], at.giving[1], at.giving[2], 44],
  ],
  "guildwindow/register": [
    registerPlaces.sheet,
    ["ตั้งกิลด์ใหม่", sheetX, sheetY, sheetWidth, 56],
    ["พื้นหลังของตรา", registerPlaces.backgrounds[0], registerPlaces.backgrounds[1] - 34, 60, 30],
    ["ลายของตรา", registerPlaces.emblems[0], registerPlaces.emblems[1] - 36, 60, 30],
  ],
  "guildwindow/button_register_h": "ตั้งกิลด์ใหม่",
};

// biome-ignore format: a tab a line
export const guildTabs = [
  ["members",     "สมาชิกกิลด์"],
  ["achievement", "ความสำเร็จของกิลด์"],
  ["shop",        "ร้านของกิลด์"],
  ["recipe",      "บอสกิลด์"],
] as const;
