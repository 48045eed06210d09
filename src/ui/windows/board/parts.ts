// The small pieces that the board's panes are put together from.
import { translate } from "../../../core/text";
import type { RoomListEntry } from "../../../net/session/session-mission";
import { makeButton, makeElement } from "../../kit/elements";
import { placeAt, placedText } from "../shared/placing";
import { boardPlaces as places } from "./geometry";
import type { Board } from "./types";

export const lowBagSlots = 4;

/** `key` lets the control keep the focus when the board is drawn again. */
export function control(
  className: string,
  key: string,
  text: string | null,
  onClick: () => void,
): HTMLButtonElement {
  const button = makeButton(className, text);
  button.dataset["key"] = key;
  button.addEventListener("click", onClick);
  return button;
}

export function btn(
  text: string,
  className: string,
  onClick: () => void,
  disabled = false,
): HTMLButtonElement {
  const button = control(`mw-btn ${className}`, text, text, onClick);
  button.disabled = disabled;
  return button;
}

export function buttonRow(...buttons: HTMLElement[]): HTMLElement {
  const row = placeAt(makeElement("div", "mw-buttons"), places.buttons);
  row.append(...buttons);
  return row;
}

export function check(
  label: string,
  on: boolean,
  title: string,
  onChange: (on: boolean) => void,
): HTMLElement {
  const box = control(on ? "mw-check on" : "mw-check", label, label, () => onChange(!on));
  box.title = title;
  box.setAttribute("role", "checkbox");
  box.setAttribute("aria-checked", String(on));
  return placeAt(box, [places.option[0], places.option[1]]);
}

export const privateBox = (board: Board): HTMLElement =>
  check(
    "private room",
    board.state.isPrivate,
    translate("ห้องส่วนตัว: ทุกช่องเป็น private (เฉพาะเพื่อนและสมาชิกกิลด์ของหัวหน้าห้องที่เห็นห้องและเข้าได้)"),
    (isPrivate) => board.update({ isPrivate }),
  );

export const bagWarning = (free: number): string =>
  translate("กระเป๋าว่าง {free} ช่อง ของรางวัลอาจเก็บไม่ได้ (ขยายกระเป๋าได้ที่ Item Mall) กดอีกครั้งเพื่อไปต่อ", { free });

/** Shown when the bag is nearly full, or `always`, until the message says the same. */
export function bagLine({ options, state }: Board, always = false): HTMLElement[] {
  const free = options.bagFree();
  if (free === null || state.msg === bagWarning(free)) return [];
  if (free >= lowBagSlots)
    return always ? [placedText(translate("กระเป๋าว่าง {free} ช่อง", { free }), places.bagLine, "mw-bag")] : [];
  const text = translate("กระเป๋าว่าง {free} ช่อง: ของรางวัลอาจเก็บไม่ได้", { free });
  const line = placedText(text, places.bagLine, "mw-bag low");
  line.title = translate("ขยายกระเป๋าได้ที่ Item Mall (ตั๋วขยายกระเป๋า)");
  return [line];
}

/** Marks the row of a room in which friends or guild mates wait. */
export function markMates(row: HTMLElement, { mates }: RoomListEntry): void {
  if (mates.length === 0) return;
  row.classList.add("mate");
  row.title = translate("เพื่อน / เพื่อนกิลด์ในห้อง: {names}", { names: mates.join(", ") });
}
