// The two pages on which rewards are simply claimed: the daily check-in, and the steps of online time.
import { translate } from "../../../core/text";
import { formatAmount, type RewardRecord } from "../../../game/rules/economy/rewards";
import { type EventsState, isStepReady, type OnlineStep } from "../../../game/rules/events/records";
import { formatClock, formatHoursMinutes, formatMinutesOrHours } from "../../../game/rules/events/time-texts";
import { subs } from "../../../net/codes";
import { checkRow, makeElement, makeImage } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { showIf, showText } from "../../kit/show";
import { skinImage } from "../../kit/skin";
import { redraw } from "../shared/placing";
import { tellWhenTapped } from "../shared/tooltip";
import type { PageHost } from "./page";
import {
  claimErrorText,
  classes,
  helpLine,
  holder,
  keyedButton,
  pageHead,
  readyDot,
  rewardIcon,
} from "./parts";

export class ClaimPages {
  /** These count by themselves between two drawings. */
  private readonly reset = makeElement("span", "evreset");
  private readonly time = makeElement("b");
  private readonly idle = makeElement("p", "evidle");
  private readonly fill = makeElement("i");
  private readonly next = makeElement("p", "evnext");
  /** The day that has just been claimed: its stamp comes down once. */
  private stamped = 0;

  constructor(private readonly host: PageHost) {}

  drawCheckIn(state: EventsState): void {
    const { host } = this;
    const { days, round, total, claimed, can } = state.checkin;
    const today = can ? claimed + 1 : 0;
    const label = can ? translate("รับรางวัลวันที่ {n}", { n: today }) : translate("วันนี้รับแล้ว กลับมาพรุ่งนี้");
    const claim = keyedButton("claim", "evbtn gold", () => void this.takeCheckin(today), label);
    claim.disabled = !can || host.busy;
    const auto = checkRow(translate("เปิดหน้านี้เองวันละครั้งเมื่อเข้าเกม"), host.k.opensByItself, (on) => {
      host.k.opensByItself = on;
    });
    auto.querySelector("input")?.setAttribute("data-key", "auto");
    const grid = holder("div", "evgrid", ...days.map((rewards, i) => this.makeDay(state, i + 1, rewards)));
    const scrolled = host.page.querySelector(".evgrid")?.scrollTop;
    redraw(host.page, [
      pageHead(
        translate("เช็คอินสะสม {days} วัน", { days: days.length }),
        translate("รอบที่ {round} · สะสมทั้งหมด {total} วัน", {
          round: formatAmount(round),
          total: formatAmount(total),
        }),
      ),
      helpLine(translate("รับได้วันละครั้งต่อบัญชี · ข้ามวันไม่เสียความคืบหน้า · วันใหม่เริ่ม 00:00 น. เวลาไทย")),
      grid,
      holder("div", "evfoot", claim, this.reset, auto),
      host.msgLine(),
    ]);
    if (scrolled === undefined) grid.querySelector(".now")?.scrollIntoView({ block: "nearest" });
    else grid.scrollTop = scrolled;
    this.tick(state);
  }

  private makeDay({ checkin }: EventsState, n: number, rewards: readonly RewardRecord[]): HTMLElement {
    const { k } = this.host;
    const [main, second] = rewards;
    const got = n <= checkin.claimed;
    const count = main?.k === "item" && main.n > 1 && makeElement("b", null, `x${formatAmount(main.n)}`);
    const note = main && main.k !== "item" ? k.rewardText(main) : second && `+${k.rewardText(second)}`;
    const day = holder(
      "div",
      classes("evday", { got, now: checkin.can && n === checkin.claimed + 1, ms: checkin.ms.includes(n) }),
      makeElement("span", null, translate("วันที่ {n}", { n })),
      holder("div", "evcell", main && rewardIcon(main), count),
      holder("small", "", note),
      got && makeImage(skinImage("complete/stamp"), classes("evstamp", { new: n === this.stamped })),
    );
    day.title = translate("วันที่ {n}: {rewards}", { n, rewards: k.rewardsText(rewards, " + ") || "-" });
    return tellWhenTapped(day);
  }

