// The hero has atk 100; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t and agi(t) half. Dummies are 0.5 m wide and have no defence
// to speak of, and "out" ones stand just outside.
import { Object3D } from "three";
import { expect, it } from "vitest";
import { newMonsterRecord } from "../../monsters/record";
import { hitDamage } from "../../rules/formulas";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder, type Setup } from "../testing/recorder";

/**
 * The commonest setting: one foe, locked, straight ahead at 8 metres. Places are given as right
 * and ahead of the hero.
 */
const one = { target: "a", foes: { a: [0, 8] } } as const;
/**
 * Writes straight into the foe's record, so a case can raise blowsTaken without landing a blow.
 */
const change = (fields: object) => (r: Recorder) => Object.assign(r.field.foe("a"), fields);
const beastStats = { lv: 4, mhp: 10000, atk: 200, def: 0, lck: 0, tal: 50 };
/**
 * Expected beast damage goes through the game's own formula, so these rows follow a change to
 * hitDamage instead of holding a number of their own.
 */
const beastBlow = (dmg: number): number => hitDamage(dmg, beastStats, {});

/** His summon stands beside him. */
const summoned = (model: string, summon = {}) => ({
  // The key -1 puts the summon in place ahead of the skill, whose own log counts from 0. A skill
  // that looks for its beast as it starts will thus find it.
  [-1]: (r: Recorder) => {
    const pos = r.field.point([0, 0]);
    const m = newMonsterRecord({ nr: -1, name: model, root: new Object3D(), pos, stats: beastStats, summon });
    // Each call builds a new object but hands out the same record and the same place, with the hit
    // points as they are at that moment.
    r.hero.ownSummon = () => ({ name: model, model, m, hp: m.hp, pos });
  },
});

