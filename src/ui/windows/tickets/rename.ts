// Spends a rename ticket on the character or on its guild.
import { refusalTexts, type TextKey, translate } from "../../../core/text";
import { checkCharacterName, maxNameInputLength, nameRuleHint } from "../../../game/rules/characters/names";
import { formatWait } from "../../../game/rules/format";
import { subs } from "../../../net/codes";
import type { GameSession } from "../../../net/session/session";
import { windowRefusals } from "../../../net/window-refusals";
import { touchFirst } from "../../account/fields";
import type { ChatPanel } from "../../chat/chat-panel";
import { actionButton, makeElement } from "../../kit/elements";
import { formInput, makeList, onEnter } from "../shared/form-window";
import { TicketWindow } from "./ticket-window";

export interface RenameOptions {
  readonly session: Pick<GameSession, "rename" | "renameWait">;
  readonly what: keyof typeof subs.rename;
  readonly cur: string;
  readonly chat: Pick<ChatPanel, "system"> | null;
  /** A member of the staff may look like one. */
  readonly gm: boolean;
  /** Asks the server for the name that it holds now. */
  readName(): Promise<string | undefined>;
  onDone(name: string): void;
}

interface Kind {
  readonly title: TextKey;
  readonly head: TextKey;
  readonly notes: readonly TextKey[];
  readonly button: TextKey;
  readonly done: "เปลี่ยนชื่อเป็น {name} แล้ว" | "เปลี่ยนชื่อกิลด์เป็น {name} แล้ว";
  readonly longest: number;
  /** Between two changes, until the server tells. */
  readonly days: number;
}

const kinds: Readonly<Record<RenameOptions["what"], Kind>> = {
  character: {
    title: "ใบเปลี่ยนชื่อตัวละคร",
    head: "ชื่อปัจจุบัน",
    notes: ["ชื่อเดิมจะว่างให้ผู้อื่นใช้ได้", "เพื่อนและสมาชิกกิลด์เห็นชื่อใหม่ทันที"],
    button: "ยืนยันเปลี่ยนชื่อ",
    done: "เปลี่ยนชื่อเป็น {name} แล้ว",
    longest: maxNameInputLength,
    days: 7,
  },
  guild: {
    title: "ใบเปลี่ยนชื่อกิลด์",
    head: "ชื่อกิลด์ปัจจุบัน",
    notes: ["สมาชิกทุกคนเห็นชื่อกิลด์ใหม่ทันที", "ชื่อเดิมจะว่างให้ผู้อื่นใช้ได้"],
    button: "ยืนยันเปลี่ยนชื่อกิลด์",
    done: "เปลี่ยนชื่อกิลด์เป็น {name} แล้ว",
    longest: 16,
    days: 30,
  },
};

/** The first is told with the time that is left. */
const { tooSoon, ...told } = windowRefusals.rename;

const renameErrorText = refusalTexts(told, {
  noTicket: "ไม่มีใบเปลี่ยนชื่อในกระเป๋า",
  taken: "ชื่อนี้มีผู้ใช้แล้ว",
  name: "ใช้ชื่อนี้ไม่ได้ (ไทย อังกฤษ ตัวเลข หรือ _ 2-15 ตัว ไม่มีคำไม่สุภาพ และไม่ใช่ชื่อของระบบ เช่น SYSTEM)",
  rank: "เปลี่ยนชื่อกิลด์ได้เฉพาะหัวหน้ากิลด์",
  notInTown: "ใช้ได้เฉพาะในเมือง",
  engaged: "ออกจากทีมภารกิจหรือการเทรดก่อน",
});

export class RenameTicketWindow extends TicketWindow {
  private readonly kind: Kind;
  private readonly field: HTMLInputElement;
  private readonly coolDown = makeElement("li");
  private readonly confirm = actionButton("", () => void this.press(), "gold ecgo");
  private days = 0;
  /** The server has said at the opening that it is too early. */
  private tooEarly = false;

  constructor(private readonly options: RenameOptions) {
    const kind = kinds[options.what];
    super(translate(kind.title), "rnwin");
    this.kind = kind;
    this.field = formInput(translate("ชื่อใหม่"), kind.longest);
    this.field.addEventListener("input", () => this.label(translate(kind.button)));
    onEnter(this.field, () => this.confirm.click());
    const notes = makeList(kind.notes.map((line) => translate(line)));
    notes.append(this.coolDown);
    if (options.what === "character") notes.append(makeElement("li", null, nameRuleHint));
    const head = makeElement("p", "echead", `${translate(kind.head)}: ${options.cur || "-"}`);
    this.page.append(head, this.field, notes, this.confirm);
    this.label(translate(kind.button));
    this.setDays(kind.days);
    void this.askWait();
    if (!touchFirst()) this.field.focus();
  }

  private label(text: string, asks = false): void {
    this.confirm.textContent = text;
    this.confirm.classList.toggle("ask", asks);
  }

  private setDays(d: number): void {
    this.days = d;
    this.coolDown.textContent =
      d > 0 ? translate("เปลี่ยนแล้วเปลี่ยนได้อีกครั้งหลัง {d} วัน", { d }) : translate("เปลี่ยนได้ทุกเมื่อ");
  }

  private noteWait(seconds: number): void {
    this.note(translate("เพิ่งเปลี่ยนชื่อไป เปลี่ยนได้อีกครั้งในอีก {wait}", { wait: formatWait(seconds) }), true);
  }

  private async askWait(): Promise<void> {
    const { session, what } = this.options;
    const reply = await session.renameWait(subs.rename[what]).catch(() => null);
    if (!reply) return;
    this.setDays(reply.days);
    if (reply.ret !== tooSoon) return;
    this.noteWait(reply.wait);
    this.tooEarly = this.confirm.disabled = true;
  }

  private async press(): Promise<void> {
    const { what, gm } = this.options;
    const name = this.field.value.trim();
    if (name === "") return;
    const fault = what === "character" ? checkCharacterName(name, { staffOk: gm }) : null;
    if (fault !== null) this.note(fault, true);
    else if (this.confirm.classList.contains("ask")) await this.rename(name);
    else {
      const again = this.days > 0 ? translate(" เปลี่ยนได้อีกครั้งหลัง {d} วัน", { d: this.days }) : "";
      this.label(translate("เปลี่ยนเป็น {name}? (ใช้ใบ 1 ใบ{again})", { name, again }), true);
      this.note("");
    }
  }

  private async rename(name: string): Promise<void> {
    const { session, what, cur, readName } = this.options;
    this.confirm.disabled = true;
    const reply = await this.send(session.rename(subs.rename[what], name));
    const held = reply === "lost" ? await readName().catch(() => undefined) : undefined;
    this.confirm.disabled = this.tooEarly;
    this.label(translate("ยืนยันอีกครั้ง"));
    // Where the old name isn't known, only the wanted one proves the change.
    if (held && (cur ? held !== cur : held === name)) this.finish(held);
    else if (reply === "lost") this.noteLostAnswer();
    else if (reply?.ret === 1) this.finish(reply.name || name);
    else if (reply?.ret === tooSoon) this.noteWait(reply.wait);
    else this.note(renameErrorText(reply?.ret, "เปลี่ยนชื่อไม่สำเร็จ"), true);
  }

  private finish(name: string): void {
    this.options.chat?.system(translate(this.kind.done, { name }));
    this.close();
    this.options.onDone(name);
  }
}
