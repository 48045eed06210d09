// A finger can't hover. In the character window its first tap shows what a cell is, and a second one acts.
import { realClock } from "../../core/clock";
import { isTouchUi } from "../../core/device";
import { englishOn, translate } from "../../core/text";
import { makeButton, makeElement } from "../kit/elements";
import type { ItemCell } from "../windows/character/items/cells";
import { isTap, spendTap } from "./taps";
import { fakeHover } from "./window-gestures";

const cells = ".sidepanel .bcell:not(.rcell):not(.dpick), .sidepanel .eq";
/** The tap that closes an item's menu doesn't open it again. */
const reopenGuard = 700;
const tipMargin = 6;

const tooltip = (): HTMLElement | null => document.querySelector("#sidepanel .ptip");
const isUsable = (element: Element): boolean =>
  element.matches(".can") || element.querySelector("img.up") !== null;

function pickTarget(target: EventTarget | null): ItemCell | null {
  if (!(target instanceof Element)) return null;
  const cell = target.closest<ItemCell>(cells);
  if (cell) return cell.matches(".can") || cell.querySelector("img") ? cell : null;
  const skill = target.closest<ItemCell>(".sidepanel button.skill");
  return skill?.querySelector("img.up") ? skill : null;
}

/** What a tooltip says that a click would do. */
export function actionLabel(lines: readonly string[]): string {
  const hint = englishOn
    ? /(?:(?:คลิก(?:ขวา)?|แตะ)เพื่อ|(?:click|tap) to)([^(\n]*)/i
    : /(?:คลิก(?:ขวา)?|แตะ)เพื่อ([^(\n]*)/;
  const label = hint.exec(lines.join("\n"))?.[1]?.trim();
  return label ? label.charAt(0).toUpperCase() + label.slice(1) : translate("ใช้");
}

function keepOnScreen(tip: HTMLElement): void {
  const panel = tip.parentElement;
  // Without a place, as while the HUD is hidden, it would be moved for ever.
  if (!isTouchUi() || !panel || tip.getClientRects().length === 0) return;
  const scale = panel.getBoundingClientRect().height / panel.offsetHeight || 1;
  const { top, bottom } = tip.getBoundingClientRect();
  const over = bottom - (innerHeight - tipMargin);
  const shift = over > 0 ? -Math.min(over, Math.max(0, top - tipMargin)) : Math.max(0, tipMargin - top);
  if (Math.abs(shift) >= 1) tip.style.top = `${(Number.parseFloat(tip.style.top) || 0) + shift / scale}px`;
}

export class WindowPicks {
  private picked: HTMLElement | null = null;
  private actionRow: HTMLElement | null = null;
  private watched: HTMLElement | null = null;

  constructor(private readonly hideTip: () => void) {
    addEventListener("pointerdown", (event) => this.down(event), true);
    addEventListener("click", (event) => this.click(event), true);
  }

  private down({ target }: PointerEvent): void {
    const tip = tooltip();
    if (tip && tip !== this.watched) {
      this.watched = tip;
      const changes = { attributeFilter: ["hidden", "style"], childList: true };
      new MutationObserver(() => keepOnScreen(tip)).observe(tip, changes);
    }
    if (
      !this.picked ||
      !(target instanceof Element) ||
      this.picked.contains(target) ||
      target.closest(".ptip")
    )
      return;
    this.unpick();
    this.hideTip();
  }

  private click(event: MouseEvent): void {
    if (!isTouchUi() || !isTap(event)) return;
    const target = pickTarget(event.target);
    if (!target) return;
    const again = target === this.picked;
    this.unpick();
    if (again && !target.itemMenu) {
      realClock.setTimeout(() => this.picked || this.hideTip(), 0);
      return;
    }
    event.stopPropagation();
    event.preventDefault();
    if (!target.itemMenu) this.pick(target);
    else if (realClock.now() - (target.menuClosedAt ?? Number.NEGATIVE_INFINITY) >= reopenGuard)
      target.itemMenu();
  }

  private pick(element: HTMLElement): void {
    this.picked = element;
    element.classList.add("tpick");
    fakeHover(element, true);
    const tip = tooltip();
    if (!tip || tip.hidden || !isUsable(element)) return;
    const lines = [...tip.querySelectorAll<HTMLElement>(".td")];
    const button = makeButton("wbtn tact", actionLabel(lines.map(({ textContent }) => textContent)));
    // What a click would do, the button says now.
    for (const line of lines) line.hidden = /^(?:คลิก|แตะ|(?:click|tap) to)[^\n]*$/i.test(line.textContent);
    button.addEventListener("pointerup", (event) => {
      event.stopPropagation();
      this.unpick();
      this.hideTip();
      if (element.isConnected) element.click();
      spendTap();
    });
    this.actionRow = tip.appendChild(makeElement("div", "tbtns"));
    this.actionRow.append(button);
  }

  private unpick(): void {
    this.picked?.classList.remove("tpick");
    this.actionRow?.remove();
    this.picked = this.actionRow = null;
  }
}
