// A stick, on the screen or on a gamepad, as held movement keys and as the vector that vehicles read.
import { PlayerController } from "../../world/player/controller";
import { fakeKey, firstPlainKey } from "./fake-keys";

/** Each action with its direction on the screen, where y grows downwards. */
const directions = [
  { action: "forward", x: 0, y: -1 },
  { action: "back", x: 0, y: 1 },
  { action: "left", x: -1, y: 0 },
  { action: "right", x: 1, y: 0 },
] as const;
const sectorAngle = Math.PI / 4;

export type Direction = (typeof directions)[number]["action"];

export class HeldDirections {
  /** With the key that went down for each: the binding may change before it comes up. */
  readonly held = new Map<Direction, string | undefined>();
  private readonly vector = { x: 0, y: 0 };

  /** Lives as long as the page. */
  constructor() {
    addEventListener("blur", () => this.release());
    document.addEventListener("visibilitychange", () => document.hidden && this.release());
  }

  /** To be told in every frame while the stick is pushed. Full tilt is 1; `dead` is the share of it that doesn't count. */
  push(x: number, y: number, dead: number): void {
    const length = Math.hypot(x, y);
    if (length <= dead) {
      this.release();
      return;
    }
    const scale = Math.min(1, (length - dead) / (1 - dead)) / length;
    this.vector.x = x * scale;
    this.vector.y = -y * scale;
    PlayerController.stick = this.vector;
    const angle = Math.round(Math.atan2(y, x) / sectorAngle) * sectorAngle;
    for (const way of directions) {
      const wanted = way.x * Math.cos(angle) + way.y * Math.sin(angle) > 0.5;
      if (!this.held.has(way.action)) {
        if (wanted) this.press(way.action);
      } else if (!wanted || this.isLost(way.action)) this.lift(way.action);
    }
  }

  release(): void {
    for (const { action } of directions) if (this.held.has(action)) this.lift(action);
    if (PlayerController.stick === this.vector) PlayerController.stick = null;
  }

  /** A new town's controller never heard the key, and another stick may have let go of it. The next push presses it again. */
  private isLost(action: Direction): boolean {
    const code = this.held.get(action);
    return code !== undefined && PlayerController.current?.keys.has(code) === false;
  }

  private press(action: Direction): void {
    const code = firstPlainKey(action);
    this.held.set(action, code);
    fakeKey("keydown", code);
  }

  private lift(action: Direction): void {
    const code = this.held.get(action);
    this.held.delete(action);
    fakeKey("keyup", code);
  }
}
