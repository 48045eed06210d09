// The bodies that have moves of their own, by their codes.
import { ownValue } from "../../core/read";
import { annonite } from "./bodies/annonite";
import { fireGod } from "./bodies/fire-god";
import { gallonBot } from "./bodies/gallon-bot";
import { kingKaiser } from "./bodies/king-kaiser";
import { windGod } from "./bodies/wind-god";
import type { BodyEntry } from "./types";

const TransformBodyTable: Readonly<Record<string, BodyEntry>> = {
  GallonBot: gallonBot,
  Annonite: annonite,
  FireGod_gm: fireGod,
  WindGod_gm: windGod,
  KingKaiser: kingKaiser,
};

/** A code may end in the letter of a colour. */
export const transformBodyKey = (code: string): string =>
  Object.hasOwn(TransformBodyTable, code) ? code : code.replace(/_[a-z]$/, "");

export interface BodyKind {
  readonly key: string;
  readonly entry: BodyEntry;
  /** The key of its effects. */
  readonly group: string;
}

export function bodyKindOf(code: string): BodyKind | null {
  const key = transformBodyKey(code);
  const entry = ownValue(TransformBodyTable, key);
  return entry ? { key, entry, group: entry.group ?? `body:${code}` } : null;
}
