// How much of the storage box is open, and how requests name its slots.
import { clamp } from "../../../core/numbers";

/** A move names box slot n as this and n; lower numbers are the bag's. */
export const firstBoxSlot = 100;
export const boxPageSlots = 42;

const storageKeySlots = [24, 42, 60, 84, 126, 168];
const allKeys = 5;
const plainPages = 4;

export interface BoxSize {
  readonly keys: number;
  /** Slots that can be used. */
  readonly open: number;
  /** Pages that are shown, locked ones too. */
  readonly pages: number;
}

/** Bought pages count only beside all the keys. */
export function boxSize(ownedKeys: number, boughtPages: number): BoxSize {
  const keys = clamp(Math.floor(ownedKeys), 0, allKeys);
  const extra = keys === allKeys ? Math.max(0, boughtPages) : 0;
  return { keys, open: storageKeySlots[keys] + boxPageSlots * extra, pages: plainPages + extra };
}
