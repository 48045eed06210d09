// The letters of the gamepad's keyboard, and what they do to a field.
import type { TextField } from "./selectors";

export type KeyboardLanguage = "th" | "en";

/** Each row plain and shifted, a key for each character. */
export const padKeyboardLayouts: Readonly<Record<KeyboardLanguage, readonly (readonly [string, string])[]>> =
  {
    th: [
      ["1234567890", "1234567890"],
      ["ๅ/-ภถุึคตจขช", "+๑๒๓๔ู฿๕๖๗๘๙"],
      ["ๆไำพะัีรนยบล", '๐"ฎฑธํ๊ณฯญฐฅ'],
      ["ฟหกดเ้่าสวง", "ฤฆฏโฌ็๋ษศซฃ"],
      ["ผปแอิืทมใฝ", "()ฉฮฺ์?ฒฬฦ"],
    ],
    en: [
      ["1234567890", "!?.,:;()'\""],
      ["qwertyuiop", "QWERTYUIOP"],
      ["asdfghjkl_", "ASDFGHJKL-"],
      ["zxcvbnm.", "ZXCVBNM&"],
    ],
  };

const usualLimit = 64;

/** A Thai vowel or tone mark, which sits on the letter before it. */
export const isCombiningMark = (character: string): boolean =>
  /[\u0e31\u0e34-\u0e3a\u0e47-\u0e4e]/.test(character);

const limitOf = ({ maxLength }: TextField): number => (maxLength > 0 ? maxLength : usualLimit);

/** False, and nothing has changed, when the field can't hold the text: a number box would empty itself. */
function write(field: TextField, text: string): boolean {
  const before = field.value;
  field.value = text;
  if (field.value !== text) {
    field.value = before;
    return false;
  }
  field.dispatchEvent(new Event("input", { bubbles: true }));
  return true;
}

export function oskSet(field: TextField, text: string): void {
  write(field, text.slice(0, limitOf(field)));
}

/** A text that is longer than the limit already keeps its tail. */
export function oskType(field: TextField, character: string): void {
  if (field.value.length + character.length <= limitOf(field)) write(field, field.value + character);
}

/** One code point, so that a tone mark goes without its letter. A number's point goes with its last decimal. */
export function oskDelete(field: TextField): void {
  const points = [...field.value];
  while (points.pop() !== undefined) if (write(field, points.join(""))) return;
}
