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

const talkBit = 1;
const targetBit = 2;

function bitOf(event: KeyboardEvent): number {
  const action = actionForKey(event);
  if (action === "talk") return talkBit;
  return action === "target" || event.code === "Space" ? targetBit : 0;
}

export class ReelInput {
  private keyHold = 0;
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

  readonly isHolding = (): boolean => this.keyHold !== 0 || this.ptrHold !== null;

  release(): void {
    this.keyHold = 0;
    this.ptrHold = null;
  }

  private keyDown(event: KeyboardEvent): boolean {
    const { options } = this;
    if (isTyping(event.target)) return false;
    const bit = bitOf(event);
    if (options.isIdle()) {
      if (bit !== talkBit || event.repeat || !options.isOffered()) return false;
    } else if (event.key === "Escape") {
      options.stop();
      return true;
    }
    if (bit === 0 || event.repeat) return bit !== 0;
    if (options.isHooked()) this.keyHold |= bit;
    options.press();
    return true;
  }

  private keyUp(event: KeyboardEvent): void {
    const bit = bitOf(event) & this.keyHold;
    if (bit === 0) return;
    this.keyHold &= ~bit;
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
