// Deletes a character for good, once the player has typed its name and whatever the account asks for.
import { refusalTexts, translate } from "../../core/text";
import type { CharacterSlot } from "../../game/rules/characters/characters";
import { deleteCodeFormatText } from "../../game/rules/credentials";
import { refusals } from "../../net/codes";
import { messageOf } from "../../net/error-text";
import { isConnectionError } from "../../net/replies";
import type { GameSession } from "../../net/session/session";
import { makeButton, makeElement } from "../kit/elements";
import { showText } from "../kit/show";
import { GameWindow } from "../windows/shared/game-window";
import { makeAccountInput, makeCodeInput, tooManyTriesText, touchFirst } from "./fields";
import "./account.css";

export interface DeleteCharacterOptions {
  readonly session: Pick<GameSession, "characters" | "deleteCharacter">;
  readonly slot: Pick<CharacterSlot, "cid" | "name" | "level">;
  /** What is asked for besides the name: 1 the delete code, 2 the password, anything else nothing. */
  readonly mode: number;
  onDeleted(): void;
  /** Has the character on the podium play a clip. */
  onPose(clip: string): void;
}

const asksCode = 1;
const asksPassword = 2;
const { wrongCode, wrongPassword } = refusals.deleteCharacter;
/**
 * The refusals that blame what was typed in the secret field. For these, submit empties that field
 * and puts the focus back in it.
 */
const wrongSecret: readonly number[] = [wrongCode, wrongPassword];

const deleteErrorText = refusalTexts(refusals.deleteCharacter, {
  wrongCode: "รหัสลบตัวละครไม่ถูกต้อง",
  wrongPassword: "รหัสผ่านไม่ถูกต้อง",
  locked: tooManyTriesText,
  awaited: 'ตัวละครนี้มีภารกิจที่ค้างไว้ให้กลับเข้าเล่นต่อ กด "ไม่กลับเข้าร่วม" ในหน้าต่างภารกิจที่ค้างก่อน แล้วค่อยลบ',
});

/**
 * A null result means that nothing besides the name is asked for; the constructor and readSecret
 * both accept a missing field.
 */
function secretField(mode: number): HTMLInputElement | null {
  if (mode === asksCode) return makeCodeInput(translate("รหัสลบตัวละคร 6 หลัก"));
  if (mode === asksPassword)
    return makeAccountInput(translate("รหัสผ่านของบัญชี"), "password", "current-password");
  return null;
}

/**
 * Each attempt runs through submit: it compares the name, has readSecret check the secret, and
 * lets send talk to the server. The confirm button's disabled state doubles as the mark of a
 * request under way.
 */
export class DeleteCharacterWindow extends GameWindow {
  private readonly name: HTMLInputElement;
  private readonly secret: HTMLInputElement | null;
  private readonly confirm = makeButton("danger", translate("ลบถาวร"));
  private readonly message = makeElement("p", "gmmsg bad");

  constructor(private readonly options: DeleteCharacterOptions) {
    super(translate("ลบตัวละคร"));
    const { slot, mode } = options;
    const { name, level: lv } = slot;
    this.root.classList.add("delwin");
    this.name = makeAccountInput(translate('พิมพ์ชื่อ "{name}" เพื่อยืนยัน', { name }));
    this.secret = secretField(mode);
    const cancel = makeButton("ghost", translate("ยกเลิก"));
    const row = makeElement("div", "gmrow");
    row.append(this.confirm, cancel);
    this.message.setAttribute("role", "alert");

    const question = translate("ลบ {name} (Lv {lv}) ถาวร? ไอเทม เงิน และสัตว์เลี้ยงของตัวละครนี้หายด้วย กู้คืนไม่ได้", {
      name,
      lv,
    });
    this.body.append(makeElement("p", "delask", question), this.name);
    if (mode === asksPassword)
      this.body.append(makeElement("p", "gmsub", translate("บัญชีนี้สมัครก่อนมีรหัสลบตัวละคร ใส่รหัสผ่านของบัญชีเพื่อยืนยัน")));
    if (this.secret) this.body.append(this.secret);
    this.body.append(row, this.message);

    cancel.addEventListener("click", () => this.close());
    this.confirm.addEventListener("click", () => void this.submit());
    for (const field of [this.name, this.secret])
      field?.addEventListener("keydown", (event) => {
        // An Enter that only finishes a composition in an input method must not send the deletion.
        if (event.key === "Enter" && !event.isComposing) void this.submit();
      });

    // The pose lasts as long as the window; close sets it back to "root".
    options.onPose("cry");
    if (!touchFirst()) this.name.focus();
  }

