// The log-in ids that this device remembers, newest first.
import { safeLocalStorage } from "../../core/storage";
import { isGuestId } from "../../game/rules/credentials";

const idsKey = "brm.ids";
const rememberKey = "brm.remember";
/** Older clients kept one id. */
const oneIdKey = "brm.id";
const mostIds = 5;

export const sameId = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();

const withFirst = (id: string, ids: readonly string[]): string[] => [
  id,
  ...ids.filter((other) => !sameId(other, id)),
];

export function writeSavedLoginIds(ids: readonly string[]): void {
  safeLocalStorage.set(idsKey, JSON.stringify(ids.slice(0, mostIds)));
}

/** The remembered ids. Reading them also tidies what is stored. */
export function savedLoginIds(): string[] {
  let stored: unknown;
  try {
    stored = JSON.parse(safeLocalStorage.get(idsKey) ?? "[]");
  } catch {
    return [];
  }
  let ids = (Array.isArray(stored) ? stored : []).filter(
    (id): id is string => typeof id === "string" && id !== "",
  );
  const oneId = safeLocalStorage.get(oneIdKey);
  if (oneId) {
    ids = withFirst(oneId, ids);
    safeLocalStorage.remove(oneIdKey);
    safeLocalStorage.set(rememberKey, "1");
  }
  ids = ids.slice(0, mostIds);
  writeSavedLoginIds(ids);
  return ids;
}

/** Guest ids are made by the server and mean nothing to the player, so they are never remembered. */
export function rememberLoginId(id: string): void {
  if (!id || isGuestId(id)) return;
  writeSavedLoginIds(withFirst(id, savedLoginIds()));
  safeLocalStorage.set(rememberKey, "1");
}

export function forgetLoginId(id: string): void {
  writeSavedLoginIds(savedLoginIds().filter((other) => !sameId(other, id)));
  safeLocalStorage.set(rememberKey, "0");
}

/** Whether the player still wants ids remembered; yes until he says no. */
export const wantsIdsRemembered = (): boolean => safeLocalStorage.get(rememberKey) !== "0";
