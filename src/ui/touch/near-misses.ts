// The windows were painted for a mouse. A thumb that lands beside a small control means the nearest one.
import { isOnTop } from "../input/on-top";

/** Pixels that a thumb wants, both ways. */
const thumb = 44;
const controls = "button, a[href], input, select, textarea, label";
/** The first tap on one of these only tells what it is, and none beside it may use it up. */
const readFirst = ".bcell, .eq, .skill, .cslot";

interface Nearness {
  readonly isNear: boolean;
  readonly distance: number;
}

/** From the control's own edge, not from the invisible one that it may have. */
function nearness(control: Element, x: number, y: number): Nearness {
  const { left, right, top, bottom, width, height } = control.getBoundingClientRect();
  const across = Math.max(left - x, x - right, 0);
  const along = Math.max(top - y, y - bottom, 0);
  const isNear = across <= Math.max(0, thumb - width) / 2 && along <= Math.max(0, thumb - height) / 2;
  return { isNear, distance: Math.hypot(across, along) };
}

export const distanceTo = (control: Element, x: number, y: number): number =>
  nearness(control, x, y).distance;

/** What a thumb means that has landed on the target: that itself, or a small control of the layer beside it. */
export function meantBy(target: Element, layer: Element, x: number, y: number): Element {
  const hit = target.closest(controls);
  // Whatever takes clicks without being a control shows it to the mouse.
  if (hit ? distanceTo(hit, x, y) === 0 : !/auto|default/.test(getComputedStyle(target).cursor))
    return target;
  const [nearest] = [...layer.querySelectorAll(controls)]
    .map((control) => ({ control, ...nearness(control, x, y) }))
    .filter(({ control, isNear }) => isNear && isOnTop(control))
    .sort((a, b) => a.distance - b.distance);
  return nearest && nearest.control !== hit && !nearest.control.matches(readFirst) ? nearest.control : target;
}
