// The market's page: its head and its sub-tabs, drawn from the last state that the server has told.

import { realClock, type TimerId } from "../../../core/clock";
import { translate } from "../../../core/text";
import type { MarketState } from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { setQuestItemCodes } from "../../../game/rules/items/item-traits";
import type { BagEntry } from "../../../game/rules/items/items";
import { events, subs } from "../../../net/codes";
import type { MarketRequest } from "../../../net/pending/market-request";
import type { MarketReply } from "../../../net/session/session-market";
import { guiSound } from "../../kit/gui-sound";
import type { StackAction } from "../shared/item-card";
import { redraw } from "../shared/placing";
import { openConfirmBox, type Question } from "./confirm-box";
import type { ShopFrame } from "./context";
import { ItemDetails } from "./item-details";
import { mkBuy } from "./market-buy";
import { type MarketDesk, whyNot } from "./market-desk";
import { type MarketSubTab, marketSubTab } from "./market-memory";
import { mkOrders } from "./market-orders";
import { mkBox, mkLog, mkMine } from "./market-own";
import { MarketRequests } from "./market-requests";
import { mkSell } from "./market-sell";
import { bold, type Choice, choiceButtons, group, muted, type Part } from "./parts";

/**
 * Holds the last state, the typed drafts and the open question, and serves as the desk through
 * which the sub-tabs act. load and browse read a state from the server and pass it to draw, which
 * rebuilds the page; turning to another sub-tab draws the stored state again without a request.
 * mkDo hands requests to MarketRequests, which calls forgetTyping and draw on this page once an
 * answer is in. Since a draw replaces the sub-tab's elements, whatever must outlast it is kept in
 * this class or in the market's memory.
 */
const searchAfter = 350;
/** Slots from here on are not the bag's. */
const bagSlots = 100;

const bodies: Readonly<Record<MarketSubTab, (desk: MarketDesk, state: MarketState) => Part[]>> = {
  buy: mkBuy,
  sell: mkSell,
  orders: mkOrders,
  mine: mkMine,
  box: mkBox,
  log: mkLog,
};

/**
 * The orders are counted by ordersAll, because the orders in the state are just the page that the
 * filters have left.
 */
const subTabs = ({ ordersAll, mine, myOrders, box }: MarketState): Choice<MarketSubTab>[] => [
  ["buy", translate("ซื้อ")],
  ["sell", translate("ลงขาย")],
  ["orders", translate("รับซื้อ ({n})", { n: ordersAll })],
  ["mine", translate("ของที่ลงขาย ({n})", { n: mine.length + myOrders.length })],
  ["box", translate("ช่องรับของ ({n})", { n: box.length })],
  ["log", translate("ประวัติ")],
];

function rulesText({ cfg, town }: MarketState): string {
  const { feeMin, feePct: pct, taxPct: tax, limit, durations, days } = cfg;
  // Durations of 24, 48 and 72 read "24 / 48 / 72". An empty list joins to an empty text, and the
  // days step in: 3 days give 72.
  const values = { fee: formatAmount(feeMin), pct, tax, limit, hours: durations.join(" / ") || days * 24 };
  const rules = translate(
    "ค่าลงขาย {fee} Gil + {pct}% (ไม่คืน) · ภาษีเมื่อขายได้ {tax}% · ลงขายได้ {limit} รายการ · ขายได้ {hours} ชม.",
    values,
  );
  return town ? rules : rules + translate(" · ซื้อ / ลงขายได้เฉพาะในเมือง");
}

export class MarketPage implements MarketDesk {
  readonly tip: ItemDetails;
  readonly drafts = new Map<string, string>();
  onGil: (() => void)[] = [];
  orderFormOpen = false;
  state: MarketState | null = null;
  private readonly requests: MarketRequests;
  private readonly gilEl = bold("", "ecgilbal");
  private declineQuestion: (() => void) | null = null;
  private searchTimer: TimerId | null = null;

  constructor(
    readonly frame: ShopFrame,
    public focusSlot: number | undefined,
  ) {
    this.tip = new ItemDetails(frame);
    this.requests = new MarketRequests(frame, this);
    // Opened for a certain slot of the bag, the page starts on selling. Slot 0 is a real slot,
    // hence the comparison with undefined.
    if (focusSlot !== undefined) marketSubTab.tab = "sell";
    // When the window's scope ends, an open question counts as declined, so the code waiting for
    // it goes on without sending. The delayed search is dropped with it.
    frame.scope.add(() => {
      this.declineQuestion?.();
      realClock.clearTimeout(this.searchTimer);
    });
    frame.scope.add(
      frame.ctx.session.on(events.market, () => {
        // News of the market doesn't redraw the page under an open question: the pressed button
        // and its fields stay until the player has decided.
        if (frame.shows("market") && !this.declineQuestion) void this.browse();
      }),
    );
  }

