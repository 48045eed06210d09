// The secrets of an account, and its end: password, delete code, asking for its deletion.
import { refusalTexts, type TextKey, translate } from "../../../core/text";
import {
  checkDeleteCode,
  checkPassword,
  deleteCodeFormatText,
  deleteCodeTooEasyText,
  passwordRuleText,
} from "../../../game/rules/credentials";
import { formatBangkokDateTime } from "../../../game/rules/format";
import { subs } from "../../../net/codes";
import type { AccountReply } from "../../../net/session/session-base";
import { windowRefusals } from "../../../net/window-refusals";
import { makeCodeInput, tooManyTriesText } from "../../account/fields";
import { checkRow } from "../../kit/elements";
import { makeGroup, makeList } from "../shared/form-window";
import {
  type AccountForm,
  clear,
  newPasswordInput,
  passwordInput,
  resultOf,
  section,
  sendButton,
  sendBy,
  twoPresses,
} from "./account-form";

const samePasswordText: TextKey = "รหัสผ่านใหม่ต้องไม่ซ้ำกับรหัสเดิม";
const unconfirmedText: TextKey = "กรุณาติ๊กยืนยันว่าเข้าใจก่อน";

const passwordErrorText = refusalTexts(windowRefusals.password, {
  wrong: "รหัสผ่านปัจจุบันไม่ถูกต้อง",
  password: passwordRuleText,
  same: samePasswordText,
  locked: tooManyTriesText,
  guest: "บัญชีทดลองตั้งรหัสผ่านตอนผูกบัญชี",
});

const deleteCodeErrorText = refusalTexts(windowRefusals.deleteCode, {
  wrongPassword: "รหัสผ่านไม่ถูกต้อง",
  wrongCode: "รหัสลบตัวละครเดิมไม่ถูกต้อง",
  code: deleteCodeFormatText,
  easyCode: deleteCodeTooEasyText,
  locked: tooManyTriesText,
});

const deletionErrorText = refusalTexts(windowRefusals.deleteAccount, {
  wrongPassword: "รหัสผ่านไม่ถูกต้อง",
  wrongCode: "รหัสลบตัวละครไม่ถูกต้อง",
  unconfirmed: unconfirmedText,
  locked: tooManyTriesText,
});

const accountDeletionEffects = [
  translate("ตัวละครทั้งหมดกับเลเวล ไอเทม Gil RP สกิล และสัตว์เลี้ยง"),
  translate("Jil ที่เหลือในบัญชี และของในกล่องเก็บของ"),
  translate("ตำแหน่งในกิลด์ รายชื่อเพื่อน จดหมาย และของที่ลงประมูลไว้"),
  translate("ระบบรอ 14 วันก่อนลบจริง ทุกอุปกรณ์จะออกจากระบบทันที เข้าสู่ระบบภายใน 14 วันเพื่อยกเลิก"),
];

export function passwordForm(form: AccountForm): HTMLElement {
  const { session, onPassword } = form.options;
  const current = passwordInput(translate("รหัสผ่านปัจจุบัน"));
  const wanted = newPasswordInput(translate("รหัสผ่านใหม่ (8-72 ตัว)"));
  const again = newPasswordInput(translate("รหัสผ่านใหม่อีกครั้ง"));
  const button = sendButton(translate("เปลี่ยนรหัสผ่าน"), async () => {
    const password = wanted.value;
    const fault: TextKey | null =
      checkPassword(password) ??
      (password === again.value ? null : "รหัสผ่านใหม่ทั้งสองช่องไม่ตรงกัน") ??
      (password === current.value ? samePasswordText : null);
    if (fault) return form.note(translate(fault), true);
    const change = (from: string) => session.account(subs.account.password, password, from);
    // The new password can replace any but itself.
    const request = resultOf(
      form,
      change(current.value),
      async () => (await change(password)).ret === windowRefusals.password.same,
    );
    const ret = (await sendBy(button, request))?.ret ?? 0;
    if (ret === windowRefusals.password.wrong) clear(current);
    if (ret !== 1) return form.note(passwordErrorText(ret, "เปลี่ยนรหัสผ่านไม่สำเร็จ"), true);
    onPassword(password);
    clear(current, wanted, again);
    form.note(translate("เปลี่ยนรหัสผ่านแล้ว เครื่องอื่นที่เข้าสู่ระบบไว้ออกจากระบบแล้ว ใช้รหัสใหม่ในการเข้าเกมครั้งต่อไป"));
  });
  return section(
    translate("เปลี่ยนรหัสผ่าน"),
    translate("ใส่รหัสผ่านปัจจุบัน แล้วตั้งรหัสใหม่ เครื่องอื่นที่เข้าสู่ระบบไว้จะออกจากระบบ"),
    current,
    makeGroup("acc-row", wanted, again),
    button,
  );
}

