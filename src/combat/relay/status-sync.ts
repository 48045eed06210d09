// The relay by which a player shows the party his statuses, those he has put on monsters, his seals and his fields.
import { keys, relays } from "../../net/codes";
import type { SealState, ShownField } from "../buffs/payloads";
import { aFlag, aListOf, aNumber, aRecordOf, aTriple, type Reader } from "./records";
import type { RelayKind } from "./types";
import { numberAt, recordAt, rounded, rowsAt, saneNumber } from "./values";

export interface ShownStatus {
  readonly name: string;
  readonly lv: number;
}

/** What the master needs to go on with the damage of a player who has left. */
export interface DotDetails {
  /** Damage and knock-out of a tick. */
  d?: number;
  ko?: number;
  /** Seconds between ticks, 0 for a single hit at the end, and their phase. */
  e?: number;
  k?: number;
  /** The damage is final. */
  r?: 0 | 1;
}

export interface ListedMonsterStatus extends ShownStatus {
  readonly nr: number;
  /** Seconds. */
  readonly left: number;
  readonly details?: DotDetails | undefined;
}

export interface StatusListing {
  readonly own: readonly ShownStatus[];
  readonly monsters: readonly ListedMonsterStatus[];
  readonly ground: SealState;
}

const anAmount: Reader<number> = (value) => Math.max(0, saneNumber(value));
const someDetails = aRecordOf<DotDetails>({
  d: anAmount,
  ko: anAmount,
  e: anAmount,
  k: aNumber,
  r: (value) => (aFlag(value) ? 1 : 0),
});

const aNamedPlace: Reader<readonly [string, number, number, number]> = (value) => {
  if (!Array.isArray(value)) return undefined;
  const at = aTriple(value.slice(1));
  return at && typeof value[0] === "string" ? [value[0], ...at] : undefined;
};

const someSeals = aListOf<SealState["s"][number]>((value) => {
  const seal = aNamedPlace(value);
  return seal && [seal[0] === "r" ? "r" : "b", seal[1], seal[2], seal[3]];
});

const someFields = aListOf<ShownField>((value) => {
  if (!Array.isArray(value) || typeof value[0] !== "string") return undefined;
  const placed = aNamedPlace(value.slice(1));
  return placed && [value[0], ...placed, saneNumber(value[5], 1), aTriple(value[6])];
});

export const statusSyncEvent: RelayKind<StatusListing, StatusListing & { readonly actor: number }> = {
  code: relays.statuses,
  write: ({ own, monsters, ground }, me) => ({
    [keys.statuses.who]: me,
    [keys.statuses.own]: JSON.stringify(own.map(({ name, lv }) => [name, lv])),
    [keys.statuses.monsters]: JSON.stringify(
      monsters.map(({ nr, name, lv, left, details }) => [
        nr,
        name,
        lv,
        rounded(left, 1),
        ...(details ? [details] : []),
      ]),
    ),
    [keys.statuses.fields]: JSON.stringify(ground),
  }),
  read(payload) {
    const { s, c, f } = recordAt(payload, keys.statuses.fields);
    return {
      actor: numberAt(payload, keys.statuses.who),
      own: rowsAt(payload, keys.statuses.own, ([name, lv]) =>
        typeof name === "string" ? { name, lv: saneNumber(lv, 1) } : null,
      ),
      monsters: rowsAt(payload, keys.statuses.monsters, ([nr, name, lv, left, details]) =>
        typeof nr === "number" && typeof name === "string"
          ? { nr, name, lv: saneNumber(lv, 1), left: saneNumber(left), details: someDetails(details) }
          : null,
      ),
      ground: { s: someSeals(s) ?? [], c: aNamedPlace(c) ?? null, f: someFields(f) ?? [] },
    };
  },
};
