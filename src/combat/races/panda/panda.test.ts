// The hero has atk 100, def 50 and 1000 HP; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t and agi(t) half. Dummies are 0.5 m wide
// and look the way that he does; "out" ones stand just outside.
import { describe, expect, it } from "vitest";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder, type Setup } from "../testing/recorder";

/**
 * Doubling makes a critical blow plain in the log. The one case that uses it expects 46 for the
 * first blow, twice 23, and 26 for the second, which would be 52 if it were critical as well.
 */
const crit = (dmg: number): number => 2 * dmg;
/**
 * The two stand on either side of a short reach: a blow has to touch the one at 1.4 m and miss the
 * one at 1.6 m. No case that uses them expects a hit on `out`.
 */
const near = { a: [0, 1.4], out: [0, 1.6] } as const;
/**
 * At 3 m he is too large for a plain grab, but with 233 and 234 learned the same grab climbs him
 * instead. The two climbing skills below take him as their target too.
 */
const tall = { a: { at: [0, 1], size: { height: 3 } } } as const;

// biome-ignore format: a case a paragraph
raceCases("pnd", [
  { skill: "nAttack1", note: "can be critical only at first, and feeds the combo", learned: [241, 243, 262], hero: { crit }, foes: { a: [0, 2.4] },
    log: `0.1 hit a 46 1 1 (0,0.3,0)
          0.3 hit a 26 1 1 (0,0.3,0)
          0.1 buffSelf {status:comboPlus,lv:2,time:15,value:0}
          0.3 buffSelf {status:comboPlus,lv:2,time:15,value:2}` },
  { skill: "nAttack2", learned: [332, 433], foes: { a: [0, 2] }, outlasts: true,
    log: `0.22,0.42 hit a 30 1 2 (0,0.3,0)
          0.42,0.62 effect a 12` },
  { skill: "nAttack3", note: "with the heavy weapon", margin: 0.5, hero: { weapon: "w_pnd59" }, foes: { high: [0, -4.4, 2.5] }, log: "0.42,0.62 hit high 18 1 3 (0,0.3,0)" },
  { skill: "nAttack4", foes: { a: [0, -1.4], out: [0, 1.6] }, log: "0.52 hit a 65 1 4 (0,0.5,0)" },
  { skill: "nAttack5", foes: { a: [0, 3.4] }, log: "0.32 hit a 85 1 5 (0,2,0)" },
  { skill: "nAttack5", note: "as a spin", margin: 0.5, learned: [401], hero: { weapon: "w_pnd59" }, foes: { a: [0, -2.4], out: [0, 2.6] }, log: "0.52 hit a 125 1 5 (0,-0.3,0)" },

  { skill: "roll", lv: 2, log: "0 unlock 4" },
  { skill: "rollAround", log: "0+0.5x12 unlock 5" },
  { skill: "threeStep", note: "counts its chain", learned: [402], foes: near,
    log: `0.4 hit a 46 1 201 (0,0.5,0)
          0.7 hit a 92 1 201 (0,0.5,0)
          1.3 hit a 138 1 201 (0,0.5,0)` },
  { skill: "rushingFalcon", note: "feeds the combo without landing", learned: [241], foes: { a: { at: [1.7, 0], immune: true } },
    log: `0.3 hit a 60 1 203 (0,0.5,0)
          0.3 buffSelf ...` },
  { skill: "qiStrike1", lv: 2, learned: [264, 412], foes: { a: [0, 6.4] }, log: "3.2 hit a 300 20 212 (0,3,0)" },
  { skill: "qiStrike1", note: "stored", learned: [214, 412], foes: near, log: "2 buffSelf {status:delayQi,lv:1,time:10}" },
  { skill: "qiStrike2", lv: 3, foes: near,
    log: `0 unbuff delayQi
          0.2 hit a 300 30 213 (0,3,0)` },
  { skill: "pummel", lv: 2, foes: near, log: "0.2+0.1x5 hit a 45 2 223" },
  { skill: "pummel", note: "heavy", learned: [422], foes: { a: [2.4, 3.4] }, log: "0.2+0.1x5 hit a 55 1 221" },
  { skill: "towerRush", foes: near, log: "0.2 hit a 80 10 222" },
  { skill: "towerRush", note: "heavy", margin: 0.5, learned: [422], foes: { a: [0, -4.4] }, log: "0.2 hit a 135 10 222" },
  { skill: "grab", note: "out of reach", target: "out", foes: near, log: "0.2 cooldown tigerToss 0" },
  { skill: "grab", note: "too heavy", target: "a", foes: { a: { at: [0, 1], weight: 60 } }, log: "0.2 say Target too heavy!\n0.2 cooldown tigerToss 0" },
  { skill: "grab", note: "too large", target: "a", foes: tall, log: "0.2 say Target too large!" },
  { skill: "grab", note: "throws at the first level", lv: 4, target: "a", foes: near,
    log: `0.2 status a grab 1 0.6
          0.8 hit a 80 5 231 (0,5,2)` },
  { skill: "grab", note: "climbs with too few SP for more", learned: [233, 234], hero: { curSp: () => 39 }, target: "a", foes: tall,
    log: "0.3+0.2x8 hit a 50 1 261" },
  { skill: "tigerToss", margin: 0.5, learned: [232], target: "a", foes: { a: { at: [0, 1], weight: 25 }, b: [0, 4.4] },
    log: `0 status a grab 1 0.6
          0.6 hit a 80 5 231 (0,5,2)
          0.7 hit a 100 10 233
          0.7 hit b 100 10 233` },
  { skill: "climbingCliff", target: "a", foes: tall, meanwhile: { 0.4: (r) => Object.assign(r.field.foe("a"), { dead: true }) },
    log: `0 cooldown tigerToss 120
          0.1,0.3 hit a 50 1 261` },
  { skill: "crumblingMountain", learned: [432], target: "a", foes: tall,
    log: `0 cooldown tigerToss 150
          0.2,0.5,0.9,1,1.1,1.5+0.1x8 hit a 110 1 432` },
  { skill: "risingVortex", margin: 0.5, foes: { a: [3.4, 0] }, log: "0.4,0.6 hit a 70 1 251 (-1,0,0)" },
  { skill: "risingDragons", margin: 0.5, foes: { a: [0, 3], b: [4.4, 0] },
    log: `0.3 status a lock 1 2
          0.6+0.15x8 hit a 45 1 253 (0,0,2)
          2.1 hit a 130 1 255 (0,3,0)
          2.1 hit b 130 1 255 (3,0,0)` },
  { skill: "ashura", lv: 2, log: "0.8 buffSelf {status:ashura,lv:2,time:60}" },
  { skill: "drunkenFist", learned: [241, 304, 403], foes: near,
    log: `0 buffSelf {status:drunken,lv:2,time:30}
          0.2 hit a 52 1 301 (0,0.3,0)
          0.2 status a drunk 1 24
          0.5 hit a 46 1 301 (0,0.3,0)
          0.7,0.86 hit a 46 1 301 (0,2,0)` },
  { skill: "waterMonkey", learned: [413], foes: { behind: [0, -1], ahead: [2.4, 3.4] },
    log: `0.5 hit behind 80 5 311 (0,1,0)
          0.7 hit ahead 80 5 311 (0,1,0)` },
  { skill: "waterCrane", margin: 0.5, learned: [433], foes: { a: [5.4, 0], out: [0, 5.6] }, log: "0.7,0.9 hit a 70 1 313" },
  { skill: "stasisBlow", note: "closes in, and stops only the idle", learned: [423], target: "a", foes: { a: [0, 12], busy: { at: [0, 10], busy: true } },
    log: `0.2 warp (0,9,0)
          0.5 hit busy 60 1 321` },
  { skill: "stasisBlow", foes: { a: [0, 2.4] },
    log: `0.5 hit a 60 1 321
          0.5 status a paralysis 1 6` },
  { skill: "deathBlow", foes: { weak: { at: [0, 1], record: { hp: 20 } }, strong: { at: [0, 2], record: { hp: 21 } } },
    log: `0.5 hit weak 70 1 323
          0.5 hit strong 70 1 323
          0.5 kill weak` },
  { skill: "windCloud", margin: 0.5, foes: { a: [3.4, 0] }, log: "0.6,0.9,1.5,1.7,2.1,2.5,2.9,3,3.2 hit a 50 1 351" },
  { skill: "rainStorm", margin: 0.5, foes: { a: [5.4, 0] }, log: "0.7,1.3,1.9,2.2 hit a 95 1 353" },
  { skill: "lotusPalm", target: "a", foes: { a: [0, 30] }, log: "1.4 hit a 110 5 361 (0,1,0)" },
  { skill: "heavenPalm", note: "follows the target", margin: 0.5, target: "a", foes: { a: [0, 20], left: [4.4, 20] },
    meanwhile: { 1.5: (r) => r.field.foe("a").pos.copy(r.field.point([0, 30])) },
    log: `1.2,1.8,2.2,2.6 hit a 100 1 363
          1.2 hit left 100 1 363` },
  { skill: "fuujinKen", foes: { eye: [0, 1.5], far: [0, 9.5] },
    log: `1+0.4x20 hit eye 115 0 434 (0,0,1)
          1+0.4x20 hit far 70 0 434 (0,-4.75,0)
          1+0.4x20 hitFx fuujinKen eye 1` },
  { skill: "raijinKen", target: "a", foes: { a: [0, 20], out: [0, 28.1] }, outlasts: 5.5,
    log: `5.5 hitFx raijinKen (0,19.5,1) 0
          5.9 hit a 760 60 444` },
]);

