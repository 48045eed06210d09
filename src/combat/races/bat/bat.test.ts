// The hero has atk 100 and cha 100; tal(x) is 2x, cha(x) 2.5x and debuff(t) 2t. Dummies are 0.5 m wide, and "out" ones stand
// just outside. The clock starts on an odd second.
import { Vector3 } from "three";
import { expect, it } from "vitest";
import type { FieldSpec } from "../../buffs/types";
import type { OwnSummon } from "../../summons/types";
import { expectLog, raceCases } from "../testing/cases";
import { Recorder } from "../testing/recorder";

const one = { target: "a", foes: { a: [0, 8] } } as const;
const having = (statuses: Record<string, number>) =>
  ({ target: "a", foes: { a: { at: [0, 8], statuses } } }) as const;
const rival = { target: "a", foes: { a: { at: [0, 8], player: "foe" } } } as const;
const change = (fields: object) => (r: Recorder) => Object.assign(r.field.foe("a"), fields);
const leaveStage = (r: Recorder) => r.field.dummies.delete(r.field.foe("a"));

/** Puts an illusion 4 m to the hero's right, and one beside it that lies on the ground. */
function withCopies(r: Recorder): void {
  const copy = (id: number, downUntil: number): OwnSummon => ({
    ...{ spec: {}, nr: -id, id, yaw: 0, hp: 1, maxHp: 1, clip: "cast1", downUntil },
    pos: r.field.point([3 + id, 0]),
    stats: { atk: 61 },
  });
  const copies = [copy(1, 0), copy(2, Number.POSITIVE_INFINITY)];
  r.hero.illusions = () => copies;
}
const copies = { meanwhile: { [-1]: withCopies } };

