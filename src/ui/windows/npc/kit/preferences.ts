// Two choices in the keepers' windows that the browser remembers.
import { safeLocalStorage } from "../../../../core/storage";

const usableKey = "brm.usableItem";
const quickSellKey = "brm.quickSell";

/** Lists show only what the character can use. */
export const usableOnlySetting = {
  get: (): boolean => safeLocalStorage.get(usableKey) !== "0",
  set: (on: boolean): void => void safeLocalStorage.set(usableKey, on ? "1" : "0"),
};

/** One click on a stack sells all of it. */
export const quickSellSetting = {
  get: (): boolean => safeLocalStorage.get(quickSellKey) === "1",
  set: (on: boolean): void => void safeLocalStorage.set(quickSellKey, on ? "1" : "0"),
};
