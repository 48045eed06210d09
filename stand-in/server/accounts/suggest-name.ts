// Names for players who can't think of one.
import { type Random, randomInt } from "../../../src/core/random";

const starts = {
  en: "Bram Clo Dun Ember Fern Hazel Juni Lark Maple Mossy Nettle Oak Pebble Quill Rowan Sorrel Tansy Willow".split(
    " ",
  ),
  th: "น้ำ ข้าว ต้น ใบ ดอก ปุย เมฆ ฟ้า ทราย หมอก ดาว ลม".split(" "),
};
const ends = {
  en: "bell brook by dale fen field kin ley low mere nook ry tail ton wick wyn".split(" "),
  th: "หวาน ปั้น ไม้ เตย แก้ว นุ่น ขาว ใส ทอง เช้า น้อย เย็น".split(" "),
};

/** The first made-up name that the test accepts; numbers come in when the plain ones are taken. */
export function suggestName(
  language: "en" | "th",
  random: Random,
  accepts: (name: string) => boolean,
): string | null {
  const pick = (list: readonly string[]): string => list[randomInt(0, list.length - 1, random)] ?? "";
  for (let i = 0; i < 200; i++) {
    const name = `${pick(starts[language])}${pick(ends[language])}${i < 40 ? "" : randomInt(2, 999, random)}`;
    if (accepts(name)) return name;
  }
  return null;
}
