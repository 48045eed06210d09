// The item mall's page: cards of products beside the picked one, and its purchase for Jil.

import { numberOr, ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import { type MallRow, type MallState, mallErrorText, readMallState } from "../../../game/rules/economy/mall";
import { formatAmount } from "../../../game/rules/economy/rewards";
import type { PrizeOdds } from "../../../game/rules/items/prize-odds";
import { events, keys, subs } from "../../../net/codes";
import { readPendingMallBuy, resendPendingMallBuy, startMallBuy } from "../../../net/pending/mall-purchase";
import { payloadOf } from "../../../net/replies";
import type { ItemMallReply } from "../../../net/session/session-market";
import { audioPlayer } from "../../../world/sound/audio";
import { touchFirst } from "../../account/fields";
import { guiSound } from "../../kit/gui-sound";
import { redraw } from "../shared/placing";
import { openConfirmBox } from "./confirm-box";
import type { ShopFrame } from "./context";
import { buyBox, purchaseQuestion } from "./mall-buy-box";
import { groupHeading, mallCard } from "./mall-cards";
import { productFacts } from "./mall-facts";
import { bold, button, emptyNote, group, present, span, tickBox } from "./parts";
import { topupButton, topupGo } from "./top-up";

const mallNoAnswerNotice = translate("ยังไม่ได้รับคำตอบจากเซิร์ฟเวอร์ จะส่งคำขอเดิมอีกครั้งเมื่อเชื่อมต่อใหม่ (ไม่ถูกหัก Jil ซ้ำ)");

export class MallPage {
  /**
   * Null until the first drawing. `jilNow` changes the balance inside this object, so closures
   * that hold the same state see the new one.
   */
  private state: MallState | null = null;
  /**
   * Kept across drawings, even while the filter hides the product.
   */
  private pickId: number | null = null;
  /**
   * Shared with the buy box, which writes into it. It goes back to 1 when another product is
   * picked or a purchase is answered.
   */
  private readonly wanted = { qty: 1 };
  private mineOnly = false;
  /**
   * The very object that the cards were last drawn with. `render` compares by identity to draw
   * once for each new set of odds.
   */
  private drawnOdds: PrizeOdds | null | undefined;
  /**
   * What the open question is about, kept so that it can be asked again with a new balance.
   */
  private dialog: { readonly row: MallRow; readonly n: number; close(): void } | null = null;
  /**
   * Holds the drawn cards alone. An id that is missing here is hidden by the filter or no longer
   * offered.
   */
  private cards = new Map<number, HTMLElement>();
  private readonly jilEl = bold("", "ecgilbal");
  /**
   * These three elements live as long as the page and are refilled, which keeps the "picked" class
   * on `split` from one drawing to the next.
   */
  private readonly list = group("eccards");
  private readonly detailEl = group("ecproduct");
  private readonly split = group("ecmall", this.list, this.detailEl);

  /** `focus` is the code of the product that the first drawing picks. */
  constructor(
    private readonly frame: ShopFrame,
    private focus?: string,
  ) {
    frame.scope.add(() => this.dialog?.close());
    frame.scope.add(
      frame.ctx.session.on(events.account, (event) => {
        const jil = payloadOf(event)?.get(keys.money.jil);
        // An account event without a balance is passed over. Reading it as 0 would make every
        // product look too dear.
        if (jil !== undefined) this.jilNow(numberOr(Number(jil)));
      }),
    );
  }

  /** A pending purchase goes first, so that the offer shows what it has changed. */
  async load(): Promise<void> {
    const { ctx } = this.frame;
    if (readPendingMallBuy()) {
      const answer = await resendPendingMallBuy(ctx);
      // Silent in one case: no answer came, and nothing is pending any more.
      if (answer || readPendingMallBuy()) this.tell(answer);
    }
    const reply = await ctx.session.itemMall(subs.itemMall.read);
    this.draw(readMallState(reply.state));
  }

  /** The odds of boxes come later than the offer. */
  render(): void {
    const { prizeOdds } = this.frame.ctx.game;
    // Does nothing while the page is out of the document, or when the cards already show these
    // odds.
    if (this.split.isConnected && prizeOdds && prizeOdds !== this.drawnOdds) this.draw(this.state);
  }

  private draw(state: MallState | null): void {
    const { frame, list, split } = this;
    // The answer may come after the player has gone to another tab. It is dropped then, since
    // drawing would overwrite that tab's page.
    if (!state || !frame.shows("mall")) return;
    this.state = state;
    this.drawnOdds = frame.ctx.game.prizeOdds;
    // Comes before the cards and the facts, which look their items up through the frame.
    frame.keepItems(state.items);
    const focused = state.rows.find(({ code }) => code === this.focus);
    // Used up by the first drawing, so that later ones don't take the player back from a product
    // picked since.
    this.focus = undefined;
    this.pickId = focused?.id ?? this.pickId;

    const rows = state.rows.filter(({ mine }) => mine || !this.mineOnly);
    this.cards = new Map(rows.map((row) => [row.id, mallCard(frame, row, () => this.pick(row))]));
    // Groups stand in the order in which their tabs first occur among all rows. One whose products
    // are all filtered out loses its heading too.
    const groups = [...new Set(state.rows.map(({ tab }) => tab))].flatMap((key) => {
      const cards = rows.filter(({ tab }) => tab === key).map(({ id }) => this.cards.get(id));
      return cards.length > 0 ? [bold(groupHeading(key), "ecgroup"), group("ecgrid", ...cards)] : [];
    });
    // Read before anything is replaced and set again after the page is redrawn, or the list could
    // jump back to its top.
    const { scrollTop } = list;
    redraw(list, groups);
    this.showPicked();
    redraw(frame.page, [this.head(state), split]);
    list.scrollTop = scrollTop;
    // The product asked for may be hidden by the filter, and there is no card to scroll to then.
    if (!focused || !this.cards.has(focused.id)) return;
    split.classList.add("picked");
    // The odds may have come by then, and new cards with them.
    requestAnimationFrame(() => this.cards.get(focused.id)?.scrollIntoView({ block: "nearest" }));
  }

  private head(state: MallState): HTMLElement {
    const topUp = topupGo(this.frame.ctx, state);
    this.showJil(state);
    return group(
      "echead ecmallhead",
      this.jilEl,
      topUp && topupButton(topUp, state),
      span(
        "muted small ecroomy",
        translate("ของจาก Item Mall ผูกไอดี (ใช้ได้ทุกตัวละครในไอดี) ส่งทางจดหมายเมื่อกระเป๋าเต็ม"),
      ),
      tickBox(translate(" ใช้ได้กับตัวละครนี้เท่านั้น"), this.mineOnly, (on) => {
        // The offer is already here, so the filter draws it again without asking the server.
        this.mineOnly = on;
        this.draw(state);
      }),
      topUp && span("muted small ecterms", topUp.terms),
    );
  }

  private showJil({ jil }: MallState): void {
    this.jilEl.textContent = translate("Jil ของคุณ: {jil}", { jil: formatAmount(jil) });
  }

  /**
   * Picking the same card again keeps the chosen number and makes no sound, but still opens the
   * detail, which the back button may have closed.
   */
  private pick({ id }: MallRow): void {
    if (id !== this.pickId) {
      this.pickId = id;
      this.wanted.qty = 1;
      guiSound("click");
    }
    this.showPicked();
    this.split.classList.add("picked");
  }

  private showPicked(): void {
    const { frame, state, split, wanted } = this;
    for (const [id, card] of this.cards) card.classList.toggle("on", id === this.pickId);
    // The product must be in the offer and also have a card. `pickId` isn't cleared otherwise, so
    // the product is picked again once the filter lets it through.
    const row = state?.rows.find(({ id }) => id === this.pickId && this.cards.has(id));
    if (!state || !row) {
      split.classList.remove("picked");
      this.detailEl.replaceChildren(emptyNote(translate("เลือกสินค้าเพื่อดูรายละเอียดและซื้อ")));
      return;
    }
    const onBuy = (n: number): void => {
      this.confirmBuy(row, n, touchFirst());
      guiSound("beep");
    };
    // Built anew each time, because the buy box holds a fixed balance and reads whether a purchase
    // is pending.
    const parts = [
      button("ecbtn ghost ecback", translate("กลับไปที่รายการ"), "back", () => split.classList.remove("picked")),
      productFacts(frame, row, state),
      buyBox({ row, jil: state.jil, topUp: topupGo(frame.ctx, state), wanted, onBuy }),
      ownValue(frame.items, row.code) &&
        button("ecbtn ghost eclinkbtn", translate("ดูในสารานุกรม"), "book", () =>
          frame.ctx.openBook(row.code, "mall"),
        ),
    ];
    redraw(this.detailEl, present(parts));
  }

  private confirmBuy(row: MallRow, n: number, unfocused: boolean): void {
    // Closes the last question first, so that two are never open for one page.
    this.dialog?.close();
    const question = purchaseQuestion(this.frame, row, n, this.state?.jil ?? 0);
    const close = openConfirmBox({ ...question, unfocused }, (accepted) => {
      this.dialog = null;
      if (accepted) void this.buy(row, n);
      else guiSound("cancel");
    });
    this.dialog = { row, n, close };
  }

  private async buy(row: MallRow, n: number): Promise<void> {
    const { frame } = this;
    // Checked again here, as a purchase may have become pending while the question stood open.
    if (readPendingMallBuy()) return frame.say(translate("รอคำตอบของการซื้อก่อนหน้า..."), true);
    // Not awaited yet: the request is started first, so that `showPicked` finds it pending and
    // draws the buy button off.
    const sent = startMallBuy(frame.ctx.session, row, n);
    frame.say(translate("กำลังซื้อ..."));
    this.showPicked();
    // The buy button is off now, and can't keep the focus.
    this.cards.get(row.id)?.focus({ preventScroll: true });
    const answer = await sent;
    // The page may have been closed during the wait, and nothing of it should be drawn or said
    // then.
    if (frame.scope.disposed) return;
    this.tell(answer);
    if (answer?.ret === 1) {
      if (answer.line) frame.ctx.chat?.system(answer.line);
      audioPlayer.play("coin");
    }
    // A refusal resets the number too. Without an answer it stays, as the purchase is still
    // undecided.
    if (answer) this.wanted.qty = 1;
    // An answer may come without a usable state. The detail is drawn again all the same, to bring
    // the button up to date.
    const state = readMallState(answer?.state);
    if (state) this.draw(state);
    else this.showPicked();
  }

  /**
   * There are three outcomes: bought, refused with a reason, and no answer. The last two are shown
   * as errors.
   */
  private tell(answer: ItemMallReply | null): void {
    if (answer?.ret === 1) this.frame.say(answer.line || translate("ซื้อแล้ว"));
    else this.frame.say(answer ? mallErrorText(answer.ret) : mallNoAnswerNotice, true);
  }

  private jilNow(jil: number): void {
    const { state, dialog } = this;
    if (!state || state.jil === jil) return;
    // Set before the check of the tab, so that the balance is right even if it changed while
    // another tab was shown.
    state.jil = jil;
    if (!this.frame.shows("mall")) return;
    this.showJil(state);
    this.showPicked();
    // An open question shows the old balance and may be barred because of it. It is replaced by
    // one for the same product and number.
    if (dialog) this.confirmBuy(dialog.row, dialog.n, true);
  }
}
