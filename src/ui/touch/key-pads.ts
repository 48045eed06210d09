// Large keys on the screen for the missions whose scripts read the keyboard themselves.

import { englishOn, translate } from "../../core/text";
import { bodyClasses } from "../kit/class-names";
import { isTouchUi, makeButton, makeElement } from "../kit/elements";
import { showIf } from "../kit/show";
import { buzz } from "./buzz";
import type { TouchOptions } from "./types";
import { capturePointer } from "./view-gestures";

/** With the number by which scripts know the key. */
type Keys = readonly (readonly [label: string, code: number])[];

interface KeyPad {
  readonly kind: "pair" | "cross" | "lanes" | "menu";
  readonly pad: boolean;
  readonly stick: boolean;
  readonly keys: Keys;
  readonly menu?: Keys;
}

// biome-ignore format: a list
const menuKeys: Keys = [["↑", 273], ["↓", 274], [translate("ตกลง"), 13]];
const menuPad: KeyPad = { kind: "menu", pad: true, stick: true, keys: menuKeys };

// biome-ignore format: a mission a line
const miniGameKeyPads = new Map<number, KeyPad>([
  [601, { kind: "pair",  pad: false, stick: true,  keys: [[englishOn ? "Fire" : "ยิง", 323], [englishOn ? "Boost" : "บูสต์", 324]] }],
  [922, { kind: "cross", pad: false, stick: false, keys: [["↑", 273], ["←", 276], ["↓", 274], ["→", 275]] }],
  [961, { kind: "lanes", pad: false, stick: false, keys: [["A", 97], ["S", 115], ["D", 100]], menu: menuKeys }],
  [965, menuPad],
  [981, menuPad],
  [991, menuPad],
]);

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
    const spec = script ? miniGameKeyPads.get(Number(/^M(\d{3})/.exec(script.cls)?.[1])) : undefined;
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
