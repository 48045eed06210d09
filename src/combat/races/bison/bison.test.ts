// The hero has atk 100, def 50 and 1000 HP; tal(x) is 2x, cha(x) 2.5x and debuff(t) 2t. Dummies are 0.5 m wide, and "out"
// ones stand just outside.
import { describe, expect, it } from "vitest";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder, type Setup } from "../testing/recorder";

/**
 * The full run of four gives four stacks: the first turn of nAttack4 has a share of 0.4 + 4 *
 * 0.02, so 48 from an attack of 100. A gap breaks the run: the first case leaves out 133 and
 * counts two stacks, which makes 0.55 and a hit of 55. With raw strength the four become twenty,
 * and nAttack1 reaches 100.
 */
const power = [131, 132, 133, 134];
/**
 * The odd 1 shows where the roll stands in the sum. In the first turn of nAttack5 the hammer makes
 * 30 of 40 and the roll then makes 61; rolled first, it would be 81 and then 60. The 48 of
 * nAttack4 becomes 97 in the same way.
 */
const crit = (dmg: number): number => 2 * dmg + 1;

// biome-ignore format: a case a paragraph
raceCases("bsn", [
  { skill: "nAttack1", margin: 0.5, learned: [131, 132, 134], foes: { a: [0, 4.9], out: [1.5, 4] },
    log: `0.5 hit a 55 1 1 (0,0.5,0)
          0.5 hitFx nAttack a 1.2
          0.5 procs a
          0.5 sp 1` },
  { skill: "nAttack1", note: "with raw strength, and a stun on the chance itself", learned: [...power, 431, 321, 322], dice: [0.11, 0.2],
    hits: [0.1, 0.4], foes: { a: [0, 2] },
    log: `0.4 say Raw Strength!
          0.4 hit a 100 3 1 (0,0.5,0)
          0.4 say OverPride` },
  { skill: "nAttack2", note: "with the hammer, which pulls and takes a quarter off after the critical roll", margin: 0.5, hero: { weapon: "w_bsn59", crit },
    foes: { a: [0, 4.9], pulled: [-6, 0] },
    log: `0.3 push a (0,-5,0)
          0.3 push pulled (5,0,0)
          0.52 hit a 75 1 2 (0,0.5,0)` },
  { skill: "nAttack3", note: "with raw strength, to the point", learned: [131, 132, 431], stats: { atk: 30 }, dice: [0], foes: { a: [0, 2] },
    log: `0.62 hit a 27 1 3 (0,0.5,0)` },
  { skill: "nAttack3", note: "heals in a rush and splashes on those whom it missed", margin: 0.5, learned: [361, 362], buffs: { berserkerRush: 2 },
    foes: { a: [0, 3.9], beside: [0, 9.4], spent: { at: [0, 6], record: { hp: 0 } }, out: [0, 9.6] },
    log: `0.62 hit a 60 1 3 (0,0.5,0)
          0.62 heal 8
          0.62 effect beside 24` },
  { skill: "nAttack4", margin: 0.5, learned: power, hero: { crit }, foes: { a: [0, -5.4], b: [6.4, 0] },
    log: `0.72 hit a 97 0 4 (0,-0.5,0)
          0.72 sp 1
          1.02 hit a 121 1 99 (0,-0.5,0)
          1.02 hit b 121 1 99 (0.5,0,0)
          1.02,1.02 sp 1` },
  { skill: "nAttack5", note: "rolls for each foe after the hammer's quarter", margin: 0.5, hero: { weapon: "w_bsn59", crit }, foes: { a: [0, 5] },
    log: `0.3 push a (0,-5,0)
          0.52 hit a 61 0 4 (0,0.5,0)
          0.82 hit a 75 1 99 (0,0.5,0)` },

  { skill: "instantRush", foes: { a: [0, 1] }, log: "" },
  { skill: "slam", lv: 2, learned: [412], foes: { a: [4.4, 3.4], out: [0, 3.6] },
    log: `0 unlock 5
          0.2+0.1x4 hit a 70 2 99 (0,1,0)
          0.2+0.1x4 hitFx nAttack a 1.5` },
  { skill: "trample", hero: { rm: 2 }, foes: { beside: [4.4, -1.4], ahead: [1.4, 6.4], out: [0, -1.6] },
    log: `0 unlock 2
          0.3,0.5,0.7 hit beside 60 3 213 (0,1,0)
          0.3,0.5,0.7,0.9+0.2x7 hit ahead 60 3 213 (0,1,0)` },
  { skill: "knockDown", margin: 0.5, lv: 2, foes: { a: [0, 4.4], out: [0, -0.6] },
    log: `0.9 hit a 40 20 222 (0,0,1)
          0.9 hitFx knockDown a 1.5
          0.9 sp 1` },
  { skill: "knockDown", note: "with an aftershock", margin: 0.5, lv: 2, learned: [422], foes: { near: [0, 3.9], far: [0, 6.4] },
    log: `0.9 hit near 60 30 222 (0,0,1)
          0.9 hit far 30 15 222 (0,0,1)
          0.9 dot near afterShock 2 30 {ko:2,every:3,raw:true}
          0.9 dot far afterShock 2 30 {ko:2,every:3,raw:true}` },
  { skill: "farStun", lv: 3, target: "a", foes: { a: [0, 10.2], out: [1.6, 10.2] },
    log: `0.7 hit a 32 16 243 (0,0,1)
          0.7 recoil 32` },
  { skill: "farStun", note: "made wide", margin: 0.5, learned: [442], target: "a", foes: { a: [0, 9.5], b: [5.4, 9.5] },
    log: `0.7 hit a 10 25 4421 (0,0,1)
          0.7 hit b 10 25 4421 (0,0,1)
          0.7 recoil 10` },
  { skill: "farStun", note: "on a dead target", target: "a", foes: { a: { at: [0, 9], record: { dead: true } } }, log: "" },
  { skill: "powerCleave", note: "with a heavy weapon but no passive for it", margin: 0.5, lv: 2, learned: [403], hero: { weapon: "w_bsn5" },
    foes: { a: [0, 4.4], far: [8.4, 0] },
    log: `0,0.2,0.4 push a (0,-2,0)
          0,0.2,0.4 push far (-2,0,0)
          0.7 hit a 240 1 302 (0,1,0)
          0.7 hitFx powerCleave a 1.5
          0.7 addHate a 90
          0.7 status a cut 5 1` },
  { skill: "powerCleave", note: "as a hammer, no higher than its level", learned: [304], hero: { weapon: "w_bsn62" }, hits: [0.6], foes: { a: [2.4, 1] },
    log: `0.6 hit a 100 10 302 (0,3,0)
          0.6 hitFx powerHammer a 1.5
          0.6 sp 1` },
  { skill: "warcry", margin: 0.5, lv: 2, foes: { a: { at: [0, -30.4], stats: { atk: 41 } }, rival: { at: [3, 0], player: "foe" }, friend: { at: [0, 1], player: "ally" } },
    log: `0.6 addHate a 60
          0.6 status a fear 2 37 5
          0.6 addHate rival 60
          0.6 status rival fear 2 37 0` },
  { skill: "earthRupture", margin: 0.5, outlasts: 0.8, foes: { a: [1.4, 12], end: [0, 25.5], side: [5.07, 10.9], out: [0, 26.5] },
    log: `~ hit a 110 5 203
          ~ hit end 110 5 203` },
  { skill: "earthRupture", note: "in three waves", lv: 2, outlasts: 0.8, foes: { close: [0, 1], right: [5.07, 11.3], left: [-5.07, 11.3] },
    log: `~,~,~ hit close 110 5 203
          ~ hit right 110 5 203
          ~ hit left 110 5 203` },
  { skill: "earthSmasher", margin: 0.5, lv: 2, foes: { a: [-7.4, 0], out: [0, 1, 2.1] },
    log: `1.4 shake 3
          1.4 blur 4 1 * 0.5 0.5 zoomMask [0,0.1,0,0.2]
          1.4 hit a 350 60 334 (0,0,3)
          1.4 sp 1` },
  { skill: "onslaught", margin: 0.5, hero: { spendHate: () => 5000 }, foes: { a: [0, 30.4], out: [0, 30.6] }, log: "0.6 raw a 1999" },
  { skill: "onslaught", note: "with nothing owed", foes: { a: [0, 3] }, log: "" },
  { skill: "prideCrusher", foes: { a: { at: [0, 8.4], hate: 300 }, b: { at: [1.4, 1], hate: 9000 } },
    log: `0.6 shake 0.2
          0.6 hit a 220 10 422 (0,0,0.5)
          0.6 hit b 1159 10 422 (0,0,0.5)` },
  { skill: "magmaClutter", margin: 0.5, foes: { light: { at: [0, 2], weight: 30 }, heavy: { at: [0, 3.4], weight: 90 } },
    log: `0.3 hit light 190 19 434 (0,0,4)
          0.3 hit heavy 70 7 434 (0,0,4)
          1 hit light 250 5 434 (0,1,0)
          1 hitFx magmaClutter light 1.5` },
  { skill: "calamityHammer", note: "follows its target while he lives", margin: 0.5, outlasts: 2.1, dur: 3, target: "a", foes: { near: [0, 6.9], a: [0, 15] },
    meanwhile: { 3.7: (r) => r.field.foe("a").pos.copy(r.field.point([9, 9])), 9: (r) => Object.assign(r.state, { hp: 0 }), 14: (r) => Object.assign(r.state, { hp: 1 }) },
    log: `2.1 hit near 190 10 444
          2.1,3.6 fxAt calamityHammer_fire (0,15,0)
          5.1,6.6,8.1,14.1,15.6 fxAt calamityHammer_fire (9,9,0)
          2.4,5.4,6.9,8.4,14.4,15.9 hit a 190 10 444 (0,0,1)` },
]);

