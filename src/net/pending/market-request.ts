// The one request to the market that may be without an answer: written down, sent, and sent again under its id.
import { wallTime } from "../../core/clock";
import { random } from "../../core/random";
import { type BagEntry, bagFrom, printItemMeta } from "../../game/rules/items/items";
import { subs } from "../codes";
import type { GameSession } from "../session/session";
import type { MarketReply } from "../session/session-market";
import { PendingStore } from "./pending-store";

/** `a`, `b` and `d` are the three numbers of a sub-code; `code` and `slots` belong to buy orders. */
export type MarketRequest = {
  sub: number;
  a: number;
  b?: number;
  d?: number;
  code?: string;
  slots?: number;
  hours?: number;
};

/** `piece` tells what lay in the bag slot that the request names. */
export type PendingMarketRequest = Required<MarketRequest> & {
  rid: string;
  cid: number;
  at: number;
  piece: string;
};

const shape = { rid: "", sub: 0, a: 0, b: 0, d: 0, code: "", slots: 0, hours: 0, cid: 0, at: 0, piece: "" };
const store = new PendingStore<PendingMarketRequest>("brm.mkPending", shape);

const marketRequestId = (): string => `mk-${wallTime().toString(36)}-${random().toString(36).slice(2, 8)}`;

const slotFieldOf = ({ sub }: MarketRequest): "a" | "b" | null =>
  sub === subs.market.list ? "a" : sub === subs.market.fill ? "b" : null;

function pieceOf(request: MarketRequest, bag: readonly BagEntry[]): string {
  const field = slotFieldOf(request);
  const entry = field && bag.find(({ slot }) => slot === request[field]);
  return entry ? `${entry.code} ${printItemMeta(entry.meta)}` : "";
}

export function writePendingMarket(
  request: MarketRequest,
  cid: number,
  bag: readonly BagEntry[],
): PendingMarketRequest {
  const record = {
    ...shape,
    ...request,
    rid: marketRequestId(),
    cid,
    at: wallTime() / 1000,
    piece: pieceOf(request, bag),
  };
  store.write(record);
  return record;
}

export function readPendingMarket(cid: number): PendingMarketRequest | null {
  const record = store.read();
  return record?.cid === cid ? record : null;
}

export const clearPendingMarket = (rid: string): void => store.clear(rid);

/** Null when no answer came: the request stays written down. */
export async function sendPendingMarket(
  session: GameSession,
  record: PendingMarketRequest,
  isRepeat: boolean,
  view: unknown,
): Promise<MarketReply | null> {
  const sound = { ...record };
  const field = isRepeat && slotFieldOf(record);
  if (field) {
    // Something else may lie in the slot by now. Without a slot, a repeat still learns the first answer and sells nothing.
    const bag = await session.settledBag().catch(() => null);
    if (!bag) return null;
    if (pieceOf(record, bagFrom(bag.table, bag.blob)) !== record.piece) sound[field] = -1;
  }
  const { rid, sub, a, b, d, code, slots, hours } = sound;
  const options = { rid, hours, view };
  const sent =
    sub >= subs.market.order
      ? session.marketOrder(sub, a, b, d, code, slots, options)
      : session.market(sub, a, b, d, options);
  const reply = await sent.catch(() => null);
  if (reply) store.clear(rid);
  return reply;
}
