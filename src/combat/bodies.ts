// Who takes part in a fight: the hero, the other players and the monsters, as all of combat sees them.
import type { Vector3 } from "three";
import { pageSeconds } from "../core/clock";
import type { RemotePlayer } from "../world/remotes/remote-player";
import type { MonsterRecord } from "./monsters/record";

export type { Stats } from "../game/rules/characters/characters";
export type { MonsterEffects, MonsterRecord, MonsterStats } from "./monsters/record";

/** Another player's numbers, as his page told them last. */
interface MateVitals {
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  sp: number;
  ko: number;
  mko: number;
  /** When they were heard, in seconds. */
  at: number;
}

export interface MateStatus {
  readonly name: string;
  readonly lv: number;
  readonly until: number;
  /** The side that the status has moved him to. */
  side?: number;
}

/** Another player of the mission. Every remote player is one; what is optional has not been heard yet. */
export interface Mate extends RemotePlayer {
  vitals?: MateVitals;
  statuses?: readonly MateStatus[];
  /** The few passives that others must know of. */
  skills?: ReadonlySet<number>;
  /** When he died; none while he is only knocked down. */
  deadAt?: number | null;
  benched?: boolean;
  /** Settles when the body that he has turned into is shown. */
  changing?: Promise<void> | null;
  /** Monsters don't see him until then. Written by the buff runtime. */
  hiddenUntil?: number;
  /** A bat's hold on a mind, as it is shown here. */
  batNightmare?: { dispose(): void } | null;
}

/** A status of another player, as last heard, while it lasts. */
export function activeStatus({ statuses }: Mate, name: string, now = pageSeconds()): MateStatus | null {
  if (statuses) for (const status of statuses) if (status.name === name && status.until > now) return status;
  return null;
}

/** The hero as a body among the others. */
export interface SelfTarget {
  readonly self: true;
  readonly uid: number;
  readonly pos: Vector3;
}

export type Body = MonsterRecord | Mate | SelfTarget;
export type Target = Body | null;

export const isMonster = (body: Target | undefined): body is MonsterRecord => !!body && "nr" in body;
export const isMate = (body: Target | undefined): body is Mate => !!body && "actor" in body;
export const isSelfTarget = (body: Target | undefined): body is SelfTarget => !!body && "self" in body;

/** How the victim's page takes a hit on a player. */
export const hitKinds = {
  /** Dodging, defence and all guards apply. */
  blow: 0,
  /** No dodging and no defence. */
  raw: 1,
  /** None of the player's own guards. */
  effect: 2,
} as const;
export type HitKind = (typeof hitKinds)[keyof typeof hitKinds];

/** Stands for the damage of a blind monster's blow that went past. */
export const blindMissMarker = -81;

/** The hero's hit points, mana, skill points and knock-out gauge. */
export interface PlayerVitals {
  readonly hp: number;
  readonly maxHp: number;
  readonly mp: number;
  readonly maxMp: number;
  readonly sp: number;
  readonly maxSp: number;
  readonly restSp: number;
  readonly koGauge: number;
  readonly mko: number;
  /** He is dead. */
  readonly ko: boolean;
  /** Seconds since his death; 0 while he lives. */
  readonly deadFor: number;
  /** Raw values get no recovery bonus. */
  setHp(value: number, raw?: boolean): void;
  setMp(value: number, raw?: boolean): void;
  setSp(value: number, raw?: boolean): void;
  setKo(value: number): void;
  /** No normal attack for so many seconds. */
  nAttackFor(seconds: number): void;
  /** Takes damage, less the flat reduction of his statuses. */
  damage(amount: number): void;
  revive(hp: number): void;
  /** Lowers the knock-out gauge, unless something bars that. */
  knock(amount: number): void;
}
