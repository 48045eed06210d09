import { expect, test } from "vitest";
import { pageSeconds } from "../../core/clock";
import { relays } from "../../net/codes";
import type { CombatControl } from "../monsters/brains/control";
import type { Brain } from "../monsters/brains/types";
import { BareControl } from "../monsters/test-control";
import { withoutRefused } from "./sending";
import { buffKit, myActor } from "./test-kit";

test("what a monster refuses is left out, and a mark that then carries nothing is not sent", () => {
  const mark = { slow: 0.5, hate: 50, time: 3 };
  expect(withoutRefused(mark, new Set(["status"]))).toEqual({ hate: 50, time: 3 });
  expect(withoutRefused(mark, new Set(["hate"]))).toEqual({ slow: 0.5, time: 3 });
  expect(withoutRefused(mark, new Set(["status", "hate"]))).toBeNull();
});

test("a hold replaces one of its own name, and a dispell reaches only named ones of its level", () => {
  const { buffs, addMonster, pass } = buffKit();
  const monster = addMonster(50, 1);
  const now = pageSeconds();
  buffs.mark([monster], { root: true, of: "frost", lv: 1, time: 9 });
  buffs.mark([monster], { root: true, of: "frost", lv: 2, time: 4 });
  buffs.mark([monster], { shell: 60, shellKind: "snowMan", time: 7 });
  buffs.mark([monster], { slow: 0, time: 2 });
  expect(monster.fx).toMatchObject({
    rootUntil: now + 4,
    lockUntil: now + 7,
    zeroForceUntil: now + 7,
    slow: 0.1,
  });
  buffs.mark([monster], { dispell: 1 });
  expect(monster.fx).toMatchObject({ rootUntil: now + 4, lockUntil: 0, shell: null, slow: 0.1 });
  pass(2);
  expect(monster.fx.slow).toBe(1);
});

test("a sleep changes nothing at all on a monster that has just woken", () => {
  const { buffs, addMonster } = buffKit();
  const monster = addMonster(50, 1, { fx: { awakeUntil: pageSeconds() + 5 } });
  buffs.mark([monster], { sleep: 2, lock: true, hate: 9, time: 3 });
  expect([monster.fx.lockUntil, monster.hate.size]).toEqual([undefined, 0]);
});

test("stat-downs add up and go one by one; what is pillaged stays lost, and a clear gives the rest back", () => {
  const { buffs, addMonster, pass } = buffKit();
  const monster = addMonster(50, 1);
  buffs.mark([monster], { defDown: 10, time: 4 });
  buffs.mark([monster], { down: { key: "constructor", def: 5, atk: 3 }, time: 2 });
  expect(monster.stats).toMatchObject({ def: 0, atk: 7 });
  pass(2);
  expect(monster.stats).toMatchObject({ def: 2, atk: 10 });
  buffs.mark([monster], { pillage: 3 });
  buffs.mark([monster], { clear: true });
  expect(monster.stats.def).toBe(6);
});

test("hate is cut by a share, and moved to somebody else", () => {
  const { buffs, addMonster } = buffKit();
  const monster = addMonster(50, 1);
  const left = () => Array.from(monster.hate, ([actor, until]) => [actor, until - pageSeconds()]);
  buffs.mark([monster], { hate: 10 });
  buffs.mark([monster], { hateCut: 0.5, of: myActor });
  expect(left()).toEqual([[myActor, 5]]);
  buffs.mark([monster], { hateMove: { min: 8, to: 2 } });
  expect(left()).toEqual([[2, 8]]);
});

test("burnt mana hurts by the share that is missing", () => {
  const { buffs, addMonster, log } = buffKit();
  const cc: CombatControl = new BareControl({ now: 0 }, 0, { mp: 40, mmp: 100 });
  buffs.mark([addMonster(50, 1, { brain: { cc } as Brain })], { manaBurn: 20 });
  expect(cc.mp).toBe(20);
  expect(log.at(-1)).toEqual([relays.hitMonster, { nr: 50, damage: 70, attacker: myActor, ko: 0 }]);
});
