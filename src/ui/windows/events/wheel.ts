// The lucky wheel with its buttons and odds. The server draws the slice; the wheel only turns to it.
import { realClock } from "../../../core/clock";
import { random } from "../../../core/random";
import { translate } from "../../../core/text";
import { formatAmount } from "../../../game/rules/economy/rewards";
import type { EventsState } from "../../../game/rules/events/records";
import { rotationAt, sliceUnderPointer, spinTime, wheelTarget } from "../../../game/rules/events/wheel-turn";
import { itemIconUrl } from "../../../game/rules/items/items";
import { subs } from "../../../net/codes";
import { makeElement, makeImage, restartClass } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { skinImage } from "../../kit/skin";
import { beginSuspense } from "../../kit/suspense";
import { redraw } from "../shared/placing";
import { tellWhenTapped } from "../shared/tooltip";
import type { PageHost } from "./page";
import { claimErrorText, classes, helpLine, holder, keyedButton, rewardIcon } from "./parts";

type Wheel = EventsState["wheel"];
type Slice = Wheel["slices"][number];

/**
 * The number is sent with the claim as it stands, and it is also part of the button's key.
 */
const modes = { free: 0, ticket: 1, jil: 2 };
/**
 * Taken in turn by the slice's index, so that slices that follow each other differ in colour.
 */
const rareColours = ["#ffd977", "#f1c95a"];
const plainColours = ["#f2e3bd", "#dcc08a", "#efd7a3", "#cfae74"];
/** Of the disc's size, in percent. */
const labelDistance = 34;

/**
 * A spin goes from a button to spin(), which asks the server, then to turnTo(), which moves the
 * disc to the slice that was named, and only when it stops is the prize told. First host.busy and
 * then spinning keep a second spin from starting meanwhile.
 */
export class LuckyWheel {
  spinning = false;
  /** The Jil that is shown while it turns: the true amount would give a prize away. */
  jilHeld = 0;
  /**
   * The angle at which the disc rests, in degrees. It changes only when a turn ends, and the next
   * turn starts from it.
   */
  private rot = 0;
  /**
   * The index of the slice to mark as won; null from the start of a spin until the wheel stops.
   */
  private won: number | null = null;
  private readonly disc = makeElement("div", "evwheel");
  private readonly pointer = makeElement("div", "evpointer");
  /**
   * Built once and put into each new drawing, so the disc keeps its angle and its classes when the
   * page is drawn while it turns.
   */
  private readonly frame = holder(
    "div",
    "evwheelwrap",
    holder("div", "evwheelclip", this.disc),
    makeElement("div", "evhub"),
    this.pointer,
  );
  private readonly odds = makeElement("details", "evodds");

  constructor(private readonly host: PageHost) {}

  draw(state: EventsState, chooser: HTMLElement): void {
    const { page } = this.host;
    const { wheel } = state;
    const { free, freeLeft, paid, paidLeft } = wheel;
    // The panel is made anew by each drawing, so its scrolling must be read before the old one
    // goes and set again once the new one is in the page.
    const scrolled = page.querySelector(".evspin")?.scrollTop ?? 0;
    this.drawDisc(wheel.slices);
    this.drawOdds(wheel);
    const panel = holder(
      "div",
      "evspin",
      makeElement("h3", null, translate("วงล้อนำโชค")),
      helpLine(
        translate("ฟรี {freeLeft}/{free} · หมุนด้วยตั๋วหรือ Jil ได้อีก {paidLeft}/{paid} ครั้งวันนี้", {
          freeLeft,
          free,
          paidLeft,
          paid,
        }),
      ),
      holder("div", "evfoot", ...this.spinButtons(state)),
      this.host.msgLine(),
      this.odds,
    );
    redraw(page, [chooser, holder("div", "evwheelbox", this.frame, panel)]);
    panel.scrollTop = scrolled;
  }

  private sliceText({ r, rare }: Slice, index: number): string {
    return `${index + 1}. ${this.host.k.rewardText(r)}${rare ? translate(" (หายาก)") : ""}`;
  }

