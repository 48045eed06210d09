// The hero's surroundings as shapes, rays and missiles see them. A mission gives the real ones, the recorder a field of
// dummies, and both run the same code of this folder.
import { type Object3D, Vector3 } from "three";
import type { CollisionWorld } from "../../world/collision/collision";
import type { Lifetime } from "../../world/engine/lifetime";
import type { Mate, MonsterRecord } from "../bodies";
import type { Foe } from "../hero-api";
import type { CarriedEffects, EffectNode } from "../space/flight";
import type { Trapezoid } from "../space/shapes";
import type { BodySize } from "./body-size";

export interface Arena {
  readonly hero: { readonly pos: Vector3; yaw: number };
  readonly nav: CollisionWorld | null;
  readonly effects: CarriedEffects;
  /** What flies ends with it. */
  readonly stage: Lifetime;
  readonly finished: boolean;
  readonly monsters: ReadonlyMap<number, MonsterRecord>;
  readonly mates: ReadonlyMap<number, Mate>;
  isAlly(mate: Mate): boolean;
  /** He may be hit now. */
  isFoe(mate: Mate): boolean;
  sizeOf(body: Foe): BodySize;
  monstersIn(shape: Trapezoid): MonsterRecord[];
  /** Nearest first. */
  monstersAround(point: Readonly<Vector3>, range: number): MonsterRecord[];
}

export const isTargetable = (monster: MonsterRecord): boolean =>
  !monster.dead && !monster.friendly && !monster.hidden && !monster.untargetable;

/** Missiles and rays also pass the allies that a shape would hold. */
export const isHostile = (monster: MonsterRecord): boolean => isTargetable(monster) && !monster.ally;

export const centreOf = (arena: Arena, body: Foe, out = new Vector3()): Vector3 =>
  out.copy(body.pos).setY(body.pos.y + arena.sizeOf(body).height / 2);

export const bodyById = (arena: Arena, id: number): Foe | null =>
  arena.monsters.get(id) ?? arena.mates.get(id) ?? null;

/** The first that passes the test, of the monsters that count and then of the foe players. A test may collect. */
export function findFoe(
  arena: Arena,
  counts: (monster: MonsterRecord) => boolean,
  test: (body: Foe) => unknown,
): Foe | null {
  for (const monster of arena.monsters.values()) if (counts(monster) && test(monster)) return monster;
  for (const mate of arena.mates.values()) if (arena.isFoe(mate) && test(mate)) return mate;
  return null;
}

/** The hostile monster that a piece of the map belongs to, such as a gate. Its node names it under `body`. */
export function bodyOfHit(arena: Arena, hit: Object3D): MonsterRecord | null {
  for (let node: Object3D | null = hit; node; node = node.parent)
    for (const monster of arena.monsters.values())
      if (monster.root === node || monster === node.userData["body"])
        return isHostile(monster) ? monster : null;
  return null;
}

/** Runs a flight's step each frame until it gives false, its node has ended, or the stage or the mission has. */
export function runFlight(arena: Arena, node: EffectNode | null, step: (dt: number) => boolean): void {
  const life = arena.stage.child();
  life.add(() => node?.end());
  life.every((dt) => {
    const flies = !arena.finished && !node?.ended && step(dt);
    if (!flies) life.dispose();
    return flies;
  });
}
