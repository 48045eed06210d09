// Listing, bidding, buying and taking back at the auction house.
import { highestPrice, listingDays } from "../../../src/game/rules/economy/auctions";
import { events, keys, ops } from "../../../src/net/codes";
import { encodeEvent } from "../../../src/net/wire";
import { uidOf } from "../accounts/records";
import {
  type Auction,
  AuctionStatus,
  auctionDay,
  auctioneer,
  knockDown,
  paySeller,
  returnBid,
  watchAuctions,
} from "../game/auctions";
import { addItem, entryAt } from "../game/bag";
import { giveOrMail, mayChangeHands, takeStack } from "../game/hand-over";
import type { Player } from "../game/places";
import { pushBag, pushMoney } from "../game/pushes";
import { inPlay, type Operation } from "../operation";
import type { Params } from "../params";
import type { Realm } from "../realm";

const mostOpen = 20;
/** The newest; more would not fit into one answer. */
const mostListed = 300;

const isOpen = ({ status }: Auction): boolean => status === AuctionStatus.open;
const isOwn = ({ seller }: Auction, { account }: Player): boolean => uidOf(seller) === account.uid;

const listOf = (test: (auction: Auction, player: Player) => boolean): Operation =>
  inPlay((realm, _session, _params, player) => {
    watchAuctions(realm);
    const rows = [...realm.store.auctions.values()]
      .filter((auction) => test(auction, player))
      .reverse()
      .slice(0, mostListed);
    const column = (of: (auction: Auction) => string | number): string => rows.map(of).join();
    // The bag is the account's, so each of its characters sees the others' auctions as its own.
    const seenAs = (cid: number): number => (uidOf(cid) === player.account.uid ? player.character.cid : cid);
    return {
      [keys.auction.ids]: column(({ aid }) => aid) || "0",
      [keys.auction.items]: column(({ stack }) => `${stack.code}%n${stack.qty}`),
      [keys.auction.left]: column(({ end }) => Math.max(0, Math.floor((end - realm.now()) / 1000))),
      [keys.auction.bids]: column(({ bid }) => bid),
      [keys.auction.buyouts]: column(({ buyout }) => buyout),
      [keys.auction.sellers]: column(({ seller }) => realm.store.character(seller)?.name ?? "?"),
      [keys.auction.sellerCids]: column(({ seller }) => seenAs(seller)),
      [keys.auction.bidderCids]: column(({ bidder }) => seenAs(bidder)),
      [keys.auction.states]: column(({ status }) => status),
    };
  });

const sell = inPlay((realm, session, params, player) => {
  const { account, character, mount } = player;
  const [entry, qty] = [entryAt(account, params.int(21)), params.int(22)];
  const [start, days, buyout] = [params.int(23), params.int(24), params.int(25, 0)];
  const open = [...realm.store.auctions.values()].filter((one) => isOpen(one) && isOwn(one, player));
  const hasGoods = entry && qty >= 1 && qty <= entry.qty && mayChangeHands(account, entry, { mount, qty });
  const hasPrices =
    start >= 1 && Math.max(start, buyout) <= highestPrice && (buyout === 0 || buyout >= start);
  if (!hasGoods || !hasPrices || !listingDays.includes(days) || open.length >= mostOpen)
    return { [keys.auction.listed]: 0 };
  const { aid } = realm.store.addAuction({
    stack: takeStack(account, entry, qty),
    seller: character.cid,
    bid: start,
    buyout,
    end: realm.now() + days * auctionDay,
  });
  pushBag(session);
  return { [keys.auction.listed]: aid };
});

/** Something done about one auction; false refuses it. */
const about = (act: (realm: Realm, auction: Auction, player: Player, params: Params) => boolean): Operation =>
  inPlay((realm, session, params, player) => {
    watchAuctions(realm);
    const auction = realm.store.auctions.get(params.int(21));
    if (!auction || !act(realm, auction, player, params)) return { [keys.reply.ret]: 0 };
    realm.store.moved();
    pushBag(session);
    pushMoney(session);
    return { [keys.reply.ret]: 1 };
  });

function takeBid(realm: Realm, auction: Auction, { account, character }: Player, price: number): void {
  const outbid = realm.playerWith(uidOf(auction.bidder));
  returnBid(realm, auction);
  if (outbid?.account !== account)
    outbid?.hear(
      encodeEvent(events.outbid, {
        [keys.auction.outbidItem]: auction.stack.code,
        [keys.auction.outbidPrice]: price,
      }),
    );
  account.gil -= price;
  auction.bid = price;
  auction.bidder = character.cid;
  if (!auction.bidders.includes(account.uid)) auction.bidders.push(account.uid);
}

function buyOut(realm: Realm, auction: Auction, player: Player): boolean {
  const { buyout, stack } = auction;
  if (!isOpen(auction) || isOwn(auction, player) || buyout === 0 || buyout > player.account.gil) return false;
  if (!addItem(player.account, stack.code, stack.qty, structuredClone(stack.meta))) return false;
  takeBid(realm, auction, player, buyout);
  paySeller(realm, auction);
  return true;
}

function bid(realm: Realm, auction: Auction, player: Player, params: Params): boolean {
  const price = params.int(22);
  if (auction.buyout > 0 && price >= auction.buyout) return buyOut(realm, auction, player);
  const least = auction.bidder ? auction.bid + 1 : auction.bid;
  if (!isOpen(auction) || isOwn(auction, player) || price < least || price > player.account.gil) return false;
  takeBid(realm, auction, player, price);
  return true;
}

const takeBack = (status: number): Operation =>
  about((realm, auction, player) => {
    if (auction.status !== status || !isOwn(auction, player)) return false;
    realm.store.auctions.delete(auction.aid);
    returnBid(realm, auction);
    giveOrMail(realm, player.account, auction.stack, { from: auctioneer, subject: "Not sold" });
    return true;
  });

export const auctionHouse = {
  [ops.auctions]: listOf(isOpen),
  [ops.myBids]: listOf(({ bidders }, { account }) => bidders.includes(account.uid)),
  [ops.mySales]: listOf(isOwn),
  [ops.auctionSell]: sell,
  [ops.auctionBid]: about(bid),
  [ops.auctionBuyout]: about(buyOut),
  [ops.auctionEnd]: about((realm, auction, player) => {
    if (!isOpen(auction) || !isOwn(auction, player) || !auction.bidder) return false;
    knockDown(realm, auction);
    return true;
  }),
  [ops.auctionCancel]: takeBack(AuctionStatus.open),
  [ops.auctionReclaim]: takeBack(AuctionStatus.unsold),
};
