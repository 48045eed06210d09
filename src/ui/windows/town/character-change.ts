// The change of character inside a mission: three faces, of which the mission's level or a cooldown may close some.
import { pageSeconds, realClock } from "../../../core/clock";
import { clamp } from "../../../core/numbers";
import { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { makeElement, makeImage } from "../../kit/elements";
import { keyRanks, onKeyDown } from "../../kit/key-stack";
import { skinImage } from "../../kit/skin";
import { type CharacterChoice, type CharacterFace, characterCell, characterTitle } from "./character-cells";

export interface ChangeSlot extends CharacterFace {
  /** The second of the page's clock until which it can't be changed to. */
  readonly altarUntil?: number;
}

export interface CharacterChangeOptions<Slot extends ChangeSlot> extends CharacterChoice<Slot> {
  readonly missionLv?: number;
  readonly chapter?: number;
  onClose?(): void;
}

export const ChangeState = { opening: 1, ready: 2, picked: 3, closing: 4, closed: 5 } as const;

/** Milliseconds. */
const slideTime = 1000;
const tickEvery = 250;

export class CharacterChangeOverlay<Slot extends ChangeSlot> {
  state: number = ChangeState.opening;
  private readonly root = makeElement("div", "changegui");
  private readonly cells: { slot: Slot; cell: HTMLElement; number: HTMLElement }[] = [];
  private readonly scope = new Scope();

  constructor(private readonly options: CharacterChangeOptions<Slot>) {
    const { root, scope } = this;
    const strip = makeElement("div", "altarchars changechars");
    strip.append(...options.slots.slice(0, 3).map((slot, i) => this.makeCell(slot, 32 + 81 * i)));
    root.append(makeImage(skinImage(`title/chapter${clamp(options.chapter ?? 1, 1, 12)}`), "chapter"), strip);
    document.body.append(root);
    document.body.classList.add("changing");
    const frame = requestAnimationFrame(() => root.classList.add("in"));
    const ready = realClock.setTimeout(() => {
      this.state = ChangeState.ready;
    }, slideTime);
    const ticking = realClock.setInterval(() => this.tick(), tickEvery);
    scope.add(() => {
      cancelAnimationFrame(frame);
      realClock.clearTimeout(ready);
      realClock.clearInterval(ticking);
    });
    scope.add(
      onKeyDown(keyRanks.window, ({ key }) => {
        if (key === "Escape") this.close();
        return key === "Escape";
      }),
    );
    this.tick();
  }

  private makeCell(slot: Slot, left: number): HTMLElement {
    const cell = characterCell(this.options, slot, left, () => {
      if (this.state !== ChangeState.ready || cell.classList.contains("off")) return;
      if (slot.cid === this.options.current) return this.close();
      this.state = ChangeState.picked;
      this.options.onPick(slot);
    });
    if (slot.empty) {
      cell.title = translate("ช่องว่าง");
      return cell;
    }
    const number = makeElement("b");
    cell.append(makeImage(skinImage("change/button_char_i"), "shut"), number);
    this.cells.push({ slot, cell, number });
    return cell;
  }

  tick(): void {
    const { missionLv: lv = 0 } = this.options;
    for (const { slot, cell, number } of this.cells) {
      const isLow = slot.level < lv;
      const wait = isLow ? 0 : Math.max(0, Math.ceil((slot.altarUntil ?? 0) - pageSeconds()));
      const why = isLow
        ? translate("  (ภารกิจนี้ต้อง Lv.{lv})", { lv })
        : wait > 0
          ? translate("  (อีก {wait} วินาที)", { wait })
          : "";
      cell.classList.toggle("off", why !== "");
      cell.title = characterTitle(slot) + why;
      number.textContent = wait > 0 ? String(wait) : "";
    }
  }

  close(): void {
    if (this.scope.disposed) return;
    this.state = ChangeState.closing;
    this.scope.dispose();
    this.root.classList.remove("in");
    document.body.classList.remove("changing");
    realClock.setTimeout(() => {
      this.root.remove();
      this.state = ChangeState.closed;
      this.options.onClose?.();
    }, slideTime);
  }
}
