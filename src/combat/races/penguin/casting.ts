// What runs through most of the penguin's spells: his focus, their repeats, and what he remembers between them.

import { MathUtils, Vector3 } from "three";
import { percentOf } from "../../../core/numbers";
import type { MonsterRecord } from "../../bodies";
import type { CastContext, Foe, HeroApi, MaybeFoe } from "../../hero-api";
import { upAxis } from "../../space/directions";
import { hasLifeLeft, isStanding, luckRoll, raceMemory, spendLevel } from "../common";
import { passives } from "./passives";

export interface SnowWatch {
  readonly monster: MonsterRecord;
  readonly kind: "snowMan" | "snowBall";
  readonly lv: number;
  readonly at: number;
  /** The shell comes back from the server a moment after the cast. */
  seen: boolean;
}

interface PenguinMemory {
  /** The spell of the last cast bar; as `fresh`, only until it has run once. */
  casting: string | null;
  fresh: string | null;
  meteora: Vector3 | null;
  comets: { readonly target: Foe; readonly place: Vector3 } | null;
  readonly snows: Set<SnowWatch>;
  /** Ends the typhoon that runs. */
  typhoon: (() => void) | null;
}

export const memoryOf = raceMemory<PenguinMemory>("pgn", () => ({
  casting: null,
  fresh: null,
  meteora: null,
  comets: null,
  snows: new Set(),
  typhoon: null,
}));

export const isLive = (foe: MaybeFoe): foe is Foe => isStanding(foe) && hasLifeLeft(foe);

/** The target of a spell that needs one. Without it the motion ends. */
export function liveTarget(c: CastContext): Foe | null {
  if (isLive(c.target)) return c.target;
  c.endMove();
  return null;
}

/** Uses his focus up, and gives what it makes of a power. */
export function focusMultiplier(c: CastContext): (power: number) => number {
  const focus = c.mineBuff("focusIntellect");
  if (focus) c.unbuff("focusIntellect");
  return (power) => percentOf(power, 100 + (focus?.value ?? 0));
}

export function rollMultiCast(c: CastContext): void {
  if (!c.has(passives.multiCast) || c.mine("multiCast") > 0 || !luckRoll(c, 12)) return;
  void c.fxAt("multiCast", c.pos());
  c.buffSelf({ status: "multiCast", lv: 1, time: 3 });
}

/** Whether this is the first run after the spell's bar. Only that one may earn a repeat. */
export function freshCast(c: CastContext, spell: string): boolean {
  const memory = memoryOf(c);
  if (memory.fresh !== spell) return false;
  memory.fresh = null;
  rollMultiCast(c);
  return true;
}

export function repeatCast(c: CastContext, key: string): void {
  if (c.mine("multiCast") === 0) return;
  spendLevel(c, "multiCast", (left) => (left > 1 ? Math.floor(left) : 0));
  c.perform(key, c.sLv);
}

/** A spell on a live target: it is let go at 0.4 s, and may be repeated right after. */
export function aimedSpell(c: CastContext, spell: string, release: (target: Foe) => void): void {
  freshCast(c, spell);
  const target = liveTarget(c);
  if (!target) return;
  c.at(0.4, () => isLive(target) && release(target));
  c.at(0.5, () => isLive(target) && repeatCast(c, `${spell}_cast`));
}

/** A unit direction, turned by degrees to the right and upward. */
export function turnDir(dir: Readonly<Vector3>, yaw: number, pitch: number): Vector3 {
  const ahead = dir.clone().normalize();
  const right = new Vector3().crossVectors(ahead, upAxis);
  if (right.lengthSq() < 1e-8) right.set(1, 0, 0);
  const up = new Vector3().crossVectors(right.normalize(), ahead);
  return ahead.applyAxisAngle(right, MathUtils.degToRad(pitch)).applyAxisAngle(up, -MathUtils.degToRad(yaw));
}

export function frostOn(hero: HeroApi, foes: readonly Foe[], time: (foe: Foe) => number): void {
  for (const foe of foes) hero.status(foe, "frost", 1, time(foe));
}
