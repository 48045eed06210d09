// What each mount is: its record from the asset server, how it drives, what it costs, and who may ride it.
import { loadTableIfThere } from "../../core/assets/load-table";
import { recordOr } from "../../core/read";
import { translate } from "../../core/text";
import type { DriveSpec } from "../player/steering";

export interface MountRecord {
  /** The file's name, and the key of the driving table. */
  model: string;
  /** Only these races may ride; the model then exists once for each of them. */
  races?: string[];
  /** The least character level. */
  lv?: number;
  /** m/s. */
  speed?: number;
  /** Added while riding in a mission. */
  stats?: Record<string, number>;
  /** In a mission the attack key is the mount's. */
  attack?: boolean;
  /** Riding uses the item up. */
  once?: boolean;
  /** Seconds until the rider gets off by himself. */
  time?: number;
}

export type MountTable = Readonly<Record<string, MountRecord>>;

export const defaultMountSpeed = 6;

const mupo: DriveSpec = {
  accel: 0.5,
  turn: 1.2,
  spin: 2.4,
  walk: true,
  coast: "keep",
  jump: 6.5,
  leap: 2,
  blur: true,
};
const racer: DriveSpec = { accel: 0.5, turn: 1.2, spin: 2.4, walk: true, coast: "pick", blur: true };
const cannon: DriveSpec = { turret: true };

/** By model name. A model that isn't here is ridden as a plain body run. */
export const mountDriveSpecs: Readonly<Record<string, DriveSpec>> = {
  mupomount1: mupo,
  mupomount2: mupo,
  pvpmount1: racer,
  pvpmount2: racer,
  championmount: racer,
  caravanmount: { accel: 1, turn: 2, spin: 4, walk: true, coast: "keep" },
  deathmount: {
    accel: 0.3,
    turn: 1.5,
    spin: 3,
    walk: true,
    coast: "keep",
    jump: 8,
    leap: 0,
    blur: true,
    float: 8,
  },
  lionbugmount: { accel: 2, turn: 4, coast: "keep" },
  wormbugmount: { accel: 1, turn: 1.2, spin: 2.4, coast: "run" },
  moletank: { accel: 0.5, turn: 0.6, spin: 1.2, coast: "keep", reverse: true },
  crabbugmount: { hero: true },
  deadbullmount: { hero: true },
  icepenguinmount: { hero: true },
  rangerrobotmount: { hero: true },
  krathongmount: { turn: 2, boat: true, curve: 3, glide: 0.5, slope: 5 },
  // One cannon under the two names that its data use.
  gigacannon: cannon,
  diduvizezu: cannon,
};

/** The mission mana that a mount needs and takes; with the flag it takes 90. */
export const missionMountMana: Readonly<Record<string, readonly [mana: number, takesAll: boolean]>> = {
  o_all1: [1, false],
  o_all2: [1, false],
  o_all3: [2, false],
  o_all4: [2, false],
  o_all5: [3, false],
  o_all6: [1, false],
  o_all7: [2, false],
  o_all9: [90, true],
  o_bug1: [4, false],
  o_bug2: [5, true],
  o_dun1: [20, false],
  o_dun2: [20, false],
  o_dun3: [20, false],
  o_mol1: [2, false],
  o_mol2: [5, false],
  o_mol3: [50, false],
};

/** Keeps the records that name a model; the rest of a record is the asset server's word. */
function readTable(records: Readonly<Record<string, unknown>>): MountTable {
  const table: Record<string, MountRecord> = {};
  for (const [code, record] of Object.entries(records)) {
    if (typeof recordOr(record)["model"] === "string") table[code] = record as MountRecord;
  }
  return table;
}

const readFile = (file: unknown): MountTable => readTable(recordOr(file));

/** Fetched once for the page's life. */
export function loadMountTable(): Promise<MountTable> {
  return loadTableIfThere("data/mounts.json", readFile);
}

/** Why a character can't ride, or null. */
export function mountRefusal(
  record: MountRecord | null | undefined,
  race: string,
  level: number,
): string | null {
  if (!record) return translate("ขี่ไม่ได้ในเวอร์ชันเบราว์เซอร์");
  if (record.races && !record.races.includes(race)) return translate("เผ่านี้ขี่ไม่ได้");
  if (record.lv && record.lv > level) return translate("ต้องการ Lv.{lv}", { lv: record.lv });
  return null;
}

export const mountSpeedFactor = (record: MountRecord): number =>
  record.speed ? record.speed / defaultMountSpeed : 1;
