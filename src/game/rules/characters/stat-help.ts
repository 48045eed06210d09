// What the eight stats are called in the game's windows, and what each of them does.
import { ownValue } from "../../../core/read";
import { englishOn } from "../../../core/text";
import type { StatKey } from "./characters";

/** The short names, which are the same in every language. */
export const StatMarks: Readonly<Record<StatKey, string>> = {
  atk: "ATK",
  def: "DEF",
  agi: "AGI",
  vit: "VIT",
  mag: "INT",
  cha: "CHA",
  tal: "TAL",
  lck: "LCK",
};

/** What a piece adds: "ATK +4  INT +2". */
export const statAdditions = (stats: Readonly<Record<string, number>> = {}): string =>
  Object.entries(stats)
    .filter(([, value]) => value)
    .map(([key, value]) => `${ownValue(StatMarks, key) ?? key.toUpperCase()} ${value > 0 ? "+" : ""}${value}`)
    .join("  ");

const helpTexts: Readonly<Record<StatKey, readonly [thai: string, english: string]>> = {
  atk: ["พลังการโจมตีพื้นฐาน ใช้ในการคำนวนพลังการโจมตีปกติ", "Attack power is use to calculate the power of attack."],
  def: ["พลังป้องกัน ลดค่าความเสียหายทั้งหมดและเพิ่ม Max Ko", "Defensive power reduced damages and increase Max Ko."],
  agi: [
    "พลังความเร็วในการวิ่ง และลดเวลา cooldown ของสกิล",
    "Speed power increase movement speed and decrease skill's cooldown time.",
  ],
  vit: ["พลังชีวิต เพิ่มค่าเต็ม MHP", "Hit point increase max HP"],
  mag: [
    "พลังเวทมนตร์ เพิ่มค่าเต็มและพลังการฟื้น MP และความเร็วในการร่ายเวทมนตร์",
    "Magic power increase max MP and casting speed.",
  ],
  cha: [
    "พลังเสน่ห์ เพิ่มหรือลดความยาวของการติดค่าสถานะต่างๆ",
    "Charm increase or decrease duration of any positive or negative status.",
  ],
  tal: [
    "พลังพรสวรรค์ เพิ่มพลังของท่าสกิลและเวทมนตร์ต่างๆขึ้น 2% และเพิ่ม MSP",
    "Talent increase power of skills and magics also increase mSP.",
  ],
  lck: [
    "พลังความโชคดี สุ่มเพิ่มพลังต่างๆทั้งหมดและเพิ่มโอกาสโจมตีคริติคัล",
    "Luck randomly increase other status and increase chance of critical strike.",
  ],
};

export const statHelp = (stat: StatKey): string => helpTexts[stat][englishOn ? 1 : 0];
