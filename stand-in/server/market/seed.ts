// Stocks the market of a new server from the sample content.
import { parseItemMeta } from "../../../src/game/rules/items/items";
import type { Realm } from "../realm";
import { goodsRecord } from "./goods";
import { noteDeal, owe } from "./keeping";

/** `others` are characters who are never online. */
export function seedMarket(realm: Realm, first: number, others: readonly number[]): void {
  const { market } = realm.store;
  const { listings = [], orders = [], box = [], log = [] } = realm.tables.market;
  const now = realm.now();
  const isKnown = ({ code }: { code: string }): boolean => {
    if (!goodsRecord(realm, code)) realm.log(`The market's seed names ${code}, which is no item`);
    return !!goodsRecord(realm, code);
  };
  const offer = ({ own, price, hours }: { own?: boolean; price: number; hours: number }) => {
    const id = ++market.lastId;
    return { id, cid: own ? first : (others[id % others.length] ?? 0), price, end: now + hours * 3_600_000 };
  };
  for (const seed of listings.filter(isKnown)) {
    const { code, qty, sold = 0, meta } = seed;
    market.listings.push({
      ...offer(seed),
      stack: { code, qty, meta: parseItemMeta(meta) },
      first: qty + sold,
    });
  }
  for (const seed of orders.filter(isKnown)) {
    const { code, want, minLv = 0, minSlots = 0 } = seed;
    market.orders.push({ ...offer(seed), code, want, got: 0, minLv, minSlots });
  }
  for (const { code, qty, gil = 0 } of box.filter(isKnown)) {
    const stack = gil ? null : { code, qty, meta: null };
    owe(realm, {
      cid: first,
      stack,
      gil,
      why: gil ? "boxSold" : "boxExpired",
      source: ++market.lastId,
      about: code,
    });
  }
  for (const { minutesAgo, ...deal } of log.filter(isKnown).reverse())
    noteDeal(realm, first, deal, now - minutesAgo * 60_000);
}
