// The players whom the player has blocked, as the server last told them.

import { Listeners } from "../../core/listeners";
import type { Undo } from "../../core/scope";
import { refusalTexts } from "../../core/text";
import { refusals, subs } from "../codes";
import type { GameSession } from "../session/session";

type BlockSession = Pick<GameSession, "block">;

/** Why the server didn't change the list. */
export const blockErrorText = refusalTexts(refusals.block, {
  unknown: "ไม่พบผู้เล่นชื่อนี้",
  oneself: "บล็อกตัวเองไม่ได้",
  done: "ทำไปแล้ว",
  full: "รายชื่อบล็อกเต็มแล้ว",
});

/** With the capitals that the server writes. */
export let blockedNames: ReadonlySet<string> = new Set();
let lowerNames: ReadonlySet<string> = new Set();
const listeners = new Listeners();

export const onBlockListChanged = (fn: () => void): Undo => listeners.add(fn);

export function setBlockedNames(names: Iterable<string>): void {
  blockedNames = new Set(names);
  lowerNames = new Set(Array.from(blockedNames, (name) => name.toLowerCase()));
  listeners.call();
}

export const isBlocked = (name: string): boolean => lowerNames.has(name.toLowerCase());

export async function loadBlockList(session: BlockSession): Promise<void> {
  setBlockedNames((await session.block()).names);
}

/** Blocks or unblocks a player. Gives 1, or else one of `refusals.block`. */
export async function setBlocked(session: BlockSession, name: string, blocked: boolean): Promise<number> {
  const { result, names } = await session.block(blocked ? subs.block.block : subs.block.unblock, name);
  setBlockedNames(names);
  return result ?? 0;
}
