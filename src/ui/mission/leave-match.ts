// The HUD's button by which a player gives up a match, and the question that it asks first.

import { realClock, type TimerId } from "../../core/clock";
import type { Undo } from "../../core/scope";
import { translate } from "../../core/text";
import { bodyClasses } from "../kit/class-names";
import { openDialog } from "../kit/dialog";
import { makeButton, makeElement } from "../kit/elements";
import { guiSound } from "../kit/gui-sound";
import { markWhileShown } from "../kit/shown-marks";
import "./leave-match.css";

/** What the button needs to know of a run. */
export interface Match {
  readonly pvp: boolean;
  readonly ended: boolean;
}

const lookEvery = 500;

export class LeaveMatchButton {
  readonly btn = makeButton("pvpleave");
  private run: Match | null = null;
  private leave: (() => void) | null = null;
  private watch: TimerId | null = null;
  private close: (() => void) | null = null;
  private readonly unmark: Undo;

  constructor(host: HTMLElement) {
    const { btn } = this;
    const label = translate("ออกจากแมตช์");
    btn.hidden = true;
    btn.title = translate("ออกจากแมตช์ (ยอมแพ้ กลับเมือง)");
    btn.ariaLabel = label;
    btn.append(
      makeElement("i", "pvx"),
      makeElement("span", "pvl-long", label),
      makeElement("span", "pvl-short", translate("ออก")),
    );
    btn.addEventListener("click", () => this.ask());
    host.append(btn);
    this.unmark = markWhileShown(btn, bodyClasses.withLeaveButton);
  }

  get active(): boolean {
    return this.run !== null && !this.run.ended;
  }

  set(run: Match | null, leave: (() => void) | null = null): void {
    this.run = run?.pvp ? run : null;
    this.leave = leave;
    realClock.clearInterval(this.watch);
    this.watch = this.run && realClock.setInterval(() => this.refresh(), lookEvery);
    this.refresh();
  }

  refresh(): void {
    this.btn.hidden = !this.active;
    if (!this.active) this.close?.();
  }

  ask(): void {
    if (!this.active || this.close) return;
    guiSound("shuffle");
    const box = makeElement("div", "pvl");
    const heading = makeElement("h2", "pvl-title", translate("ออกจากแมตช์นี้?"));
    const text = makeElement("p", "pvl-desc", translate("ออกตอนนี้ถือว่ายอมแพ้ ไม่ได้รับรางวัล และกลับเมืองทันที"));
    const stay = makeButton("pvl-btn", translate("ยกเลิก"));
    const go = makeButton("pvl-btn pvl-go", translate("ออกจากแมตช์"));
    const buttons = makeElement("div", "pvl-btns");
    heading.id = "pvl-title";
    text.id = "pvl-desc";
    box.setAttribute("aria-describedby", text.id);
    buttons.append(stay, go);
    box.append(heading, text, buttons);

    const cancel = (): void => {
      guiSound("cancel");
      this.close?.();
    };
    const { scope } = openDialog({
      className: "pvl-dim",
      box,
      heading,
      answers: [stay, go],
      focus: stay,
      onLeave: cancel,
    });
    this.close = () => {
      this.close = null;
      scope.dispose();
    };
    stay.addEventListener("click", cancel);
    go.addEventListener("click", () => {
      const { leave } = this;
      this.set(null);
      leave?.();
    });
  }

  dispose(): void {
    this.set(null);
    this.unmark();
    this.btn.remove();
  }
}
