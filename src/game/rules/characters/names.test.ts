import { expect, it } from "vitest";
import { checkCharacterName, looksLikeStaffName } from "./names";

const empty = "กรุณาตั้งชื่อ";
const badCharacters = "ชื่อมีตัวอักษรที่ใช้ไม่ได้ (ใช้ได้เฉพาะไทย อังกฤษ ตัวเลข และ _ ไม่เว้นวรรค)";
const badLength = "ชื่อต้องยาว 2-15 ตัวอักษร";
const staffLike = "ชื่อนี้คล้ายทีมงาน/ผู้ดูแลเกม ใช้ไม่ได้";

it.each([
  ["  Mimi_7 ", null],
  ["   ", empty],
  ["A", badLength],
  ["A".repeat(15), null],
  ["A".repeat(16), badLength],
  ["ก\u0e34".repeat(15), null], // marks don't count
  ["ก\u0e34\u0e48".repeat(15), badCharacters], // but 45 code units are too many
  ["Mi mi", badCharacters],
  ["สม๏ชาย", badCharacters],
  ["ก\u0e48\u0e49า", badCharacters], // two tone marks
  ["เ\u0e48ก", badCharacters], // a tone mark on a leading vowel
  ["น้ำใจ", null],
  ["GM_Tom", staffLike],
])("judges the name %j", (name, verdict) => {
  expect(checkCharacterName(name)).toBe(verdict);
});

it("lets staff have staff names, by the other rules", () => {
  expect(checkCharacterName("GM_Tom", { staffOk: true })).toBeNull();
  expect(checkCharacterName("GM Tom", { staffOk: true })).toBe(badCharacters);
});

it.each([
  "xXAdminXx",
  "Moderat0r",
  "Sysop99",
  "TomGM",
  "adrnin",
  "0fficial",
  "สตาฟใจดี",
  "แอด\u0e48มิน",
  "จีเอ็ม1",
])("takes %s for a staff name", (name) => expect(looksLikeStaffName(name)).toBe(true));

it.each(["gmail", "ad1min", "Modest", "มุสตาฟา", "Wolfgang"])("leaves %s alone", (name) =>
  expect(looksLikeStaffName(name)).toBe(false),
);
