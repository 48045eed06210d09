// How an item looks inside a window, and the one menu that a right click on it opens.
import { englishOn } from "../../../core/text";
import { type BagEntry, itemIconUrl } from "../../../game/rules/items/items";
import type { ItemRecord } from "../../../game/rules/static-data";
import { isItemLocked } from "../../../net/lists/item-locks";
import { menuPressHint, onMenuPress } from "../../input/menu-press";
import { makeButton, makeElement, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import { attachPetTooltip } from "./pet-tips";
import "./item-cell.css";

export type ItemMenuHandler = (
  code: string,
  entry: BagEntry | null,
  event: MouseEvent | PointerEvent | null,
) => void;

let itemMenuHandler: ItemMenuHandler | null = null;

export function setItemMenuHandler(handler: ItemMenuHandler): void {
  itemMenuHandler = handler;
}

export function openItemMenu(
  code: string,
  entry: BagEntry | null = null,
  event: MouseEvent | PointerEvent | null = null,
): void {
  itemMenuHandler?.(code, entry, event);
}

/** What is worn keeps its place in the bag, which isn't free. */
export function traceOf(code: string): HTMLElement {
  const trace = makeElement("span", "kept");
  trace.style.backgroundImage = `url("${itemIconUrl(code)}")`;
  return trace;
}

/** A button that explains why it is off. An empty reason only switches it off. */
export function makeReasonButton(
  className: string | null,
  label: string,
  reason?: string | null,
): HTMLButtonElement {
  const button = makeButton(className, label);
  if (reason === undefined || reason === null) return button;
  button.disabled = true;
  button.classList.add("why");
  if (reason) {
    button.title = reason;
    button.append(makeElement("small", "whyline", reason));
  }
  return button;
}

function cellTitle(code: string, info: ItemRecord | null | undefined): string {
  if (!info?.name) return code;
  const description = (englishOn && info.des_en) || info.des_th;
  return description ? `${info.name}\n${description}` : info.name;
}

/** An item's icon with its number and its lock. */
export function itemIconCell(
  code: string,
  quantity: number,
  info?: ItemRecord | null,
  entry?: BagEntry | null,
): HTMLElement {
  const cell = makeElement("div", "cell");
  const icon = makeImage("");
  icon.loading = "lazy";
  icon.src = itemIconUrl(code);
  cell.append(icon);
  if (quantity > 1) cell.append(makeElement("span", "qty", quantity));
  if (isItemLocked(entry)) cell.append(makeImage(skinImage("icons/item_locked"), "lk"));
  cell.title = cellTitle(code, info);
  if (itemMenuHandler) {
    cell.title += menuPressHint("\n(คลิกขวา: รายละเอียดและเมนูไอเทม)", "\n(กดค้าง: รายละเอียดและเมนูไอเทม)");
    onMenuPress(cell, (event) => openItemMenu(code, entry, event));
  }
  return attachPetTooltip(cell, code);
}
