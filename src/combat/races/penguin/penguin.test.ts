// The hero has atk 100, level 40 and 100 MP; tal(x) is 2x, cha(x) 2.5x and debuff(t) 2t. Dummies are 0.5 m wide, and "out"
// ones stand just outside.
import { expect, it } from "vitest";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder } from "../testing/recorder";

/**
 * Spread into a case, it gives both the target and the foe it names. A place is written as metres
 * to the side, then metres ahead, so this foe stands 8 m straight in front.
 */
const one = { target: "a", foes: { a: [0, 8] } } as const;
/**
 * The key is the time at which the step runs, here one second before the cast, so the buff is
 * already there when focusMultiplier is read. A value of 50 means half as much again: the
 * missile's 30 becomes 45 and the meteor's 700 becomes 1050. Nine seconds are enough to outlast
 * the meteor's blow at 3.
 */
const focused = { [-1]: (r: Recorder) => r.hero.buffSelf({ status: "focusIntellect", time: 9, value: 50 }) };
/**
 * Stands for a change of stage. The meteor's case runs it at 2 s, when the meteor's steps at 2.6
 * and 3 are still waiting in laterHere.
 */
const newStage = (r: Recorder) => Object.defineProperty(r.hero, "nav", { value: null });
/**
 * Returns a step for `meanwhile`. It replaces the foe's whole `fx`, so other marks there are lost.
 * A kind of null gives a null shell, which is how a case breaks it. The end is counted from the
 * moment the step runs, not from the building of the table.
 */
const shelled =
  (kind: string | null, seconds = 0) =>
  (r: Recorder) =>
    Object.assign(r.field.foe("a"), {
      fx: { shell: kind && { kind, lv: 2, value: 1, until: r.hero.now() + seconds } },
    });
/**
 * For `after`: compares the metres ahead of the starting place. With a precision of 0 the result
 * may differ by less than 0.5, so 4.5 accepts a stop between 4 and 5 in front of the wall at 5.3.
 * The 16 of the doubled blink is twice 3 * 2 + 2.
 */
const standsAt = (ahead: number) => (r: Recorder) =>
  expect(r.field.spot(r.hero.pos())[1]).toBeCloseTo(ahead, 0);

