// The shaped boxes with which a race swings in place of the usual cone, and the skill points that they earn.
import { Vector3 } from "three";
import { rollPercent } from "../rules/formulas";
import type { ComboContext } from "./combo";

/** Metres: how far behind the attacker it starts, its half-widths at both ends, its length and height. */
type BoxSize = readonly [back: number, w0: number, w1: number, len: number, h: number];

export interface AttackBoxRow {
  /** Of the attack power, and more of it for each level of the set's passive. */
  readonly k: number;
  readonly per: number;
  readonly box: BoxSize;
  readonly legend?: BoxSize;
  /** Skill points for each target struck with effect damage; 1 when absent. */
  readonly de?: number;
  /** Of the damage with the legendary weapon, rounded up; else 0.75, rounded down. */
  readonly legendCeil?: number;
}

export interface AttackBoxSet {
  readonly pas: string;
  readonly legendWeapon: string;
  /** The knock-back of a normal hit. */
  readonly force: number;
  /** By attack clip: a row for each of its hits. */
  readonly rows: Readonly<Record<string, readonly AttackBoxRow[]>>;
}

// biome-ignore format: one hit a line
export const attackBoxes: Readonly<Record<string, AttackBoxSet>> = {
  wlf: {
    pas: "feralInstinct", legendWeapon: "w_wlf59", force: 0.5,
    rows: {
      nAttack1: [{ k: 0.5, per: 0.05, box: [1,   2, 2, 3,   2], legend: [1,   2,   2, 8,   2] }],
      nAttack2: [{ k: 0.5, per: 0.05, box: [1,   2, 2, 3,   2], legend: [1,   2,   2, 8,   2], legendCeil: 0.5 }],
      nAttack3: [{ k: 0.5, per: 0.05, box: [1.5, 2, 2, 3.5, 2], legend: [1.5, 1.5, 2, 8.5, 2] }],
      nAttack4: [{ k: 0.4, per: 0.04, box: [1,   2, 2, 3,   4], legend: [1,   2,   2, 8,   4], de: 2 },
                 { k: 0.6, per: 0.06, box: [1,   2, 2, 3,   2], legend: [1,   2,   2, 8,   2] }],
    },
  },
};

export interface HitBox {
  readonly o: Vector3;
  readonly yaw: number;
  readonly w0: number;
  readonly w1: number;
  readonly len: number;
  readonly h: number;
  /** It is the legendary weapon's. */
  readonly legend: boolean;
}

export interface Swinger {
  readonly pos: Readonly<Vector3>;
  readonly yaw: number;
  readonly rangeMod: number;
  readonly weapon: string | null | undefined;
  readonly legendWeapon: string;
}

export function buildHitBox(
  row: AttackBoxRow,
  { pos, yaw, rangeMod, weapon, legendWeapon }: Swinger,
): HitBox {
  const legend = weapon === legendWeapon ? row.legend : undefined;
  const [back, w0, w1, len, h] = legend ?? row.box;
  // The legendary box does not grow with the range.
  const scale = legend ? 1 : rangeMod;
  const o = new Vector3(pos.x - Math.sin(yaw) * back * scale, pos.y, pos.z - Math.cos(yaw) * back * scale);
  return { o, yaw, w0: w0 * scale, w1: w1 * scale, len: len * scale, h: h * scale, legend: !!legend };
}

/** What a box swing earns that struck anybody. A race without an entry earns a point for each target. */
export const attackPassiveBonus: Readonly<Record<string, (context: ComboContext) => number>> = {
  wlf({ pas, lckAdjust, say, random }) {
    const level = pas("feralInstinct");
    if (level <= 0 || !rollPercent(lckAdjust(4 * level), random)) return 1;
    say("FeralInstinct");
    return level;
  },
};
