// The hero has atk 100, def 50 and 1000 HP; tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t and agi(t) half. Dummies are 0.5 m wide
// and look the way that he does; "out" ones stand just outside.
import { Object3D } from "three";
import { expect } from "vitest";
import { CollisionWorld } from "../../../world/collision/collision";
import type { HeroApi, LobSpec } from "../../hero-api";
import { raceCases } from "../testing/cases";
import type { Dummy, Spot } from "../testing/dummies";
import type { Recorder } from "../testing/recorder";

/** Whatever he lobs comes down at once at that dummy's feet, so that the blast can be measured; or on its head, so high up. */
function landing(name: string, up = 0): Record<number, (r: Recorder) => unknown> {
  const land =
    (r: Recorder): HeroApi["lob"] =>
    (spec: LobSpec) => {
      const foe = r.field.foe(name);
      spec.onHit?.(foe.pos.clone().setY(foe.pos.y + up), up > 0 ? foe : null, r.hero.fwd());
    };
  return { [-1]: (r) => Object.assign(r.hero, { lob: land(r) }) };
}

const moveTo = (name: string, spot: Spot) => (r: Recorder) => r.field.foe(name).pos.copy(r.field.point(spot));
const nextStage = (r: Recorder) => Object.assign(r.hero, { nav: new CollisionWorld(new Object3D()) });
const friend = (at: Spot, statuses = {}): Dummy => ({ at, player: "ally", statuses });

