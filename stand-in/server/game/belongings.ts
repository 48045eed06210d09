// Money and bag as replies carry them.
import { printBag } from "../../../src/game/rules/items/items";
import { keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account } from "../accounts/records";

/** Gil, the bag as it is, and how much of each thing it holds. */
export function bagFields({ gil, bag }: Account): WireFields {
  const quantities = new Map<string, number>();
  for (const { code, qty } of bag) quantities.set(code, (quantities.get(code) ?? 0) + qty);
  return { [keys.money.gil]: gil, [keys.bag.table]: quantities, [keys.bag.text]: printBag(bag) };
}

/** What every reply of a shop carries, a refusal too. */
export const belongingsFields = (account: Account): WireFields => ({
  ...bagFields(account),
  [keys.money.jil]: account.jil,
  [keys.money.rp]: account.rp,
});
