// Carries a stack from its cell to wherever it is dropped.
import { realClock, type TimerId } from "../../../../core/clock";
import { Scope } from "../../../../core/scope";
import { type BagEntry, itemIconUrl } from "../../../../game/rules/items/items";
import { makeImage } from "../../../kit/elements";
import type { ItemCell } from "./cells";

/** A press that moves less is no drag. */
const dragStart = 8;
const ghostSize = 50;
/** Milliseconds for which the pointer has to rest on something. */
const restTime = 350;
/** Some systems send the context menu a moment after the release. */
const afterRelease = 300;

export interface DropZone {
  readonly element: HTMLElement;
  drop(entry: BagEntry): void;
  /** The stack has hovered here for a moment. */
  rest?(): void;
}

export interface DragOwner {
  /** Of those under the pointer, the first takes the stack. Asked at every move, as the bag may be redrawn. */
  zones(): readonly DropZone[];
  onStart(): void;
  onEnd(): void;
}

function isUnder({ clientX: x, clientY: y }: MouseEvent, element: Element): boolean {
  const { width, left, right, top, bottom } = element.getBoundingClientRect();
  return width > 0 && x >= left && x < right && y >= top && y < bottom;
}

/** Keeps from the page what the browser makes of a release: a click, or its own menu. */
function swallowNext(type: "click" | "contextmenu", ms: number): void {
  const scope = new Scope();
  const swallow = (event: Event): void => {
    event.preventDefault();
    event.stopPropagation();
    scope.dispose();
  };
  scope.listen(window, type, swallow, true);
  scope.listen(window, "pointerdown", () => scope.dispose(), true);
  realClock.setTimeout(() => scope.dispose(), ms);
}

export function dragStack(cell: ItemCell, entry: BagEntry, owner: DragOwner): void {
  cell.addEventListener("contextmenu", (event) => {
    event.preventDefault();
    // The keyboard's menu key presses no button.
    if (event.button === -1 && event.pointerType !== "touch") cell.itemMenu?.();
  });
  cell.addEventListener("pointerdown", (press) => {
    if (press.button === 0 || press.button === 2) follow(press, cell, entry, owner);
  });
}

function follow(press: PointerEvent, cell: ItemCell, entry: BagEntry, owner: DragOwner): void {
  const scope = new Scope();
  let ghost: HTMLElement | null = null;
  let over: DropZone | undefined;
  let resting: TimerId | null = null;

  const hover = (zone: DropZone | undefined): void => {
    if (zone?.element === over?.element) return;
    over?.element.classList.remove("over");
    zone?.element.classList.add("over");
    over = zone;
    realClock.clearTimeout(resting);
    resting = zone?.rest ? realClock.setTimeout(zone.rest, restTime) : null;
  };
  const zoneAt = (event: PointerEvent): DropZone | undefined =>
    owner.zones().find(({ element }) => isUnder(event, element));

  function start(): HTMLElement {
    const image = makeImage(itemIconUrl(entry.code), "dragghost");
    document.body.append(image);
    cell.classList.add("lifted");
    owner.onStart();
    scope.add(() => {
      image.remove();
      cell.classList.remove("lifted");
      hover(undefined);
      owner.onEnd();
    });
    return image;
  }

  function move(event: PointerEvent): void {
    const far = Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY) >= dragStart;
    if (event.pointerId !== press.pointerId || !(ghost || far)) return;
    ghost ??= start();
    ghost.style.left = `${event.clientX - ghostSize / 2}px`;
    ghost.style.top = `${event.clientY - ghostSize / 2}px`;
    hover(zoneAt(event));
  }

  function release(event: PointerEvent): void {
    if (event.pointerId !== press.pointerId) return;
    const zone = ghost && zoneAt(event);
    scope.dispose();
    if (event.type === "pointercancel") return;
    if (press.button === 2) swallowNext("contextmenu", afterRelease);
    if (ghost) swallowNext("click", 0);
    else if (press.button === 2) cell.itemMenu?.();
    zone?.drop(entry);
  }

  scope.listen(window, "pointermove", move);
  scope.listen(window, "pointerup", release);
  scope.listen(window, "pointercancel", release);
  scope.listen(window, "blur", () => scope.dispose());
}
