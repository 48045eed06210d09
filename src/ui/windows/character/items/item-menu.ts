// The menu of one item: its tooltip, pinned beside the window, with everything that can be done with it.
import { realClock } from "../../../../core/clock";
import { Scope } from "../../../../core/scope";
import type { BagEntry } from "../../../../game/rules/items/items";
import { closeTitle } from "../../../kit/close-button";
import { makeElement } from "../../../kit/elements";
import { guiSound } from "../../../kit/gui-sound";
import { keyRanks, onKeyDown } from "../../../kit/key-stack";
import { tipLines, withQuantity } from "../../shared/item-lines";
import type { Panel, View } from "../panel";
import { textButton } from "../widgets";
import type { ItemCell } from "./cells";
import type { Discard } from "./discard";
import { bagRows, type MenuState, wornRows } from "./item-menu-rows";

interface OpenMenu {
  entry: BagEntry;
  /** Null while the item has no cell on the shown page. */
  cell: ItemCell | null;
  readonly worn: boolean;
  readonly scope: Scope;
}

export class ItemMenu implements MenuState {
  useCount = 1;
  barPage: number | null = null;
  private shown: OpenMenu | null = null;

  constructor(
    readonly panel: Panel,
    readonly discard: Discard,
  ) {}

  /** Gives a cell its menu. The open menu's item takes it along to the cell that it has after a redraw. */
  offer(cell: ItemCell, entry: BagEntry, worn: boolean): void {
    cell.itemMenu = () => this.open(cell, entry, worn);
    const { shown } = this;
    if (shown?.worn !== worn || shown.entry.code !== entry.code || !(worn || shown.entry.slot === entry.slot))
      return;
    Object.assign(shown, { cell, entry });
    cell.classList.add("tpin");
  }

  /** At the end of a redraw: shows the item as it is now, or closes when it is gone. */
  reopen({ tab }: View): void {
    const { shown } = this;
    if (!shown) return;
    const { slot, code } = shown.entry;
    const entry = shown.worn
      ? shown.cell?.isConnected && shown.entry
      : this.panel.ctx.game.bag.find((other) => other.slot === slot && other.code === code);
    if (!entry || tab === "recipe") this.close();
    else {
      shown.entry = entry;
      this.redraw();
    }
  }

  close(): void {
    const { shown } = this;
    if (!shown) return;
    this.shown = null;
    shown.scope.dispose();
    shown.cell?.classList.remove("tpin");
    this.panel.tips.hide();
  }

  redraw(): void {
    const { shown } = this;
    if (!shown) return;
    const { ctx, tips } = this.panel;
    const { entry } = shown;
    const close = textButton("×", () => this.close(), "ptclose");
    close.title = closeTitle();
    const why = shown.worn ? "" : ctx.whyUnusable(entry.code);
    const meta = entry.slot < 0 ? undefined : entry.meta;
    const actions = makeElement("div", "ptacts");
    actions.append(...(shown.worn ? wornRows : bagRows)(this, entry));
    tips.hold(
      shown.cell,
      [...withQuantity(tipLines(ctx, entry.code, meta, why), entry.qty), close, actions],
      true,
    );
  }

  private open(cell: ItemCell, entry: BagEntry, worn: boolean): void {
    if (this.discard.on) return;
    this.close();
    const scope = new Scope();
    const shown: OpenMenu = { cell, entry, worn, scope };
    this.shown = shown;
    this.useCount = 1;
    guiSound("tick", 0.5);
    const pressed = ({ target }: PointerEvent): void => {
      const isIn = (element: Element | null): boolean =>
        target instanceof Node && Boolean(element?.contains(target));
      if (isIn(this.panel.tips.root)) return;
      if (shown.cell && isIn(shown.cell)) shown.cell.menuClosedAt = realClock.now();
      this.close();
    };
    scope.listen(window, "pointerdown", pressed, true);
    scope.add(
      onKeyDown(keyRanks.card, ({ key }) => {
        if (key === "Escape") this.close();
        return key === "Escape";
      }),
    );
    cell.classList.add("tpin");
    this.redraw();
    if (document.activeElement === cell)
      this.panel.tips.root.querySelector<HTMLElement>(".ptbtn:enabled")?.focus();
  }
}
