// The bag of an account: which places are open, and how things get in.
import { firstFreeBagSlot, slotsPerPage } from "../../../src/game/rules/items/bag-state";
import { isEquipmentCode } from "../../../src/game/rules/items/item-traits";
import { type BagEntry, emptyMeta, type ItemMeta } from "../../../src/game/rules/items/items";
import type { Account } from "../accounts/records";

const largestStack = 999;

const openSlots = (account: Account): number => account.bagPages * slotsPerPage;

/** The lowest free place on the open pages, or -1. */
export const freeSlot = ({ bag, bagPages }: Account): number => firstFreeBagSlot(bag, 0, bagPages);

/** The entry can take in more of this: nothing tells the pieces apart. */
function areAlike(entry: BagEntry, code: string, meta: ItemMeta | null): boolean {
  const one = entry.meta ?? emptyMeta();
  const other = meta ?? emptyMeta();
  const plain = ({ att, lv, mlv, owner, worn, sockets }: ItemMeta): boolean =>
    !att.some(Boolean) && lv === 0 && mlv === 0 && owner === 0 && !worn && sockets.length === 0;
  return (
    entry.code === code &&
    // Gear and pets lie one by one: each piece can be worn, forged and owned by itself.
    !isEquipmentCode(code) &&
    plain(one) &&
    plain(other) &&
    one.bound === other.bound &&
    one.expires === other.expires &&
    one.locked === other.locked
  );
}

/** Puts pieces into the bag, onto an equal stack first. False, and nothing changed, when they don't fit. */
export function addItem(account: Account, code: string, qty: number, meta: ItemMeta | null = null): boolean {
  const stack = account.bag.find((entry) => areAlike(entry, code, meta) && entry.qty + qty <= largestStack);
  if (stack) {
    stack.qty += qty;
    return true;
  }
  if (qty > largestStack) return false;
  const before = account.bag.length;
  const each = isEquipmentCode(code) ? 1 : qty;
  for (let left = qty; left > 0; left -= each) {
    const slot = freeSlot(account);
    if (slot < 0) {
      account.bag.length = before;
      return false;
    }
    account.bag.push({ code, qty: each, slot, meta: structuredClone(meta) });
  }
  return true;
}

/** The entry's meta, made when it has none yet. */
export function metaOf(entry: BagEntry): ItemMeta {
  entry.meta ??= emptyMeta();
  return entry.meta;
}

export const entryAt = (account: Account, slot: number): BagEntry | undefined =>
  account.bag.find((entry) => entry.slot === slot);

export const isOpenSlot = (account: Account, slot: number): boolean => slot >= 0 && slot < openSlots(account);

/** Takes pieces off a stack; an empty one leaves the bag. */
export function takePieces(account: Account, entry: BagEntry, qty: number): void {
  entry.qty -= qty;
  if (entry.qty <= 0) account.bag = account.bag.filter((other) => other !== entry);
}

/** How many pieces of one stack another one can take in. */
export const roomOnStack = (stack: BagEntry, { code, meta, qty }: BagEntry): number =>
  areAlike(stack, code, meta) ? Math.max(0, Math.min(qty, largestStack - stack.qty)) : 0;

/** The families in the order of a sorted bag: what is worn, what is used, what is kept. */
const familyOrder = "wacbtpofdsrmnk";
const byCode = new Intl.Collator("en", { numeric: true }).compare;

/** By family and code, equal stacks merged, from slot 0 without gaps. */
export function sortedStacks(entries: readonly BagEntry[]): BagEntry[] {
  const family = ({ code }: BagEntry): number => familyOrder.indexOf(code.charAt(0));
  const sorted: BagEntry[] = [];
  for (const entry of entries.toSorted(
    (a, b) => family(a) - family(b) || byCode(a.code, b.code) || a.slot - b.slot,
  )) {
    const rest = { ...entry, slot: sorted.length };
    for (const stack of sorted) {
      const moved = roomOnStack(stack, rest);
      stack.qty += moved;
      rest.qty -= moved;
    }
    if (rest.qty > 0) sorted.push(rest);
  }
  return sorted;
}
