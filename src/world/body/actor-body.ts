// The body of a pet or a mount. Its clips run on for ever; its joints only move when somebody looks, and far away less
// often.
import { type AnimationAction, AnimationMixer, LoopOnce, type Object3D } from "three";
import { poseWait, ViewedModel } from "./viewed-model";

export class ActorBody extends ViewedModel {
  readonly mixer: AnimationMixer;
  /** Seconds that the joints are behind. */
  private behind = 0;

  constructor(object: Object3D, height: number) {
    super();
    this.height = height;
    this.model.add(object);
    this.mixer = new AnimationMixer(object);
  }

  /** Lets time pass for the clips. */
  advance(dt: number): void {
    this.behind += dt;
  }

  /** Brings the joints up to date: before the clip changes, and before a bone is asked for its place. */
  catchUp(): void {
    if (this.behind === 0) return;
    this.mixer.update(this.behind);
    this.behind = 0;
  }

  /** Where a clip is now, also while nobody looks. */
  timeOf(action: AnimationAction): number {
    const { duration } = action.getClip();
    const time = action.time + (action.isRunning() ? this.behind : 0);
    if (action.loop === LoopOnce) return Math.min(time, duration);
    return duration > 0 ? time % duration : time;
  }

  protected override follow(share: number): void {
    if (this.behind >= poseWait(share)) this.catchUp();
    super.follow(share);
  }
}
