import { expect, it } from "vitest";
import { firstLine } from "./tall-window";

it.each([
  ["begins at what is used", [100, 600], [0, 1024], 590, 100],
  ["keeps the main button in view where not all fits", [100, 700], [0, 1024], 590, 110],
  ["leaves no gap below the window", [800, 900], [0, 1024], 590, 434],
  ["stands in the middle when it fits", [200, 300], [140, 640], 600, 90],
] as const)("a tall window %s", (_, used, painted, room, line) => {
  expect(firstLine(used, painted, room)).toBe(line);
});
