// The hero has atk 100 and level 40; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t, and a cast is 2 s shorter. Dummies are 0.5 m
// wide and 2 m tall, and "out" ones stand just outside.
import { Mesh, Object3D } from "three";
import { expect, it } from "vitest";
import type { HeroModel } from "../../../world/heroes/heroes";
import { expectLog, raceCases, type SkillCase } from "../testing/cases";
import { Recorder } from "../testing/recorder";
import { rabbitRemoteVisuals } from "./weapon-looks";

const friend = { at: [0, 9], player: "ally" } as const;
const dosed = (skill: string, lv: number, status: string, time: number): SkillCase => ({
  skill,
  lv,
  target: "friend",
  foes: { friend },
  log: `1.4 giveAlly friend {shot:{status:${status},upTo:1,time:${time}}}`,
});
const answering = (value: number | null): SkillCase["hero"] => ({
  awaitAction: (_id, _secs, fn) => fn(value),
});

// biome-ignore format: a case a paragraph
raceCases("rab", [
  { skill: "nAttack", learned: [103, 132], target: "a", foes: { a: [0, 30.5], behind: [0, 31.5] },
    log: `0 comboWait 1.5
          0.3 hit a 78 1 1 (0,1,0)
          0.3 procs a
          0.3 sp 1
          0.3 say HyperShot` },
  { skill: "nAttack", note: "at one who stands in him", target: "a", foes: { a: [0, 0.1] }, log: "0.3 hit a 50 1 1 *" },
  { skill: "nAttack", note: "at one before his muzzle, once", learned: [401], target: "a", foes: { a: [0, 0.9] }, log: "0.3 hit a 70 1 1 *" },
  { skill: "nAttack", note: "of a sniper with the quick gun", learned: [103, 132, 431], hero: { weapon: "w_rab59" }, target: "a", foes: { a: [0, 30.6] },
    log: `0 comboWait 1
          0.3 hit a 97 1 1 (0,1,0)` },
  { skill: "nAttack", note: "stopped by a wall, from a shotgun that he cannot use", hero: { weapon: "w_rab22" }, target: "a", wallAt: 5, foes: { a: [0, 8] }, log: "" },
  { skill: "nAttack", note: "pierces, and comes back from a wall", learned: [401], target: "a", wallAt: 8.5, foes: { a: [0, 4], behind: [0, 2.2], out: [0, -5.5] },
    log: `0.3,0.3 hit a 70 1 1 *
          0.3,0.3 hit behind 70 1 1 *` },
  { skill: "nAttack", note: "does not bounce with 12 m left", learned: [401], target: "a", wallAt: 9.5, foes: { a: [0, 4] }, log: "0.3 hit a 70 1 1 (0,1,0)" },
  { skill: "nAttack", note: "from a shotgun", learned: [354, 131, 431], hero: { weapon: "w_rab22" }, foes: { a: [0, 2.9], b: [0, 12.9], touching: [0, 0.4], out: [0, -0.9] },
    log: `0.3 hit touching 72 1 352 (0,1,0)
          0.3 hit a 69 1 352 (0,1,0)
          0.3 hit b 54 1 352 (0,1,0)
          0.3 sp 1` },

  { skill: "maimShot", lv: 2, learned: [402], dice: [0.19], target: "a", foes: { a: { at: [0, 9], stats: { runSpeed: 6 } } },
    log: `0.6 hit a 110 40 99 (0,1,0)
          0.6 status a maim 2 6 0
          0.6 markFoes [a] {slow:0.5,time:6}` },
  { skill: "maimShot", note: "on one who is slow anyway", target: "a", foes: { a: { at: [0, 9], stats: { runSpeed: 0 } } },
    log: `0.6 hit a 60 1 99 (0,1,0)
          0.6 status a maim 1 6 0` },
  { skill: "gilShot", lv: 3, learned: [403], target: "a", foes: { a: [0, 16.4] }, log: "1 hit a 190 4 303 (0,1,0)" },
  { skill: "diamondShot", target: "a", foes: { a: [0, 9] }, log: "1 effect a 1000 0 (0,2,0)" },
  { skill: "diamondShot", note: "on a player", target: "a", foes: { a: { at: [0, 9], player: "foe" } }, log: "" },
  { skill: "gorgonShot", lv: 2, target: "a", wallAt: 12, foes: { a: [0, 9], rival: { at: [1.4, 30], player: "foe" }, out: [1.6, 20] },
    log: `1.4 hit a 200 0 272 (0,1,0)
          1.4 status a petrify 2 18 0
          1.4 markFoes [a] {defDown:60,time:18}
          1.4 hit rival 200 0 272 (0,1,0)
          1.4 status rival petrify 2 18 0` },
  { skill: "backpack", margin: 0.5, lv: 2, learned: [423], foes: { a: [0, -3.4] },
    hero: { bag: () => [{ code: "a", num: 9, weight: 12 }, { code: "b", num: 1, weight: -4 }] },
    log: "0.3,0.5,0.7 hit a 14 20 324 (0,-0.3,0)" },
  { skill: "fourShot", margin: 0.5, learned: [433], foes: { ahead: [0, 24], behind: [0, -9], left: [-9, 0], right: [9, 0], out: [9, 9] },
    log: `0.4 hit ahead 100 1 321 (0,0.5,0)
          0.7 hit behind 100 1 321 *
          1 hit left 100 1 321 *
          1.3 hit right 100 1 321 *` },
  { skill: "circleShot", margin: 0.5, hero: { camDist: () => 5.2 }, foes: { a: [8.4, 0] },
    log: `0 autoZoom 8 0.4
          1 zoom 6 0.4
          0.733,0.866,0.999 hit a 80 1 333 (0.3,0,0)` },
  { skill: "shootingArray", margin: 0.5, lv: 2, target: "a", foes: { a: [0, 15], b: [6.4, 15] }, meanwhile: { 0.9: (r) => r.field.foe("a").pos.copy(r.field.point([0, 1])) },
    log: `0.6,0.8 hit a 110 1 352
          0.6,0.8,1 hit b 110 1 352
          1.3 hit b 220 1 352` },
  { skill: "millionaire", margin: 0.5, lv: 2, hero: { gil: 99000, jil: 5000 }, foes: { a: [0, 8.4] }, log: "1,1.7,2.2,2.9,3.4,4 hit a 1000 1 372" },
  { skill: "tenShot", foes: { ahead: [0, 20], left: [-20, 0], backRight: [9, -9] },
    log: `1.3 hit backRight 170 1 433 *
          1.7 hit left 170 1 433 *
          2.5,2.5 hit ahead 170 1 433 *` },

  { skill: "statScan", target: "a", foes: { a: { at: [0, 5], weight: 30, stats: { atk: 10.5, cha: 3 } } },
    log: `0.7 areaChat statScan@ a weigth:30
          0.7,0.7 areaChat ...`,
    after: (r) => expect(r.log("areaChat").slice(1)).toEqual(["0.7 areaChat  atk:11 def:0 agi:0 vit:0", "0.7 areaChat  mag:0 cha:3 tal:0 lck:0"]) },
  { skill: "truceTrading1", lv: 2, stats: { lck: 5 }, hero: { ...answering(101), magAdj: () => 9.99 }, dice: [0.009], target: "a", foes: { a: [0, 5] },
    log: `0 gameAction 344 (0,0,0) (0,1,0) 101
          10 gameAction 348 (0,0,0) (0,1,0) 101
          10 perform truceTrading2 1` },
  { skill: "truceTrading1", note: "that fails and gets no answer", target: "a", foes: { a: [0, 5] },
    log: `0 gameAction 343 * * 101
          ~ gameAction 347 * * 0
          ~ perform truceTradingFail 1` },
  { skill: "truceTrading1", note: "that he has walked out of", target: "a", foes: { a: [0, 5] }, meanwhile: { 12: (r) => r.cut() },
    log: "", after: (r) => expect(r.log("perform")).toEqual([]) },
  { skill: "extravagance", hero: { gil: 100000 },
    log: `0.7 buffSelf {status:atkUp,lv:5,time:15,value:512}
          0.7 say +512atk from extravagance!` },
  { skill: "bounce", margin: 0.5, learned: [421], foes: { a: [0, 3.4] },
    log: `0.9 vanish true
          0.9 steer {max:3}
          4.92 steer
          5.52 vanish false
          0.9 announce {buff:{name:hide,lv:1,time:5,hide:true,evade:true}}
          5.52 announce {shown:true}
          5.92 hit a 100 20 421 (0,1,0)` },
  { skill: "contract", lv: 2, learned: [413],
    log: `0 castBar 7
          ~ castBar 0
          ~ payGil 720 rab_contract
          ~ summon {name:contract,model:LightLeopard,count:2,boost:0,mind:true,time:300,every:1.2,range:9,dmg:fn,spots:[(-1.5,2.6,0),(1.5,2.6,0)]}
          ~ fxAt contract_create (-1.5,2.6,0)
          ~ fxAt contract_create (1.5,2.6,0)
          ~ perform contractBow 1` },
  { skill: "miracleBlend_cast", learned: [422], dice: [0.25, 0.04, 0.5, 0, 0.5, 0.99, 0.5, 0.5],
    log: `0.7+0x4 fxAt castLight *
          0.7 fxAt randomPot6 (-1.5,0,0) - true
          0.7 fxAt randomPot1 (0,-1.5,0) - true
          0.7 fxAt randomPot5 (1.5,0,0) - true
          0.7 fxAt randomPot3 (0,1.5,0) - true` },
  { skill: "miracleBlend", log: `0.7+0x3 fxAt castLight *
                                 0.7+0x3 fxAt randomPot4 ...` },

  dosed("immuneShot", 1, "immunity", 50), dosed("boostShot", 2, "boost", 87), dosed("heatShot", 3, "heat", 87), dosed("lifeShot", 4, "autoLife", 162),
  { skill: "medicalShotRapid", lv: 5, learned: [262], target: "friend", foes: { friend },
    log: "1 giveAlly friend {shot:{status:immunity,upTo:3,time:75}}" },
  { skill: "medicalShot", note: "with a foe in the way", target: "friend", foes: { friend, a: [0, 5] }, log: "1.4 hitFx nAttack ...",
    after: (r) => expect(r.log("giveAlly")).toEqual([]) },
]);