// Each row gives the foe's distance, the setup, and the damage and gauge that should be left. The
// pairs 3.8 and 3.9, and 12.1 and 11.9, sit close on either side of where the near and far guards
// begin to work. The rows also keep the two numbers apart: a perfect shield stops the damage but
// leaves the gauge its 5, perfect armour stops both, and a charge stops the gauge alone.
describe("a blow of 100 with 5 for the gauge", () => {
  // biome-ignore format: one case a line
  it.each<[string, number, Setup, number, number]>([
    ["from near",                    3.8,  { learned: [331] },                                   84,  5],
    ["from near, with both guards",  3.8,  { learned: [331, 332] },                              76,  5],
    ["from just too far",            3.9,  { learned: [331], buffs: { ironShield: 1 } },         100, 5],
    ["on a wide iron shield",        8.9,  { learned: [331, 433], buffs: { ironShield: 1 } },    0,   0],
    ["on a shield without a guard",  2,    { learned: [332], buffs: { ironShield: 1 } },         100, 5],
    ["from afar",                    12.1, { learned: [341, 342] },                              76,  5],
    ["from just too near",           11.9, { learned: [341], buffs: { diamondShield: 1 } },      100, 5],
    ["on a wide diamond shield",     9.1,  { learned: [341, 443], buffs: { diamondShield: 1 } }, 0,   0],
    ["on a perfect shield",          6,    { buffs: { perfectShield: 1 } },                      0,   5],
    ["on perfect armour",            6,    { buffs: { perfectArmor: 1 } },                       0,   0],
    ["while he charges",             6,    { learned: [411], hero: { chargeMove: () => "cAttack1" } }, 100, 0],
  ])("%s", (_, distance, setup, dmg, ko) => {
    // A fresh recorder for each row, so no status or passive is carried over from the row before.
    const { hooks, hero, field } = new Recorder("bsn", { ...setup, foes: { a: [0, distance] } });
    // The optional call cannot hide a lost hook: it would give undefined, which does not match.
    // Fields other than these two are not compared.
    expect(hooks.intake?.(hero, { dmg: 100, ko: 5, from: field.foe("a") })).toMatchObject({ dmg, ko });
  });

  it("is paid back by thorns, even through armour", () => {
    // Perfect armour brings the damage taken to 0, as the table above shows, so the thorns have to
    // answer to the blow as it came in and not to what is left of it.
    const r = new Recorder("bsn", { learned: [363, 364], buffs: { perfectArmor: 1 }, foes: { a: [0, 2] } });
    // Two blows are sent but one thorns line is expected, since a blow that carries no damage is
    // not paid back.
    for (const dmg of [100, 0]) r.hooks.intake?.(r.hero, { dmg, ko: 5, from: r.field.foe("a") });
    expectLog(r, "0 thorns a 2");
  });
});

