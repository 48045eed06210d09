// The runes that the monkey leaves where he walks: fire that scorches whoever steps in, and sand that holds him.
import { yawOf } from "../../../world/space";
import type { Foe, HeroApi } from "../../hero-api";
import { forward } from "../../space/directions";
import { memoryOf, type TrailKind } from "./memory";

const measureEvery = 0.2;
/**
 * A squared distance, about 1.58 metres of way from the last piece.
 */
const strideSq = 2.5;

function layTrail(hero: HeroApi, kind: TrailKind): void {
  const { walks, trail } = memoryOf(hero);
  // Without the buff, or once he is dead, the starting point is forgotten, so a later trail
  // doesn't count the way walked in between. Pieces already laid stay until their time is up.
  if (hero.mine(kind) === 0 || hero.hp <= 0) {
    walks[kind] = null;
    return;
  }
  const pos = hero.pos();
  const now = hero.now();
  walks[kind] ??= { from: pos.clone(), at: now + measureEvery };
  const walk = walks[kind];
  if (now < walk.at) return;
  // The clock moves on even if the way is still too short, but the starting point stays, so slow
  // steps add up.
  walk.at = now + measureEvery;
  if (walk.from.distanceToSquared(pos) < strideSq) return;
  const yaw = yawOf(pos.x - walk.from.x, pos.z - walk.from.z);
  const life = hero.cha(5);
  trail.add({ kind, yaw, origin: forward(yaw).multiplyScalar(-0.2).add(pos), until: now + life, inside: [] });
  void hero.fxAt(kind, pos, yaw, false, life);
  walk.from.copy(pos);
}

function stepsIn(hero: HeroApi, kind: TrailKind, foe: Foe): void {
  if (kind === "runicFlame") hero.hit(foe, hero.tal(24), 0, 1);
  else if (hero.statusLv(foe, "groundLock") === 0) hero.status(foe, "groundLock", 1, hero.debuff(2, foe));
}

/** Each frame. */
export function runicTrails(hero: HeroApi): void {
  const memory = memoryOf(hero);
  const { walks, trail } = memory;
  // Places from one stage mean nothing in another, so both walks and all pieces go before anything
  // new is laid.
  if (memory.nav !== hero.nav) {
    memory.nav = hero.nav;
    walks.runicFlame = walks.runicSand = null;
    trail.clear();
  }
  layTrail(hero, "runicFlame");
  layTrail(hero, "runicSand");
  if (trail.size === 0) return;
  for (const piece of trail) {
    if (hero.now() >= piece.until) {
      trail.delete(piece);
      continue;
    }
    const inside = hero.rectFrom(piece.origin, piece.yaw + Math.PI, 0.15, 0.15, 1.2, 1);
    // Only a foe who wasn't in this piece at the last look is struck. Leaving and coming back
    // counts again.
    for (const foe of inside) if (!piece.inside.includes(foe)) stepsIn(hero, piece.kind, foe);
    piece.inside = inside;
  }
}
