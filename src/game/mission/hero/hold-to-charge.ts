// The attack button of somebody who steers another body or rides: a tap, the start of a hold and its end, by name.
// While it is on, nobody else gets the button.
import { holdTime } from "../../../combat/charge/controller";
import type { PressName } from "../../../combat/charge/types";
import { pageSeconds } from "../../../core/clock";
import { keyRanks } from "../../../ui/kit/key-stack";
import type { Lifetime } from "../../../world/engine/lifetime";
import { type AttackButtonOptions, hearAttackButton } from "./attack-button";

export interface HoldToChargeContext extends AttackButtonOptions {
  readonly life: Lifetime;
  send(name: PressName): void;
}

export class HoldToCharge {
  private isOn = false;
  private pressedAt: number | null = null;
  private charging = false;

  constructor(private readonly context: HoldToChargeContext) {
    hearAttackButton(context, {
      rank: keyRanks.steering,
      exclusive: true,
      press: () => this.press(),
      release: () => this.release(),
    });
    context.life.every(() => this.step());
  }

  get on(): boolean {
    return this.isOn;
  }

  /** Switched off, it forgets a press without a word. */
  set on(on: boolean) {
    this.isOn = on;
    if (!on) this.pressedAt = null;
  }

  private press(): boolean {
    // A second button, pressed during a hold, belongs to that hold.
    if (this.isOn && this.pressedAt === null) {
      this.pressedAt = pageSeconds();
      this.charging = false;
    }
    return this.isOn;
  }

  private release(): void {
    if (this.pressedAt === null) return;
    this.pressedAt = null;
    this.context.send(this.charging ? "doReleaseCharge" : "doNormalAttack");
  }

  private step(): void {
    if (this.pressedAt === null || this.charging || pageSeconds() - this.pressedAt < holdTime) return;
    this.charging = true;
    this.context.send("doBeginCharge");
  }
}
