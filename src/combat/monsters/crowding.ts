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

const isDrawn = ({ dead, hidden, serpent, swallow, flight }: MonsterRecord): boolean =>
  !dead && !hidden && !serpent && !swallow && !flight?.on;
/** It has not walked since it came. */
const standsWhereItCame = ({ extern, pos, home }: MonsterRecord): boolean => !!extern && pos.equals(home);

const crowd: MonsterRecord[] = [];
/** Of each in the crowd: where it is drawn, and its width. Numbers that pass through functions would become garbage. */
let xs = new Float64Array(64);
let zs = new Float64Array(64);
let widths = new Float64Array(64);

function gather(monsters: Iterable<MonsterRecord>): void {
  crowd.length = 0;
  for (const monster of monsters) if (isDrawn(monster)) crowd.push(monster);
  if (crowd.length > xs.length) [xs, zs, widths] = [0, 0, 0].map(() => new Float64Array(2 * crowd.length));
  for (let i = 0; i < crowd.length; i += 1) {
    const monster = crowd[i];
    xs[i] = monster.pos.x + monster.asideX;
    zs[i] = monster.pos.z + monster.asideZ;
    widths[i] = footR(monster);
  }
}

/** Runs after all bodies have been put to their places. */
export function drawApart(
  monsters: Iterable<MonsterRecord>,
  players: readonly { readonly pos: Readonly<Vector3> }[],
  dt: number,
): void {
  const share = Math.min(0.5, makesWay * dt);
  gather(monsters);
  for (let i = 0; i < crowd.length; i += 1) {
    const isGiant = widths[i] > giant || !!crowd[i].struct;
    for (let k = i + 1; k < crowd.length; k += 1) {
      const wide = room * (widths[i] + widths[k]);
      let x = xs[i] - xs[k];
      let z = zs[i] - zs[k];
      if (x > wide || x < -wide || z > wide || z < -wide) continue;
      let distance = Math.sqrt(x * x + z * z);
      if (distance >= wide) continue;
      if (distance < 0.01) {
        // On one spot, each pair goes a way of its own.
        x = Math.cos(i + 2 * k);
        z = Math.sin(i + 2 * k);
        distance = 0.5 * wide;
        x *= distance;
        z *= distance;
      }
      const step = (share * (wide - distance)) / distance;
      if (!isGiant) {
        xs[i] += step * x;
        zs[i] += step * z;
      }
      if (widths[k] > giant || crowd[k].struct) continue;
      xs[k] -= step * x;
      zs[k] -= step * z;
    }
    if (isGiant) continue;
    for (let k = 0; k < players.length; k += 1) {
      const { pos } = players[k];
      const wide = room * widths[i] + playerWidth;
      const x = xs[i] - pos.x;
      const z = zs[i] - pos.z;
      const distance = Math.sqrt(x * x + z * z);
      if (distance >= wide || distance < 0.01) continue;
      xs[i] += (share * (wide - distance) * x) / distance;
      zs[i] += (share * (wide - distance) * z) / distance;
    }
  }
  settle(Math.max(0, 1 - comesBack * dt));
}

function settle(left: number): void {
  for (let i = 0; i < crowd.length; i += 1) {
    const monster = crowd[i];
    const { pos, root } = monster;
    const x = xs[i] - pos.x;
    const z = zs[i] - pos.z;
    const far = Math.sqrt(x * x + z * z);
    if (far === 0) continue;
    const most = widths[i] * (monster.extern ? summonsGiveWay : 1);
    const stays = standsWhereItCame(monster) ? 1 : left;
    const kept = far < 0.01 ? 0 : stays * Math.min(1, most / far);
    monster.asideX = x * kept;
    monster.asideZ = z * kept;
    root.position.x = pos.x + monster.asideX;
    root.position.z = pos.z + monster.asideZ;
  }
  crowd.length = 0;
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