// biome-ignore format: a case a paragraph
raceCases("pgn", [
  { skill: "nAttack1", ...one, learned: [352], dice: [0.11], outlasts: 0.3,
    log: `0.3 toOthers shot:nAttack_fire:140:140 *
          ~ hit a 50 1 1 *
          ~ status a frost 2 4
          ~ say Frost Bite!` },
  { skill: "nAttack2", note: "leaves an orb that waits", margin: 0.5, hero: { weapon: "w_pgn59" }, learned: [351], foes: { a: [0, 9] }, outlasts: 0.32,
    meanwhile: { 6: (r) => r.field.foe("a").pos.copy(r.field.point([0, 3.9])) },
    log: `0.32 toOthers shot:nAttack_fire:0:1200:r30 *
          6.02 hit a 37 1 1 *
          6.02 status a ice 1 6` },
  { skill: "nAttack3", note: "spreads on the chance itself", learned: [401], dice: [0.4], target: "a", foes: { a: [0, 8], left: [-2.3, 8], right: [2.3, 8] }, outlasts: 0.32,
    log: `~ hit a 50 1 1 *
          ~ hit left 50 1 1 *
          ~ hit right 50 1 1 *` },

  { skill: "manaMissile_cast", target: "a", foes: { a: [0, 14] }, meanwhile: focused, outlasts: 0.4,
    log: `0.4,0.4 toOthers shot:manaMissile_fire:120:300:101:t15 *
          ~,~ hit a 45 1 1 *` },
  { skill: "manaMissile_cast", note: "eight in one line", lv: 5, learned: [402], ...one, outlasts: 0.4, log: "~,~,~,~,~,~,~,~ hit a 58 1 1 (0,0.3,0)" },
  { skill: "manaMissile_cast", note: "on a foe without hit points", target: "a", foes: { a: { at: [0, 8], record: { hp: 0 } } }, log: "0 endMove" },
  { skill: "manaArc", margin: 0.5, lv: 2, learned: [412], foes: { a: [3.4, 0] }, outlasts: 0, log: "0.1 hit a 60 0 212 (0.5,0,0)" },
  { skill: "manaBurn_cast", note: "three times over", learned: [432], buffs: { multiCast: 2 }, ...one, outlasts: true,
    log: `0.7,1.2,1.7 status a manaBurn 3 1 35
          0.7,1.2,1.7 markFoes [a] {manaBurn:35,time:1}
          0.5 buffSelf {status:multiCast,lv:1,time:9}` },
  { skill: "fallingStars", margin: 0.5, learned: [442], foes: { a: [0, 12.4], beside: [0, 15.8] }, outlasts: 0.4,
    log: `0.4 fxAt giantStar (0,12.4,0)
          1 hit a 75 0 4421
          1 hit beside 75 0 4421` },
  { skill: "fallingComets_cast", target: "a", foes: { a: [0, 20], edge: [0, 25.9] }, dice: Array(10).fill(0.5), outlasts: true,
    log: `1+0.15x5 hit a 60 0 243
          1+0.15x5 hit edge 30 0 243` },
  { skill: "meteora_cast", margin: 0.5, foes: { a: [9.4, 20] }, meanwhile: focused, outlasts: 0.4, log: "3 hit a 1050 0 271" },
  { skill: "meteora_cast", note: "is forgotten with the stage", foes: { a: [0, 20] }, meanwhile: { 2: newStage }, log: "" },
  { skill: "blink", lv: 2, buffs: { multiCast: 1 }, log: "0.1,0.4,0.5,0.8 unlock 4", after: standsAt(16) },
  { skill: "blink", note: "against a wall", lv: 4, wallAt: 5.3, log: "", after: standsAt(4.5) },
  { skill: "parallelShift", yaw: 0, foes: { friend: { at: [6.4, 0], player: "ally" }, out: { at: [6.6, 0], player: "ally" } },
    log: "0.3 giveAlly friend {shift:{x:0,z:10}}", after: standsAt(10) },
  { skill: "cosmicFriday_cast", learned: [414], foes: { friend: { at: [3.4, 0], player: "ally" } },
    log: `~,~,~,~ useMana 20
          ~,~,~,~ giveAlly friend {buff:{name:cosmicFriday,lv:5,time:3,block:true,noAttack:true}}
          ~ endMove` },

  { skill: "frozenBlast_cast", margin: 0.5, learned: [403], target: "a", foes: { a: { at: [0, 8], statuses: { ice: 2 } }, edge: [5.4, 8] }, outlasts: 0.4,
    log: `1.4 effect a 30
          1.4 hit a 60 1 301 (0,0,0.5)
          1.4 hit edge 30 1 301 (0,0,0.5)
          1.4 status a ice 1 7
          1.4 status edge ice 1 7
          1.4 say Frozen Break!` },
  { skill: "arcticWind_cast", learned: [314, 413], dice: [0.19], foes: { a: [0, 10.2] }, outlasts: 0.4,
    log: `1.8,2 hit a 30 1 211 (0,0.5,0)
          1.8 status a frost 1 5
          2 effect a 50
          2 status a ice 1 7` },
  { skill: "iceBlock_cast", note: "doubled", lv: 3, buffs: { multiCast: 1 },
    log: `0.4 wall iceBlock (0,1.5,0) * 21 [1.2,1,1.1]
          0.5+0.05x12 wall ...
          1.5 endMove` },
  { skill: "iceBlock_cast", note: "chills those who are not", margin: 0.5, dice: [0], foes: { a: [0, 10.9] }, seconds: 5, outlasts: 0.4,
    log: "1.5,~ status a ice 1 2" },
  { skill: "snowMan_cast", note: "ends when its shell breaks", lv: 2, ...one, meanwhile: { 1: shelled("snowMan", 20), 2: shelled(null) }, outlasts: 0.4,
    log: `0.4 status a snowMan 2 20 200
          0.4 markFoes [a] {shell:200,shellKind:snowMan,shellLv:2,time:20}
          2.02 dot a snowMan 2 0.01` },
  { skill: "snowBall_cast", ...one, meanwhile: { [-1]: shelled("snowMan", 7.9), 1: shelled("snowBall", 99) }, outlasts: 0.4,
    log: `0.4 status a snowBall 2 7 300
          0.4 dot a snowMan 2 0.01
          0.4 markFoes [a] {shell:300,shellKind:snowBall,shellLv:2,time:7}` },
  { skill: "snowBall_cast", note: "on a player", target: "a", foes: { a: { at: [0, 8], player: "foe", statuses: { snowMan: 3 } } },
    log: "0.4 status a snowBall 3 9 450" },
  { skill: "snowBall_cast", note: "without a snowman", ...one, log: "0.4 say Can only cast on snowman" },
  { skill: "absoluteZero_cast", lv: 2, ...one, log: "0.4 hit a 270 20 262\n0.4 status a ice 4 24" },
  { skill: "blizzard_cast", margin: 0.5, target: "a", foes: { a: [0, 8], b: [9.4, 8] }, meanwhile: { 3: (r) => Object.assign(r.field.foe("a"), { dead: true }) },
    log: "0.4,1.4,2.4 hit b 80 0 361 (-1,0,0)\n3.4 endMove" },
  { skill: "blizzard_cast", note: "round himself", margin: 0.5, target: "self", foes: { a: [0, 9.4] }, log: "0.4+1x6 hit a 80 0 361 (0,-1,0)" },
  { skill: "arcticEmperor", margin: 0.5, foes: { a: [0, 8.4] }, outlasts: 0.3,
    log: `0.3+1x8 status a frost 1 6
          8.3 hit a 240 0 271
          8.3 dot a frost 1 0.01
          8.3 markFoes [a] {root:true,force:all,time:0,of:frost,lv:1}` },
  { skill: "tornado_cast", margin: 0.5, lv: 2, stats: { cha: -99 }, foes: { a: [2.4, 3] },
    log: `${Array(18).fill("~")} hit a 40 0 1 (0.5,0,0)
          0.4 camLock fn
          ~ camLock
          ~ endMove` },
  { skill: "tornado_cast", note: "as a typhoon dies when it has dealt its share", learned: [344], ...one, outlasts: 0.4,
    log: `0 say typhoon1
          0.8 endMove
          ${Array(11).fill("~")} hit a 20 1 1 *` },
]);

