// The players whom the player has blocked, with a field to block another by name.
import { translate } from "../../../core/text";
import {
  blockErrorText,
  blockedNames,
  loadBlockList,
  onBlockListChanged,
  setBlocked,
} from "../../../net/lists/block-list";
import type { GameSession } from "../../../net/session/session";
import { makeButton, makeElement } from "../../kit/elements";
import { GameWindow } from "../shared/game-window";
import "./social.css";

/**
 * Lists the blocked names, each with a button to free it, above a form that blocks a typed name.
 * The names come from the shared blockedNames, which the window only reads: a change goes out
 * through setBlocked, and the list is drawn again when onBlockListChanged reports one. Both ways
 * pass through change, which writes the outcome to the status line.
 */
export interface BlockListOptions {
  readonly session: GameSession;
  /** What the field begins with. */
  readonly name?: string;
  /** Writes a line in the chat. */
  say(text: string): void;
}

const longestName = 16;

export class BlockListWindow extends GameWindow {
  private readonly list = makeElement("div", "blocked");
  private readonly input = makeElement("input");
  private readonly status = makeElement("p", "status");

  constructor(private readonly options: BlockListOptions) {
    super(translate("ผู้เล่นที่บล็อก"));
    const { session, name = "" } = options;
    const placeholder = translate("ชื่อตัวละคร");
    const note = translate("ผู้เล่นที่บล็อกจะส่งข้อความ คำขอเป็นเพื่อน คำขอเทรด และคำเชิญกิลด์ถึงคุณไม่ได้ และไม่รู้ว่าถูกบล็อก");
    const form = makeElement("form");
    Object.assign(this.input, { placeholder, ariaLabel: placeholder, maxLength: longestName, value: name });
    form.append(this.input, makeElement("button", null, translate("บล็อก")));
    form.addEventListener("submit", (event) => {
      // The browser would otherwise submit the form itself and load a page.
      event.preventDefault();
      void this.block(this.input.value.trim());
    });
    this.status.role = "status";
    this.root.classList.add("blockwin");
    this.body.append(makeElement("p", "note", note), this.list, form, this.status);
    // Listening starts before loading, so a change reported during the load is not missed. Until
    // then the names already known are shown.
    this.scope.add(onBlockListChanged(() => this.drawList()));
    this.drawList();
    // A failed load is passed over, and the list stays as drawn.
    loadBlockList(session).catch(() => {});
    // On a touch screen the focus would bring up the keyboard over the window.
    if (name && !matchMedia("(pointer: coarse)").matches) this.input.focus();
  }

  private drawList(): void {
    const rows = [...blockedNames].map((name) => {
      const row = makeElement("div");
      const free = makeButton("ghost", translate("เลิกบล็อก"));
      free.addEventListener("click", () => void this.change(name, false));
      row.append(makeElement("span", null, name), free);
      return row;
    });
    this.list.replaceChildren(...(rows.length > 0 ? rows : [translate("ยังไม่ได้บล็อกใคร")]));
  }

  /**
   * An empty name sends nothing. After a refusal the text stays in the field, so it can be
   * corrected.
   */
  private async block(name: string): Promise<void> {
    if (!name || !(await this.change(name, true))) return;
    this.input.value = "";
    this.options.say(translate("บล็อก {name} แล้ว", { name }));
  }

  /** True when the server did it. */
  private async change(name: string, blocked: boolean): Promise<boolean> {
    // A failed request becomes NaN, which never equals 1, so it takes the same path as a refusal
    // by the server.
    const result = await setBlocked(this.options.session, name, blocked).catch(() => Number.NaN);
    const done = translate(blocked ? "บล็อก {name} แล้ว" : "เลิกบล็อก {name} แล้ว", { name });
    const refused = blockErrorText(result, blocked ? "บล็อกไม่สำเร็จ" : "ไม่สำเร็จ");
    this.status.textContent = result === 1 ? done : refused;
    return result === 1;
  }
}
