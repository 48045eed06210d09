// The bag's items that can be used here, each with one tap.
import { realClock } from "../../core/clock";
import { translate } from "../../core/text";
import { actionButton, makeElement, makeImage } from "../kit/elements";
import { showIf, showText, showTitle } from "../kit/show";
import { closeLayer, openLayer } from "./layers";
import type { PlayOptions, QuickItem } from "./types";

type SheetOptions = Pick<PlayOptions, "quickItems" | "useQuick"> & {
  readonly hud: Pick<PlayOptions["hud"], "gameMessage">;
};

const refreshEvery = 500;

const signatureOf = (items: readonly QuickItem[]): string =>
  items.map(({ key, name, icon, count }) => `${key}:${name}:${icon}:${count}`).join();

export const closeQuickItemSheet = (): boolean => closeLayer("tqi");

function makeItemButton({ key, name, icon, count }: QuickItem, onTap: () => void): HTMLElement {
  const button = actionButton("", onTap, "tqi-i");
  button.dataset["key"] = String(key);
  button.append(makeImage(icon), makeElement("span", "tqi-n", name));
  if (count > 1) button.append(makeElement("span", "tqi-c", count));
  button.append(makeElement("span", "tqi-t"));
  return button;
}

function showWait(button: HTMLElement, { name, left }: QuickItem): void {
  const seconds = Math.ceil(left);
  const waits = seconds > 0;
  button.classList.toggle("wait", waits);
  showTitle(button, waits ? translate("{name} (อีก {left} วินาที)", { name, left: seconds }) : name);
  const badge = button.querySelector<HTMLElement>(".tqi-t");
  if (!badge) return;
  showIf(waits, badge);
  showText(badge, waits ? String(seconds) : "");
}

/** Closes the sheet when it is open. */
export function QuickItemSheet({ quickItems, useQuick, hud }: SheetOptions, parent = document.body): void {
  if (closeQuickItemSheet()) return;
  const grid = makeElement("div", "tqi-grid");
  let signature: string | null = null;
  let buttons: HTMLElement[] = [];

  function tap({ key, name, icon }: QuickItem): void {
    // The bag may have been sorted since the sheet was drawn.
    const item = quickItems().find((now) => now.key === key && now.name === name && now.icon === icon);
    if (!item) render();
    else if (item.left > 0) hud.gameMessage(translate("ยังใช้ไม่ได้ (รออีกสักครู่)"));
    else {
      closeQuickItemSheet();
      useQuick(key);
    }
  }

  /** Buttons that are made anew lose the tap that is on them, so they stay while only the waits change. */
  function render(): void {
    const items = quickItems();
    if (signatureOf(items) !== signature) {
      signature = signatureOf(items);
      buttons = items.map((item) => makeItemButton(item, () => tap(item)));
      grid.replaceChildren(...buttons);
      if (items.length === 0) grid.append(makeElement("p", "tqi-none", translate("ไม่มีไอเทมที่ใช้ได้")));
    }
    for (const [i, item] of items.entries()) if (buttons[i]) showWait(buttons[i], item);
  }

  const card = makeElement("div", "tqi-card");
  card.append(makeElement("div", "tqi-title", translate("ใช้ไอเทม")), grid);
  render();
  const timer = realClock.setInterval(render, refreshEvery);
  openLayer("tqi", parent, card).add(() => realClock.clearInterval(timer));
}
