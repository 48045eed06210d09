// The sign-up dialog of the log-in screen: makes a new account, and leaves logging in to the player.
import { refusalTexts, type TextKey, translate } from "../../core/text";
import {
  checkDeleteCode,
  checkPassword,
  checkSignUpId,
  deleteCodeFormatText,
  deleteCodeTooEasyText,
} from "../../game/rules/credentials";
import { refusals } from "../../net/codes";
import { messageOf } from "../../net/error-text";
import { isConnectionError } from "../../net/replies";
import type { GameSession } from "../../net/session/session";
import { closeButton } from "../kit/close-button";
import { type ModalDialog, openDialog } from "../kit/dialog";
import { makeButton, makeElement } from "../kit/elements";
import { showText } from "../kit/show";
import { keepKeys, takeCode, touchFirst } from "./fields";
import { makeOutsideLink } from "./site-pages";
import "./account.css";

export interface SignUpOptions {
  readonly session: Pick<GameSession, "register" | "close">;
  /** The log-in screen. */
  readonly screen: HTMLElement;
  // Addresses of the website's pages.
  readonly site: string;
  readonly rules: string;
  readonly terms: string;
  readonly privacy: string;
  /** Opens the game connection unless it is open. */
  connect(): Promise<void>;
  /** Gets the id of the new account. */
  onDone(id: string): void;
}

const perhapsOwn: TextKey = "ยังไม่ได้รับคำตอบแรก ไอดีนี้อาจเป็นของคุณแล้ว ลองเข้าสู่ระบบดูก่อน";

const signUpErrorText = refusalTexts(refusals.register, {
  id: "ชื่อผู้ใช้นี้สงวนไว้หรือใช้ไม่ได้ (3-16 ตัว a-z A-Z 0-9 และ _)",
  taken: "ชื่อผู้ใช้นี้มีคนใช้แล้ว ลองชื่ออื่น",
  password: "รหัสผ่านต้องยาว 8-72 ตัว ไม่ขึ้นต้นหรือลงท้ายด้วยช่องว่าง และไม่เหมือนชื่อผู้ใช้",
  tooMany: "มีการสมัครจากเครือข่ายนี้มากเกินไป กรุณาลองใหม่ภายหลัง",
  code: deleteCodeFormatText,
  easyCode: deleteCodeTooEasyText,
});

interface FieldLook {
  readonly kind?: "text" | "password";
  readonly autocomplete: AutoFill;
  readonly most: number;
  readonly hint?: string;
}

const passwordLook: FieldLook = { kind: "password", autocomplete: "new-password", most: 72 };
const codeLook: FieldLook = { kind: "password", autocomplete: "off", most: 6 };

export class SignUpDialog {
  private readonly dialog: ModalDialog | null = null;
  private readonly form = makeElement("form", "suwin panel");
  private readonly message = makeElement("p", "sumsg");
  private readonly submitButton = makeElement("button", "ok", translate("สมัครสมาชิก"));
  private readonly agreed = makeElement("input");
  /** The id for which an answer was lost: the account may have been made all the same. */
  private unanswered = "";

  private readonly id = this.addField(translate("ชื่อผู้ใช้ (ไอดี)"), {
    autocomplete: "username",
    most: 16,
    hint: translate("a-z 0-9 _ 3-16 ตัว"),
  });
  private readonly password = this.addField(translate("รหัสผ่าน"), {
    ...passwordLook,
    hint: translate("8-72 ตัว"),
  });
  private readonly passwordAgain = this.addField(translate("รหัสผ่านอีกครั้ง"), passwordLook);
  private readonly code = this.addField(translate("รหัสลบตัวละคร 6 หลัก"), {
    ...codeLook,
    hint: translate("ตัวเลข 6 หลัก (ไม่ใช่ 123456 หรือ 000000)"),
  });
  private readonly codeAgain = this.addField(translate("รหัสลบตัวละครอีกครั้ง"), codeLook);