it("gains skill points from pain once a second, and may go berserk", () => {
  // The dice are fixed so that the chances fall the same way in each run. They are used up in
  // order, so a roll added to the hook or moved within it shifts what all the later ones decide.
  const r = new Recorder("bsn", {
    learned: [121, 122, 421, 251, 252, 402],
    dice: [0.39, 0.08, 0.07, 0, 0.5],
  });
  // The waits add up to blows at 0, 0.9 and 1.1 s. The second comes too soon after the first to
  // give skill points. The third is more than a second after the first, though only 0.2 s after
  // the second, so a blow that gave nothing must not start the wait again.
  for (const wait of [0, 0.9, 0.2]) r.pass(wait).hooks.hurt?.(r.hero);
  // The rush comes at 0.9, on the very blow that gives no skill points, so the wait for points
  // must not hold back the roll for it.
  expectLog(
    r,
    `0,1.1 sp 8
                0.9 say BerserkerRush!
                0.9 buffSelf {status:berserkerRush,lv:3,time:15}`,
  );
});

it("heals his allies when he dies", () => {
  const r = new Recorder("bsn", { learned: [261] });
  // The hook is called by hand while his hit points are still full, so the heal does not depend on
  // them having reached 0.
  r.hooks.dead?.(r.hero);
  expectLog(r, "0 toAllies - {heal:350}");
});

