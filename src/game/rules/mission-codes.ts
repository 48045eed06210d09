// Which tab of the board shows a mission, and under what label: all of it follows from the mission's code.
import { clamp } from "../../core/numbers";
import type { TextKey } from "../../core/text";
import type { RoomListEntry } from "../../net/session/session-mission";
import type { MissionEntry, MissionTable } from "./mission-table";

/** A chapter's tab, unless a category's takes its place. */
export interface Shelf {
  readonly chapter: number;
  /** A place in `missionCategories`. */
  readonly extra: number | null;
}

/** They may ask for a key or an item, which nobody spends for the player. */
export const isDungeon = (code: number): boolean => code >= 970 && code <= 979;

// biome-ignore format: one category a line
export const missionCategories: readonly { label: TextKey | null; holds(code: number): boolean }[] = [
  { label: "บอส",     holds: (code) => code >= 940 && code <= 949 },
  { label: "อีเวนต์",   holds: (code) => code >= 960 && code <= 969 },
  { label: "ดันเจี้ยน",  holds: isDungeon },
  { label: null,      holds: (code) => code >= 980 },
];

const chapterBaseCode = (chapter: number): number =>
  chapter <= 8 ? 100 * chapter : 900 + 10 * (chapter - 9);

export const chapterLevel = (chapter: number): number => 7 * (chapter - 1) + 1;

function chapterOf(code: number): number {
  if (code < 900) return Math.max(1, Math.floor(code / 100));
  return code <= 939 ? 9 + Math.floor((code % 100) / 10) : 1;
}

export function shelfOf(code: number): Shelf {
  const extra = missionCategories.findIndex(({ holds }) => holds(code));
  return { chapter: chapterOf(code), extra: extra < 0 ? null : extra };
}

function isOn({ chapter, extra }: Shelf, code: number): boolean {
  const base = chapterBaseCode(chapter);
  return missionCategories[extra ?? -1]?.holds(code) ?? (code > base && code <= base + 9);
}

export const codesOn = (shelf: Shelf, missions: MissionTable): number[] =>
  [...missions.keys()].filter((code) => isOn(shelf, code)).sort((a, b) => a - b);

/** Some codes fall between the tabs, so that no player can start their missions. */
export const isOnBoard = (code: number): boolean => isOn(shelfOf(code), code);

/** A code that no chapter holds is shown whole. */
export const labelOf = (code: number): string =>
  code > 939 ? `#${code}` : `#${chapterOf(code)}/${code % 10}`;

export const titleOf = (mission: MissionEntry | undefined, code: number): string =>
  mission?.name_en || mission?.name || String(code);

/** Any number may be missing in the server's table. */
type RoomRules = { readonly [key in "player" | "team" | "type"]?: number } | undefined;

export const roomSizeOf = (mission: RoomRules): number => clamp(mission?.player || 3, 1, 12);

export const teamCountOf = (mission: RoomRules): number => clamp(mission?.team || 1, 1, 5);

/** It starts only when two teams have a player. */
export const needsTwoTeams = (mission: RoomRules): boolean => mission?.type === 2;

export const roomsWithMatesFirst = (rooms: readonly RoomListEntry[]): RoomListEntry[] =>
  rooms.toSorted((a, b) => Number(b.mates.length > 0) - Number(a.mates.length > 0));
