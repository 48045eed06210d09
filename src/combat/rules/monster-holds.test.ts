/*
 * Runs recomputeHolds on small hand-made monsters with the clock at 10 and reads the results from
 * the same object, since the function returns nothing. One group of cases must end with no holds
 * at all. The other mixes overlapping holds, where the latest end time of each effect and the
 * lowest slow factor win.
 */
import { expect, it } from "vitest";
import { type Hold, type MonsterHolds, recomputeHolds } from "./monster-holds";

const makeMonster = (held: Record<string, Partial<Hold>>, more: MonsterHolds = {}): MonsterHolds => ({
  held: new Map(Object.entries(held).map(([key, hold]) => [key, { lv: 1, until: 20, ...hold }])),
  ...more,
});

/**
 * With no hold left, the search for the earliest end never moves off infinity, so no further pass
 * falls due.
 */
const free = {
  lockUntil: 0,
  rootUntil: 0,
  slowUntil: 0,
  slow: 1,
  zeroForceUntil: 0,
  flatForceUntil: 0,
  sleepUntil: 0,
  reholdAt: Number.POSITIVE_INFINITY,
};

it.each([
  ["nothing", {}],
  ["what is over", makeMonster({ frost: { until: 10, root: true, slow: 0.5 } })],
  ["a shell that broke", makeMonster({ snowMan: { lock: true } })],
  ["the other shell", makeMonster({ snowMan: { lock: true } }, { shell: { kind: "snowBall" } })],
  ["sleep while awake", makeMonster({ sleep: { sleep: true, lock: true } }, { awakeUntil: 11 })],
])("is free of %s", (_, monster) => {
  recomputeHolds(monster, 10);
  expect(monster).toMatchObject(free);
  expect(monster.held?.size).toBe(0);
});

it("is held by the strongest and longest of each kind", () => {
  // awakeUntil equals the clock here, and only a later time counts as awake, so the sleep hold
  // survives.
  const monster = makeMonster(
    {
      paralysis: { until: 12, lock: true, root: true },
      "#1": { until: 15, root: true, force: "all" },
      "#2": { until: 14, slow: 0.5, force: "flat" },
      ice: { until: 13, slow: 0.3 },
      sleep: { until: 18, sleep: true },
      snowMan: { until: 11, lock: true },
    },
    { shell: { kind: "snowMan" }, awakeUntil: 10 },
  );
  recomputeHolds(monster, 10);
  expect(monster).toMatchObject({
    lockUntil: 12,
    rootUntil: 15,
    slowUntil: 14,
    slow: 0.3,
    zeroForceUntil: 15,
    flatForceUntil: 14,
    sleepUntil: 18,
    reholdAt: 11,
  });
  // The map was edited in place, so this pass starts from what the first one left. Ice goes by
  // key, "#1" (15) and sleep (18) by end time, and without ice the slow factor rises from 0.3 to
  // 0.5.
  recomputeHolds(monster, 10, (key, hold) => key === "ice" || hold.until > 14);
  expect([...(monster.held?.keys() ?? [])]).toEqual(["paralysis", "#2", "snowMan"]);
  expect(monster).toMatchObject({ slow: 0.5, sleepUntil: 0, zeroForceUntil: 0 });
});
