// Who stands in the shape of a monster's strike.
import { MathUtils, Vector3 } from "three";
import { lerp } from "../../../core/numbers";
import { monstersTeam, playersTeam } from "../../../game/rules/sides";
import { type Flat, yawDirection } from "../../../world/space";
import { flatDirectionTo, localOffset } from "../../space/directions";
import { flatDist, inBand } from "../../space/shapes";
import type { MonsterRecord } from "../record";
import { isFoePlayer, isWardOf, onPlayersSide } from "../sides";
import { scriptRadius } from "../sizes";
import type { MonsterWorld } from "../types";
import { targetPoint } from "./look-ups";
import type { MoveShape } from "./move-data";
import type { Act, Brains } from "./types";

export interface Victim {
  /** A player's actor or a monster's number. */
  readonly actor: number;
  readonly pos: Readonly<Vector3>;
  /** A ward is a monster that is attacked as a player is; a foe is hit as a player would hit it. */
  readonly as: "player" | "ward" | "foe";
  readonly monster?: MonsterRecord;
  readonly yaw?: number;
  /** Where the strike came from. */
  readonly from?: Readonly<Vector3>;
}

const playerRadius = 0.4;
const victimHeight = 1.8;

/** What another monster is to one that strikes; null for one that it spares. */
export function relationTo(
  world: MonsterWorld,
  monster: MonsterRecord,
  other: MonsterRecord,
): "ward" | "foe" | null {
  if (other === monster || other.dead) return null;
  const withPlayers = other.friendly || (!world.inPvp && other.team === playersTeam);
  if (onPlayersSide(world, monster)) return withPlayers || other.hidden ? null : "foe";
  if (world.inPvp ? isWardOf(world, monster, other) : withPlayers) return "ward";
  const forPlayers = monster.extern || other.extern || (world.inPvp && monster.team < monstersTeam);
  return forPlayers && other.team !== monster.team && !other.hidden ? "foe" : null;
}

export function searchFrom(
  brains: Brains,
  monster: MonsterRecord,
  shape: MoveShape | null,
  act: Act,
): Vector3 {
  const { pos, yaw } = monster;
  const anchor = shape?.anchor ?? null;
  if (anchor === null) return ((shape && act.at) ?? pos).clone();
  if (typeof anchor === "number") return localOffset(0, 0, anchor, yaw).add(pos);
  const target = targetPoint(brains, act);
  if (anchor === "target") return (target ?? pos).clone();
  if (!("aim" in anchor)) return localOffset(...anchor, yaw).add(pos);
  return target ? flatDirectionTo(pos, target, yaw).multiplyScalar(anchor.aim).add(target) : pos.clone();
}

/** Whether a body of some radius is hit, by its offset from the strike's origin. */
type Test = (offset: Readonly<Vector3>, radius: number) => boolean;

const alongOf = (offset: Readonly<Flat>, way: Readonly<Flat>): number => offset.x * way.x + offset.z * way.z;
const asideOf = (offset: Readonly<Flat>, way: Readonly<Flat>): number =>
  Math.abs(offset.x * way.z - offset.z * way.x);
const flatLength = ({ x, z }: Readonly<Flat>): number => Math.hypot(x, z);

function shapeTest(shape: MoveShape, yaw: number): Test {
  const way = yawDirection(yaw + MathUtils.degToRad(shape.yaw));
  const isLevel = (offset: Readonly<Vector3>): boolean => Math.abs(offset.y) <= shape.height + 1.5;
  if (shape.kind === "area") return (offset, r) => flatLength(offset) <= shape.radius + r && isLevel(offset);
  if (shape.kind === "angle")
    return (offset, r) => {
      const cosine = offset.length() > 1e-6 ? alongOf(offset, way) / offset.length() : 0;
      return (
        flatLength(offset) - r < shape.radius &&
        MathUtils.radToDeg(Math.acos(MathUtils.clamp(cosine, -1, 1))) < shape.degrees / 2 &&
        inBand(offset.y, 0, shape.height, victimHeight)
      );
    };
  const { near, far, length } = shape;
  return (offset, r) => {
    const along = (shape.kind === "recb" ? -1 : 1) * alongOf(offset, way);
    const halfWidth = length > 0 ? lerp(near, far, along / length) : far;
    return along >= -r && along <= length + r && asideOf(offset, way) <= halfWidth + r && isLevel(offset);
  };
}

const rayTest =
  (way: Readonly<Flat>, length: number): Test =>
  (offset, r) => {
    const along = alongOf(offset, way);
    return along >= -r && along <= length + r && asideOf(offset, way) <= r + 0.3 && Math.abs(offset.y) <= 3;
  };

function inside(brains: Brains, monster: MonsterRecord, from: Vector3, test: Test): Victim[] {
  const world = brains.monsters;
  const offset = new Vector3();
  const found: Victim[] = [];
  for (const player of onPlayersSide(world, monster) ? [] : brains.players) {
    const { actor, pos, yaw } = player;
    if (isFoePlayer(world, monster, player) && test(offset.subVectors(pos, from), playerRadius))
      found.push({ as: "player", actor, pos, yaw, from });
  }
  for (const other of world.byActor.values()) {
    const as = relationTo(world, monster, other);
    if (as && test(offset.subVectors(other.pos, from), scriptRadius(other)))
      found.push({ as, actor: other.nr, pos: other.pos, monster: other, from });
  }
  return found;
}

/** A ray of the players' side goes through all; any other stops at the first. */
function onRay(brains: Brains, monster: MonsterRecord, act: Act, from: Vector3, length: number): Victim[] {
  const target = targetPoint(brains, act);
  const aims = target !== null && flatDist(target, from) > 0.01;
  const way = aims ? flatDirectionTo(from, target, monster.yaw) : yawDirection(monster.yaw);
  const found = inside(brains, monster, from, rayTest(way, length));
  if (onPlayersSide(brains.monsters, monster)) return found;
  return found.sort((a, b) => alongOf(a.pos, way) - alongOf(b.pos, way)).slice(0, 1);
}

export function victims(brains: Brains, monster: MonsterRecord, shape: MoveShape | null, act: Act): Victim[] {
  const from = searchFrom(brains, monster, shape, act);
  if (!shape) {
    if (act.tl.ray) return onRay(brains, monster, act, from, act.tl.ray);
    return inside(brains, monster, from, (offset, r) => flatLength(offset) <= act.reach + 1.5 + r);
  }
  const found = inside(brains, monster, from, shapeTest(shape, monster.yaw));
  if (onPlayersSide(brains.monsters, monster)) return found;
  for (const more of shape.or)
    for (const victim of victims(brains, monster, more, act))
      if (!found.some(({ actor }) => actor === victim.actor)) found.push(victim);
  return found;
}

/** The living monsters of its own team whose bodies reach into a circle, itself too. */
export const teamNear = (
  { monsters }: Brains,
  monster: MonsterRecord,
  centre: Readonly<Flat>,
  radius: number,
) =>
  [...monsters.byActor.values()].filter(
    (other) =>
      !other.dead &&
      other.team === monster.team &&
      flatDist(other.pos, centre) <= radius + scriptRadius(other),
  );
