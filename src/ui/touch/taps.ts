// Whose tap is this? A finger presses what it came down on, if that is still there when it lifts and the finger has done
// nothing else. Browsers click whatever is there by then, and give no click to a finger that wasn't alone on the screen.
// Of two quick taps, the second presses nothing that the first has brought under it.
import { realClock } from "../../core/clock";
import { isTouchUi } from "../../core/device";
import { clickOfFinger, isClickOfFinger } from "../input/finger-clicks";
import { menuHolder } from "../input/menu-press";
import { isOnTop } from "../input/on-top";
import { isTyping } from "../kit/key-stack";
import { withoutMarks } from "../kit/thai-words";
import { buzz } from "./buzz";
import { distanceTo, meantBy } from "./near-misses";

/** What a thumb may want while the other one steers: each of its taps is made a click here, so that none is late. */
const thumbButtons = ".tpad button, #gui button, #prompt, .fishprompt, .herbicon";
/** A thumb rolls a little off the button as it lifts. */
const liftSlop = 12;
/** A browser's own limits for a tap. */
const tapSlop = 15;
const tapTime = 500;
/** On a page that has stalled, a timer may run before the finger's own news, which comes within this time. */
const newsTime = 30;
/** Farther, and the finger has begun to drag the window. */
const holdSlop = 8;
/** So soon and so near, a tap was meant for what the one before it has met. */
const doubleTime = 400;
const doubleSlop = 24;
/** Nothing there takes a click, and a finger that moves there has nothing to do with what another one taps. */
const steering = ".tzone, canvas";
const pressables = "button, a, label, input, select, textarea, canvas";
const typedFields = "select, textarea, input:not([type=checkbox], [type=radio])";

interface Finger {
  /** A mouse's button counts as one, too, but presses whatever the browser says. */
  readonly down: PointerEvent;
  readonly touched: Element;
  /** The child of the body that it touched. Windows draw what is in them anew during a tap. */
  readonly layer: Element;
  readonly pressable: Element;
  isAlone: boolean;
  /** Where it is, or has lifted. */
  at: PointerEvent;
  /** Pixels, at the farthest. */
  travel: number;
  /** Another one has moved beside it: both zoom or turn something. */
  inGesture: boolean;
  /** It has done something else, or has pressed already. */
  isSpent: boolean;
  hasClicked: boolean;
}

const fingers = new Map<number, Finger>();
/** The next click of the browser is this one's. */
let lifted: Finger | undefined;
/** The latest finger that has tapped, whatever came of it. */
let tapped: Finger | undefined;

const isTouch = ({ down }: Finger): boolean => down.pointerType === "touch";

function layerOf(element: Element): Element {
  let layer = element;
  while (layer.parentElement && layer.parentElement !== document.body) layer = layer.parentElement;
  return layer;
}

/** Whoever has made something else of the finger that lifts says so: it presses nothing any more. */
export function spendTap(): void {
  if (lifted) lifted.isSpent = true;
}

/** Whether a click comes from a finger, and not from a mouse, a key or the game itself. */
export const isTap = (click: MouseEvent): boolean =>
  isClickOfFinger(click) || (click.isTrusted && click.detail > 0 && lifted !== undefined && isTouch(lifted));

/** What the finger presses, given what lies under it when it lifts. */
function pressedBy(finger: Finger, under: Element): Element | null {
  if (finger.isSpent) return null;
  if (!isTouch(finger)) return under;
  if (layerOf(under) !== finger.layer || finger.travel > tapSlop) return null;
  if (!isTouchUi()) return under;
  // Chromium moves a tap to a link nearby, also from the words of a check box.
  const { clientX: x, clientY: y } = finger.at;
  const touched = document.elementFromPoint(x, y);
  return meantBy(touched && !under.contains(touched) ? touched : under, finger.layer, x, y);
}

function press(element: Element, at: MouseEvent): void {
  if (element.closest(":disabled")) return;
  const field = element.closest<HTMLElement>(typedFields);
  field?.focus();
  if (field instanceof HTMLSelectElement) field.showPicker?.();
  element.dispatchEvent(clickOfFinger(at));
}

function prevent(event: Event): void {
  if (event.cancelable) event.preventDefault();
}

function swallow(event: Event): void {
  event.stopImmediatePropagation();
  prevent(event);
}

function judgeClick(event: MouseEvent): void {
  const finger = lifted;
  // A key's click has no press before it. A second one is passed on by what was pressed, as a check box's words do.
  if (!event.isTrusted || event.detail === 0 || !finger || finger.hasClicked) return;
  finger.hasClicked = true;
  const under = event.target as Element;
  const pressed = pressedBy(finger, under);
  if (pressed === under) return;
  swallow(event);
  if (pressed) press(pressed, event);
}

const isSteering = ({ touched }: Finger): boolean => touched.closest(steering) !== null;

/** What a press there is for. */
const pressableAt = (element: Element): Element => element.closest(pressables) ?? layerOf(element);

/** What its window knows it by, or else what it says or means, apart from numbers that each press may change. */
const nameOf = (element: Element): string =>
  [
    element.getAttribute("data-key") ?? "",
    withoutMarks(element.textContent),
    element.getAttribute("title") ?? "",
  ]
    .map((text) => text.replace(/[\d,]+/g, ""))
    .find(Boolean) ?? "";

