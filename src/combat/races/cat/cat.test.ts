// The hero has atk 100, def 50 and 1000 HP; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t and agi(t) half. Dummies are 0.5 m wide
// and look the way that he does; "out" ones stand just outside.
import { BoxGeometry, Mesh, Object3D } from "three";
import { describe, expect, it } from "vitest";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder, type Setup } from "../testing/recorder";

/**
 * Checks the cat's skills and hooks by what they do to a recorder that stands in for the fight.
 * The table gives a skill, a set-up and the log that its cast should leave; a time such as
 * 0.7+0.4x5 stands for five moments 0.4 s apart, the first at 0.7. Below it, recorders are built
 * by hand and the hooks are called directly, because their answers matter as well as the log.
 * Chance is pinned down through roll, random or a list of dice, so a change in the order or number
 * of draws can break a case whose numbers are still right.
 */
const lucky = { roll: () => true };
/**
 * Turned towards the hero. In the two cases that use it, passive 413 doubles the blow on the other
 * foe, whose back is turned, but not on this one: 60 against 120 in forwardLunge, 70 against 140
 * in reverseThrust.
 */
const facing = { at: [0, 2], facing: 180 } as const;
/**
 * Already wounded, which is what lets passive 443 add its effect of 90. In nAttack2 the same foe
 * turned to 74 degrees is hit by the hidden blade and gets no such effect.
 */
const bleeding = { at: [0, 2], statuses: { bleed: 2, disarm: 1 } } as const;

