// Heroes that scripts put on show: dancers, figures to look at, and the map's stand-ins for the player in cut scenes.

import type { Bone, Object3D } from "three";
import type { CharacterSlot } from "../../game/rules/characters/characters";
import { nodeFacing } from "../../world/body/front";
import type { HeroModel } from "../../world/heroes/heroes";
import { isMesh, isSkinned } from "../../world/scene/node-kinds";
import { nodeName } from "../../world/scene/node-names";
import { disposeObjectTree } from "../../world/scene/scene";
import { yawOf } from "../../world/space";
import { eulerToQuaternion, invertQuaternion, multiplyQuaternions, rotateByQuaternion } from "../core/maths";
import { hasPlace, type ScriptValue, scriptVector3 } from "../core/values";
import { awaitClips, type ScriptGameObject, takeClips } from "./game-object";
import type { ScriptHost } from "./host";

/** A model whose bones are led by the nodes of a figure that the map animates. */
interface PosedFigure {
  readonly node: Object3D;
  readonly root: Object3D;
  readonly pairs: readonly (readonly [bone: Bone, leader: Object3D])[];
}

/** Scripts turn the lobby's figures as their files lay: on their backs. */
const viewerUpright = invertQuaternion(eulerToQuaternion(270, 90, 0));
/** A script that wants a figure dressed says so within this many seconds. */
const dressPatience = 1;

function drop(root: Object3D | undefined): void {
  root?.removeFromParent();
  disposeObjectTree(root);
}

export class Figures {
  private readonly posed = new Map<ScriptGameObject, PosedFigure>();
  /** The dressing that each object waits for; an earlier one that comes late is dropped. */
  private readonly dressing = new WeakMap<ScriptGameObject, unknown>();

  constructor(private readonly host: ScriptHost) {
    host.life.add(() => {
      for (const { root } of this.posed.values()) drop(root);
    });
  }

  dancer(race: string, position: ScriptValue, rotation: ScriptValue): ScriptGameObject {
    const { ctx, spawner, mission } = this.host;
    const go = spawner.spawnNode(`${race}Dancer`, position, rotation);
    go.dancer = true;
    awaitClips(go);
    if (mission.creating) ctx.hideHero?.();
    this.whenBuilt(go, ctx.heroOf?.(race), ({ root, mixer, clips }) => {
      nodeFacing(root.quaternion, root.quaternion);
      go.node?.add(root);
      takeClips(go, mixer, clips, "dance");
    });
    return go;
  }

  viewChar(race: string, position: ScriptValue, rotation: ScriptValue): ScriptGameObject {
    const go = this.host.spawner.spawnNode(race, position);
    if (hasPlace(rotation)) {
      const facing = rotateByQuaternion(multiplyQuaternions(rotation, viewerUpright), scriptVector3(0, 0, 1));
      go.node?.rotation.set(0, yawOf(facing.x, -facing.z), 0);
    }
    go.heroRace = race;
    awaitClips(go);
    this.host.life.later(dressPatience, () => {
      if (!go.dressed && !go.destroyed && !this.dressing.has(go)) this.dress(go, null);
    });
    return go;
  }

  /** As one of the account's characters, or in the race's own suit. The map's figures are named by their race. */
  dress(go: ScriptGameObject, character: CharacterSlot | null): void {
    const coming = this.host.ctx.dressHero?.(go.heroRace ?? go.name, character);
    this.dressing.set(go, coming);
    this.whenBuilt(go, coming, ({ root, mixer, clips }) => {
      const { node } = go;
      if (!node || this.dressing.get(go) !== coming) return drop(root);
      drop(go.dressed);
      go.dressed = root;
      root.traverse((part) => {
        part.frustumCulled = false;
      });
      if (go.heroRace === undefined) return this.lead(go, node, root);
      node.add(root);
      takeClips(go, mixer, clips, "root");
    });
  }

  pose(): void {
    if (this.posed.size === 0) return;
    for (const [go, { node, root, pairs }] of this.posed) {
      if (go.destroyed) {
        drop(root);
        this.posed.delete(go);
        continue;
      }
      node.updateWorldMatrix(true, true);
      for (const [bone, leader] of pairs) bone.matrixWorld.copy(leader.matrixWorld);
      root.visible = node.visible && go.active;
    }
  }

  private lead(go: ScriptGameObject, node: Object3D, root: Object3D): void {
    const leaders = new Map<string, Object3D>();
    node.traverse((part) => {
      if (isMesh(part)) part.visible = false;
      else if (!leaders.has(nodeName(part))) leaders.set(nodeName(part), part);
    });
    const pairs = new Map<Bone, Object3D>();
    root.traverse((mesh) => {
      for (const bone of isSkinned(mesh) ? mesh.skeleton.bones : []) {
        const leader = leaders.get(nodeName(bone));
        if (!leader) continue;
        bone.matrixAutoUpdate = bone.matrixWorldAutoUpdate = false;
        pairs.set(bone, leader);
      }
    });
    root.visible = node.visible;
    this.host.ctx.engine.scene.add(root);
    this.posed.set(go, { node, root, pairs: [...pairs] });
  }

  private whenBuilt(
    go: ScriptGameObject,
    coming: Promise<HeroModel | null> | undefined,
    use: (model: HeroModel) => void,
  ): void {
    this.host.spawner.whenLoaded(go, coming, use, ({ root }) => drop(root));
  }
}