/** Also when its window has drawn it anew. */
function isStillThere({ pressable, layer, down }: Finger): boolean {
  const under = document.elementFromPoint(down.clientX, down.clientY);
  if (!under) return false;
  const now = pressableAt(under);
  if (now === pressable) return true;
  const looksAlike = now.classList[0] === pressable.classList[0] && nameOf(now) === nameOf(pressable);
  return looksAlike && layerOf(now) === layer;
}

/** Whether the tap just before has brought something else here. A thumb may take the stick at once. */
function isSurprised({ down, touched }: Finger): boolean {
  if (!tapped || down.pointerType !== "touch" || touched.closest(".tzone")) return false;
  const { clientX, clientY } = tapped.down;
  const isSoon = down.timeStamp - tapped.at.timeStamp < doubleTime;
  const isNear = Math.hypot(down.clientX - clientX, down.clientY - clientY) <= doubleSlop;
  return isSoon && isNear && !isStillThere(tapped);
}

function put(event: PointerEvent): void {
  const { target, isTrusted, pointerId, pointerType } = event;
  if (!isTrusted || !(target instanceof Element)) return;
  const others = [...fingers.values()];
  for (const other of others) other.isAlone = false;
  const finger: Finger = {
    down: event,
    touched: target,
    layer: layerOf(target),
    pressable: pressableAt(target),
    isAlone: others.length === 0,
    at: event,
    travel: 0,
    inGesture: others.some((other) => other.travel > tapSlop && !isSteering(other)),
    isSpent: false,
    hasClicked: false,
  };
  fingers.set(pointerId, finger);
  if (isSurprised(finger)) {
    finger.isSpent = true;
    // Some things are pressed as the finger comes down.
    event.stopImmediatePropagation();
    return;
  }
  if (pointerType === "touch" && isTouchUi() && !isSteering(finger))
    realClock.setTimeout(() => realClock.setTimeout(() => hold(finger), newsTime), tapTime - newsTime);
}

function move(event: PointerEvent): void {
  const { pointerId, clientX, clientY } = event;
  const finger = fingers.get(pointerId);
  if (!finger) return;
  const { down } = finger;
  finger.at = event;
  finger.travel = Math.max(finger.travel, Math.hypot(clientX - down.clientX, clientY - down.clientY));
  if (finger.travel <= tapSlop || isSteering(finger)) return;
  for (const other of fingers.values()) other.inGesture = true;
}

function lift(event: PointerEvent): void {
  const { isTrusted, pointerId, type } = event;
  if (!isTrusted) return;
  lifted = fingers.get(pointerId);
  // A cancelled one says no place.
  if (lifted && type === "pointerup") lifted.at = event;
  if (lifted && isTouch(lifted) && !lifted.isSpent && lifted.travel <= tapSlop) tapped = lifted;
  fingers.delete(pointerId);
}

/** A finger that rests does what the right mouse button does. */
function hold(finger: Finger): void {
  const { down, isAlone, travel, layer } = finger;
  if (fingers.get(down.pointerId) !== finger || !isAlone || travel > holdSlop) return;
  const holder = menuHolder(document.elementFromPoint(down.clientX, down.clientY));
  if (!holder || layerOf(holder) !== layer) return;
  finger.isSpent = true;
  buzz(12);
  const { clientX, clientY } = down;
  const how = { clientX, clientY, pointerType: "touch", bubbles: true, cancelable: true };
  holder.dispatchEvent(new PointerEvent("contextmenu", how));
}

/** Some browsers send a menu's event for a finger that rests, some when it lifts, and some none. */
function judgeMenu(event: MouseEvent): void {
  const latest = [...fingers.values()].at(-1) ?? lifted;
  if (event.isTrusted && latest && isTouch(latest) && isTouchUi() && !isTyping(event.target)) swallow(event);
}

/** Makes the click of a finger whose tap the browser would lose, or bring too late. */
function clickAtOnce(event: PointerEvent): void {
  const { target, timeStamp, clientX: x, clientY: y } = event;
  const finger = lifted;
  if (!event.isTrusted || !finger || !isTouch(finger) || !isTouchUi() || !(target instanceof Element)) return;
  const { touched, layer, down } = finger;
  const button = target.closest(thumbButtons);
  const isLost =
    finger.isSpent ||
    (!finger.isAlone &&
      !finger.inGesture &&
      finger.travel <= tapSlop &&
      timeStamp - down.timeStamp < tapTime);
  if (!button && (!isLost || target.closest(steering))) return;
  // On what was touched itself, even if it has gone: neither a click nor a mouse's press may follow.
  touched.addEventListener("touchend", prevent, { once: true });
  const under = document.elementFromPoint(x, y);
  const isThere = button && layerOf(button) === layer && (button.contains(under) || isOnTop(button));
  let pressed: Element | null = null;
  if (!button) pressed = under && pressedBy(finger, under);
  else if (isThere && !finger.isSpent && distanceTo(button, x, y) <= liftSlop) pressed = button;
  finger.isSpent = true;
  if (pressed) press(pressed, event);
}

/** Lives as long as the page. To be called before anybody else listens on the window. */
export function watchTaps(): void {
  addEventListener("pointerdown", put, true);
  addEventListener("pointermove", move, true);
  addEventListener("pointerup", lift, true);
  addEventListener("pointercancel", lift, true);
  addEventListener("click", judgeClick, true);
  // Last of all, for whoever makes something else of the finger says so on its way.
  document.addEventListener("pointerup", clickAtOnce);
  addEventListener("contextmenu", judgeMenu, true);
}
