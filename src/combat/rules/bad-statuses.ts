// What bad statuses do to the local player, who gets them from monsters and foes.
import { ownValue } from "../../core/read";
import { eachStat, type Stats } from "../../game/rules/characters/characters";
import type { StatusHandicaps, StatusModifiers, StatusRecord, TickRow } from "./status-record";
import type { StatusName } from "./status-sets";

/** Which of the player's statuses are taken off. */
export type StripKind = "shield" | "magic" | "physical" | "buffs" | "dispell" | "all";

/** The player's pools, as far as statuses reach into them. */
export interface AfflictedVitals {
  readonly hp: number;
  readonly mp: number;
  readonly sp: number;
  /** Knocked out. */
  readonly ko: boolean;
  /** Raw values are set as they are, without the player's bonus on healing. */
  setHp(value: number, raw?: boolean): void;
  setMp(value: number): void;
  setSp(value: number): void;
  damage(amount: number): void;
  /** Lowers the knock-out gauge. */
  knock(amount: number): void;
  /** No normal attack for so many seconds. */
  nAttackFor(seconds: number): void;
}

/** What a bad status may ask of the player, and do to him. */
export interface Afflicted {
  stats(): Partial<Stats>;
  readonly me: AfflictedVitals;
  /** Damage over time by status name, from the skill data. */
  readonly ticks: Readonly<Record<string, readonly TickRow[]>>;
  has(name: string): boolean;
  strip(kind: StripKind, level?: number): void;
  unbuff(name: string): void;
  pillaged(): void;
  say(text: string): void;
}

interface Affliction {
  lv: number;
  time: number;
  /** What the giver attached, 0 for nothing. */
  value: number;
  player: Afflicted;
  has(...names: StatusName[]): boolean;
  /** The damage over time that the data has for the status, if any. */
  dot: Pick<StatusHandicaps, "dot">;
}

type Handicap = StatusModifiers & StatusHandicaps;
/** What the status does, or null when it does not stay on the player. */
type AfflictionRule = (affliction: Affliction) => Handicap | null;

const still: Handicap = { noMove: true };
const helpless: Handicap = { noMove: true, noAct: true };

const sleep: AfflictionRule = ({ lv, has }) =>
  has("awake", "snowMan", "petrify", "nightmare") ? null : { ...helpless, wakeAt: 6 * (lv - 1) };

const ticking: AfflictionRule = ({ dot }) => dot;

function fear({ lv, player }: Affliction): Handicap {
  const loss = Math.ceil(((player.stats().atk ?? 0) * lv) / 10);
  return { stats: { atk: -loss, tal: -loss } };
}

function armorBreak({ lv, player }: Affliction): Handicap {
  player.strip("shield");
  return { stats: { def: -Math.min(Math.ceil(((player.stats().def ?? 0) * lv) / 10), 15 * lv) } };
}

/** Nobody takes over a mind that is out of reach already. */
const isOutOfReach = ({ has }: Affliction): boolean => has("petrify", "snowMan", "nightmare");

function charm(affliction: Affliction): Handicap | null {
  const { value, player } = affliction;
  if (isOutOfReach(affliction)) return null;
  if (value <= 0) return helpless;
  return { side: value, onStart: () => player.say("You have been charmed") };
}

function mindControl(affliction: Affliction): Handicap | null {
  const { value, player } = affliction;
  if (isOutOfReach(affliction)) return null;
  if (value <= 0) return helpless;
  for (const name of ["paralysis", "sleep", "charm"]) player.unbuff(name);
  return { side: value, hands: true, onStart: () => player.say("Your mind has been stolen!") };
}

const shattering = (lv: number, me: AfflictedVitals) => (): void => {
  me.damage(150 * lv);
  me.knock(15 * lv);
};

function snowBall({ lv, value, player: { me } }: Affliction): Handicap {
  return { ...helpless, absorb: value || 150 * lv, breakAll: true, onBreak: shattering(lv, me) };
}

const waking = (hpBefore: number, me: AfflictedVitals) => (): void => {
  if (!me.ko) me.setHp(Math.max(me.hp, hpBefore), true);
};

/** HP falls to almost nothing, and comes back with the player's senses. */
function coma({ player: { me } }: Affliction): Handicap {
  return { hpBefore: me.hp, onStart: () => me.setHp(13, true), onEnd: waking(me.hp, me) };
}

/** What a saved status has yet to do: its callbacks, which saving could not keep. */
export function pendingCallbacks(
  { name, lv = 1, hpBefore = 0 }: StatusRecord,
  me: AfflictedVitals,
): Handicap {
  if (name === "snowBall") return { onBreak: shattering(lv, me) };
  return name === "coma" ? { onEnd: waking(hpBefore, me) } : {};
}

/** These act at once and are gone. */
const moment = 0.5;

