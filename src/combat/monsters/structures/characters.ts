// Everybody whom a structure may strike or heal, players and monsters alike, and who of them stands where.
import { Vector3 } from "three";
import { layerOfTeam } from "../../../game/rules/sides";
import type { Flat, Point } from "../../../world/space";
import { flatDist, flatDistanceSq, inBand, playerHeight, playerRadius } from "../../space/shapes";
import type { MonsterRecord } from "../record";
import { layerOfPlayer, lowestLayerInPlay } from "../sides";
import { bodyHeight, bodyRadius } from "../sizes";
import type { MonsterWorld } from "../types";

export interface Character {
  /** None for a player. */
  readonly m: MonsterRecord | null;
  readonly actor: number;
  pos: Readonly<Vector3>;
  layer: number;
  race: number;
}

const sideLayers = { first: layerOfTeam(1), last: layerOfTeam(9) };
const playersRace = 1;

export const radiusOf = ({ m }: Character): number => (m ? bodyRadius(m) : playerRadius);
export const heightOf = ({ m }: Character): number => (m ? bodyHeight(m) : playerHeight);

export const middle = ({ m, pos }: Character, out = new Vector3()): Vector3 =>
  out.copy(pos).setY(pos.y + (m ? bodyHeight(m) / 2 : 0.9));

const within = (character: Character, y: number, height: number): boolean =>
  character.layer >= sideLayers.first &&
  character.layer <= sideLayers.last &&
  inBand(character.pos.y, y, height, heightOf(character));

/** The first of equals. */
export const closest = (point: Readonly<Flat>, among: readonly Character[]): Character | null =>
  among.reduce<Character | null>(
    (best, one) => (best && flatDistanceSq(best.pos, point) <= flatDistanceSq(one.pos, point) ? best : one),
    null,
  );

interface Lane {
  readonly start: Readonly<Point>;
  /** Of any length. */
  readonly dir: Readonly<Flat>;
  /** Half of the width at the start and at the far end. */
  readonly near: number;
  readonly far: number;
  readonly length: number;
  readonly height: number;
}

/** A body counts with its point that is nearest to the middle of the far end. */
function inLane(character: Character, { start, dir, near, far, length }: Lane): boolean {
  const ahead = new Vector3(dir.x, 0, dir.z).normalize();
  const end = ahead.clone().multiplyScalar(length);
  const point = new Vector3().subVectors(character.pos, start).setY(0);
  const gap = point.distanceTo(end);
  if (gap <= radiusOf(character)) return true;
  const along = point.lerp(end, radiusOf(character) / gap).dot(ahead);
  const aside = Math.abs(point.x * ahead.z - point.z * ahead.x);
  return along >= 0 && along <= length && aside <= near + ((far - near) * along) / length;
}

export class Characters {
  // Shots and gates ask in every frame, so the lists and their records are used again.
  private readonly ofPlayers = new Map<number, Character>();
  private readonly ofMonsters = new WeakMap<MonsterRecord, Character>();
  private readonly list: Character[] = [];

  constructor(private readonly world: MonsterWorld) {}

  /** Good until the next question. */
  players(): readonly Character[] {
    const { list, world } = this;
    list.length = 0;
    for (const player of world.options.structureHooks?.players() ?? world.players()) {
      const { actor, pos } = player;
      const character = this.ofPlayers.get(actor) ?? { m: null, actor, pos, layer: 0, race: playersRace };
      this.ofPlayers.set(actor, character);
      character.pos = pos;
      character.layer = layerOfPlayer(player);
      list.push(character);
    }
    return list;
  }

  /** The players, then the living monsters. Good until the next question. */
  all(): readonly Character[] {
    const { list, world } = this;
    this.players();
    for (const m of world.byActor.values()) {
      if (m.dead || m.hp <= 0) continue;
      const character = this.ofMonsters.get(m) ?? { m, actor: m.nr, pos: m.pos, layer: 0, race: 0 };
      this.ofMonsters.set(m, character);
      character.layer = world.structures.layerOf(m);
      character.race = world.brains.raceOf(m);
      list.push(character);
    }
    return list;
  }

  byActor(actor: number): Character | null {
    if (actor !== 0) for (const character of this.all()) if (character.actor === actor) return character;
    return null;
  }

  isEnemy(structure: MonsterRecord, { m, layer }: Character): boolean {
    return (
      m !== structure && layer >= lowestLayerInPlay && layer !== this.world.structures.layerOf(structure)
    );
  }

  private enemiesWhere(structure: MonsterRecord, test: (character: Character) => boolean): Character[] {
    return this.all().filter((character) => this.isEnemy(structure, character) && test(character));
  }

  enemies(structure: MonsterRecord, range: number): Character[] {
    return this.enemiesWhere(structure, ({ pos }) => flatDist(pos, structure.pos) <= range);
  }

  area(structure: MonsterRecord, centre: Readonly<Point>, radius: number, height: number): Character[] {
    return this.enemiesWhere(
      structure,
      (one) => Math.abs(flatDist(one.pos, centre) - radiusOf(one)) < radius && within(one, centre.y, height),
    );
  }

  rect(structure: MonsterRecord, lane: Lane): Character[] {
    return this.enemiesWhere(structure, (one) => within(one, lane.start.y, lane.height) && inLane(one, lane));
  }
}