  drawOnline(state: EventsState): void {
    const { host } = this;
    const { idleMin, steps } = state.online;
    const list = holder(
      "div",
      "evsteps",
      ...steps.map((step, i) => this.makeStep(i + 1, step, isStepReady(state, step))),
    );
    const scrolled = host.page.querySelector(".evsteps")?.scrollTop ?? 0;
    redraw(host.page, [
      pageHead(translate("ออนไลน์รับ Jil"), this.time),
      helpLine(
        translate("นับเวลารวมทุกตัวละครในบัญชี · หยุดนับเมื่อไม่ได้เล่น {idle} นาที · เริ่มนับใหม่ 00:00 น. เวลาไทย", {
          idle: idleMin,
        }),
      ),
      this.idle,
      holder("div", "evbar", this.fill),
      this.next,
      list,
      host.msgLine(),
    ]);
    list.scrollTop = scrolled;
    this.tick(state);
  }

  private makeStep(number: number, { min, got, r }: OnlineStep, ready: boolean): HTMLElement {
    const { k, busy } = this.host;
    const take = (): void =>
      void this.take(subs.eventClaim.online, number, translate("รางวัลออนไลน์ {m} นาที", { m: min }));
    const label = got ? translate("รับแล้ว") : ready ? translate("รับ Jil") : translate("ยังไม่ถึงเวลา");
    const button = keyedButton(
      `step${number}`,
      classes("evbtn", { gold: ready, dot: ready }),
      take,
      label,
      readyDot(),
    );
    button.disabled = !ready || busy;
    return holder(
      "div",
      classes("evstep", { got, now: ready }),
      makeElement("b", null, formatMinutesOrHours(min)),
      holder("span", "", ...r.flatMap((reward) => [rewardIcon(reward, "small"), k.rewardText(reward)])),
      button,
    );
  }

  tick({ online: { steps, idle, idleMin } }: EventsState): void {
    const { resetIn, onlineNow } = this.host.k;
    showText(this.reset, translate("วันใหม่ในอีก {time}", { time: formatClock(resetIn) }));
    showText(this.time, translate("เวลาวันนี้ {time}", { time: formatHoursMinutes(onlineNow) }));
    showText(
      this.idle,
      idle ? translate("หยุดนับชั่วคราว: ไม่ได้เล่นเกิน {idle} นาที เล่นต่อเพื่อสะสมเวลา", { idle: idleMin }) : "",
    );
    showIf(idle, this.idle);
    const next = steps.find(({ got, min }) => !got && min * 60 > onlineNow);
    const goal = (next ?? steps.at(-1))?.min ?? 0;
    this.fill.style.width = `${Math.min(100, (100 * onlineNow) / Math.max(1, goal * 60))}%`;
    const left = formatHoursMinutes(goal * 60 - onlineNow);
    showText(
      this.next,
      next ? translate("ขั้นถัดไป {m} นาที · อีก {left}", { m: goal, left }) : translate("ครบทุกขั้นของวันนี้แล้ว"),
    );
  }

  private takeCheckin(day: number): Promise<void> {
    return this.take(subs.eventClaim.checkIn, 0, translate("รางวัลเช็คอินวันที่ {day}", { day }), day);
  }

  private async take(kind: number, which: number, label: string, stamp = 0): Promise<void> {
    const { host } = this;
    if (host.busy) return;
    host.busy = true;
    const result = await host.k.claim(kind, which);
    host.busy = false;
    if (result.ret === 1) {
      guiSound("questComplete");
      this.stamped = stamp;
      // A day may give nothing but its stamp.
      host.say(translate("ได้รับ {what}", { what: host.k.reportPrizes(label, result.given) || "-" }));
    } else
      host.refuse(claimErrorText(result, "ยังไม่ได้รับคำตอบ กรุณาตรวจสอบสถานะก่อนลองรับอีกครั้ง", "รับรางวัลไม่สำเร็จ"));
    host.render();
    this.stamped = 0;
  }
}
