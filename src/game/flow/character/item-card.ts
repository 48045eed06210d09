// The card of an item in any window: its lines, its lock, and what the open window wants to do with it.
import { translate } from "../../../core/text";
import { isItemLocked, switchItemLock } from "../../../net/lists/item-locks";
import { nameOf } from "../../../ui/windows/character/items/item-press";
import { GameWindow } from "../../../ui/windows/shared/game-window";
import { type ItemCardOptions, type StackAction, showItemCard } from "../../../ui/windows/shared/item-card";
import { tipLines, withQuantity } from "../../../ui/windows/shared/item-lines";
import type { BagEntry } from "../../rules/items/items";
import type { Client } from "../client";
import { characterContext } from "./window-context";

/** The record is the item as its window knows it: a stack of the bag, of the storage box, a row of a shop. */
export function itemCardActions(
  client: Client,
  code: string,
  record: BagEntry | null,
  at: ItemCardOptions["at"] = null,
): void {
  const ctx = characterContext(client);
  const entry = client.game.bag.find((own) => own.slot === record?.slot && own.code === code);
  const stack = entry ?? record;
  const offered = stack && GameWindow.current?.stackAction?.(stack);
  const actions: StackAction[] = offered ? [{ ...offered, gold: true }] : [];
  if (entry) {
    const label = translate(isItemLocked(entry) ? "ปลดล็อก" : "ล็อกไอเทม");
    actions.push({ label, fn: () => void switchLock(client, entry) });
  }
  actions.push({ label: translate("ดูในสารานุกรม"), fn: () => ctx.onBook(code) });
  showItemCard({ lines: withQuantity(tipLines(ctx, code, stack?.meta), stack?.qty ?? 1), actions, at });
}

async function switchLock(client: Client, entry: BagEntry): Promise<void> {
  if (!(await switchItemLock(client.session, entry))) return;
  const name = nameOf(client.game, entry.code);
  client.chat?.system(translate(isItemLocked(entry) ? "ล็อก {name} แล้ว" : "ปลดล็อก {name} แล้ว", { name }));
  GameWindow.current?.render?.();
}
