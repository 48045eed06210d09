// The fighting clips of each race: which of the moves each name is, with its length in seconds.
import { chargeClips } from "./charges";
import { commonClips } from "./clips";
import { type Move, type Strike, strike } from "./fights";
import type { Movement } from "./motion";
import type { Temper } from "./temper";

/** Name, move, seconds; then side (1 from the right), height (-1 to 1) and whole turns where they differ from 1, 0, 1. */
type Row = readonly [name: string, move: Move, length: number, side?: 1 | -1, high?: number, turns?: number];

const rows: Record<string, readonly Row[]> = {
  rab: [
    ["nAttack", "thrust", 0.7],
    ["medicalShot", "throw", 1.7],
  ],
  wlf: [
    ["nAttack1", "swing", 0.8],
    ["nAttack2", "swing", 0.64, -1],
    ["nAttack3", "thrust", 0.53],
    ["nAttack4", "leap", 1.13],
    ["feralStrike", "thrust", 0.8],
    ["counter1", "crouch", 0.6],
    ["counter2", "swing", 0.6, -1, 1],
  ],
  cat: [
    ["nAttack1", "thrust", 0.6],
    ["nAttack2", "swing", 0.6, -1],
    ["nAttack3", "swing", 0.5],
    ["nAttack4", "leap", 0.9],
  ],
  mnk: [
    ["nAttack1", "swing", 0.5],
    ["nAttack2", "throw", 0.6],
    ["mikeBlink1", "crouch", 0.4],
    ["mikeBlink2", "raise", 0.5],
    ["gadinaArmor_nAttack1", "swing", 0.95, 1, 1],
    ["gadinaArmor_nAttack2", "swing", 0.8, -1],
    ["gadinaArmor_nAttack3", "crouch", 0.8],
    ["damageCast1", "raise", 0.6],
    ["damageCast2", "raise", 0.8],
    ["damageCast3", "throw", 0.7],
  ],
  pgn: [
    ["nAttack1", "throw", 0.5],
    ["nAttack2", "swing", 0.5, -1],
    ["nAttack3", "raise", 0.6],
  ],
  shp: [
    ["nAttack1", "swing", 0.7],
    ["nAttack2", "swing", 0.8, -1],
    ["nAttack3", "raise", 0.8],
    ["bookBash1", "swing", 0.5, 1, 1],
    ["bookBash2", "swing", 0.5, -1],
    ["bookBash3", "leap", 0.8],
    ["holyLight1", "raise", 0.7],
    ["holyLight2", "crouch", 0.7],
    ["holyLight3", "raise", 0.9],
    ["holyLight4", "thrust", 0.7],
  ],
  mol: [
    ["nAttack1", "thrust", 0.7],
    ["nAttack2", "thrust", 0.5],
  ],
  // Whatever shoots has a movement of its own, which stands beside his charged one.
  chm: [
    ["nAttack1", "thrust", 0.5, -1],
    ["quickFire1", "raise", 0.6, -1],
    ["quickFire2", "thrust", 0.25, -1],
    ["quickFire3", "crouch", 0.5, -1],
    ["slayer1", "thrust", 1, -1],
    ["slayer2", "throw", 0.7, -1],
    ["allSlayer1", "raise", 0.7, -1],
    ["allSlayer2", "thrust", 0.6, -1],
  ],
  bat: [
    ["nAttack1", "throw", 0.6],
    ["nAttack2", "swing", 0.6, -1],
    ["nAttack3", "raise", 0.9],
  ],
  pnd: [
    ["nAttack1", "thrust", 0.6],
    ["nAttack2", "swing", 0.9, -1],
    ["nAttack3", "spin", 0.9],
    ["nAttack4", "thrust", 0.6, 1, 0.5],
    ["nAttack5", "leap", 0.8],
    ["ashuraFist", "leap", 1.5, 1, 1],
    ["tumble", "tumble", 0.44],
  ],
  bsn: [
    ["nAttack1", "swing", 0.7],
    ["nAttack2", "swing", 0.7, -1],
    ["nAttack3", "swing", 0.8, 1, 1],
    ["nAttack4", "spin", 1.3],
    ["nAttack5", "leap", 1],
    ["overSwing", "spin", 1.2, 1, 0, 2],
  ],
  whl: [
    ["nAttack1", "thrust", 0.8],
    ["nAttack2", "swing", 1, -1],
    ["nAttack3", "thrust", 0.9, 1, 0.5],
    ["grandTide0", "raise", 0.8],
    ["tumble", "tumble", 0.5],
  ],
};

export interface OwnClip extends Strike {
  readonly name: string;
}

/** The fighting clips that only this race has. */
export const ownClips = (code: string): OwnClip[] =>
  (rows[code] ?? []).map(([name, move, length, side, high]) => ({ name, move, length, side, high }));

/** What every skill without a clip of its own may show: the seven moves under their own names. */
const skillMoves: readonly Row[] = [
  ["swing", "swing", 0.8],
  ["swingBack", "swing", 0.8, -1],
  ["thrust", "thrust", 0.8],
  ["raise", "raise", 1],
  ["spin", "spin", 0.9],
  ["leap", "leap", 1],
  ["crouch", "crouch", 0.8],
  ["throw", "throw", 0.8],
];

/** All clips of a race by name. */
export function raceClips(code: string, temper: Temper): Record<string, Movement> {
  const common = commonClips(temper, code === "wlf" || code === "cat");
  const fights = [...(rows[code] ?? []), ...skillMoves].map(([name, move, length, side, high, turns]) => [
    name,
    strike(temper, { move, length, side, high, turns }),
  ]);
  return { ...common, ...Object.fromEntries(fights), ...chargeClips(code, temper), ...special(code, common) };
}

/** Names that mean one of the common movements in another dress. */
function special(code: string, common: Record<string, Movement>): Record<string, Movement> {
  const { run, sit, talk, channel, standby } = common;
  if (code === "chm" && run && standby)
    return { silentWalk: { ...run, length: run.length * 2 }, slayer2: standby, allSlayer2: standby };
  if (code === "rab" && sit && talk) return { mall1: sit, truceTrading: talk };
  if (code === "shp" && channel) return { lullaby: channel, holyLight2: channel, holyLight4: channel };
  return {};
}
