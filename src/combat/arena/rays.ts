// The line tests of skills: against the map, against foes, against allies.
import { Vector3 } from "three";
import type { MonsterRecord } from "../bodies";
import type { BodyHit, Foe, RayApi, RayHit } from "../hero-api";
import { rayCylinder, wallRay } from "../space/rays";
import { playerHeight, playerRadius } from "../space/shapes";
import { type Arena, bodyOfHit, findFoe, isHostile } from "./arena";
import { type BodySize, broadly } from "./body-size";

type At = Readonly<Vector3>;

/** A plain ray also meets what cannot be targeted. */
const isSolid = (monster: MonsterRecord): boolean =>
  !monster.dead && !monster.friendly && !monster.ally && !monster.hidden;

/** Nearest first. */
function bodiesOnRay(
  arena: Arena,
  counts: (monster: MonsterRecord) => boolean,
  ray: { from: At; dir: At; far: number; pad: number },
  radiusOf: (size: BodySize) => number,
): BodyHit<Foe>[] {
  const { from, far, pad } = ray;
  const unit = ray.dir.clone().normalize();
  const hits: BodyHit<Foe>[] = [];
  findFoe(arena, counts, (body) => {
    const size = arena.sizeOf(body);
    const d = rayCylinder(from, unit, far, body.pos, radiusOf(size) + pad, size.height, pad);
    if (d !== null) hits.push({ t: body, d, point: from.clone().addScaledVector(unit, d) });
  });
  return hits.sort((a, b) => a.d - b.d);
}

export function rayApi(arena: Arena): RayApi {
  function ray(from: At, dir: At, far: number, options: { all: true; map?: boolean }): RayHit[];
  function ray(from: At, dir: At, far: number, options?: { bodies?: boolean; map?: boolean }): RayHit | null;
  function ray(
    from: At,
    dir: At,
    far: number,
    { bodies = true, all = false, map = true } = {},
  ): RayHit[] | RayHit | null {
    const met = bodies ? bodiesOnRay(arena, isSolid, { from, dir, far, pad: 0 }, ({ girth }) => girth) : [];
    const hits = met.map(({ t, d, point }): RayHit => ({ t: d, point, foe: t }));
    if (all) return hits;
    const wall = map ? wallRay(arena.nav, from, dir, far) : null;
    const [first = null] = hits;
    if (!wall || (first && first.t < wall.d)) return first;
    return { t: wall.d, point: wall.point, foe: bodies ? bodyOfHit(arena, wall.hit) : null };
  }

  function bodyRay(
    from: At,
    dir: At,
    far: number,
    options: { all: true; r?: number } | { r: number },
  ): BodyHit<Foe>[];
  function bodyRay(from: At, dir: At, far: number): BodyHit | null;
  function bodyRay(
    from: At,
    dir: At,
    far: number,
    options?: { r?: number },
  ): BodyHit<Foe>[] | BodyHit | null {
    const hits = bodiesOnRay(arena, isHostile, { from, dir, far, pad: options?.r ?? 0 }, broadly);
    if (options) return hits;
    const wall = wallRay(arena.nav, from, dir, far);
    const [first = null] = hits;
    if (!wall || (first && first.d <= wall.d)) return first;
    return { t: bodyOfHit(arena, wall.hit), point: wall.point, d: wall.d };
  }

  return {
    ray,
    bodyRay,
    wallRay: (from, dir, far) => wallRay(arena.nav, from, dir, far),
    ground({ x, y, z }) {
      const height = arena.nav?.surfaceAt(x, z, y + 2, 4) ?? null;
      return height === null ? null : new Vector3(x, height, z);
    },
    friendRay(from, dir, far) {
      const unit = dir.clone().normalize();
      let nearest: ReturnType<RayApi["friendRay"]> = null;
      for (const friend of arena.mates.values()) {
        if (!friend.avatar || friend.ko || !arena.isAlly(friend)) continue;
        const d = rayCylinder(from, unit, far, friend.pos, playerRadius, playerHeight);
        if (d !== null && (!nearest || d < nearest.d))
          nearest = { friend, d, point: from.clone().addScaledVector(unit, d) };
      }
      return nearest;
    },
  };
}
