// Support rules, and the toolbox that one is given while it is cast. Types only.
import type { Vector3 } from "three";
import type { Stats } from "../../game/rules/characters/characters";
import type { MonsterRecord, PlayerVitals } from "../bodies";
import type { MonsterStatusPayload, SupportPayload } from "../buffs/payloads";
import type { FieldSpec, GroundField } from "../buffs/types";
import type { Formula } from "../rules/formula-evaluator";
import type { StatusRecord } from "../rules/status-record";
import type { OwnSummon, SummonArgument, SummonCommand, SummonSpec } from "../summons/types";
import type { supportAnims } from "./keys";

/** One of a skill's rows of formulas, as far as support rules read it. */
export interface SupportRow {
  readonly status?: string;
  readonly heal?: Formula;
  readonly mp?: Formula;
  readonly sp?: Formula;
  readonly dmg?: Formula;
  readonly time?: Formula;
  readonly value?: Formula;
  readonly lv?: Formula;
}

/** A cast that went through. The argument goes along with the skill's action, for the others' effects. */
export type SupportSuccess = true | { readonly arg: number };

export interface SupportRule {
  /** near: the caster and the allies in range; others: the same without him; ally: the target, else the caster. */
  readonly who: "none" | "self" | "near" | "ally" | "team" | "others";
  /** Metres, for near and others. */
  readonly range?: number | ((ctx: SupportCastContext) => number);
  /** Effects of the skill that the rule shows by itself. */
  readonly ownFx?: readonly string[];
  /** False fails the cast. */
  // biome-ignore lint/suspicious/noConfusingVoidType: most rules answer nothing
  run(ctx: SupportCastContext): boolean | { readonly arg: number } | void;
}

export interface Recipient {
  readonly actor: number;
  readonly pos: Readonly<Vector3>;
  readonly self: boolean;
}

export interface SupportCastContext {
  // The caster
  /** The skill's level. */
  readonly lv: number;
  readonly me: PlayerVitals;
  st(): Readonly<Stats>;
  base(): Readonly<Stats>;
  level(): number;
  has(skill: number): boolean;
  /** The level of a status that he has, else 0. */
  mine(name: string): number;
  provoked(): boolean;
  command(): string;
  here(): Vector3;
  /** The stats of what he wears of an item family. */
  gear(family: string): Readonly<Partial<Stats>> | null;
  combo(): number;
  gil(): number;

  // Numbers
  readonly cost: number;
  readonly mpCost: number;
  /** The factor of reach. */
  rm(): number;
  /** A number of the skill's English description, counted from 0. */
  n(index: number, fallback?: number): number;
  cha(value: number): number;
  tal(value: number): number;
  agi(value: number): number;
  luck(chance: number): boolean;
  /** Uses up the penguin's focus, and gives what it makes of a power. */
  focus(power: number): number;
  /** What the skill's formula rows say, or null. */
  ilHeal(): number | null;
  ilMp(): number | null;
  ilSp(): number | null;
  ilDmg(): number | null;
  ilTime(status: string): number | null;
  ilValue(status: string): number | null;
  ilLv(status: string): number | null;

  // Time
  after(seconds: number, step: () => void): void;
  ready(timer: string): boolean;
  hold(timer: string, seconds: number): void;
  /** By animation name; all of them without a list. */
  resetCooldowns(names?: readonly string[]): void;

  // Showing and telling
  fx(name: string): void;
  fxAt(name: string, point: Readonly<Vector3>, facing?: "f"): void;
  /** A line in the chat, and one in the middle of the screen. */
  say(text: string): void;
  line(text: string): void;
  fail(text: string): false;

  // The recipients. Giving waits for the moment at which the skill takes effect.
  give(payload: SupportPayload): void;
  heal(amount: number): void;
  buff(status: StatusRecord): void;
  /** To the party around the first recipient, but not to him. */
  splash(radius: number, payload: SupportPayload): void;
  each(payloadFor: (recipient: Recipient) => SupportPayload | null | undefined): void;
  first(): Recipient;

  // Monsters
  foe(): MonsterRecord | null;
  aim(distance: number): Vector3;
  foesNear(point: Readonly<Vector3>, radius: number): MonsterRecord[];
  foesAround(radius: number): MonsterRecord[];
  foesInFront(radius: number): MonsterRecord[];
  /** Measured to the edge of their bodies. */
  foesAll(radius: number): MonsterRecord[];
  foesHitByMe(): MonsterRecord[];
  hurt(monster: MonsterRecord, amount: number, ko?: number, effect?: boolean): void;
  mark(monsters: readonly MonsterRecord[], payload: MonsterStatusPayload): void;

  // The ground
  field(spec: FieldSpec): GroundField;
  oldestField(name: string): GroundField | null;
  endField(field: GroundField): void;
  seal(): void;
  seals(): number;
  /** False without a combo of seals. */
  sanctuary(): boolean;
  treasure(radius: number, seconds: number): void;

  // Summons
  summon(spec: SummonSpec): void;
  summonCmd(command: SummonCommand, argument?: SummonArgument): boolean;
  summonKind(): string | null;
  /** The summon that takes commands. */
  ownedSummon(): OwnSummon | null;
  dropSummon(): void;
  synchro(a: number, b: number, seconds: number): void;
  cannonForm(): boolean;

  // His body and his bag
  dash(distance: number): void;
  /** False when no ally stands. */
  jumpToAlly(): boolean;
  take(item: string): void;
}

/** A race's rules: one for each of its support skills, and no other. */
export type RaceRules<Race extends keyof typeof supportAnims> = Readonly<
  Record<(typeof supportAnims)[Race][number], SupportRule>
>;