// biome-ignore format: a case a paragraph
raceCases("bat", [
  { skill: "nAttack1", ...one, learned: [251, 253], hero: { weapon: "w_bat59" }, outlasts: 0.3,
    log: `~ hit a 37 1 1 *
          ~ status a amplifyDamage 2 6 0
          ~ markFoes [a] {amp:2,time:6}` },
  { skill: "nAttack2", note: "with illusions", ...one, ...copies, learned: [401], outlasts: true,
    log: `0 copyPose @(4,0,0) nAttack2 *
          ~ hit a 50 1 1 *
          ~ copyHit a 30 1 1 * @(4,0,0)
          ~,~ sp 1` },
  { skill: "nAttack3", learned: [103], target: "a", foes: { a: [0, 12], left: [-3.2, 9], right: [3.2, 9] }, outlasts: 0.52,
    log: `~ hit a 50 1 1 *
          ~ hit left 50 1 1 *
          ~ hit right 50 1 1 *` },

  { skill: "phantomBane_cast", note: "ticks on the clock's grid until its victim leaves the stage", lv: 2, learned: [402], ...having({ shame: 5 }),
    outlasts: 0.4, meanwhile: { 5: leaveStage },
    log: `0.4 status a phantomBane 4 36 0
          0.4 addHate a 16
          1.5,3.5 effect a 27` },
  { skill: "dissolute_cast", learned: [264, 422], ...having({ dissolute: 3 }),
    log: `0.4 status a dissolute 4 12 0
          0.4 markFoes [a] {dissolve:6,time:12}` },
  { skill: "corruption_cast", lv: 3, learned: [264], ...having({ corruption: 3 }), outlasts: 0.4,
    meanwhile: { 1: change({ attackClip: "bite", current: "bite" }), 2: change({ current: "root" }), 3: change({ current: "bite" }) },
    log: `0.4 status a corruption 5 30 0
          1.02,3.02 effect a 90
          1.02,3.02 markFoes [a] {sap:{sp:25},time:0.1}` },
  { skill: "curse_cast", note: "above the victim's does not stack", lv: 4, learned: [264], ...having({ curse: 3 }),
    log: `0.4 status a curse 4 30 0
          0.4 addHate a 40
          0.4 markFoes [a] {down:{key:curse,atk:15,def:15,agi:15,vit:15,mag:15,cha:15,tal:15,lck:15},time:30}` },
  { skill: "doom_cast", lv: 9, ...one, outlasts: 0.4,
    log: `0.4 status a doom 9 23 0
          23.4 effect a 1599
          23.4 endStatus a doom` },
  { skill: "doom_cast", note: "ends with the stage", ...one, meanwhile: { 5: leaveStage }, log: "0.4 status a doom 1 23 0" },
  { skill: "blind_cast", target: "a", foes: { a: { at: [0, 8], immune: true } }, log: "0.4 status a blind 1 30 0" },
  { skill: "confusion_cast", note: "by a lucky mass cast falls on six", margin: 0.5, learned: [431], dice: [0.11], target: "a",
    foes: { a: [0, 8], out: [0, 26.6], b: [0, 26.4], c: [1, 8], d: [2, 8], e: [3, 8], f: [4, 8], seventh: [5, 8] },
    log: [..."abcdef"].map((name) => `0.4 status ${name} confuse 1 30 0`).join("\n") },
  { skill: "shame_cast", note: "is not spread by a plain mass cast", buffs: { massCast: 1 }, target: "a", foes: { a: [0, 8], b: [1, 8] },
    log: `0.4 status a shame 5 30 0
          0.4 markFoes [a] {down:{key:shame,cha:50},time:30}` },
  { skill: "charm_cast", buffs: { massCast: 1 }, dice: [0.29, 0.3], target: "a",
    foes: { a: [0, 8], b: [1, 8], copy: { at: [2, 8], record: { name: "Bat", extern: true } } },
    log: `0.4 status a charm 1 24 1
          0.4 markFoes [a] {charm:{team:1,lv:1},time:24}
          0.4 word b RESIST
          0.4 word copy IMMUNE` },

  { skill: "nightmare_cast", ...one, ...copies, outlasts: 0.4, dur: 0.6,
    log: `0.4 status a nightmare 1 18 0
          0.5 tell nightmare:101:1
          ~,~,~,~,~,~,~,~,~ raw a 44`,
    after: (r) => expect(r.lines.findLast(({ verb }) => verb === "raw")?.time).toBeCloseTo(16.9, 1) },
  { skill: "nightmare_cast", note: "without a target", log: "0 endMove" },
  { skill: "mindControl_cast", lv: 2, ...one,
    log: `0.4 status a mindControl 2 24 0
          0.4 markFoes [a] {mind:{by:1,team:1,lv:2},time:24}
          0.5 holdMind a [] true 2` },
  { skill: "mindControl_cast", note: "refused", ...one, hero: { refuseTake: () => "No" },
    log: `0.4 say No
          0.5 holdMind a [] false 1` },
  { skill: "mimic_cast", ...one, learned: [373], log: "0.4 takeMimic a {dur:150,all:true}" },
  { skill: "hateTransfer_cast", margin: 0.5, lv: 2, target: "a", foes: { a: [0, 8], b: [0, 48.4], out: [0, 48.6] },
    log: "0.4 markFoes [a,b] {hateMove:{to:101,min:80},time:0.1}" },
  { skill: "darkStalker_cast", ...rival, log: "0.4 status a darkStalker 9 999" },
  { skill: "darkStalker_cast", note: "on a monster", ...one, log: "" },
  { skill: "blackServant_cast", ...rival, meanwhile: { [-1]: change({ ko: true }) }, log: "0.5 status a blackServant 5 180 1" },
  { skill: "dreamDazzle_cast", learned: [443], ...one, outlasts: 0.4,
    log: `0.6,0.8,1 hit a 100 1 342 (0,0,0.3)
          0.6,0.8,1 markFoes [a] {sap:{sp:8},time:0.1}` },
  { skill: "phantasmBlast_cast", ...one, outlasts: 0.4, meanwhile: { 0.9: change({ dead: true }) },
    log: `0.6,0.8 hit a 60 1 343 (0,0,0.3)
          0.6,0.8 markFoes [a] {sap:{mpPct:0.03},time:0.1}` },
  { skill: "shatteringDream_cast", ...one, outlasts: 0.4,
    log: `0.6,0.8,1 hit a 140 1 443 (0,0,0.3)
          0.6,0.8,1 markFoes [a] {sap:{sp:15,mpPct:0.05},time:0.1}` },
  { skill: "paranoia_cast", margin: 0.5, target: "a", foes: { a: [0, 8], b: [0, 32], other: { at: [1, 8], record: { team: 6 } } }, log: "0.4 effect a 200" },
  { skill: "soulEater", ...having({ curse: 3, poison: 2, bless: 4 }), log: "0.7 effect a 195" },

  { skill: "shadowGaze", lv: 2, learned: [412], ...one, log: "0 hit a 96 0 212\n0 say Demon Gaze" },
  { skill: "echoes", note: "jumps once for each level", dice: [0, 0, 0], foes: { a: [0, 5], b: [4, 6] }, outlasts: 0.6,
    log: `~,~,~ hit a 80 1 1 *
          ~,~,~ hit b 40 1 1 *` },
  { skill: "nefariousWhip_cast", margin: 0.5, target: "a", foes: { a: [0, 8], b: [4.4, 8] }, outlasts: 0.5, meanwhile: { 2.2: change({ dead: true }) },
    log: `1,1.5,2 effect a 50 0 (0,0,0.5)
          1+0.5x8 effect b 50 0 (0,0,0.5)` },
  { skill: "swap_cast", ...one, log: "0.4 warp (0,8,0)\n0.4 moveBody a (0,0,0)" },
  { skill: "swap_cast", note: "from too far", yaw: 0, target: "a", foes: { a: [0, 32] }, log: "0.4 say Swap failed: target is too far away" },
  { skill: "switch", ...copies, dice: [0], learned: [433], log: "0 warp (4,0,0)\n0 unlock 5",
    after: (r) => expect(r.hero.illusions()[0]?.pos).toEqual(r.field.point([0, 0])) },
  { skill: "shadowIllusion_cast", lv: 5, learned: [362], yaw: 0,
    log: `0 vanishCopies
          0.4 illusion {at:(-1.5,2.6,0),yaw:0,dmgMod:0.5,hitMod:1.6,time:150,first:false}
          0.4 illusion {at:(1.5,2.6,0),yaw:0,dmgMod:1,hitMod:1.6,time:150,first:false}` },
  { skill: "shadowIllusion", yaw: 0, log: "0.4 illusion {at:(-1.5,2.6,0),yaw:0,dmgMod:0.5,hitMod:2,time:150,first:true}" },
  { skill: "mirageOrb_cast", lv: 2,
    log: "0 field {name:mirageOrb,at:(0,1,1),radius:2,time:75,every:0.5,first:0.5,noDisc:true,slots:4,fx:{rc:bat,name:mirageOrb,scale:2},tick:fn}" },
]);