// biome-ignore format: a case a paragraph
raceCases("mol", [
  { skill: "nAttack1", target: "a", foes: { a: [0, 12] }, outlasts: 0.3, log: "~ hit a * 1 1 *" },
  { skill: "nAttack2", note: "with two barrels", learned: [261, 401], hero: { weapon: "w_mol59" }, foes: { a: [0, 9], b: [3.9, 9], out: [0, 14.6] }, meanwhile: landing("a"),
    log: `0.22,0.22 hit a 45 1 1 *
          0.22,0.22 hit b 36 1 1 (0.3,0,0)` },

  { skill: "mine", note: "waits for a foe, and spares insight", margin: 0.5, lv: 2, learned: [264, 402], outlasts: 0.3,
    foes: { a: [0, 9], wary: { at: [0, 9], statuses: { insight: 1 } } }, meanwhile: { 3.01: moveTo("a", [0, 4.5]), 3.1: moveTo("wary", [0, 2]) },
    log: `0 cooldown mine 4
          0.3 place mine2 (0,0.5,0) {abs:[270,90,0],life:150.3}
          3.52 hit a 75 1 202 (0,0.5,0)
          3.52 effect a 30` },
  { skill: "mine", note: "goes with its owner", foes: { a: [0, 9] }, meanwhile: { 1: (r) => { r.state.hp = 0; }, 2: moveTo("a", [0, 2]) }, log: "~ unplace mine1" },
  { skill: "mine", note: "stays behind with its stage", foes: { a: [0, 9] }, meanwhile: { 1: nextStage, 2: moveTo("a", [0, 2]) }, log: "" },
  { skill: "stunMine", note: "knocks friends and himself", learned: [432], outlasts: 0.3,
    foes: { a: [0, 3], friend: friend([4, 0.5]), wary: friend([1, 0], { insight: 1 }), high: friend([1, 0, 5]) },
    log: `~ hit a 0 20 243 (0,0.5,0)
          ~ allyBlow friend 0 20 (0.5,0,0)
          ~ selfBlow 0 20 (0,-0.5,0)` },
  { skill: "mortarShot", target: "a", foes: { a: [0, 20], tower: { at: [0.95, 20], race: 6 }, b: [0, 22.45] }, meanwhile: landing("a"),
    log: `0.3+0.2x3 hit a 80 1 1 *
          0.3+0.2x3 hit tower 140 1 1 (0.3,0,0)
          0.3+0.2x3 hit b 55 1 1 (0,0.3,0)` },
  { skill: "mortarShot", note: "harms the tower on whose top it comes down", target: "a", foes: { a: { at: [0, 20], race: 6 }, b: [0, 21] }, meanwhile: landing("a", 9),
    log: "0.3+0.2x3 hit a 80 1 1 *" },
  { skill: "tnt", lv: 3, learned: [222, 224, 422], foes: { a: [0, 24], b: [1.6, 24] },
    log: `0.5 hit a 112 5 222 *
          0.5 hit b 89 5 222 (2,0,0)` },
  { skill: "stunGrenade", lv: 2, learned: [264], foes: { a: [0, 6], friend: friend([0, 12], { insight: 1 }) }, meanwhile: landing("a"),
    log: `0.6 hit a 0 20 244
          0.6 effect a 30
          0.6 allyBlow friend 0 10
          0.6 selfBlow 0 10` },
  { skill: "fireBarrage", note: "cast again moves the mark for free", target: "a", foes: { a: [0, 20], left: [0, 16] }, outlasts: true,
    meanwhile: { 1: (r) => moveTo("a", [30, 0])(r) && r.cast("fireBarrage") },
    log: `1 refund
          0,1 cooldown fireBarrage 0.5
          3 cooldown fireBarrage 60
          4.3+0.1x4 hit a 30 1 251` },
  { skill: "fireBarrage", note: "without a spot", hero: { pointing: () => true },
    log: `0 say Cannot find target position for FireBarrage
          0 refund
          0 cooldown fireBarrage 0` },
  { skill: "fireBarrage", note: "stays behind with its stage", foes: { a: [0, 12] }, meanwhile: { 1: nextStage }, log: "" },
  { skill: "bombardment", note: "strikes once a row", margin: 0.5, lv: 2, foes: { a: [0, 3] }, outlasts: 0, log: "5.8,5.9 hit a 80 1 254 *" },
  { skill: "megaPunch", learned: [433], foes: { a: [0, 3.4] }, log: "0.3 hit a 105 7 331 (0,2,0)" },
  { skill: "megaHammer", lv: 2, foes: { a: [1.9, 1] }, log: "0.4 hit a 98 20 334 (1,0,0)" },
  { skill: "megaDrill", foes: { a: [0, 3.4] }, log: "0.4+0.1x4 hit a 190 2 2 (0,1,0)" },
  { skill: "chopper", margin: 0.5, learned: [443], foes: { a: [0, 3], b: [5.4, 0] },
    log: `1.3+0.4x10 hit a 40 1 341 (0,1,0)
          1.3+0.4x10 hit a 40 0 443
          1.3+0.4x10 hit b 40 0 443` },
  { skill: "missile", note: "finds a foe from both sides", lv: 2, foes: { a: [0, 20] }, outlasts: 0.6, log: "~,~ defHit a 60 3 *" },
  { skill: "napalm", target: "a", foes: { a: [0, 15], machine: { at: [2, 15], race: 4 } }, outlasts: 0.3,
    log: `~ raw a 60
          ~,~,~,~,~ raw a 10` },
  { skill: "grenadeCluster", learned: [263], foes: { a: [0, 4], out: [0, 9.6] }, meanwhile: landing("a"), log: "0.5+0x8 hit a 160 10 342 *" },
  { skill: "flameCarnival", note: "grows, and burns friends by half", margin: 0.5, learned: [264], buffs: { insight: 1 }, outlasts: 0.3,
    foes: { a: [0, 5.2], friend: friend([0, 6.2]), machine: { at: [0, 2], race: 4 } },
    log: `${Array(18).fill("~")} raw a 20
          ${Array(17).fill("~")} allyBlow friend 10 0 - true` },
  { skill: "sawMachine", foes: { behind: [4, -3], ahead: [0, 3] },
    log: `0 cooldown warFactory 1.5
          0.4 hit behind 180 0 4341
          0.8 hit ahead 180 0 4341` },
  { skill: "bazooka", foes: { a: [0, 20] }, outlasts: true, log: "~,~,~ hit a 200 5 3442 (0,0.5,0)" },
  { skill: "teslaCoil", margin: 0.5, foes: { a: [5.4, 0], busy: { at: [0, 2], busy: true } },
    log: `1+0.2x7 hit a 60 0 4343
          1+0.2x7 hit busy 60 0 4343
          1+0.2x7 status a paralysis 2 3` },
  { skill: "rollerMachine", foes: { a: [1.9, 2.4] }, log: "0.6,1+0.2x10 hit a 300 0 4344" },
  { skill: "cartBomb", note: "goes where the keys say", hero: { axis: () => ({ v: 0, h: 1 }) }, foes: { a: [17, 0.5], out: [0, 17] }, outlasts: true,
    log: `0 cooldown warFactory 90
          3.3 hit a * 30 3445 *
          3.5 endMove` },
  { skill: "cartBomb", note: "goes off when he is cut short", foes: { a: [0, 5] }, meanwhile: { 1: (r) => r.cut() }, outlasts: true, log: "~ hit a * 30 3445 *" },
  { skill: "advanceRepair", target: "a", foes: { a: { at: [0, 2], record: { hp: 800, mine: true } } }, meanwhile: { 2.5: moveTo("a", [0, 2.6]) },
    log: `~,~ healNumber a 150
          ~ say Target too far
          ~ perform advanceRepair0 1`,
    after: (r) => expect(r.field.foe("a").hp).toBe(1000) },
  { skill: "timeNuke", foes: { a: [0, 1] }, log: "" },
]);
