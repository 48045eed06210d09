// How fish are called. The page starts with this: news of a catch may come at any time.
import { ownValue, textOr } from "../../../core/read";
import { englishOn } from "../../../core/text";
import type { ItemTable } from "../../rules/static-data";

/** Empty on an English page, and for a fish that has none. */
export const thaiFishName = (items: ItemTable, code: string): string =>
  englishOn ? "" : textOr(ownValue(items, code)?.["thai"]);

/** A fish as a sentence names it. */
export function fishName(items: ItemTable, code: string): string {
  // What `itemName` gives, without the many texts beside it.
  const name = ownValue(items, code)?.name || code;
  const thai = thaiFishName(items, code);
  return thai ? `${thai} (${name})` : name;
}
