// What an id, a password and a delete code must look like. The page tells the player at once; the server tests again.
import type { TextKey } from "../../core/text";

const idFormText: TextKey = "ชื่อผู้ใช้ต้องยาว 3-16 ตัว ใช้ได้เฉพาะ a-z A-Z 0-9 และ _";
const idReservedText: TextKey = "ชื่อนี้สงวนไว้ ใช้ไม่ได้";
export const passwordRuleText: TextKey = "รหัสผ่านต้องยาว 8-72 ตัว ไม่ขึ้นต้นหรือลงท้ายด้วยช่องว่าง และไม่เหมือนชื่อไอดี";
export const deleteCodeFormatText: TextKey = "รหัสลบตัวละครต้องเป็นตัวเลข 6 หลัก";
export const deleteCodeTooEasyText: TextKey = "รหัสลบตัวละครเดาง่ายเกินไป (ห้ามเลขซ้ำหรือเลขเรียงทั้งหมด)";
const deleteCodesDifferText: TextKey = "รหัสลบตัวละครทั้งสองช่องไม่ตรงกัน";

const reservedSignUpIds: readonly string[] = ["gm", "gmtest", "admin", "system", "server"];

/** Ids that the server makes for guest play. */
export const isGuestId = (id: string): boolean => /^guest[0-9]+$/i.test(id);

export const isIdShaped = (id: string): boolean => /^[A-Za-z0-9_]{3,16}$/.test(id);

// Each rule gives the text of the refusal (to be shown through translate), or null when the value may be used.

export function checkSignUpId(id: string): TextKey | null {
  if (!isIdShaped(id)) return idFormText;
  return reservedSignUpIds.includes(id.toLowerCase()) || isGuestId(id) ? idReservedText : null;
}

export function checkPassword(password: string, id = ""): TextKey | null {
  const fits = password.length >= 8 && password.length <= 72 && password === password.trim();
  return fits && (id === "" || password.toLowerCase() !== id.toLowerCase()) ? null : passwordRuleText;
}

export function checkDeleteCode(code: string, repeat?: string): TextKey | null {
  if (!/^[0-9]{6}$/.test(code)) return deleteCodeFormatText;
  const steps = [1, 2, 3, 4, 5].map((i) => Number(code[i]) - Number(code[i - 1]));
  const first = steps[0] ?? 0;
  if (Math.abs(first) <= 1 && steps.every((step) => step === first)) return deleteCodeTooEasyText;
  return repeat !== undefined && repeat !== code ? deleteCodesDifferText : null;
}