const mpSap = ({ lv, value, player: { me } }: Affliction): Handicap & { time: number } => ({
  time: moment,
  onStart: () => me.setMp(me.mp - (value || 10 * lv)),
});

const hpDrain = ({ lv, value, player: { me } }: Affliction): Handicap & { time: number } => ({
  time: moment,
  onStart: () => me.damage(value || 10 * lv),
});

const pillagedStatuses: readonly StatusName[] = [
  "ironShield",
  "diamondShield",
  "perfectShield",
  "bubbleShield",
  "salvation",
  "iceShield",
  "reverse",
  "repel",
];

function pillage({ player }: Affliction): Handicap {
  for (const name of pillagedStatuses) player.unbuff(name);
  return { onStart: () => player.pillaged() };
}

function disarm({ time, value, player: { me } }: Affliction): Handicap {
  const onStart = (): void => {
    me.nAttackFor(time);
    me.setMp(me.mp - value);
    me.setSp(me.sp - value);
  };
  return { onStart };
}

/** Takes other statuses off and does not stay itself. */
const stripping =
  (kind: StripKind, byLevel = false): AfflictionRule =>
  ({ lv, player }) => {
    player.strip(kind, byLevel ? lv : undefined);
    return null;
  };

// biome-ignore format: one status a line
const rules: Partial<Record<StatusName, AfflictionRule>> = {
  sleep,
  paralysis:     () => helpless,
  petrify:       ({ lv }) => ({ ...helpless, noKo: true, stats: { def: -(20 * lv + 20) } }),
  frost:         () => still,
  groundLock:    () => still,
  lock:          () => still,
  lightBind:     ({ dot }) => ({ ...still, ...dot }),
  nightmare:     ({ dot }) => ({ ...helpless, ...dot }),
  ice:           ({ lv }) => ({ speed: -(10 + 10 * lv) }),
  wet:           () => ({ bad: false, speed: -30 }),
  maim:          ({ lv }) => ({ speedCap: Math.max(0, 4 - 0.5 * lv) }),
  drunk:         () => ({ reverse: true }),
  blind:         ({ lv }) => ({ miss: 10 * lv + 10 }),
  confuse:       ({ lv }) => ({ skillFail: 6 * lv + 6 }),
  fear,
  acid:          ({ lv }) => ({ stats: { def: -10 * lv } }),
  armorBreak,
  curse:         ({ lv }) => ({ stats: eachStat(() => -(3 * lv + 3)) }),
  shame:         ({ lv }) => ({ stats: { cha: -10 * lv } }),
  amplifyDamage: ({ lv }) => ({ hitMul: 0.05 * lv }),
  provoke:       () => ({ noRegen: true }),
  charm,
  mindControl,
  blackServant:  ({ value }) => (value > 0 ? { side: value, servant: true } : null),
  swallow:       (affliction) => (isOutOfReach(affliction) ? null : helpless),
  snowMan:       ({ value }) => ({ ...helpless, absorb: value || 60, breakAll: true }),
  snowBall,
  coma,
  doom:          ({ dot }) => ({ ...dot, burstAtEnd: true }),
  poison:        ticking,
  burn:          ticking,
  phantomBane:   ticking,
  plague:        ticking,
  rust:          ticking,
  netherBane:    ticking,
  bleed:         ({ dot }) => ({ ...dot, whileRunning: true }),
  corruption:    ({ lv }) => ({ corruption: lv }),
  mpSap,
  hpDrain,
  heavy:         ({ lv }) => ({ weight: 15 * lv, runLess: lv }),
  cut:           stripping("magic"),
  puncture:      stripping("shield"),
  wash:          stripping("physical", true),
  dissolute:     stripping("buffs"),
  dispell:       ({ lv, player }) => { player.strip("dispell", lv); return {}; },
  nemesisLarva:  ({ player, dot }) => { player.strip("all"); return { ...helpless, ...dot }; },
  loveBind:      () => ({}),
  pillage,
  disarm,
};

/** The status as it lies on the local player, or null when nothing stays. Some do their work on the way. */
export function debuffEffect(
  name: string,
  level: number | undefined,
  seconds: number | undefined,
  value: number | undefined,
  player: Afflicted,
): StatusRecord | null {
  const lv = Math.max(1, Math.round(level || 1));
  const time = Math.max(0.5, seconds || 3);
  const given = Number(value) || 0;
  const ticks = ownValue(player.ticks, name);
  const dot = ticks?.length ? { dot: { ticks, value: given } } : {};
  const has = (...names: StatusName[]): boolean => names.some((other) => player.has(other));
  const effect = ownValue<AfflictionRule>(rules, name)?.({ lv, time, value: given, player, has, dot });
  return effect ? { name, time, lv, bad: true, ...effect } : null;
}
