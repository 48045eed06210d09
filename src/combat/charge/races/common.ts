// What the charged moves of several races share: their levels, their start, and the loop over the victims of a blow.
import type { Vector3 } from "three";
import type { Foe } from "../../hero-api";
import { sharedPassives } from "../../races/passives";
import type { ChargeMoveContext } from "../context";
import type { MoveChoice } from "../types";

/** Seconds. */
export const fullRest = 1;

/** The place of the highest learned one, from 1; 0 for none. */
export const highest = (c: ChargeMoveContext, ...ids: number[]): number =>
  ids.findLastIndex((id) => c.has(id)) + 1;

export const learned = (c: ChargeMoveContext, ...ids: number[]): number =>
  ids.filter((id) => c.has(id)).length;

/** The plain charge, once he has learned it and stood still for so many seconds. */
export const afterIdle = (c: ChargeMoveContext, seconds: number): MoveChoice | null =>
  c.has(sharedPassives.firstCharge) && c.idle() >= seconds ? ["cAttack1"] : null;

/** The same, for races whose charge has to rest in between. */
export const whenRested = (c: ChargeMoveContext, seconds: number): MoveChoice | null =>
  c.ready("cAttack") ? afterIdle(c, seconds) : null;

export const rest = (c: ChargeMoveContext): void => c.timeout("cAttack", 1);

/** 1 from the start, and one more for each of the next two passives in their order. */
export const stanceLevel =
  ([, second, third]: readonly [first: number, second: number, third: number]) =>
  (c: ChargeMoveContext): number =>
    c.has(second) ? 2 + learned(c, third) : 1;

export const backToRoot = (): MoveChoice => ["cAttack0"];

export interface Blow {
  /** Rolled anew for each victim. */
  amount(body: Foe): number;
  readonly ko?: number;
  readonly magic?: boolean;
  /** One push for all, or so many metres away from the hero or from `from`. */
  readonly force?: Vector3 | number;
  readonly from?: Readonly<Vector3>;
  /** The hit effect, and how high it shows. */
  readonly fx?: string;
  readonly up?: number;
  /** Each hit earns a skill point. */
  readonly sp?: boolean;
}

/** Gives those who were hit. */
export function strike(c: ChargeMoveContext, bodies: readonly Foe[], blow: Blow): Foe[] {
  const { ko, magic, force, from, fx, up } = blow;
  const struck = bodies.filter((body) =>
    c.hit(body, blow.amount(body), {
      ko,
      magic,
      force: typeof force === "number" ? c.away(body, force, from) : force,
    }),
  );
  if (struck.length === 0) return struck;
  if (fx)
    c.hitFx(
      fx,
      struck.map((body) => c.chest(body, up)),
    );
  if (blow.sp) for (const _ of struck) c.sp += 1;
  return struck;
}
