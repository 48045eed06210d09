// The button that floats over a herb or a treasure box within reach.
import { Vector3 } from "three";
import { paintWith } from "../../core/assets/pictures";
import { clamp } from "../../core/numbers";
import { keptSize } from "../../world/engine/kept-size";
import { projectToScreen, type ScreenPoint } from "../../world/labels/overlay";
import { makeButton } from "../kit/elements";
import { skinImage } from "../kit/skin";
import "./find-icon.css";

const above = 0.5;
const anchor = new Vector3();
const seen: ScreenPoint = { x: 0, y: 0, depth: 0 };

export class FindIcon {
  private readonly root = makeButton("herbicon");
  private readonly shown = { left: 0, top: 0, size: 0 };

  constructor(
    private readonly canvas: HTMLElement,
    name: string,
    onClick: () => void,
  ) {
    const { root } = this;
    root.hidden = true;
    root.setAttribute("aria-label", name);
    paintWith(root, "--plain", skinImage("gamewindow/targetarea/targeticon"));
    paintWith(root, "--hover", skinImage("gamewindow/targetarea/targeticon_h"));
    for (const type of ["pointerdown", "mousedown", "pointerup", "click"])
      root.addEventListener(type, (event) => event.stopPropagation());
    // With the focus it would take the attack key for a click.
    root.addEventListener("mousedown", (event) => event.preventDefault());
    root.addEventListener("click", onClick);
    document.body.append(root);
  }

  /** Null hides it, and so does a point behind the camera. */
  showOver(point: Readonly<Vector3> | null): void {
    const { width, height } = keptSize(this.canvas);
    const at = point && projectToScreen(anchor.copy(point).setY(point.y + above), width, height, seen);
    if (this.root.hidden !== !at) this.root.hidden = !at;
    if (!at) return;
    const { shown } = this;
    const size = Math.round(clamp((0.5 * height) / at.depth, 32, 128));
    const left = Math.round(at.x - size);
    const top = Math.round(at.y);
    if (left === shown.left && top === shown.top && size === shown.size) return;
    Object.assign(shown, { left, top, size });
    Object.assign(this.root.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${2 * size}px`,
      height: `${size}px`,
    });
  }

  dispose(): void {
    this.root.remove();
  }
}
