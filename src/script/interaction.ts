// What a player can talk to, use and walk into on a scripted stage, and the methods of the script that this calls.
import { BoxGeometry, Matrix4, Mesh, type Object3D, Quaternion, Vector3 } from "three";
import type { MonsterRecord } from "../combat/bodies";
import { translate } from "../core/text";
import { interactPrompt } from "../game/rules/npcs/npc-names";
import { makeNpcNametag } from "../world/labels/nametags";
import { findNode, nearestNode } from "../world/scene/node-names";
import { audioPlayer } from "../world/sound/audio";
import { playVoice } from "../world/sound/npc-voice";
import type { ScriptValue } from "./core/values";
import type { ScriptHost } from "./host/host";
import { isInPlay, namedNode } from "./host/objects";
import { gameStates } from "./host/statics";
import { type InteractionItem, type ItemBox, insideTrigger, type PrefabDefinition, readItem } from "./items";

/** An item as the stage has it. */
export interface Interactable extends InteractionItem {
  readonly at: Vector3;
  readonly node: Object3D | null;
  /** Hides an item that has no node of its own. */
  readonly gate: Object3D | null;
  tag: Object3D | null;
  /** The player stands in its volume. */
  inside: boolean;
  /** The monsters that do. */
  readonly entered: WeakSet<MonsterRecord>;
  /** The second at which the auto battle last tried it. */
  autoAt: number;
  /** Of an item that the mission has made by itself. */
  readonly onUse?: () => void;
}

export interface OwnItem {
  readonly name: string;
  readonly label: string;
  readonly at: Vector3;
  readonly node: Object3D;
  readonly range: number;
  onUse(): void;
}

/** Where the auto battle goes when there is nobody to fight. */
export interface StageGoal {
  readonly key: Interactable;
  readonly pos: Vector3;
  readonly done: boolean;
  readonly range: number;
  readonly label: string;
  use(): void;
  skip(): void;
}

/** Metres. */
const talkHeight = 4;
const labelHeight = 2.6;
const markerReach = 1.5;
/** Seconds. */
const autoGoalRetryGap = 30;
/** Added to a volume's distance, so that everybody is talked to first. */
const volumeDetour = 1000;

const isUsed = ({ kind }: InteractionItem): boolean => kind === "npc" || kind === "icon";
const isOff = ({ node }: Interactable): boolean => Boolean(node?.userData["iconOff"]);
const isBall = ({ ball, name }: MonsterRecord): boolean => Boolean(ball) && !name.startsWith("SmashBall");
const groundDistance = (a: Vector3, b: Vector3): number => Math.hypot(a.x - b.x, a.z - b.z);

function isVisible(from: Object3D | null): boolean {
  for (let node = from; node; node = node.parent) if (!node.visible) return false;
  return true;
}

/** The middle of a volume's floor. */
const itemFloorPoint = ({ box, sphere }: InteractionItem): Vector3 | null =>
  box?.c.clone().setY(box.c.y - box.h.y) ?? sphere?.c.clone().setY(sphere.c.y - sphere.r) ?? null;

/** Lives as long as its script. */
export class MissionInteraction {
  readonly items: Interactable[] = [];
  /** What the prompt offers now. */
  near: Interactable | null = null;
  private readonly place = new Vector3();

  constructor(
    private readonly script: ScriptHost,
    /** Shows what the talk key would do; null for nothing. */
    private readonly offer: (text: string | null) => void,
  ) {
    script.life.add(() => offer(null));
  }

  /** The items of the scene itself. */
  addScene(items: readonly InteractionItem[]): void {
    const { objects, ctx } = this.script;
    const root = ctx.map?.root;
    const markerOf = (item: InteractionItem): Object3D | null => {
      const marker = objects.markerNode(item.name);
      const isShared = items.some((other) => other !== item && other.name === item.name);
      return marker && (!isShared || marker.position.distanceTo(item.pos) <= markerReach) ? marker : null;
    };
    for (const item of items) {
      if (!item.solid && !this.isHeard(item)) continue;
      const node = nearestNode(root, item.name, item.pos) ?? markerOf(item);
      if (item.solid) this.addSolid(item.solid, node ?? root);
      const gate = node ? null : item.parent.map((name) => findNode(root, name)).find(Boolean);
      if (this.isHeard(item)) this.keep(item, item.pos, node, gate);
    }
  }

