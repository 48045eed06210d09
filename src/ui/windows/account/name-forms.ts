// The names of an account: the id that a guest takes, and the name over all of its characters.
import { englishOn, refusalTexts, type TextKey, translate } from "../../../core/text";
import { checkCharacterName, maxNameInputLength, nameRuleHint } from "../../../game/rules/characters/names";
import {
  checkDeleteCode,
  checkPassword,
  deleteCodeFormatText,
  deleteCodeTooEasyText,
  isIdShaped,
  passwordRuleText,
} from "../../../game/rules/credentials";
import { subs } from "../../../net/codes";
import type { AccountReply } from "../../../net/session/session-base";
import { windowRefusals } from "../../../net/window-refusals";
import { displayNameError } from "../../account/display-name";
import { makeAccountInput, makeCodeInput } from "../../account/fields";
import { actionButton, makeElement } from "../../kit/elements";
import { showAccountToast } from "../../kit/toast";
import { makeGroup } from "../shared/form-window";
import {
  type AccountForm,
  newPasswordInput,
  resultOf,
  section,
  sendButton,
  sendBy,
  twoPresses,
} from "./account-form";

const idRuleText: TextKey = "ชื่อใช้ไม่ได้ (3-16 ตัว: a-z 0-9 _)";

const bindErrorText = refusalTexts(windowRefusals.bind, {
  notGuest: "บัญชีนี้ไม่ใช่บัญชีทดลอง",
  taken: "ชื่อนี้มีผู้ใช้แล้ว",
  id: idRuleText,
  password: passwordRuleText,
  code: deleteCodeFormatText,
  easyCode: deleteCodeTooEasyText,
});

export function bindForm(form: AccountForm): HTMLElement {
  const { session, forced, onBound } = form.options;
  const id = makeAccountInput(translate("ชื่อไอดีใหม่ (a-z 0-9 _)"), "text", "username");
  Object.assign(id, { maxLength: 16, autocapitalize: "none", spellcheck: false });
  const password = newPasswordInput(translate("รหัสผ่านใหม่ (8-72 ตัว)"));
  const again = newPasswordInput(translate("รหัสผ่านอีกครั้ง"));
  const code = makeCodeInput(translate("รหัสลบตัวละคร 6 หลัก"));
  const codeAgain = makeCodeInput(translate("รหัสลบตัวละครอีกครั้ง"));

  const faultOf = (name: string): TextKey | null =>
    (isIdShaped(name) ? null : idRuleText) ??
    checkPassword(password.value, name) ??
    (password.value === again.value ? null : "รหัสผ่านสองช่องไม่ตรงกัน") ??
    checkDeleteCode(code.value.trim(), codeAgain.value.trim());

  const button = sendButton(englishOn ? "Bind Account" : "ผูกบัญชี", async () => {
    const [name, secret] = [id.value.trim(), password.value];
    const fault = faultOf(name);
    if (fault) return form.note(translate(fault), true);
    const request = resultOf(
      form,
      session.account(subs.account.bind, name, secret, code.value.trim()),
      async () => !(await session.account(subs.account.state)).guest,
    );
    const ret = (await sendBy(button, request))?.ret ?? 0;
    if (ret !== 1) return form.note(bindErrorText(ret, "ผูกบัญชีไม่สำเร็จ"), true);
    onBound(name, secret);
    const done = translate("ผูกบัญชีแล้ว ต่อไปเข้าเกมด้วยไอดี {name}", { name });
    showAccountToast(done);
    if (form.closed) return;
    if (forced) return form.close();
    form.note(done);
    await form.load();
  });

  return section(
    translate(forced ? "ปิดการเล่นแบบทดลองแล้ว" : "บัญชีทดลอง"),
    translate(
      forced
        ? "ผูกบัญชีทดลองนี้กับไอดีและรหัสผ่านของคุณเพื่อเล่นต่อ ฮีโร่ ไอเทม และ Jil อยู่ครบ รหัสลบตัวละครใช้ยืนยันการลบตัวละครและการลบบัญชี"
        : "บัญชีนี้เก็บไว้ในเบราว์เซอร์นี้เท่านั้น ล้างข้อมูลเบราว์เซอร์หรือเปลี่ยนเครื่องแล้วจะเข้าไม่ได้ ผูกกับไอดีและรหัสผ่านของคุณเพื่อเก็บตัวละครไว้",
    ),
    id,
    makeGroup("acc-row", password, again),
    makeGroup("acc-row", code, codeAgain),
    makeGroup("acc-row", button, forced && actionButton(translate("ออกจากระบบ"), forced.onLogout, "ghost")),
  );
}

export function nickForm(form: AccountForm, { nameOnce, display, guest }: AccountReply): HTMLElement {
  const { session, gm, onDisplay } = form.options;
  const framed = (...parts: HTMLElement[]): HTMLElement =>
    section(translate("ชื่อกลาง"), translate("แสดงเหนือหัวทุกตัวละครของบัญชีนี้ ให้เพื่อนจำคุณได้แม้เปลี่ยนตัวละคร"), ...parts);
  if (nameOnce && display)
    return framed(
      makeElement("b", null, translate("ชื่อกลาง: {name} (เปลี่ยนภายหลังต้องติดต่อทีมงาน)", { name: display })),
    );
  if (nameOnce && guest) return framed(makeElement("b", null, translate("บัญชีทดลองตั้งชื่อกลางได้หลังผูกบัญชี")));

  const field = makeAccountInput(translate(nameOnce ? "ชื่อกลาง" : "ชื่อกลาง (เว้นว่าง = ไม่แสดง)"));
  Object.assign(field, { value: display, maxLength: maxNameInputLength });
  const button = sendButton(translate("บันทึกชื่อกลาง"), async () => {
    const name = field.value.trim();
    const fault = name || nameOnce ? checkCharacterName(name, { staffOk: gm }) : null;
    if (fault !== null) return form.note(fault, true);
    if (nameOnce && question.arm(translate('ยืนยัน "{name}"? ตั้งแล้วเปลี่ยนเองไม่ได้', { name }))) return;
    const request = resultOf(
      form,
      session.account(subs.account.displayName, name),
      async () => (await session.account(subs.account.state)).display === name,
    );
    const reply = await sendBy(button, request);
    question.disarm();
    if (reply?.ret !== 1) return form.note(displayNameError(reply?.ret), true);
    form.note(name ? translate("ชื่อกลาง: {name}", { name }) : translate("ไม่แสดงชื่อกลางแล้ว"));
    onDisplay(name);
    if (nameOnce) await form.load();
  });
  const question = twoPresses(button, [field]);
  return framed(field, makeElement("p", "gmsub", nameRuleHint), button);
}
