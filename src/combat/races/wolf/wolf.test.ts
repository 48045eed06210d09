// The hero has atk 100; tal(x) is 2x and debuff(t) is 2t. Dummies are 0.5 m wide, and "out" ones stand just outside.
import { raceCases } from "../testing/cases";
import type { Recorder } from "../testing/recorder";

const kill = (name: string) => (r: Recorder) => Object.assign(r.field.foe(name), { dead: true });
const set = (state: Partial<Recorder["state"]>) => (r: Recorder) => Object.assign(r.state, state);

// biome-ignore format: a case a paragraph
raceCases("wlf", [
  { skill: "crusader", note: "heals from the largest hit, each foe with a roll of his own", lv: 2,
    stats: { lck: 50 }, dice: [0, 0.5], pas: { lawBringer: 40 }, foes: { a: [2.4, 3.4], b: [0, -1.4], out: [0, 3.6] },
    log: `1.4 hit a 140 0 212 (0,0.5,0)
          1.4 hit b 143 0 212 (0,0.5,0)
          1.4 hitFx crusader a 1.7
          1.4 hitFx crusader b 1.7
          1.4 heal 72` },
  { skill: "crusader", note: "keeps the stats and the reach of its start", hero: { rm: 2 }, foes: { a: [4.4, 6.4] },
    meanwhile: { 1: (r) => Object.assign(r.stats, { atk: 900, tal: 400 }) },
    log: "1.4 hit a 80 0 211 (0,0.5,0)" },

  { skill: "powerBreak", lv: 2, learned: [422],
    foes: { big: { at: [1.4, 5.4], stats: { atk: 500 } }, small: { at: [0, 1], stats: { atk: 90, cha: 50 } }, rock: { at: [0, 2], immune: true }, out: [0, 5.6] },
    log: `0.7 hit big 110 0 213 (0,0.5,0)
          0.7 hit small 110 0 213 (0,0.5,0)
          0.7 hit rock 110 0 213 (0,0.5,0)
          0.7 hitFx nAttack big 1.5
          0.7 hitFx nAttack small 1.5
          0.7 status big powerBreak 3 30 15
          0.7 status small powerBreak 3 22 9` },
  { skill: "armorBreak", lv: 3, foes: { a: { at: [3.4, 6.4], stats: { def: 77 } }, out: [3.6, 2] },
    log: `0.7 hit a 160 0 213 (0,0.5,0)
          0.7 hitFx nAttack a 1.5
          0.7 status a armorBreak 3 30 7` },
  { skill: "thirdRend", foes: { whole: [2.4, 4.4], broken: { at: [0, 1], statuses: { powerBreak: 2, armorBreak: 3 } }, out: [0, -0.6] },
    log: `0.6 hit whole 130 0 422 (0,0.5,0)
          0.6 hit broken 230 0 422 (0,0.5,0)` },

  { skill: "crossBreak", margin: 0.5, lv: 2, learned: [264], foes: { a: [0, -5.4], high: [1, 0, 7.9], out: [5.6, 0] },
    log: `1.2 markGrand (0,0.6,0) 2
          1.2 shake 0.4
          1.2 blur 4 4 * 0.5 0.5 speedMask [0,0.1,0.2,0.2]
          1.2 hit a 220 10 262
          1.2 hit high 220 10 262` },
  { skill: "grandCross", note: "has the mark's level", margin: 0.5, foes: { a: [0, 26.4], out: [0, 13.4] },
    meanwhile: { [-1]: (r) => r.hero.markGrand(r.field.point([0, 20]), 3) },
    log: `0 unmarkGrand
          0.6 shake 0.4
          0.6 hit a 480 10 264` },
  { skill: "grandCross", note: "without a mark", foes: { a: [0, 1] }, log: "" },

  { skill: "bladeFang", lv: 2, learned: [403], hits: [0.3, 0.5, 0.8], foes: { a: [2.4, 4.4], out: [0, 4.6] },
    log: `0.3,0.8 hit a 98 0 302 (0,0,0.5)
          0.5 hit a 98 0 302 (0,0,-0.5)
          0.3,0.5,0.8 hitFx bladeFang a 1.7
          0.3,0.5,0.8 sp 1` },
  { skill: "bladeFang", note: "without hit times", foes: { a: [0, 1] }, log: "" },
  { skill: "bladeSong", lv: 2, foes: { a: [2.4, 6], out: [1.6, 0] }, log: "0.9+0.2x9 hit a 62 1 351 (0,0.2,0)" },
  { skill: "bladeSong", note: "finishes by the waves that met somebody", learned: [354], foes: { a: [0, 6], far: [0, 10.4] },
    meanwhile: { 1.4: kill("a") },
    log: `0.9+0.2x3 hit a 56 1 351 (0,0.2,0)
          2.4 blur 4 2 * 0.5 0.5 speedMask [0,0.1,0.1,0.2]
          2.4 hit far 180 5 354 (0,0.2,0)` },
  { skill: "dualBrand", margin: 0.5, foes: { behind: [0, -4.9], both: [2.4, 3], out: [0, -5.1] },
    log: `0.5,0.8 hit behind 148 0 434 (0,0.5,0)
          0.5,0.8,1,1.3 hit both 148 0 434 (0,0.5,0)
          0.5,0.5,0.8,0.8,1,1.3 sp 1` },
  { skill: "twinResonance", margin: 0.5, outlasts: 2, dur: 3, foes: { close: [0, 0.9], near: [2, -0.1], far: [0, 34.5], behind: [0, -3] },
    log: `2 fxAt twinResonance (0,0,0) f
          2,2.4 hit near 175 2 444
          2,2.4 hitFx twinResonance near 1 (0,0,0)
          17.6 hit far 175 2 444
          17.6 hitFx twinResonance far 1 (0,0,0)` },
  { skill: "twinResonance", note: "stops for good when he falls", margin: 0.5, outlasts: 2, foes: { a: [0, 4], b: [0, 12] },
    meanwhile: { 3: set({ down: true }), 4: set({ down: false }) },
    log: "2.4,2.8 hit a 175 2 444" },

  { skill: "provoke", lv: 2, pas: { wildHeart: 1 }, target: "a", foes: { a: [0, 9] }, log: "0.8 status a provoke 2 30 360" },
  { skill: "provoke", note: "on a target that has died", target: "a", foes: { a: [0, 9] }, meanwhile: { 0.5: kill("a") }, log: "" },
  { skill: "artCancel", lv: 2, learned: [423], foes: { a: [3.4, 2.4], out: [0, 2.6] },
    log: `0 unlock 5
          0 blur 5 2 * 0.5 0.5 speedMask [0,0.1,0,0.4]
          0.6 hit a 110 0 323 (0,0.5,0)
          0.6 hitFx artCancel a 1.5
          0.6 sp 1
          0.6 status a artCancel 1 1` },
  { skill: "artBreaker", target: "a", foes: { a: [0, 29.9] },
    log: `1 hit a 160 0 423
          1 hitFx artBreaker a 1.5
          1 sp 1
          1 status a artCancel 1 1` },
  { skill: "artBreaker", note: "beyond 30 m", target: "a", foes: { a: [0, 29.9, 3] },
    log: `1 word a MISS
          1 say Target too far` },
  { skill: "mirrorBlade", target: "a", foes: { a: [0, 9] }, meanwhile: { 0.1: set({ hp: 900 }), 1: set({ hp: 650 }) },
    log: `1.4 effect a 250
          1.4 hitFx mirrorBlade a 1.5` },
  { skill: "mirrorBlade", note: "when he has gained", target: "a", foes: { a: [0, 9] }, meanwhile: { 1: set({ hp: 1200 }) },
    log: `1.4 effect a 0
          1.4 hitFx mirrorBlade a 1.5` },

  { skill: "feralStrike", lv: 3, dur: 1, foes: { passed: [2.4, -6.4], ahead: [0, 2.4], out: [0, 2.6] },
    log: `0 unlock 3
          0.3 ghost true
          0.6,~ ghost false
          0.6 hit passed 140 0 343 (0,0.5,0)
          0.6 hit ahead 140 0 343 (0,0.5,0)
          0.6,0.6 sp 1` },
  { skill: "feralAssault", note: "finishes all whom it has passed, and all around", margin: 0.5, foes: { passed: [6.4, -6], around: [0, 6.4], out: [0, 6.6] },
    log: `0 unlock 5
          0.9 ghost true
          2.1,~ ghost false
          0.9+0.3x4 hit passed 170 6 443 (0,0.5,0)
          0.9+0.3x4 hitFx feralStrike passed 1.5
          2.1 hit passed 280 6 443 (0,0.5,0)
          2.1 hit around 280 6 443 (0,0.5,0)
          2.1 hitFx feralAssault passed 1.5
          2.1 hitFx feralAssault around 1.5` },
]);
