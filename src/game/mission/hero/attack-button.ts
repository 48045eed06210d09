// The attack button in its three shapes, as presses and releases: a key, a mouse button on the view, the HUD's button.
import { actionForKey, mouseBound } from "../../../core/bindings";
import type { Scope } from "../../../core/scope";
import { isTyping, onKeyDown } from "../../../ui/kit/key-stack";

export interface AttackButtonOptions {
  readonly life: Scope;
  readonly canvas: HTMLElement;
  readonly attackBtn: HTMLElement;
}

export interface AttackListener {
  /** Its rank among those who want keys. */
  readonly rank: number;
  /** A pointer that it takes reaches nobody else. */
  readonly exclusive: boolean;
  /** True when it takes the press. The event is that of a pointer on the view. */
  press(event: PointerEvent | null, by: "key" | "view" | "hud"): boolean;
  /** Also called without a press before it. */
  release(event: PointerEvent | null): void;
}

export function hearAttackButton(
  { life, canvas, attackBtn }: AttackButtonOptions,
  listener: AttackListener,
): void {
  const { rank, exclusive, press, release } = listener;
  let keyTaken = false;
  let onHud = false;
  let pressing: number | null = null;

  life.add(
    onKeyDown(rank, (event) => {
      if (isTyping(event.target) || actionForKey(event) !== "attack") return false;
      if (!event.repeat) keyTaken = press(null, "key");
      return keyTaken;
    }),
  );
  life.listen(window, "keyup", (event: KeyboardEvent) => isAttackKey(event) && release(null), true);
  life.listen(window, "blur", () => release(null));

  function pointerDown(event: PointerEvent): void {
    const hud = event.target instanceof Node && attackBtn.contains(event.target);
    const view = event.target === canvas && mouseBound(event, "attack");
    if (!(hud ? press(null, "hud") : view && press(event, "view"))) return;
    onHud = hud;
    pressing = event.pointerId;
    if (hud) event.preventDefault();
    if (exclusive) event.stopImmediatePropagation();
  }

  function leaveHud(): void {
    if (onHud) release(null);
    onHud = false;
  }

  function pointerUp(event: PointerEvent): void {
    // Another finger, such as the one that steers, may come and go.
    if (event.pointerType === "touch" && event.pointerId !== pressing) return;
    if (onHud) leaveHud();
    else if (event.type === "pointercancel") release(null);
    else if (mouseBound(event, "attack")) release(event);
  }

  life.listen(window, "pointerdown", pointerDown, exclusive);
  life.listen(window, "pointerup", pointerUp, true);
  life.listen(window, "pointercancel", pointerUp, true);
  life.listen(attackBtn, "pointerleave", leaveHud);
  // A finger that rests on the button must not open the browser's menu.
  life.listen(attackBtn, "contextmenu", (event: Event) => event.preventDefault());
}

/** Ctrl or Alt may have gone down, or up, since the key did. */
const isAttackKey = (event: KeyboardEvent): boolean =>
  ["", "Ctrl+", "Alt+", "Ctrl+Alt+"].some((held) => actionForKey(held + event.code) === "attack");
