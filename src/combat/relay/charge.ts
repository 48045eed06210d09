// What the party is told about charged moves, inside player actions: one writer and one checked reader each.
import { clamp } from "../../core/numbers";
import { listOr, numberOr, ownValue, recordOr } from "../../core/read";
import { jsonOf } from "../../net/replies";
import { passives as bison } from "../races/bison/passives";
import { passives as mole } from "../races/mole/passives";
import { passives as panda } from "../races/panda/passives";
import { sharedPassives } from "../races/passives";
import { passives as sheep } from "../races/sheep/passives";
import { passives as whale } from "../races/whale/passives";

export type MoveArgument = number | readonly [number, number];

/** The passives that change how a move looks, by their numbers. One that races share is told once. */
// biome-ignore format: a race a line
export const toldSkills = [
  ...new Set<number>([
    sharedPassives.lightBreath, sharedPassives.clearMind, sharedPassives.deepCharge,
    ...sheep.charge, sheep.greatOrb,
    bison.overSwing, bison.spinHack,
    whale.roundTable,
    ...panda.sacredSage,
    mole.skyShaker,
  ]),
].sort((a, b) => a - b);
/**
 * The names that readMoveStart looks up. Any other name in a message is ignored, and one that is
 * not sent counts as 0.
 */
export const toldPassives = [
  "auraField",
  "improvedSwing",
  "controlledSwing",
  "speedDrill",
  "damageCast",
  "darkIntention",
];

export interface MoveStart {
  readonly atk: number;
  readonly lv: number;
  readonly skills: readonly number[];
  readonly passives: ReadonlyMap<string, number>;
  readonly arg: MoveArgument | undefined;
  readonly knights: number;
}

export type ChargeCommand =
  | { readonly kind: "stop" }
  | { readonly kind: "ball" }
  | { readonly kind: "fx" | "hit"; readonly fx: string }
  | {
      readonly kind: "move";
      readonly name: string;
      /**
       * At most one of monster and actor is set; both are null for a move without a target.
       */
      readonly monster: number | null;
      readonly actor: number | null;
    };

const prefix = "charge:";

export const chargeText = {
  stop: `${prefix}stop`,
  ball: `${prefix}ball`,
  fx: (name: string) => `${prefix}fx:${name}`,
  hit: (name: string) => `${prefix}hit:${name}`,
  move: (name: string, on: { readonly nr: number } | { readonly actor: number } | null) =>
    `${prefix}${name}${on ? ("nr" in on ? `@${on.nr}` : `@p${on.actor}`) : ""}`,
} as const;

/** Null for an action that is no charge's. One that makes no sense reads as a move that no race has. */
export function readChargeText(text: string): ChargeCommand | null {
  if (!text.startsWith(prefix)) return null;
  // Stop and ball are tested before the general pattern below, which would otherwise read them as
  // moves of that name.
  if (text === chargeText.stop) return { kind: "stop" };
  if (text === chargeText.ball) return { kind: "ball" };
  const rest = text.slice(prefix.length);
  const [, kind, fx] = /^(fx|hit):(\w+)$/.exec(rest) ?? [];
  if (fx) return { kind: kind === "fx" ? "fx" : "hit", fx };
  // From "swing@p12" this takes the name swing, the p and 12, which makes an actor. If the pattern
  // doesn't fit, the name is empty and both targets are null.
  const [, name = "", player, id] = /^(\w+)(?:@(p?)(-?\d{1,10}))?$/.exec(rest) ?? [];
  const number = id === undefined ? null : Number(id);
  return { kind: "move", name, monster: player ? null : number, actor: player ? number : null };
}

/**
 * The map is turned into an object first, since JSON would write a Map as {}. An undefined
 * argument is left out of the text.
 */
export const writeMoveStart = ({ atk, lv, skills, passives, arg, knights }: MoveStart): string =>
  JSON.stringify({ a: atk, l: lv, k: skills, p: Object.fromEntries(passives), g: arg, n: knights });

/**
 * What is no number is removed and not replaced, so the values after it move up.
 */
const numbersIn = (list: unknown): number[] => listOr(list).filter((value) => typeof value === "number");

const most = { atk: 100_000, lv: 7, passive: 5, knights: 20, arg: 3600 };

/** These numbers drive loops and feed the listener's own gauges, so each is held to what a player can reach. */
export function readMoveStart(json: string, mostArg = most.arg): MoveStart {
  const { a, l, k, p, g, n } = recordOr(jsonOf(json));
  // Clamped first and then rounded down: a level of 9.5 gives 7, one of 3.7 gives 3. The usual
  // value stands in only for what is no number, so a level sent as 0 stays 0.
  const whole = (value: unknown, highest: number, usual = 0) =>
    Math.floor(clamp(numberOr(value, usual), 0, highest));
  // Wrapping and flattening makes a single number and a pair alike a list: 40 becomes [40], while
  // [40, 5000] is held to [40, 3600] by the usual limit. Without any number the argument is
  // undefined.
  const [first, second] = numbersIn([g].flat()).map((value) => clamp(value, 0, mostArg));
  return {
    atk: clamp(numberOr(a), 0, most.atk),
    lv: whole(l, most.lv, 1),
    skills: toldSkills.filter((id) => listOr(k).includes(id)),
    passives: new Map(toldPassives.map((name) => [name, whole(ownValue(recordOr(p), name), most.passive)])),
    arg: first !== undefined && second !== undefined ? [first, second] : first,
    knights: whole(n, most.knights),
  };
}

/**
 * The direction goes as sine and cosine, x before z, which is the order that atan2 takes in
 * readBall: a quarter turn is sent as about [1, 0] and read back as a quarter turn.
 */
export const writeBall = (yaw: number, monster: number | null): string =>
  JSON.stringify({ d: [Math.sin(yaw), Math.cos(yaw)], t: monster });

export function readBall(json: string): { readonly yaw: number; readonly monster: number | null } | null {
  const { d, t } = recordOr(jsonOf(json));
  // Fewer than two numbers make the whole ball unreadable, while a missing monster only means that
  // it has no target.
  const [x, z] = numbersIn(d);
  if (x === undefined || z === undefined) return null;
  return { yaw: Math.atan2(x, z), monster: typeof t === "number" ? t : null };
}