  async load(): Promise<void> {
    // A request left without an answer is settled first, so that the state read next can already
    // contain its outcome.
    await this.requests.resendPending();
    if (this.frame.shows("market")) this.draw(await this.requests.read());
  }

  async browse(): Promise<void> {
    // A failed read and an unreadable state both become null here; the old page then stays, with a
    // message. load lets a failure pass to its caller instead.
    const state = await this.requests.read().catch(() => null);
    if (state) this.draw(state);
    else this.frame.say(translate("โหลดไม่สำเร็จ"), true);
  }

  /**
   * Each call starts the wait anew, so quick typing ends in one search after the last key.
   */
  searchSoon(apply: () => void): void {
    realClock.clearTimeout(this.searchTimer);
    this.searchTimer = realClock.setTimeout(apply, searchAfter);
  }

  /**
   * The stored state stands in when no argument is given. An explicit null, from an answer without
   * a readable state, isn't replaced and leaves the page as it is.
   */
  draw(state = this.state): void {
    const { frame } = this;
    if (!state || !frame.shows("market")) return;
    frame.keepItems(state.items);
    setQuestItemCodes(state.quest);
    this.state = state;
    // Emptied before the bodies are built below: the old callbacks belong to elements that are
    // about to go, and emptying later would lose the new ones.
    this.onGil = [];
    this.tip.hide();
    const title = translate(state.cfg.open ? "ตลาดกลาง" : "ตลาดกลางปิดชั่วคราว (ยกเลิกและรับของได้ตามปกติ)");
    redraw(frame.page, [
      group("echead", bold(title), this.gilEl, muted(rulesText(state))),
      group(
        "ecsub",
        ...choiceButtons("ecsubtab", subTabs(state), marketSubTab.tab, (tab) => this.turnTo(tab)),
      ),
      group("ecbody", ...bodies[marketSubTab.tab](this, state)),
    ]);
    // Has to follow redraw, because render does nothing until gilEl is in the page.
    this.render();
    this.requests.showBusy();
  }

  private turnTo(tab: MarketSubTab): void {
    marketSubTab.tab = tab;
    this.frame.page.scrollTop = 0;
    this.draw();
  }

  /** The player's Gil may have changed. */
  render(): void {
    if (!this.gilEl.isConnected) return;
    this.gilEl.textContent = translate("Gil ของคุณ: {gil}", { gil: formatAmount(this.frame.ctx.game.gil) });
    for (const refresh of this.onGil) refresh();
  }

  forgetTyping(sub: number): void {
    const isOrder = sub === subs.market.order;
    if (isOrder) this.orderFormOpen = false;
    // A finished buy order clears the drafts of its form; other requests clear the typed counts. A
    // Map allows deleting keys while they are being walked through.
    for (const key of this.drafts.keys())
      if (key.startsWith(isOrder ? "order " : "qty ")) this.drafts.delete(key);
  }

  confirm(question: Question): Promise<boolean> {
    // One question at a time: the earlier one is answered with no, so its caller isn't left
    // waiting.
    this.declineQuestion?.();
    this.tip.hide();
    return new Promise((resolve) => {
      const settle = (accepted: boolean): void => {
        close();
        // Cleared so that news of the market may redraw the page again.
        this.declineQuestion = null;
        guiSound(accepted ? "beep" : "cancel");
        resolve(accepted);
      };
      const close = openConfirmBox(question, settle);
      this.declineQuestion = () => settle(false);
    });
  }

  mkDo(pressed: HTMLButtonElement, request: MarketRequest): Promise<MarketReply | null> {
    // Disabled at once, so a second press can't start the request again.
    pressed.disabled = true;
    return this.requests.start(request);
  }

  stackAction(entry: BagEntry): StackAction | null {
    if (!this.frame.shows("market") || !this.state || entry.slot >= bagSlots) return null;
    // An empty text means that the entry may be listed; otherwise the text both switches the
    // action off and explains why.
    const title = whyNot(entry, this.frame.ctx.game.ch);
    const fn = (): void => {
      // Set before turnTo, which builds the selling body at once.
      this.focusSlot = entry.slot;
      this.turnTo("sell");
    };
    return { label: translate("ลงขายในตลาด"), off: title !== "", title, fn };
  }
}
