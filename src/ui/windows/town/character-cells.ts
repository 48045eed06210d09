// The account's characters as a row of faces, to change to one of them.
import type { CharacterSlot } from "../../../game/rules/characters/characters";
import { actionButton, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import "./character-cells.css";

export type CharacterFace = Pick<CharacterSlot, "cid" | "empty" | "race" | "name" | "level">;

export interface CharacterChoice<Slot extends CharacterFace> {
  readonly slots: readonly Slot[];
  /** The cid of the one that is played. */
  readonly current: number;
  /** Gives a picture's address. */
  portrait(race: string): string;
  onPick(slot: Slot): void;
}

export const characterTitle = ({ name, level }: CharacterFace): string => `${name}  Lv.${level}`;

export function characterCell(
  { current, portrait }: Pick<CharacterChoice<CharacterFace>, "current" | "portrait">,
  slot: CharacterFace,
  left: number,
  onClick: () => void,
): HTMLButtonElement {
  const cell = actionButton("", onClick, slot.empty ? "empty" : slot.cid === current ? "cur" : "");
  cell.style.left = `${left}px`;
  cell.disabled = Boolean(slot.empty);
  cell.append(makeImage(skinImage("change/medallion")));
  if (!slot.empty) cell.append(makeImage(portrait(slot.race), "face"));
  return cell;
}
