/*
 * Checks the mending of the skills' effect lists and the text that tells other players which of a
 * caster's choices count. Small lists are built by `steps` and `calls`, passed through
 * `patchSkillEffects` for one race by `patched`, and compared with the lists that come out. The
 * last test sends a caster's skills and passives through `gatesOf` and reads the text back with
 * `parseGates`.
 */
import { expect, it } from "vitest";
import { gatesOf, parseGates, patchSkillEffects } from "./steps";
import type { EffectStep, StepLists } from "./types";

const steps = (names: string): EffectStep[] => names.split(" ").map((fx) => ({ t: 0, fx }));
/**
 * The time differs from that of `steps`, which lets the mix test show that new calls take over the
 * time of the old one.
 */
const calls = (names: string): EffectStep[] => names.split(" ").map((call) => ({ t: 0.7, call }));
/**
 * The lists are changed in place, so each call needs lists that may be altered.
 */
const patched = (race: string, lists: StepLists): StepLists => patchSkillEffects({ [race]: lists })[race];

it("leaves races and lists alone that aren't there", () => {
  expect(patchSkillEffects({})).toEqual({});
  expect([
    patched("mol", {}),
    patched("rab", {}),
    patched("wlf", { nAttack: steps("nAttack_fire") }),
  ]).toEqual([{}, {}, { nAttack: steps("nAttack_fire") }]);
});

it("takes the doubles out of the moles' lists", () => {
  // `missile` loses its call but keeps its effect, while `bazooka` loses the second effect. A list
  // that is emptied stays as an empty list and isn't removed.
  const lists = { missile: [...steps("a"), ...calls("b")], bazooka: steps("bazooka bazooka_fire") };
  expect(
    patched("mol", { ...lists, flameCarnival: steps("flameCarnival b"), napalm_fire: steps("a") }),
  ).toEqual({
    missile: steps("a"),
    bazooka: steps("bazooka"),
    flameCarnival: steps("b"),
    napalm_fire: [],
  });
});

it("gives the monkeys four sizes of fire ball, unless the file has its own", () => {
  // The fourth ball serves levels 4 and 5, so five levels share four effects.
  expect(patched("mnk", {})["fireBall_fire"].map(({ fx, lvs, life }) => [fx, lvs, life])).toEqual([
    ["fireBall1", [1], 2],
    ["fireBall2", [2], 2],
    ["fireBall3", [3], 2],
    ["fireBall4", [4, 5], 2],
  ]);
  expect(patched("mnk", { fireBall_fire: steps("a") })).toEqual({ fireBall_fire: steps("a") });
});

