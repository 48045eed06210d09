// The emotes that a player may show, for lists to pick from.
import { numberOr, textOr } from "../../../core/read";
import { englishOn } from "../../../core/text";
import { skinImage } from "../../../ui/kit/skin";
import { skillIconUrl } from "../../rules/characters/skill-icons";
import type { SkillTable } from "../../rules/static-data";
import type { Client } from "../client";

export interface Emote {
  /** Its number on the wire. */
  readonly slot: number;
  readonly name: string;
  readonly des: string;
  readonly icon: string;
}

/** Emotes that the data tables don't know. */
const ownEmotes: SkillTable = {
  581: { code: "emo_disarm", name: "Disarm", icon: skinImage("emotion/disarm") },
};

/** Keys of a keyboard mean nothing in a list that is touched. */
const keyHint = /\s*\(a[lt]{2}-[a-z0-9]\)$/i;

export function emoteList({ game }: Pick<Client, "game">): Emote[] {
  const table: SkillTable = { ...game.data?.skills["_emotion"], ...ownEmotes };
  return Object.entries(table)
    .map(([slot, record]) => ({
      slot: numberOr(Number(slot)),
      name: textOr(record.name),
      des: textOr(record[englishOn ? "des_en" : "des_th"]).replace(keyHint, ""),
      icon: skillIconUrl(game.ch?.race ?? "", record),
    }))
    .sort((a, b) => a.slot - b.slot);
}
