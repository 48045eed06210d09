// One live effect: a copy of its prefab, the clips that move it, and its parts. Only the manager makes them.
import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  LoopOnce,
  LoopPingPong,
  LoopRepeat,
  type Object3D,
  PropertyBinding,
  Quaternion,
  SkinnedMesh,
  Vector3,
} from "three";
import { numberOr, recordOr } from "../../core/read";
import { nodeFacing } from "../body/front";
import { willMoveByHand } from "../scene/by-hand";
import { trimClipToModel } from "../scene/scene";
import { Cards } from "./cards";
import { copyPrefab, EffectRoot } from "./effect-root";
import { flipZ } from "./effect-space";
import type { EffectPair } from "./files";
import { ProjectileMotion } from "./flight";
import { readOnce, readParams } from "./params";
import { setUpNode } from "./parts";
import { Sparks } from "./sparks";
import type {
  EffectControl,
  EffectNodeSpec,
  EffectOwner,
  EffectPart,
  EffectWorld,
  LiveEffect,
} from "./types";
import { copyVector } from "./vectors";

const usualControl = {
  life: 5,
  afterLife: 0,
  followPosition: false,
  followState: false,
  effectRotationMode: 0,
  velocity: [0, 0, 0] as [number, number, number],
};

export interface Birth {
  readonly rc: string;
  readonly name: string;
  readonly file: EffectPair;
  readonly position?: Readonly<Vector3>;
  /** The prefab's own rotation when there is none. */
  readonly rotation?: Readonly<Quaternion> | null;
  readonly owner?: EffectOwner | null;
  /** The owner's state when the action began that the effect belongs to. */
  readonly ownerState?: unknown;
  readonly target?: Readonly<Vector3> | null;
}

const place = new Vector3();
const turn = new Quaternion();
const ahead: Readonly<Vector3> = new Vector3(0, 0, -1);

export class EffectInstance implements LiveEffect {
  readonly rc: string;
  readonly name: string;
  c: EffectControl;
  readonly root: Object3D;
  t = 0;
  readonly parts: EffectPart[] = [];
  attached = false;
  persist = false;
  disposed = false;
  cage?: number;
  onEnd: (() => void) | null = null;
  /** Metres per second in the scene; null for an effect that stays. */
  private velocity: Vector3 | null = null;
  stopSound: (() => void) | null = null;

  private readonly file: EffectPair;
  /** The root, when it is of the kind that spares work. */
  private readonly top: EffectRoot | null;
  private readonly prefab: Object3D;
  private readonly owner: EffectOwner | null;
  private readonly ownerState: unknown;
  /** From the owner to the effect, as it was at first. */
  private readonly offset: Vector3 | null = null;
  /** The effect's rotation as the owner sees it. */
  private readonly turnOnOwner: Quaternion | null = null;
  /** The parts that were alive after the last tick. */
  private readonly running: EffectPart[];
  private stopped = false;
  private mixer: AnimationMixer | null = null;
  private rootAction: AnimationAction | null = null;
  private readonly loopModes = new Map<Object3D, number>();

  constructor(
    private readonly world: EffectWorld,
    { rc, name, file, position, rotation, owner = null, ownerState, target = null }: Birth,
  ) {
    const prefab = file.byName.get(name);
    if (!prefab) throw new Error(`no prefab ${name}`);
    this.rc = rc;
    this.name = name;
    this.file = file;
    this.prefab = prefab;
    this.owner = owner;
    const spec = file.fx[name];
    this.c = readOnce(spec, usualControl, () => readParams(usualControl, spec?.control));
    this.root = copyPrefab(prefab, world.scene);
    if (position) this.root.position.copy(position);
    else this.root.position.set(0, 0, 0);
    if (rotation) this.root.quaternion.copy(rotation);
    world.scene.add(this.root);

    if (spec?.tree) this.setUp(spec.tree, target);
    this.startClips();
    this.top = this.root instanceof EffectRoot ? this.root : null;
    this.top?.watchForGuests();
    this.running = [...this.parts];
    const velocity = flipZ(new Vector3(...this.c.velocity));
    if (velocity.lengthSq() > 0) this.velocity = velocity.applyQuaternion(this.root.quaternion);
    this.ownerState = ownerState;
    if (!owner?.root) return;
    if (this.c.effectRotationMode === 1)
      this.turnOnOwner = owner.root
        .getWorldQuaternion(new Quaternion())
        .invert()
        .multiply(this.root.quaternion);
    if (this.c.followPosition) {
      this.offset = this.root.position.clone().sub(owner.root.getWorldPosition(place));
      // From here on it turns as the effect does, which has its first rotation already.
      if (this.turnOnOwner) this.offset.applyQuaternion(turn.copy(this.root.quaternion).invert());
    }
  }

  private setUp(tree: EffectNodeSpec, target: Readonly<Vector3> | null): void {
    const nodes = new Map<number, Object3D>();
    this.root.traverse((node) => {
      const id = node.userData["fx"];
      if (typeof id === "number") nodes.set(id, node);
    });
    const making = { world: this.world, effect: this, owner: this.owner, target };
    const visit = (spec: EffectNodeSpec): void => {
      const node = nodes.get(spec.i);
      if (node) {
        const animation = spec.a === false ? null : spec.c?.["animation"];
        if (animation) this.loopModes.set(node, numberOr(recordOr(animation)["wrap"], 1));
        setUpNode(node, spec, making, this.parts);
      }
      for (const child of spec.k ?? []) visit(child);
    };
    visit(tree);
  }