// biome-ignore format: a case a paragraph
raceCases("mnk", [
  { skill: "nAttack1", learned: [401, 433, 262], dice: [0.11, 0], foes: { a: [1.4, 7.4], b: [0, 1] },
    log: `0.4 hit a 60 2 99 (0,0.5,0)
          0.4 hit b 60 2 99 (0,0.5,0)
          0.4 useMana -8
          0.4 say FireRune!` },
  { skill: "nAttack2", hero: { weapon: "w_mnk59" }, foes: { a: [0, 7.9], out: [0, 2.9] }, log: "0.3 hit a 37 3 2 (0,0.5,0)" },
  { skill: "mikeBlink1", target: "a", foes: { a: [0, 20], b: [0, 16.6], out: [0, 16.4] },
    log: `0.3 weaponTo mikeBlink (0,20,0) *
          0.5 hit a 60 1 401 (0,0.5,0)
          0.5 hit b 60 1 401 (0,0.5,0)
          0.7 weaponBack mikeBlink` },
  { skill: "mikeBlink2", target: "a", foes: { a: [0, 20] }, meanwhile: { [-1]: (r) => r.cast("mikeBlink1") }, outlasts: true,
    log: `0.3 hit a 60 1 2 (0,0.5,0)
          0.5 hit a 60 1 401 (0,0.5,0)
          0.5 weaponBack mikeBlink` },
  { skill: "phoenixArmor_nAttack", note: "after a long rest", ...one, outlasts: 0.4, log: "0.4 carryFx mnk fireBall4 *\n~ hit a 200 1 204 *" },
  { skill: "gadinaArmor_nAttack1", margin: 0.5, foes: { right: [2.9, 1.5], left: [-2.9, 1.5] },
    log: `0.3 hit right 100 5 1 (0,0.5,0)
          0.6 hit left 100 5 4331 (0,0.5,0)
          0.3 addHate right 100
          0.6 addHate left 100` },
  { skill: "gadinaArmor_nAttack2", margin: 0.5, foes: { a: [0, -4.4] }, log: "0.42,0.62 hit a 100 3 4332 (0,-0.5,0)" },
  { skill: "gadinaArmor_nAttack3", margin: 0.5, foes: { a: [0, 6.4] }, log: "0.42 hit a 200 20 4333 (0,0.5,0)" },

  { skill: "fireBall_cast", lv: 2, learned: [232, 402], target: "a", foes: { a: [0, 8], behind: [0, 10] }, outlasts: 0.4,
    log: `0.4 toOthers shot:fireBall2:300:200 *
          ~ hit a 160 1 202 (0,0.3,0)
          ~ dot a burn 2 8 {dmg:8,every:1}` },
  { skill: "fireKeep_cast", learned: [432], target: "a", foes: { a: { at: [0, 8], player: "foe" } }, outlasts: 0.4,
    log: `~ hit a 80 1 201 *
          ~ status a burn 5 8` },
  { skill: "flashFire", margin: 0.5, lv: 2, learned: [442], foes: { a: [5.4, 0] }, log: "0.6+0.3x4 hit a 68 0 242" },
  { skill: "blazingArrow", margin: 0.5, dice: [0.23], foes: { a: [0, 38.9], b: [0, 3.5] }, outlasts: 3,
    log: `3.15,3.3 hit b 240 0 234
          3.15 dot b burn 4 16 {dmg:16,every:1}
          4.8 hit a 240 0 234
          4.8 dot a burn 4 16 {dmg:16,every:1}
          4.8 summon {name:phoenix,at:(0,-2,0),model:Phoenix4,owned:true,time:Infinity,every:1.5,range:10,lv:4,mind:true}` },
  { skill: "skyCrimson", meanwhile: summoned("Phoenix4", { mIntenseFireLv: 2 }), foes: { a: [0, 10], out: [0, -24.6] }, outlasts: 0.3,
    log: `0.3 summonMove skyCrimson
          ~ summonBlow a ${beastBlow(80 + 24)} 1 ...` },
  { skill: "skyCrimson", note: "with a lesser bird", meanwhile: summoned("Phoenix3"), log: "0.3 say SkyCrimson can only be used with Phoenix4" },
  { skill: "planetBreaker", margin: 0.5, meanwhile: summoned("Gadina4", { mSwordLv: 3 }), foes: { near: [0, 5.4], far: [12.4, 0] }, outlasts: 0.3,
    log: `1.1,1.4,1.7 summonBlow near ${beastBlow(240)} 10 (0,-1,0) *
          1.1,1.4,1.7 summonBlow far ${beastBlow(5)} 5 (-2,0,0) *` },
  { skill: "planetBreaker", note: "while it is busy", meanwhile: summoned("Gadina4"), hero: { summonMove: () => false }, log: "0.3 say Gadina is not ready" },
  { skill: "worldIgnition_cast", ...one, outlasts: 0.4,
    meanwhile: { [-1]: change({ blowsTaken: 5000 }), 1: change({ blowsTaken: 5799 }), 2: change({ blowsTaken: 5800 }) },
    log: `0.4 status a ignite 1 120 800
          0.4 markFoes [a] {ignite:1,time:120}
          2.02 dot a ignite 1 0.01
          2.02 markFoes [a] {ignite:0}
          2.52 effect a 800` },
  { skill: "worldIgnition_cast", note: "that has run out", ...one, stats: { cha: -600 }, meanwhile: { 9: change({ blowsTaken: 9000 }) },
    log: `0.4 status a ignite 1 5 800
          0.4 markFoes [a] {ignite:1,time:5}` },

  { skill: "groundLock_cast", lv: 2, learned: [332, 403], ...one, outlasts: 0.4,
    log: `0.4 status a groundLock 4 10
          0.4 hit a 56 1 302 (0,0,0.5)
          3.4 hit a 96 10 403 (0,0,0.5)` },
  { skill: "stoneHammer_cast", margin: 0.5, lv: 2, learned: [443], target: "a", foes: { a: [0, 8], b: [2.4, 8] }, outlasts: 0.4,
    meanwhile: { 1: (r) => r.field.foe("a").pos.copy(r.field.point([0, 1])) }, log: "1.4 hit b 200 40 342" },
  { skill: "earthPulse", margin: 0.5, meanwhile: summoned("Gadina4"), foes: { a: [0, 9], rim: [5.2, 8.2] }, outlasts: 5,
    log: `~,~,~,~,~ hit a 1999 10 334 *
          ~ hit rim 1999 10 334 *` },
  { skill: "earthPulse", note: "without a summon", foes: { a: [0, 9] }, outlasts: 5, log: "~,~,~,~,~ hit a 250 10 334 *" },
  { skill: "volcanicEruption_cast", margin: 0.5, foes: { a: [0, 7.6], friend: { at: [12.4, 20], player: "ally" }, out: [0, 7.4] },
    log: `0.8+0.5x22 hit a 198 1 344 (0,0,0.2)
          0.8+0.5x22 hit friend 198 1 344 (0,0,0.2)` },
]);

// biome-ignore format: one case a line
it.each<[string, Setup, number, number]>([
  ["fireBall",         { learned: [223], ...one },                2, 6],
  ["fireBall",         { learned: [402] },                        5, 5.5],
  ["groundLock",       { buffs: { instantCast: 1 } },             0, 10.5],
  ["volcanicEruption", { buffs: { instantCast: 1 } },             3, 120],
  ["volcanicEruption", { learned: [431], dice: [0.11] },          0, 120],
  ["anything",         { learned: [431], dice: [0.12] },          3, 7.5],
])("casts %s with %j in %d s and rests it for %d", (spell, setup, secs, rest) => {
  // The hero comes after the spread, so this agi replaces whatever hero a row might bring. Halving
  // makes the expected rests easy to trace: tier 3 rapidFire gives 12, thus 6; a kept fireball
  // gives 21, halved and rounded up to 11, thus 5.5; an unlisted spell gives 15, thus 7.5.
  const r = new Recorder("mnk", { ...setup, hero: { agi: (time) => time / 2 } });
  // The hook is called directly with a bar of 3 seconds, so a 3 in the table means that the time
  // was left alone. The dice rows stand on either side of the 12 percent chance: 0.11 casts at
  // once and 0.12 doesn't. The eruption with the buff but without the passive must keep its 3
  // seconds. toMatchObject lets the other changes, such as the skipped buff, pass.
  expect(r.hooks.cast?.(r.hero, { spell, lv: 1, secs: 3 })).toMatchObject({ secs });
  expectLog(r, `0 cooldown ${spell} ${rest}`);
});

