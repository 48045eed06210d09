// What an item's code, name and meta tell the player: rarity, grade, binding, sockets, what it may be used for.
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import type { ItemRecord, ItemTable } from "../static-data";
import { GearSlots, isSlotCode } from "./items";

export type Rarity = 1 | 2 | 3;

export function itemRarity(code: string, item: ItemRecord | null | undefined): Rarity {
  const name = item?.name ?? "";
  const price = Math.abs(item?.price ?? 0);
  if (code.startsWith("o_")) return 3;
  if (isSlotCode(code, GearSlots)) return / R$|^G\.|^God /.test(name) || (item?.lv ?? 0) >= 60 ? 3 : 2;
  if (code.startsWith("p_")) return name.startsWith("S.") || price >= 3000 ? 3 : 2;
  if (code.startsWith("k_")) return 1;
  if (/^[rsn]_/.test(code)) return 2;
  return price >= 5000 ? 3 : price >= 500 ? 2 : 1;
}

export const RarityLabels: Readonly<Record<Rarity, string>> = {
  1: translate("★ ธรรมดา"),
  2: translate("★★ หายาก"),
  3: translate("★★★ หายากมาก"),
};

export type ItemGrade = "God" | "G." | "R" | "V";

export function itemGrade(name: string): ItemGrade | null {
  if (/^God\b/.test(name)) return "God";
  if (name.startsWith("G.")) return "G.";
  if (name.endsWith(" R")) return "R";
  return name.endsWith(" V") ? "V" : null;
}

export const GradeLabels: Readonly<Record<ItemGrade, string>> = {
  God: "God",
  "G.": "G. (Grand)",
  R: "R",
  V: "V",
};

/** Why an item is bound to the account, by its meta's bindWhy; an unlisted value shows the first. */
export const BindReasonTexts: readonly string[] = [
  translate("ได้จาก Item Mall หรือรางวัล"),
  translate("ซื้อจาก Item Mall"),
  translate("ซื้อด้วย Jil จากร้าน NPC"),
  translate("เป็นรางวัลกิจกรรม"),
  translate("สร้างหรืออัปเกรดด้วยวัตถุดิบที่ผูกไอดี"),
  translate("หลอมค่าสเตตัสด้วยวัตถุดิบที่ผูกไอดี (Reslot ล้างค่าแล้วปลดการผูก)"),
  translate("เพิ่มช่องหลอมด้วยวัตถุดิบที่ผูกไอดี"),
  translate("Replica กับไอเทมหรือวัตถุดิบที่ผูกไอดี"),
  translate("ได้จากกล่องหรือฉลากที่ผูกไอดี"),
  translate("แลกหรือส่งมอบด้วยไอเทมที่ผูกไอดี (เคาน์เตอร์แลกของ เควสรายวัน เควส)"),
];

export interface Socket {
  replica: boolean;
  /** 1 a coin, 2 a random roll, anything else a Replica. */
  kind: number;
  tier: number;
  /** A stat's place in StatKeys. */
  stat: number;
  value: number;
}

export const decodeSocket = (n: number): Socket => ({
  replica: n >= 1_000_000,
  kind: Math.floor(n / 100_000) % 10,
  tier: Math.floor(n / 10_000) % 10,
  stat: Math.floor(n / 1000) % 10,
  value: n % 1000,
});

/** The most currency items used in one action. */
export const maxCurrencyUse = 99;

export const isCurrencyItem = (code: string): boolean => /^f_(gld|jil|exp|arp)\d$/.test(code);

let questItemCodes: readonly string[] = [];

/** Takes the server's list of quest items; anything that is no list leaves the old one. */
export function setQuestItemCodes(list: unknown): void {
  if (Array.isArray(list)) questItemCodes = list.map(String);
}

/** A listed code, or one followed by digits only. */
export const isQuestItem = (code: string): boolean =>
  questItemCodes.some((listed) => code.startsWith(listed) && /^\d*$/.test(code.slice(listed.length)));

/** Added to a quest item's description. */
export const questItemNote = translate("ของเควส: ขาย ลงตลาด เทรด หรือส่งให้ผู้เล่นอื่นไม่ได้");

/** What one piece of a currency item is worth: the number after the "+" of its name, 0 without one. */
export const currencyAmount = (item: ItemRecord | null | undefined): number =>
  Number(/\+\s*(\d[\d,]*)/.exec(item?.name ?? "")?.[1]?.replaceAll(",", "") ?? 0);

/** An item's name, or its code when the data doesn't know it. */
export const itemName = (items: ItemTable, code: string): string => ownValue(items, code)?.name || code;

/** Gear or a pet: a piece that is worn, and that remembers by whom. */
export const isEquipmentCode = (code: string): boolean => isSlotCode(code, [...GearSlots, "p"]);

/** Using these takes nothing away, so a lock doesn't hold them. */
export const isUsableLocked = (code: string): boolean => code.startsWith("o_") || code === "f_rod1";

/** The mirrors, each with the first and the last face that it may give. */
export const faceRanges: ReadonlyMap<string, readonly [first: number, last: number]> = new Map([
  ["f_rfc1", [0, 9]],
  ["f_rfc2", [10, 19]],
  ["f_rfc3", [20, 22]],
]);