  private drawDisc(slices: readonly Slice[]): void {
    // All slices are equally wide whatever their odds: with 8 of them each takes 45 degrees.
    const width = 360 / slices.length;
    const sectors = slices.map(
      ({ rare }, i) =>
        `${rare ? rareColours[i % 2] : plainColours[i % 4]} ${i * width}deg ${(i + 1) * width}deg`,
    );
    this.disc.style.background = `conic-gradient(${sectors.join()})`;
    const parts = slices.flatMap((slice, i) => {
      const { r, rare, pct } = slice;
      // Angles run clockwise from the top, as in the conic gradient, hence the sine for left and
      // the cosine taken away for top. Slice 0 of 8 has its middle at 22.5 degrees, so its label
      // stands at about 63% from the left and 18.6% from the top.
      const middle = (i + 0.5) * width;
      const amount = makeElement("small", null, (r.k === "item" ? "x" : "") + formatAmount(r.n));
      const label = holder("div", classes("evslice", { rare, won: i === this.won }), rewardIcon(r), amount);
      tellWhenTapped(label).title = `${this.sliceText(slice, i)} · ${pct}%`;
      label.style.left = `${50 + labelDistance * Math.sin((middle * Math.PI) / 180)}%`;
      label.style.top = `${50 - labelDistance * Math.cos((middle * Math.PI) / 180)}%`;
      label.style.rotate = `${middle}deg`;
      const spoke = makeElement("i", "evspoke");
      spoke.style.rotate = `${i * width}deg`;
      return [spoke, label];
    });
    // Only the children are replaced. The rotation is set on the disc itself, so a drawing in the
    // middle of a turn does not disturb it.
    this.disc.replaceChildren(...parts);
  }

  private drawOdds({ slices, bound }: Wheel): void {
    const rows = slices.map((slice, i) =>
      holder(
        "div",
        slice.rare ? "rare" : "",
        rewardIcon(slice.r, "tiny"),
        holder("span", "", this.sliceText(slice, i)),
        `${slice.pct}%`,
      ),
    );
    const note =
      translate("สุ่มที่เซิร์ฟเวอร์ตามน้ำหนักของแต่ละช่อง ไม่ใช่ตามขนาดช่อง") +
      (bound ? translate(" · ไอเทมรางวัลผูกไอดี (เทรด ขาย หรือส่งให้ผู้เล่นอื่นไม่ได้)") : "");
    // The details element stays and only its content changes, so a list that the player has opened
    // remains open.
    this.odds.replaceChildren(
      makeElement("summary", null, translate("โอกาสได้รับรางวัล")),
      ...rows,
      helpLine(note),
    );
  }

  private spinButtons({
    jil,
    wheel: { freeLeft, paidLeft, ticket, tickets, cost },
  }: EventsState): HTMLElement[] {
    const button = (mode: number, canSpin: boolean, label: string, icon = "", title = ""): HTMLElement => {
      const spin = (): void => void this.spin(mode);
      const made = keyedButton(
        `spin${mode}`,
        classes("evbtn", { gold: mode === modes.free }),
        spin,
        icon && makeImage(icon, "evicon tiny"),
        label,
      );
      // Drawn disabled while a claim is under way or the wheel turns; the page must be rendered
      // again afterwards to free the buttons.
      made.disabled = this.spinning || this.host.busy || !canSpin;
      made.title = title;
      return made;
    };
    const buttons = [button(modes.free, freeLeft > 0, translate("หมุนฟรี ({n})", { n: freeLeft }))];
    // Without a ticket item there is no such button, whereas having none of the tickets only
    // disables it. In the same way, a cost of 0 leaves out the Jil button below.
    if (ticket) {
      const label = translate("ใช้ตั๋ว 1 ใบ (มี {n})", { n: formatAmount(tickets) });
      buttons.push(
        button(
          modes.ticket,
          paidLeft > 0 && tickets > 0,
          label,
          itemIconUrl(ticket),
          this.host.k.itemName(ticket),
        ),
      );
    }
    if (cost > 0) {
      // Serves both as the reason shown on the button and as the condition that disables it.
      const why = jil < cost ? translate("Jil ไม่พอ") : "";
      buttons.push(
        button(
          modes.jil,
          paidLeft > 0 && !why,
          `${formatAmount(cost)} Jil`,
          skinImage("mailbox/mailbox_cashicon"),
          why,
        ),
      );
    }
    return buttons;
  }

