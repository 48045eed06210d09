// Sends the market's requests one at a time, repeats one that had no answer, and tells the player how each ended.

import { serverSeconds } from "../../../core/clock";
import { translate } from "../../../core/text";
import { type MarketState, marketErrorText, readMarketState } from "../../../game/rules/economy/market";
import { subs } from "../../../net/codes";
import {
  clearPendingMarket,
  type MarketRequest,
  type PendingMarketRequest,
  readPendingMarket,
  sendPendingMarket,
  writePendingMarket,
} from "../../../net/pending/market-request";
import { isTooOldToReplay } from "../../../net/pending/pending-store";
import type { MarketReply } from "../../../net/session/session-market";
import type { ShopFrame } from "./context";
import { recentBuyPrices, sentView } from "./market-memory";
import { later } from "./parts";

const retryAfter = 1500;
/** The bag's news may come behind the answer. */
const bagSettlesAfter = 700;
const changesBag: readonly number[] = [
  subs.market.list,
  subs.market.cancel,
  subs.market.claim,
  subs.market.fill,
];

/** What the requests need of the market's page. */
interface Display {
  readonly state: MarketState | null;
  /** Without a state, the last one. */
  draw(state?: MarketState | null): void;
  /** A request has been carried out: what was typed for it must not be offered again. */
  forgetTyping(sub: number): void;
}

export class MarketRequests {
  private inFlight = false;

  constructor(
    private readonly frame: ShopFrame,
    private readonly display: Display,
  ) {}

  private get cid(): number {
    return this.frame.ctx.game.ch?.cid ?? 0;
  }

  private get view(): unknown {
    return sentView(this.frame.ctx.game.ch?.race ?? "");
  }

  private get isBusy(): boolean {
    return this.inFlight || readPendingMarket(this.cid) !== null;
  }

  showBusy(): void {
    if (this.frame.shows("market")) this.frame.page.classList.toggle("ecbusy", this.isBusy);
  }

  /** The market as the view shows it. Fails without an answer. */
  async read(): Promise<MarketState | null> {
    const reply = await this.frame.ctx.session.market(subs.market.browse, 0, 0, 0, { view: this.view });
    return readMarketState(reply.state);
  }

  /** Null when it wasn't sent, or had no answer. */
  async start(request: MarketRequest): Promise<MarketReply | null> {
    if (!this.isBusy)
      return this.mkSend(writePendingMarket(request, this.cid, this.frame.ctx.game.bag), false);
    this.frame.say(translate("รอคำตอบของคำขอก่อนหน้าก่อน"), true);
    return null;
  }

  async resendPending(): Promise<void> {
    const record = readPendingMarket(this.cid);
    if (!record || this.inFlight) return;
    if (isTooOldToReplay(record)) clearPendingMarket(record.rid);
    else await this.mkSend(record, true);
    this.showBusy();
  }

  private async mkSend(record: PendingMarketRequest, isReplay: boolean): Promise<MarketReply | null> {
    const { frame, display } = this;
    const { session } = frame.ctx;
    // Other players' deals may redraw the page while the request is on its way.
    const bought = record.sub === subs.market.buy && display.state?.list.find(({ id }) => id === record.a);
    this.inFlight = true;
    this.showBusy();
    const reply = await sendPendingMarket(session, record, isReplay, this.view);
    this.inFlight = false;
    this.showBusy();
    if (!reply) {
      frame.say(translate("ยังไม่ได้รับคำตอบจากเซิร์ฟเวอร์ จะส่งคำขอเดิมอีกครั้งเมื่อเปิดตลาดครั้งถัดไป"), true);
      if (!isReplay && session.net.state === "ok")
        later(frame.scope, retryAfter, () => void this.resendPending());
      return null;
    }
    const isDone = reply.ret === 1;
    const result = reply.line || (isDone ? translate("สำเร็จ") : marketErrorText(reply.ret));
    const text = isReplay ? translate("คำขอที่ค้างอยู่: ") + result : result;
    frame.say(reply.dup ? text + translate(" (ทำไปแล้วตั้งแต่ครั้งแรก ไม่ได้ทำซ้ำ)") : text, !isDone);
    if (isDone) frame.ctx.chat?.system(text);
    if (isDone && bought) recentBuyPrices.set(bought.code, { price: bought.price, at: serverSeconds() });
    if (isDone) display.forgetTyping(record.sub);
    display.draw(readMarketState(reply.state));
    if (isDone && changesBag.includes(record.sub)) later(frame.scope, bagSettlesAfter, () => display.draw());
    return reply;
  }
}