it("spreads the rabbits' shots, coins and potions", () => {
  const lists = patched("rab", {
    nAttack: steps("nAttack_fire a bouncingBullet"),
    gilShot: steps("gilShot_fire tenShot_fire"),
    medicalShot: steps("medicalShot_fire medicalShot_ring"),
    statScan: steps("statScan a"),
    fourShot: steps("fourShot_fire fourShot_fire a fourShot_fire fourShot_fire fourShot_fire"),
    circleShot: steps("circleShot circleShot circleShot"),
    millionaire: steps("millionaire1 a millionaire2"),
    truceTrading2: [...steps("a"), { t: 3, fx: "truceTrading_fail" }],
    miracleBlend_cast: calls("miracleBlend_create b"),
    mix_cast: [...calls("mix_create"), ...steps("a")],
  });
  const fx = (name: string) => lists[name].map((step) => step.fx);
  // A shot loses the effect named after its own list, which is why `tenShot_fire` stays in
  // `gilShot`. `medicalShotRapid` is new and made from the ring step of `medicalShot`.
  expect(["nAttack", "gilShot", "medicalShot", "medicalShotRapid", "statScan"].map(fx)).toEqual([
    ["a"],
    ["tenShot_fire"],
    ["medicalShot_ring"],
    ["medicalShot_ring"],
    ["a"],
  ]);
  const first = [0.15, 0.85, 0.85];
  // The step `a` gets no place and uses none up. The fifth shot starts again at the first of the
  // four places.
  expect(lists["fourShot"].map(({ off }) => off)).toEqual([
    first,
    [0.15, 1, -0.85],
    undefined,
    [-0.65, 0.65, 0],
    [0.85, 0.75, -0.2],
    first,
  ]);
  expect(lists["circleShot"].map(({ off }) => off?.[1])).toEqual([1.7, 2.2, 1.7]);
  // The old coin steps are taken out and new ones put at the end, three of each kind, 1.2 apart.
  expect(lists["millionaire"].map((step) => [step.fx, step.t])).toEqual([
    ["a", 0],
    ["millionaire1", 0.5],
    ["millionaire1", 1.7],
    ["millionaire1", 2.9],
    ["millionaire2", 1],
    ["millionaire2", 2.2],
    ["millionaire2", 3.4],
  ]);
  // The failing step moves to a list of its own and starts at 0 there, not at 3.
  expect([lists["truceTrading2"], lists["truceTradingFail"]]).toEqual([
    steps("a"),
    steps("truceTrading_fail"),
  ]);
  expect(lists["miracleBlend_cast"]).toEqual(calls("b"));
  // Other steps come first, then the old call for casters without skill 412, then five calls for
  // those who have it.
  const [other, single, ...five] = lists["mix_cast"];
  expect([other.fx, single.noskill, five.length]).toEqual(["a", 412, 5]);
  for (const [i, { t, skill, call, off = [0, 0, 0] }] of five.entries()) {
    expect([t, skill, call]).toEqual([0.7, 412, "mix_create"]);
    // The calls stand 72 degrees, or 1.2566, apart. Sending the expected angle through sine and
    // cosine brings it into the range of atan2: the fourth, 3.77, becomes -2.51.
    expect(Math.atan2(off[0], off[2])).toBeCloseTo(Math.atan2(Math.sin(i * 1.2566), Math.cos(i * 1.2566)), 2);
    expect(Math.hypot(...off)).toBeCloseTo(1.5, 2);
  }
  // A list that already has a step for skill 412 comes back as it is, so mending it twice doesn't
  // multiply the potions.
  expect(patched("rab", { mix_cast: five })["mix_cast"]).toEqual(five);
});

it("tells others which of the caster's choices count, two calls deep and each list once", () => {
  // `one` is one call deep and `two` is two deep, so the call to `three` isn't followed and skill
  // 5 is missing. The call back to `shot2` ends at once because that list has been visited.
  // `shot_hit` is found through the name without its digits.
  const lists: StepLists = {
    shot2: [{ t: 0, skill: 1 }, { t: 0, noskill: 2 }, { t: 0, skill: 9 }, ...calls("one")],
    shot_hit: [
      { t: 0, pas: 5 },
      { t: 0, pas: 6 },
    ],
    one: [{ t: 0, skill: 3 }, ...calls("two shot2")],
    two: [{ t: 0, skill: 4 }, ...calls("three")],
    three: [{ t: 0, skill: 5 }],
  };
  // He has the skills below 9, and passive 6 at level 1 but 5 at level 0, so 9 and 5 leave no
  // trace in the text.
  const caster = { hasSkill: (skill: number) => skill < 9, pas: (passive: number) => passive - 5 };
  const gates = gatesOf(lists, "shot2", caster);
  expect(gates).toBe("s1,s2,s3,s4,p6");
  const other = parseGates(gates);
  // A passive comes back as 1 or 0, for the text doesn't carry its level. Skill 6 is unknown
  // because no step asked for it.
  expect([other.hasSkill(3), other.hasSkill(6), other.pas(6), other.pas(5)]).toEqual([true, false, 1, 0]);
  expect([gatesOf(undefined, "shot2", caster), gatesOf(lists, "", caster)]).toEqual(["", ""]);
  expect(parseGates("").hasSkill(0)).toBe(false);
});
