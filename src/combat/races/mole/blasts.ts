// What all of the mole's explosives share: their size, their falloff, and whom they spare.
import type { Vector3 } from "three";
import type { Mate } from "../../bodies";
import type { Foe, Force, HeroApi } from "../../hero-api";
import { inArea, inBand, playerRadius } from "../../space/shapes";
import { bodyKinds, passiveTier } from "../common";
import { passives } from "./passives";

export type At = Readonly<Vector3>;

export const blastTier = (hero: HeroApi): number => passiveTier(hero, passives.blast);
export const blastRadius = (hero: HeroApi): number => 4 + blastTier(hero);

/** All in the middle, half at the rim. */
export const falloff = (distance: number, radius: number): number => 1 - (0.5 * distance) / radius;

/** Whoever has insight sees a trap in time. */
export const unwary = (hero: HeroApi, body: Foe): boolean => !hero.statusOn(body, "insight");

export function burns(hero: HeroApi, foe: Foe): boolean {
  const kind = hero.raceOf(foe);
  return kind !== bodyKinds.machine && kind !== bodyKinds.structure;
}

export interface Blast {
  readonly centre: At;
  readonly radius: number;
  readonly height: number;
  /** A trap spares those with insight. */
  readonly trap?: boolean;
}

export const friendsIn = (hero: HeroApi, { centre, radius, height, trap }: Blast): Mate[] =>
  hero
    .alliesNear(radius, centre, true)
    .filter((ally) => inBand(ally.pos.y, centre.y, height) && (!trap || unwary(hero, ally)));

export const heroIn = (hero: HeroApi, { centre, radius, height, trap }: Blast): boolean =>
  inArea(hero.pos(), centre, radius, height, playerRadius) && !(trap && hero.mine("insight") > 0);

/** A stunning blast knocks the party and the mole himself too. */
export function knockFriends(hero: HeroApi, blast: Blast, knock: number, push = 0): void {
  const force = (pos: At): Force => (push > 0 ? hero.away3({ pos }, push, blast.centre) : null);
  for (const ally of friendsIn(hero, blast)) hero.allyBlow(ally, 0, knock, force(ally.pos));
  if (heroIn(hero, blast)) hero.selfBlow(0, knock, force(hero.pos()));
}
