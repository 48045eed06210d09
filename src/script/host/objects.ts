// Makes one game object for each thing that a script meets, and finds them by name, number or place.

import { Object3D, type Vector3 } from "three";
import type { Mate, MonsterRecord } from "../../combat/bodies";
import type { PlacedMonster } from "../../combat/relay/monsters";
import { numberOr, ownValue } from "../../core/read";
import { layerOfTeam, monstersTeam, playersTeam } from "../../game/rules/sides";
import { willMoveByHand } from "../../world/scene/by-hand";
import { findNode, nearestNode, nodeName } from "../../world/scene/node-names";
import { fieldOf, type ScriptValue, tagOf } from "../core/values";
import type { ScriptMonsters } from "./context";
import { heldObject, leafOf, ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";

/** Alive, and not moved by somebody else as a summon is. */
export const isInPlay = (monster: MonsterRecord): boolean => !monster.dead && !monster.extern;

const viewsOfAnObject: ReadonlySet<unknown> = new Set(["Transform", "CharacterControl", "Collider"]);

export class ScriptObjects {
  readonly playerGO: ScriptGameObject;
  private readonly goCache = new WeakMap<object, ScriptGameObject>();
  private readonly markers = new Map<string, Object3D>();

  constructor(private readonly host: ScriptHost) {
    const { player, charName, team = playersTeam } = host.ctx;
    this.playerGO = new ScriptGameObject({ player }, charName);
    this.playerGO.layer = layerOfTeam(team);
  }

  get director(): ScriptMonsters | null {
    return this.host.ctx.getMonsters?.() ?? null;
  }

  monsters(): MonsterRecord[] {
    return [...(this.director?.byActor.values() ?? [])];
  }

  /** The other players who have a body. */
  peers(): Mate[] {
    return this.host.ctx.peers?.().filter(({ avatar }) => avatar) ?? [];
  }

  nodeGO(node: Object3D): ScriptGameObject {
    const known = this.goCache.get(node);
    if (known) return known;
    willMoveByHand(node);
    return this.keep(node, new ScriptGameObject({ node }), 0);
  }

  monsterGO(monster: MonsterRecord): ScriptGameObject {
    return (
      this.goCache.get(monster) ??
      this.keep(monster, new ScriptGameObject({ monster }), layerOfTeam(monster.team || monstersTeam))
    );
  }

  peerGO(peer: Mate): ScriptGameObject {
    const known = this.goCache.get(peer);
    if (known) return known;
    const team = this.host.ctx.teamOf?.(peer.uid) || playersTeam;
    return this.keep(peer, new ScriptGameObject({ peer }, peer.name), layerOfTeam(team));
  }

  /** The player or a member of the party, by his account number. */
  memberGO(uid: string): ScriptGameObject | null {
    return uid === String(this.host.ctx.uid) ? this.playerGO : this.peerOf(uid);
  }

  peerOf(uid: string): ScriptGameObject | null {
    const peer = this.peers().find((one) => String(one.uid) === uid);
    return peer ? this.peerGO(peer) : null;
  }

  actorGO(actor: number): ScriptGameObject | null {
    if (!actor) return null;
    if (actor === this.host.ctx.myActor) return this.playerGO;
    const peer = this.peers().find((one) => one.actor === actor);
    if (peer) return this.peerGO(peer);
    const monster = this.director?.byActor.get(actor);
    return monster ? this.monsterGO(monster) : null;
  }

  /** The game object that a value belongs to. The main object sits on the camera. */
  goOf(value: ScriptValue): ScriptGameObject | null {
    if (value instanceof ScriptGameObject) return value;
    if (viewsOfAnObject.has(tagOf(value))) return heldObject(value);
    const owner = fieldOf(value, "__go");
    if (owner instanceof ScriptGameObject) return owner;
    return value === this.host.self ? this.host.camera.go : null;
  }

  /** A node outside the scene that stands where a marker is. */
  markerNode(name: string): Object3D | null {
    const numbers = ownValue(this.host.ctx.markers ?? {}, name);
    let node = this.markers.get(name);
    if (!node && numbers) {
      const [x = 0, y = 0, z = 0, qx = 0, qy = 0, qz = 0, qw = 1] = numbers;
      node = namedNode(name);
      node.position.set(x, y, z);
      node.quaternion.set(qx, qy, qz, qw);
      this.markers.set(name, node);
    }
    return node ?? null;
  }

  mapNode(name: string): Object3D | null {
    return findNode(this.host.ctx.map?.root, name);
  }

  markerOf({ name, pos }: PlacedMonster): Object3D | null {
    return nearestNode(this.host.ctx.map?.root, name, pos);
  }

  find(path: string): ScriptGameObject | null {
    const { host } = this;
    const [first, ...below] = path.replace(/^\//, "").split("/");
    const leaf = leafOf(path);
    if (!leaf) return null;
    const monsters = this.monsters();
    // While a new monster is told to the script, the script looks for the marker that it came from.
    const monster = host.mission.creatingActor
      ? undefined
      : monsters.find((one) => isInPlay(one) && (one.goName ?? one.name) === leaf);
    if (monster) return this.monsterGO(monster);
    for (const { dead, name, root } of below.length > 0 ? monsters : []) {
      const part = !dead && name === first && findNode(root, leaf);
      if (part) return this.nodeGO(part);
    }
    for (const [node, go] of host.spawner.spawned) if (node.name === leaf || go.name === leaf) return go;
    const rigNode = findNode(host.ctx.rigs?.s.root, leaf);
    const node = this.mapNode(leaf) ?? rigNode ?? this.markerNode(leaf);
    const go = node && this.nodeGO(node);
    if (go && rigNode) go.rig = rigNode;
    return go;
  }

  /** Monsters, the markers of those that the map places, and the figures with stats in spawned scenery. */
  characters(): ScriptGameObject[] {
    const found = this.monsters()
      .filter(isInPlay)
      .map((monster) => this.monsterGO(monster));
    for (const placed of this.director?.placed ?? []) {
      const { name, team } = placed;
      const marker = this.markerOf(placed);
      if (!marker) continue;
      const go = this.nodeGO(marker);
      found.push(
        Object.assign(go, { markerName: name, markerTeam: team, layer: layerOfTeam(team || monstersTeam) }),
      );
    }
    for (const spawned of this.host.spawner.spawned.keys())
      spawned.traverse((node) => {
        const { stats, layer } = node.userData;
        if (!stats || layer === undefined || this.nodeGO(node).destroyed) return;
        const marks = { layer: numberOr(layer), markerName: nodeName(node) };
        found.push(Object.assign(this.nodeGO(node), marks));
      });
    return found;
  }

  /** The foes around a point, nearest first. Without a mask all layers count. */
  around(centre: Vector3, radius: number, mask: number | null): ScriptGameObject[] {
    const monsters = this.director?.around(centre, radius) ?? [];
    return monsters.map((monster) => this.monsterGO(monster)).filter((go) => passesMask(go, mask));
  }

  private keep(thing: object, go: ScriptGameObject, layer: number): ScriptGameObject {
    go.layer = layer;
    this.goCache.set(thing, go);
    return go;
  }
}

/** Takes hit points off a monster on this page alone. */
export const strike = (
  director: ScriptMonsters,
  { nr }: MonsterRecord,
  damage: number,
  attacker: number,
): void =>
  director.hit({ nr, damage, attacker, ko: 0, part: null, push: null, hatePercent: 100, tick: false });

export const passesMask = ({ layer }: ScriptGameObject, mask: number | null): boolean =>
  mask === null || ((mask >> layer) & 1) === 1;

export function namedNode(name: string): Object3D {
  const node = new Object3D();
  node.name = name;
  return node;
}
