// A quest as the static data describes it, and how far a character has come in it.

import { withInputNames } from "../../../core/input-names";
import { numberOr, ownValue, textOr } from "../../../core/read";
import { languageField, translate } from "../../../core/text";
import { type BagEntry, splitCodes } from "../items/items";
import type { QuestRecord, QuestTalk, StaticData } from "../static-data";

export interface QuestPart extends QuestRecord {
  /** The state from which it is complete. */
  cs: number;
}

/** A negative id names the second part of a quest. */
export function questRecord(quests: StaticData["quests"], id: number): QuestPart | null {
  const quest = ownValue(quests, Math.abs(id));
  if (!quest) return null;
  if (id > 0) return { ...quest, cs: numberOr(quest["completeState"]) };
  const texts = ["des", "obj"].flatMap((field) =>
    ["th", "en"].map((lang) => [`${field}_${lang}`, quest[`${field}2_${lang}`] ?? quest[`${field}_${lang}`]]),
  );
  return {
    ...quest,
    ...Object.fromEntries(texts),
    name: textOr(quest["name2"]) || quest.name,
    cs: numberOr(quest["completeState2"]),
    exp: numberOr(quest["exp2"]),
    gil: numberOr(quest["gil2"]),
    request: textOr(quest["request2"]),
    reward: textOr(quest["reward2"]),
  };
}

/** In the player's language, else in the other. It may name what he presses. */
export const questText = (quest: QuestRecord, field: "des" | "obj"): string =>
  withInputNames(languageField(quest, field) || textOr(quest[`${field}_en`]));

export interface QuestItem {
  code: string;
  qty: number;
}

/** The items of a list such as "m_wood1%2,m_ore1". */
export const questItems = (list: unknown): QuestItem[] =>
  splitCodes(textOr(list))
    .filter((entry) => entry !== "none")
    .map((entry) => {
      const [code = "", qty] = entry.split("%");
      return { code, qty: Number(qty) > 0 ? Number(qty) : 1 };
    });

export const printQuestItems = (items: readonly QuestItem[]): string =>
  items.map(({ code, qty }) => `${code}%${qty}`).join();

/** Locked pieces count, too. */
export const unitsInBag = (bag: readonly BagEntry[], code: string): number =>
  bag.reduce((total, entry) => total + (entry.code === code ? entry.qty : 0), 0);

/** Whether a quest can be handed in. */
export const questReady = (quest: QuestPart, state: number, bag: readonly BagEntry[]): boolean =>
  state >= quest.cs && questItems(quest["request"]).every(({ code, qty }) => unitsInBag(bag, code) >= qty);

/** The quest to take first: one that needs only what the bag holds, a first round, the lowest number. 0 for none. */
export function recommendQuest(
  board: readonly number[],
  quests: StaticData["quests"],
  bag: readonly BagEntry[],
): number {
  const offers = board.flatMap((id) => {
    const quest = questRecord(quests, id);
    if (!quest) return [];
    const ready = quest.cs === 0 && questItems(quest["request"]).length > 0 && questReady(quest, 0, bag);
    return { id, later: Number(!ready) * 2 + Number(id < 0) };
  });
  return offers.sort((a, b) => a.later - b.later || Math.abs(a.id) - Math.abs(b.id))[0]?.id ?? 0;
}

/** A quest's state holds all its counts, each times its unit. Gives the count of each unit. */
function unpackCounts(units: readonly number[], state: number): Map<number, number> {
  const counts = new Map<number, number>();
  let rest = state;
  for (const unit of units.toSorted((a, b) => b - a)) {
    counts.set(unit, Math.floor(rest / unit));
    rest %= unit;
  }
  return counts;
}

const killLabel = "Eliminate ";

/** One thing that a quest counts. */
export interface KillCount {
  /** How the names of the monsters begin. */
  readonly stems: readonly string[];
  readonly cap: number;
  readonly unit: number;
  readonly label: string;
  /** The label asks for a hunt, and `what` is the rest of it. */
  readonly isHunt: boolean;
  readonly what: string;
  readonly n: number;
}

export function killCounts({ kills = {} }: QuestTalk, id: number, state: number): KillCount[] {
  const rows = ownValue(kills, id) ?? [];
  const units = rows.map(([, , unit]) => unit);
  const counts = unpackCounts(units, state);
  return rows.map(([stems, cap, unit, label]) => {
    const isHunt = label.startsWith(killLabel);
    const what = isHunt ? label.slice(killLabel.length) : label;
    return { stems, cap, unit, label, isHunt, what, n: counts.get(unit) ?? 0 };
  });
}

/** The number by which quest talk tells the people of one handler apart: "Guide2_npc" has 2. */
export const npcNumber = (name: string): number => Number(/(\d*)(?:_npc)?$/i.exec(name)?.[1]);

export function questProgress(
  data: Pick<StaticData, "quests" | "questTalk">,
  id: number,
  state: number,
): { done: boolean; lines: string[] } {
  const quest = questRecord(data.quests, id);
  if (!quest) return { done: false, lines: [] };
  const done = state >= quest.cs;
  const kills = killCounts(data.questTalk, id, state);
  if (kills.length === 0) {
    const line = done
      ? translate("ทำครบแล้ว กลับไปส่งที่มีมี่")
      : // Whoever has talked to the first of two people sees that it has counted.
        translate("ยังทำไม่ครบ") + (quest.cs > 1 ? ` (${state}/${quest.cs})` : "");
    return { done, lines: quest.cs === 0 ? [] : [line] };
  }
  const lines = kills.map(({ isHunt, what, n, cap }) =>
    isHunt ? translate("กำจัด {what} {n}/{cap}", { what, n, cap }) : `${what} ${n}/${cap}`,
  );
  return { done, lines };
}
