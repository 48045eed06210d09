// The switch of auto-quest: off, running or paused. What it does while it runs is in `quest-steps.ts`.
import { Listeners } from "../../../core/listeners";
import { Settings } from "../../../core/settings";

export class AutoQuest {
  /** Paused or not. */
  on = false;
  /** Why it waits for the player. */
  paused: string | null = null;
  readonly changes = new Listeners<[what: "set" | "pause" | "resume"]>();

  get running(): boolean {
    return this.on && this.paused === null;
  }

  /** It is on, and the player wants the talk over with. */
  skipDialogue(): boolean {
    return this.on && Settings.questSkip === true;
  }

  set(on: boolean): void {
    this.on = on;
    this.paused = null;
    this.changes.call("set");
  }

  pause(reason: string): void {
    if (!this.on) return;
    this.paused = reason;
    this.changes.call("pause");
  }

  resume(): void {
    this.paused = null;
    this.changes.call("resume");
  }
}