// The hooks are called directly here instead of through the case table. Within a test the order of
// the calls matters, because one call changes what the next one finds.
describe("the panda's hooks", () => {
  const panda = (setup: Setup): Recorder => new Recorder("pnd", setup);

  // The dice sit on either side of each chance, and a roll succeeds while it is below it: 0.49 is
  // under waterCrane's 50 and 0.5 is not, 0.29 is under rainStorm's 30 and 0.3 is not under
  // windCloud's. With 413 the chance is 100, so even 0.99 slips past. Rolling asks no die, and
  // pummel is no stance, so even 0 gives null.
  it.each([
    ["roll", 0.99, [], "EVADE"],
    ["waterCrane", 0.49, [], "EVADE"],
    ["waterCrane", 0.5, [], null],
    ["waterMonkey", 0.99, [413], "EVADE"],
    ["rainStorm", 0.29, [], "EVADE"],
    ["windCloud", 0.3, [], null],
    ["pummel", 0, [], null],
  ])("in %s at a roll of %d with %j answers %s", (command, die, learned, word) => {
    // One die is enough because no drunken buff is set. With one, slipsPast would roll for it
    // first and use this die up before it came to the stance.
    const r = panda({ learned, dice: [die], hero: { command: () => command } });
    // The hook looks only at the hero, so `from` can be null. If the hook were absent, the
    // optional call would give undefined, which toBe tells apart from null, so the null rows would
    // fail.
    expect(r.hooks.dodge?.(r.hero, { from: null })).toBe(word);
  });

  it("lets a stored strike go with the attack button, once", () => {
    const r = panda({ buffs: { delayQi: 2 } });
    // The elements are worked out from left to right, so the log is read after both presses.
    // pandaPress takes nothing off by itself: the second false needs delayQi to be gone once
    // perform has returned.
    expect([r.hooks.press?.(r.hero), r.hooks.press?.(r.hero), r.log("perform")]).toEqual([
      true,
      false,
      ["0 perform qiStrike2 2"],
    ]);
  });

  it("heals half of a blow above 100, and then waits", () => {
    // With 372 the wait is 12 s instead of 18. The last blow comes 12.5 s after the one that
    // healed, and would be refused without it.
    const r = panda({ learned: [371, 372] });
    // The waits add up, so the blows fall at 0, 0, 11 and 12.5 s. The first, of exactly 100, is
    // too light and must not start the wait, or the 101 after it would go unhealed. The 300 at 11
    // s comes before the wait ends at 12 s.
    for (const [wait, loss] of [
      [0, 100],
      [0, 101],
      [11, 300],
      [1.5, 400],
    ])
      r.pass(wait).hooks.damaged?.(r.hero, loss);
    // Each heal comes a second after its blow, so the clock has to run on past 13.5 s to show the
    // last one. Half of 101 is rounded up to 51.
    expectLog(r.pass(2), "1 addHeal 51\n13.5 addHeal 200");
  });
});
