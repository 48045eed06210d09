// The one owner of the 3D canvas's CSS filter and transform. The settings and each screen overlay hand in their share, and
// the page is touched only when the whole has changed.

/** The view is never enlarged more than tenfold. */
const strongestWarp = 0.9;

class CanvasLooks {
  private settings = "";
  private readonly shares = new Map<object, { readonly filter: string; readonly warp: number }>();
  private filter = "";
  private transform = "";

  constructor(private readonly canvas: HTMLElement) {}

  /** These come last, so that help for the colour-blind holds under any ramp. */
  setSettings(filter: string): void {
    this.settings = filter;
    this.write();
  }

  setShare(owner: object, filter: string, warp: number): void {
    if (filter || warp > 0) this.shares.set(owner, { filter, warp });
    else if (!this.shares.delete(owner)) return;
    this.write();
  }

  private write(): void {
    const shares = [...this.shares.values()];
    const filter = [...shares.map((share) => share.filter), this.settings].filter(Boolean).join(" ");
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

export function svg(
  name: string,
  attributes: Readonly<Record<string, string>>,
  ...children: Element[]
): Element {
  const element = document.createElementNS("http://www.w3.org/2000/svg", name);
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, value);
  element.append(...children);
  return element;
}

let holder: Element | null = null;

/** The unseen drawing that holds all filters which the canvas refers to. */
export function filterHolder(): Element {
  holder ??= document.body.appendChild(svg("svg", { width: "0", height: "0", style: "position:absolute" }));
  return holder;
}
