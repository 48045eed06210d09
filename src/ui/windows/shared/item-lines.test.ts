import { expect, test } from "vitest";
import { hearServerTime, wallTime } from "../../../core/clock";
import { parseItemMeta } from "../../../game/rules/items/items";
import type { PrizeRow } from "../../../game/rules/items/prize-odds";
import { itemNoteLines, prizeOddsLines } from "./item-lines";

const notes = (code: string, meta: string) =>
  itemNoteLines(code, parseItemMeta(meta), 11, { stats: { atk: 7 } });

test("a forged weapon tells of its sockets, of those without details first, and of what they add", () => {
  expect(notes("w_wlf2", "a9%l3%r-5%o12%j1120009")).toEqual([
    "ช่องหลอม ●●●○○ (3/5)",
    [
      "รายละเอียดช่อง",
      "ช่อง 1-2: ไม่ทราบรายละเอียด (ของก่อนอัปเดต)",
      "ช่อง 3: ATK +9 (เหรียญ ATK ขั้น 2) · Replica",
      "ว่าง 2 ช่อง",
    ].join("\n"),
    "ค่าพื้นฐาน + จากช่อง: ATK 7 +9 (Replica +9)",
    expect.stringMatching(/^U: /),
  ]);
});

test("only a piece that is known to be plain is called new", () => {
  const lines = [null, undefined].map((meta) => itemNoteLines("w_wlf2", meta, 11, {}));
  expect(lines).toEqual([["ไม่มีช่องหลอม", "ใหม่: ยังไม่มีใครสวม"], []]);
});

test.each([
  [-5, /^หมดอายุแล้ว$/],
  [30, /อีก 1 นาที/],
  [5400, /อีก 1 ชม/],
  [200_000, /อีก 2 วัน/],
])("an end in %i seconds", (seconds, text) => {
  expect(notes("f_hpp1", `x${Math.round(wallTime() / 1000) + seconds}`)).toEqual([
    expect.stringMatching(text),
  ]);
});

test("an end is told by the server's clock and in its time zone", () => {
  const noon = Date.UTC(2030, 5, 1, 5) / 1000;
  hearServerTime(1000 * (noon - 7260));
  expect(notes("f_hpp1", `x${noon}`)).toEqual([expect.stringMatching(/12:00.*อีก 2 ชม/)]);
  hearServerTime(wallTime());
});

test("a box lists twelve prizes and counts the rest", () => {
  const rows: PrizeRow[] = [["gil", 5000, 250], ...new Array<PrizeRow>(14).fill(["f_hpp1", 3, 700])];
  const lines = prizeOddsLines("f_box1", { f_box1: { rows, n: 15 } }, { f_hpp1: { name: "Juice" } }).split(
    "\n",
  );
  expect(lines.slice(1, 3)).toEqual(["5,000 Gil  2.50%", "Juice x3  7%"]);
  expect(lines.slice(13)).toEqual(["... และอีก 3 อย่าง (แต่ละอย่าง 2.50%)"]);
});
