// Runs the body that the player wears: it turns the attack input into taps, holds and releases, and keeps the body's time.
import type { Vector3 } from "three";
import { translate } from "../../core/text";
import type { Lifetime } from "../../world/engine/lifetime";
import { directionTo, flatDirectionTo } from "../space/directions";
import { flatDistanceSq } from "../space/shapes";
import { autoPilot } from "./auto-pilot";
import { BodyContext, dueSlack } from "./context";
import { Swimmer } from "./swim";
import { type BodyKind, bodyKindOf } from "./table";
import type { BodyAim, BodyStats, TransformBodyHost } from "./types";

const holdSeconds = 0.3;
/** The attack command that comes so soon after a release is that same input once more. */
const echoSeconds = 0.1;
const aimAhead = 10;
/** The fire god's fall is this mission's end, told as an event. */
const godsMatch = { code: 992, fallen: 9923 } as const;

export class TransformBodyHandle {
  readonly life: Lifetime;
  readonly own: BodyStats;
  readonly swimmer: Swimmer | null;
  /** The next goal of a body that hunts by itself. It may shoot. */
  readonly autoStep: () => Vector3 | null;
  private readonly c: BodyContext;
  private pressed: { readonly at: number; held: boolean } | null = null;
  private releasedAt = -1;
  private selfMode = false;

  constructor(kind: BodyKind, host: TransformBodyHost) {
    this.life = host.life.child();
    this.own = kind.entry.own;
    this.c = new BodyContext(host, kind, this.life);
    this.swimmer = kind.entry.swims ? new Swimmer(this.c) : null;
    this.autoStep = this.swimmer ? autoPilot(this.c, this.swimmer) : () => null;
    this.life.every((dt) => this.update(dt));
    void host.effects.load(kind.group);
  }

  help(): string {
    const { kind, code, kaiserLv } = this.c;
    return kind.entry.help(code, kaiserLv);
  }

  private update(dt: number): void {
    const { c, pressed } = this;
    c.clock += dt;
    if (pressed && !pressed.held && c.clock - pressed.at >= holdSeconds - dueSlack) {
      pressed.held = true;
      if (c.free) c.kind.entry.charge?.(c, this.aim());
    }
    c.runDueSteps();
    if (this.life.disposed) return;
    c.stepZoom(dt);
    this.swimmer?.step(dt);
  }

  private aim(): BodyAim {
    const { c, selfMode: self } = this;
    if (!self) c.host.aim();
    const { pos, yaw } = c;
    const target = self ? null : c.host.target();
    const point = target ? c.mid(target, 1) : c.local(0, 0, aimAhead);
    // Worked out, the square of 10 m would fall on either side of 100 by the way that he faces.
    const dist2 = target ? flatDistanceSq(point, pos) : aimAhead ** 2;
    return {
      target,
      self,
      point,
      dist2,
      dir: directionTo(pos, point, yaw),
      flat: flatDirectionTo(pos, point, yaw),
    };
  }

  private tap(): void {
    if (this.c.free) this.c.kind.entry.normal(this.c, this.aim());
  }

  press(): true {
    this.pressed = { at: this.c.clock, held: false };
    return true;
  }

  release(): void {
    const { c, pressed } = this;
    if (!pressed) return;
    this.pressed = null;
    this.releasedAt = c.clock;
    if (!pressed.held) this.tap();
    else if (!c.spent) c.kind.entry.release?.(c);
  }

  /** The mission's own attack command. */
  attack(): void {
    if (this.pressed || this.c.clock - this.releasedAt < echoSeconds) return;
    if (this.swimmer) this.swimmer.fire(null);
    else this.tap();
  }

  toggleSelf(): void {
    this.selfMode = !this.selfMode;
    if (this.selfMode) this.c.host.clearTarget();
    this.c.say(this.selfMode ? translate("เป้าหมาย: ตัวเอง") : translate("ยกเลิกเป้าหมายตัวเอง"));
  }

  leaveSelf(): void {
    this.selfMode = false;
  }

  play(move: string): void {
    this.c.start(move);
  }

  /** The auto-hunt steers it by `autoStep` and `setGoal`. */
  get ownAuto(): boolean {
    return this.swimmer !== null;
  }

  /** Without a point the keys steer again. */
  setGoal(point: Readonly<Vector3> | null): void {
    if (this.swimmer) this.swimmer.goal = point?.clone() ?? null;
  }

  /** True when the body takes the player's death in his place. */
  dies(): boolean {
    const { c } = this;
    if (c.kind.key !== "FireGod_gm" || c.code !== godsMatch.code) return false;
    if (!c.spent) c.host.sendEvent(godsMatch.fallen, 1);
    c.spent = true;
    return true;
  }

  dispose(): void {
    this.life.dispose();
  }
}

/** None for a body that has no moves of its own. */
export function startTransformBody(code: string, host: TransformBodyHost): TransformBodyHandle | null {
  const kind = bodyKindOf(code);
  return kind && new TransformBodyHandle(kind, host);
}
