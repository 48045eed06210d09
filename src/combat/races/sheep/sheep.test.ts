// The hero has atk 100, def 50 and 1000 HP; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t and agi(t) half. Dummies are 0.5 m wide
// and look the way that he does; "out" ones stand just outside.
import { describe, expect, it } from "vitest";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder } from "../testing/recorder";

/**
 * Checks the sheep's skills, attacks and channels by what they do to a recorded field, and her
 * hooks by calling them. raceCases casts each row on a Recorder, compares the outcome with the
 * row's log, and plays it again with cuts and with slow frames. It also fails when a name in the
 * registry's tables has no row, so a new skill needs one here. Hooks answer to events and not to a
 * cast, hence the separate block at the end. Rows that need no more than one foe ahead share this
 * target.
 */
const target = { target: "a", foes: { a: [0, 9] } } as const;
/**
 * Makes every luck roll succeed, so that a free cast is certain once its passive is learned.
 */
const free = {
  roll: () => true,
  // Only these two codes have a cost, which also pins the level that is asked for: sleep goes by
  // the cast's level 2, lullaby by 5. With passive 431 a cost of 10 comes back as floor(12.5) =
  // 12, the -12 in the logs.
  skillMp: (code: string) => (/^shp_(sleep2|lullaby5)$/.test(code) ? 10 : null),
};

// biome-ignore format: a case a paragraph
raceCases("shp", [
  { skill: "nAttack1", foes: { a: [0, 9], friend: { at: [0, 4], player: "ally" } }, target: "a", outlasts: 0.5, log: "~ hit a 50 1 1 (0,0.3,0)" },
  { skill: "nAttack2", note: "follows the target and gives MP", ...target, learned: [401], outlasts: 0.52,
    meanwhile: { 0.6: (r) => r.field.foe("a").pos.copy(r.field.point([2, 9])) },
    log: `~ hit a 50 1 1 *
          ~ useMana -2` },
  { skill: "nAttack3", note: "heals a friend in the way", foes: { a: [0, 9], friend: { at: [0, 4], player: "ally" } }, target: "a", hero: { weapon: "w_shp59" },
    log: "~ giveAlly friend {heal:35}" },

  { skill: "sleep_cast", ...target, lv: 2, learned: [131, 431], hero: free,
    log: `0 useMana -12 true
          0 status a sleep 2 18` },
  { skill: "sleep_cast", note: "without a target", lv: 2, learned: [131], hero: free, log: "", after: (r) => expect(r.lines).toEqual([]) },
  { skill: "lightBind_cast", ...target, learned: [403],
    log: `0 status a lightBind 2 7
          0 dot a lightBind 2 7 {dmg:12,every:1}` },
  { skill: "overHeal_cast", ...target, learned: [262], log: "0 raw a 130" },
  { skill: "overHeal_cast", note: "takes a share at most", target: "a", foes: { a: { at: [0, 9], stats: { mhp: 100 } } }, log: "0 raw a 30" },
  { skill: "overHeal_cast", note: "spares the hurt", target: "a", foes: { a: { at: [0, 9], record: { hp: 999 } } }, log: "" },
  { skill: "divinitySword_cast", note: "falls where the target stood", margin: 0.5, target: "a", foes: { a: [0, 9], b: [2.4, 9] }, outlasts: 0.2,
    meanwhile: { 0.5: (r) => r.field.foe("a").pos.copy(r.field.point([0, 20])) },
    log: "1 hit b 60 5 241" },
  { skill: "divinitySpear_cast", note: "follows the target", ...target, outlasts: 0.2,
    meanwhile: { 1.5: (r) => r.field.foe("a").pos.copy(r.field.point([0, 20])) },
    log: "1.2,2.2,3.2 hit a 50 5 341" },
  { skill: "divinityAxe_cast", ...target, outlasts: 0.2, log: "1.2+0.4x5 hit a 90 3 343" },
  { skill: "bookBash", dice: [0.5], foes: { a: [0, 2.4] },
    log: `0 pose bookBash2
          0.3 hit a 70 3 434 (0,0.5,0)` },
  { skill: "worldEncarta", note: "ends with the status", margin: 0.5, target: "self", foes: { a: [2.4, 0] }, outlasts: 0, meanwhile: { 1.2: (r) => r.hero.unbuff("worldEncarta") },
    log: `0 buffSelf {status:worldEncarta,lv:5,time:22,value:100}
          0,0.5,1 hit a 50 1 444 (1,0,0)` },
  { skill: "worldEncarta_cast", note: "round a friend", margin: 0.5, stats: { cha: 0 }, hero: { statusOn: () => null }, target: "friend", outlasts: 0,
    foes: { friend: { at: [0, 9], player: "ally" }, a: [0, 7], out: [0, 1] },
    log: `0 giveAlly friend ...
          0+0.5x18 hit a 50 1 444 (0,-1,0)` },
  { skill: "worldEncarta_cast", note: "not round a foe", ...target, log: "", after: (r) => expect(r.lines).toEqual([]) },
  { skill: "holyLight", note: "finds first, and burns while her MP last", margin: 0.5, lv: 2, foes: { a: [0, 24] }, meanwhile: { [-1]: (r) => { r.state.mp = 40; } },
    log: `~,~,~ useMana 12
          ~,~ hit a 72 1 272
          ~ endMove` },
  { skill: "lullaby", margin: 0.5, learned: [132, 404, 414, 431], hero: free, foes: { a: [0, 12], asleep: { at: [0, 3], statuses: { sleep: 1 } } },
    meanwhile: { 1.5: (r) => { r.state.wantsMove = true; } },
    log: `0 useMana -12 true
          ~ status a sleep 1 12
          ~,~ useMana 9
          ~,~ sp -2
          ~,~ toAllies 12 {afflict:[[sleep,1,6,0]],debuffOf:100,unless:sleep}` },
]);

// These hooks are called straight on a Recorder, with no cast and no time passing, so whatever
// they do is logged at 0.
describe("the sheep's hooks", () => {
  // One thorns passive is tier 1. 19 damage gives floor(0.95) = 0 and no answer; 20 gives 1, and
  // sends back floor(1.2) = 1.
  it("pays back from 20 damage on, and nothing that was reversed", () => {
    const r = new Recorder("shp", { learned: [361], foes: { a: [0, 2] } });
    for (const [dmg, reversed] of [
      [19, false],
      [20, false],
      [500, true],
    ] as const)
      r.hooks.taken?.(r.hero, { dmg, reversed, from: r.field.foe("a") });
    // "effect" counts as harm, and expectLog reports harm that the log leaves out. This one line
    // therefore also proves that the first and the third blow were not answered.
    expectLog(r, "0 effect a 1");
  });

  it("has her own wait for a blessing alone", () => {
    const wait = (anim: string, ...learned: number[]) => {
      const r = new Recorder("shp", { learned });
      return r.hooks.timeout?.(r.hero, anim, 3);
    };
    // At level 3 the wait is 30 + 15 x 3 = 75; passive 412 takes the level's part away. Null means
    // that the hook has no wait of its own for that animation.
    expect([wait("bless"), wait("bless", 412), wait("heal")]).toEqual([75, 30, null]);
  });
});
