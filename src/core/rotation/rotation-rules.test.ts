import { expect, it } from "vitest";
import { flipMediaCondition, pageX, pageY, screenX, screenY, type Turn, turnValue } from "./rotation-rules";

it.each([0, 90, -90] as const)("finds the way back from the page to the screen at %i degrees", (deg) => {
  const turn: Turn = { deg, W: 390, H: 844 };
  const [x, y] = [pageX(turn, 300, 100), pageY(turn, 300, 100)];
  expect([screenX(turn, x, y), screenY(turn, x, y)]).toEqual([300, 100]);
});

it.each([
  ["(min-width: 600px) and (orientation: portrait)", "(min-height: 600px) and (orientation: landscape)"],
  ["(max-device-width: 9px)", "(max-device-height: 9px)"],
  ["(min-aspect-ratio: 16 / 9)", "(max-aspect-ratio: 9/16)"],
  ["(max-device-aspect-ratio:1.5/1)", "(min-device-aspect-ratio: 1/1.5)"],
  ["(aspect-ratio: 4/3)", "(aspect-ratio: 3/4)"],
  ["(pointer: coarse)", "(pointer: coarse)"],
])("flips the media condition %s", (condition, flipped) => {
  expect(flipMediaCondition(condition)).toBe(flipped);
});

it.each([
  ["width", "100vw", "100vh"],
  ["width", "calc(50dvh - 1.5svw)", "calc(50dvw - 1.5svh)"],
  ["margin", "10vmin 10vmax var(--vw) 3vws", "10vmin 10vmax var(--vw) 3vws"],
  ["overflow", "hidden auto", "auto"],
  ["overflow", "hidden", "hidden"],
])("turns %s: %s", (property, value, turned) => {
  expect(turnValue(property, value)).toBe(turned);
});
