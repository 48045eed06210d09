// An item's place in the window, whether it is worn, in the bag or in the recipe book.
import { type ItemMeta, itemIconUrl } from "../../../../game/rules/items/items";
import { makeImage } from "../../../kit/elements";
import { traceOf } from "../../shared/item-cell";
import { tipLines } from "../../shared/item-lines";
import type { Panel } from "../panel";
import { nameOf } from "./item-press";

/** The touch layer and the gamepad open a cell's menu through these. */
export interface ItemCell extends HTMLButtonElement {
  itemMenu?: () => void;
  /** When a press on the cell itself closed its menu, by the real clock. */
  menuClosedAt?: number;
}

/** Gives a cell its icon, its name and its tooltip. */
export function fillCell(
  { ctx, tips }: Panel,
  cell: ItemCell,
  code: string,
  meta: ItemMeta | null | undefined,
  extra: readonly string[],
): void {
  cell.ariaLabel = nameOf(ctx.game, code);
  cell.append(makeImage(itemIconUrl(code), "icon"));
  tips.attach(cell, () => tipLines(ctx, code, meta, extra.join("\n")));
}

/** Makes a cell answer a click, and look as if it did. */
export function onCellClick(cell: ItemCell, onClick: () => void): void {
  cell.classList.add("can");
  cell.addEventListener("click", onClick);
}

/** Tab has no reason to stop at a place that holds nothing. */
export function leaveEmpty(cell: ItemCell, kept?: string): void {
  cell.tabIndex = -1;
  cell.ariaHidden = "true";
  if (kept) cell.append(traceOf(kept));
}