it("shoots from the air only between take-off and landing, and once for each load", () => {
  const r = new Recorder("rab", { learned: [421], target: "a", foes: { a: [0, 8] } }).cast("bounce");
  for (const wait of [0.9, 0.3, 1, 0.6, 2.2]) r.pass(wait).hooks.busyPress?.(r.hero);
  expectLog(
    r.pass(0.5),
    `1.2,2.8 cooldown bounce 18
     1.3,2.9 shotFx nAttack_fire (0,0,12) *
     1.3,2.9 hit a 50 1 1 *`,
  );
});

it.each([
  ["tenShot", 1, true],
  ["backpack", 0, false],
])("changes another rabbit's gun for %s, and changes it back", (anim, copies, visible) => {
  const [gun, leftHand] = [new Mesh(), new Object3D()];
  gun.userData["weapon"] = 1;
  const avatar: Partial<HeroModel> = { root: new Object3D().add(gun, leftHand), leftHand };
  let alive = true;
  rabbitRemoteVisuals(
    avatar as HeroModel,
    anim,
    () => alive,
    (frame) => {
      const look = (dt: number) => [frame(dt), leftHand.children.length, gun.visible];
      expect([look(0.1), look(0.15), look(1)]).toEqual([
        [true, 0, true],
        [true, copies, visible],
        [true, copies, visible],
      ]);
      alive = false;
      expect(look(0.1)).toEqual([false, 0, true]);
    },
  );
  expect(alive).toBe(false);
});
