// The emotes that a player may show, for lists to pick from.
import { numberOr, textOr } from "../../../core/read";
import { englishOn, languageField } from "../../../core/text";
import type { EmoteEntry } from "../../../ui/touch/types";
import { emoteTable } from "../../../ui/windows/character/skills/skill-commands";
import { skillIconUrl } from "../../rules/characters/skill-icons";
import type { Client } from "../client";

/** Keys of a keyboard mean nothing in a list that is touched. */
const keyHint = /\s*\(a[lt]{2}-[a-z0-9]\)$/i;

export function emoteList({ game }: Pick<Client, "game">): EmoteEntry[] {
  return Object.entries(emoteTable(game.data))
    .map(([slot, record]) => ({
      slot: numberOr(Number(slot)),
      name: languageField(record, "name"),
      des: textOr(record[englishOn ? "des_en" : "des_th"]).replace(keyHint, ""),
      icon: skillIconUrl(game.ch?.race ?? "", record),
    }))
    .sort((a, b) => a.slot - b.slot);
}
