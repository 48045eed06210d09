import { expect, it } from "vitest";
import { actionForKey, actionHeld, actionKeyLabel, keyCode, keyLabel, mouseBound } from "./bindings";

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

it("knows held keys and bound buttons", () => {
  expect(actionHeld(new Set(["ArrowUp"]), "forward")).toBe(true);
  expect(actionHeld(new Set([""]), "still")).toBe(false);
  expect([0, 1, 2].map((button) => mouseBound({ button }, "talk"))).toEqual([true, false, true]);
  expect([0, 1, 2].map((button) => mouseBound({ button }, "attack"))).toEqual([true, false, false]);
});
