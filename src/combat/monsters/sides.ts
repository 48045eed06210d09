// Who is against whom among monsters, and the statuses that move one to the other side for a while.
import { layerOfTeam, monstersTeam, playersTeam } from "../../game/rules/sides";
import { recomputeHolds } from "../rules/monster-holds";
import { markEnemy } from "./looks";
import type { GuardState, MonsterRecord, Side } from "./record";
import type { MindOrder, MonsterWorld, PlayerEntry } from "./types";

const hateOfTheControlled = 100;

export const layerOfPlayer = (player: PlayerEntry | null): number => layerOfTeam(player?.team || playersTeam);
export const lowestLayerInPlay = 4;

export const plainGuard = (): GuardState => ({ wait: 0.4, vision: 32, foe: null, lookAt: 0 });

// In PvP `friendly` is different on every page, so nothing that the master decides may go by it.

/** Whether it fights monsters instead of players. In PvP only summons do. */
export const onPlayersSide = ({ inPvp }: MonsterWorld, monster: MonsterRecord): boolean =>
  inPvp ? Boolean(monster.extern) && monster.friendly : monster.friendly || monster.team === playersTeam;

/** Whether a monster attacks another as it would a player. */
export function isWardOf(world: MonsterWorld, monster: MonsterRecord, other: MonsterRecord): boolean {
  if (other === monster || other.dead) return false;
  if (!world.inPvp) return other.friendly;
  return other.team !== monster.team && other.team < monstersTeam && !other.ball;
}

export const isFoePlayer = ({ inPvp }: MonsterWorld, { team }: MonsterRecord, player: PlayerEntry): boolean =>
  !inPvp || team >= monstersTeam || !player.team || player.team !== team;

export function playerAmong(
  players: readonly PlayerEntry[],
  actor: number | null | undefined,
): PlayerEntry | null {
  for (let i = 0; i < players.length; i += 1) if (players[i].actor === actor) return players[i];
  return null;
}

const foes: PlayerEntry[] = [];

/** The players that a monster may attack. The list is good until the next call. */
export function foesOf(world: MonsterWorld, monster: MonsterRecord, players: readonly PlayerEntry[]) {
  if (!world.inPvp || monster.team >= monstersTeam) return players;
  foes.length = 0;
  for (const player of players) if (isFoePlayer(world, monster, player)) foes.push(player);
  return foes;
}

const sideOf = ({ team, ally, fighter, friendly, guard }: Side): Side => ({
  team,
  ally,
  fighter,
  friendly,
  guard,
});

function joinTeam(world: MonsterWorld, monster: MonsterRecord, team: number): void {
  monster.team = team;
  monster.ally = true;
  monster.friendly = !world.inPvp || team === world.pvpTeam;
  markEnemy(monster, !monster.friendly);
}

export function charm(
  world: MonsterWorld,
  monster: MonsterRecord,
  team: number,
  lv: number,
  until: number,
): void {
  if (monster.dead) return;
  monster.charm = { ...sideOf(monster.charm ?? monster), lv, until };
  monster.fighter = true;
  monster.guard ??= plainGuard();
  joinTeam(world, monster, team);
}

export function uncharm(monster: MonsterRecord): void {
  if (!monster.charm) return;
  Object.assign(monster, sideOf(monster.charm));
  monster.charm = null;
  markEnemy(monster, !monster.ally);
}

export function mindControl(world: MonsterWorld, monster: MonsterRecord, order: MindOrder): void {
  if (monster.dead) return;
  const { by, team, lv = 1, until, mine = false } = order;
  uncharm(monster);
  recomputeHolds(monster.fx, world.now, (key) => key === "paralysis" || key === "sleep");
  monster.fx.sleepUntil = 0;
  unMindControl(world, monster, true);
  monster.mind = { by, lv, until, mine, was: sideOf(monster) };
  joinTeam(world, monster, team);
  if (mine || world.master) world.brains.interrupted(monster);
  world.addHate(monster, by, hateOfTheControlled);
}

export function unMindControl(world: MonsterWorld, monster: MonsterRecord, quiet = false): void {
  const { mind } = monster;
  if (!mind) return;
  Object.assign(monster, mind.was);
  monster.mind = null;
  world.brains.scripts.unpilot(monster);
  if (world.master) {
    monster.target.copy(monster.pos);
    monster.vel.set(0, 0, 0);
  }
  if (!quiet) markEnemy(monster, !monster.ally);
  world.hooks.onMindEnd?.(monster, mind);
}
