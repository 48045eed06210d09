// The buttons of a painted window. The skin shows them; they add the look under the pointer, the name and the click.
import { translate } from "../../../../core/text";
import { makeButton, makeImage } from "../../../kit/elements";
import { guiSound } from "../../../kit/gui-sound";
import { skinImage } from "../../../kit/skin";
import { type Place, placeAt, placedImage } from "../../shared/placing";
import { tellWhenHeld } from "../../shared/tooltip";

export type Click = (event: MouseEvent) => void;

/** A clear button over what the background has painted. Without a click it is switched off. */
export function hotButton(
  place: Place,
  hover: string | null,
  onClick: Click | null,
  title = "",
): HTMLButtonElement {
  const button = placeAt(makeButton("ng-hot"), place);
  if (hover) button.append(makeImage(skinImage(hover), "ng-hover"));
  if (title) tellWhenHeld(button).title = title;
  button.dataset["key"] = `${place[0]},${place[1]}`;
  button.disabled = onClick === null;
  button.addEventListener("click", (event) => {
    event.stopPropagation();
    onClick?.(event);
  });
  return button;
}

/** A button with a picture of its own; the one under the pointer has the same name and "_h", unless another is given. */
export function pictureButton(
  place: Place,
  picture: string,
  onClick: Click | null,
  title = "",
  hover: string | null = `${picture}_h`,
): HTMLButtonElement {
  const button = hotButton(place, hover, onClick, title);
  button.prepend(makeImage(skinImage(picture), "ng-plain"));
  return button;
}

/** One of the two small arrows beside a number. */
export function stepButton(
  place: Place,
  hover: string,
  step: number,
  onStep: (step: number) => void,
): HTMLButtonElement {
  const button = hotButton(place, hover, () => onStep(step), step > 0 ? `+${step}` : String(step));
  button.classList.add(step > 0 ? "ng-more" : "ng-fewer");
  return button;
}

/** A small button with words of its own. */
export function textButton(
  place: Place,
  label: string,
  onClick: Click | null,
  title = "",
): HTMLButtonElement {
  const button = placeAt(makeButton("ng-btn", label), place);
  if (title) button.title = title;
  button.dataset["key"] = `${place[0]},${place[1]}`;
  button.disabled = onClick === null;
  if (onClick) button.addEventListener("click", onClick);
  return button;
}

/** One of several buttons of which the current one is lit. */
export function switchButton(
  place: Place,
  label: string,
  current: boolean,
  onClick: Click,
): HTMLButtonElement {
  const button = textButton(place, label, onClick);
  button.classList.add("ng-switch");
  button.ariaPressed = String(current);
  return button;
}

/** The row or stack of a list that is chosen now. */
export function asChosen<T extends HTMLElement>(control: T, chosen = true): T {
  if (chosen) control.ariaCurrent = "true";
  return control;
}

/**
 * What a thing is chosen for. A gamepad gets there from the chosen row with one press. Buy that comes in the place of Sell is
 * another button: the focus mustn't stay on it.
 */
export function asDeed<T extends HTMLElement>(button: T): T {
  button.dataset["deed"] = "";
  button.dataset["key"] += button.title;
  return button;
}

/** The bed of a list's row; its words are laid over it. */
export function listRow(
  place: Place,
  onClick: Click | null,
  title: string,
  chosen = false,
): HTMLButtonElement {
  const row = hotButton(place, null, onClick, title);
  row.classList.add("ng-row");
  row.classList.toggle("chosen", chosen);
  return asChosen(row, chosen);
}

export function checkbox(
  [x, y]: Place,
  ticked: boolean,
  onToggle: () => void,
  title = translate("แสดงเฉพาะของที่ใช้ได้"),
): HTMLElement[] {
  const toggle = (): void => {
    guiSound("toggle");
    onToggle();
  };
  const box = pictureButton([x, y, 21, 22], "common/checkbox", toggle, title);
  box.role = "checkbox";
  box.ariaChecked = String(ticked);
  return ticked ? [box, placedImage("common/check", [x + 2, y + 2, 16, 16])] : [box];
}

export const pager = (
  [backX, backY]: Place,
  [nextX, nextY]: Place,
  label: HTMLElement,
  onStep: (step: number) => void,
): HTMLElement[] => [
  hotButton([backX, backY, 85, 57], "common/pageback_h", () => onStep(-1), translate("หน้าก่อน")),
  hotButton([nextX, nextY, 85, 57], "common/pagenext_h", () => onStep(1), translate("หน้าถัดไป")),
  label,
];
