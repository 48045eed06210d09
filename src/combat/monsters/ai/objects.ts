// Monsters, players and nodes of the map as a brain's script sees them. All places are in script axes.
import { LoopOnce, MathUtils, type Object3D, Quaternion, Vector3 } from "three";
import {
  addVectors,
  dotVectors,
  lookRotation,
  normalizeVector,
  rotateByQuaternion,
  scaleVector,
  subVectors,
  toEngineVector,
  toScriptVector,
} from "../../../script/core/maths";
import {
  deref,
  flag,
  isRecord,
  num,
  type ScriptValue,
  type ScriptVector3,
  scriptVector3,
  textOf,
  truthy,
  vectorOf,
} from "../../../script/core/values";
import { findNode, nodeName } from "../../../world/scene/node-names";
import { yawOf } from "../../../world/space";
import type { ScriptTarget } from "../brains/control";
import type { MonsterRecord } from "../record";
import { layerOfPlayer } from "../sides";
import { scriptHeight, scriptRadius } from "../sizes";
import type { MonsterWorld, PlayerEntry } from "../types";

/** What the objects need of whoever runs the script. */
export interface ObjectHost {
  readonly monsters: MonsterWorld;
  playerOf(actor: number): PlayerEntry | null;
  animOf(monster: MonsterRecord): AiAnimation;
}

export const lastSegment = (path: ScriptValue): string => textOf(path).split("/").at(-1) ?? "";

const forwardOfYaw = (yaw: number): ScriptVector3 => scriptVector3(Math.sin(yaw), 0, -Math.cos(yaw));

export abstract class AiGameObject implements ScriptTarget {
  readonly __t = "GameObject";
  readonly transform = new AiTransform(this);
  /** Its controller view, once a script has asked for it. */
  control: object | null = null;
  abstract readonly actor: number | null;
  abstract readonly monster: MonsterRecord | null;
  /** Its model or node. */
  abstract readonly node: Object3D | null;
  abstract readonly destroyed: boolean;
  abstract readonly layer: number;
  abstract readonly tag: string;
  abstract readonly name: string;
  abstract readonly posU: ScriptVector3;
  abstract readonly fwdU: ScriptVector3;

  get gameObject(): this {
    return this;
  }

  get active(): number {
    return flag(!this.destroyed);
  }

  get radius(): number {
    return this.monster ? scriptRadius(this.monster) : 0.4;
  }

  get height(): number {
    return this.monster ? scriptHeight(this.monster) : 1.8;
  }

  get animation(): AiAnimation | null {
    return null;
  }

  get collider() {
    const extents = scriptVector3(this.radius, this.height / 2, this.radius);
    const center = addVectors(this.posU, scriptVector3(0, extents.y, 0));
    return {
      __t: "Collider",
      enabled: 1,
      bounds: { __t: "Bounds", center, extents, size: scaleVector(extents, 2) },
    };
  }

  get renderer() {
    const owner = this;
    return {
      __t: "Renderer",
      get enabled(): ScriptValue {
        return flag(owner.node?.visible);
      },
      set enabled(on: ScriptValue) {
        owner.SetActiveRecursively(on);
      },
    };
  }

  setPosU(place: ScriptValue): void {
    const { monster } = this;
    if (!monster) return;
    monster.target.copy(toEngineVector(place, monster.pos));
    monster.teleported = true;
  }

  setFwdU(direction: ScriptValue): void {
    const { x, z } = vectorOf(direction);
    if (this.monster && Math.hypot(x, z) > 0.000001) this.monster.yaw = yawOf(x, -z);
  }

  find(path: ScriptValue): NodeObject | null {
    const node = findNode(this.node, lastSegment(path));
    return node && new NodeObject(node);
  }

  SetActiveRecursively(on: ScriptValue): void {
    if (this.node) this.node.visible = truthy(on);
  }
}

export class MonsterObject extends AiGameObject {
  constructor(
    private readonly host: ObjectHost,
    readonly monster: MonsterRecord,
  ) {
    super();
  }

  get actor(): number {
    return this.monster.nr;
  }

  get node(): Object3D {
    return this.monster.root;
  }

  get destroyed(): boolean {
    const { monster } = this;
    return monster.summon ? monster.dead : this.host.monsters.byActor.get(monster.nr) !== monster;
  }

  get layer(): number {
    return this.host.monsters.structures.layerOf(this.monster);
  }

  get tag(): string {
    return this.monster.friendly ? "NPC" : "Enemy";
  }

  get name(): string {
    return this.monster.name;
  }

  override get animation(): AiAnimation {
    return this.host.animOf(this.monster);
  }

  get posU(): ScriptVector3 {
    return toScriptVector(this.monster.pos);
  }

  get fwdU(): ScriptVector3 {
    return forwardOfYaw(this.monster.yaw);
  }
}