// biome-ignore format: a case a paragraph
raceCases("cat", [
  { skill: "nAttack1", note: "finds only backs with the hidden blade", learned: [332], hero: { crit: (dmg) => dmg + 1 },
    foes: { back: { at: [0, 2], facing: 44 }, side: { at: [1, 1], facing: 46 }, tower: { at: [-1, 1], race: 6 }, Buiten2: [0, 1], out: [0, 2.6] },
    log: `0.4 hit back 90 1 331 (0,0.5,0)
          0.4 hit side 51 1 1 (0,0.5,0)
          0.4 hit tower 51 1 1 (0,0.5,0)
          0.4 hit Buiten2 51 1 1 (0,0.5,0)
          0.4 say HiddenBlade!` },
  { skill: "nAttack2", note: "opens no wound with the hidden blade", learned: [433, 443], hero: { weapon: "w_cat59" },
    foes: { a: { ...bleeding, facing: 74 }, b: { ...bleeding, facing: 76 } },
    log: `0.42 hit a 137 1 332 (0,0.5,0)
          0.42 hit b 37 1 2 (0,0.5,0)
          0.42 effect b 90
          0.42 sp 1
          0.42 sp 2` },
  { skill: "nAttack3", foes: { a: [0, 2] },
    log: `0.32 hit a 30 1 3 (0,0.3,0)
          0.52 hit a 40 1 3 (0,0.3,0)` },
  { skill: "nAttack4", note: "opens a wound without landing", learned: [443], foes: { a: { ...bleeding, at: [2.4, 0] } }, hero: { hit: () => 0 },
    log: `0.32,0.52 effect a 90` },

  { skill: "luckyCard", note: "with the joker", lv: 3, learned: [402], stats: { lck: 40 }, target: "a", hero: { ...lucky, random: () => 0.5 },
    foes: { a: { at: [0, 15], stats: { lck: 10, cha: 100 } } },
    log: `0.5 hit a 95 1 203 (0,1,0)
          0.5 afflict a doom 1 30 0` },
  { skill: "luckyCard", note: "falls short without a target", foes: { a: [0, 4] }, log: "0.5 hitFx luckyCard (0,1,0) 0" },
  { skill: "powerShuffle", lv: 2, learned: [422], hero: { random: () => 0.9 },
    log: `0.4 buffSelf {status:lckUp,lv:1,time:75,value:0}
          0.4 buffSelf {status:talDown,lv:1,time:75,value:30}` },
  { skill: "lifeGamble", note: "won", hero: lucky, log: "0.4 addHeal 500" },
  { skill: "lifeGamble", note: "lost", log: "0.4 addDamage 500" },
  { skill: "lifeGamble", note: "lost and forgiven once", learned: [422], meanwhile: { 1: (r) => r.cast("lifeGamble") }, outlasts: true,
    log: `0.4 fxAt evenOdds_hit (0,0,0)
          1.4 addDamage 500
          1.4 fxAt lifeGamble_hit (0,0,0)` },
  { skill: "skillGamble", note: "won", hero: { ...lucky, curSp: () => 81 },
    log: `0.4 useMana -50 true
          0.4 sp 19` },
  { skill: "skillGamble", note: "lost", hero: { curSp: () => 81, mana: () => 7 },
    log: `0.4 useMana 3 true
          0.4 sp -40` },
  { skill: "luckyDice", margin: 0.5, lv: 2, learned: [432], stats: { lck: 40 }, hero: { random: () => 0.5 }, foes: { a: [0, -6.4], out: [6.6, 0] },
    log: "0.5 hit a 80 1 232 (0,1,0)" },
  { skill: "doubleDown", note: "falls on himself and his friend", outlasts: 0.3, foes: { friend: { at: [1.4, 0], player: "ally" }, out: [0, 1.6] },
    log: `0.7+0.4x5 hit friend 20 5 233
          0.7+0.4x5 selfHit 20 5 233` },
  { skill: "doubleDown", note: "falls on a foe", margin: 0.5, learned: [432], outlasts: 0.3, hero: { random: () => 0 }, foes: { a: [0, 18], beside: [0, 20.4] },
    log: `0.7+0.4x5 hit a 20 7 233
          0.7+0.4x5 hit beside 20 7 233` },
  { skill: "twoPair", target: "a", buffs: { bless: 2, valor: 3, noForce: 1 }, foes: { a: { at: [0, 9], statuses: { poison: 1, enrage: 2, charm: 1 } } },
    log: `0.4 afflict a bless 2 9 0
          0.4 afflictSelf [[poison,1,9,0]]
          0.4 buffSelf {status:enrage,lv:2,time:9,value:0}` },
  { skill: "twoPair", note: "with a friend", target: "a", buffs: { bless: 2, poison: 1 }, foes: { a: { at: [0, 9], player: "ally" } },
    log: `0.4 giveAlly a ...
          0.4 afflict a poison 1 9 0` },
  { skill: "copycat", target: "a", foes: { a: { at: [0, 9], record: { lastDamage: 201 } } }, log: "0.4 effect a 150" },
  { skill: "copycat", note: "with nothing to copy", target: "a", foes: { a: [0, 9] }, log: "0.4 say Copycat fail: no damage to copy" },
  { skill: "grandCasinoArcade", margin: 0.5, stats: { lck: 121 }, foes: { a: [0, 24], tower: { at: [0, 3], race: 6 } },
    log: "3.7+2.7x3 hit a 777 1 277" },
  { skill: "grandCasinoArcade", note: "without luck", hits: [2], buffs: { doom: 1 }, foes: { a: [0, 3], friend: { at: [0, 24], player: "ally" } },
    log: `2 afflictSelf [[doom,2,60,0]]
          2 giveAlly friend {afflict:[[doom,1,60,0]]}
          0.4,2.7 shake 2` },
  { skill: "flyingDagger", lv: 2, learned: [403], target: "a", foes: { a: [0, 10], right: [0.9, 10] },
    log: `0.6 hit a 86 1 302 (0,1,0)
          0.6 hit right 74 1 302 (0,1,0)` },
  { skill: "disarm", lv: 2, learned: [443], target: "a", foes: { a: [5, 5] },
    log: `0.6 hit a 90 1 99 (0,1,0)
          0.6 status a disarm 2 18 20
          0.6 markFoes [a] {disarm:18,drainMp:20,drainSp:20,time:18}` },
  { skill: "bleed", note: "bites only while the foe runs", target: "a", foes: { a: [0, 5] }, outlasts: 0.6,
    meanwhile: { 2: (r) => Object.assign(r.field.foe("a"), { moving: true }), 4: (r) => Object.assign(r.field.foe("a"), { moving: false }) },
    log: `0.6 hit a 80 1 99 (0,1,0)
          0.6 status a bleed 1 24 0
          ~,~ effect a 5
          ~,~ markFoes [a] {drainMp:3,drainSp:1,time:0}` },
  { skill: "forwardLunge", learned: [413], foes: { front: facing, back: [0, 4.4] },
    log: `0.3+0.1x4 hit front 38 1 311 (0,0.5,0)
          0.7 hit front 60 3 99 (0,1,0)
          0.7 hit back 120 3 99 (0,1,0)` },
  { skill: "reverseThrust", learned: [413], target: "back", foes: { back: [0, 3], front: facing, out: [0, -1] },
    log: `0.3,0.7 hit back 140 5 313
          0.3,0.7 hit front 70 5 313` },
  { skill: "backflip", lv: 2, learned: [423], dur: 0.9,
    log: `0 unlock 5
          0.4 ghost true
          0.8,~ ghost false` },
  { skill: "heartRipper1", lv: 2, target: "a", foes: { a: [0, 9] },
    log: `0.4 warp (0,8.5,0)
          0.6 hit a 150 0 324
          1 hit a 110 0 324` },
  { skill: "finishingBlow1", learned: [443], target: "a", foes: { a: bleeding },
    log: `0.7,1,1.5 hit a 799 0 423
          1.5 effect a 90
          1.8 hit a 199 0 423` },
  { skill: "moonBlade", margin: 0.5, foes: { a: [4.4, 0] },
    log: `0.4 hit a 100 1 351
          0.4 status a cut 2 1 0
          0.4 markFoes [a] {cut:2,time:1}` },
  { skill: "moonStorm", margin: 0.5, foes: { a: { at: [0, 9.6], immune: true } }, log: "0.8,0.9,1 hit a 80 1 351" },
  { skill: "deltaStrike", foes: { a: [6, 6], out: [2, 0] },
    log: `0.3,0.8,1.3 status a lock 1 3 0
          1.3 fxAt deltaStrike_cat (3,6,0) *
          1.3 fxAt deltaStrike_cat (-3,6,0) *
          2.1+0.1x6 hit a 50 1 371 (0,0,1)
          2.9 hit a 410 1 373 (0,0,1)` },
  { skill: "swiftPace", target: "a", foes: { a: { at: [0, 9], facing: 180 } }, log: "0.3 warp (0,10,0)" },
  { skill: "pillagePlunge", foes: { a: [2, -2.4] },
    log: `0.8 hit a 240 0 434 (0,0,0.5)
          0.8 status a pillage 5 60 0
          0.8 markFoes [a] {pillage:5,time:60}` },
  { skill: "supportFire", note: "stops when six shots have used his SP up", margin: 0.5, outlasts: true, hero: { random: () => 0 }, foes: { a: [-7.5, 27] },
    meanwhile: { [-1]: (r) => { r.state.sp = 17; } },
    log: `~,~,~,~,~,~ hit a 300 3 444
          ~ sp -12
          ~ perform supportFire0 1` },
]);

