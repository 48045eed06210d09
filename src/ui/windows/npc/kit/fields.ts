// Fields to type into, on a painted window. What is typed goes to the window at once, so a new drawing loses nothing.
import { clamp } from "../../../../core/numbers";
import { makeElement } from "../../../kit/elements";
import { type Place, placeAt } from "../../shared/placing";

export interface TextFieldOptions {
  readonly value: string;
  readonly longest: number;
  /** Shown while the field is empty, and its name for screen readers. */
  readonly hint: string;
  /** Takes out what may not be typed. */
  readonly clean?: (typed: string) => string;
  readonly onInput: (text: string) => void;
  readonly onEnter?: () => void;
}

export function textField(place: Place, options: TextFieldOptions): HTMLInputElement {
  const { value, longest, hint, clean, onInput, onEnter } = options;
  const field = placeAt(makeElement("input", "ng-field"), place);
  Object.assign(field, {
    value,
    maxLength: longest,
    placeholder: hint,
    autocomplete: "off",
  });
  field.setAttribute("aria-label", hint);
  field.dataset["key"] = `field ${place[0]},${place[1]}`;
  field.addEventListener("input", () => {
    const text = clean?.(field.value) ?? field.value;
    if (text !== field.value) field.value = text;
    onInput(text);
  });
  field.addEventListener("keydown", (event) => {
    if (event.key === "Enter" && !event.isComposing) onEnter?.();
  });
  return field;
}

/** A whole number from 0 to `most`; an empty field counts as 0. */
export function numberField(
  place: Place,
  name: string,
  [value, most]: readonly [value: number | null, most: number],
  onInput: (value: number) => void,
): HTMLInputElement {
  const field = textField(place, {
    value: String(value ?? ""),
    longest: 9,
    hint: "0",
    clean(typed) {
      const digits = typed.replace(/\D/g, "");
      return digits && String(clamp(Number(digits), 0, most));
    },
    onInput: (digits) => onInput(Number(digits)),
  });
  field.inputMode = "numeric";
  field.setAttribute("aria-label", name);
  return field;
}