it("falls into a trance below each share of his hit points, deeper every 3 s at most, and out of it above", () => {
  const r = new Recorder("bsn", { learned: [262, 263, 264] });
  // Out of 1000 hit points, 600 is the edge itself and must not start a trance, while 599 must.
  // The seconds add up to changes at 1, 2.01, 6 and 8 s. The fall to 199 comes about one second
  // into the first trance, so level 3 has to wait until 4.02, three seconds after 1.02. At 399
  // nothing is expected: a milder wound neither lowers the level nor renews it. Back at 600 the
  // trance ends.
  for (const [hp, seconds] of [
    [600, 1],
    [599, 1.01],
    [199, 3.99],
    [399, 2],
    [600, 1],
  ] as const) {
    // Set before the time passes, so that the ticks within that stretch see the new value. The log
    // shows each effect 0.02 s after its cause for this reason.
    r.state.hp = hp;
    r.pass(seconds);
  }
  expectLog(
    r,
    `1.02 buffSelf {status:furyTrance,lv:1,time:30}
                1.02 say FuryTrance Lv.1
                4.02 buffSelf {status:furyTrance,lv:3,time:30}
                4.02 say FuryTrance Lv.3
                8.02 unbuff furyTrance`,
  );
});

it("lords over his allies with a defence that does not feed itself", () => {
  // A defence of 200 gives the allies 20, a tenth of it.
  const r = new Recorder("bsn", { learned: [313, 314], stats: { def: 200 } }).pass(0.5);
  // This is the 200 with his own 20 on top. The value has to stay at 20; if the bonus counted
  // towards itself, it would climb to 22.
  r.stats.def = 220;
  // The time passes first, still at 220, and the defence is raised only afterwards. Less his own
  // 20, the 320 counts as 300 and gives 30 in the last stretch.
  r.pass(1).stats.def = 320;
  // His own status is written again only when the value changes, while the allies get theirs
  // repeatedly, as it lasts just 2 s. A ~ stands where the exact time is left open.
  expectLog(
    r.pass(1),
    `0.02 buffSelf {status:overLord,lv:2,time:999,value:20}
                        ~,~ toAllies 10 {buff:{name:overLord,lv:2,time:2,stats:{def:20}}}
                        ~ buffSelf {status:overLord,lv:2,time:999,value:30}
                        ~ toAllies 10 {buff:{name:overLord,lv:2,time:2,stats:{def:30}}}`,
  );
});
