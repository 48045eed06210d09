// The tab of the ranked duel: the own standing, the queue's button, the leaders, the rules and the prizes.
import { serverSeconds } from "../../../core/clock";
import { refusalTexts, translate } from "../../../core/text";
import { formatAmount } from "../../../game/rules/economy/rewards";
import type { DuelState } from "../../../game/rules/events/records";
import { formatClock, formatHoursMinutes } from "../../../game/rules/events/time-texts";
import { subs } from "../../../net/codes";
import { windowRefusals } from "../../../net/window-refusals";
import { actionButton, makeElement } from "../../kit/elements";
import type { PageHost } from "./page";
import { classes, helpLine, holder, pageHead, updateInPlace } from "./parts";

const queueErrorText = refusalTexts(windowRefusals.duelQueue, {
  closed: "ตอนนี้คิวดวลปิดอยู่",
  level: "ต้องเลเวล {lv} ขึ้นไป",
  notInTown: "เข้าคิวได้เฉพาะในเมือง",
  engaged: "ออกจากทีมภารกิจก่อน",
});

function hoursText({ open, hours, closesAt, disabled, opensAt }: DuelState, now: number): string {
  if (open && hours) return translate("● เปิดอยู่ · ปิดใน {left}", { left: formatHoursMinutes(closesAt - now) });
  if (open) return translate("● เปิดตลอด");
  if (disabled) return translate("ปิดใช้งานชั่วคราว");
  if (opensAt > 0) return translate("ปิดอยู่ · เปิดอีกใน {left}", { left: formatHoursMinutes(opensAt - now) });
  return translate("ปิดอยู่");
}

function progressLine({ me: { matches, prizePlace, prizeJil }, minMatches: min }: DuelState): HTMLElement {
  const ok = matches >= min;
  const values = { min, n: Math.min(matches, min), done: ok ? translate(" ครบแล้ว") : "" };
  const prize = translate(" · ตอนนี้อันดับรางวัล {place} ({jil} Jil ถ้าจบตอนนี้)", {
    place: prizePlace,
    jil: formatAmount(prizeJil),
  });
  return holder(
    "p",
    classes("evdprog", { ok }),
    translate("รางวัลฤดูกาลต้องดวลที่นับคะแนน {min} นัด · คุณ {n}/{min}{done}", values),
    ok && prizePlace > 0 && makeElement("small", null, prize),
  );
}

function lastSeasonText(
  { season, eligible, place, tier, jil, paid, matches }: NonNullable<DuelState["last"]>,
  min: number,
): string {
  if (!eligible)
    return translate("ฤดูกาล {season}: ดวลที่นับคะแนน {n}/{min} นัด ยังไม่ถึงรางวัล", { season, n: matches, min });
  const amount = { jil: formatAmount(jil) };
  const won = paid
    ? translate("ได้รับ {jil} Jil (เข้าไอดีแล้ว แจ้งทางจดหมาย)", amount)
    : translate("จะได้รับ {jil} Jil", amount);
  const prize = jil > 0 ? won : translate("ไม่ได้รับรางวัล");
  return translate("ฤดูกาล {season}: อันดับ {place} · {tier} · {prize}", { season, place, tier, prize });
}

function standingBox(duel: DuelState): HTMLElement {
  const { rating, tier, wins, losses, draws, best, streak, place, matches } = duel.me;
  const record = {
    wins,
    losses,
    draws,
    best: formatAmount(best),
    streak: streak > 1 ? translate(" · ชนะติดกัน {n}", { n: streak }) : "",
  };
  const rank =
    place > 0
      ? translate("อันดับ {place} · นับคะแนนแล้ว {n} นัด", { place, n: matches })
      : translate("ยังไม่มีอันดับในฤดูกาลนี้");
  return holder(
    "div",
    "evduel",
    holder("div", "evdrating", makeElement("b", null, formatAmount(rating)), tier),
    holder(
      "div",
      "",
      makeElement(
        "p",
        null,
        translate("ชนะ {wins} · แพ้ {losses} · เสมอ {draws} · สูงสุด {best}{streak}", record),
      ),
      makeElement("p", null, rank),
      progressLine(duel),
      duel.last && makeElement("p", "evdlast", lastSeasonText(duel.last, duel.minMatches)),
    ),
  );
}

