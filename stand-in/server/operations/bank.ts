// The bank's gold bars. The unit of their prices moves every ten minutes.
import { seededRandom } from "../../../src/core/random";
import { bankMargin, barPrice, goldBarOf, goldBars } from "../../../src/game/rules/economy/bank";
import { mostBought, mostMoney } from "../../../src/game/rules/economy/shop-prices";
import { keys, subs } from "../../../src/net/codes";
import type { Account } from "../accounts/records";
import { addItem } from "../game/bag";
import { intoPurse } from "../game/purse";
import { pushBag, pushMoney } from "../game/pushes";
import { inPlay } from "../operation";
import type { Params } from "../params";
import type { Session } from "../session";

const quoteTime = 10 * 60_000;
export const highestUnit = 500;

/** What each client was told last. He deals at that unit for ten minutes. */
const quotes = new WeakMap<Session, { unit: number; until: number }>();

const unitAt = (time: number): number =>
  Math.floor(seededRandom(Math.floor(time / quoteTime))() * (highestUnit + 1));

function buy(account: Account, params: Params, unit: number): number {
  const qty = params.amount(23);
  const bar = goldBars.at(params.int(24));
  if (!bar || qty > mostBought) return 0;
  const total = barPrice(bar, unit) * qty;
  if (total > account.gil || !addItem(account, bar.code, qty)) return 0;
  account.gil -= total;
  return qty;
}

function sell(account: Account, params: Params, unit: number): number {
  const qty = params.amount(23);
  const stack = account.bag.find(({ slot }) => slot === params.int(24));
  const bar = stack && goldBarOf(stack.code);
  if (!bar || qty > stack.qty || stack.meta?.locked) return 0;
  const total = (barPrice(bar, unit) - bankMargin) * qty;
  if (account.gil + total > mostMoney) return 0;
  stack.qty -= qty;
  account.bag = account.bag.filter((entry) => entry.qty > 0);
  intoPurse(account, "gil", total);
  return qty;
}

export const bank = inPlay((realm, session, params, { account }) => {
  const sub = params.int(21);
  const now = realm.now();
  const told = quotes.get(session);
  const holds = sub !== subs.bank.read && told !== undefined && now < told.until;
  const quote = holds ? told : { unit: unitAt(now), until: now + quoteTime };
  quotes.set(session, quote);
  const done = holds ? (sub === subs.bank.buy ? buy : sell)(account, params, quote.unit) : 0;
  if (done > 0) {
    realm.store.moved();
    pushBag(session);
    pushMoney(session);
  }
  const ret = Number(done > 0 || sub === subs.bank.read);
  return {
    [keys.reply.ret]: ret,
    [keys.bank.done]: done,
    [keys.bank.unit]: quote.unit,
    [keys.money.gil]: account.gil,
  };
});
