// The one owner of the 3D canvas's colours, CSS filter and transform. The settings and each screen overlay hand in their
// share, and the page is touched only when the whole has changed.
import { type ColourLook, lookStep } from "./colour-looks";

/** The view is never enlarged more than tenfold. */
const strongestWarp = 0.9;

class CanvasLooks {
  /** What has to be drawn, since the page's own filter can't do it; empty while that can. */
  drawn: readonly ColourLook[] = [];
  private settings: readonly ColourLook[] = [];
  private readonly shares = new Map<
    object,
    { readonly looks: readonly ColourLook[]; readonly warp: number }
  >();
  private filter = "";
  private transform = "";

  constructor(private readonly canvas: HTMLElement) {}

  /** These come last, so that help for the colour-blind holds under any ramp. */
  setSettings(looks: readonly ColourLook[]): void {
    this.settings = looks;
    this.write();
  }

  setShare(owner: object, looks: readonly ColourLook[], warp: number): void {
    if (looks.length > 0 || warp > 0) this.shares.set(owner, { looks, warp });
    else if (!this.shares.delete(owner)) return;
    this.write();
  }

  private write(): void {
    const shares = [...this.shares.values()];
    // Tints lie over everything else but the help for the colour-blind.
    const over = (look: ColourLook): number => Math.max(1, lookStep(look));
    const looks = [...shares.flatMap((share) => share.looks), ...this.settings].sort(
      (a, b) => over(a) - over(b),
    );
    const isDrawn = looks.some((look) => typeof look !== "string");
    this.drawn = isDrawn ? looks : [];
    const filter = isDrawn ? "" : looks.join(" ");
    const warp = Math.min(strongestWarp, Math.max(0, ...shares.map((share) => share.warp)));
    const transform = warp > 0 ? `scale(${(1 / (1 - warp)).toFixed(4)})` : "";
    if (filter !== this.filter) this.canvas.style.filter = this.filter = filter;
    if (transform !== this.transform) this.canvas.style.transform = this.transform = transform;
  }
}

const owners = new WeakMap<HTMLElement, CanvasLooks>();

export function canvasLooksOf(canvas: HTMLElement): CanvasLooks {
  const looks = owners.get(canvas) ?? new CanvasLooks(canvas);
  owners.set(canvas, looks);
  return looks;
}
