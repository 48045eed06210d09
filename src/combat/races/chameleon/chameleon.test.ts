// The hero has atk 100, def 50 and 1000 HP; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t and agi(t) half. Dummies are 0.5 m wide
// and look the way that he does; "out" ones stand just outside.
import { describe, expect, it } from "vitest";
import { ScriptedClock } from "../../../core/scripted-clock";
import { Lifetime } from "../../../world/engine/lifetime";
import { isMate } from "../../bodies";
import type { RemoteServices } from "../../hero-api";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder } from "../testing/recorder";
import { chameleonRemote } from "./remote";

const lucky = { roll: () => true };
const target = { target: "a", foes: { a: [0, 9] } } as const;

/** How far ahead a walker gets who starts 9 m ahead and goes on for 8 m. */
function walks({ field }: Recorder): number {
  const pos = field.point([0, 9]);
  const step = field.point([0, 0.1]).sub(field.point([0, 0]));
  for (let i = 0; i < 80; i++) field.nav.move(pos, step);
  return Math.round(field.spot(pos)[1]);
}

// biome-ignore format: a case a paragraph
raceCases("chm", [
  { skill: "nAttack1", ...target, outlasts: 0.2, log: "0 nAttackTimeout 1.5\n~ hit a 45 1 1 *" },
  { skill: "nAttack1", note: "with all that adds to an arrow", learned: [104, 231, 242, 244, 312, 401, 413], buffs: { fatalStrike: 2 }, hero: lucky,
    target: "a", foes: { a: { at: [0, 9], statuses: { poison: 3 } } }, outlasts: 0.2,
    log: `0 nAttackTimeout 0.3
          0.2 unbuff fatalStrike
          ~ hit a 145 1 5 *
          ~ afflict a poison 3 24
          ~ say Poison3` },
  { skill: "nAttack1", note: "rusts a machine", learned: [231, 241, 432], hero: lucky, target: "a", foes: { a: { at: [0, 9], race: 4 } }, outlasts: 0.2,
    log: `~ hit a 45 1 1 *
          ~ afflict a rust 2 20` },

  { skill: "quickFire", ...target, lv: 3, outlasts: true, log: "0.5,0.7+0.1x6,1.4 hit a 25 0 203 (0,0.2,0)" },
  { skill: "quickFire", note: "long", ...target, learned: [402], outlasts: true,
    log: `0.5,1.2 hit a 25 0 201 (0,0.2,0)
          0.7+0.1x4 hit a 35 0 201 (0,0.2,0)` },
  { skill: "needlePrison", margin: 0.5, learned: [422], target: "a", foes: { a: [0, 9], b: [6.4, 9] },
    log: `0.8 status a needlePrison 1 6
          0.8 status b needlePrison 1 6` },
  { skill: "massShot", margin: 0.5, learned: [422], foes: { a: [9.4, 0] },
    log: `0 zoom 15 0.3
          0.8 zoom 10 0.4
          0.8 hit a 123 1 222 (0.5,0,0)` },
  { skill: "poisonVolley", lv: 2, foes: { a: [8, 12], out: [2, 0] },
    log: `0.5 hit a 50 1 254 *
          0.5 afflict a poison 2 16` },
  { skill: "venomShock", lv: 3, target: "a", foes: { a: { at: [0, 9], statuses: { poison: 2 } } },
    log: `0.2 status a venomShock 3 12
          0.2 effect a 94
          0.2 undot a poison` },
  { skill: "rustyDecay", target: "a", foes: { a: { at: [0, 9], statuses: { rust: 2 } } },
    log: `0.2 status a rustyDecay 2 12
          0.2 effect a 111` },
  { skill: "finalEntrapment_cast", note: "holds a walker", ...target, seconds: 11, log: "0.4 setCage (0,9,0) 12", after: (r) => expect(walks(r)).toBe(13) },
  { skill: "finalEntrapment_cast", note: "lets him go after its time", ...target, log: "", after: (r) => expect(walks(r)).toBe(17) },
  { skill: "tormentRain", margin: 0.5, foes: { a: [20, 8] }, meanwhile: { [-1]: (r) => r.hero.setCage(r.field.point([20, 0]), 9) }, outlasts: 1.2,
    log: "2.2 hit a 170 1 273" },
  { skill: "leftStride", ...target, outlasts: true, log: "~,~,~ hit a 45 1 1 *" },
  { skill: "rightStride", note: "pierces, with a ghost that gives no SP", lv: 2, learned: [423], ...target,
    log: `0.366+0.433x5,0.366+0.433x5 hit a 40 2 303 *
          0.366+0.433x5 sp 1
          0 tell dbl:r [(0,9,0)]` },
  { skill: "rightStride", note: "too far", target: "a", foes: { a: [18.1, 0], b: [0.4, 5] }, wallAt: 3,
    log: `0 say Target too far
          0.366+0.433x3 hit b 40 2 301 (0,0.2,0)` },
  { skill: "slayer", fxLv: 4, learned: [352], stats: { mag: 0 }, target: "a", foes: { a: { at: [9, 0], race: 4 }, b: [20, 0] },
    log: `1 castBar 3
          4 castBar 0
          ~ tell eye:machineSlayer_eye:101 [(9,0,1),(9,0,0)]
          4.1 hit a 280 5 324 (2,0,0)
          4.1 hit b 140 5 324 (2,0,0)` },
  { skill: "slayer_fire", lv: 2, foes: { marked: { at: [0, 25], statuses: { slayerMark: 5 } }, out: [1, 9] }, log: "0.1 hit marked 140 5 322 (0,2,0)" },
  { skill: "allSlayer", foes: { a: [0, 30], machine: { at: [0, 3], race: 4 } }, log: "3 hit a 100 5 360" },
  { skill: "allSlayer_fire", note: "takes the nearest four", foes: { far: [0, 6], a: [0, 1], b: [0, 2], c: [0, 3], d: { at: [0, -4], race: 2 } },
    log: ["a", "b", "c", "d"].map((name) => `0.3 hit ${name} 100 5 360`).join("\n") },
  { skill: "allSlain", note: "strikes the living of the list, once", foes: { a: [0, 30], b: { at: [0, 3], record: { dead: true } }, c: [0, 2] }, outlasts: true,
    meanwhile: { [-1]: (r) => { r.hero.mem.chmSlain = [r.field.foe("a"), r.field.foe("b")]; }, 2: (r) => r.cast("allSlain") },
    log: "1 hit a 200 0 371" },
  { skill: "skinShift", buffs: { bless: 1, poison: 1, noDamage: 1 }, hero: { down: () => true },
    log: `0 unbuff bless
          0 unbuff poison
          0 addDamage 100
          0 fallAgain` },
  { skill: "tent_cast",
    log: `0.9 buffSelf {status:tent,lv:5,time:10}
          10.5 addHeal 1000
          10.5 resetTimeouts
          10.7 endMove
          10.7 unbuff tent
          10.5 fxAt tent_heal *
          ~ fxAt tent_destroy *` },
  { skill: "markOfSlayer_cast", ...target, log: "0.4 status a slayerMark 5 60" },
  { skill: "zeroShot", margin: 0.5, foes: { near: [0, 2.5], far: [6, 2] },
    log: `0.5+0.1x5 push far (-1,0,0)
          1 hit near 500 10 434 (0,6,0)` },
  { skill: "thunderDragon", margin: 0.5, hero: lucky, foes: { a: [3.4, 0] },
    log: `0.8+0.5x6 effect a 50
          0.8+0.5x6 status a paralysis 1 6` },
]);

