// The hero has atk 100, def 50 and 1000 HP; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t and agi(t) half. Dummies are 0.5 m wide
// and look the way that he does; "out" ones stand just outside.
import { describe, expect, it } from "vitest";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder, type Setup } from "../testing/recorder";

const lucky = { roll: () => true };
const small = { at: [0, 1.5], size: { height: 1 }, stats: { weight: 7 } } as const;

// biome-ignore format: a case a paragraph
raceCases("whl", [
  { skill: "nAttack1", foes: { a: [0, 4.4], out: [0, 4.6] }, log: "0.5 hit a 50 1 99 (0,0.5,0)" },
  { skill: "nAttack2", note: "punctures", learned: [253, 401], hero: lucky, foes: { a: [0, 7.4] },
    log: `0.42,0.72 effect a 35
          0.42,0.72 status a puncture 3 1 0
          0.42,0.72 sp 1` },
  { skill: "nAttack3", note: "with the pike", learned: [401], hero: { weapon: "w_whl59" }, target: "a", foes: { a: [0, 10], between: [0, 2] },
    log: "0.52 hit a 45 1 99 (0,0.5,0)" },
  { skill: "nAttack3", note: "with the pike, too far", hero: { weapon: "w_whl59" }, target: "a", foes: { a: [0, 10], between: [0, 2] }, log: "" },

  { skill: "sweep", margin: 0.5, learned: [273, 402], foes: { a: [0, -6.4], b: [5.4, 0] },
    log: `0 cooldown sweep 10
          1.1 hit a 110 2 201 (0,-0.5,0)
          1.1,1.4 hit b 110 2 201 (0.5,0,0)` },
  { skill: "javelin", lv: 2, learned: [402], target: "a", foes: { a: [1.2, 12] }, outlasts: 0.5, log: "~ hit a 110 5 204 (0,2,0)" },
  { skill: "javelin", note: "punctures", learned: [251, 402], hero: lucky, target: "a", foes: { a: [1.2, 12] }, outlasts: 0.5,
    log: `~ effect a 70
          ~ status a puncture 1 1 0` },
  { skill: "shieldRush", lv: 2, foes: { a: [0, 2.4] }, log: "0.3 hit a 90 20 224 (0,2,0)" },
  { skill: "flyingShield", note: "strikes anew on its way back", outlasts: 0.5, foes: { home: [-0.8, 1], left: [-3.4, 5.6], far: [0, 12], middle: [0, 6] },
    log: `~,~ hit home 45 5 223 (0,0,2)
          ~ hit left 45 5 223 (0,0,2)
          ~ hit far 45 5 223 (0,0,2)` },
  { skill: "homingShield", note: "bends to the target", stats: { cha: 0 }, learned: [273], target: "a", foes: { a: [5, 12], out: [0, 12] }, outlasts: 0.5,
    log: `0 cooldown flyingShield 40
          0.5 buffSelf {status:noShield,lv:1,time:3,value:40}
          ~ hit a 65 10 422 (0,0,1)` },
  { skill: "peninsulaImpale", note: "turns to the target", learned: [442], target: "a", foes: { a: [12, 0] }, log: "1+0.3x6 hit a 90 1 241 (0.35,0,0)" },
  { skill: "peninsulaRound", foes: { a: [1.9, 4.4] }, log: "1+0.4x5 hit a 70 1 241" },
  { skill: "whaleWave", lv: 3, learned: [443], foes: { a: [0, 8.9] }, log: "0.7 hit a 67 22 343 (0,0.35,0)" },
  { skill: "malStorm", margin: 0.5, learned: [443], foes: { a: [12.4, 0] }, log: "0.7+0.3x4 hit a 90 2 343" },
  { skill: "heavyWeight_cast", learned: [413], target: "a", foes: { a: { at: [0, 5], stats: { runSpeed: 8 } } },
    log: `0.3 status a heavy 2 30 0
          0.3 markFoes [a] {slow:0.75,time:30,of:heavy,lv:2}` },
  { skill: "heavyWeight_cast", note: "on what does not run", target: "a", foes: { a: { at: [0, 5], stats: { runSpeed: 0 } } }, log: "0.3 status a heavy 1 30 0" },
  { skill: "heavyWeight_cast", note: "on himself", target: "self", log: "0.3 afflictSelf [[heavy,1,37,0]]" },
  { skill: "heavyWeight_cast", note: "on a friend", target: "a", foes: { a: { at: [0, 5], player: "ally" } }, log: "0.3 giveAlly a {afflict:[[heavy,1,37,0]]}" },
  { skill: "hydroBlast_cast", learned: [423], target: "a", foes: { a: { at: [0, 9], weight: 7 }, out: [2.6, 9] },
    log: `0.6 hit a 87 1 321 (0,0,5)
          0.6 status a wash 1 1 0` },
  { skill: "megalodon_cast", margin: 0.5, target: "a", foes: { a: [0, 9], b: [5, 9] }, outlasts: 0,
    log: `0+1x4 effect a 5 0 (0,0,0)
          0+1x4 effect b 5 0 (-1,0,0)
          4,5.5 hit a 400 1 371 (0,0,2)
          4,5.5 hit b 400 1 371 (0,0,2)` },
  { skill: "bowlingWhale", margin: 0.5, foes: { a: [3.4, 0] },
    log: `1.25+0.25x24 hit a 140 1 434 (0,0.5,0)
          1.5+0.5x12 unlock 5` },
  { skill: "grandTide", note: "until his SP run out", foes: { a: [8, -4], out: [0, 3.6] },
    log: `~,~ hit a 500 0 444 (0,1,0)
          ~,~ sp -20
          ~,~ useMana 10
          ~ perform grandTide0 1` },
  { skill: "swallow", lv: 2, learned: [233], target: "a", foes: { a: small },
    log: `1+0.1x9 push a (0,-0.5,0)
          1.9 swallow a 24
          1.9 buffSelf {status:gobble,lv:2,time:24,value:4}` },
  { skill: "swallow", note: "what is too tall", lv: 2, learned: [233, 432], target: "a", foes: { a: [0, 2.4] },
    log: `1+0.1x9 push a (0,-3,0)
          1.9 word a RESIST` },
  { skill: "gobbleUp", margin: 0.5, foes: { a: small, b: [3, 1.5] }, meanwhile: { [-1]: (r) => r.hero.swallow(r.field.monsters.get(101) ?? expect.fail(), 9) },
    log: `0.5 spit
          0.5 push a (0,10,0)
          0.6 hit a 60 15 233 *
          0.6 hit b 60 15 233 (0.5,0,0)` },
]);

