// The mole marks a spot, and his planes come. Until they do he may move the mark, at no cost.
import type { Vector3 } from "three";
import { yawOf } from "../../../world/space";
import type { CastContext, Foe, HeroApi, PlacedEffect, SkillFn } from "../../hero-api";
import { beats, laterHere, pointAhead, raceMemory, strike } from "../common";
import { type At, blastRadius } from "./blasts";

interface Mark {
  casts: number;
  pendingUntil: number;
  signal: PlacedEffect | null;
}

const unmarked = (): Mark => ({ casts: 0, pendingUntil: Number.NEGATIVE_INFINITY, signal: null });
const memoryOf = raceMemory("mol", () => ({ fireBarrage: unmarked(), bombardment: unmarked() }));

/** Whether planes are on their way to a mark, which another cast would only move. */
export const isMarked = (hero: HeroApi, skill: Barrage["skill"]): boolean =>
  hero.now() < memoryOf(hero)[skill].pendingUntil;

/** The planes wear the colour of his skin. */
const colourOf = (c: CastContext): string => "rgbkw"[Math.floor(c.skin / 100) - 1] ?? "r";

/** A metre before the target, else under the pointer, else ahead; and the way there. */
function findSpot(c: CastContext): { spot: Vector3; way: Vector3 } | null {
  if (c.target) {
    const way = c.away(c.target, 1);
    const before = c.target.pos.clone().sub(way);
    return { spot: c.ground(before) ?? before, way };
  }
  const pos = c.pointing() ? c.mouseGround() : pointAhead(c, 12);
  const spot = pos && c.ground(pos);
  return spot && { spot, way: c.away({ pos: spot }, 1) };
}

interface Barrage {
  readonly skill: "fireBarrage" | "bombardment";
  readonly title: string;
  readonly delay: number;
  readonly cooldown: number;
  arrive(c: CastContext, spot: At, way: At): void;
}

const markedStrike =
  ({ skill, title, delay, cooldown, arrive }: Barrage): SkillFn =>
  (c) => {
    const mark = memoryOf(c)[skill];
    const pending = isMarked(c, skill);
    const found = findSpot(c);
    if (pending || !found) c.refund();
    if (!found) {
      c.say(`Cannot find target position for ${title}`);
      if (!pending) c.cooldown(skill, 0);
      return;
    }
    const cast = ++mark.casts;
    mark.pendingUntil = c.now() + delay;
    c.cooldown(skill, 0.5);
    mark.signal?.remove();
    mark.signal = c.place(`${skill}_signal`, found.spot, { life: delay + 1 });
    laterHere(c, delay, () => {
      if (mark.casts !== cast) return;
      mark.pendingUntil = Number.NEGATIVE_INFINITY;
      c.cooldown(skill, c.agi(cooldown));
      arrive(c, found.spot, found.way);
    });
  };

/** Above the first level a plane flies on either side. */
const wingSides = (c: CastContext): readonly number[] => (c.sLv > 1 ? [-1, 1] : []);

function strafe(c: CastContext, spot: At, way: At): void {
  const { sLv } = c;
  const plane = `fireBarrage_${colourOf(c)}`;
  c.shotFx(plane, spot, way);
  for (const side of wingSides(c)) {
    const yaw = yawOf(way.x, way.z) - (side * Math.PI) / 6;
    c.shotFx(plane, spot.clone().sub(c.local(3 * side, 0, -3, yaw)), c.local(0, 0, 1, yaw));
  }
  laterHere(c, 1.3, () => c.fxAt(sLv > 1 ? "fireBarrage_hit2" : "fireBarrage_hit1", spot));
  for (const time of beats(1.3, 0.1, 4))
    laterHere(c, time, () =>
      strike(c, c.area(2 * sLv + 1, 3, spot), { dmg: () => c.tal(5 + 10 * sLv), ko: 1, code: 250 + sLv }),
    );
}

/** One row of bombs. It strikes each foe once, however many of them reach him. */
function dropRow(c: CastContext, points: readonly At[]): void {
  const struck = new Set<Foe>();
  for (const point of points) {
    const foes = c.area(blastRadius(c), 5, point).filter((foe) => !struck.has(foe));
    for (const foe of foes) struck.add(foe);
    c.fxAt("bombardment_hit", point);
    strike(c, foes, {
      dmg: () => c.tal(10 + 15 * c.sLv),
      ko: 1,
      code: 252 + c.sLv,
      force: (foe) => c.away3(foe, 1, point),
    });
  }
}

function bomb(c: CastContext, spot: At, way: At): void {
  const beside = (centre: At): Vector3[] =>
    wingSides(c).map((side) => c.local(3 * side, 0, -3, yawOf(way.x, way.z)).add(centre));
  for (const point of [spot, ...beside(spot)]) c.shotFx(`bombardment_${colourOf(c)}`, point, way);
  for (const [row, time] of beats(1.2, 0.1, 5).entries())
    laterHere(c, time, () => {
      const along = spot.clone().addScaledVector(way, 3 * row - 6);
      const centre = c.ground(along) ?? along;
      const sides = beside(centre);
      c.fxAt("bombardment_fire", centre);
      for (const point of sides) laterHere(c, 0.2, () => c.fxAt("bombardment_fire", point));
      laterHere(c, 0.6, () => dropRow(c, [centre, ...sides]));
    });
}

// biome-ignore format: one skill a line
export const barrageSkills = {
  fireBarrage: markedStrike({ skill: "fireBarrage", title: "FireBarrage", delay: 2, cooldown: 120, arrive: strafe }),
  bombardment: markedStrike({ skill: "bombardment", title: "Bombardment", delay: 4, cooldown: 180, arrive: bomb }),
};
