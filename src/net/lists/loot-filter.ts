// The character's two loot lists, as the server last told them: items never to pick up, and items to keep.

import { Listeners } from "../../core/listeners";
import { listOr, numberOr, recordOr, textOr } from "../../core/read";
import type { Undo } from "../../core/scope";
import { Settings, saveSettings } from "../../core/settings";
import { translate } from "../../core/text";
import { refusals, subs } from "../codes";
import type { GameSession } from "../session/session";

type LootSession = Pick<GameSession, "lootFilter">;
export type LootList = "skip" | "keep";

export interface LootFilterState {
  readonly skip: readonly string[];
  readonly keep: readonly string[];
  /** The most entries of each list. */
  readonly max: number;
}

const usualMax = 100;
const listNumbers = { skip: 0, keep: 1 } as const;

export let currentLootFilter: LootFilterState = { skip: [], keep: [], max: usualMax };
let session: LootSession | null = null;
let moving = false;
const listeners = new Listeners();

export const onLootFilterChanged = (fn: () => void): Undo => listeners.add(fn);

const codesIn = (value: unknown): string[] =>
  listOr(value)
    .map((code) => textOr(code))
    .filter(Boolean);

/** Takes the state of a reply; a reply without one changes nothing. */
export function applyLootFilterState(state: unknown): void {
  if (typeof state !== "object" || state === null) return;
  const { skip, keep, max } = recordOr(state);
  currentLootFilter = { skip: codesIn(skip), keep: codesIn(keep), max: numberOr(max, usualMax) };
  listeners.call();
}

export const isLootSkipped = (code: string): boolean => currentLootFilter.skip.includes(code);
export const isLootKept = (code: string): boolean => currentLootFilter.keep.includes(code);

async function change(sub: number, list: LootList, code = "", on = true): Promise<number> {
  if (!session) return 0;
  const { ret, state } = await session.lootFilter(sub, listNumbers[list], code, on);
  applyLootFilterState(state);
  return ret;
}

/** Puts a code on a list, or takes it off. Gives 1, or else what lootFilterResultText explains. */
export const setLootFilterEntry = (code: string, list: LootList, on = true): Promise<number> =>
  change(subs.lootFilter.set, list, code, on);

export const clearLootFilterList = (list: LootList): Promise<number> => change(subs.lootFilter.clear, list);

export function lootFilterResultText(result: number): string | null {
  const { noCharacter, unknown, full } = refusals.lootFilter;
  if (result === full) return translate("รายการเต็มแล้ว ({max} ชิ้น)", { max: currentLootFilter.max });
  if (result === unknown) return translate("ไม่รู้จักไอเทมนี้");
  return result === noCharacter ? translate("ยังไม่ได้เลือกตัวละคร") : null;
}

export async function loadLootFilter(through: LootSession): Promise<void> {
  session = through;
  const { state } = await through.lootFilter(subs.lootFilter.read);
  applyLootFilterState(state);
  await moveOldLists();
}

const oldLists = { skip: "lootNever", keep: "lootFirst" } as const;

/** Older clients kept the lists in the settings. What the server hasn't answered stays there for the next load. */
async function moveOldLists(): Promise<void> {
  const { skip, keep, max } = currentLootFilter;
  const old = (["skip", "keep"] as const).flatMap((list) =>
    codesIn(Settings[oldLists[list]]).map((code) => ({ list, code })),
  );
  const begun = Settings.lootMoving || skip.length + keep.length === 0;
  if (moving || old.length === 0 || !begun) return;
  moving = true;
  Settings.lootMoving = true;
  saveSettings();
  for (const { list, code } of old.slice(0, 2 * max)) {
    try {
      // That answer says nothing about the item.
      if ((await setLootFilterEntry(code, list)) === refusals.lootFilter.noCharacter) continue;
    } catch {
      continue;
    }
    Settings[oldLists[list]] = Settings[oldLists[list]].filter((other) => other !== code);
  }
  if (Settings.lootNever.length + Settings.lootFirst.length === 0) delete Settings.lootMoving;
  saveSettings();
  moving = false;
}
