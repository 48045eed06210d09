// Turns the character on the podium: by dragging on the 3D view, and by two buttons that turn while they are held.
import { isPadPointer } from "../../../ui/input/pad-pointers";
import type { LobbyPodium } from "../client";
import { pageButton } from "../page/page-elements";
import { isShown } from "../page/screens";

const dragTurn = 0.012;
const keyTurn = Math.PI / 12;
/** A painted race can't be turned: so many pixels bring the next one. */
const swipe = 60;
const paintedRace = "#create:not([hidden]) > #cr-race:not([hidden]) > #cr-portrait[src]";

export function turnPodium(canvas: HTMLElement, podium: () => LobbyPodium | null): void {
  turnByButton("cr-rotl", -1, podium);
  turnByButton("cr-rotr", 1, podium);

  let dragging: { pointer: number; x: number } | null = null;
  canvas.addEventListener("pointerdown", (event) => {
    if (!podium() || !(isShown("chars") || isShown("create"))) return;
    dragging = { pointer: event.pointerId, x: event.clientX };
  });
  addEventListener("pointermove", (event) => {
    if (dragging?.pointer !== event.pointerId) return;
    const way = event.clientX - dragging.x;
    if (document.querySelector(paintedRace)) {
      if (Math.abs(way) < swipe) return;
      pageButton(way < 0 ? "cr-next" : "cr-prev").click();
    } else podium()?.turnBy(way * dragTurn);
    dragging.x = event.clientX;
  });
  for (const type of ["pointerup", "pointercancel"] as const)
    addEventListener(type, (event) => {
      if (dragging?.pointer === event.pointerId) dragging = null;
    });
}

function turnByButton(id: string, direction: 1 | -1, podium: () => LobbyPodium | null): void {
  const button = pageButton(id);
  button.addEventListener("pointerdown", (event) => {
    if (!isPadPointer(event)) button.setPointerCapture(event.pointerId);
    podium()?.hold(direction);
  });
  for (const type of ["pointerup", "pointercancel", "lostpointercapture"] as const)
    button.addEventListener(type, () => podium()?.hold(0));
  button.addEventListener("click", (event) => {
    // A click by keyboard has no press before it, and one by gamepad none that lasts.
    if (event.detail === 0 || isPadPointer(event)) podium()?.turnBy(direction * keyTurn);
  });
}
