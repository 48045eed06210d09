// Reads a run's snapshot that has lain in the browser's storage or with the server.
import { clamp01 } from "../../core/numbers";
import { listOr, numberOr, type Outside, recordOr, textOr } from "../../core/read";
import type { MissionSnapshot, SavedBody } from "./types";

export const resumeVersion = 1;

const finiteOrNull = (value: Outside): number | null =>
  typeof value === "number" && Number.isFinite(value) ? value : null;

function readPlace(value: Outside): MissionSnapshot["pos"] {
  const [x = null, y = null, z = null] = listOr(value).map(finiteOrNull);
  return x === null || y === null || z === null ? null : [x, y, z];
}

function readBody(value: Outside): SavedBody | null {
  const { type, share } = recordOr(value);
  return typeof type === "string" ? { type, share: clamp01(numberOr(share, 1)) } : null;
}

/** Null for anything but a snapshot of this version. */
export function readSnapshot(value: Outside): MissionSnapshot | null {
  const stored = recordOr(value);
  if (stored["v"] !== resumeVersion) return null;
  const number = (key: string): number => numberOr(Number(stored[key]));
  const optional = (key: string): number | null => finiteOrNull(stored[key]);
  const rows = (key: string): unknown[][] => listOr(stored[key]).map(listOr);
  const { hp, atk } = recordOr(stored["hard"]);
  return {
    v: resumeVersion,
    at: number("at"),
    gameId: number("gameId"),
    code: number("code"),
    cid: number("cid"),
    stage: number("stage"),
    advance: Boolean(stored["advance"]),
    hard: numberOr(hp) > 0 ? { hp: numberOr(hp), atk: numberOr(atk, 100) } : null,
    hp: optional("hp"),
    mp: optional("mp"),
    sp: optional("sp"),
    koGauge: optional("koGauge"),
    body: readBody(stored["body"]),
    ko: stored["ko"] === true,
    pos: readPlace(stored["pos"]),
    yaw: optional("yaw"),
    camYaw: optional("camYaw"),
    buffs: listOr(stored["buffs"]),
    cd: rows("cd").map(([skill, left, length]) => [textOr(skill), numberOr(left), numberOr(length)]),
    items: rows("items").map(([kind, left]) => [textOr(kind), numberOr(left)]),
    nAttack: number("nAttack"),
    score: optional("score"),
    mana: optional("mana"),
    script: stored["script"] ?? null,
    monsters: listOr(stored["monsters"]),
  };
}