  constructor(private readonly options: SignUpOptions) {
    if (document.querySelector(".suroot")) return;
    const { form, message } = this;
    const heading = makeElement("h2", null, translate("สมัครสมาชิก"));
    const close = closeButton(() => this.close(), "sux");
    const cancel = makeButton("ghost", translate("ยกเลิก"));
    const row = makeElement("div", "surow");
    this.submitButton.type = "submit";
    row.append(this.submitButton, cancel);
    message.setAttribute("role", "status");
    const fields = makeElement("div", "sufields");
    fields.append(...form.childNodes);
    form.noValidate = true;
    form.append(close, heading, fields, this.agreement(), message, row, this.siteLine());

    const leave = (): void => this.close();
    cancel.addEventListener("click", leave);
    form.addEventListener("submit", (event) => {
      event.preventDefault();
      void this.submit();
    });
    this.dialog = openDialog({
      className: "suroot",
      box: form,
      heading,
      under: [options.screen],
      onLeave: leave,
      keepsKeys: (target) => target instanceof Element && target.matches(".suin"),
    });
    if (!touchFirst()) this.id.focus();
  }

  say(text: string, bad = true): void {
    this.message.classList.toggle("bad", bad);
    showText(this.message, text);
  }

  close(): void {
    this.dialog?.scope.dispose();
  }

  private addField(title: string, { kind = "text", autocomplete, most, hint }: FieldLook): HTMLInputElement {
    const label = makeElement("label", "sulabel", title);
    const field = makeElement("input", "suin");
    field.type = kind;
    field.autocomplete = autocomplete;
    field.autocapitalize = "off";
    field.spellcheck = false;
    if (most === codeLook.most) takeCode(field);
    field.maxLength = most;
    if (hint) field.placeholder = hint;
    keepKeys(field);
    label.append(field);
    this.form.append(label);
    return field;
  }

  private agreement(): HTMLElement {
    const { rules, terms, privacy } = this.options;
    this.agreed.type = "checkbox";
    const label = makeElement("label", "suagree");
    label.append(
      this.agreed,
      translate("ยอมรับ"),
      makeOutsideLink(rules, null, translate("กติกาการเล่น")),
      translate(" และ "),
      makeOutsideLink(terms, null, translate("ข้อตกลงการใช้งาน")),
      " (",
      makeOutsideLink(privacy, null, translate("นโยบายความเป็นส่วนตัว")),
      ")",
    );
    return label;
  }

  private siteLine(): HTMLElement {
    const line = makeElement("p", "susite", translate("อยากใส่อีเมลไว้ด้วย? "));
    line.append(makeOutsideLink(this.options.site, null, translate("สมัครผ่านหน้าเว็บไซต์")));
    return line;
  }

  /** The first thing that keeps the form from being sent, or null. */
  private refusal(id: string, password: string, code: string): TextKey | null {
    return (
      checkSignUpId(id) ??
      checkPassword(password, id) ??
      (password === this.passwordAgain.value ? null : "รหัสผ่านทั้งสองช่องไม่ตรงกัน") ??
      checkDeleteCode(code, this.codeAgain.value.trim()) ??
      (this.agreed.checked ? null : "กรุณายอมรับกติกาและข้อตกลงก่อนสมัคร")
    );
  }

  private async submit(): Promise<void> {
    if (this.submitButton.disabled) return;
    const id = this.id.value.trim();
    const code = this.code.value.trim();
    const password = this.password.value;
    const refusal = this.refusal(id, password, code);
    if (refusal) {
      this.say(translate(refusal));
      return;
    }
    const { session, connect, onDone } = this.options;
    this.submitButton.disabled = true;
    this.say(translate("กำลังสมัคร..."), false);
    const register = async () => {
      await connect();
      return session.register(id, password, code);
    };
    const isUnanswered = () => this.unanswered === id.toLowerCase();
    try {
      const { ok, why } = await register().catch((error) => {
        if (!isConnectionError(error)) throw error;
        this.unanswered = id.toLowerCase();
        session.close();
        return register();
      });
      if (ok) {
        this.close();
        onDone(id);
      } else if (why === refusals.register.taken && isUnanswered()) this.say(translate(perhapsOwn));
      else this.say(signUpErrorText(why, "สมัครไม่สำเร็จ"));
    } catch (error) {
      this.say(isUnanswered() ? translate(perhapsOwn) : messageOf(error));
    } finally {
      this.submitButton.disabled = false;
    }
  }
}
