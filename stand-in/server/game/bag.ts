// The bag of an account: which places are open, and how things get in.
import { type BagEntry, emptyMeta, type ItemMeta } from "../../../src/game/rules/items/items";
import { type Account, slotsPerPage } from "../accounts/records";

const largestStack = 999;

const openSlots = (account: Account): number => account.bagPages * slotsPerPage;

/** The lowest free place on the open pages, or -1. */
export function freeSlot(account: Account): number {
  const taken = new Set(account.bag.map(({ slot }) => slot));
  for (let slot = 0; slot < openSlots(account); slot++) if (!taken.has(slot)) return slot;
  return -1;
}

/** Gear and pets lie one by one: each piece can be worn, forged and owned by itself. */
const isSinglePiece = (code: string): boolean => /^[wacbtp]_/.test(code);

/** The entry can take in more of this: nothing tells the pieces apart. */
function areAlike(entry: BagEntry, code: string, meta: ItemMeta | null): boolean {
  const one = entry.meta ?? emptyMeta();
  const other = meta ?? emptyMeta();
  const plain = ({ att, lv, mlv, owner, worn, sockets }: ItemMeta): boolean =>
    !att.some(Boolean) && lv === 0 && mlv === 0 && owner === 0 && !worn && sockets.length === 0;
  return (
    entry.code === code &&
    !isSinglePiece(code) &&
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
  const slot = freeSlot(account);
  if (slot < 0 || qty > largestStack) return false;
  account.bag.push({ code, qty, slot, meta });
  return true;
}

/** The entry's meta, made when it has none yet. */
export function metaOf(entry: BagEntry): ItemMeta {
  entry.meta ??= emptyMeta();
  return entry.meta;
}
