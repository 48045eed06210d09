// The account's characters, as the server told them last.
import { Listeners } from "../../../core/listeners";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Client } from "../client";

/** Called when a character is made, deleted or of another race: what the page keeps by its number holds no longer. */
export const characterReplaced = new Listeners<[cid: number]>();

/** The answer to a deletion or a change of race may have gone with the line, so the list itself tells of them. */
export function takeSlots({ state, game, flow }: Client, slots: CharacterSlot[]): void {
  for (const { cid, race } of state.slots) {
    const now = slots.find((slot) => slot.cid === cid);
    if (!now || now.race === race) continue;
    characterReplaced.call(cid);
    if (now.empty && game.ch?.cid === cid && flow.autoQuest.on) flow.autoQuest.set(false);
  }
  state.slots = slots;
}