describe("the chameleon's hooks", () => {
  it("has the dragon strike back from 0.6 s until the skill ends", () => {
    const r = new Recorder("chm", { foes: { a: [0, 9] } }).cast("thunderDragon", { dur: 3.5 });
    for (const wait of [0.5, 0.5, 3])
      r.pass(wait).hooks.intake?.(r.hero, { dmg: 5, ko: 0, from: r.field.foe("a") });
    expectLog(r, "1 effect a 350");
  });

  it("stays blended until he acts", () => {
    const r = new Recorder("chm", { buffs: { blend: 1 } });
    expectLog(r.pass(1).cast("massShot").pass(1), "1.02 unbuff blend");
  });
});

describe("another chameleon's cage", () => {
  function watch() {
    const r = new Recorder("chm", { foes: { mate: { at: [5, 0], player: "ally" } } });
    const [mate, clock] = [r.field.foe("mate"), new ScriptedClock()];
    const life = new Lifetime({ clock });
    const services = {
      life,
      nav: r.field.nav,
      effects: { spawn: async () => null },
    } as unknown as RemoteServices;
    const tell = (action: string, ahead: number) =>
      isMate(mate) && chameleonRemote(mate, { action, phase: 1 }, [r.field.point([0, ahead])], services);
    return { r, clock, life, tell };
  }

  it("stands two minutes at most, whatever he says", () => {
    const { r, clock, tell } = watch();
    tell("fx:finalEntrapment~99999", 9);
    clock.advance(119_000);
    expect(walks(r)).toBe(13);
    clock.advance(2000);
    expect(walks(r)).toBe(17);
  });

  it("gives way to his next one, and ends with the stage", () => {
    const { r, life, tell } = watch();
    for (const ahead of [9, 11]) tell("fx:finalEntrapment@f!", ahead);
    expect(walks(r)).toBe(15);
    life.dispose();
    tell("fx:finalEntrapment", Number.NaN);
    expect(walks(r)).toBe(17);
  });
});
