// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from "vitest";

async function openPage(lang: string | null) {
  vi.stubGlobal("localStorage", { getItem: () => lang });
  vi.resetModules();
  const text = await import("./text");
  await text.loadTexts();
  return { ...text, ...(await import("./device")) };
}

beforeEach(() => vi.unstubAllGlobals());

it.each([null, "EN", "english", "", "th"])("speaks Thai when the choice is %j", async (lang) => {
  const { englishOn, translate } = await openPage(lang);
  expect(englishOn).toBe(false);
  expect(translate("โจมตี")).toBe("โจมตี");
});

it("speaks English by exact match, and Thai where there is none", async () => {
  const { translate, translateAny } = await openPage("en");
  expect(translate("โจมตี")).toBe("Attack");
  expect(translate("ต้องการ Lv.{lv}", { lv: 7 })).toBe("Requires Lv.7");
  expect(translateAny("โจมตี ")).toBe("โจมตี ");
  expect(translateAny("constructor")).toBe("constructor");
});

it("fills the placeholders it has values for", async () => {
  const { fillPlaceholders } = await openPage(null);
  const text = "{d} / {total} {a-b}";
  expect(fillPlaceholders(text)).toBe(text);
  expect(fillPlaceholders(text, { d: 1500, total: "$&" })).toBe("1500 / $& {a-b}");
  expect(fillPlaceholders("{d} {toString}", { d: 0 })).toBe("0 {toString}");
});

it.each([
  [null, "คลิกเพื่อใช้", "แตะเพื่อใช้"],
  ["en", "คลิกเพื่อใช้", "Tap to use"],
  ["en", "คลิกขวา: ใส่ชุดธรรมดาของเผ่า", "Right-click: wear your race's plain outfit"],
] as const)("tells whoever plays by finger to tap (%s, %s)", async (lang, key, text) => {
  const { setTouchUi, translate } = await openPage(lang);
  setTouchUi(true);
  expect(translate(key)).toBe(text);
});

it.each([
  [null, "คลิกเพื่อใช้", "เลือกเพื่อใช้"],
  ["en", "คลิกเพื่อใช้", "Select to use"],
  ["en", "คลิกขวา: ใส่ชุดธรรมดาของเผ่า", "X: wear your race's plain outfit"],
  ["en", "ขายในคลิกเดียว (ขายทั้งกองทันที)", "One-Click Sell (Whole Stack)"],
  [
    "en",
    "สติ๊กซ้าย เลื่อนตัวชี้ · {click} คลิก (ค้าง = ลาก) · {right} คลิกขวา · สติ๊กขวา เลื่อน / ซูม · {exit} ออก",
    "Left stick moves the pointer · {click} click (hold = drag) · {right} right click · right stick scrolls / zooms · {exit} exit",
  ],
] as const)("tells whoever plays by gamepad to select (%s, %s)", async (lang, key, text) => {
  const { setPadDriving, setTouchUi, translate } = await openPage(lang);
  setTouchUi(true);
  setPadDriving(() => "X");
  expect(translate(key)).toBe(text);
});

describe("languageField", () => {
  it.each([
    ["th", { n_th: "ก", n_en: "A" }, "ก"],
    ["th", { n_th: "", n: "ข" }, ""],
    ["th", { n_th: null, n_thai: "ข" }, "ข"],
    ["th", { n_en: "A" }, "A"],
    ["en", { n: "ก", n_en: "A" }, "A"],
    ["en", { n: "ก", n_eng: "A" }, "A"],
    ["en", { n: "ก", n_en: "", n_eng: "A" }, "ก"],
    ["en", {}, ""],
    ["en", null, ""],
  ])("reads in %s from %j %j", async (lang, record, text) => {
    const { languageField } = await openPage(lang);
    expect(languageField(record, "n")).toBe(text);
  });
});