  private async spin(mode: number): Promise<void> {
    const { host } = this;
    const { k } = host;
    // Checked here as well as on the buttons, because these show only how things stood when they
    // were drawn.
    if (this.spinning || host.busy || !k.state) return;
    host.busy = true;
    this.won = null;
    // The price is taken off at once, the prize is not added: with 5000 Jil and a cost of 300 it
    // shows 4700 until the wheel has stopped.
    this.jilHeld = k.state.jil - (mode === modes.jil ? k.state.wheel.cost : 0);
    // The prize may arrive before the answer that names its slice.
    const endSuspense = host.life.own(beginSuspense());
    const result = await k.claim(subs.eventClaim.wheel, mode);
    const { ret, slice, given } = result;
    // No await lies between this and the start of the turn, so no tap can come in before spinning
    // takes over from busy.
    host.busy = false;
    // Slice 0 is a real slice, hence the comparison with null.
    if (ret !== 1 || slice === null) {
      endSuspense();
      host.refuse(claimErrorText(result, "ยังไม่ได้รับคำตอบ กรุณาตรวจสอบกระเป๋า / Jil ก่อนหมุนอีกครั้ง", "หมุนไม่สำเร็จ"));
      host.render();
      return;
    }
    // Reports the prizes and returns their text. It is called late on purpose: when the wheel
    // stops, or at once if the page has gone.
    const tell = (): string => k.reportPrizes(translate("วงล้อนำโชค"), given);
    // The page was closed during the wait. There is nothing left to turn, but the player still
    // hears of the prize.
    if (host.life.disposed) {
      tell();
      return;
    }
    this.turnTo(slice, k.state.wheel.slices.length, () => {
      endSuspense();
      guiSound("questComplete");
      host.say(translate("ได้รับ {what}!", { what: tell() }));
      host.render();
      host.page.querySelector(".evmsg")?.classList.add("pop");
    });
    host.say(translate("กำลังหมุน..."));
    // Must follow turnTo(), which sets spinning, or the buttons would be drawn as ready for
    // another spin.
    host.render(true);
  }

  /** The angle follows from the time alone, so the wheel turns on while another tab is looked at. */
  private turnTo(slice: number, slices: number, onStop: () => void): void {
    const [from, began] = [this.rot, realClock.now()];
    const target = wheelTarget(from, slice, slices, random());
    let under = sliceUnderPointer(from, slices);
    const step = (): void => {
      const rotation = rotationAt(realClock.now() - began, from, target);
      this.disc.style.transform = `rotate(${rotation}deg)`;
      // Ticks when another slice has come under the pointer since the last frame. If several pass
      // within one frame, there is a single tick.
      if (sliceUnderPointer(rotation, slices) !== under) {
        under = sliceUnderPointer(rotation, slices);
        guiSound("tick", 0.5, 0.04);
        restartClass(this.pointer, "flick");
      }
      frame = requestAnimationFrame(step);
    };
    let frame = requestAnimationFrame(step);
    // The function reads the variable when it runs, so it cancels the frame requested last and not
    // the first one.
    const stopFrames = this.host.life.own(() => cancelAnimationFrame(frame));
    this.spinning = true;
    this.frame.classList.add("spinning");
    // A timer ends the turn, not the frames, because browsers hold animation frames back while the
    // page is hidden. The timer takes seconds, while spinTime is in ms.
    this.host.life.later(spinTime / 1000, () => {
      stopFrames();
      // Drops the full turns, which look the same: 1890 degrees becomes 90.
      this.rot = target % 360;
      this.disc.style.transform = `rotate(${this.rot}deg)`;
      this.spinning = false;
      // Set before onStop(), whose rendering marks the slice.
      this.won = slice;
      this.frame.classList.remove("spinning");
      this.pointer.classList.remove("flick");
      onStop();
    });
  }
}
