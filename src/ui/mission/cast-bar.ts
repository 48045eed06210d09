// The bar that fills while the player casts a spell or uses an icon of the stage.
import { makeElement } from "../kit/elements";
import "./cast-bar.css";

export class CastBar {
  private readonly root = makeElement("div", "castbar");
  private readonly inner = makeElement("div");
  private shown = -1;

  constructor() {
    this.root.hidden = true;
    this.root.append(this.inner);
    document.body.append(this.root);
  }

  /** Shows it, filled to that part of 1. */
  fill(part: number): void {
    const percent = Math.round(part * 1000) / 10;
    if (percent === this.shown) return;
    this.shown = percent;
    this.inner.style.width = `${percent}%`;
    this.root.hidden = false;
  }

  hide(): void {
    this.shown = -1;
    this.root.hidden = true;
  }

  dispose(): void {
    this.root.remove();
  }
}
