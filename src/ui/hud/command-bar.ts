// The command bar: attack button, ten slots of one of three pages, menu buttons, auto play.
import { realClock } from "../../core/clock";
import { deviceInUse } from "../../core/device";
import { inputName, withOwnKey } from "../../core/input-names";
import { type TextKey, translate } from "../../core/text";
import { classNames } from "../kit/class-names";
import { makeButton, makeElement, makeImage, makeWordImage } from "../kit/elements";
import { setAttribute, setVariable, showIf, showSource, showText, showTitle } from "../kit/show";
import { skinImage } from "../kit/skin";
import type { CommandSlot, DraggedCommand, HudHooks, MenuKind } from "./hud-records";

const slotCount = 10;
const pageCount = 3;
const halfCount = 5;
/** A press that moves less is no drag. */
const dragStart = 8;
/** The dragged picture hangs on the pointer by its middle. */
const ghostOffset = 25;

/** Design pixels from the bar's left edge. */
const commandSlotLeft = (index: number): number => 176 + 67.2 * index;

const menus: readonly (readonly [kind: MenuKind, title: TextKey])[] = [
  ["item", "ไอเทม"],
  ["skill", "สกิล"],
  ["quest", "เควส"],
  ["network", "เครือข่าย"],
];

interface SlotParts {
  readonly emptyTitle: string;
  readonly icon: HTMLImageElement;
  readonly shade: HTMLElement;
  readonly seconds: HTMLElement;
  readonly bubble: HTMLImageElement;
  readonly count: HTMLElement;
}

export class CommandBar {
  readonly root = makeElement("div", classNames.commandBar);
  readonly attackBtn = makeButton(classNames.attack);
  readonly slots: readonly HTMLButtonElement[];
  readonly pageBtn = makeButton("pages");
  readonly menuBtns: Readonly<Record<MenuKind, HTMLButtonElement>>;
  readonly autoBtn = makeButton("autobtn", "AUTO");
  readonly autoGear = makeButton("autogear");
  readonly autoStat = makeElement("div", "autostat");
  page = 0;
  /** Five slots at a time, as on small touch screens. */
  five = false;
  half = 0;
  private readonly parts: readonly SlotParts[];
  private readonly pageImage = makeImage("");

  constructor(private readonly hooks: HudHooks) {
    this.attackBtn.title = translate("โจมตี");
    this.attackBtn.addEventListener("click", () => hooks.onAttack?.());
    const made = Array.from({ length: slotCount }, (_, i) => this.makeSlot(i));
    this.slots = made.map(([slot]) => slot);
    this.parts = made.map(([, parts]) => parts);
    this.pageBtn.append(this.pageImage);
    this.pageBtn.addEventListener("click", () => this.nextPage());
    this.menuBtns = Object.fromEntries(
      menus.map(([kind, title]) => [kind, this.makeMenuButton(kind, title)]),
    ) as Record<MenuKind, HTMLButtonElement>;
    this.autoBtn.addEventListener("click", () => hooks.onAuto?.());
    this.autoGear.title = translate("ตั้งค่าออโต้");
    this.autoGear.addEventListener("click", () => hooks.onAutoGear?.());
    this.root.append(this.attackBtn, ...this.slots, this.pageBtn, ...Object.values(this.menuBtns));
    this.root.append(this.autoBtn, this.autoGear, this.autoStat);
    this.renderSlots([]);
    this.showPage();
    this.setAuto(null);
    this.showKeys();
  }

  private makeSlot(index: number): [HTMLButtonElement, SlotParts] {
    const slot = makeButton(classNames.slot);
    slot.style.left = `${commandSlotLeft(index)}px`;
    const parts: SlotParts = {
      emptyTitle: translate("ช่องลัด {n}", { n: (index + 1) % slotCount }),
      icon: makeImage("", "ic"),
      shade: makeElement("span", "cd"),
      seconds: makeElement("span", "cdt"),
      bubble: makeImage(skinImage("icons/item_bubble"), "qb"),
      count: makeElement("span", "qty"),
    };
    slot.append(parts.icon, parts.shade, parts.seconds, parts.bubble, parts.count);
    slot.addEventListener("click", () => this.hooks.onSlot?.(index, this.slotIndex(index)));
    slot.addEventListener("contextmenu", (event) => event.preventDefault());
    slot.addEventListener("pointerdown", (event) => {
      if (event.button !== 2 || parts.icon.hidden) return;
      this.dragCommand(event, { icon: parts.icon.src, from: this.slotIndex(index) });
    });
    return [slot, parts];
  }

  private makeMenuButton(kind: MenuKind, title: TextKey): HTMLButtonElement {
    const button = makeButton(`${classNames.menuButton} ${kind}`);
    button.append(makeWordImage(skinImage(`gamewindow/commandbar/${kind}_h`), translate(title)));
    button.addEventListener("click", () => this.hooks.onMenu?.(kind));
    return button;
  }

  /** Writes the keys that are bound now into the menu buttons' titles, and a gamepad's buttons on the slots. */
  showKeys(): void {
    const device = deviceInUse();
    for (const [kind, title] of menus) showTitle(this.menuBtns[kind], withOwnKey(translate(title), kind));
    for (const [i, slot] of this.slots.entries())
      setAttribute(slot, "data-pad", device === "pad" ? (inputName(`cmd${i}`).split(" ")[0] ?? "") : "");
  }

  setPage(page: number, half = 0): void {
    this.page = page;
    this.half = this.five ? half : 0;
    this.showPage();
    this.hooks.onPage?.(this.page);
  }

