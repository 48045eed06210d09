// Two choices in the keepers' windows that the browser remembers.
import { localStore } from "../../../../core/storage";

const usableKey = "brm.usableItem";
const quickSellKey = "brm.quickSell";

/** Lists show only what the character can use. */
export const usableOnlySetting = {
  get: (): boolean => localStore.get(usableKey) !== "0",
  set: (on: boolean): void => void localStore.set(usableKey, on ? "1" : "0"),
};

/** Counts where the browser stores nothing. */
let unstoredQuickSell: boolean | null = null;

/** One click on a stack sells all of it. */
export const quickSellSetting = {
  get: (): boolean => unstoredQuickSell ?? localStore.get(quickSellKey) === "1",
  set(on: boolean): void {
    unstoredQuickSell = localStore.set(quickSellKey, on ? "1" : "0") ? null : on;
  },
};