it("keeps two fireballs, and throws one with each press", () => {
  // No target is set, which together with the passive is what makes the cast hook keep the
  // fireball.
  const r = new Recorder("mnk", { learned: [402] });
  for (let i = 0; i < 2; i++) {
    // The hook has to run before the skill, since it leaves the fireKeep flag in his memory for
    // the cast under way.
    r.hooks.cast?.(r.hero, { spell: "fireBall", lv: 2, secs: 3 });
    r.cast("fireBall_cast", { lv: 2 });
  }
  // Two presses spend the two fireballs. The third finds neither a kept one nor the blink passive,
  // and gives false.
  expect([1, 2, 3].map(() => r.hooks.press?.(r.hero))).toEqual([true, true, false]);
  // The second cast raises the value from 1 to 2 and the time from 60 to 75. Both throws carry
  // level 2, the level at which the fireballs were kept.
  expectLog(
    r,
    `0 buffSelf {status:fireKeep,lv:2,time:60,value:1}
     0 buffSelf {status:fireKeep,lv:2,time:75,value:2}
     0,0 perform fireKeep_cast 2`,
  );
});

// biome-ignore format: one case a line
it.each<[Setup, string | false]>([
  [{ buffs: { fireAvatar: 5, fireKeep: 1 } },                                       "phoenixArmor_nAttack"],
  [{ buffs: { earthForm: 5 } },                                                     "gadinaArmor_nAttack1"],
  [{ learned: [401], target: "a", foes: { a: [0, 12.1] } },                         "mikeBlink1"],
  [{ learned: [401], target: "a", foes: { a: [0, 11.9] } },                         false],
  [{ learned: [401], target: "a", foes: { a: { at: [0, 20], record: { friendly: true } } } }, false],
])("with %j begins his chain with %s", (setup, step) => {
  // The first row wears an armour and holds a kept fireball at once, to show that the armour wins.
  // The distances stand on both sides of 12 metres: 12.1 squared is 146.41, above the limit of
  // 144, and 11.9 squared is 141.61, below it. In the last row the foe is far enough away but
  // friendly, so he isn't struck at.
  const { hooks, hero } = new Recorder("mnk", setup);
  expect(hooks.press?.(hero)).toBe(step);
});

it("whirls his weapon while the bar fills", () => {
  const r = new Recorder("mnk", { learned: [103], foes: { a: [0, 1.9] } });
  // The bar starts 0.69 seconds from now and the whirl waits 0.2 more, so the first blow is due at
  // 0.89 and shows at 0.9. With 0.4 seconds between them the next come at about 1.3 and 1.7. The
  // one after would fall at 2.1, past the bar's end at 1.99, which is why exactly three are
  // expected.
  const t0 = r.hero.now() + 0.69;
  r.hero.castNow = () => ({ t0, until: t0 + 1.3 });
  // Passive 103 is the second tier, so a blow deals 0.25 * 2 * 100 = 50 and has the code 2 + 2 =
  // 4.
  expectLog(r.pass(3), "0.9,~,~ hit a 50 1 4 (0,0.5,0)");
});

it("hurts whoever steps into his trail once for each step, until the stage changes", () => {
  // The short pass lets the tick note where he stands. Without that starting point the warp below
  // would measure no way and lay nothing.
  const r = new Recorder("mnk", { buffs: { runicFlame: 1, runicSand: 1 }, foes: { a: [5, 1] } }).pass(0.1);
  // Moves the foe across the trail and then lets a second go by, so each call is one second of
  // standing there.
  const stand = (right: number): Recorder => {
    r.field.foe("a").pos.copy(r.field.point([right, 1]));
    return r.pass(1);
  };
  // The 2 metres of the warp make 4 when squared, more than the 2.5 that a piece needs, so one of
  // each kind is laid.
  r.hero.warp(r.field.point([0, 2]));
  // He steps in at the second and the fifth place, and the third is merely staying inside. The
  // flame therefore hits twice. The sand holds him once, because its 4 seconds from 1.12 still run
  // at 4.12.
  for (const right of [5, 0, 0, 5, 0, 5]) stand(right);
  // The pieces live cha(5) = 12.5 seconds, so they would still lie here at the last step. That no
  // third hit is logged comes from the changed stage and not from their age.
  Object.defineProperty(r.hero, "nav", { value: null });
  expectLog(stand(0), "1.12,4.12 hit a 48 0 1\n1.12 status a groundLock 1 4");
});
