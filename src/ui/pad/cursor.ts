// A mouse cursor that the left stick moves, for whatever has to be dragged, right-clicked or pointed at in the world.
import { clamp } from "../../core/numbers";
import { padPointerIds } from "../input/pad-pointers";
import { type PadReading, padDirections, padVectors } from "./reading";
import { scrollByStick, scrollerAround } from "./scrolling";
import { moveHover, sendMouse } from "./synthetic-events";
import { padButtons } from "./tables";

type MouseButton = 0 | 2;

/** Pixels a second at full tilt. */
const cursorSpeed = 1100;
const wheelSpeed = 600;
/** Bends the stick's tilt, so that a small one is fine enough for a small button. */
const curve = 1.6;
const nudge = 4;
const padButtonOf = { 0: padButtons.south, 2: padButtons.west } as const;

export class PadCursor {
  private over: Element | null = null;
  private held: MouseButton | null = null;
  private downAt: Element | null = null;

  constructor(
    public x: number,
    public y: number,
    /** A made click opens neither a list box nor a keyboard by itself. */
    private readonly onClick: (element: Element) => void,
  ) {}

  frame(reading: PadReading, dt: number): void {
    this.steer(reading, dt);
    if (this.held !== null) {
      if (!reading.isDown(padButtonOf[this.held])) this.release(true);
    } else if (reading.isNew(padButtonOf[0])) this.press(0);
    else if (reading.isNew(padButtonOf[2])) this.press(2);
    if (reading.right.length > reading.dead) this.scroll(reading, dt);
  }

  dispose(): void {
    if (this.held !== null) this.release(false);
    moveHover(this.over, null, this.how());
  }

  private steer(reading: PadReading, dt: number): void {
    const { left, dead } = reading;
    const step = left.length > dead ? (cursorSpeed * left.tilt(dead) ** curve * dt) / left.length : 0;
    let dx = left.x * step;
    let dy = left.y * step;
    for (const way of padDirections) {
      if (!reading.isNew(padButtons[way])) continue;
      dx += nudge * padVectors[way].x;
      dy += nudge * padVectors[way].y;
    }
    if (dx === 0 && dy === 0) return;
    this.x = clamp(this.x + dx, 0, innerWidth - 1);
    this.y = clamp(this.y + dy, 0, innerHeight - 1);
    sendMouse(this.hover(), ["pointermove", "mousemove"], { ...this.how(), movementX: dx, movementY: dy });
  }

  private press(button: MouseButton): void {
    this.downAt = this.hover();
    this.held = button;
    const types = ["pointerdown", "mousedown", ...(button === 2 ? ["contextmenu"] : [])];
    sendMouse(this.downAt, types, this.how(button));
  }

  private release(mayClick: boolean): void {
    const { downAt } = this;
    const button = this.held ?? 0;
    const target = this.hover();
    this.held = this.downAt = null;
    sendMouse(target, ["pointerup", "mouseup"], this.how(button));
    if (!mayClick || button !== 0 || !(downAt?.contains(target) || target.contains(downAt))) return;
    sendMouse(target, ["click"], this.how());
    this.onClick(target);
  }

  private scroll(reading: PadReading, dt: number): void {
    const target = this.hover();
    const list = scrollerAround(target);
    const deltaY = reading.right.y * wheelSpeed * dt;
    if (list) scrollByStick(list, reading, dt);
    else
      target.dispatchEvent(
        new WheelEvent("wheel", { ...this.how(), deltaY, bubbles: true, cancelable: true }),
      );
  }

  /** Gives what lies under the cursor now. */
  private hover(): Element {
    const under = document.elementFromPoint(this.x, this.y) ?? document.body;
    moveHover(this.over, under, this.how());
    this.over = under;
    return under;
  }

  private how(button: MouseButton = 0): PointerEventInit {
    const buttons = this.held === null ? 0 : this.held === 2 ? 2 : 1;
    return { pointerId: padPointerIds.cursor, clientX: this.x, clientY: this.y, button, buttons };
  }
}
