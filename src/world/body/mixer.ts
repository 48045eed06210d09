// Plays the clips of one body. Time runs on for every body; a pose is only worked out when somebody looks.
import { type AnimationClip, LoopOnce } from "three";
import type { ClipAction, ClipMixer, LoopMode } from "./clips";
import { blendPose, type Rig, type SampledClip, writePose } from "./rig";

export class BodyAction implements ClipAction {
  time = 0;
  timeScale = 1;
  weight = 1;
  paused = false;
  enabled = true;
  clampWhenFinished = false;
  readonly sampled: SampledClip;
  private once = false;
  private repetitions = Number.POSITIVE_INFINITY;
  /** How much of the action shows while it comes or goes, from 0 to 1, and how fast that changes. */
  private share = 1;
  private fadeRate = 0;

  constructor(
    private readonly mixer: BodyMixer,
    private readonly clip: AnimationClip,
    rig: Rig,
  ) {
    this.sampled = rig.sample(clip);
  }

  getClip(): AnimationClip {
    return this.clip;
  }

  isRunning(): boolean {
    return this.enabled && !this.paused && this.timeScale !== 0 && this.mixer.isActive(this);
  }

  get effectiveWeight(): number {
    return this.enabled ? this.weight * this.share : 0;
  }

  play(): this {
    this.mixer.activate(this);
    return this;
  }

  stop(): this {
    this.mixer.deactivate(this);
    return this.reset();
  }

  reset(): this {
    this.time = 0;
    this.paused = false;
    this.enabled = true;
    this.share = 1;
    this.fadeRate = 0;
    return this;
  }

  setLoop(mode: LoopMode, repetitions: number): this {
    this.once = mode === LoopOnce;
    this.repetitions = repetitions;
    return this;
  }

  fadeIn(seconds: number): this {
    this.share = seconds > 0 ? 0 : 1;
    this.fadeRate = seconds > 0 ? 1 / seconds : 0;
    return this;
  }

  /** Goes from as much as shows now, so that an action that was still coming doesn't flash. */
  fadeOut(seconds: number): this {
    if (seconds > 0) {
      this.fadeRate = -this.share / seconds;
    } else {
      this.share = 0;
      this.enabled = false;
    }
    return this;
  }

  crossFadeFrom(from: ClipAction, seconds: number): this {
    from.fadeOut(seconds);
    return this.fadeIn(seconds);
  }

  advance(dt: number): void {
    if (this.fadeRate !== 0) {
      this.share += this.fadeRate * dt;
      if (this.share >= 1) {
        this.share = 1;
        this.fadeRate = 0;
      } else if (this.share <= 0 && this.fadeRate < 0) {
        this.share = 0;
        this.fadeRate = 0;
        this.enabled = false;
      }
    }
    if (this.paused) return;
    this.time += dt * this.timeScale;
    const { duration } = this.sampled;
    if (this.time >= 0 && this.time < duration) return;
    if (!this.once) {
      const rounds = duration > 0 ? Math.floor(this.time / duration) : 0;
      this.repetitions -= Math.abs(rounds);
      this.time -= rounds * duration;
      if (this.repetitions > 0) return;
    }
    this.time = this.time < 0 ? 0 : duration;
    if (this.clampWhenFinished) this.paused = true;
    else this.enabled = false;
  }
}

export class BodyMixer implements ClipMixer {
  timeScale = 1;
  /** The pose that was worked out last is no longer the present one. */
  stale = true;
  /** Seconds since the last pose; a new clip doesn't wait at all. */
  waited = Number.POSITIVE_INFINITY;
  /** How long the body has been moving. */
  seconds = 0;
  private readonly actions = new Map<AnimationClip, BodyAction>();
  private readonly active: BodyAction[] = [];

  constructor(private readonly rig: Rig) {}

  clipAction(clip: AnimationClip): BodyAction {
    let action = this.actions.get(clip);
    if (!action) {
      action = new BodyAction(this, clip, this.rig);
      this.actions.set(clip, action);
    }
    return action;
  }

  update(dt: number): this {
    const step = dt * this.timeScale;
    const { active } = this;
    for (let i = active.length - 1; i >= 0; i -= 1) {
      active[i].advance(step);
      // Gone actions leave, as long as something else shows the body.
      if (!active[i].enabled && active.length > 1) active.splice(i, 1);
    }
    this.stale ||= active.length > 0 && step !== 0;
    this.waited += dt;
    this.seconds += step;
    return this;
  }

  stopAllAction(): this {
    for (const action of this.active.splice(0)) action.reset();
    this.hurry();
    return this;
  }

  isActive(action: BodyAction): boolean {
    return this.active.includes(action);
  }

  activate(action: BodyAction): void {
    if (!this.isActive(action)) this.active.push(action);
    this.hurry();
  }

  deactivate(action: BodyAction): void {
    const at = this.active.indexOf(action);
    if (at >= 0) this.active.splice(at, 1);
    this.hurry();
  }

  /** Whether a clip that plays changes the property that starts there in a pose. */
  moves(at: number): boolean {
    for (let i = 0; i < this.active.length; i += 1) if (this.active[i].sampled.moved.has(at)) return true;
    return false;
  }

  private hurry(): void {
    this.stale = true;
    this.waited = Number.POSITIVE_INFINITY;
  }

  /** Writes the present pose of all actions together; false when none plays and the body keeps its pose. */
  writePose(out: Float32Array, scratch: Float32Array): boolean {
    let total = 0;
    for (let i = 0; i < this.active.length; i += 1) {
      const action = this.active[i];
      const weight = action.effectiveWeight;
      if (weight <= 0) continue;
      total += weight;
      if (total === weight) {
        writePose(action.sampled, action.time, out);
      } else {
        writePose(action.sampled, action.time, scratch);
        blendPose(out, scratch, weight / total);
      }
    }
    return total > 0;
  }
}
