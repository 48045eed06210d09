// A quest as the static data describes it, and how far a character has come in it.
import { numberOr, ownValue, textOr } from "../../../core/read";
import { translate } from "../../../core/text";
import { splitCodes } from "../items/items";
import type { QuestRecord, StaticData } from "../static-data";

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

/** The items of a list such as "m_wood1%2,m_ore1". */
export const questItems = (list: unknown): { code: string; qty: number }[] =>
  splitCodes(textOr(list))
    .filter((entry) => entry !== "none")
    .map((entry) => {
      const [code = "", qty] = entry.split("%");
      return { code, qty: Number(qty) || 1 };
    });

/** A quest's state holds all its counts, each times its unit. Gives the count of each unit. */
export function unpackCounts(units: readonly number[], state: number): Map<number, number> {
  const counts = new Map<number, number>();
  let rest = state;
  for (const unit of units.toSorted((a, b) => b - a)) {
    counts.set(unit, Math.floor(rest / unit));
    rest %= unit;
  }
  return counts;
}

const killLabel = "Eliminate ";

export function questProgress(
  data: Pick<StaticData, "quests" | "questTalk">,
  id: number,
  state: number,
): { done: boolean; lines: string[] } {
  const quest = questRecord(data.quests, id);
  if (!quest) return { done: false, lines: [] };
  const done = state >= quest.cs;
  const kills = ownValue(data.questTalk.kills ?? {}, id) ?? [];
  if (kills.length === 0) {
    const line = done ? translate("ทำครบแล้ว กลับไปส่งที่มีมี่") : translate("ยังทำไม่ครบ");
    return { done, lines: quest.cs === 0 ? [] : [line] };
  }
  const units = kills.map(([, , unit]) => unit);
  const counts = unpackCounts(units, state);
  const lines = kills.map(([, cap, unit, label]) => {
    const n = counts.get(unit) ?? 0;
    return label.startsWith(killLabel)
      ? translate("กำจัด {what} {n}/{cap}", { what: label.slice(killLabel.length), n, cap })
      : `${label} ${n}/${cap}`;
  });
  return { done, lines };
}
