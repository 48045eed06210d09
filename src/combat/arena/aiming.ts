// The hero's directions, and who stands in the shapes around him.
import { Vector3 } from "three";
import { yawOf } from "../../world/space";
import type { Mate } from "../bodies";
import type { DirectionApi, Foe, ShapeApi } from "../hero-api";
import { lives } from "../races/common";
import { directionTo, flatDirectionTo, forward, localOffset } from "../space/directions";
import { lobDirection, throwDirection } from "../space/launch";
import { flatDist, inArea, inDisc, inTrapezoid, inWedge, playerHeight, playerRadius } from "../space/shapes";
import { type Arena, centreOf, findFoe, isHostile, isTargetable } from "./arena";

/** Metres. */
const shotAhead = 10;

/** Who has locked onto nobody means whoever stands before him. A level shot would pass over small ones. */
function facedFoe(arena: Arena): Foe | null {
  const { pos: start, yaw } = arena.hero;
  const line = { start, yaw, near: 0, far: 0, length: shotAhead, height: playerHeight };
  const faced = foesWhere(arena, (body) => inTrapezoid(body.pos, line, arena.sizeOf(body).girth), isHostile);
  return faced.sort((a, b) => flatDist(a.pos, start) - flatDist(b.pos, start))[0] ?? null;
}

export function directionApi(arena: Arena): DirectionApi {
  const { hero } = arena;
  return {
    pos: () => hero.pos,
    fwd: () => forward(hero.yaw),
    yaw: () => hero.yaw,
    local: (x, y, z, yaw = hero.yaw) => localOffset(x, y, z, yaw),
    ahead: (dist, up = 0) => forward(hero.yaw).multiplyScalar(dist).setY(up),
    up: (height) => new Vector3(0, height, 0),
    away: ({ pos }, speed, up = 0, from = hero.pos) =>
      flatDirectionTo(from, pos, hero.yaw).multiplyScalar(speed).setY(up),
    away3: ({ pos }, speed, from = hero.pos) => directionTo(from, pos, hero.yaw).multiplyScalar(speed),
    center: (body) => centreOf(arena, body),
    aimAt(body) {
      const foe = lives(body) ? body : facedFoe(arena);
      return foe ? centreOf(arena, foe) : forward(hero.yaw).multiplyScalar(shotAhead).add(hero.pos);
    },
    throwDir: (from, to, speed, high = false) => (high ? lobDirection : throwDirection)(from, to, speed),
    face({ pos }) {
      hero.yaw = yawOf(pos.x - hero.pos.x, pos.z - hero.pos.z);
    },
    turnTo(yaw) {
      hero.yaw = yaw;
    },
  };
}

function foesWhere(arena: Arena, inside: (body: Foe) => boolean, counts = isTargetable): Foe[] {
  const found: Foe[] = [];
  findFoe(arena, counts, (body) => {
    if (inside(body)) found.push(body);
  });
  return found;
}

export const foesInArea = (arena: Arena, radius: number, height: number, centre: Readonly<Vector3>): Foe[] =>
  foesWhere(arena, (body) => inArea(body.pos, centre, radius, height, arena.sizeOf(body).margin));

const isDeadPlayer = (mate: Mate): boolean => !!mate.ko && !!mate.deadAt;

export function shapeApi(arena: Arena): ShapeApi {
  const { hero } = arena;
  const matesWhere = (test: (mate: Mate) => boolean): Mate[] => [...arena.mates.values()].filter(test);
  const rectFrom: ShapeApi["rectFrom"] = (start, yaw, near, far, length, height) => {
    const shape = { start, yaw, near, far, length, height };
    const players = matesWhere((mate) => arena.isFoe(mate) && inTrapezoid(mate.pos, shape, playerRadius));
    return [...arena.monstersIn(shape), ...players];
  };
  return {
    rectFrom,
    rect(back, near, far, length, height, { reverse = false } = {}) {
      const start = forward(hero.yaw).multiplyScalar(-back).add(hero.pos);
      return rectFrom(start, hero.yaw + (reverse ? Math.PI : 0), near, far, length, height);
    },
    area: (radius, height, centre = hero.pos) => foesInArea(arena, radius, height, centre),
    wedge(origin, dir, range, angle, height) {
      const wedge = { origin, dir, range, angle, height };
      return foesWhere(arena, (body) => inWedge(body.pos, wedge, arena.sizeOf(body).margin));
    },
    nearestFoe(range) {
      const [monster] = arena.monstersAround(hero.pos, range);
      let nearest: Foe | null = monster ?? null;
      let gap = monster
        ? flatDist(monster.pos, hero.pos) - arena.sizeOf(monster).margin
        : Number.POSITIVE_INFINITY;
      for (const mate of arena.mates.values()) {
        const distance = flatDist(mate.pos, hero.pos);
        if (!arena.isFoe(mate) || distance > range || distance >= gap) continue;
        nearest = mate;
        gap = distance;
      }
      return nearest;
    },
    alliesNear: (range, pos = hero.pos, downedToo = false) =>
      matesWhere(
        (mate) =>
          arena.isAlly(mate) &&
          !(downedToo ? isDeadPlayer(mate) : mate.ko) &&
          inDisc(mate.pos, pos, range, playerRadius),
      ),
    fallen: () =>
      matesWhere((mate) => arena.isAlly(mate) && isDeadPlayer(mate)).map(({ deadAt }) => ({
        deadAt: deadAt ?? 0,
      })),
  };
}
