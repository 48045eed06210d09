// A square picture in a square view, zoomed and dragged by wheel, pointer and pinch.
import { clamp } from "../../../core/numbers";
import type { Scope } from "../../../core/scope";
import { makeElement } from "../../kit/elements";

interface Spot {
  readonly x: number;
  readonly y: number;
}

const mostZoom = 4;
const wheelStep = 1.2;
/** Pixels. */
const dragSlop = 5;

const spotOf = ({ clientX: x, clientY: y }: MouseEvent): Spot => ({ x, y });
const between = (a: Spot, b: Spot): number => Math.hypot(a.x - b.x, a.y - b.y);

export class ZoomView {
  readonly view = makeElement("div", "amview");
  readonly pic = makeElement("div", "ampic");
  zoom = 1;
  /** Of the picture's middle from the view's, in widths of the view. */
  private pan = { x: 0, y: 0 };
  private readonly pointers = new Map<number, Spot>();
  private drag: { readonly from: Spot; readonly pan: Spot; moved: boolean } | null = null;
  private pinch: { readonly zoom: number; readonly distance: number } | null = null;

  /** A click is told as fractions of the picture. */
  constructor(
    scope: Scope,
    private readonly onClick: (u: number, v: number) => void,
    private readonly onZoom: () => void,
  ) {
    const { view } = this;
    view.append(this.pic);
    const onWheel = (event: WheelEvent): void => {
      event.preventDefault();
      if (event.deltaY !== 0) this.zoomAt(this.zoom * wheelStep ** -Math.sign(event.deltaY), spotOf(event));
    };
    scope.listen(view, "wheel", onWheel, { passive: false });
    scope.listen(view, "pointerdown", (event: PointerEvent) => this.press(event));
    scope.listen(window, "pointermove", (event: PointerEvent) => this.move(event));
    scope.listen(window, "pointerup", (event: PointerEvent) => this.release(event));
    scope.listen(window, "pointercancel", (event: PointerEvent) => this.release(event));
    this.pic.style.setProperty("--z", "1");
  }

  setZoom(zoom: number): void {
    const { left, top, width } = this.view.getBoundingClientRect();
    this.zoomAt(zoom, { x: left + width / 2, y: top + width / 2 });
  }

  /** Brings a point of the picture to the middle, and so much of its sides into view. */
  centre(u: number, v: number, part = this.zoom === 1 ? 0.4 : 1 / this.zoom): void {
    this.zoom = clamp(1 / part, 1, mostZoom);
    this.pan = { x: (0.5 - u) * this.zoom, y: (0.5 - v) * this.zoom };
    this.place();
  }

  /** What lies under the spot stays there. */
  private zoomAt(zoom: number, spot: Spot): void {
    const { x, y } = this.inView(spot);
    const grown = clamp(zoom, 1, mostZoom) / this.zoom;
    this.zoom = clamp(zoom, 1, mostZoom);
    this.pan = { x: x - (x - this.pan.x) * grown, y: y - (y - this.pan.y) * grown };
    this.place();
  }

  /** From the view's middle, in its widths. */
  private inView({ x, y }: Spot): Spot {
    const { left, top, width } = this.view.getBoundingClientRect();
    return { x: (x - left) / (width || 1) - 0.5, y: (y - top) / (width || 1) - 0.5 };
  }

  private place(): void {
    const { zoom, pan } = this;
    const { style } = this.pic;
    const spare = (zoom - 1) / 2;
    pan.x = clamp(pan.x, -spare, spare);
    pan.y = clamp(pan.y, -spare, spare);
    style.left = `${100 * (pan.x - spare)}%`;
    style.top = `${100 * (pan.y - spare)}%`;
    if (style.getPropertyValue("--z") === String(zoom)) return;
    style.setProperty("--z", String(zoom));
    this.onZoom();
  }

  private press(event: PointerEvent): void {
    if (event.button !== 0) return;
    this.pointers.set(event.pointerId, spotOf(event));
    const [first, second] = this.pointers.values();
    // A mark takes a press of its own, but either finger of two may have met one.
    const onMark = event.target instanceof Element && event.target.closest("button") !== null;
    this.drag = second || onMark ? null : { from: first, pan: { ...this.pan }, moved: false };
    this.pinch = second ? { zoom: this.zoom, distance: between(first, second) || 1 } : null;
  }

  private move(event: PointerEvent): void {
    const { pointers, drag, pinch } = this;
    if (!pointers.has(event.pointerId)) return;
    pointers.set(event.pointerId, spotOf(event));
    const [a, b] = pointers.values();
    if (pinch && b)
      this.zoomAt((pinch.zoom * between(a, b)) / pinch.distance, { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
    if (!drag) return;
    drag.moved ||= between(a, drag.from) > dragSlop;
    if (!drag.moved) return;
    const [from, to] = [this.inView(drag.from), this.inView(a)];
    this.pan = { x: drag.pan.x + to.x - from.x, y: drag.pan.y + to.y - from.y };
    this.place();
  }

  private release(event: PointerEvent): void {
    if (!this.pointers.delete(event.pointerId)) return;
    const isClick = event.type === "pointerup" && this.drag?.moved === false;
    this.drag = null;
    this.pinch = null;
    const { x, y } = this.inView(spotOf(event));
    if (isClick && Math.max(Math.abs(x), Math.abs(y)) <= 0.5)
      this.onClick((x - this.pan.x) / this.zoom + 0.5, (y - this.pan.y) / this.zoom + 0.5);
  }
}