describe("the cat's hooks", () => {
  // The spread is shallow: a case that gives foes of its own replaces the default foe and must
  // name an a again if it needs one.
  const cat = (setup: Setup): Recorder => new Recorder("cat", { foes: { a: [0, 2] }, ...setup });

  // The rows pair a rule with its near miss. 1070 has a 7 among its last four digits, which is
  // enough for 442, but ends in 0, which is nothing to 244; in 70000 the 7 lies beyond those four.
  // 13 gives 129 and not 130, because 1.3 in single precision is slightly less than 1.3 and the
  // product is rounded down, while 1.2 comes out slightly more and gives a full 120. In the last
  // row the digit 2 asks for 242, so 241 does not help.
  it.each([
    [1070, [442], 170],
    [1070, [244], 100],
    [997, [244], 170],
    [70_000, [442], 100],
    [13, [243], 129],
    [12, [242], 120],
    [12, [241], 100],
  ])("at %i HP with %j makes 100 into %i", (hp, learned, dmg) => {
    const r = cat({ learned });
    r.state.hp = hp;
    // Code 1 is below 10, so it is only the lack of passive 401 that keeps lucky false.
    expect(r.hooks.outgoing?.(r.hero, r.field.foe("a"), 100, 1)).toEqual({ dmg, lucky: false });
  });

  it("dodges twice as often on the run, and never a sleeper's blow", () => {
    const dodges = (running: boolean, statuses = {}) => {
      // A new recorder for each question, so that each one starts with the same draw. Two evasion
      // passives give a chance of 16 on the run and 8 at rest, and 0.15 lies between them.
      const r = cat({
        learned: [361, 363],
        dice: [0.15],
        hero: { running: () => running },
        foes: { a: { at: [0, 2], statuses } },
      });
      return r.hooks.dodge?.(r.hero, { from: r.field.foe("a") });
    };
    // The third question differs from the first only in the sleep, so its null comes from the
    // state of the striker and not from the dice.
    expect([dodges(true), dodges(false), dodges(true, { sleep: 1 })]).toEqual(["EVADE", null, null]);
  });

  it("sends a blow to whom the roulette draws, or keeps it", () => {
    // Each blow takes two draws: whether the roulette turns, then who is drawn. With one foe near
    // there are two lots, so 0.4 picks the foe and 0.6 the blank.
    const r = cat({ buffs: { damageRoulette: 1 }, dice: [0, 0.4, 0, 0.6] });
    const take = () => r.hooks.intake?.(r.hero, { dmg: 70, ko: 3, from: null });
    // A null leaves the blow with the cat. The log therefore holds one effect for the two blows.
    expect([take(), take()]).toEqual([{ dmg: 0, ko: 0, word: "DEFLECT" }, null]);
    expectLog(r, "0 effect a 70");
  });

  it("rises with 1 HP, and with 99 three seconds later", () => {
    // Passive 264 alone counts as tier 2, with a chance of 12. The draw of 0.11 wins there and
    // would lose at the 6 of tier 1. It is the one draw laid out, and the second death is expected
    // to stand.
    const r = cat({ learned: [264], dice: [0.11] });
    expect([r.hooks.dying?.(r.hero), r.hooks.dying?.(r.hero)]).toEqual([1, 0]);
    // Four seconds are enough for the rise at 3 s to run. The second shelter starts just as the
    // first one runs out.
    expectLog(r.pass(4), "0 perform nineLives 2\n3 rise 99\n0,3 buffSelf {status:noDamage,lv:1,time:3}");
  });

  // The moments come from the schedules of the hidden weapon. The card leaves the hand at 0.4: a
  // cut at 0.45 is found by the check at 0.5, which keeps the weapon away, and one at 0.55 by the
  // check at 0.6, which brings it back. A dagger has a single check at 0.6, so a cut at 0.7 comes
  // too late for it and the weapon returns at 0.95.
  it.each([
    ["luckyCard", 9, true],
    ["luckyCard", 0.45, false],
    ["luckyCard", 0.55, true],
    ["bleed", 0.55, false],
    ["bleed", 0.7, true],
  ])("has his weapon after %s is cut at %d: %s", (skill, cut, shown) => {
    const r = cat({ target: "a" });
    // A plain mesh, since skinned ones are passed over when the weapon is hidden. It starts out
    // visible, so the rows that expect false need a real hiding.
    const blade = Object.assign(new Mesh(new BoxGeometry()), { userData: { weapon: 1 } });
    // The weapon is looked up under a node of exactly this name; with another name nothing would
    // be hidden.
    r.hero.avatar.root.add(Object.assign(new Object3D(), { name: "mount_Hand_R" }).add(blade));
    // The last second lets the moments still due after the cut run out before the blade is looked
    // at.
    r.cast(skill).pass(cut).cut().pass(1);
    expect(blade.visible).toBe(shown);
  });
});