  /** The items of a zone that the script has made: they go where it has gone from its authored place. */
  add(items: readonly InteractionItem[], zone: Object3D, { pos, rot }: PrefabDefinition): void {
    zone.updateWorldMatrix(true, false);
    const intoZone = new Matrix4().compose(pos, rot, new Vector3(1, 1, 1)).invert();
    const move = zone.matrixWorld.clone().multiply(intoZone);
    const turn = zone.getWorldQuaternion(new Quaternion()).multiply(rot.clone().invert());
    const moved = (point: Vector3): Vector3 => point.clone().applyMatrix4(move);
    const movedBox = ({ c, h, q }: ItemBox): ItemBox => ({ c: moved(c), h, q: turn.clone().multiply(q) });
    for (const item of items) {
      const node = this.isHeard(item) ? namedNode(item.name) : zone;
      if (node !== zone) {
        node.position.copy(item.pos).applyMatrix4(intoZone);
        zone.add(node);
        const box = item.box && movedBox(item.box);
        const sphere = item.sphere && { c: moved(item.sphere.c), r: item.sphere.r };
        this.keep({ ...item, box, sphere }, moved(item.pos), node);
      }
      if (item.solid) this.addSolid(movedBox(item.solid), node);
    }
  }

  addOwn({ name, label, range, at, node, onUse }: OwnItem): Interactable {
    return this.keep({ ...readItem({ kind: "npc", name, label, range }), onUse }, at, node);
  }

  private isHeard({ command, exitCommand }: InteractionItem): boolean {
    return this.script.has(command) || this.script.has(exitCommand);
  }

  private keep(
    source: InteractionItem & Pick<Interactable, "onUse">,
    at: Vector3,
    node: Object3D | null,
    gate: Object3D | null = null,
  ): Interactable {
    const tag = source.kind === "npc" && source.label ? makeNpcNametag(source.label) : null;
    if (tag) {
      this.script.ctx.engine.scene.add(tag);
      this.script.life.add(() => tag.removeFromParent());
    }
    const item = { ...source, at, node, gate, tag, inside: false, entered: new WeakSet(), autoAt: -Infinity };
    this.items.push(item);
    return item;
  }

  /** It goes with its parent, and is switched off with it. */
  private addSolid({ c, h, q }: ItemBox, parent: Object3D | undefined): void {
    const wall = new Mesh(new BoxGeometry(2 * h.x, 2 * h.y, 2 * h.z));
    wall.name = "solid";
    wall.visible = false;
    wall.userData["collider"] = true;
    wall.position.copy(c);
    wall.quaternion.copy(q);
    parent?.attach(wall);
    this.script.ctx.player.nav.add(wall);
  }

  // What can be used ------------------------------------------------------------------------------------------

  private get running(): boolean {
    return this.script.state === gameStates.running;
  }

  shown({ node, gate }: Interactable): boolean {
    return isVisible(node) && isVisible(gate);
  }

  /** Shown, and not switched off by the script. */
  offered(item: Interactable): boolean {
    return this.shown(item) && !isOff(item);
  }

  usable(item: Interactable): boolean {
    return this.offered(item) && this.running && this.script.ctx.player.enabled;
  }

  /** The vector is valid until the next call. */
  where({ node, at }: Interactable): Vector3 {
    return node ? node.getWorldPosition(this.place) : this.place.copy(at);
  }

  use(item: Interactable): void {
    if (item.onUse) item.onUse();
    else if (isUsed(item)) this.fire(item.command, item.arg);
    else return;
    audioPlayer.play(item.kind === "npc" ? "Sound/GUI/beep" : "Sound/GUI/tick");
    if (item.kind === "npc") playVoice(item.voice);
  }

