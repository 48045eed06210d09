// The timed effect lists of skills, effects/skills.json: finding them, mending them, and the text that tells other
// players which of their steps apply.
import { ownValue } from "../../core/read";
import type { EffectOwner, EffectStep, StepLists, Triple } from "./types";

/** A skill's name without the digits at its end, and those digits. */
export function splitName(name: string): [base: string, suffix: string] {
  const base = name.replace(/\d+$/, "");
  return [base, name.slice(base.length)];
}

export const findList = (
  lists: Readonly<StepLists>,
  names: readonly string[],
): readonly EffectStep[] | undefined => {
  for (const name of names) {
    const list = ownValue(lists, name);
    if (list) return list;
  }
  return undefined;
};

const deepestCall = 2;

/** The caster's choices that the steps of a skill ask for: "s" and a skill he has, "p" and a passive he has. */
export function gatesOf(lists: Readonly<StepLists> | undefined, name: string, caster: EffectOwner): string {
  if (!lists || !name) return "";
  const found = new Set<string>();
  const visited = new Set<string>();
  const visit = (list: string, depth: number): void => {
    if (visited.has(list)) return;
    visited.add(list);
    for (const { skill, noskill, pas, call } of ownValue(lists, list) ?? []) {
      for (const asked of [skill, noskill])
        if (asked !== undefined && caster.hasSkill?.(asked)) found.add(`s${asked}`);
      if (pas !== undefined && (caster.pas?.(pas) ?? 0) > 0) found.add(`p${pas}`);
      if (call && depth < deepestCall) visit(call, depth + 1);
    }
  };
  const [base] = splitName(name);
  for (const list of [name, base, `${name}_hit`, `${base}_hit`, `${base}_fire`]) visit(list, 0);
  return [...found].join(",");
}

/** Another player's caster, as far as his gate text tells of him. */
export function parseGates(
  gates: string | null | undefined,
): Required<Pick<EffectOwner, "hasSkill" | "pas">> {
  const items = new Set((gates ?? "").split(","));
  return {
    hasSkill: (skill) => items.has(`s${skill}`),
    pas: (passive) => (items.has(`p${passive}`) ? 1 : 0),
  };
}

/** Corrects the lists of a freshly read file, in place. */
export function patchSkillEffects(file: Record<string, StepLists>): Record<string, StepLists> {
  const mole = ownValue(file, "mol");
  const monkey = ownValue(file, "mnk");
  const rabbit = ownValue(file, "rab");
  if (mole) patchMoleEffects(mole);
  if (monkey) monkey["fireBall_fire"] ??= [1, 2, 3, 4].map(fireBall);
  if (rabbit) patchRabbitEffects(rabbit);
  return file;
}

const fireBall = (n: number): EffectStep => ({
  t: 0,
  fx: `fireBall${n}`,
  at: "self",
  lvs: n === 4 ? [4, 5] : [n],
  life: 2,
});

/** Takes the steps out of a list that match; lists that don't exist stay so. */
function drop(
  lists: StepLists,
  names: readonly string[],
  unwanted: (step: EffectStep, list: string) => unknown,
) {
  for (const name of names) {
    const list = ownValue(lists, name);
    if (list) lists[name] = list.filter((step) => !unwanted(step, name));
  }
}

const list = (names: string): readonly string[] => names.split(" ");

const callless = list("nAttack1 nAttack2 mine stunMine mortarShot stunGrenade napalm grenadeCluster missile");
const emptied = list(
  "nAttack_fire mortarShot_fire stunGrenade_fire napalm_fire grenadeCluster_fire missile_fire flameCarnival_fire " +
    "fireBarrage fireBarrage_fire bombardment bombardment_fire",
);

function patchMoleEffects(lists: StepLists): void {
  drop(lists, callless, ({ call }) => call);
  drop(lists, ["bazooka"], ({ fx }) => fx === "bazooka_fire");
  drop(lists, ["flameCarnival"], ({ fx }) => fx === "flameCarnival");
  drop(lists, emptied, () => true);
}

const shots = list("maimShot gilShot diamondShot gorgonShot medicalShot tenShot");
const bullets = list("nAttack_fire bouncingBullet bouncingBullet_hit");

const barrels: readonly Triple[] = [
  [0.15, 0.85, 0.85],
  [0.15, 1, -0.85],
  [-0.65, 0.65, 0],
  [0.85, 0.75, -0.2],
];
const circles: readonly Triple[] = [
  [0, 1.7, 0],
  [0, 2.2, 0],
];

/** Gives the steps of an effect their places, one after the other and then from the first again. */
function spreadOut(lists: StepLists, name: string, effect: string, places: readonly Triple[]): void {
  let next = 0;
  const steps = ownValue(lists, name);
  if (!steps) return;
  lists[name] = steps.map((step) =>
    step.fx === effect ? { ...step, off: places[next++ % places.length] } : step,
  );
}

const coins = (n: number, times: readonly number[]): EffectStep[] =>
  times.map((t) => ({ t, fx: `millionaire${n}`, at: "self" }));

function patchRabbitEffects(lists: StepLists): void {
  drop(lists, ["nAttack"], ({ fx }) => bullets.includes(fx ?? ""));
  drop(lists, shots, ({ fx }, name) => fx === `${name}_fire`);
  drop(lists, ["statScan"], ({ fx }) => fx === "statScan");
  spreadOut(lists, "fourShot", "fourShot_fire", barrels);
  spreadOut(lists, "circleShot", "circleShot", circles);

  drop(lists, ["millionaire"], ({ fx }) => fx === "millionaire1" || fx === "millionaire2");
  ownValue(lists, "millionaire")?.push(...coins(1, [0.5, 1.7, 2.9]), ...coins(2, [1, 2.2, 3.4]));

  const truce = ownValue(lists, "truceTrading2");
  if (truce) {
    const failed = ({ fx }: EffectStep): boolean => fx === "truceTrading_fail";
    lists["truceTradingFail"] = truce.filter(failed).map((step) => ({ ...step, t: 0 }));
    drop(lists, ["truceTrading2"], failed);
  }
  const medical = ownValue(lists, "medicalShot");
  if (medical) lists["medicalShotRapid"] = medical.filter(({ fx }) => fx === "medicalShot_ring");

  drop(lists, ["miracleBlend_cast"], ({ call }) => call === "miracleBlend_create");
  const mix = ownValue(lists, "mix_cast");
  if (mix) lists["mix_cast"] = mixFiveTimes(mix);
}

const fiveMixes = 412;
const mixCircle: readonly Triple[] = [
  [0, 0, 1.5],
  [1.427, 0, 0.464],
  [0.882, 0, -1.214],
  [-0.882, 0, -1.214],
  [-1.427, 0, 0.464],
];

/** Who has the skill mixes five potions in a circle instead of one. */
function mixFiveTimes(steps: EffectStep[]): EffectStep[] {
  if (steps.some(({ skill }) => skill === fiveMixes)) return steps;
  const creates = steps.filter(({ call }) => call === "mix_create");
  const t = creates[0]?.t ?? 0.3;
  return [
    ...steps.filter((step) => !creates.includes(step)),
    ...creates.map((step) => ({ ...step, noskill: fiveMixes })),
    ...mixCircle.map((off) => ({ t, call: "mix_create", off, skill: fiveMixes })),
  ];
}
