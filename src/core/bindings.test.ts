// @vitest-environment happy-dom
import { expect, it, onTestFinished } from "vitest";
import {
  actionForKey,
  actionHeld,
  actionKeyLabel,
  keyCode,
  keyHint,
  keyLabel,
  mouseBound,
  onDeviceChange,
  speakByFingers,
  speakByPad,
  withInputNames,
  withOwnKey,
} from "./bindings";
import { translate } from "./text";

const press = (code: string, held = "") => ({
  code,
  ctrlKey: held.includes("c"),
  altKey: held.includes("a"),
});

it.each([
  [press("Digit1", "ca"), "Ctrl+Alt+Digit1", null],
  [press("Digit1", "c"), "Ctrl+Digit1", "row0"],
  [press("Digit0"), "Digit0", "cmd9"],
  [press("AltLeft", "a"), "AltLeft", "still"],
  [press("KeyW"), "KeyW", "forward"],
  ["ArrowUp", "ArrowUp", "forward"],
  ["", "", null],
])("reads %j as %s, the action %s", (event, code, action) => {
  expect(keyCode(event)).toBe(code);
  expect(actionForKey(event)).toBe(action);
});

it.each([
  ["Ctrl+KeyA", "Ctrl+A"],
  ["Ctrl+Alt+Digit1", "Ctrl+Alt+1"],
  ["Numpad5", "Num 5"],
  ["NumpadAdd", "Num +"],
  ["Digit0", "0"],
  ["F5", "F5"],
  ["", "-"],
])("labels %j %s", (code, label) => {
  expect(keyLabel(code)).toBe(label);
});

it("skips mouse buttons where a key is shown", () => {
  expect(["talk", "attack", "nothing"].map(actionKeyLabel)).toEqual(["F", "-", "-"]);
});

it("names what the player presses by the device that he used last", () => {
  const heard: string[] = [];
  const text = () => [
    // A key of a mission's script, which has no name here, is left to the script.
    withInputNames("{move} {attack} {target}{97}"),
    withInputNames("สมุด ({skill})"),
    keyHint("talk"),
    withOwnKey("เควส (J)", "quest"),
    translate("คลิกเพื่อใช้"),
  ];
  onTestFinished(onDeviceChange(() => heard.push(...text())));
  const byKeys = ["WASD คลิกซ้าย Space", "สมุด (F2)", "[F] ", "เควส (F3)", "คลิกเพื่อใช้"];
  expect(text()).toEqual(byKeys);
  const byFingers = ["จอยซ้ายล่าง ปุ่มดาบไขว้ ปุ่มเป้า", "สมุด", "", "เควส", "แตะเพื่อใช้"];
  speakByFingers(true);
  speakByPad((action) => (action === "talk" ? "B" : ""));
  const byPad = ["  ", "สมุด", "[B] ", "เควส", "เลือกเพื่อใช้"];
  speakByPad(null);
  speakByFingers(false);
  speakByFingers(false);
  expect(heard).toEqual([...byFingers, ...byPad, ...byFingers, ...byKeys]);
});

it("knows held keys and bound buttons", () => {
  expect(actionHeld(new Set(["ArrowUp"]), "forward")).toBe(true);
  expect(actionHeld(new Set([""]), "still")).toBe(false);
  expect([0, 1, 2].map((button) => mouseBound({ button }, "talk"))).toEqual([true, false, true]);
  expect([0, 1, 2].map((button) => mouseBound({ button }, "attack"))).toEqual([true, false, false]);
});
