// The stick under the left thumb.
import { clamp } from "../../core/numbers";
import { Settings } from "../../core/settings";
import type { RenderEngine } from "../../world/engine/engine";
import { HeldDirections } from "../input/held-directions";
import { makeElement } from "../kit/elements";
import { touchScale } from "./touch-mode";
import { capturePointer, keepFromFlinging } from "./view-gestures";

/** In the units of the touch scale. */
const travel = 62;
const radius = 75;
const rightMargin = 20;

export class Stick {
  readonly zone = makeElement("div", "tzone");
  private readonly base = makeElement("div", "tstick");
  private readonly knob = makeElement("div", "tknob");
  private readonly directions = new HeldDirections();
  private owner: number | null = null;
  /** In the page's pixels. */
  private readonly centre = { x: 0, y: 0 };
  /** 1 is the whole travel. */
  private readonly tilt = { x: 0, y: 0 };

  constructor(engine: Pick<RenderEngine, "onUpdate">) {
    const { zone } = this;
    this.base.append(this.knob);
    zone.append(this.base);
    keepFromFlinging(zone);
    zone.addEventListener("pointerdown", (event) => this.take(event));
    zone.addEventListener("pointermove", (event) => event.pointerId === this.owner && this.move(event));
    for (const type of ["pointerup", "pointercancel", "lostpointercapture"] as const)
      addEventListener(type, ({ pointerId }) => pointerId === this.owner && this.end(), true);
    addEventListener("blur", () => this.end());
    document.addEventListener("visibilitychange", () => document.hidden && this.end());
    // A thumb that rests sends nothing, yet a new town must hear of it.
    engine.onUpdate(() => {
      if (this.owner !== null) this.push();
    });
  }

  end(): void {
    if (this.owner === null) return;
    this.owner = null;
    this.directions.release();
    this.base.classList.remove("live");
    this.base.removeAttribute("style");
    this.knob.removeAttribute("style");
  }

  private take(event: PointerEvent): void {
    if (this.owner !== null) return;
    const { zone, base, centre } = this;
    event.preventDefault();
    this.owner = event.pointerId;
    capturePointer(zone, event);
    base.classList.add("live");
    if (Settings.touchStick === "fixed") {
      const { left, top, width, height } = base.getBoundingClientRect();
      Object.assign(centre, { x: left + width / 2, y: top + height / 2 });
      this.move(event);
      return;
    }
    const unit = touchScale();
    const { left, top, width, height } = zone.getBoundingClientRect();
    const x = clamp(event.clientX - left, radius * unit, width - rightMargin * unit);
    const y = clamp(event.clientY - top, radius * unit, height - radius * unit);
    Object.assign(centre, { x: left + x, y: top + y });
    Object.assign(this.tilt, { x: 0, y: 0 });
    Object.assign(base.style, { left: `${x}px`, top: `${y}px` });
  }

  private move({ clientX, clientY }: PointerEvent): void {
    const { centre, tilt } = this;
    const reach = travel * touchScale();
    const length = Math.max(reach, Math.hypot(clientX - centre.x, clientY - centre.y));
    tilt.x = (clientX - centre.x) / length;
    tilt.y = (clientY - centre.y) / length;
    this.knob.style.translate = `${tilt.x * reach}px ${tilt.y * reach}px`;
    this.push();
  }

  private push(): void {
    this.directions.push(this.tilt.x, this.tilt.y, Settings.touchDead / 100);
  }
}
