// The state of all monsters in a few numbers, for a saved run and for somebody who is back.
import { realClock } from "../../core/clock";
import type { MonsterRow } from "../relay/monsters";
import { rounded } from "../relay/values";
import { scaleParts } from "./brains/parts";
import { melt } from "./movers/melt";
import type { MonsterRecord } from "./record";
import type { MonsterWorld } from "./types";

/** The master answers within three seconds; who has come since may be missing from his rows. */
const newFor = 5;

export function monsterRows({ byActor }: MonsterWorld): MonsterRow[] {
  return [...byActor.values()]
    .filter(({ dead, extern, nr }) => !dead && !extern && nr > 0)
    .map(({ nr, hp, pos, yaw, gauge }) => [
      nr,
      Math.round(hp),
      rounded(pos.x, 2),
      rounded(pos.y, 2),
      rounded(pos.z, 2),
      rounded(yaw, 3),
      Math.round(gauge),
    ]);
}

export function applyRow(monster: MonsterRecord, [, hp, x, y, z, yaw, gauge]: MonsterRow): void {
  if (hp > 0 && hp !== monster.hp) {
    monster.hp = Math.min(monster.maxHp, hp);
    scaleParts(monster);
    melt(monster);
  }
  if (x !== null && y !== null && z !== null) {
    monster.root.position.copy(monster.target.copy(monster.pos.set(x, y, z)));
    monster.vel.set(0, 0, 0);
  }
  if (yaw !== null) {
    monster.yaw = yaw;
    monster.root.rotation.set(0, yaw, 0);
  }
  if (gauge !== null) monster.gauge = gauge;
}

/** `loading` are the numbers of those whose models haven't come yet: after a reload, all. */
export function restoreNow(
  world: MonsterWorld,
  rows: readonly MonsterRow[],
  whole: boolean,
  loading: readonly number[],
): void {
  const listed = new Set<number>();
  let newest = 0;
  for (const row of rows) {
    const [nr] = row;
    listed.add(nr);
    newest = Math.max(newest, nr);
    const monster = world.byActor.get(nr);
    if (!monster) world.restore.set(nr, row);
    // Hits that wait for a loading monster are in the row already, so it is laid over them.
    world.whenSpawned(nr, (there) => !there.dead && !there.extern && applyRow(there, row));
  }
  if (!whole) return;
  for (const nr of loading) if (nr < newest && !listed.has(nr)) world.remove(nr);
  const lately = realClock.now() / 1000 - newFor;
  for (const { nr, dead, extern, heardAt = 0 } of [...world.byActor.values()]) {
    const isNewer = nr > newest && heardAt > lately;
    if (!dead && !extern && !listed.has(nr) && !isNewer) world.remove(nr);
  }
}
