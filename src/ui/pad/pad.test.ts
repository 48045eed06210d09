// @vitest-environment happy-dom
import { expect, it, onTestFinished } from "vitest";
import { Settings } from "../../core/settings";
import { markWords } from "../kit/thai-words";
import { lowest, stepScore } from "./boxes";
import { DirectionRepeat } from "./reading";
import { padElementKey } from "./selectors";
import { familyOfId, padInputName } from "./tables";
import { oskDelete, oskSet, oskType, padKeyboardLayouts } from "./typing";

const field = (value: string, maxLength?: number): HTMLInputElement =>
  Object.assign(document.createElement("input"), { value }, maxLength && { maxLength });

it.each([
  ["Xbox Wireless Controller (Vendor: 045e)", "xbox"],
  ["Wireless Controller", "ps"],
  ["JoyCon (L)", "nin"],
  ["USB stick", "xbox"],
])("labels the buttons of %s as %s", (id, family) => {
  expect(familyOfId({ id })).toBe(family);
});

it("tells how to get to a menu that has no button of its own", () => {
  onTestFinished(() => {
    Settings.padMap = {};
  });
  const names = () => ["skill", "quest"].map((menu) => padInputName(menu, "xbox"));
  expect(names()).toEqual(["L3 แล้ว RB", "L3 แล้ว RB RB"]);
  Settings.padMap = { 5: "skill", 10: "none" };
  expect(names()).toEqual(["RB", ""]);
});

const box = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom });

// biome-ignore format: a step a line
it.each([
  ["nowhere, where things lie beside it and a little lower", box(781, 440, 942, 497), "down", [box(14, 469, 257, 501)], -1],
  ["nowhere, where something reaches past its edge from below", box(47, 408, 79, 440), "left", [box(24, 462, 88, 526)], -1],
  ["to the larger one, whose edge is nearer than its middle", box(588, 362, 630, 412), "down", [box(489, 456, 528, 495), box(671, 456, 927, 495)], 1],
  ["to what is in line before what is near", box(0, 0, 40, 40), "right", [box(50, 60, 90, 100), box(200, 0, 240, 40)], 1],
] as const)("leads %s", (_, from, way, others, expected) => {
  const next = lowest(others, (other) => stepScore(from, other, way));
  expect(next ? others.indexOf(next) : -1).toBe(expected);
});

it("repeats a held direction after a pause, which a new direction begins again", () => {
  const repeat = new DirectionRepeat();
  const steps = (way: "up" | "left", times: number[]) => times.filter((now) => repeat.step(way, now));
  expect(steps("up", [0, 399, 400, 509, 510])).toEqual([0, 400, 510]);
  expect(steps("left", [520, 700, 920])).toEqual([520, 920]);
  repeat.skip("up");
  expect(steps("up", [1000, 9000])).toEqual([]);
});

it("knows a Thai button again whose words have got their invisible marks meanwhile", () => {
  const keys = [(text: string) => text, markWords].map((mark) => {
    const button = document.createElement("button");
    button.textContent = mark("ยกเลิก");
    return padElementKey(button);
  });
  expect(keys[1]).toBe(keys[0]);
});

it("has a shifted key for every plain one", () => {
  const rows = Object.values(padKeyboardLayouts).flat();
  expect(rows.map(([, shifted]) => shifted.length)).toEqual(rows.map(([plain]) => plain.length));
});

it("limits only what is added to a field", () => {
  const [long, short] = [field("x".repeat(100)), field("", 3)];
  oskType(long, "y");
  oskDelete(long);
  expect(long.value).toBe("x".repeat(99));
  oskSet(short, "abcde");
  oskType(short, "f");
  expect(short.value).toBe("abc");
});
