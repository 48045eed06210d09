import { expect, test } from "vitest";
import { readTimelines } from "../../../world/timelines/timelines";
import { skillLevelOf, timelineKeyOf } from "./prepare";
import { gilCost } from "./tables";

test("a skill's level is its place in its row, or its digit when all lower ranks exist elsewhere", () => {
  const rank = (name: string, digit: number) => ({ code: `wlf_${name}${digit}`, anim: name });
  const skills = {
    121: rank("a", 1),
    122: rank("a", 2),
    211: rank("a", 3),
    131: rank("b", 1),
    221: rank("b", 3),
    401: rank("a", 5),
  };
  expect([121, 122, 211, 221, 401].map((id) => skillLevelOf(skills, id))).toEqual([1, 2, 3, 1, 1]);
});

test("a clip is found in the animation data under its other spellings", () => {
  const file = { mol: { tradeCo: {}, tnt: {}, counter1: {}, kingdomKnight: {}, _cast: { comet: {} } } };
  const keyOf = (clip: string) => timelineKeyOf(readTimelines(file).get("mol"), clip);
  expect(["trade&co", "tnt3", "counter", "12thKingdomKnight", "comets", "none"].map(keyOf)).toEqual([
    "tradeCo",
    "tnt",
    "counter1",
    "kingdomKnight",
    "comet",
    null,
  ]);
});

// biome-ignore format: a case a line
test.each([
  ["rab_gilShot",      5, [311, 312],           5],
  ["rab_gilShot",      5, [413, 311, 312],      3],
  ["rab_diamondShot",  1, [413, 311, 312, 313], 700],
  ["rab_millionaire",  3, [413],                450],
  ["rab_extravagance", 1, [],                   512],
  ["rab_extravagance", 1, [413],                307],
  ["rab_bounce",       1, [],                   0],
])("%s at level %i with %j costs %i Gil", (stem, level, skills: number[], price) => {
  expect(gilCost(stem, level, 100_000, (id) => skills.includes(id))).toBe(price);
});