describe("the whale's hooks", () => {
  const whale = (setup: Setup): Recorder => new Recorder("whl", { foes: { a: [0, 3] }, ...setup });
  const take = (r: Recorder) => r.hooks.intake?.(r.hero, { dmg: 100, ko: 10, from: r.field.foe("a") });

  it("blocks, unless he holds his shield up or whirls his lance", () => {
    const setup = { learned: [111, 113, 261, 262, 412], hero: lucky };
    expect(take(whale({ ...setup, buffs: { honor: 3 } }))).toMatchObject({ dmg: 70, ko: 7 });
    expect(take(whale({ ...setup, buffs: { shield: 1 } }))).toMatchObject({ dmg: 100 });
    expect(take(whale({ ...setup, foes: { a: [0, 30] } }).cast("peninsulaRound"))).toMatchObject({
      dmg: 100,
    });
    const whirling = whale(setup).cast("peninsulaRound");
    expect([take(whirling), whirling.log("effect")]).toEqual([
      { dmg: 0, ko: 0, word: "DEFLECT" },
      ["0 effect a 100"],
    ]);
  });

  it("hardens twice a second, up to fifteen times the level", () => {
    const r = whale({ learned: [351, 354] });
    const values = Array.from({ length: 60 }, () => {
      r.pass(0.3).hooks.hurt?.(r.hero);
      return r.hero.mineBuff("hardenSkin")?.value;
    });
    expect([...values.slice(0, 4), values.at(-1)]).toEqual([0, 0, 2, 2, 30]);
  });

  it("marks who comes near once, and lifts the mark when he leaves", () => {
    const r = whale({ learned: [313, 413] }).pass(2);
    r.field.foe("a").pos.copy(r.field.point([0, 7]));
    expectLog(r.pass(2), "~ markFoes [a] {presence:0.8,time:60}\n~ markFoes [a] {presence:1,time:0}");
  });

  it("heals once for each friend who has fallen", () => {
    const r = whale({ learned: [264], foes: { friend: { at: [0, 3], player: "ally" } } }).pass(1);
    Object.assign(r.field.foe("friend"), { ko: true, deadAt: r.hero.now() });
    expectLog(r.pass(12), "~ addHeal 400\n~,~ buffSelf {status:lastHope,lv:1,time:12}");
  });

  it("digests every five seconds, until he is knocked down", () => {
    const r = whale({ learned: [432] });
    r.hero.swallow(r.field.monsters.get(101) ?? expect.fail(), 60);
    r.pass(11).hooks.knocked?.(r.hero);
    expectLog(r.pass(10), "~,~ defHit a 50\n11 spit");
  });
});