  /**
   * Cancelling and a successful deletion both come through here, so the pose is put back in either
   * case.
   */
  override close(): void {
    this.options.onPose("root");
    super.close();
  }

  private refuse(text: string, field: HTMLInputElement | null): void {
    showText(this.message, text);
    field?.focus();
  }

  /** The code or password to send, or null after telling what is wrong with it. */
  private readSecret(): string | null {
    const { mode } = this.options;
    const typed = this.secret?.value ?? "";
    if (mode === asksCode) {
      // Spaces around a code are dropped, so " 123456 " is sent as "123456", while "12345" or
      // "12a456" is refused without asking the server.
      const code = typed.trim();
      if (/^[0-9]{6}$/.test(code)) return code;
      this.refuse(translate(deleteCodeFormatText), this.secret);
      return null;
    }
    if (mode === asksPassword && typed === "") {
      this.refuse(translate("ใส่รหัสผ่านของบัญชี"), this.secret);
      return null;
    }
    // A password goes out untrimmed, since spaces may belong to it. Without a secret field the
    // result is still a string and not null, so submit carries on.
    return typed;
  }

  private async send(secret: string): Promise<{ ok: boolean; why: number }> {
    const { session, slot } = this.options;
    try {
      return await session.deleteCharacter(slot.cid, secret);
    } catch (error) {
      // Without an answer the character may be gone all the same.
      if (!isConnectionError(error)) throw error;
      // The list of characters settles what the lost answer would have said. If the cid is still
      // in a filled slot, the first error is passed on; if it is gone, the deletion counts as
      // done. Should this request fail too, its own error reaches submit.
      const left = await session.characters();
      if (left.some(({ empty, cid }) => !empty && cid === slot.cid)) throw error;
      return { ok: true, why: 0 };
    }
  }

  private async submit(): Promise<void> {
    // Enter in a field calls submit directly, past the disabled button, so this check is what
    // stops a second request while the first is pending.
    if (this.confirm.disabled) return;
    const { slot, onDeleted } = this.options;
    // Spaces around the typed name are forgiven, but case is not: for a character "Mira", " Mira "
    // passes and "mira" is refused.
    if (this.name.value.trim() !== slot.name) {
      this.refuse(translate("ชื่อไม่ตรง ไม่ได้ลบ"), this.name);
      return;
    }
    const secret = this.readSecret();
    if (secret === null) return;
    // This must come before the await, or a second Enter could get past the check at the top.
    this.confirm.disabled = true;
    try {
      const { ok, why } = await this.send(secret);
      if (ok) {
        // The window closes first, so the pose is already reset when onDeleted runs.
        this.close();
        onDeleted();
        return;
      }
      if (wrongSecret.includes(why) && this.secret) this.secret.value = "";
      // For other refusals no field is at fault, so the text is shown and the focus stays where it
      // is.
      this.refuse(deleteErrorText(why, "ลบไม่สำเร็จ"), wrongSecret.includes(why) ? this.secret : null);
    } catch (error) {
      this.refuse(messageOf(error), null);
    } finally {
      // Runs after success, refusal and error alike, so a failed attempt can be repeated in the
      // same window.
      this.confirm.disabled = false;
    }
  }
}
