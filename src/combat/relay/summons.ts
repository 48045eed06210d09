// The relay by which a player shows his summons to the party.
import { clamp } from "../../core/numbers";
import { isSafeName, textOr } from "../../core/read";
import { keys, relays } from "../../net/codes";
import type { Point } from "../../world/space";
import type { RelayKind } from "./types";
import { jsonAt, numberAt, rounded, rowsOf, saneNumber } from "./values";

export type SummonLook =
  | { readonly kind: "effect"; readonly group: string; readonly name: string; readonly clips: boolean }
  | { readonly kind: "hero"; readonly race: string }
  | { readonly kind: "model"; readonly name: string }
  | { readonly kind: "pillar"; readonly colour: number };

export const summonFlags = { dark: 1, synchro: 2, tint: 4, mimic: 8 } as const;
export const usualPillar = 0x777777;
/** More than any player can have at once. */
const mostRows = 64;
const largestScale = 20;

export interface SummonStatus {
  readonly name: string;
  readonly lv: number;
  readonly until: number;
}

export interface SummonRow {
  readonly id: number;
  readonly look: SummonLook;
  readonly pos: Readonly<Point>;
  readonly yaw: number;
  readonly clip: string;
  readonly scale: number;
  readonly alpha: number;
  readonly flags: number;
  /** Of one that can be struck. */
  readonly vitals:
    | (Readonly<Record<"nr" | "hp" | "maxHp" | "team" | "lv" | "def" | "lck", number>> & {
        readonly name: string;
      })
    | null;
  readonly statuses: readonly (readonly [name: string, lv: number, seconds: number])[];
}

export function lookKey(look: SummonLook): string {
  if (look.kind === "effect") return `f:${look.group}:${look.name}${look.clips ? ":c" : ""}`;
  if (look.kind === "hero") return `h:${look.race}`;
  return look.kind === "model" ? `m:${look.name}` : `p:${look.colour.toString(16)}`;
}

/** Its names become parts of addresses; one that cannot gives a pillar. */
function readLook(key: string): SummonLook {
  const [kind, first = "", second = "", third] = key.split(":");
  if (kind === "f" && isSafeName(first))
    return { kind: "effect", group: first, name: second, clips: third === "c" };
  if (kind === "h" && isSafeName(first)) return { kind: "hero", race: first };
  if (kind === "m" && isSafeName(first)) return { kind: "model", name: first };
  return { kind: "pillar", colour: (kind === "p" && Number.parseInt(first, 16) & 0xffffff) || usualPillar };
}

function cellsOf({ id, look, pos, yaw, clip, scale, alpha, flags, vitals, statuses }: SummonRow): unknown[] {
  const { round } = Math;
  const place = [rounded(pos.x, 2), rounded(pos.y, 2), rounded(pos.z, 2), round(1000 * yaw)];
  const cells = [id, lookKey(look), ...place, clip, round(100 * scale), round(100 * alpha), flags];
  if (!vitals && statuses.length === 0) return cells;
  const { nr = null, hp = 0, maxHp = 0, team = 1, lv = 1, def = 0, lck = 0, name = "" } = vitals ?? {};
  const timed = statuses.map(([status, level, seconds]) => [status, level, rounded(seconds, 2)]);
  return [
    ...cells,
    nr,
    Math.max(0, round(hp)),
    round(maxHp),
    team,
    lv,
    def,
    lck,
    name,
    timed.length > 0 ? timed : 0,
  ];
}

function readRow(cells: readonly unknown[]): SummonRow | null {
  const [
    id,
    look,
    x,
    y,
    z,
    yaw,
    clip,
    scale,
    alpha,
    flags,
    nr,
    hp,
    maxHp,
    team,
    lv,
    def,
    lck,
    name,
    statuses,
  ] = cells;
  if (![id, x, y, z, yaw].every(Number.isFinite) || typeof look !== "string") return null;
  return {
    id: saneNumber(id),
    look: readLook(look),
    pos: { x: saneNumber(x), y: saneNumber(y), z: saneNumber(z) },
    yaw: saneNumber(yaw) / 1000,
    clip: textOr(clip) || "root",
    scale: clamp(saneNumber(scale, 100) / 100, 0, largestScale),
    alpha: clamp(saneNumber(alpha, 100) / 100, 0, 1),
    flags: saneNumber(flags),
    // A number above 0 would be a monster's.
    vitals:
      saneNumber(nr) < 0
        ? {
            nr: saneNumber(nr),
            hp: saneNumber(hp),
            maxHp: saneNumber(maxHp),
            team: saneNumber(team, 1),
            lv: saneNumber(lv, 1),
            def: saneNumber(def),
            lck: saneNumber(lck),
            name: textOr(name),
          }
        : null,
    statuses: rowsOf(statuses, ([status, level, seconds]) =>
      typeof status === "string" ? [status, saneNumber(level, 1), saneNumber(seconds)] : null,
    ),
  };
}

export const summonSyncEvent: RelayKind<
  readonly SummonRow[],
  { readonly owner: number; readonly rows: readonly SummonRow[] }
> = {
  code: relays.summons,
  write: (rows, me) => ({ [keys.summons.who]: me, [keys.summons.rows]: JSON.stringify(rows.map(cellsOf)) }),
  read(payload, frame) {
    const owner = numberAt(payload, keys.summons.who, numberAt(frame, keys.summons.who));
    const list = payload.has(keys.summons.rows) ? jsonAt(payload, keys.summons.rows) : [];
    return owner && Array.isArray(list) ? { owner, rows: rowsOf(list.slice(0, mostRows), readRow) } : null;
  },
};