it("puts a distant orb where the target stood, and ends it when it has had its fill", () => {
  const r = new Recorder("bat", { learned: [403], ...one });
  let spec: FieldSpec | undefined;
  const { field: place } = r.hero;
  r.hero.field = (given) => {
    spec = given;
    return place(given);
  };
  r.hooks.casting?.(r.hero, "start", 3, r.field.foe("a"));
  r.cast("mirageOrb_cast");
  const field = place(spec ?? { radius: 0, time: 0 });
  let bites = 0;
  for (; field.until > r.hero.now() && bites < 99; bites++) spec?.tick?.(field, []);
  expect([field.pos.clone().sub(r.field.foe("a").pos), bites]).toEqual([new Vector3(), 11]);
});

it("ticks a bane that was cast twice only once, at its new level", () => {
  const r = new Recorder("bat", one).cast("phantomBane_cast").pass(2).cast("phantomBane_cast", { lv: 2 });
  expect(r.pass(2).log("effect")).toEqual(["1.5 effect a 9", "3.5 effect a 15"]);
});

it.each<[string, number[], number | null]>([
  ["doom", [], 180],
  ["doom", [263], 0],
  ["shadowGaze", [263], 30],
  ["shadowGaze", [412], 20],
  ["charm", [264], null],
])("rests %s with %j for %s", (anim, learned, seconds) => {
  const { hooks, hero } = new Recorder("bat", { learned });
  expect(hooks.timeout?.(hero, anim, 1)).toBe(seconds);
});

it("frightens the blind and confused until they are far from him", () => {
  const r = new Recorder("bat", { learned: [423], ...having({ blind: 1, confuse: 2 }) }).pass(3);
  r.field.foe("a").pos.copy(r.field.point([0, 13.1]));
  r.pass(4);
  expect(r.log("status", "effect", "endStatus").map((line) => line.replace(/^\S+ /, ""))).toEqual([
    "status a chiroptophobia 3 60 0",
    ...Array(3).fill("effect a 28"),
    "endStatus a chiroptophobia",
  ]);
});

it("has his standing illusions cast with him", () => {
  const r = new Recorder("bat");
  withCopies(r);
  r.hooks.casting?.(r.hero, "start", 3, null);
  r.pass(3).hooks.casting?.(r.hero, "release", 0, null);
  r.pass(1).hooks.casting?.(r.hero, "end");
  expectLog(
    r,
    `0 copyPose @(4,0,0) cast1 {hold:4,yaw:0,drift:[0.2,0.5,-1]}
     0.7 copyPose @(4,0,0) cast2 {hold:3.3,loop:true}
     3 copyPose @(4,0,0) cast3 {hold:1.1,yaw:0,drift:[0,0.7,-0.5]}
     4 copyPose @(4,0,0) root {loop:true}`,
  );
});