function topList({ top }: DuelState): HTMLElement {
  const cells = top.flatMap(({ name, rating, tier, wins, losses }, i) => [
    makeElement("span", null, `${i + 1}. ${name}`),
    makeElement("span", "evdscore", `${formatAmount(rating)} ${tier} · ${wins}-${losses}`),
  ]);
  const nobody = top.length === 0 && helpLine(translate("ยังไม่มีผู้เล่นในฤดูกาลนี้ — เป็นคนแรก!"));
  return holder("div", "evdtop", makeElement("b", null, translate("อันดับสูงสุด")), nobody, ...cells);
}

const rulesText = ({ minLv, start, newMatches, pairDaily, seasonEnds }: DuelState, now: number): string =>
  translate("เลเวล {lv}+ อยู่ในเมือง จับคู่กับผู้เล่นคะแนนใกล้กัน (ช่วงกว้างขึ้นเมื่อรอนาน) สู้ใน One on One Bout ฝ่ายแรกที่ล้มแพ้ ", {
    lv: minLv,
  }) +
  translate(
    "ออกจากด่านหรือหลุดถือว่าแพ้ · เริ่ม {start} คะแนน แบบ Elo ({first} นัดแรกได้/เสียมากกว่า) คู่เดิมนับคะแนนได้ {pair} นัดต่อวัน ",
    { start: formatAmount(start), first: newMatches, pair: pairDaily },
  ) +
  translate("· ฤดูกาลรีเซ็ตทุกต้นเดือน (อีก {left})", { left: formatHoursMinutes(seasonEnds - now) });

function prizesText({ minMatches, prizes }: DuelState): string {
  // Apart from the ranks, which are numbers too.
  const [top1, top3, top10] = [prizes.top1, prizes.top3, prizes.top10].map(
    (jil) => `= ${formatAmount(jil)} Jil`,
  );
  const tiers = prizes.tiers
    .map(({ name, rating, jil }) => `${name} ${formatAmount(rating)}+ ${formatAmount(jil)}`)
    .join(" / ");
  return (
    translate(
      "รางวัลสิ้นฤดูกาล (Jil, ต้องดวลที่นับคะแนนอย่างน้อย {min} นัด): อันดับ 1 {top1} · อันดับ 2-3 {top3} · อันดับ 4-10 {top10} ",
      { min: minMatches, top1, top3, top10 },
    ) +
    translate("· ระดับ (ได้เพิ่มจากรางวัลอันดับ): {tiers} ", { tiers }) +
    translate("· จ่ายหลังเที่ยงคืนวันที่ 1 ของเดือนถัดไป เข้าไอดีโดยตรงพร้อมจดหมายแจ้ง")
  );
}

/** The button outlives its drawings, so it asks how things stand when it is pressed. */
async function switchQueue(host: PageHost): Promise<void> {
  const { duel } = host.k;
  if (host.busy || !duel) return;
  host.busy = true;
  host.render(true);
  const ret = await host.k.duelOp(duel.queue.in ? subs.duelQueue.leave : subs.duelQueue.join);
  host.busy = false;
  host.msg = ret === 1 ? null : { text: queueErrorText(ret, "เข้าคิวไม่ได้", { lv: duel.minLv }), bad: true };
  host.render(true);
}

export function drawDuel(host: PageHost): void {
  const { duel } = host.k;
  const now = serverSeconds();
  if (!duel) {
    host.page.replaceChildren(helpLine(translate("กำลังโหลด..."), "evhelp evonly"));
    return;
  }
  const { queue, season } = duel;
  const label = queue.in
    ? translate("ออกจากคิว (รอแล้ว {time} · ในคิว {n} คน)", {
        time: formatClock(now - queue.since),
        n: queue.size,
      })
    : translate("เข้าคิวดวล 1 ต่อ 1");
  const button = actionButton(label, () => void switchQueue(host), "evbtn gold");
  button.disabled = host.busy || !(queue.in || duel.open);
  updateInPlace(host.page, [
    pageHead(translate("ดวลจัดอันดับ · ฤดูกาล {season}", { season }), hoursText(duel, now)),
    standingBox(duel),
    holder("div", "evfoot", button),
    host.msgLine(),
    topList(duel),
    helpLine(rulesText(duel, now), "evhelp evrules"),
    helpLine(prizesText(duel), "evhelp evrules"),
  ]);
}
