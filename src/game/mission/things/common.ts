// What the things of a stage share.
import type { Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import type { ActionCommand } from "../../../combat/relay/action-text";
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import { type ComingEffect, endEffect, keepEffect } from "../../../world/fx/end-effect";
import type { EffectOwner } from "../../../world/fx/types";
import type { Needs } from "../hero/parts";

export type At = Readonly<Vector3>;
export type Command<Kind extends ActionCommand["kind"]> = Extract<ActionCommand, { kind: Kind }>;

/** The life of one thing, which ends with the stage at the latest. Its effect stays exactly as long. */
export function thingLife({ stages }: Needs<"stages">, effect?: ComingEffect): Lifetime {
  const life = stages.current.life.child();
  keepEffect(effect);
  life.add(() => endEffect(effect));
  return life;
}

/** Seconds for which another player's things wait for him when his line is lost. His own page keeps them, too. */
const waitsForOwner = 10;

/**
 * The life of a player's thing, which ends with his stay at the latest. Undefined stands for this page's player; null for one
 * who has just become somebody else, whose thing ends at once.
 */
export function mateThingLife(
  parts: Needs<"stages" | "mates" | "form">,
  mate: Mate | null | undefined,
  effect?: ComingEffect,
): Lifetime {
  const life = thingLife(parts, effect);
  const { mates, form } = parts;
  if (mate === null) {
    life.dispose();
    return life;
  }
  if (!mate) {
    const { cid } = form.character;
    life.every(() => form.character.cid === cid || life.dispose());
    return life;
  }
  const { actor, uid } = mate;
  let known = mate;
  let seenAt = pageSeconds();
  life.every(() => {
    // He comes back under another number. Another character of his has nothing to do with it.
    const owner = mates.byActor.get(actor) ?? mates.byUid(uid);
    if (owner && (owner === known || (owner.uid === uid && owner.name === known.name))) {
      known = owner;
      seenAt = pageSeconds();
    }
    return pageSeconds() - seenAt < waitsForOwner || life.dispose();
  });
  return life;
}

/** Keeps a thing in a list for as long as it lives. */
export function listFor<T>(life: Lifetime, list: Set<T>, thing: T): T {
  list.add(thing);
  life.add(() => list.delete(thing));
  return thing;
}

/** Keeps a thing under a key for as long as it lives, and ends the one that was there. */
export function keyFor<Key, T extends { readonly life: Lifetime }>(
  things: Map<Key, T>,
  key: Key,
  thing: T,
): void {
  things.get(key)?.life.dispose();
  things.set(key, thing);
  thing.life.add(() => things.delete(key));
}

export function nearestTo<T extends { readonly at: At }>(
  things: Iterable<T>,
  point: At,
  within: number,
): T | null {
  let nearest: T | null = null;
  let least = within;
  for (const thing of things) {
    const distance = thing.at.distanceTo(point);
    if (distance >= least) continue;
    nearest = thing;
    least = distance;
  }
  return nearest;
}

/** Tells the party, unless the mission is over. */
export function tell(
  { phase, action }: Needs<"phase" | "action">,
  text: string,
  points: readonly At[] = [],
  level = 1,
): void {
  if (!phase.ended) action.send(text, null, 1, points, level);
}

/** Another player stands or walks again, unless he does something else by now. */
export function endMateMotion(mate: Mate, run = mate.motion?.run): void {
  if (!run || mate.motion?.run !== run) return;
  mate.motion.stop();
  if (!mate.ko) mate.avatar?.play(mate.moving ? "run" : "root");
}

/** Whether a player is still in the game, as this very record. */
export const isPresent = ({ mates }: Needs<"mates">, mate: Mate): boolean =>
  mates.byActor.get(mate.actor) === mate;

/** Whose an effect's thing is, as `mateThingLife` takes him. */
export const ownerOf = ({ mates }: Needs<"mates">, { local, root }: EffectOwner): Mate | null | undefined =>
  local ? undefined : (mates.all.find(({ avatar }) => avatar && avatar.root === root) ?? null);
