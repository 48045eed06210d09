// The two panels of a fallen player: giving the mission up, and choosing whom to come back as.
import { realClock, type TimerId } from "../../core/clock";
import { translate } from "../../core/text";
import { bodyClasses } from "../kit/class-names";
import { makeButton, makeElement, makeImage } from "../kit/elements";
import { skinImage } from "../kit/skin";
import "./death-menus.css";

let releasePanel: HTMLElement | null = null;

/** Without a callback the panel goes. */
export function showReleaseSpiritMenu(onYes?: (() => void) | null): void {
  releasePanel?.remove();
  releasePanel = null;
  document.body.classList.toggle(bodyClasses.withReleaseMenu, Boolean(onYes));
  if (!onYes) return;
  const question = "Release Spirit?";
  const yes = makeButton("yes");
  yes.setAttribute("aria-label", question);
  yes.append(makeImage(skinImage("common/button_yes")), makeImage(skinImage("common/button_yes_h"), "lit"));
  yes.addEventListener("click", () => {
    showReleaseSpiritMenu();
    onYes();
  });
  releasePanel = makeElement("div", "deadmenu");
  releasePanel.append(
    makeImage(skinImage("common/noticebar"), "bar"),
    makeElement("span", "text", question),
    makeElement("span", "hint", translate("เลิกภารกิจนี้แล้วกลับเมือง")),
    yes,
  );
  document.body.append(releasePanel);
}

export interface RespawnSlot {
  readonly slot: number;
  readonly cid: number;
  readonly name: string;
  readonly race: string;
  readonly level?: number;
  readonly empty?: boolean;
}

export interface RespawnPickerInput<Slot extends RespawnSlot> {
  readonly slots: readonly (Slot | null | undefined)[];
  readonly missionLv?: number;
  /** The character that was let into the mission, and may always come back. */
  readonly cameAs?: number;
  /** Seconds that the character of a slot number has still to wait. */
  left(slot: number): number;
  portrait(race: string): string | null;
  onPick(slot: Slot): void;
}

/** Milliseconds that the picker takes to slide in or out. It can't be used meanwhile. */
const slideTime = 1000;
const refreshEvery = 250;
const places = 3;

let respawnPickerShown: { readonly root: HTMLElement; readonly timer: TimerId } | null = null;

export function showRespawnPicker<Slot extends RespawnSlot>(input: RespawnPickerInput<Slot>): void {
  closeRespawnPicker();
  const root = makeElement("div", "respawnmenu");
  root.append(makeImage(skinImage("change/window"), "back"));
  const openAt = realClock.now() + slideTime;
  const refreshers = input.slots.slice(0, places).flatMap((slot, place) => {
    if (!slot || slot.empty) return [];
    const { button, refresh } = slotButton(slot, input, openAt);
    button.style.left = `${32 + 81 * place}px`;
    root.append(button);
    return [refresh];
  });
  const refresh = (): void => {
    for (const refreshSlot of refreshers) refreshSlot();
  };
  refresh();
  document.body.append(root);
  respawnPickerShown = { root, timer: realClock.setInterval(refresh, refreshEvery) };
}

function slotButton<Slot extends RespawnSlot>(slot: Slot, input: RespawnPickerInput<Slot>, openAt: number) {
  const level = slot.level ?? 1;
  const allowed = slot.cid === input.cameAs || (input.missionLv ?? 0) <= level;
  const ready = (): boolean => realClock.now() >= openAt && allowed && !(input.left(slot.slot) > 0);
  const button = makeButton();
  const seconds = makeElement("span", "seconds");
  const portrait = input.portrait(slot.race);
  button.title = `${slot.name}  Lv.${level}`;
  if (portrait) button.append(makeImage(portrait, "face"));
  button.append(
    makeImage(skinImage("change/button_char_i"), "shade"),
    makeImage(skinImage("change/button_char_h"), "lit"),
    seconds,
  );
  button.addEventListener("click", () => {
    if (!ready()) return;
    closeRespawnPicker();
    input.onPick(slot);
  });
  const refresh = (): void => {
    const left = Math.ceil(input.left(slot.slot));
    button.setAttribute("aria-disabled", String(!ready()));
    seconds.textContent = allowed && left > 0 ? String(left) : "";
  };
  return { button, refresh };
}

export function closeRespawnPicker(): void {
  if (!respawnPickerShown) return;
  const { root, timer } = respawnPickerShown;
  respawnPickerShown = null;
  realClock.clearInterval(timer);
  root.inert = true;
  root.classList.add("leaving");
  realClock.setTimeout(() => root.remove(), slideTime);
}
