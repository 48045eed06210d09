// The general exchange lists. A trade has no request id, so one without an answer is never sent again.

import { serverSeconds } from "../../../core/clock";
import { sum } from "../../../core/numbers";
import { translate } from "../../../core/text";
import {
  canExchange,
  type ExchangeList,
  type ExchangeOffer,
  type ExchangeState,
  exchangeClosedLabel,
  exchangeErrorText,
  exchangeLeft,
  exchangeLimitText,
  exchangeNoAnswer,
  exchangePreviewLabel,
  exchangeUntilText,
  markPayable,
  readExchangeState,
} from "../../../game/rules/economy/exchange";
import { type RewardRecord, readRewards, rewardText } from "../../../game/rules/economy/rewards";
import { formatBangkokDay, formatDurationShort } from "../../../game/rules/format";
import { npcNameWithTown } from "../../../game/rules/npcs/npc-places";
import { subs } from "../../../net/codes";
import { isConnectionError, jsonOf } from "../../../net/replies";
import { makeElement } from "../../kit/elements";
import { redraw } from "../shared/placing";
import type { ShopFrame } from "./context";
import {
  button,
  type Choice,
  choiceButtons,
  disabledIf,
  emptyNote,
  group,
  muted,
  present,
  span,
} from "./parts";
import { rewardLine } from "./reward-line";

export class ExchangePage {
  private listKey: string | undefined;

  constructor(private readonly frame: ShopFrame) {}

  async load(): Promise<void> {
    const reply = await this.frame.ctx.session.exchange(subs.exchange.read);
    this.draw(readExchangeState(reply.state));
  }

  private draw(state: ExchangeState | null): void {
    const { frame } = this;
    if (!state || !frame.shows("exchange")) return;
    frame.keepItems(state.items);
    const { lists } = state;
    const list = lists.find(({ key }) => key === this.listKey) ?? lists.at(0);
    this.listKey = list?.key;
    const choose = (key: string): void => {
      this.listKey = key;
      this.draw(state);
    };
    const choices = lists.map(({ key, name, preview }): Choice => [key, preview ? `${name} (GM)` : name]);
    const npcs = state.npcs.map((key) => npcNameWithTown(key, frame.ctx.game.data?.towns ?? {})).join(", ");
    const time = formatDurationShort(state.reset);
    const parts = [
      group(
        "echead muted small",
        translate("แลกของตามจำนวนต่อวันและทั้งหมดของแต่ละรายการ (วันใหม่ เที่ยงคืนเวลาไทย อีก {time})", { time }),
      ),
      list && lists.length > 1 && group("ecsub", ...choiceButtons("ecsubtab", choices, list.key, choose)),
      list?.preview && group("exlist-gm", exchangePreviewLabel(list)),
      list && !list.preview && list.until > 0 && group("exlist-note", exchangeUntilText(list.until)),
      ...(list?.offers.map((offer) => this.offerRow(state, list, offer)) ?? []),
      !list?.offers.length && emptyNote(translate("ตอนนี้ยังไม่มีรายการแลก")),
      npcs &&
        makeElement(
          "p",
          "exlist-note",
          translate("แลกของเพิ่มเติมได้ที่ NPC: {npcs} (คุยกับ NPC เพื่อเปิดรายการ)", { npcs }),
        ),
    ];
    redraw(frame.page, present(parts));
  }

  private cell(reward: RewardRecord, tip: string, isLacking = false): HTMLElement {
    const { k, c = "", n } = reward;
    const cell =
      k === "item"
        ? Object.assign(group("excell", this.frame.icon(c), `${this.frame.item(c).name} x${n}`), {
            title: tip,
          })
        : group("excell ecgil", rewardText(reward, String));
    cell.classList.toggle("red", isLacking);
    return cell;
  }

  private offerRow(state: ExchangeState, list: ExchangeList, offer: ExchangeOffer): HTMLElement {
    const countOf = (wanted = ""): number =>
      sum(this.frame.ctx.game.bag.map(({ code, qty }) => (code === wanted ? qty : 0)));
    const give = markPayable(offer, countOf, state);
    const time =
      exchangeClosedLabel(offer, serverSeconds()) ||
      (offer.until > 0 && translate("ถึง {day}", { day: formatBangkokDay(offer.until - 1) }));
    const trade = button("ecbtn", translate("แลก"), `offer ${offer.id}`, (self) => this.trade(offer, self));
    return group(
      offer.open ? "exrow" : "exrow off",
      group(
        "exside",
        ...give.map((cost) => this.cell(cost, translate("มี {have}", { have: countOf(cost.c) }), !cost.ok)),
      ),
      span("exarrow", "→"),
      group(
        "exside",
        ...offer.get.map((reward) => this.cell(reward, reward.b ? translate("ได้รับแบบผูกไอดี") : "")),
      ),
      muted(exchangeLimitText(offer)),
      group(
        "extags",
        offer.bound && span("ectag tb", translate("ผูกไอดี")),
        exchangeLeft(offer) <= 0 && span("ectag td", translate("ครบแล้ว")),
        time && span("ectag tw", time),
      ),
      disabledIf(!canExchange(list, offer, give), trade),
    );
  }

  private async trade({ id, ver }: ExchangeOffer, pressed: HTMLButtonElement): Promise<void> {
    const { frame } = this;
    pressed.disabled = true;
    try {
      const { ret, line, state } = await frame.ctx.session.exchange(subs.exchange.take, id, "", ver);
      if (ret === 1)
        frame.say(translate("แลกแล้ว ได้รับ {items}", { items: rewardLine(frame, readRewards(jsonOf(line))) }));
      else frame.say(exchangeErrorText(ret), true);
      this.draw(readExchangeState(state));
    } catch (error) {
      if (!isConnectionError(error)) return frame.say(translate("ไม่สำเร็จ"), true);
      frame.say(exchangeNoAnswer, true);
      // Answers come in the order of their requests: the bag is there before the lists are drawn.
      void frame.ctx.rereadBag();
      await frame.show("exchange");
    }
  }
}
