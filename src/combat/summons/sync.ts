// Tells the party where the player's summons are and what they show.
import type { Vector3 } from "three";
import { type SummonRow, summonFlags, summonSyncEvent } from "../relay/summons";
import type { SummonCore } from "./core";
import type { Summon } from "./summon";

const syncBeat = 0.2;

/** A model that only the others see. */
export interface Phantom {
  readonly id: number;
  readonly name: string;
  readonly pos: Readonly<Vector3>;
  readonly yaw: number;
  readonly born: number;
}

function rowOf(core: SummonCore, summon: Summon, now: number): SummonRow {
  const { id, figure, pos, yaw, record, spec, synchro } = summon;
  const { nr, hp, maxHp, team, name, stats } = record;
  const flag = (set: unknown, bit: number): number => (set ? bit : 0);
  const { dark, tint, mimic } = summonFlags;
  const isKnown = core.getMonsters()?.byActor.get(nr) === record;
  return {
    id,
    look: figure.look,
    pos,
    yaw,
    clip: record.current ?? "root",
    scale: figure.root.scale.x,
    alpha: figure.alpha,
    flags:
      flag(spec.dark, dark) +
      flag(synchro, summonFlags.synchro) +
      flag(spec.tint, tint) +
      flag(spec.mimic, mimic),
    vitals: isKnown ? { nr, hp, maxHp, team, lv: stats.lv, def: stats.def, lck: stats.lck, name } : null,
    statuses: summon.statuses
      .filter(({ until }) => until > now)
      .map((status) => [status.name, status.lv, status.until - now]),
  };
}

function phantomRow({ id, name, pos, yaw, born }: Phantom, now: number): SummonRow {
  const clip = now - born < 1 ? "summon" : "root";
  return {
    id,
    look: { kind: "model", name },
    pos,
    yaw,
    clip,
    scale: 1,
    alpha: 1,
    flags: 0,
    vitals: null,
    statuses: [],
  };
}

/** Gives what runs each frame. After the last summon has gone it says so once. */
export function summonSync(core: SummonCore): (phantom: Phantom | null, now: number) => void {
  let due = 0;
  let hadRows = false;
  return (phantom, now) => {
    if (now < due || (core.all.length === 0 && !phantom && !hadRows)) return;
    due = now + syncBeat;
    const rows = core.all.map((summon) => rowOf(core, summon, now));
    if (phantom) rows.push(phantomRow(phantom, now));
    hadRows = rows.length > 0;
    core.line.send(summonSyncEvent, rows);
  };
}
