// The session's operations of the economy: item mall, gift codes, exchange, market, item lists, player stalls.

import { numbersOr, recordOr, textOr } from "../../core/read";
import { stallRows } from "../../game/rules/economy/stalls";
import { keys, ops, subs } from "../codes";
import {
  entriesIn,
  hearTimeIn,
  isDone,
  jsonIn,
  moneyOpTimeout,
  numberIn,
  numberOf,
  payloadOf,
  retOf,
  textIn,
} from "../replies";
import { intList, typed, type WireInput, type WireParams } from "../wire";
import type { EconReply } from "./session-base";
import { TownSession } from "./session-town";

export interface ItemMallReply {
  readonly ret: number;
  readonly state: unknown;
  readonly line: string | null;
  /** The server had carried this request out before. */
  readonly again: boolean;
}

export interface MarketReply {
  readonly ret: number;
  readonly state: unknown;
  readonly line: string | null;
  /** The server had carried this request out before. */
  readonly dup: boolean;
}

export interface MarketOptions {
  readonly hours?: number;
  /** Kept until the request is answered, so that a repeat is carried out once only. */
  readonly rid?: string;
  /** Which page and filter the state should show. */
  readonly view?: unknown;
}

export interface StallOwner {
  readonly uid: number;
  readonly seller: string;
  readonly name: string;
}

export interface StallItem {
  /** The row of the stall. */
  readonly slot: number;
  readonly code: string;
  readonly qty: number;
  /** For one piece. */
  readonly price: number;
}

/** Which stall has opened or closed; null for an event that can't be read. */
export function stallNewsOf(event: WireParams): { uid: number; open: boolean; name: string } | null {
  const { uid, open, name } = recordOr(jsonIn(payloadOf(event) ?? new Map(), keys.reply.state));
  return typeof uid === "number" ? { uid, open: Boolean(open), name: textOr(name) } : null;
}

export class MarketSession extends TownSession {
  /** 0 reads; 1 buys a row n times. Keep the request id until the purchase is answered: a repeat is carried out once. */
  async itemMall(sub: number, row = 0, n = 1, rid = ""): Promise<ItemMallReply> {
    const buying = sub === subs.itemMall.buy;
    const fields = {
      21: sub,
      22: row,
      ...(buying && { 23: Math.max(1, Math.floor(n)) }),
      ...(buying && rid && { 24: rid }),
    };
    const reply = await this.request(ops.itemMall, fields, buying ? moneyOpTimeout : undefined);
    const { dup: again, ...rest } = marketReply(reply);
    return { ...rest, again };
  }

  giftCode(code: string): Promise<EconReply> {
    return this.econReply(this.deal(ops.giftCode, { 21: code }, moneyOpTimeout));
  }

  /** 0 reads an NPC's offers ("" for the general lists); 1 takes an offer in the version that the player saw. */
  async exchange(
    sub: number,
    id: number | string = 0,
    npc = "",
    ver: number | string = 0,
  ): Promise<EconReply> {
    const fields = { 21: sub, 22: id, 23: npc, 24: ver };
    const isTrade = sub === subs.exchange.take;
    const reply = await this.econReply(
      isTrade ? this.deal(ops.exchange, fields, moneyOpTimeout) : this.request(ops.exchange, fields),
    );
    hearTimeIn(reply.state);
    return reply;
  }

  market(sub: number, a = 0, b = 0, c = 0, options?: MarketOptions): Promise<MarketReply> {
    return this.marketOp({ 21: sub, 22: a, 23: b, 24: c }, options);
  }

  /** The sub-codes from 6 on, which name an item too. */
  marketOrder(
    sub: number,
    a = 0,
    b = 0,
    c = 0,
    code = "",
    d = 0,
    options?: MarketOptions,
  ): Promise<MarketReply> {
    return this.marketOp({ 21: sub, 22: a, 23: b, 24: c, 25: code, 26: d }, options);
  }

  async marketOp(
    params: { readonly 21: number; readonly [key: number]: WireInput },
    { hours = 0, rid = "", view = null }: MarketOptions = {},
  ): Promise<MarketReply> {
    const fields = {
      ...params,
      ...(hours !== 0 && { 27: hours }),
      ...(rid && { 28: rid }),
      ...(view !== null && { 29: JSON.stringify(view) }),
    };
    const timeout = params[21] === subs.market.browse ? undefined : moneyOpTimeout;
    const reply = marketReply(await this.request(ops.market, fields, timeout));
    hearTimeIn(reply.state);
    return reply;
  }

  tribeChange(race: string): Promise<EconReply> {
    return this.econReply(this.deal(ops.raceChange, { 21: race }, moneyOpTimeout));
  }

  /** 0 reads; 1 puts a code on or off a list (0 never pick up, 1 always keep); 2 clears a list. */
  lootFilter(sub: number, list = 0, code = "", on = true): Promise<EconReply> {
    return this.econ(ops.lootFilter, { 21: sub, 22: list, 23: code, 24: on ? 1 : 0 });
  }

  /** Its state tells where the item drops. */
  itemInfo(code: string): Promise<EconReply> {
    return this.econ(ops.itemInfo, { 21: code });
  }

  prizeOdds(): Promise<EconReply> {
    return this.econ(ops.prizeOdds, {});
  }

  // Player stalls -------------------------------------------------------------------------------------------

  /** Opens (1) or closes (2) the own stall: up to eight bag slots with a price each. */
  async mallStall(
    sub: number,
    title = "",
    slots: readonly number[] = [],
    prices: readonly number[] = [],
  ): Promise<boolean> {
    const reply = await this.request(ops.ownStall, {
      21: typed.short(sub),
      22: title,
      23: intList(slots, stallRows, -1),
      24: intList(prices, stallRows, 0),
      [keys.hero.uid]: this.uid,
    });
    return isDone(reply);
  }

  async mallStalls(): Promise<StallOwner[]> {
    return entriesIn(await this.request(ops.stalls), keys.stall.owners).map((entry) => {
      const [uid, seller = "", name = ""] = entry.split("%");
      return { uid: numberOf(uid), seller, name };
    });
  }

  mallOp(sub: number, uid: number, a = 0, b = 0, c = 0): Promise<WireParams> {
    const fields = {
      21: typed.short(sub),
      22: uid,
      23: typed.short(a),
      24: typed.short(b),
      25: c,
      [keys.hero.uid]: this.uid,
    };
    return sub === subs.stall.buy ? this.deal(ops.stall, fields) : this.request(ops.stall, fields);
  }

  async mallLook(uid: number): Promise<StallItem[]> {
    const reply = await this.mallOp(subs.stall.look, uid);
    const prices = numbersOr(reply.get(keys.stall.prices));
    return (textIn(reply, keys.stall.items) ?? "").split(",").flatMap((entry, slot) => {
      const [, code, qty] = /^(.+?)%n(\d+)/.exec(entry) ?? [];
      const price = prices[slot] ?? 0;
      return code && price > 0 ? [{ slot, code, qty: numberOf(qty), price }] : [];
    });
  }

  /** The price is the total. */
  async mallBuy(uid: number, slot: number, qty: number, price: number): Promise<boolean> {
    return isDone(await this.mallOp(subs.stall.buy, uid, slot, qty, price));
  }
}

const marketReply = (reply: WireParams): MarketReply => ({
  ret: retOf(reply),
  state: jsonIn(reply, keys.reply.state),
  line: textIn(reply, keys.reply.line),
  dup: numberIn(reply, keys.reply.extra) === 1,
});
