// The input fields and the text that the account's windows share.
import type { TextKey } from "../../core/text";
import { makeElement } from "../kit/elements";
import "./account.css";

export const tooManyTriesText: TextKey = "ใส่รหัสผิดหลายครั้งเกินไป รอ 10 นาทีแล้วลองใหม่";

/** True where a focused field would bring the on-screen keyboard up before the player asked for it. */
export const touchFirst = (): boolean => matchMedia("(pointer: coarse)").matches;

/** Keeps typed keys from the game and from the window around the field. */
export function keepKeys(field: HTMLElement): void {
  field.addEventListener("keydown", (event) => event.stopPropagation());
}

export function makeAccountInput(
  placeholder: string,
  kind: "text" | "password" = "text",
  autocomplete: AutoFill = "off",
): HTMLInputElement {
  const field = makeElement("input", "gmin acc-in");
  field.type = kind;
  field.placeholder = placeholder;
  field.setAttribute("aria-label", placeholder);
  field.autocomplete = autocomplete;
  keepKeys(field);
  return field;
}

/** Makes a field take a secret code of six digits. */
export function takeCode(field: HTMLInputElement): void {
  field.type = "password";
  field.autocomplete = "off";
  field.inputMode = "numeric";
  field.maxLength = 6;
  field.pattern = "[0-9]*";
}

export function makeCodeInput(placeholder: string): HTMLInputElement {
  const field = makeAccountInput(placeholder);
  takeCode(field);
  return field;
}
