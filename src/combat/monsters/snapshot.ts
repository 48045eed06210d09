// The state of all monsters in rows, for a saved run and for somebody who has just come.
import { realClock } from "../../core/clock";
import { numberOr } from "../../core/read";
import type { MonsterRow } from "../relay/monsters";
import { rounded } from "../relay/values";
import { leaveWreck } from "./death";
import { breakFlight } from "./movers/flight";
import type { MonsterRecord } from "./record";
import { layStanding, standingOf } from "./standing";
import type { MonsterWorld } from "./types";

/** The master answers within three seconds; who has come since may be missing from his rows. */
const newFor = 5;

function rowOf(world: MonsterWorld, monster: MonsterRecord): MonsterRow {
  const { nr, pos, yaw } = monster;
  const { hp = 0, gauge = 0, ...more } = standingOf(monster, world);
  const [x, y, z] = [pos.x, pos.y, pos.z].map((value) => rounded(value, 2));
  const row = [nr, hp, x, y, z, rounded(yaw, 3), gauge] as const;
  return Object.keys(more).length > 0 ? [...row, more] : row;
}

/** `loading` are the numbers of those whose models haven't come yet. */
export function monsterRows(world: MonsterWorld, loading: readonly number[]): MonsterRow[] {
  const standing = [...world.byActor.values()].filter(({ dead, extern, nr }) => !dead && !extern && nr > 0);
  return [
    ...standing.map((monster) => rowOf(world, monster)),
    ...loading.map((nr) => world.restore.get(nr) ?? unknownRow(nr)),
    ...world.structures.ruins.map((ruin) => wreckRow(ruin)),
    ...[...world.vanished].map((nr) => [...unknownRow(nr), { gone: 1 }] as const),
  ];
}

/** It is there, and that is all that can be said of it. */
const unknownRow = (nr: number) => [nr, 0, null, null, null, null, null] as const;
const isUnknown = ([, hp, , , , , gauge]: MonsterRow): boolean => hp === 0 && gauge === null;
const isGone = ([, , , , , , , more]: MonsterRow): boolean => Boolean(more?.["gone"]);

/** The server tells of the living only, so what is left of a tower goes with its name. */
function wreckRow({ nr, name, team, pos, yaw }: MonsterRecord): MonsterRow {
  const [x, y, z] = [pos.x, pos.y, pos.z].map((value) => rounded(value, 2));
  return [nr, 0, x, y, z, rounded(yaw, 3), null, { wreck: name, team }];
}

/** Whether the row was one of a wreck. */
function layWreck(world: MonsterWorld, [nr, , x, y, z, yaw, , more]: MonsterRow): boolean {
  const { wreck, team } = more ?? {};
  if (typeof wreck !== "string" || x === null || y === null || z === null) return false;
  if (world.structures.ruins.some((ruin) => ruin.nr === nr)) return true;
  const told = { nr, name: wreck, team: numberOr(team), copyUid: null, pos: { x, y, z }, yaw: yaw ?? 0 };
  void world.spawn(told);
  world.whenSpawned(nr, (monster) => leaveWreck(world, monster));
  return true;
}

export function applyRow(world: MonsterWorld, monster: MonsterRecord, row: MonsterRow): void {
  const [, hp, x, y, z, yaw, gauge, more] = row;
  layStanding(monster, { ...more, hp, gauge: gauge ?? undefined }, world);
  if (x !== null && y !== null && z !== null) {
    monster.pos.set(x, y, z);
    if (monster.flight) breakFlight(world, monster, monster.flight);
    monster.root.position.copy(monster.target.copy(monster.pos));
    monster.vel.set(0, 0, 0);
  }
  if (yaw !== null) {
    monster.yaw = yaw;
    monster.root.rotation.set(0, yaw, 0);
  }
}

/** For rows that wait for their monsters. */
function keepRow(world: MonsterWorld, row: MonsterRow): void {
  if (isGone(row)) world.vanished.add(row[0]);
  else world.restore.set(row[0], row);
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
    newest = Math.max(newest, nr);
    if (!isGone(row)) listed.add(nr);
    if (layWreck(world, row) || (isUnknown(row) && !isGone(row))) continue;
    const monster = world.byActor.get(nr);
    if (!monster) keepRow(world, row);
    else if (isGone(row)) world.vanished.add(nr);
    // Hits that wait for a loading monster are in the row already, so it is laid over them.
    world.whenSpawned(nr, (there) => !there.dead && !there.extern && applyRow(world, there, row));
  }
  for (const nr of world.vanished) world.remove(nr);
  if (!whole) return;
  for (const nr of loading) if (nr < newest && !listed.has(nr)) world.remove(nr);
  const lately = realClock.now() / 1000 - newFor;
  for (const { nr, dead, extern, heardAt = 0 } of [...world.byActor.values()]) {
    const isNewer = nr > newest && heardAt > lately;
    if (!dead && !extern && !listed.has(nr) && !isNewer) world.remove(nr);
  }
}
