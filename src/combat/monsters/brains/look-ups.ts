// The look-ups that all files of the brains need.
import type { Vector3 } from "three";
import { ownValue } from "../../../core/read";
import type { AttackMove } from "../attack-table";
import type { MonsterRecord } from "../record";
import { playerAmong } from "../sides";
import type { Act, Brains, SelfStatus } from "./types";

/** Where a monster or a player of the latest step stands. */
export function positionOf(brains: Brains, actor: number | null): Readonly<Vector3> | null {
  if (actor === null) return null;
  return (brains.monsters.byActor.get(actor) ?? playerAmong(brains.players, actor))?.pos ?? null;
}

/** A called timeline keeps aiming at where the target stood. */
export const targetPoint = (brains: Brains, act: Act): Readonly<Vector3> | null =>
  act.at ?? positionOf(brains, act.target);

const noRows: AttackMove = { anim: "", rows: [], hits: [], statuses: [], chance: null };

/** What a move deals. */
export const attackRows = ({ monsters }: Brains, { cls }: MonsterRecord, move: string): AttackMove =>
  monsters.attacks.classes.get(cls ?? "")?.get(move) ?? noRows;

/** The entry of a table that goes by class, a full stop and a name. */
export const entryFor = <T>(
  table: Readonly<Record<string, T>>,
  monster: MonsterRecord,
  name: string,
): T | undefined => ownValue(table, `${monster.moveCls}.${name}`);

export function runningStatus({ selfStatus }: MonsterRecord, name: string, now: number): SelfStatus | null {
  const status = selfStatus.get(name);
  return status && status.until > now ? status : null;
}

export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
