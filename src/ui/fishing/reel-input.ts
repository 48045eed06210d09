// The angler's hands: the keys and the reel button that cast, pull and hold the reel.
import { actionForKey } from "../../core/bindings";
import type { Scope } from "../../core/scope";
import { isTyping, keyRanks, onKeyDown } from "../kit/key-stack";

export interface ReelOptions {
  readonly button: HTMLElement;
  isIdle(): boolean;
  /** While idle: the prompt offers a cast. */
  isOffered(): boolean;
  /** From the bite to the end of the fight a press takes hold of the reel. */
  isHooked(): boolean;
  press(): void;
  stop(): void;
}

/** The talk key does all that an angler does; the target key and the space bar only pull. */
function roleOf(event: KeyboardEvent): "talk" | "target" | null {
  const action = actionForKey(event);
  if (action === "talk") return "talk";
  return action === "target" || event.code === "Space" ? "target" : null;
}

export class ReelInput {
  /** By their codes: Ctrl or Alt may go down, or up, before the key does, and then it names another action. */
  private readonly heldKeys = new Set<string>();
  /** The pointer that holds the button. */
  private ptrHold: number | null = null;

  constructor(
    private readonly options: ReelOptions,
    scope: Scope,
  ) {
    const { button } = options;
    scope.add(onKeyDown(keyRanks.fishing, (event) => this.keyDown(event)));
    scope.listen(window, "keyup", (event: KeyboardEvent) => this.keyUp(event), true);
    scope.listen(window, "blur", () => this.release());
    scope.listen(document, "visibilitychange", () => this.release());
    scope.listen(button, "pointerdown", (event: PointerEvent) => this.pointerDown(event));
    for (const type of ["pointerup", "pointercancel", "lostpointercapture"])
      scope.listen(button, type, ({ pointerId }: PointerEvent) => {
        if (pointerId === this.ptrHold) this.ptrHold = null;
      });
    scope.listen(button, "contextmenu", (event: Event) => event.preventDefault());
  }

  readonly isHolding = (): boolean => this.heldKeys.size > 0 || this.ptrHold !== null;

  release(): void {
    this.heldKeys.clear();
    this.ptrHold = null;
  }

  private keyDown(event: KeyboardEvent): boolean {
    const { options } = this;
    if (isTyping(event.target)) return false;
    const role = roleOf(event);
    if (options.isIdle()) {
      if (role !== "talk" || event.repeat || !options.isOffered()) return false;
    } else if (event.key === "Escape") {
      options.stop();
      return true;
    }
    if (!role || event.repeat) return role !== null;
    if (options.isHooked()) this.heldKeys.add(event.code);
    options.press();
    return true;
  }

  private keyUp(event: KeyboardEvent): void {
    if (!this.heldKeys.delete(event.code)) return;
    event.preventDefault();
    event.stopPropagation();
  }

  private pointerDown(event: PointerEvent): void {
    const { options } = this;
    event.preventDefault();
    event.stopPropagation();
    if (!options.isHooked()) return;
    options.press();
    if (this.ptrHold !== null) return;
    this.ptrHold = event.pointerId;
    try {
      options.button.setPointerCapture(event.pointerId);
    } catch {
      // A pointer that has gone again can't be captured.
    }
  }
}
