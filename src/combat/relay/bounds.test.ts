// A page that tells nonsense must not keep the others busy: what drives a loop is bounded where it is read.
import { expect, test } from "vitest";
import { keys } from "../../net/codes";
import { monsterAttackEvent } from "./hits";
import { playerHitEvent } from "./party";
import { supportEvent } from "./support";

// A longer push is shortened along its own direction, so -2e9 becomes -100. One within the limit
// passes unchanged.
test("a push is 100 m long at most, and keeps its direction", () => {
  const read = (push: string) =>
    playerHitEvent.read(new Map([[keys.hitPlayer.push, push]]), new Map())?.force ?? null;
  expect(read("-2e9,0,0")).toEqual({ x: -100, y: 0, z: 0 });
  expect(read("0.5,0,0.25")).toEqual({ x: 0.5, y: 0, z: 0.25 });
});

// Levels, casts and speeds of 1e9 come back as 999, and a run of -1e9 as -999, so the limit holds
// on both sides. The time of 9 and the last number of 5 are left as sent.
test("levels, counts and speeds of statuses stay within what a loop can take", () => {
  const buff = { name: "multiCast", lv: 1e9, time: 9, casts: 1e9, speedFloor: 1e9, run: -1e9 };
  const support = new Map([
    [keys.support.record, JSON.stringify({ buff, afflict: [["poison", 1e9, 9, 5]] })],
  ]);
  expect(supportEvent.read(support, new Map())?.payload).toEqual({
    buff: { name: "multiCast", lv: 999, time: 9, casts: 999, speedFloor: 999, run: -999 },
    afflict: [["poison", 999, 9, 5]],
  });
  // Monster attacks carry the same kind of status list through another event, so the limit is
  // checked there as well.
  const attack = new Map<number, string | number>([
    [keys.monsterAttack.who, 7],
    [keys.monsterAttack.statuses, JSON.stringify([["poison", 1e9, 9, 5]])],
  ]);
  expect(monsterAttackEvent.read(attack, new Map())?.statuses).toEqual([["poison", 999, 9, 5]]);
});