  private startClips(): void {
    const { animations } = this.file.glb;
    this.root.traverse((node) => {
      if (node instanceof SkinnedMesh) node.frustumCulled = false;
      const clip = animations[numberOr(node.userData["anim"], -1)];
      if (!clip) return;
      const wrap = this.loopModes.get(node) ?? numberOr(node.userData["wrap"], 1);
      const action = this.start(clip);
      if (wrap === 2 || wrap === 4)
        action.setLoop(wrap === 2 ? LoopRepeat : LoopPingPong, Number.POSITIVE_INFINITY);
      if (node === this.root) this.rootAction = action;
    });
  }

  private start(clip: AnimationClip): AnimationAction {
    this.mixer ??= new AnimationMixer(this.root);
    const action = this.mixer.clipAction(this.prepare(clip)).reset();
    action.clampWhenFinished = true;
    return action.setLoop(LoopOnce, 1).play();
  }

  /** The part of a clip that concerns this effect, whose nodes may move from now on. */
  private prepare(clip: AnimationClip): AnimationClip {
    const { own, moved } = readOnce(clip, this.prefab, () => {
      const own = trimClipToModel(clip, this.prefab);
      return { own, moved: own.tracks.map(({ name }) => PropertyBinding.parseTrackName(name).nodeName) };
    });
    for (const name of moved) willMoveByHand(this.root.getObjectByName(name) ?? this.root);
    return own;
  }

  playClip(name: string): void {
    const clip = this.file.glb.animations.find((one) => one.name === `${this.name}|${name}`);
    if (!clip) return;
    this.rootAction?.stop();
    this.rootAction = this.start(clip);
  }

  handOverClips(): Map<string, AnimationClip> {
    this.mixer?.stopAllAction();
    const prefix = `${this.name}|`;
    const own = this.file.glb.animations.filter(({ name }) => name.startsWith(prefix));
    return new Map(own.map((clip) => [clip.name.slice(prefix.length), this.prepare(clip)]));
  }

  /** Takes away the ways in which the effect moves by itself. */
  holdStill(): void {
    this.velocity = null;
    for (const part of this.parts) if (part instanceof ProjectileMotion) part.dead = true;
  }

  /** Lives on by a frame; false when the effect has ended. */
  update(dt: number): boolean {
    this.t += dt;
    const { life, afterLife } = this.c;
    if (this.velocity) this.root.position.addScaledVector(this.velocity, dt);
    if (this.t >= life + afterLife && !this.persist) return false;
    if (this.t < life || this.persist) {
      if (this.c.followState && this.owner && !this.stillActs(this.owner)) this.t = life;
      this.follow();
    } else if (!this.stopped) this.stopParts();
    if (this.mixer && !this.top?.isSpent) this.mixer.update(dt);
    if (this.running.length > 0) this.tickParts(dt);
    return true;
  }

  private tickParts(dt: number): void {
    const { running, world } = this;
    let kept = 0;
    for (let i = 0; i < running.length; i += 1) {
      const part = running[i];
      if (part.dead) continue;
      part.update(dt, world);
      running[kept] = part;
      kept += 1;
    }
    while (running.length > kept) running.pop();
    if (kept === 0) this.top?.checkSpent();
  }

  /** Whoever has left the scene, however he went, does nothing any more. */
  private stillActs(owner: EffectOwner): boolean {
    return owner.root?.parent !== null && owner.state?.() === this.ownerState;
  }

  private follow(): void {
    const { root, world } = this;
    const mode = this.c.effectRotationMode;
    if (mode === 0 && !this.offset) return;
    const owner = this.attached ? null : this.owner?.root;
    if (!owner && !this.attached) return;
    if (mode === 2) {
      root.lookAt(flipZ(copyVector(world.cam.position, place)));
      nodeFacing(root.quaternion, root.quaternion);
    }
    if (!owner) return;
    if (mode === 1 && this.turnOnOwner) owner.getWorldQuaternion(root.quaternion).multiply(this.turnOnOwner);
    if (mode === 3) {
      flipZ(copyVector(world.cam.forward, place)).y = 0;
      if (place.lengthSq() > 0) root.quaternion.setFromUnitVectors(ahead, place.normalize());
    }
    if (!this.offset) return;
    copyVector(this.offset, place);
    if (mode !== 0) place.applyQuaternion(root.quaternion);
    owner.getWorldPosition(root.position).add(place);
  }

  /** The life is over: what has been emitted plays out. */
  private stopParts(): void {
    this.stopped = true;
    for (const part of this.parts) {
      if (part instanceof Sparks) part.emit = false;
      else if (part instanceof Cards) part.repeats = false;
    }
  }

  dispose(): void {
    this.disposed = true;
    for (const part of this.parts) part.dispose?.();
    this.root.removeFromParent();
    this.root.traverse((node) => {
      if (node instanceof SkinnedMesh) node.skeleton.dispose();
    });
    this.stopSound?.();
  }
}
