// Builds the monster that the server has announced. Every page builds the same one from the same event.
import { Vector3 } from "three";
import { realClock } from "../../core/clock";
import { random } from "../../core/random";
import { monstersTeam, playersTeam } from "../../game/rules/sides";
import { soundDirector } from "../../world/sound/sound-director";
import type { MonsterSpawned } from "../relay/monsters";
import { attackClassOf } from "./attack-table";
import { makeBody } from "./body";
import { setParts } from "./brains/parts";
import { clipTime, play, sortClips } from "./clips";
import { guardFor } from "./guards";
import { label, looksOf } from "./looks";
import { isBall } from "./movers/ball";
import { giveFlight } from "./movers/flight";
import { giveMelt } from "./movers/melt";
import { giveFuse } from "./movers/pipe";
import { serpentInit } from "./movers/serpent";
import { type MonsterRecord, newMonsterRecord } from "./record";
import { applyRow } from "./snapshot";
import { fillStats } from "./stats";
import type { MonsterTemplate, MonsterWorld } from "./types";

/** The size of a monster that is shown with the model of its smaller kin. */
export const giantScale = 1.8;
const longestFirstRest = 6;

function takeSide(world: MonsterWorld, monster: MonsterRecord): void {
  const { name, team } = monster;
  const { pvpTeam } = world;
  const isProtected = world.isProtected(name);
  monster.fighter = !world.inPvp && team === playersTeam && !isProtected;
  monster.ally = isProtected || monster.fighter;
  const isForAll = isBall(name) || name.startsWith("TargetPractice");
  monster.friendly = (monster.ally && team === playersTeam) || (pvpTeam > 0 && team === pvpTeam && !isForAll);
}

function learnAttacks({ attacks }: MonsterWorld, monster: MonsterRecord): void {
  const cls = attackClassOf(attacks, monster.name);
  const moves = [...(attacks.classes.get(cls ?? "")?.values() ?? [])].filter(({ hits }) => hits.length > 0);
  const attacksByClip = !attacks.passive.has(cls ?? "") && monster.attackClip !== null;
  monster.cls = cls;
  monster.moves = moves;
  monster.cd = attacks.cooldowns.get(cls ?? "") ?? monster.cd;
  monster.aggressive = !monster.ally && (moves.length > 0 || attacksByClip);
  monster.attackClip ??= moves.find(({ anim }) => monster.clips.has(anim))?.anim ?? null;
}

const isSerpent = (name: string): boolean => name.startsWith("Lavu");

function addSpecials(world: MonsterWorld, monster: MonsterRecord): void {
  const { name } = monster;
  if (name.startsWith("ZapperPipe")) giveFuse(monster, world.now);
  else if (isSerpent(name)) serpentInit(monster, world.now);
  else if (name === "Snowman") giveMelt(monster);
  else if (name.startsWith("GoldenKingBug")) giveFlight(world, monster);
  else if (isBall(name)) {
    monster.ball = { v: new Vector3(), goalAt: 0 };
    monster.aggressive = false;
  }
}

function takePost(monster: MonsterRecord): void {
  if (!monster.friendly) return;
  monster.guard = guardFor(monster);
  const clip = monster.guard && (monster.guard.clip ?? monster.moves[0]?.anim);
  if (!clip || !monster.clips.has(clip)) return;
  monster.attackClips = [clip];
  monster.attackClip = clip;
}

/** The move data has arrived by now, so the monster is whole when it first stands in the table. */
export function buildMonster(
  world: MonsterWorld,
  event: MonsterSpawned,
  template: MonsterTemplate,
  scale: number,
): MonsterRecord {
  const { nr, name } = event;
  const team = event.team ?? monstersTeam;
  const stats = world.statsFor(template, name, team === playersTeam && world.isProtected(name));
  const pos = new Vector3().copy(event.pos);
  pos.y = world.nav.standAt(pos.x, pos.y, pos.z);
  const moveCls = world.brains.classOf(name);
  const isStructure = world.brains.data?.structures.has(moveCls ?? "") ?? false;
  const monster = newMonsterRecord({
    nr,
    name,
    team,
    pos,
    stats,
    rawStats: template.stats,
    baseHp: template.stats?.mhp || stats.mhp,
    copy: template.copy,
    moveCls,
    restUntil: world.now + random() * longestFirstRest,
    heardAt: realClock.now() / 1000,
    ...makeBody(template, scale, isStructure || isSerpent(name)),
    ...sortClips([...template.clips.keys()], template.copy ?? false),
  });
  const { root } = monster;
  looksOf(monster);
  takeSide(world, monster);
  learnAttacks(world, monster);
  addSpecials(world, monster);
  takePost(monster);
  monster.yaw = event.yaw;
  root.position.copy(pos);
  root.rotation.y = monster.yaw;
  label(monster);
  world.options.engine.scene.add(root);
  world.byActor.set(nr, monster);

  setParts(world.brains, monster);
  fillStats(world, monster);
  play(monster, "root");
  world.structures.attach(monster);
  // Last, since parts and towers set the hit points anew.
  const row = world.restore.get(nr);
  if (row) applyRow(world, monster, row);
  world.restore.delete(nr);

  soundDirector.watch(monster, {
    who: { obj: root, gone: () => monster.dead || world.disposed },
    name,
    cls: monster.cls,
    clip: () => monster.current,
    time: () => clipTime(monster),
  });
  return monster;
}
