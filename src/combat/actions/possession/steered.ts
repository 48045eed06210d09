// Mind control as its victim has it: he walks and strikes as the bat's page tells him.
import { pageSeconds } from "../../../core/clock";
import type { DrivenInput } from "../../../world/player/controller";
import type { HandsMessage } from "../../relay/hands";
import type { PossessionContext } from "./types";

const status = "mindControl";
/** Seconds for which a direction is followed without a new word. */
const movementLasts = 0.4;
/** He speaks ten times a second, as long as he holds. */
const longestSilence = 2;

export class Steered {
  private heard: (DrivenInput & { readonly by: number; readonly at: number }) | null = null;
  private wasOn = false;
  private lastWordAt = 0;

  constructor(private readonly context: PossessionContext) {}

  get on(): boolean {
    return this.context.support.find(status)?.hands === true;
  }

  /** What anybody but the one who has put the status on him says is not heard. */
  hear(from: number, message: HandsMessage): void {
    const { support, charge, lockOn } = this.context;
    if (!this.isController(from)) return;
    this.lastWordAt = pageSeconds();
    if (message.k === "m")
      this.heard = { by: from, x: message.x, z: message.z, still: message.s === 1, at: pageSeconds() };
    else if (message.k === "e") support.unbuff(status);
    else if (message.k === "a") {
      if (message.t) lockOn(message.t);
      this.wasOn = true;
      charge.drive(message.a);
    }
  }

  step(): void {
    if (this.on && !this.wasOn) this.lastWordAt = pageSeconds();
    if (this.on && this.isForsaken()) this.context.support.unbuff(status);
    const { on } = this;
    if (this.wasOn && !on) {
      this.heard = null;
      // Nobody would release a charge that the bat has begun.
      this.context.charge.cancel();
    }
    this.wasOn = on;
  }

  way(): DrivenInput | null {
    const { heard } = this;
    const isFresh = heard && this.isController(heard.by) && pageSeconds() - heard.at <= movementLasts;
    return isFresh && this.context.servant.ai.state() === "free" ? heard : null;
  }

  /** Whoever has put the status on him has left or lost his line, and can't take it off any more. */
  private isForsaken(): boolean {
    const { support, remotes, getMonsters } = this.context;
    const by = support.find(status)?.src ?? 0;
    if (getMonsters()?.byActor.has(by)) return false;
    return !remotes.byActor.has(by) || pageSeconds() - this.lastWordAt > longestSilence;
  }

  private isController(actor: number): boolean {
    return this.on && this.context.support.find(status)?.src === actor;
  }
}