  /** False when nothing is near. */
  useNear(): boolean {
    const { near } = this;
    if (near && this.usable(near)) this.use(near);
    return near !== null;
  }

  private fire(command: string, ...args: ScriptValue[]): void {
    const { script } = this;
    script.asOwn(() => script.send(command, ...args));
  }

  // A frame ---------------------------------------------------------------------------------------------------

  update(): void {
    const { items, script } = this;
    const feet = script.ctx.player.pos;
    let near: Interactable | null = null;
    let least = Number.POSITIVE_INFINITY;
    for (let i = 0; i < items.length; i += 1) {
      const item = items[i];
      const shown = this.shown(item);
      if (item.tag) {
        item.tag.visible = shown;
        item.tag.position.copy(this.where(item)).y += labelHeight;
      }
      if (!shown) item.inside = false;
      else if (!isUsed(item)) {
        if (item.kind === "enter") this.watchMonsters(item);
        if (this.watchPlayer(item)) items.splice(i--, 1);
      } else if (this.usable(item)) {
        const at = this.where(item);
        const distance = groundDistance(at, feet);
        if (distance > item.range || distance >= least || Math.abs(at.y - feet.y) >= talkHeight) continue;
        near = item;
        least = distance;
      }
    }
    if (near === this.near || script.disposed) return;
    this.near = near;
    this.offer(near && interactPrompt(near));
  }

  /** True when the item has fired for the last time. */
  private watchPlayer(item: Interactable): boolean {
    const { ctx, objects } = this.script;
    const { kind, command, exitCommand } = item;
    const inside = insideTrigger(item, ctx.player.pos);
    // Whoever is carried in by a cut scene enters when that is over.
    if (inside === item.inside || (inside && kind === "enter" && !this.running)) return false;
    item.inside = inside;
    if (inside && kind === "enter") this.fire(command, objects.playerGO);
    if (inside && kind === "exit") this.fire(command);
    const method = inside ? command : exitCommand;
    if (kind !== "trigger" || !method) return false;
    this.fire(method, objects.playerGO);
    return inside ? item.once : item.exitOnce;
  }

  /** Only the master knows where they truly are. */
  private watchMonsters(item: Interactable): void {
    const { script } = this;
    const { director } = script.objects;
    if (!director?.master) return;
    for (const monster of director.byActor.values()) {
      const ball = isBall(monster);
      if (ball ? monster.dead : !this.running || !isInPlay(monster) || monster.ally) continue;
      if (!insideTrigger(item, monster.pos)) item.entered.delete(monster);
      else if (!item.entered.has(monster)) {
        item.entered.add(monster);
        if (!ball || (this.running && script.ctx.player.enabled))
          script.send(item.command, script.objects.monsterGO(monster));
      }
    }
  }

  /** The nearest to talk to, else the nearest volume to enter. `now` is in seconds. */
  autoGoal(now: number, done: boolean): StageGoal | null {
    let best: { item: Interactable; pos: Vector3; score: number } | null = null;
    for (const item of this.items) {
      const talks = item.kind === "npc";
      if (!talks && item.kind !== "enter") continue;
      if (item.inside) item.autoAt = now;
      if (item.autoAt > now - autoGoalRetryGap || !this.offered(item)) continue;
      const pos = talks ? this.where(item).clone() : itemFloorPoint(item);
      if (!pos) continue;
      const score = groundDistance(pos, this.script.ctx.player.pos) + (talks ? 0 : volumeDetour);
      if (!best || score < best.score) best = { item, pos, score };
    }
    if (!best) return null;
    const { item, pos } = best;
    const talks = item.kind === "npc";
    const skip = (): void => {
      item.autoAt = now;
    };
    const use = (): void => {
      skip();
      this.use(item);
    };
    const label = talks ? interactPrompt(item) : translate("จุดหมายของภารกิจ");
    return { key: item, pos, done, range: talks ? Math.max(1, item.range - 0.6) : 0.5, label, use, skip };
  }
}
