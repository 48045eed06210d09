// The one panel beside the character window: a tooltip under the pointer, or pinned as a menu.
import { isTouchUi } from "../../../core/device";
import { makeElement } from "../../kit/elements";
import type { TipLine } from "../shared/item-lines";
import { panelSize } from "./geometry";
import { placeKey } from "./widgets";
import "../shared/item-card.css";

const lowestTop = 804;
/** Screen pixels that a tall panel leaves free. */
const margin = 12;
/** Set by the touch layer on what a finger has picked: its tooltip stays when the finger is gone. */
const picked = "tpick";

/** The touch layer says when a finger means to read. */
const isFinger = (event: PointerEvent): boolean => event.pointerType === "touch" && isTouchUi();

const topOf = (anchor: HTMLElement): number => Number.parseFloat(anchor.style.top) || 0;

export class TipPanel {
  readonly root = makeElement("div", "ptip");
  /** While something stays in the panel, the pointer shows no tooltips. */
  held = false;
  private readonly linesOf = new WeakMap<Element, () => readonly TipLine[]>();
  /** The place of the control whose tooltip is shown. */
  private shownFor: string | null = null;

  constructor(private readonly window: HTMLElement) {
    this.root.hidden = true;
  }

  /** Gives a control its tooltip, for the pointer and for the keyboard. */
  attach(control: HTMLElement, lines: () => readonly TipLine[]): void {
    this.linesOf.set(control, lines);
    const show = (): void => {
      // What a finger picks takes the place of what stays: its button would stand under another's text.
      if (control.classList.contains(picked)) this.held = false;
      if (!this.held) this.show(control, lines());
    };
    const hide = (): void => {
      if (!this.held && control.isConnected && !control.classList.contains(picked)) this.hide();
    };
    control.addEventListener("pointerenter", (event) => {
      if (isFinger(event)) return;
      // A mouse with a button down is carrying something past.
      if (event.pointerType !== "mouse" || event.buttons === 0) show();
    });
    control.addEventListener("pointerleave", (event) => isFinger(event) || hide());
    control.addEventListener("focus", show);
    control.addEventListener("blur", hide);
  }

  show(anchor: HTMLElement, lines: readonly TipLine[]): void {
    this.fill(lines, false);
    this.shownFor = placeKey(anchor);
    this.fit(Math.min(topOf(anchor), lowestTop));
  }

  /** Shows the lines with what can be done under them, until `hide`. */
  hold(anchor: HTMLElement | null, lines: readonly TipLine[], pinned: boolean): void {
    const { root } = this;
    const { scrollTop } = root;
    const buttons = (): HTMLElement[] => [...root.querySelectorAll("button")];
    const focused = buttons().findIndex((button) => button.matches(":focus"));
    this.fill(lines, pinned);
    this.held = true;
    this.fit(anchor?.isConnected ? topOf(anchor) : 400);
    root.scrollTop = scrollTop;
    buttons()[focused]?.focus();
  }

  hide(): void {
    this.held = false;
    this.shownFor = null;
    this.root.hidden = true;
    this.root.classList.remove("pinned");
    this.root.style.maxHeight = "";
  }

  /** After a redraw the tooltip tells of what lies at its place now. */
  follow(controls: readonly HTMLElement[]): void {
    if (this.held || this.shownFor === null) return;
    const control = controls.find((other) => placeKey(other) === this.shownFor);
    const lines = control && this.linesOf.get(control);
    if (control && lines) this.show(control, lines());
    else this.hide();
  }

  private fill(lines: readonly TipLine[], pinned: boolean): void {
    const shown = lines.flatMap((line) => line || []);
    const title = shown.findIndex((line) => typeof line === "string");
    this.root.replaceChildren(
      ...shown.map((line, i) =>
        typeof line === "string" ? makeElement("div", i === title ? "tt" : "td", line) : line,
      ),
    );
    this.root.classList.toggle("pinned", pinned);
    this.root.hidden = false;
  }

  /** As near to that height as it can be without leaving the screen. */
  private fit(top: number): void {
    const { root } = this;
    const scale = this.window.getBoundingClientRect().height / panelSize.height || 1;
    root.style.maxHeight = "";
    if (root.offsetHeight * scale > innerHeight - margin)
      root.style.maxHeight = `${Math.floor((innerHeight - margin) / scale)}px`;
    const bottom = Math.min(panelSize.height, innerHeight / scale);
    root.style.top = `${Math.max(4, Math.min(top, bottom - root.offsetHeight - 8))}px`;
  }
}
