// The schedule tab: the server's timed events and the staff's buff, with their countdowns.
import { serverSeconds } from "../../../core/clock";
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import type { Schedule, TimedEvent } from "../../../game/rules/events/records";
import {
  formatEventLength,
  formatHoursMinutes,
  formatHundredths,
  formatThaiWeekTime,
} from "../../../game/rules/events/time-texts";
import { actionButton, makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import type { PageHost } from "./page";
import { classes, helpLine, holder, pageHead, updateInPlace } from "./parts";

/**
 * The kinds "festival" and "duel" are absent because effectText answers for them before it looks
 * here. A kind that is not listed is shown by its own name.
 */
const eventBonusLabels: Readonly<Record<string, string>> = {
  golden: "EXP / Gil",
  exp: "EXP",
  gil: "Gil",
  drop: translate("ดรอป"),
  guildboss: translate("GP บอสกิลด์"),
};

const openText = (seconds: number): string =>
  translate("● เปิดอยู่ · เหลือ {left}", { left: formatHoursMinutes(seconds) });

const row = (className: string, name: string, line: string, state: string): HTMLElement =>
  holder(
    "div",
    className,
    makeElement("b", null, name),
    makeElement("small", null, line),
    makeElement("span", null, state),
  );

function effectText({ kind, pct }: TimedEvent, { festival }: Schedule): string {
  if (kind === "festival") return translate("เปิดด่าน {list}", { list: festival.join(", ") });
  if (kind === "duel") return translate("เปิดคิวดวลจัดอันดับ");
  return `${ownValue(eventBonusLabels, kind) ?? kind} x${formatHundredths(pct)}`;
}

/**
 * The order of the checks matters: a disabled event reads as disabled even if it is marked as on,
 * and nextAt is only read for one that is not running. A nextAt of 0 or less means that no round
 * is coming, so no countdown is made from it.
 */
function stateText({ enabled, on, endsAt, nextAt }: TimedEvent, now: number): string {
  if (!enabled) return translate("ปิดใช้งาน");
  if (on) return openText(endsAt - now);
  if (nextAt <= 0) return translate("ยังไม่มีรอบ");
  return translate("ครั้งถัดไป {when} (อีก {left})", {
    when: formatThaiWeekTime(nextAt),
    left: formatHoursMinutes(nextAt - now),
  });
}

/**
 * Taking out replace and until leaves the percentages in pct, whose names must match the places
 * {exp}, {gil}, {drop} and {gp} in the text.
 */
function buffRow({ replace, until, ...pct }: NonNullable<Schedule["gm"]>, now: number): HTMLElement {
  const mode = replace ? translate("(ใช้แทนกิจกรรมตามเวลา)") : translate("(ซ้อนกับกิจกรรมตามเวลา)");
  const line = translate("EXP {exp}% · Gil {gil}% · ดรอป {drop}% · GP {gp}% {mode}", { ...pct, mode });
  return row("evsrow on gm", translate("บัฟทั้งเซิร์ฟจาก GM"), line, openText(until - now));
}

export function drawSchedule(host: PageHost, schedule: Schedule): void {
  const { pct, gm, events, cap } = schedule;
  // Read once, so that all rows of one drawing count down from the same second.
  const now = serverSeconds();
  // Of several enabled duels only the last gets the button. When there is none this is undefined,
  // which equals no event, so no button is made.
  const lastDuel = events.findLast(({ kind, enabled }) => kind === "duel" && enabled);
  const goToDuel = (): void => {
    guiSound("toggle");
    host.show("duel");
  };
  const rows = events.map((event) => {
    const { name, days, start, minutes, on, enabled } = event;
    const line = translate("{days} {start} น. · {dur} · {what}", {
      days,
      start,
      dur: formatEventLength(minutes),
      what: effectText(event, schedule),
    });
    const made = row(classes("evsrow", { on, off: !enabled }), name, line, stateText(event, now));
    if (event === lastDuel) made.append(actionButton(translate("ไปที่ดวลจัดอันดับ"), goToDuel, "evbtn evgo"));
    return made;
  });
  // The buff goes in before the test for emptiness, so a buff without any events still counts as
  // something to show.
  if (gm) rows.unshift(buffRow(gm, now));
  if (rows.length === 0) rows.push(helpLine(translate("ยังไม่มีกิจกรรมตามเวลา")));
  // Keeps the keys and formats the values, so that the result can fill the places in the heading
  // by name.
  const factors = Object.fromEntries(
    Object.entries(pct).map(([kind, value]) => [kind, formatHundredths(value)]),
  );
  // Rows are matched by position and class. One that turns from off to on gets another class and
  // is replaced, while one whose countdown alone has changed only gets new text. A kept button
  // still has the listener of an earlier drawing, which is why goToDuel uses nothing but the host.
  updateInPlace(host.page, [
    pageHead(
      translate("ตารางกิจกรรม"),
      translate("ตอนนี้: EXP x{exp} · Gil x{gil} · ดรอป x{drop} · GP บอสกิลด์ x{gp}", factors),
    ),
    helpLine(
      translate("กิจกรรมเปิด-ปิดตามเวลาไทย จะประกาศในแชตระบบก่อนเริ่ม · กิจกรรมหลายอย่างพร้อมกันคูณกัน รวมไม่เกิน x{cap}", {
        cap: formatHundredths(cap),
      }),
    ),
    holder("div", "evsched", ...rows),
  ]);
}
