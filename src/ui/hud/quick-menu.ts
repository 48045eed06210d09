// The quick menu at the side of the screen: a home button that opens a list of places to go.

import type { Undo } from "../../core/scope";
import { translate } from "../../core/text";
import { classNames } from "../kit/class-names";
import { makeButton, makeElement, makeImage } from "../kit/elements";
import { quickMenuIcon } from "../kit/icons";
import { keyRanks, onKeyDown } from "../kit/key-stack";
import type { HudHooks, QuickMenuEntry } from "./hud-records";

export class QuickMenu {
  readonly root = makeElement("div", classNames.quick);
  readonly list = makeElement("div", classNames.quickList);
  private readonly home = makeButton("qbtn");
  private readonly services = makeElement("div");
  private readonly releaseKeys: Undo;

  constructor(private readonly hooks: HudHooks) {
    this.home.append(quickMenuIcon(), makeElement("span", classNames.quickLabel, translate("เมนูลัด")));
    this.home.addEventListener("click", () => this.open(Boolean(this.list.hidden)));
    this.services.id = "services";
    this.root.append(this.home, this.list, this.services);
    this.root.hidden = true;
    this.open(false);
    this.releaseKeys = onKeyDown(keyRanks.list, (event) => {
      if (event.key !== "Escape" || !this.list.getClientRects().length) return false;
      this.open(false);
      return true;
    });
  }

  private open(open: boolean): void {
    this.list.hidden = !open;
    this.home.classList.toggle("on", open);
  }

  /** No entries: no quick menu. */
  set(entries: readonly QuickMenuEntry[] | null): void {
    this.root.hidden = !entries;
    this.open(false);
    if (!entries) return;
    this.list.replaceChildren(...entries.map((entry) => this.makeEntry(entry)));
    const services = entries.flatMap((entry) =>
      entry.button ? Object.assign(this.makeEntry(entry), { id: entry.button }) : [],
    );
    this.services.replaceChildren(...services);
  }

  private makeEntry(entry: QuickMenuEntry): HTMLButtonElement {
    const button = makeButton("qbtn");
    button.setAttribute("aria-label", entry.title);
    button.append(makeImage(entry.icon, entry.face ? "qface" : "qicon"));
    button.append(makeElement("span", classNames.quickLabel, entry.title));
    button.addEventListener("click", () => {
      this.open(false);
      this.hooks.onQuick?.(entry.key);
    });
    return button;
  }

  dispose(): void {
    this.releaseKeys();
  }
}
