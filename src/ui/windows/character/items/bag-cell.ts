// A filled cell of the bag: its marks, and what its tooltip says that a click will do.
import { deviceInUse } from "../../../../core/device";
import { type TextKey, translate } from "../../../../core/text";
import { isEquipmentCode } from "../../../../game/rules/items/item-traits";
import type { BagEntry } from "../../../../game/rules/items/items";
import { isItemLocked } from "../../../../net/lists/item-locks";
import { isLootKept, isLootSkipped } from "../../../../net/lists/loot-filter";
import { makeElement, makeImage } from "../../../kit/elements";
import { skinImage } from "../../../kit/skin";
import type { Panel } from "../panel";
import { fillCell, type ItemCell, onCellClick } from "./cells";
import { type ItemRole, itemRole, pressItem } from "./item-press";

const clickHints: Readonly<Record<NonNullable<ItemRole["action"]>, TextKey>> = {
  wear: "คลิกเพื่อสวมใส่",
  learn: "คลิกเพื่อเรียนสูตร (เก็บไว้ในหน้า Recipe)",
  ride: "คลิกเพื่อขี่",
  use: "คลิกเพื่อใช้",
};

function lootNote(code: string): string {
  if (isLootSkipped(code)) return translate("ออโต้: ไม่เก็บไอเทมนี้ (รายการไม่เก็บ)");
  return isLootKept(code) ? translate("ออโต้: บอทเก็บไอเทมนี้") : "";
}

/** A cell outside the two modes: a click wears or uses its item. */
export function usableCell(panel: Panel, cell: ItemCell, entry: BagEntry): void {
  const { ctx } = panel;
  const { code, meta } = entry;
  const { action, why } = itemRole(ctx.game, code);
  const ridden = action === "ride" && ctx.mount() === code;
  const hint = action && translate(ridden ? "คลิกเพื่อลงจากพาหนะ" : clickHints[action]);
  fillCell(panel, cell, code, meta, [
    ctx.whyUnusable(code) || (hint ?? why),
    lootNote(code),
    deviceInUse() === "fingers" ? "" : translate("คลิกขวา: เมนูไอเทม (ล็อก ใช้หลายชิ้น วางบนแถบ ทิ้ง ...)"),
  ]);
  cell.classList.toggle("on", ridden);
  cell.classList.toggle("dim", why !== "");
  if (action) onCellClick(cell, () => pressItem(ctx, entry));
}

/** The small signs in the corners. */
export function markCell(cell: ItemCell, entry: BagEntry, cid: number): void {
  const { code, qty, meta } = entry;
  const owner = meta?.owner ?? 0;
  if (qty > 1)
    cell.append(makeImage(skinImage("icons/item_bubble"), "badge"), makeElement("span", "qty", qty));
  else if (isEquipmentCode(code) && owner !== cid)
    cell.append(makeImage(owner === 0 ? skinImage("icons/item_new") : skinImage("icons/item_used"), "badge"));
  if (isItemLocked(entry)) cell.append(makeImage(skinImage("icons/item_locked"), "lk"));
  if (isLootSkipped(code)) cell.append(makeElement("span", "loot skip"));
  else if (isLootKept(code)) cell.append(makeElement("span", "loot keep"));
}
