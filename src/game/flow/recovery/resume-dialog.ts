// Asks a player who has just logged in whether he wants back into the mission that waits for him.

import { realClock } from "../../../core/clock";
import type { Undo } from "../../../core/scope";
import { translate } from "../../../core/text";
import type { PendingMission } from "../../../net/session/session-mission";
import { openDialog } from "../../../ui/kit/dialog";
import { makeButton, makeElement, makeImage } from "../../../ui/kit/elements";
import { showText } from "../../../ui/kit/show";
import type { CharacterSlot } from "../../rules/characters/characters";
import { formatMinSec } from "../../rules/format";
import "./resume-dialog.css";

/** What the dialog tells of the mission. */
interface WaitingMission {
  readonly name: string;
  readonly scenes: readonly unknown[];
}

export interface ResumeDialogOptions {
  readonly info: PendingMission;
  readonly ch: CharacterSlot;
  /** None when the mission list doesn't know it. */
  readonly mission: WaitingMission | null;
  /** The character's picture. */
  readonly portrait: string;
  /** Answers false when there was nothing to go back to. */
  onResume(): Promise<boolean>;
  /** "gone" after a resume that came too late. */
  onLeave(reason?: "gone"): Promise<void> | void;
}

/** How far the mission had come, as far as there is something to tell. */
export function progressLine({ stage, kills, elapsed }: PendingMission, stages: number): string {
  const parts: string[] = [];
  if (stages > 1)
    parts.push(translate("ด่าน {stage}/{stages}", { stage: Math.min(stages, stage + 1), stages }));
  if (kills > 0) parts.push(translate("ปราบแล้ว {kills}", { kills }));
  if (elapsed > 0) parts.push(translate("เล่นไปแล้ว {time}", { time: formatMinSec(elapsed) }));
  return parts.join(" · ");
}

/** Who plays the mission, which it is, and how far it had come. */
function missionCard({ info, ch, mission, portrait }: ResumeDialogOptions, name: string): HTMLElement[] {
  const medal = makeElement("span", "rsm-medal");
  medal.append(makeImage(portrait));
  const about = makeElement("div", "rsm-about");
  about.append(
    makeElement("b", null, ch.level > 0 ? `${name}  lv.${ch.level}` : name),
    makeElement("span", null, mission?.name || translate("ภารกิจ {code}", { code: info.code })),
    makeElement("small", null, progressLine(info, mission?.scenes.length ?? 0)),
  );
  return [medal, about];
}

/** Calls back every second with the seconds that are left, for the first time at once. */
function countDown(seconds: number, tell: (left: number) => void): Undo {
  const deadline = realClock.now() + seconds * 1000;
  const count = (): void => tell((deadline - realClock.now()) / 1000);
  count();
  const timer = realClock.setInterval(count, 1000);
  return () => realClock.clearInterval(timer);
}

/** Shows the dialog; gives back what closes it. */
export function showResumeDialog(options: ResumeDialogOptions): () => void {
  const { info, ch, onResume, onLeave } = options;
  const name = info.name || ch.name;
  const box = makeElement("div", "rsm");
  box.setAttribute("aria-describedby", "rsm-desc");
  const title = makeElement("h2", null, translate("กลับไปเล่นภารกิจต่อ?"));
  title.id = "rsm-title";
  const text = makeElement(
    "p",
    null,
    translate("เล่นต่อด้วย {name} หรือออกจากภารกิจเดิมเฉพาะคุณ แล้วกลับเมือง", { name }),
  );
  text.id = "rsm-desc";
  const countdown = makeElement("p", "rsm-left");
  const resume = makeButton("ok", translate("เล่นต่อ"));
  const leave = makeButton("ghost", translate("ไม่กลับเข้าร่วม"));
  const status = makeElement("p", "rsm-status");
  status.setAttribute("role", "status");
  const row = makeElement("div", "rsm-btns");
  row.append(resume, leave);
  box.append(title, ...missionCard(options, name), text, countdown, row, status);
  const { scope } = openDialog({
    className: "rsm-dim",
    box,
    heading: title,
    under: [...document.body.children],
    answers: [resume, leave],
  });

  const party =
    info.players > 0
      ? translate("ทีมของคุณยังเล่นต่ออยู่ ({n} คน)", { n: info.players })
      : translate("ภารกิจหยุดรอคุณอยู่");
  function showLeft(left: number): void {
    if (left > 0) {
      const time = formatMinSec(left);
      showText(countdown, translate("{party} · เก็บที่ไว้ให้อีก {time}", { party, time }));
      return;
    }
    resume.disabled = true;
    showText(leave, translate("กลับเมือง"));
    showText(countdown, translate("หมดเวลาแล้ว ภารกิจนี้ไม่รอแล้ว"));
  }

  function choose(text: string, act: () => Promise<unknown>): void {
    if (scope.disposed) return;
    resume.disabled = leave.disabled = true;
    showText(status, text);
    scope.dispose();
    act().catch((error: unknown) => console.warn("[resume]", error));
  }
  resume.addEventListener("click", () =>
    choose(translate("กำลังกลับเข้าภารกิจ..."), async () => {
      if (!(await onResume())) await onLeave("gone");
    }),
  );
  leave.addEventListener("click", () => choose(translate("กำลังกลับเมือง..."), async () => onLeave()));

  scope.add(countDown(info.left, showLeft));
  (resume.disabled ? leave : resume).focus();
  return () => scope.dispose();
}
