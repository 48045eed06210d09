// The statuses that the local player puts on monsters. He keeps their list; what they do to a monster goes as a mark.
import type { Vector3 } from "three";
import type { MonsterRecord } from "../../../combat/bodies";
import type { MonsterStatusPayload } from "../../../combat/buffs/payloads";
import type { BuffRuntime } from "../../../combat/buffs/types";
import type { MonsterWorld } from "../../../combat/monsters/types";
import { type FormulaEnvironment, formulaOr } from "../../../combat/rules/formula-evaluator";
import { reduceByDefence } from "../../../combat/rules/formulas";
import { acceptMonsterStatus } from "../../../combat/rules/monster-immunities";
import { nextTickTime } from "../../../combat/rules/tick-grid";
import { tickDamage, tickRowOf } from "../../../combat/rules/tick-rows";
import { pageSeconds } from "../../../core/clock";
import { ownValue } from "../../../core/read";
import type { MissionData } from "../data";
import type { EffectRow } from "../hero/types";
import { HeardStatuses } from "./heard-statuses";
import { statusTargetOf } from "./status-gate";

/** One for each monster and name. Times are seconds of the page clock. */
export interface MonsterStatusEntry {
  readonly m: MonsterRecord;
  readonly name: string;
  readonly lv: number;
  readonly value: number;
  readonly t0: number;
  until: number;
  /** Of a tick; 0 for a plain status. */
  readonly dmg: number;
  readonly ko: number;
  /** The damage is final. */
  readonly raw: boolean;
  /** Seconds between ticks (0 for none), their phase, and the next point of the tick grid to look at. */
  readonly every: number;
  readonly k: number;
  call: number | null;
  /** When its single damage is dealt; infinite for none. */
  next: number;
  /** The player who left it behind. */
  readonly from: number | null;
}

/** A status with damage over time. With `every` 0 it hits once, at its end. */
export interface NewDot
  extends Partial<Pick<MonsterStatusEntry, "dmg" | "ko" | "every" | "k" | "raw" | "from">> {
  readonly name: string;
  readonly lv: number;
  readonly time: number;
}

export interface MonsterStatusOptions {
  readonly buffs: Pick<BuffRuntime, "mark">;
  readonly data: Pick<MissionData, "statusTicks" | "tickStep">;
  readonly player: { readonly pos: Readonly<Vector3> };
  getMonsters(): MonsterWorld | null;
  stats(): FormulaEnvironment;
  showWord(at: Readonly<Vector3>, word: string): void;
}

/** The mark by which each holding status stops a monster: in its place, or altogether. */
// biome-ignore format: one status a line
const holds = new Map<string, MonsterStatusPayload>([
  ["frost",        { root: true, force: "all" }],
  ["groundLock",   { root: true, force: "all" }],
  ["grab",         { root: true, force: "all" }],
  ["needlePrison", { root: true, force: "all" }],
  ["lock",         { root: true, force: "flat" }],
  ["lightBind",    { root: true }],
  ["snowMan",      { lock: true, force: "all" }],
  ["freeze",       { lock: true }],
  ["sleep",        { lock: true }],
  ["paralysis",    { lock: true }],
  ["petrify",      { lock: true }],
  ["stun",         { lock: true }],
  ["nightmare",    { lock: true }],
]);

/** For so long the gate's answer holds for a second asker. */
const gateMemory = 0.005;
const none: readonly MonsterStatusEntry[] = [];

const levelIn = (row: EffectRow, env: FormulaEnvironment): number =>
  Math.max(1, Math.round(formulaOr(row.lv, env, 1)));

export class MonsterStatuses {
  /** What the other players have put on monsters. */
  readonly heard = new HeardStatuses();
  /** Grows with every entry that comes or goes. */
  changes = 0;
  /** A change makes a new list, so whoever walks one may add and remove entries meanwhile. */
  private entries: readonly MonsterStatusEntry[] = [];
  private readonly byMonster = new Map<MonsterRecord, readonly MonsterStatusEntry[]>();
  private lastGate: { monster: MonsterRecord; name: string; at: number; ok: boolean } | null = null;

  constructor(private readonly options: MonsterStatusOptions) {}

  // Reading -----------------------------------------------------------------------------------------------

  /** In the order of their coming. One whose time has just passed may still be among them. */
  all(): readonly MonsterStatusEntry[] {
    return this.entries;
  }

  entriesOf(monster: MonsterRecord): readonly MonsterStatusEntry[] {
    const now = pageSeconds();
    return this.byMonster.get(monster)?.filter(({ until }) => until > now) ?? none;
  }

  /** Of the player's own entry, else 0. */
  levelOf(monster: MonsterRecord, name: string): number {
    return this.entriesOf(monster).find((entry) => entry.name === name)?.lv ?? 0;
  }

  /** The highest level of each status that any player has on it. */
  levels(monster: MonsterRecord): Map<string, number> {
    const now = pageSeconds();
    const levels = new Map<string, number>();
    for (const { name, lv, until } of [...this.entriesOf(monster), ...this.heard.on(monster.nr)])
      if (until > now) levels.set(name, Math.max(lv, levels.get(name) ?? 0));
    return levels;
  }

  // The gate ----------------------------------------------------------------------------------------------

