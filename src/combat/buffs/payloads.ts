// What players send to each other to help or hinder, and what they put on monsters. Types only.
import type { Stats } from "../../game/rules/characters/characters";
import type { StatusRecord } from "../rules/status-record";

export type Place = readonly [x: number, y: number, z: number];

/** A bad status on its way to a player. */
export type Affliction = readonly [
  name: string,
  lv?: number,
  seconds?: number,
  value?: number,
  ...more: unknown[],
];

/** Skill points, and a fraction of the maximum MP, that are taken away. */
export interface Sap {
  sp?: number;
  mpPct?: number;
}

/** A share of a maximum, kept between two amounts. */
export type PoolPart = readonly [fraction: number, least: number, most: number];

/** Support for one player. The keys stand in the order in which they act. */
export interface SupportPayload {
  /** The chance in per cent that a fallen player rises, if he has lain for `after` seconds. */
  revive?: number;
  after?: number;
  sap?: Sap;
  heal?: number;
  /** Per cent of the maximum, as with the other pools; rounded up with `up`. */
  healPct?: number;
  up?: boolean | 1;
  sp?: number;
  mp?: number;
  mpPct?: number;
  spPct?: number;
  ko?: number;
  hpPart?: PoolPart;
  mpPart?: PoolPart;
  /** Takes off the boosts of potions up to this level. */
  eraseBoost?: number;
  koPct?: number;
  /** Added to the hate that the giver draws by what he restored. */
  hate?: number;
  cleanse?: boolean;
  /** Bursts the bubble shield that the sender gave. */
  burstBubble?: boolean | 1;
  dispell?: number;
  /** Frees from roots, and slides the player so far. */
  shift?: { x: number; z: number };
  buff?: StatusRecord;
  buffs?: readonly StatusRecord[];
  cure?: string;
  moveTo?: Place;
  afflict?: readonly Affliction[];
  /** Nothing is afflicted while the player has this status. */
  unless?: string;
  /** The giver's charm, against which the times are scaled. */
  debuffOf?: number;
  /** Raises a status by one level. */
  shot?: { status: string; upTo: number; time: number };
  /** For the other clients: the target is to be seen again. */
  shown?: boolean;
}

/** A mark on a monster: all that players do to one besides plain damage. */
export interface MonsterStatusPayload {
  /** Seconds that the mark lasts. */
  time?: number;
  clear?: boolean;

  // Holds
  sleep?: number;
  lock?: boolean;
  root?: boolean;
  slow?: number;
  shell?: number;
  shellKind?: string;
  shellLv?: number;
  /** The status that a hold belongs to; with hateCut, the attacker whose hate is cut. */
  of?: string | number;
  lv?: number;
  force?: "all" | "flat";

  // Weakening
  weak?: number;
  weakTal?: number;
  ignite?: number;
  presence?: number;
  sanctuary?: boolean;
  amp?: number;
  blind?: number;
  defDown?: number;
  down?: Partial<Stats> & { key?: string };
  /** Takes shields, and defence for good. */
  pillage?: number;

  // Its own statuses are taken off: by name, or up to a level
  strip?: readonly string[];
  wash?: number;
  dispell?: number;
  cut?: number;
  dissolve?: number;

  // Whom it fights
  calm?: boolean;
  taunt?: boolean;
  provoke?: boolean;
  hate?: number;
  /** Whom the hate is for, when not for the sender. */
  by?: number;
  unhate?: boolean;
  hateCut?: number;
  hateMove?: { min?: number; to: number };
  charm?: { team?: number; lv?: number; by?: number | null };
  mind?: { by?: number; team?: number; lv?: number };
  unmind?: boolean;

  // Its brain
  cancel?: boolean;
  reveal?: boolean;
  /** Seconds without its normal attack. */
  disarm?: number;
  manaBurn?: number;
  drainMp?: number;
  drainSp?: number;
  sap?: Sap;

  // Its body
  swallow?: boolean;
  unswallow?: boolean;
  moveTo?: Place;
}

type Shown<Head extends unknown[], Tail extends unknown[] = []> = readonly [
  ...Head,
  x: number,
  y: number,
  z: number,
  ...Tail,
];

export type SealColour = "r" | "b";
export type ShownField = Shown<[group: string, effect: string], [scale: number, rotation?: Place]>;

/** A player's seals, their combo and his fields, as the others show them. */
export interface SealState {
  readonly s: readonly Shown<[colour: SealColour]>[];
  readonly c: Shown<[name: string]> | null;
  readonly f: readonly ShownField[];
}
