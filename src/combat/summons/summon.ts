// One of the player's own summons: its body, its numbers and the record by which the monsters know it.
import type { Vector3 } from "three";
import { pageSeconds } from "../../core/clock";
import { ownValue } from "../../core/read";
import type { Undo } from "../../core/scope";
import type { Lifetime } from "../../world/engine/lifetime";
import { type Flat, yawOf } from "../../world/space";
import type { AttackMove } from "../monsters/attack-table";
import { advanceClips } from "../monsters/clips";
import { setHp } from "../monsters/hit-points";
import { type MonsterRecord, type MonsterStats, newMonsterRecord } from "../monsters/record";
import type { SummonStatus } from "../relay/summons";
import { summonHeroNames } from "../support/helpers";
import type { Behaviour } from "./core";
import { type Figure, showClip } from "./figure";
import type { SummonSetup } from "./setup";
import type { OwnSummon, SummonSpec } from "./types";

export interface SummonMind {
  readonly cls: string;
  readonly setup: SummonSetup;
  entranceUntil: number;
  /** A fallen phoenix rises then, and may be born again from the second time on. */
  risingAt: number | null;
  rebirthAt: number;
  heatAt: number | null;
}

export interface NewSummon {
  readonly spec: SummonSpec;
  readonly figure: Figure;
  readonly life: Lifetime;
  readonly id: number;
  readonly owner: number;
  readonly index: number;
  readonly stats: MonsterStats;
  readonly pos: Vector3;
  readonly now: number;
}

export const ringRadius = 1.8;
/** Of one that has been set free: everybody's foe. */
export const wildTeam = 8;
export const flyingHeight = 1.2;

/** Its angle on the ring round the player; the first stands behind him. */
export const slotAngle = (index: number, count = 1): number => (index / count) * 2 * Math.PI + Math.PI;

export class Summon implements OwnSummon {
  /** A bot in its cannon form has another one for that time. */
  spec: SummonSpec;
  readonly figure: Figure;
  /** Ends when the summon leaves. */
  readonly life: Lifetime;
  readonly id: number;
  readonly index: number;
  /** What the monsters see of it, and what a brain steers. */
  readonly record: MonsterRecord;
  readonly born: number;
  until: number;
  behaviour: Behaviour | null = null;
  mind: SummonMind | null = null;
  released = false;
  souled = false;
  recallUntil = 0;
  busyUntil = 0;
  moves: readonly AttackMove[] = [];
  /** What a bot in its cannon form goes back to. */
  walk: Pick<Summon, "spec" | "moves"> | null = null;
  synchro: { readonly add: number; readonly until: number; readonly undo: Undo } | null = null;

  /** When a knight or an illusion that is on its way out is gone. */
  dying: number | null = null;

  // Illusions
  statuses: SummonStatus[] = [];
  /** It keeps its pose until then. */
  hold = 0;
  downUntil = 0;
  drift: { readonly from: number; readonly to: number; readonly speed: number } | null = null;

  constructor({ spec, figure, life, id, owner, index, stats, pos, now }: NewSummon) {
    this.spec = spec;
    this.figure = figure;
    this.life = life;
    this.id = id;
    this.index = index;
    this.born = now;
    this.until = now + (spec.time ?? Number.POSITIVE_INFINITY);
    const { root, mixer, clips, look } = figure;
    const names = [...clips.keys()];
    const heroName = look.kind === "hero" ? ownValue(summonHeroNames, look.race) : undefined;
    const hp = spec.hp ?? stats.mhp;
    // biome-ignore format: a line for each group
    this.record = newMonsterRecord({
      nr: -(owner * 10_000 + id), name: look.kind === "model" ? look.name : (heroName ?? spec.name ?? ""),
      owner, mine: true, ally: true, friendly: true, hitMod: spec.hitMod ?? 1,
      root, mixer, clips, pos, stats, hp, maxHp: hp, baseHp: hp,
      attackClip: spec.attackClip ?? names.find((name) => /attack|atk|bite|slash|skill/i.test(name)) ?? null,
      runClip: names.find((name) => /^(run|walk|move|fly)$/i.test(name)) ?? null,
    });
  }

  get nr(): number {
    return this.record.nr;
  }

  get pos(): Vector3 {
    return this.record.pos;
  }

  get yaw(): number {
    return this.record.yaw;
  }

  get clip(): string | null {
    return this.record.current;
  }

  get stats(): MonsterStats {
    return this.record.stats;
  }

  get hp(): number {
    return this.record.hp;
  }

  set hp(value: number) {
    setHp(this.record, value);
  }

  get maxHp(): number {
    return this.record.maxHp;
  }

  get lv(): number {
    return this.spec.lv ?? 1;
  }

  /** Monsters can see and strike it. */
  get exposed(): boolean {
    return !this.spec.fx && this.dying === null;
  }

  play(clip: string, once = false): void {
    showClip(this.record, clip, once);
  }

  /** From its beginning, also when it plays already. */
  replay(clip: string, once = true): void {
    if (this.record.current === clip) this.record.current = null;
    this.play(clip, once);
  }

  /** Once; its other clips wait for so many seconds. */
  playFor(clip: string, seconds: number): void {
    this.replay(clip);
    this.busyUntil = pageSeconds() + seconds;
  }

  face({ x, z }: Readonly<Flat>): void {
    const { pos } = this;
    if (x !== pos.x || z !== pos.z) this.record.yaw = yawOf(x - pos.x, z - pos.z);
  }

  /** A Ja is as large as its hit points. */
  grow(level: number, dt: number): void {
    const { scale } = this.figure.root;
    const wanted = Math.min(3, Math.max(0.5, this.hp / (50 * level)));
    scale.setScalar(scale.x + (wanted - scale.x) * Math.min(1, dt));
  }

  /** Brings the body to where the summon is, and lets its clip run on. */
  show(dt: number): void {
    const { root, pos, yaw, asideX, asideZ } = this.record;
    root.position.set(pos.x + asideX, pos.y, pos.z + asideZ);
    root.rotation.y = yaw;
    advanceClips(this.record, dt);
  }
}
