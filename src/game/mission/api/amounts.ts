// The sums that hits on others and on the hero himself share.
import type { Vector3 } from "three";
import type { Force } from "../../../combat/hero-api";
import { clamp, roundDown, roundUp } from "../../../core/numbers";
import type { ApiNeeds } from "./parts";

export const whole = (amount: number, least = 0): number => Math.max(least, roundDown(amount));

/** A lucky hit gets three tenths of luck for certain, in place of a roll. */
export const luckyDamage = (damage: number, multiplier: number, luck: number): number =>
  roundUp(clamp(multiplier, 0, 5) * damage + 0.3 * luck);

export const scaledForce = (force: Force, { buffs }: ApiNeeds<"buffs">): Vector3 | null =>
  force?.clone().multiplyScalar(buffs.out.forceMul()) ?? null;