  private showPage(): void {
    const number = this.page + 1;
    showIf(this.page > 0, this.pageImage);
    if (this.page > 0) showSource(this.pageImage, skinImage(`gamewindow/commandbar/tab${number}`));
    const range = this.half ? "6-0" : "1-5";
    this.pageBtn.title = this.five
      ? translate("ชุดคำสั่งถัดไป: 1-5 / 6-0 แล้วหน้าถัดไป (ตอนนี้หน้า {page}/3{part})", {
          page: number,
          part: ` ${range}`,
        })
      : translate("เปลี่ยนแถบช่องลัด ({page}/3)", { page: number });
    this.pageBtn.dataset["page"] = `${number}/${pageCount}${this.five ? `\n${range}` : ""}`;
  }

  nextPage(): void {
    if (this.five && this.half === 0) this.setPage(this.page, 1);
    else this.setPage((this.page + 1) % pageCount);
  }

  setFive(on: boolean): void {
    if (on === this.five) return;
    this.five = on;
    this.setPage(this.page);
  }

  /** The command slot (0 to 29) behind a slot button. */
  slotIndex(index: number): number {
    return this.page * slotCount + (this.five ? this.half * halfCount : 0) + index;
  }

  /** While picking, every slot glows because a command waits for a place. */
  renderSlots(records: readonly (CommandSlot | null | undefined)[], picking = false): void {
    this.parts.forEach((parts, i) => {
      const slot = this.slots[i];
      if (!slot) return;
      const record = records[i];
      const { wait = 0, left = 0, count = 0 } = record ?? {};
      showIf(Boolean(record), parts.icon);
      if (record) showSource(parts.icon, record.icon);
      showTitle(slot, record?.title || parts.emptyTitle);
      slot.classList.toggle("dim", Boolean(record?.dim));
      slot.classList.toggle("pick", picking);
      setVariable(parts.shade, "--w", `${wait * 100}%`);
      showText(parts.seconds, left > 0 ? String(Math.ceil(left)) : "");
      showIf(count > 1, parts.bubble, parts.count);
      showText(parts.count, count > 1 ? String(count) : "");
    });
  }

  /** The slot button under the pointer, or -1. */
  slotAt(event: MouseEvent): number {
    return this.slots.findIndex((slot) => {
      const { width, left, right, top, bottom } = slot.getBoundingClientRect();
      const { clientX: x, clientY: y } = event;
      return width > 0 && x >= left && x <= right && y >= top && y <= bottom;
    });
  }

  /** Lets the player carry a command to a slot, or off the bar when it comes from there. */
  dragCommand(press: PointerEvent, { icon, value = null, from = null }: DraggedCommand): void {
    const ghost = makeImage(icon, "dragghost");
    const drag = new AbortController();
    const { signal } = drag;
    const mark = (over: number): void => {
      this.slots.forEach((slot, i) => {
        slot.classList.toggle("over", i === over);
      });
    };
    const move = (event: PointerEvent): void => {
      if (event.pointerId !== press.pointerId) return;
      const far = Math.hypot(event.clientX - press.clientX, event.clientY - press.clientY) >= dragStart;
      if (!ghost.isConnected && !far) return;
      if (!ghost.isConnected) {
        document.body.append(ghost);
        swallowContextMenu(signal);
      }
      ghost.style.left = `${event.clientX - ghostOffset}px`;
      ghost.style.top = `${event.clientY - ghostOffset}px`;
      mark(this.slotAt(event));
    };
    const end = (event: PointerEvent): void => {
      if (event.pointerId !== press.pointerId) return;
      drag.abort();
      mark(-1);
      if (!ghost.isConnected) return;
      ghost.remove();
      if (event.type === "pointercancel") return;
      const over = this.slotAt(event);
      if (over >= 0) this.hooks.onCommandDrop?.(value, from, this.slotIndex(over));
      else if (from !== null) this.hooks.onCommandOff?.(from);
    };
    window.addEventListener("pointermove", move, { signal });
    window.addEventListener("pointerup", end, { signal });
    window.addEventListener("pointercancel", end, { signal });
  }

  setActiveMenu(kind: MenuKind | null): void {
    for (const [menu] of menus) this.menuBtns[menu].classList.toggle("on", menu === kind);
  }

  /** Null where there is no auto play; a reason means that it waits. */
  setAuto(state: boolean | null, reason: string | null = null): void {
    const offered = state !== null;
    showIf(offered, this.autoBtn, this.autoGear);
    this.autoBtn.classList.toggle("on", state === true && !reason);
    this.autoBtn.classList.toggle("paused", state === true && Boolean(reason));
    let title = translate("ออโต้ (เฉพาะภารกิจ PvE)");
    if (state) {
      title = reason
        ? translate("ออโต้หยุดชั่วคราว: {why} (กดเพื่อทำต่อ)", { why: reason })
        : translate("ออโต้เปิดอยู่ (กดเพื่อปิด)");
    }
    showTitle(this.autoBtn, title);
    if (!state) this.setAutoStatus("");
  }

  setAutoStatus(text: string, kind: "" | "wait" | "pause" = ""): void {
    showText(this.autoStat, text);
    showTitle(this.autoStat, text);
    showIf(text !== "" && !this.autoBtn.hidden, this.autoStat);
    this.autoStat.classList.toggle("wait", kind === "wait");
    this.autoStat.classList.toggle("pause", kind === "pause");
  }
}

/** Letting go of the right button would open the browser's menu. Some systems never send one, so the wait ends with the drag. */
function swallowContextMenu(dragging: AbortSignal): void {
  const done = new AbortController();
  const swallow = (event: Event): void => {
    event.preventDefault();
    event.stopPropagation();
    done.abort();
  };
  window.addEventListener("contextmenu", swallow, { capture: true, signal: done.signal });
  dragging.addEventListener("abort", () => realClock.setTimeout(() => done.abort(), 300));
}
