// The item codes that the player has locked, as the server last told them.

import { Listeners } from "../../core/listeners";
import type { Undo } from "../../core/scope";
import { translate } from "../../core/text";
import { type BagEntry, emptyMeta } from "../../game/rules/items/items";
import type { GameSession } from "../session/session";
import { slotNow } from "../shown-stacks";

type LockSession = Pick<GameSession, "itemLock" | "settledBag" | "isBagSettled">;

/** Shown with locked items. */
export const lockedItemHelp = translate(
  "ล็อกอยู่: ใช้ ขาย ทิ้ง เทรด ส่งจดหมาย ลงประมูล หรือใช้เป็นวัตถุดิบไม่ได้ · ใส่ ย้าย และฝากคลังได้ · ของมีอายุยังหมดอายุตามปกติ",
);

export let lockedItemCodes: ReadonlySet<string> = new Set();
const listeners = new Listeners();

export const onItemLocksChanged = (fn: () => void): Undo => listeners.add(fn);

export function setLockedItemCodes(codes: Iterable<string>): void {
  lockedItemCodes = new Set(codes);
  listeners.call();
}

export async function loadItemLocks(session: LockSession): Promise<void> {
  setLockedItemCodes((await session.itemLock()).codes);
}

/** Locks or unlocks a stack; true when the server did it. */
async function setItemLock(session: LockSession, stack: BagEntry, locked: boolean): Promise<boolean> {
  const slot = await slotNow(session, stack);
  if (slot < 0) return false;
  const { ok, codes } = await session.itemLock(stack.code, locked, slot);
  setLockedItemCodes(codes);
  return ok;
}

/** Locks an unlocked stack or unlocks a locked one, and marks it so without waiting for the bag. False when that failed. */
export async function switchItemLock(session: LockSession, entry: BagEntry): Promise<boolean> {
  const locked = !isItemLocked(entry);
  const done = await setItemLock(session, entry, locked).catch(() => false);
  if (done) entry.meta = { ...(entry.meta ?? emptyMeta()), locked };
  return done;
}

/** Whether this very stack is locked: others with the same code may not be. */
export const isItemLocked = (item: BagEntry | null | undefined): boolean => item?.meta?.locked ?? false;
