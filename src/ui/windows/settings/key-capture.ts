// Records the next key or mouse button as a binding, or as the hotkey of a gear set.
import { keyCode, keyLabel } from "../../../core/bindings";
import { EmoteKeys, ToggleKeys } from "../../../core/key-tables";
import { type GearSet, Settings, saveSettings } from "../../../core/settings";
import { makeElement } from "../../kit/elements";
import type { Line } from "./context";
import { control } from "./rows";

/** One of an action's two boxes, or "gear" and a set. */
type Binding = readonly [action: string, index: number];

const singleKeyActions: ReadonlySet<string> = new Set(
  "forward back left right still turnLeft turnRight".split(" "),
);
const longLabel = 8;

const isFixedKey = (code: string): boolean =>
  EmoteKeys.some(([key]) => code === `Alt+${key}`) || ToggleKeys.some(([key]) => code === `Ctrl+${key}`);

export class KeyCapture {
  /** The box that waits for a key. */
  binding: Binding | null = null;
  /** What the page's foot says in place of its usual help. */
  status: Line | null = null;
  /** A modifier that is let go before any other key comes is bound by itself. */
  private modDown = "";

  constructor(
    private readonly gearSets: () => readonly GearSet[],
    private readonly render: () => void,
  ) {}

  /** A box that shows a binding, and waits for a new one when it is pressed. */
  box(binding: Binding, name: string, code: string, unset = "-"): HTMLButtonElement {
    const waits = this.binding?.join() === binding.join();
    const text = waits ? "..." : code ? keyLabel(code) : unset;
    const box = control("smkey", text, binding.join(), () => {
      this.cancel();
      this.binding = binding;
      this.render();
    });
    box.classList.toggle("wait", waits);
    box.classList.toggle("mouse", code.startsWith("Mouse"));
    box.classList.toggle("long", text.length > longLabel);
    box.setAttribute("aria-label", `${name}: ${text}`);
    return box;
  }

  cancel(): void {
    this.binding = null;
    this.status = null;
    this.modDown = "";
  }

  /** While a box waits it takes every key. A binding code counts as pressed. */
  captureKey(input: KeyboardEvent | string): boolean {
    if (!this.binding) return false;
    const code = typeof input === "string" ? input : input.code;
    if (typeof input !== "string" && input.type === "keyup") {
      if (code === this.modDown) this.bindTo(code);
    } else if (code === "Escape") {
      this.cancel();
      this.render();
    } else if (/^(Control|Alt|Shift)/.test(code)) this.modDown = code;
    else this.bindTo(code === "Backspace" ? "" : keyCode(input));
    return true;
  }

  bindTo(code: string): void {
    if (!this.binding) return;
    const [action, index] = this.binding;
    this.cancel();
    const isChord = code.includes("+") && singleKeyActions.has(action);
    if (isFixedKey(code) || isChord) {
      const why = isFixedKey(code) ? " is a fixed key" : ": movement takes a single key";
      this.status = [makeElement("b", null, keyLabel(code)), why];
      this.render();
      return;
    }
    // A key does one thing.
    for (const [name, codes] of Object.entries(Settings.keys))
      Settings.keys[name] = [0, 1].map((i) =>
        name === action && i === index ? code : codes[i] === code ? "" : (codes[i] ?? ""),
      );
    for (const [i, set] of this.gearSets().entries()) {
      if (action === "gear" && i === index) set.key = code;
      else if (set.key === code) set.key = "";
    }
    saveSettings();
  }
}

/** The help of both pages that have such boxes. */
export const pressHelp = (start: string): Line => [start, makeElement("b", null, "Ctrl / Alt + key")];
