// The tables that a run reads at its entry, cut down to its own mission. A missing file reads as an empty one; one that the
// network keeps back ends the entry, since the fight would have other rules without it.
import { type AttackTable, loadAttackTable } from "../../combat/monsters/attack-table";
import type { MonsterStats } from "../../combat/monsters/record";
import type { Markers } from "../../combat/monsters/types";
import type { TickRow } from "../../combat/rules/status-record";
import { loadStatusFx, type StatusFxTable } from "../../combat/view/status-table";
import { loadOptionalTable, loadTableIfThere } from "../../core/assets/load-table";
import { listOr, numberOr, numbersOr, type Outside, ownValue, recordOr, textOr } from "../../core/read";
import { loadMonsterNames } from "../../world/labels/monster-names";
import { loadAnims, type TimelineTable } from "../../world/timelines/timelines";
import type { EffectRows } from "./hero/types";

export interface MissionData {
  /** Names of the monsters on the players' side. */
  readonly allies: ReadonlySet<string>;
  /** Without the allies; empty in a match. */
  readonly roster: readonly string[];
  readonly boss: string | null;
  readonly balance: Readonly<Record<string, Partial<MonsterStats>>> | null;
  readonly monsterAttacks: AttackTable;
  readonly statusTicks: Readonly<Record<string, readonly TickRow[]>>;
  readonly statusLooks: StatusFxTable;
  readonly timelines: TimelineTable;
  /** By how many half seconds a status's ticks are shifted. */
  tickStep(status: string): number;
  formulasOf(race: string): EffectRows;
}

/** A record with each value read. */
const eachValue = <T>(table: Outside, read: (value: Outside, key: string) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(recordOr(table)).map(([key, value]) => [key, read(value, key)]));

const namesOf = (list: Outside): string[] => listOr(list).filter((name) => typeof name === "string");

/** A nightmare adds to other damage over time, and no defence helps against it. */
function readTickRows(rows: Outside, status: string): TickRow[] {
  return listOr(rows).map((value) => {
    const { def, ...row } = recordOr(value);
    return status === "nightmare" ? { ...row, add: true } : recordOr(value);
  });
}

/** What the stages read one after the other, and have at once then. */
const stageTables = [
  "cameras/index.json",
  "data/markers.json",
  "data/missionInteract.json",
  "data/monsterBodies.json",
  "data/monsterMoves.json",
  "data/prefabs.json",
  "effects/index.json",
  "effects/monmats.json",
  "effects/scenes.json",
  "effects/skills.json",
  "scripts/missions/index.json",
];

export async function loadMissionData(assets: string, code: number, pvp: boolean): Promise<MissionData> {
  const table = (name: string) => loadTableIfThere(`data/${name}.json`, recordOr, assets);
  const [monsters, balances, formulas, monsterAttacks, timelines, statusLooks] = await Promise.all([
    table("missionMonsters"),
    table("missionBalance"),
    table("skillFormulas"),
    loadAttackTable(assets),
    loadAnims(assets),
    loadStatusFx(assets),
    loadMonsterNames(),
    ...stageTables.map((path) => loadTableIfThere(path, recordOr, assets)),
  ]);
  const own = (list: Outside): Outside => ownValue(recordOr(list), code);
  const allies = new Set(namesOf(own(monsters["allies"])));
  const balance = recordOr(own(balances))["monsters"];
  const statusTicks = eachValue(formulas["_status"], readTickRows);
  return {
    allies,
    roster: pvp ? [] : namesOf(own(monsters["rosters"])).filter((name) => !allies.has(name)),
    boss: textOr(own(monsters["bosses"])) || null,
    balance: balance ? eachValue(balance, recordOr) : null,
    monsterAttacks,
    statusTicks,
    statusLooks,
    timelines,
    tickStep: (status) => numberOr(ownValue(statusTicks, status)?.find((row) => "every" in row)?.k),
    formulasOf: (race) => eachValue(ownValue(formulas, race), (rows) => listOr(rows).map(recordOr)),
  };
}

/** The named places of a scene. */
export async function loadMarkers(assets: string, scene: string): Promise<Markers> {
  const scenes = await loadOptionalTable("data/markers.json", recordOr, assets);
  return eachValue(ownValue(scenes, scene), numbersOr);
}
