// Sends a purchase of the item mall until it is answered, always under one request id: it is paid for once.
import { wallTime } from "../../core/clock";
import { translate } from "../../core/text";
import { type MallRow, mallErrorText } from "../../game/rules/economy/mall";
import { subs } from "../codes";
import type { GameSession } from "../session/session";
import type { ItemMallReply } from "../session/session-market";
import { isTooOldToReplay, PendingStore } from "./pending-store";

/** `n` sets of a row, begun by that account at that second. */
type PendingMallBuy = { rid: string; row: number; n: number; name: string; uid: number; at: number };

const tries = 3;

const store = new PendingStore<PendingMallBuy>("brm.mallbuy", {
  rid: "",
  row: 0,
  n: 1,
  name: "",
  uid: 0,
  at: 0,
});
let inFlight: { readonly rid: string; readonly answer: Promise<ItemMallReply | null> } | null = null;

export const readPendingMallBuy = (): PendingMallBuy | null => store.read();

const mallRequestId = (): string =>
  `mb${Array.from(crypto.getRandomValues(new Uint8Array(8)), (byte) => byte.toString(16).padStart(2, "0")).join("")}`;

async function send(session: GameSession, { rid, row, n }: PendingMallBuy): Promise<ItemMallReply | null> {
  for (let attempt = 0; attempt < tries; attempt++) {
    const answer = await session.itemMall(subs.itemMall.buy, row, n, rid).catch(() => null);
    if (answer) store.clear(rid);
    if (answer || session.net.state !== "ok") return answer;
  }
  return null;
}

/** Whoever asks while the purchase is on its way gets the same answer. Null when none came. */
function mallBuyOnce(session: GameSession, purchase: PendingMallBuy): Promise<ItemMallReply | null> {
  const { rid } = purchase;
  if (inFlight?.rid !== rid) {
    const answer = send(session, purchase).finally(() => {
      if (inFlight?.rid === rid) inFlight = null;
    });
    inFlight = { rid, answer };
  }
  return inFlight.answer;
}

/** Only while no other purchase is pending. */
export function startMallBuy(session: GameSession, row: MallRow, n: number): Promise<ItemMallReply | null> {
  const name = `${row.name} x${row.count * n}`;
  const purchase = {
    rid: mallRequestId(),
    row: row.id,
    n,
    name,
    uid: session.uid,
    at: Math.floor(wallTime() / 1000),
  };
  store.write(purchase);
  return mallBuyOnce(session, purchase);
}

/** Null when nothing of this account is pending, or when again no answer came. */
export async function resendPendingMallBuy(line: {
  readonly session: GameSession;
  readonly chat: { system(text: string): void } | null;
}): Promise<ItemMallReply | null> {
  const purchase = store.read();
  if (!purchase) return null;
  if (purchase.uid !== line.session.uid || isTooOldToReplay(purchase)) {
    store.clear(purchase.rid);
    return null;
  }
  const { name } = purchase;
  line.chat?.system(translate("ส่งคำขอซื้อ {name} อีกครั้ง (ยังไม่ได้รับคำตอบก่อนหน้านี้)", { name }));
  const answer = await mallBuyOnce(line.session, purchase);
  if (answer?.ret === 1) line.chat?.system(answer.line || translate("ซื้อ {name} แล้ว", { name }));
  else if (answer)
    line.chat?.system(translate("ซื้อ {name} ไม่สำเร็จ: {why}", { name, why: mallErrorText(answer.ret) }));
  return answer;
}
