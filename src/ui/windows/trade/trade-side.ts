// One side of a trade as it is shown: whose it is, five cells, the Gil, and a plaque with its state.
import { pageClock } from "../../../core/clock";
import { translate } from "../../../core/text";
import { makeElement } from "../../kit/elements";

const pickStateLabels = [translate("กำลังเลือก"), translate("ล็อกแล้ว"), translate("ยืนยันแล้ว")];

/** Milliseconds. */
const flashTime = 1200;
const popTime = 450;

/** Lets an effect that began a moment ago go on where it was. */
function resume(element: HTMLElement, className: string, since: number, lasts: number): HTMLElement {
  const age = pageClock.now() - since;
  if (age >= lasts) return element;
  element.classList.add(className);
  element.style.setProperty("--td", `${-age}ms`);
  return element;
}

export const flashed = (element: HTMLElement, since: number): HTMLElement =>
  resume(element, "tr-flash", since, flashTime);

export class TradeSide {
  readonly root = makeElement("section");
  readonly panel = makeElement("div", "tr-panel");
  readonly cells = makeElement("div", "tr-cells");
  /** Holds the amount, or the field for it. */
  readonly gold = makeElement("span");
  private readonly label = makeElement("span");
  private plaque = makeElement("div");
  private state = 0;
  private popAt = Number.NEGATIVE_INFINITY;

  constructor(title: string) {
    const tab = makeElement("div", "tr-tab");
    const money = makeElement("label", "tr-gold");
    tab.append(makeElement("b", null, title), this.label);
    money.append(this.gold, "Gil");
    this.panel.append(this.cells, money, this.plaque);
    this.root.append(tab, this.panel);
  }

  showState(state: number): void {
    if (state !== this.state) this.popAt = pageClock.now();
    this.state = state;
    this.root.className = `tr-side tr-s${state}`;
    this.label.textContent = pickStateLabels[state];
    const plaque = makeElement("div", "tr-plaque", pickStateLabels[state]);
    this.plaque.replaceWith(resume(plaque, "tr-pop", this.popAt, popTime));
    this.plaque = plaque;
  }
}
