// Reports a player to the staff, and blocks him on the way when asked.
import { refusalTexts, type TextKey, translate } from "../../../core/text";
import { guildNameOfTag } from "../../../game/rules/guild/guild-ranks";
import { windowRefusals } from "../../../net/window-refusals";
import { actionButton, checkRow, makeElement } from "../../kit/elements";
import { PlayerDialog } from "./player-dialog";

export interface ReportedPlayer {
  readonly name: string;
  /** His guild's tag. */
  readonly guild: string;
  readonly level: number;
}

/** Each is the bit of its place. */
const reasons: readonly TextKey[] = [
  "โกง / ใช้โปรแกรมช่วยเล่น",
  "บอท / มาโคร",
  "พูดจาหยาบคาย / คุกคาม",
  "หลอกลวง / โกงเทรด",
  "ชื่อไม่เหมาะสม",
  "อื่น ๆ",
];

/**
 * Used twice: as the hint while nothing is ticked, and as the text when the server refuses for the
 * same cause.
 */
const noReasonText: TextKey = "เลือกเหตุผลก่อน";

const errorText = refusalTexts(windowRefusals.report, {
  gone: "ผู้เล่นนี้ไม่อยู่ในพื้นที่แล้ว",
  noReason: noReasonText,
  tooSoon: "คุณรายงานผู้เล่นนี้ไปแล้วเมื่อไม่นานมานี้",
});

const longestDetails = 100;

/**
 * The ticked reasons gather in mask, and every change of it or of sending goes through warn, which
 * sets the send button. The dialog closes only when the server accepts the report.
 */
export class ReportWindow extends PlayerDialog {
  /**
   * The first and third reasons together make 1 + 4 = 5; zero means that nothing is ticked.
   */
  private mask = 0;
  private blocks = false;
  private sending = false;
  private readonly details = makeElement("textarea");
  private readonly warning = makeElement("p", "rp-warning");
  private readonly sendButton = actionButton("Report", () => void this.report(), "danger");

  /** Without `onBlock` he is blocked already. */
  constructor(
    { name, guild, level }: ReportedPlayer,
    private readonly send: (reasons: number, text: string) => Promise<number | null>,
    private readonly onDone: (text: string) => void,
    private readonly onBlock: (() => void) | null,
  ) {
    super("rpwin", "Report Player");
    const { details, warning } = this;
    const [choices, words, buttons] = ["rp-reasons", "rp-words", "rp-buttons"].map((name) =>
      makeElement("div", name),
    );
    const counter = makeElement("small");
    // Also called once at the end of the constructor, so the counter reads 0 / 100 before anything
    // is typed.
    const count = (): void => {
      counter.textContent = `${details.value.length} / ${longestDetails}`;
    };
    const placeholder = translate("รายละเอียด (ไม่ใส่ก็ได้)");
    Object.assign(details, { placeholder, ariaLabel: placeholder, maxLength: longestDetails, rows: 3 });
    details.addEventListener("input", count);
    // Lets screen readers speak the warning when its text changes.
    warning.role = "status";
    // Each tick flips its bit, which works because the boxes and the mask both start empty: the
    // third box takes 1 to 5, and back to 1 when it is cleared.
    choices.append(
      makeElement("h3", null, name),
      makeElement("p", null, `Guild: ${guildNameOfTag(guild) || "-"}  |  Lv ${level || "?"}`),
      ...reasons.map((reason, bit) =>
        checkRow(translate(reason), false, () => this.choose(this.mask ^ (1 << bit))),
      ),
    );
    const block = checkRow(translate("บล็อกผู้เล่นนี้ด้วย"), false, (on) => {
      this.blocks = on;
    });
    buttons.append(
      actionButton("Cancel", () => this.close(), "ghost"),
      this.sendButton,
    );
    // Without onBlock the box is left out, and blocks stays false.
    words.append(details, counter, onBlock ? block : "", warning, buttons);
    this.body.append(choices, words);
    count();
    // Shows the hint and switches the send button off from the start.
    this.choose(0);
  }

  /**
   * Also clears an earlier refusal, since a new choice replaces the text.
   */
  private choose(mask: number): void {
    this.mask = mask;
    this.warn(mask === 0 ? translate(noReasonText) : "", false);
  }

  /**
   * Has to run after each change of mask or sending, because the button's state is worked out here
   * and nowhere else.
   */
  private warn(text: string, isRefusal = true): void {
    this.warning.textContent = text;
    this.warning.classList.toggle("refused", isRefusal);
    this.sendButton.disabled = this.sending || this.mask === 0;
  }

  private async report(): Promise<void> {
    // Set before warn, so the button is off during the wait and ticking a reason can't switch it
    // on again.
    this.sending = true;
    this.warn("");
    // A failed call counts as code 0 and ends as a refusal, with the dialog and the typed text
    // still there.
    const code = await this.send(this.mask, this.details.value.trim()).catch(() => 0);
    // Must come before the next warn, or the button would stay off after a refusal.
    this.sending = false;
    if (code !== 1) return this.warn(errorText(code, "ส่งรายงานไม่สำเร็จ"));
    this.close();
    this.onDone(translate("ส่งรายงานแล้ว ขอบคุณที่ช่วยดูแลเกม"));
    // He is blocked only once the report has been accepted.
    if (this.blocks) this.onBlock?.();
  }
}
