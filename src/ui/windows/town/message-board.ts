// A town's message board, to read and to post on.
import { translate } from "../../../core/text";
import { longestPost, postFee } from "../../../game/rules/economy/town-services";
import { messageOf } from "../../../net/error-text";
import { isConnectionError } from "../../../net/replies";
import type { GameSession } from "../../../net/session/session";
import type { BoardPost } from "../../../net/session/session-activities";
import { makeElement } from "../../kit/elements";
import { GameWindow } from "../shared/game-window";
import "./town-windows.css";

export interface MessageBoardOptions {
  readonly npc: string;
  readonly session: Pick<GameSession, "board" | "postBoard">;
  readonly state: { readonly gil: number };
  /** Reads Gil and bag again. Never fails. */
  onChange(): Promise<void>;
}

function postRow({ user, message, date }: BoardPost): HTMLElement {
  const row = makeElement("p");
  row.append(makeElement("b", null, user), `: ${message} `, makeElement("small", "muted", date));
  return row;
}

export class MessageBoardWindow extends GameWindow {
  override readonly holdsPlayer = true;
  private posting = false;
  private readonly list = makeElement("div", "mb-posts", translate("กำลังโหลด..."));
  private readonly input = makeElement("input");
  private readonly button = makeElement("button", null, translate("โพสต์"));
  private readonly note = makeElement("p", "tw-note");

  constructor(private readonly options: MessageBoardOptions) {
    const title = translate("กระดานข้อความ");
    super(options.npc === title ? title : translate("{npc} · กระดานข้อความ", { npc: options.npc }));
    const form = makeElement("form");
    const placeholder = translate("เขียนข้อความ (50 g)");
    Object.assign(this.input, { placeholder, ariaLabel: placeholder, maxLength: longestPost });
    form.append(this.input, this.button);
    form.addEventListener("submit", (event) => {
      event.preventDefault();
      void this.post(this.input.value.trim());
    });
    this.note.role = "status";
    this.root.classList.add("boardwin");
    this.body.append(this.list, form, this.note);
    this.render();
    void this.load();
  }

  override render(): void {
    this.button.disabled = this.posting || this.options.state.gil < postFee;
  }

  private async load(): Promise<void> {
    try {
      const posts = await this.options.session.board();
      this.list.replaceChildren(...(posts.length > 0 ? posts.map(postRow) : [translate("ยังไม่มีข้อความ")]));
    } catch (error) {
      this.list.replaceChildren();
      this.note.textContent = messageOf(error);
    }
  }

  private async post(text: string): Promise<void> {
    if (!text || this.button.disabled) return;
    const failed = translate("โพสต์ไม่สำเร็จ");
    this.posting = true;
    this.render();
    const refusal = await this.options.session.postBoard(text).then(
      (done) => (done ? "" : failed),
      (error) => (isConnectionError(error) ? translate("ยังไม่ได้รับคำตอบ ดูที่กระดานก่อนโพสต์อีกครั้ง") : failed),
    );
    if (!refusal) this.input.value = "";
    this.note.textContent = refusal;
    await this.options.onChange();
    if (this.closed) return;
    await this.load();
    this.posting = false;
    this.render();
  }
}