export class PlayerObject extends AiGameObject {
  readonly monster = null;
  readonly node = null;
  readonly tag = "Player";
  readonly name = "Player";

  constructor(
    private readonly host: ObjectHost,
    readonly actor: number,
  ) {
    super();
  }

  get destroyed(): boolean {
    return this.host.playerOf(this.actor) === null;
  }

  get layer(): number {
    return layerOfPlayer(this.host.playerOf(this.actor));
  }

  get posU(): ScriptVector3 {
    return toScriptVector(this.host.playerOf(this.actor)?.pos);
  }

  get fwdU(): ScriptVector3 {
    return scriptVector3(0, 0, 1);
  }
}

const place = new Vector3();
const turn = new Quaternion();

export class NodeObject extends AiGameObject {
  readonly actor = null;
  readonly monster = null;
  readonly destroyed = false;
  readonly layer = 0;
  readonly tag = "Untagged";

  constructor(readonly node: Object3D) {
    super();
  }

  get name(): string {
    return nodeName(this.node);
  }

  get posU(): ScriptVector3 {
    return toScriptVector(this.node.getWorldPosition(place));
  }

  get fwdU(): ScriptVector3 {
    return normalizeVector(
      toScriptVector(place.set(0, 0, 1).applyQuaternion(this.node.getWorldQuaternion(turn))),
    );
  }
}

class AiTransform {
  readonly __t = "Transform";
  readonly childCount = 0;

  constructor(readonly gameObject: AiGameObject) {}

  get transform(): this {
    return this;
  }

  get position(): ScriptValue {
    return this.gameObject.posU;
  }

  set position(to: ScriptValue) {
    this.gameObject.setPosU(to);
  }

  get rotation(): ScriptValue {
    return lookRotation(this.forward);
  }

  set rotation(to: ScriptValue) {
    this.forward = rotateByQuaternion(to, scriptVector3(0, 0, 1));
  }

  get forward(): ScriptVector3 {
    return this.gameObject.fwdU;
  }

  set forward(direction: ScriptValue) {
    this.gameObject.setFwdU(direction);
  }

  get right(): ScriptVector3 {
    const { x, z } = this.forward;
    return normalizeVector(scriptVector3(z, 0, -x));
  }

  get up(): ScriptVector3 {
    return scriptVector3(0, 1, 0);
  }

  get eulerAngles(): ScriptVector3 {
    const { x, z } = this.forward;
    return scriptVector3(0, MathUtils.radToDeg(Math.atan2(x, z)), 0);
  }

  InverseTransformDirection(v: ScriptValue): ScriptVector3 {
    const ahead = normalizeVector({ ...this.forward, y: 0 });
    return scriptVector3(dotVectors(v, this.right), vectorOf(v).y, dotVectors(v, ahead));
  }

  InverseTransformPoint(point: ScriptValue): ScriptVector3 {
    return this.InverseTransformDirection(subVectors(point, this.position));
  }

  /** Takes three numbers or one vector. */
  TransformDirection(...args: ScriptValue[]): ScriptVector3 {
    const { x, y, z } = isRecord(deref(args[0])) ? vectorOf(args[0]) : scriptVector3(...args.map(num));
    const flat = addVectors(scaleVector(this.right, x), scaleVector(this.forward, z));
    return addVectors(flat, scriptVector3(0, y, 0));
  }

  TransformPoint(...args: ScriptValue[]): ScriptVector3 {
    return addVectors(this.position, this.TransformDirection(...args));
  }

  LookAt(point: ScriptValue): void {
    this.forward = subVectors(point, this.position);
  }

  Find(name: ScriptValue): AiTransform | null {
    return this.gameObject.find(name)?.transform ?? null;
  }
}

export class AiAnimation {
  readonly __t = "Animation";
  private wrap: ScriptValue = 2;

  constructor(
    private readonly monster: MonsterRecord,
    private readonly play: (clip: string) => void,
  ) {}

  get wrapMode(): ScriptValue {
    return this.wrap;
  }

  set wrapMode(mode: ScriptValue) {
    this.wrap = mode;
    const action = this.monster.currentAction;
    if (mode !== 1 || !action) return;
    action.setLoop(LoopOnce, 1);
    action.clampWhenFinished = true;
  }

  Play(clip: ScriptValue): number {
    this.CrossFade(clip);
    return 1;
  }

  CrossFade(clip: ScriptValue): void {
    this.play(textOf(clip));
  }

  Blend(clip: ScriptValue): void {
    this.CrossFade(clip);
  }

  /** A monster always shows some clip. */
  Stop(): void {}

  IsPlaying(clip: ScriptValue): number {
    return flag(this.monster.current === clip);
  }

  get_Item(clip: ScriptValue) {
    return {
      __t: "AnimationState",
      speed: 1,
      time: 0,
      length: this.monster.clips.get(textOf(clip))?.duration ?? 1,
    };
  }
}
