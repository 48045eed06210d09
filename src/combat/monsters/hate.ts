// Whom a monster is after. Hate is time: each point keeps it after somebody for one more second.
import { inDisc } from "../space/shapes";
import type { MonsterRecord } from "./record";
import { refuses } from "./stats";
import type { MonsterWorld } from "./types";

/** Farther away nobody is worth the walk. */
const hateRange = 50;
export const preferredDistance = 5;
const shareRadius = 24;
const share = 0.2;

export function addHate(
  world: MonsterWorld,
  monster: MonsterRecord,
  actor: number | null | undefined,
  amount: number,
  now: number,
): void {
  if (actor === null || actor === undefined || !(amount > 0) || refuses(world, monster, "hate")) return;
  const until = monster.hate.get(actor) ?? 0;
  monster.hate.set(actor, (until > now ? until : Math.ceil(now)) + amount);
  monster.brain?.hated(actor);
}

/** A monster that was hit hates the attacker, and so do its neighbours, a little. */
export function spreadHate(
  world: MonsterWorld,
  hit: MonsterRecord,
  actor: number | null,
  amount: number,
): void {
  const { now } = world;
  addHate(world, hit, actor, amount, now);
  for (const other of world.byActor.values())
    if (
      other !== hit &&
      !other.dead &&
      !other.ally &&
      !other.extern &&
      inDisc(other.pos, hit.pos, shareRadius)
    )
      addHate(world, other, actor, Math.ceil(share * amount), now);
}

/** How good a target somebody is who stays hated for so many seconds; 0 for none at all. */
export const targetScore = (hatedFor: number, distance: number): number =>
  hatedFor > 0 && distance < hateRange ? hatedFor + hateRange - Math.abs(preferredDistance - distance) : 0;
