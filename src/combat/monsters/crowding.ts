// Bodies that hunt the same prey end on one spot. Each is drawn aside by its own girth at most, so that all are seen; the
// rules go on seeing it where it was.
import type { Vector3 } from "three";
import { flatDist } from "../space/shapes";
import type { MonsterRecord } from "./record";
import { footR } from "./sizes";

/** Of two widths together, so much is kept free. */
const room = 0.8;
const playerWidth = 0.45;
/** Metres. Such a body never gives way: the others do. */
const giant = 1.6;
/** A second's share of an overlap that is made good, and of a distance that is given back. */
const makesWay = 8;
const comesBack = 2;
/** Metres behind a summon at which one still doesn't see whom its owner fights. */
const hides = 1;
/** Summons come out where their owners look, which is where somebody stands. */
const summonsGiveWay = 2;

const giants = (monster: MonsterRecord): boolean => !!monster.struct || footR(monster) > giant;
const isDrawn = ({ dead, hidden, serpent, swallow, flight }: MonsterRecord): boolean =>
  !dead && !hidden && !serpent && !swallow && !flight?.on;

const crowd: MonsterRecord[] = [];

/** Pushes a body off a point, by the share of the overlap that is its own. */
function push(monster: MonsterRecord, x: number, z: number, width: number, share: number): void {
  const dx = monster.pos.x + monster.asideX - x;
  const dz = monster.pos.z + monster.asideZ - z;
  const distance = Math.sqrt(dx * dx + dz * dz);
  const overlap = width - distance;
  if (overlap <= 0) return;
  // On one spot with it, each goes a way of its own.
  const isApart = distance > 0.01;
  monster.asideX += share * overlap * (isApart ? dx / distance : Math.cos(monster.nr));
  monster.asideZ += share * overlap * (isApart ? dz / distance : Math.sin(monster.nr));
}

/** It has not walked since it came. */
const standsWhereItCame = ({ extern, pos, home }: MonsterRecord): boolean => !!extern && pos.equals(home);

/** Runs after all bodies have been put to their places. */
export function drawApart(
  monsters: Iterable<MonsterRecord>,
  players: readonly { readonly pos: Readonly<Vector3> }[],
  dt: number,
): void {
  const share = Math.min(0.5, makesWay * dt);
  const left = Math.max(0, 1 - comesBack * dt);
  crowd.length = 0;
  for (const monster of monsters) if (isDrawn(monster)) crowd.push(monster);
  for (let i = 0; i < crowd.length; i += 1) {
    const one = crowd[i];
    const width = footR(one);
    const { x, z } = one.pos;
    for (let k = i + 1; k < crowd.length; k += 1) {
      const other = crowd[k];
      const wide = room * (width + footR(other));
      if (Math.abs(other.pos.x - x) > 2 * wide || Math.abs(other.pos.z - z) > 2 * wide) continue;
      const [oneX, oneZ] = [x + one.asideX, z + one.asideZ];
      if (!giants(one)) push(one, other.pos.x + other.asideX, other.pos.z + other.asideZ, wide, share);
      if (!giants(other)) push(other, oneX, oneZ, wide, share);
    }
    if (giants(one)) continue;
    for (const { pos } of players) push(one, pos.x, pos.z, room * width + playerWidth, share);
    settle(one, width * (one.extern ? summonsGiveWay : 1), standsWhereItCame(one) ? 1 : left);
  }
}

function settle(monster: MonsterRecord, most: number, left: number): void {
  const far = Math.sqrt(monster.asideX ** 2 + monster.asideZ ** 2);
  if (far === 0) return;
  const kept = far < 0.01 ? 0 : left * Math.min(1, most / far);
  monster.asideX *= kept;
  monster.asideZ *= kept;
  monster.root.position.x = monster.pos.x + monster.asideX;
  monster.root.position.z = monster.pos.z + monster.asideZ;
}

/** A summon comes out beside whoever it would hide, by both widths, to the right of the way that it looks. */
export function comeOutBeside(summon: MonsterRecord, others: Iterable<MonsterRecord>): void {
  for (const other of others) {
    const wide = footR(summon) + footR(other);
    if (other === summon || !isDrawn(other) || flatDist(other.pos, summon.pos) > wide + hides) continue;
    summon.asideX = -wide * Math.cos(summon.yaw);
    summon.asideZ = wide * Math.sin(summon.yaw);
    return;
  }
}
