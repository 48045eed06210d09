import { expect, it } from "vitest";
import { castTiming, readTimelines, resolveSkillTimeline, type SkillTimeline } from "./timelines";

const raceFile = (race: string, entries: Record<string, unknown>) => readTimelines({ [race]: entries });
const some: SkillTimeline = { dur: 1, clips: [[0, "some", 0.2]], cd: 3 };

it.each([
  [1, null, 1.3],
  [2, null, 1.5],
  [3, null, 1.7],
  [1, [402], 1.5],
  [2, [402], 1.9],
  [3, [402], 2.3],
])("lets quickFire at level %i with %o learned last %f s", (lv, learned, seconds) => {
  const table = raceFile("chm", { quickFire: some });
  const found = resolveSkillTimeline(table, "chm", "quickFire", { lv, learned: new Set(learned) });
  expect(found?.dur).toBeCloseTo(seconds);
});

it.each([
  ["pnd", "roll", 1, [10, 7, 0]],
  ["pnd", "roll", 2, [14, 10, 0]],
  ["pnd", "roll", 3, [10, 7, 0]],
  ["whl", "shieldRush", 2, [0, 12, 0]],
  ["cat", "backflip", 1, [0, 4, 10, 0]],
  ["mol", "chopper", 3, [0, 3, 8, 0]],
])("moves %s %s at level %i by %o", (race, name, lv, speeds) => {
  const found = resolveSkillTimeline(raceFile(race, { [name]: some }), race, name, { lv });
  expect(found?.move?.map(([, speed]) => speed)).toEqual(speeds);
  expect(found?.cd).toBe(3);
});

it("keeps what the file already has, and adds only to races that it knows", () => {
  const move = [[0, 5, "f"]];
  const table = raceFile("pnd", { roll: { ...some, move } });
  expect(resolveSkillTimeline(table, "pnd", "roll")?.move).toEqual(move);
  expect(resolveSkillTimeline(table, "whl", "grandTide0")).toBeNull();
  expect(resolveSkillTimeline(raceFile("whl", {}), "whl", "grandTide0")?.dur).toBe(0.8);
});

it("steadies the leap of feralAssault in all variants but those of a level", () => {
  const move = [
    [0, 2, "f"],
    [0.9, 14, "f"],
  ];
  const table = raceFile("wlf", {
    feralAssault: { dur: 2, move, da: { move }, sk: { 7: { move } }, lv: { 2: { move } } },
  });
  const perMod = (options: object) =>
    resolveSkillTimeline(table, "wlf", "feralAssault", options)?.move?.[1][4];
  expect([{}, { doubleArt: true }, { learned: new Set([7]) }, { lv: 2 }].map(perMod)).toEqual([
    "perMod",
    "perMod",
    "perMod",
    undefined,
  ]);
});

it("prefers a learned skill's variant, then the level's, then the double art's", () => {
  const table = raceFile("cat", {
    art: {
      dur: 1,
      lv: { 2: { dur: 2 } },
      da: { dur: 3 },
      sk: { 30: { dur: 5 }, 4: { dur: 4, lv: { 2: { dur: 6 } } } },
    },
  });
  const dur = (options: object) => resolveSkillTimeline(table, "cat", "art", options)?.dur;
  expect([
    dur({}),
    dur({ doubleArt: true }),
    dur({ lv: 2, doubleArt: true }),
    dur({ learned: new Set([30, 4]) }),
    dur({ learned: new Set([4]), lv: 2 }),
  ]).toEqual([1, 3, 2, 4, 6]);
});

it("joins what follows, at most four timelines, without rows after the seam", () => {
  const link = (next: string) => ({
    dur: 1,
    clips: [
      [0, "clip"],
      [0.9, "late"],
    ],
    hits: [0.2],
    next: [0.5, next],
  });
  const table = raceFile("cat", { a: link("b"), b: link("c"), c: link("d"), d: link("e"), e: link("a") });
  const found = resolveSkillTimeline(table, "cat", "a");
  expect(found?.dur).toBeCloseTo(2.5);
  expect(found?.hits).toEqual([0.2, 0.7, 1.2, 1.7]);
  expect(found?.clips?.map(([at]) => at)).toEqual([0, 0.5, 1, 1.5, 2.4]);
});

it("gives a cast's seconds by level", () => {
  const table = raceFile("bat", { guardianOfTheNight: some, blackServant: some });
  const secs = (lv: number) => castTiming(table, "bat", "guardianOfTheNight", lv)?.secs;
  expect([secs(0), secs(3), secs(7)]).toEqual([10, 16, 22]);
  expect(castTiming(table, "bat", "blackServant")?.release).toBe("blackServant_cast");
  expect(resolveSkillTimeline(table, "bat", "blackServant_cast")?.dur).toBe(1.3);
  expect(castTiming(table, "bat", "constructor")).toBeNull();
});

it("leaves out what the file has null for", () => {
  const table = raceFile("cat", { art: { dur: 1, hits: null, da: { dur: 2, hits: null } } });
  const found = [false, true].map((doubleArt) => resolveSkillTimeline(table, "cat", "art", { doubleArt }));
  expect(found).toStrictEqual([{ dur: 1, da: { dur: 2 } }, { dur: 2 }]);
});

it("reads a broken file as an empty table", () => {
  expect(readTimelines("<html>").size).toBe(0);
  expect(readTimelines({ cat: null }).get("cat")?.skills.size).toBe(0);
});
