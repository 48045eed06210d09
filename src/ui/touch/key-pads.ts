// Large keys on the screen for the missions whose scripts read the keyboard themselves.

import { isTouchUi } from "../../core/device";
import { type KeyPad, type Keys, keyPadOf } from "../input/key-pad-table";
import { bodyClasses } from "../kit/class-names";
import { makeButton, makeElement } from "../kit/elements";
import { showIf } from "../kit/show";
import { buzz } from "./buzz";
import type { TouchOptions } from "./types";
import { capturePointer } from "./view-gestures";

/** A key is shown while the script has asked about it within this time or, on a slow phone, these frames. */
const askedTime = 5000;
const askedFrames = 120;

export class KeyPads {
  private readonly root = makeElement("div");
  private readonly buttons = new Map<number, HTMLElement>();
  private shown: KeyPad | undefined;

  constructor(
    private readonly options: Pick<TouchOptions, "mission" | "screen">,
    private readonly endStick: () => void,
  ) {}

  update(): void {
    const { mission, screen } = this.options;
    const script = isTouchUi() && !screen.hidden ? mission()?.script : null;
    const spec = script ? keyPadOf(script) : undefined;
    if (spec !== this.shown) this.show(spec);
    for (const [code, button] of this.buttons)
      showIf(
        button.classList.contains("on") || script?.keys.askedWithin(code, askedTime, askedFrames) === true,
        button,
      );
  }

  private show(spec: KeyPad | undefined): void {
    const { root } = this;
    this.shown = spec;
    this.buttons.clear();
    document.body.classList.toggle("tmk-nopad", spec?.pad === false);
    document.body.classList.toggle("tmk-nostick", spec?.stick === false);
    document.body.classList.toggle(bodyClasses.withKeyPad, spec !== undefined && spec.kind !== "pair");
    if (!spec) {
      root.remove();
      return;
    }
    root.className = `tmk tmk-${spec.kind}`;
    root.replaceChildren(this.makeGroup("tmk-main", spec.keys));
    if (spec.menu) root.append(this.makeGroup("tmk-menu", spec.menu));
    document.body.append(root);
    if (!spec.stick) this.endStick();
  }

  private makeGroup(className: string, keys: Keys): HTMLElement {
    const group = makeElement("div", className);
    group.append(...keys.map(([label, code]) => this.makeKey(label, code)));
    return group;
  }

  private makeKey(label: string, code: number): HTMLElement {
    const button = makeButton("tmk-b", label);
    button.dataset["code"] = String(code);
    const hold = (down: boolean): void => {
      if (button.classList.contains("on") === down) return;
      button.classList.toggle("on", down);
      this.options.mission()?.script?.keys.hold(code, down);
    };
    button.addEventListener("pointerdown", (event) => {
      event.preventDefault();
      event.stopPropagation();
      capturePointer(button, event);
      hold(true);
      buzz(8);
    });
    for (const type of ["pointerup", "pointercancel", "lostpointercapture"])
      button.addEventListener(type, () => hold(false));
    this.buttons.set(code, button);
    return button;
  }
}