  /** Whether the monster takes the status. The word of a refusal floats over it. */
  gate(monster: MonsterRecord, name: string, lv: number, time: number): boolean {
    const { getMonsters, player, showWord } = this.options;
    const monsters = getMonsters();
    if (!monsters || !name) return true;
    const body = statusTargetOf(monsters, monster, player.pos, (other) => this.levelOf(monster, other));
    const answer = acceptMonsterStatus({ name, lv, time }, body);
    const word = "refuse" in answer ? answer.refuse : null;
    this.lastGate = { monster, name, at: pageSeconds(), ok: word === null };
    if (word) showWord(monster.pos, word);
    return word === null;
  }

  /** What the gate has said of the same a moment ago; null when it wasn't asked. */
  recentGate(monster: MonsterRecord, name: string): boolean | null {
    const gate = this.lastGate;
    return gate?.monster === monster && gate.name === name && pageSeconds() - gate.at < gateMemory
      ? gate.ok
      : null;
  }

  // Putting on --------------------------------------------------------------------------------------------

  /** A status without ticks. False when the monster refuses it. */
  applyStatus(monster: MonsterRecord, row: EffectRow, env: FormulaEnvironment): boolean {
    const name = row.status ?? "";
    const lv = levelIn(row, env);
    const time = formulaOr(row.time, env, 0) || 3;
    if (!this.gate(monster, name, lv, time)) return false;
    const mark = (payload: MonsterStatusPayload): void => this.options.buffs.mark([monster], payload);
    if (name === "artCancel") {
      mark({ cancel: true, time: 1 });
      return true;
    }
    const value = formulaOr(row.value, env, 0);
    if (name === "provoke") mark({ provoke: true, hate: Math.max(0, Math.floor(value)), time });
    this.addPlain(monster, name, lv, time, value);
    if (name === "ice") mark({ slow: Math.max(0.1, 1 - (0.1 + 0.1 * lv)), time, of: name, lv });
    const hold = holds.get(name);
    if (hold) mark({ ...hold, time, of: name, lv, sleep: name === "sleep" ? lv : undefined });
    return true;
  }

  /** A status whose ticks the skill data gives. False when the monster refuses it. */
  applyDot(monster: MonsterRecord, row: EffectRow, env: FormulaEnvironment): boolean {
    const name = row.status ?? "";
    const lv = levelIn(row, env);
    const time = formulaOr(row.time, env, 0) || 10;
    if (!this.gate(monster, name, lv, time)) return false;
    const tick = tickRowOf(ownValue(this.options.data.statusTicks, name) ?? [], lv);
    if (!tick?.every && name !== "doom") return true;
    const damage = tickDamage(tick, { ...env, sLv: lv, value: formulaOr(row.value, env, 0) });
    const dmg = tick?.def ? reduceByDefence(damage, monster.stats.def, monster.stats.lck) : damage;
    this.addDot(monster, {
      name,
      lv,
      time,
      dmg,
      every: tick?.every ?? 0,
      k: tick?.k ?? 0,
      raw: !!(tick?.def || tick?.add),
    });
    return true;
  }

  /** Either of the two, by whether the data has ticks for it, with the player's stats as they are. */
  put(monster: MonsterRecord, status: string, lv: number, time: number, value = 0): boolean {
    const { data, stats } = this.options;
    const row = { status, lv, time, value };
    return ownValue(data.statusTicks, status)
      ? this.applyDot(monster, row, stats())
      : this.applyStatus(monster, row, stats());
  }

  /** Without the gate and without a mark. */
  addPlain(m: MonsterRecord, name: string, lv: number, time: number, value = 0): void {
    const t0 = pageSeconds();
    const idle = {
      dmg: 0,
      ko: 0,
      raw: false,
      every: 0,
      k: 0,
      call: null,
      next: Number.POSITIVE_INFINITY,
      from: null,
    };
    this.add({ m, name, lv, value, t0, until: t0 + time, ...idle });
  }

  /** Without the gate. */
  addDot(m: MonsterRecord, dot: NewDot): void {
    const {
      name,
      lv,
      time,
      dmg = 0,
      ko = 0,
      every = 1,
      k = this.options.data.tickStep(name),
      raw = false,
      from = null,
    } = dot;
    const t0 = pageSeconds();
    const until = t0 + time;
    const due =
      every > 0 ? { call: nextTickTime(t0), next: Number.POSITIVE_INFINITY } : { call: null, next: until };
    this.add({ m, name, lv, value: 0, t0, until, dmg, ko, raw, every, k, from, ...due });
  }

  private add(entry: MonsterStatusEntry): void {
    this.remove(entry.m, entry.name);
    this.entries = [...this.entries, entry];
    this.byMonster.set(entry.m, [...(this.byMonster.get(entry.m) ?? none), entry]);
    this.changes += 1;
  }

  // Taking off --------------------------------------------------------------------------------------------

  remove(monster: MonsterRecord, name: string): void {
    this.removeWhere(monster, (other) => other === name);
  }

  removeWhere(monster: MonsterRecord, test: (name: string, lv: number) => boolean): void {
    for (const entry of this.byMonster.get(monster) ?? none) if (test(entry.name, entry.lv)) this.drop(entry);
  }

  drop(entry: MonsterStatusEntry): void {
    const others = this.byMonster.get(entry.m)?.filter((other) => other !== entry) ?? none;
    if (others.length > 0) this.byMonster.set(entry.m, others);
    else this.byMonster.delete(entry.m);
    this.entries = this.entries.filter((other) => other !== entry);
    this.changes += 1;
  }

  /** The others have played on for so many seconds while this page's clock stood still. */
  age(seconds: number): void {
    for (const entry of this.entries) {
      entry.until -= seconds;
      entry.next -= seconds;
      if (entry.until <= pageSeconds()) this.drop(entry);
    }
  }
}
