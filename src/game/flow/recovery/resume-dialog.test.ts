import { expect, it } from "vitest";
import type { PendingMission } from "../../../net/session/session-mission";
import { formatMinSec } from "../../rules/format";
import { progressLine } from "./resume-dialog";

it.each([
  [75, "1:15"],
  [59.9, "0:59"],
  [3600, "60:00"],
  [-3, "0:00"],
])("writes %d seconds as %s", (seconds, text) => expect(formatMinSec(seconds)).toBe(text));

it.each([
  [{ stage: 1, kills: 12, elapsed: 75 }, 3, "ด่าน 2/3 · ปราบแล้ว 12 · เล่นไปแล้ว 1:15"],
  [{ stage: 7, kills: 0, elapsed: 0 }, 3, "ด่าน 3/3"],
  [{ stage: 0, kills: 0, elapsed: 0 }, 1, ""],
])("tells how far a mission had come", (info, stages, text) =>
  expect(progressLine(info as PendingMission, stages)).toBe(text),
);
