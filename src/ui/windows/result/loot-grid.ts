// Draws the loot: the open cells, the row of what the player has taken, and the two lines that tell him what to do.
import { translate } from "../../../core/text";
import { itemIconUrl } from "../../../game/rules/items/items";
import { mostPicks } from "../../../game/rules/mission-result";
import { isLootSkipped } from "../../../net/lists/loot-filter";
import { makeButton, makeElement, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import { moved, placeAt, placedText } from "../shared/placing";
import { lootGrid, resultPlaces as places, resultSteps } from "./geometry";
import type { Loot, LootCell } from "./loot";

export interface LootView {
  readonly loot: Loot;
  nameOf(code: string): string;
  /** Null when the bag can't be counted. */
  freeSlots(): number | null;
  readonly pick: ((cell: LootCell) => void) | null;
}

function showItem<T extends HTMLElement>(holder: T, { code, qty }: LootCell, name: string): T {
  holder.title = name;
  holder.append(makeImage(itemIconUrl(code), "icon"));
  if (qty > 1)
    holder.append(
      makeImage(skinImage("icons/item_bubble"), "bubble"),
      makeElement("span", qty > 99 ? "qty many" : "qty", qty),
    );
  return holder;
}

function drawCell({ loot, nameOf, pick }: LootView, cell: LootCell): HTMLElement {
  const button = makeButton("rw-cell");
  const name = nameOf(cell.code);
  const isReserved = loot.isReserved(cell);
  button.dataset["key"] = `cell${cell.index}`;
  if (isReserved) {
    button.title = "unknown";
    button.append(makeImage(skinImage("complete/randomitem"), "icon"));
  } else if (isLootSkipped(cell.code)) {
    showItem(button, cell, translate("{name} (รายการไม่เก็บของออโต้)", { name })).classList.add("rw-skip");
  } else showItem(button, cell, name);
  if (!isReserved && loot.canPick && pick) {
    button.append(makeImage(skinImage("complete/button_reward_h"), "over"));
    button.addEventListener("click", () => pick(cell));
  } else {
    // Not `disabled`: a key or a pad would lose its place in the grid at every pause.
    button.setAttribute("aria-disabled", "true");
    button.append(makeImage(skinImage("complete/button_reward_i"), "off"));
  }
  const [column, row] = [cell.index % lootGrid.columns, Math.floor(cell.index / lootGrid.columns)];
  return placeAt(button, moved(places.cell, column * resultSteps.cell, row * resultSteps.cell));
}

function hintOf(loot: Loot): string {
  if (loot.isFull) return translate("เก็บครบ 7 ชิ้นแล้ว");
  if (loot.open.length === 0) return "";
  if (!loot.canPick) return translate("รอสักครู่...");
  return translate("คลิกไอเทมเพื่อเก็บ");
}

function bagLine({ loot, freeSlots }: LootView): HTMLElement[] {
  const free = freeSlots();
  const wanted = Math.min(mostPicks - loot.mine.length, loot.open.length);
  if (free === null || wanted <= 0) return [];
  const text =
    free <= 0 ? translate("กระเป๋าเต็ม! ทิ้ง / ขายของก่อน") : translate("กระเป๋าว่าง {free} ช่อง", { free });
  return [placedText(text, places.bagLine, free < wanted ? "rw-bag low" : "rw-bag")];
}

export const drawLoot = (view: LootView): HTMLElement[] => [
  ...view.loot.open.map((cell) => drawCell(view, cell)),
  ...view.loot.mine.map((cell, i) =>
    placeAt(
      showItem(makeElement("div", "rw-cell mine"), cell, view.nameOf(cell.code)),
      moved(places.takenCell, i * resultSteps.cell, 0),
    ),
  ),
  placedText(hintOf(view.loot), places.hint, "rw-hint"),
  ...bagLine(view),
];