it("steers his tornado with the keys", () => {
  // The wind starts about 2 m ahead and reaches little more than 1 m at level 1, so a foe 9 m to
  // the side can be hit only if the keys carry the wind there.
  const r = new Recorder("pgn", { foes: { a: [9, 2] } });
  // Worked out once, before the cast. The hero is turned to face the wind while he steers, so a
  // direction asked of `local` in each frame would swing round with him.
  const right = r.hero.local(1, 0, 0);
  r.hero.keyDir = () => right;
  // Five seconds are plenty: steered steadily, a level 1 wind nears 5 m/s. The number of hits
  // hangs on how the pulses fall while it passes, so one is enough here.
  expect(r.cast("tornado_cast").pass(5).log("hit").length).toBeGreaterThan(0);
});

it("may earn a repeat only in the first run after a bar, and sets its cooldown there", () => {
  // Each throw is a 0, which wins. A repeat that rolled again would therefore earn another, and
  // the log would show a second `perform`.
  const r = new Recorder("pgn", {
    learned: [431],
    dice: [0, 0, 0],
    ...one,
    hero: { agi: (time) => time / 2 },
  });
  // The hook is called by hand, before the skill, as it marks the spell as fresh. It reads the
  // spell and the level; `secs` plays no part in it.
  r.hooks.cast?.(r.hero, { spell: "frozenBlast", lv: 3, secs: 2 });
  r.cast("frozenBlast_cast", { lv: 3 }).pass(5);
  // The cooldown is 9 + 3 * 3 = 18, halved by the `agi` given above to 9. It appears once, since
  // the repeat passes through no bar. The full list is compared, so an extra entry of either kind
  // fails.
  expect(r.log("cooldown", "perform")).toEqual([
    "0 cooldown frozenBlast 9",
    "0.5 perform frozenBlast_cast 3",
  ]);
});

it("rains a repeat of his comets where their dead target stood", () => {
  // The buff grants one repeat without a roll, so no passive and no dice are needed.
  const r = new Recorder("pgn", { buffs: { multiCast: 1 }, ...one });
  // Makes the cast a fresh one, so that the target and its place are noted anew.
  r.hooks.cast?.(r.hero, { spell: "fallingComets", secs: 2 });
  // The chain runs first: the cast, then half a second in which one comet starts, at 0.4. Then the
  // target dies, with four comets of the first run and the whole repeat still to come.
  Object.assign(r.cast("fallingComets_cast").pass(0.5).field.foe("a"), { dead: true });
  // Level 1 drops 2 + 3 = 5 comets a run, and two runs make 10. The log reaches back to the start,
  // so the comet from before the death is counted too.
  expect(r.pass(5).log("fxAt")).toHaveLength(10);
});

it("freezes those around him only from behind a shield that holds", () => {
  const r = new Recorder("pgn", {
    learned: [423],
    buffs: { iceShield: 1 },
    dice: [0, 0],
    foes: { a: [0, 4.9] },
  });
  // If the buff were missing, the value would go to a throwaway object, and the test would fail at
  // its expectation and not here.
  Object.assign(r.hero.mineBuff("iceShield") ?? {}, { left: 100 });
  // The hits come at 1 s and 2 s. A hit of 100 equals what is left and does not count as held; 99
  // does. The hook itself takes nothing off the shield, so both meet the same 100.
  for (const dmg of [100, 99]) r.pass(1).hooks.intake?.(r.hero, { dmg, ko: 1, from: null });
  // The frost follows the second hit by 0.1 s. Its 5 s are cha(2) at 2.5 each.
  expectLog(r.pass(1), "2.1 status a frost 1 5");
});
