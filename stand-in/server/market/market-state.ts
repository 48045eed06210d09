// The market as one player sees it through his filters.
import { ownValue } from "../../../src/core/read";
import type { MarketView } from "../../../src/game/rules/economy/market";
import { meetsOrder } from "../../../src/game/rules/economy/market";
import { itemFitsRace } from "../../../src/game/rules/items/item-catalog";
import { printItemMeta } from "../../../src/game/rules/items/items";
import { questItemCodes } from "../game/bag-state";
import { mayChangeHands } from "../game/hand-over";
import type { Player } from "../game/places";
import type { Realm } from "../realm";
import { depositOf, type Listing, marketRules, type Order } from "./books";
import { goodsName, goodsRecord } from "./goods";
import { whyOwed } from "./keeping";

const pageSize = 20;
const boxShown = 30;
const ownKinds = "wacbtporm";

type Offer = Listing | Order;

const sorts: Readonly<Record<string, (a: Offer, b: Offer) => number>> = {
  cheap: (a, b) => a.price - b.price,
  dear: (a, b) => b.price - a.price,
  best: (a, b) => b.price - a.price,
  new: (a, b) => b.id - a.id,
  ending: (a, b) => a.end - b.end,
};

function pageOf<T extends Offer>(offers: T[], sort: string, wanted: number) {
  const pages = Math.max(1, Math.ceil(offers.length / pageSize));
  const page = Math.min(pages, Math.max(1, Math.floor(wanted)));
  const sorted = offers.toSorted(ownValue(sorts, sort) ?? (() => 0));
  return { shown: sorted.slice((page - 1) * pageSize, page * pageSize), page, pages, total: offers.length };
}

function isFound(realm: Realm, code: string, text: string, kind: string): boolean {
  const { name = code, name_en = "" } = goodsRecord(realm, code) ?? {};
  const letter = ownKinds.includes(code.charAt(0)) ? code.charAt(0) : "u";
  return (
    (!kind || kind === letter) && `${name}\n${name_en}`.toLowerCase().includes(text.trim().toLowerCase())
  );
}

export function marketStateFor(
  realm: Realm,
  { account, character, place }: Player,
  view: MarketView,
): string {
  const { listings, orders, owed, deals } = realm.store.market;
  const isOwn = ({ cid }: { cid: number }): boolean => cid === character.cid;
  const goods = (code: string) => ({ code, name: code && goodsName(realm, code) });
  const nameOf = (cid: number): string => realm.store.character(cid)?.name ?? "";
  const told = ({ id, price, end }: Offer) => ({ id, price, expires: Math.floor(end / 1000) });
  const tellListing = (listing: Listing) => {
    const {
      cid,
      first,
      stack: { code, qty, meta },
    } = listing;
    const pieces = { qty, first, sold: first - qty, meta: printItemMeta(meta) };
    return { ...told(listing), ...goods(code), ...pieces, seller: nameOf(cid), mine: isOwn(listing) };
  };
  const tellOrder = (order: Order) => {
    const { cid, code, want, got, minLv, minSlots } = order;
    return {
      ...told(order),
      ...goods(code),
      want,
      got,
      minLv,
      minSlots,
      buyer: nameOf(cid),
      deposit: depositOf(order),
    };
  };
  const canFill = (order: Order): boolean =>
    !account.characters.some(({ cid }) => cid === order.cid) &&
    account.bag.some(
      (entry) => entry.code === order.code && mayChangeHands(account, entry) && meetsOrder(entry.meta, order),
    );

  const found = listings.filter(
    ({ stack: { code } }) =>
      isFound(realm, code, view.q, view.cat) && (!view.cls || itemFitsRace(code, view.cls)),
  );
  const wanted = orders.filter(
    (order) => isFound(realm, order.code, view.oq, view.ocat) && (!view.have || canFill(order)),
  );
  const { shown, ...paging } = pageOf(found, view.sort, view.page);
  const ofOrders = pageOf(wanted, view.osort, view.opage);
  return JSON.stringify({
    cfg: { ...marketRules, open: realm.switches.marketOpen },
    town: place?.isTown ?? false,
    admin: account.staff > 0,
    now: Math.floor(realm.now() / 1000),
    list: shown.map(tellListing),
    listedAll: listings.length,
    ...paging,
    orders: ofOrders.shown.map(tellOrder),
    ordersAll: orders.length,
    oPage: ofOrders.page,
    oPages: ofOrders.pages,
    oTotal: ofOrders.total,
    mine: listings.filter(isOwn).reverse().map(tellListing),
    myOrders: orders.filter(isOwn).reverse().map(tellOrder),
    box: owed
      .filter(isOwn)
      .reverse()
      .slice(0, boxShown)
      .map((debt) => {
        const { id, stack, gil } = debt;
        return {
          id,
          ...goods(stack?.code ?? ""),
          qty: stack?.qty ?? 0,
          gil,
          why: whyOwed(realm, account, debt),
        };
      }),
    log: (deals[character.cid] ?? []).map((deal) => ({ ...deal, ...goods(deal.code) })),
    items: realm.tables.mall.items ?? {},
    quest: questItemCodes,
  });
}