export function codeForm(form: AccountForm, { code: isSet }: AccountReply): HTMLElement {
  const current = isSet ? makeCodeInput(translate("รหัสลบเดิม 6 หลัก")) : null;
  const wanted = makeCodeInput(translate(isSet ? "รหัสลบใหม่ 6 หลัก" : "รหัสลบ 6 หลัก"));
  const again = makeCodeInput(translate("รหัสลบอีกครั้ง"));
  const password = passwordInput(translate("รหัสผ่านบัญชี"));
  const button = sendButton(translate(isSet ? "เปลี่ยนรหัสลบ" : "ตั้งรหัสลบ"), async () => {
    const [old, code] = [current?.value.trim() ?? "", wanted.value.trim()];
    const fault: TextKey | null =
      current && !/^[0-9]{6}$/.test(old) ? "ใส่รหัสลบเดิม 6 หลัก" : checkDeleteCode(code, again.value.trim());
    if (fault) return form.note(translate(fault), true);
    const { session } = form.options;
    const change = (from: string) => session.account(subs.account.deleteCode, code, password.value, from);
    // A code that is set already can be set again by itself.
    const request = resultOf(form, change(old), async () =>
      isSet ? (await change(code)).ret === 1 : (await session.account(subs.account.state)).code,
    );
    const ret = (await sendBy(button, request))?.ret ?? 0;
    if (ret === windowRefusals.deleteCode.wrongCode) clear(current);
    if (ret === windowRefusals.deleteCode.wrongPassword) clear(password);
    if (ret !== 1) return form.note(deleteCodeErrorText(ret, "บันทึกไม่สำเร็จ"), true);
    form.note(translate(isSet ? "เปลี่ยนรหัสลบตัวละครแล้ว" : "ตั้งรหัสลบตัวละครแล้ว"));
    clear(current, wanted, again, password);
    await form.load();
  });
  return section(
    translate(isSet ? "รหัสลบตัวละคร" : "ตั้งรหัสลบตัวละคร"),
    translate(
      isSet
        ? "ตั้งไว้แล้ว: การลบตัวละครและการลบบัญชีจะถามรหัสนี้ เปลี่ยนได้ด้วยรหัสเดิมและรหัสผ่าน ลืมรหัสเดิมให้ติดต่อทีมงาน"
        : "บัญชีนี้สมัครก่อนมีรหัสลบตัวละคร ตอนนี้การลบตัวละครถามรหัสผ่านของบัญชีแทน ตั้งรหัสลบไว้เพื่อความปลอดภัย (ห้ามเลขซ้ำหรือเลขเรียงทั้งหมด)",
    ),
    current,
    makeGroup("acc-row", wanted, again),
    password,
    button,
  );
}

export function deleteForm(form: AccountForm, { guest, code: hasCode }: AccountReply): HTMLElement {
  const { session, guestPassword } = form.options;
  const password = guest ? null : passwordInput(translate("รหัสผ่านบัญชี"));
  const codeField = hasCode ? makeCodeInput(translate("รหัสลบตัวละคร 6 หลัก")) : null;
  let understood = false;
  const tick = checkRow(translate("ฉันเข้าใจว่าข้อมูลทั้งหมดจะถูกลบถาวรและไม่สามารถกู้คืนหรือขอคืนเงินได้"), false, (on) => {
    understood = on;
  });

  async function press(): Promise<void> {
    const code = codeField?.value.trim() ?? "";
    if (!understood) return form.note(translate(unconfirmedText), true);
    if (codeField && checkDeleteCode(code)) return form.note(translate(deleteCodeFormatText), true);
    if (question.arm(translate("กดอีกครั้งเพื่อยืนยันการลบ")))
      return form.note(translate("กดปุ่มอีกครั้งเพื่อส่งคำขอลบบัญชี"), true);
    const secret = password ? Promise.resolve(password.value) : guestPassword();
    const reply = await sendBy(
      button,
      secret.then((known) => session.askDeletion(code, known)),
    );
    question.disarm();
    // After a lost line the log-in screen knows better whether the account goes.
    if (!reply && form.closed) return;
    if (reply?.ret === windowRefusals.deleteAccount.wrongPassword) clear(password);
    if (reply?.ret === windowRefusals.deleteAccount.wrongCode) clear(codeField);
    if (reply?.ret !== 1) return form.note(deletionErrorText(reply?.ret, "ส่งคำขอไม่สำเร็จ"), true);
    form.note(
      translate("ส่งคำขอลบบัญชีแล้ว จะลบจริงวันที่ {date} กำลังออกจากระบบ...", {
        date: formatBangkokDateTime(reply.due),
      }),
    );
  }

  const button = sendButton(translate("ส่งคำขอลบบัญชี"), press, "danger");
  const question = twoPresses(button, [password, codeField, tick]);
  const effects = makeList(accountDeletionEffects, "acc-lost");
  return section(translate("ลบบัญชี"), "", effects, password, codeField, tick, button);
}
