// What the server tells of a character: its slot, and its quest.
import { numberOr, numbersOr, textOr } from "../../core/read";
import {
  type CharacterSlot,
  hotbarLength,
  readStats,
  statBase,
  statBonus,
} from "../../game/rules/characters/characters";
import { splitCodes } from "../../game/rules/items/items";
import { keys } from "../codes";
import { isDone } from "../replies";
import type { WireParams } from "../wire";

export function readCharacterSlot(reply: WireParams, account: number): CharacterSlot {
  const { hero } = keys;
  const cid = numberOr(reply.get(hero.cid));
  const hotbar = numbersOr(reply.get(hero.hotbar));
  return {
    slot: cid - account * 10,
    cid,
    empty: reply.get(hero.race) === "non",
    name: textOr(reply.get(hero.name)),
    race: textOr(reply.get(hero.race)),
    skin: numberOr(reply.get(hero.skin)),
    level: numberOr(reply.get(hero.level)),
    exp: numberOr(reply.get(hero.exp)),
    equipment: textOr(reply.get(hero.equipment)),
    pet: textOr(reply.get(hero.pet)),
    guild: numberOr(reply.get(hero.guildId)),
    fashion: textOr(reply.get(hero.fashion)),
    fashionShow: Boolean(reply.get(hero.fashionShown) ?? true),
    stats: readStats(reply),
    skills: numbersOr(reply.get(hero.skills)).filter(Boolean),
    hotbar: hotbar.length > 0 ? hotbar : new Array<number>(hotbarLength).fill(0),
    bonus: statBonus(reply.get(hero.statPairs)),
    base: statBase(reply.get(hero.statPairs)),
  };
}

export interface QuestReply {
  ok: boolean;
  list: number[];
  id: number;
  state: number;
  asked: number;
  total: number;
  board: number[];
  gil: number;
  exp: number;
  reward: string;
  owed: { code: string; qty: number }[];
  highest: number;
  /** Why the server refused, or null. */
  why: string | null;
}

export function parseQuestReply(reply: WireParams): QuestReply {
  const { quest } = keys;
  const list = numbersOr(reply.get(quest.list));
  const asked = numberOr(reply.get(quest.id));
  const why = reply.get(quest.why);
  return {
    ok: isDone(reply),
    list,
    id: list[0] ?? asked,
    state: list[1] ?? (list.length > 0 ? 0 : numberOr(reply.get(quest.state))),
    asked,
    total: list[2] ?? 0,
    board: list.slice(3),
    gil: numberOr(reply.get(quest.gil)),
    exp: numberOr(reply.get(quest.exp)),
    reward: textOr(reply.get(quest.reward)),
    owed: splitCodes(textOr(reply.get(quest.owed))).map((part) => {
      const [code = "", qty] = part.split("%");
      return { code, qty: Number(qty) || 1 };
    }),
    highest: numberOr(reply.get(quest.highest)),
    why: typeof why === "string" ? why : null,
  };
}
