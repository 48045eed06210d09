// What the gamepad says in one frame. The game and the windows share one reading, so a button that is held while the
// pad passes from one to the other is no new press to either.
import { padButtonCount, padButtons, padDeadZone } from "./tables";

export type PadDirection = "up" | "down" | "left" | "right";

/** On the screen, where y grows downwards. */
export const padVectors = {
  up: { x: 0, y: -1 },
  down: { x: 0, y: 1 },
  left: { x: -1, y: 0 },
  right: { x: 1, y: 0 },
} as const;
export const padDirections = Object.keys(padVectors) as readonly PadDirection[];

/** From here on a trigger counts as pressed, and a stick as pointing somewhere. */
const halfWay = 0.5;
const padRepeatFirstMs = 400;
const padRepeatMs = 110;

class Stick {
  x = 0;
  y = 0;

  get length(): number {
    return Math.hypot(this.x, this.y);
  }

  /** From 0 at the edge of the dead zone to 1 at full tilt. */
  tilt(dead: number): number {
    return Math.min(1, Math.max(0, this.length - dead) / (1 - dead));
  }
}

export class PadReading {
  readonly left = new Stick();
  readonly right = new Stick();
  dead = 0;
  /** A bit for each button, now and a frame ago. */
  private pressed = 0;
  private prev = 0;

  read({ buttons, axes }: Gamepad): void {
    this.prev = this.pressed;
    this.pressed = 0;
    for (let index = 0; index < padButtonCount; index++) {
      const button = buttons[index];
      if (button && (button.pressed || button.value > halfWay)) this.pressed |= 1 << index;
    }
    this.left.x = axes[0] ?? 0;
    this.left.y = axes[1] ?? 0;
    this.right.x = axes[2] ?? 0;
    this.right.y = axes[3] ?? 0;
    this.dead = padDeadZone();
  }

  /** What is down now has to be let go before it counts. */
  forgetPresses(): void {
    this.prev |= this.pressed;
  }

  isDown(index: number): boolean {
    return (this.pressed & (1 << index)) !== 0;
  }

  isNew(index: number): boolean {
    return (this.pressed & ~this.prev & (1 << index)) !== 0;
  }

  /** The lowest of the buttons that have just gone down, or -1. */
  get firstNew(): number {
    const fresh = this.pressed & ~this.prev;
    return 31 - Math.clz32(fresh & -fresh);
  }

  /** The player has just done something with the pad. */
  get isInUse(): boolean {
    return this.firstNew >= 0 || this.left.length > halfWay || this.right.length > halfWay;
  }

  get direction(): PadDirection | null {
    for (const way of padDirections) if (this.isDown(padButtons[way])) return way;
    const { x, y } = this.left;
    if (Math.abs(x) < halfWay && Math.abs(y) < halfWay) return null;
    if (Math.abs(x) > Math.abs(y)) return x > 0 ? "right" : "left";
    return y > 0 ? "down" : "up";
  }
}

/** A held direction steps at once, and after a pause again and again. */
export class DirectionRepeat {
  private dir: PadDirection | null = null;
  private next = 0;

  /** The step that is due in this frame. */
  step(direction: PadDirection | null, now: number): PadDirection | null {
    const changed = direction !== this.dir;
    if (!changed && now < this.next) return null;
    this.dir = direction;
    this.next = now + (changed ? padRepeatFirstMs : padRepeatMs);
    return direction;
  }

  /** A direction that is held already makes no step. */
  skip(direction: PadDirection | null): void {
    this.dir = direction;
    this.next = Number.POSITIVE_INFINITY;
  }
}
