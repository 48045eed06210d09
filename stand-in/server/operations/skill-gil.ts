// The Gil that some of the rabbit's skills cost. The client names the price; only a price that the skill can have counts.
import { keys } from "../../../src/net/codes";
import { pushMoney } from "../game/pushes";
import { inPlay } from "../operation";

const between = (low: number, high: number) => (amount: number) => amount >= low && amount <= high;
const oneOf =
  (...prices: number[]) =>
  (amount: number) =>
    prices.includes(amount);

/** By the skill's code without its digits; the lower prices are those with the discount. */
const isPriceOf: ReadonlyMap<string, (amount: number) => boolean> = new Map([
  ["rab_gilShot", between(1, 5)],
  ["rab_diamondShot", oneOf(600, 700, 800, 900, 1000)],
  ["rab_millionaire", oneOf(...[1, 2, 3, 4, 5].flatMap((level) => [250 * level, 150 * level]))],
  ["rab_extravagance", between(1, 512)],
  ["rab_contract", oneOf(400, 1200, 6000, 240, 720, 3600)],
]);

export const skillGil = inPlay((realm, session, params, { account }) => {
  const amount = params.int(21);
  const isPrice = isPriceOf.get(params.text(22).replace(/\d+$/, ""));
  if (isPrice?.(amount) && amount <= account.gil) {
    account.gil -= amount;
    realm.store.changed();
    // The caller does not read the reply.
    pushMoney(session);
  }
  return { [keys.money.gil]: account.gil };
});
