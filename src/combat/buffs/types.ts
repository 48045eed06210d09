// The buff runtime, which is the local player's combat state in one mission, and what it is built from. Types only.
import type { Object3D, Vector3 } from "three";
import type { Random } from "../../core/random";
import type { Stats } from "../../game/rules/characters/characters";
import type { SkillRecord } from "../../game/rules/static-data";
import type { CollisionWorld } from "../../world/collision/collision";
import type { Lifetime } from "../../world/engine/lifetime";
import type { EffectsManager } from "../../world/fx/manager";
import type { PlayerController, RunLimits } from "../../world/player/controller";
import type { Point } from "../../world/space";
import type { Mate, MonsterRecord, PlayerVitals, Target } from "../bodies";
import type { MonsterWorld } from "../monsters/types";
import type { PartyLine } from "../relay/types";
import type { FormulaEnvironment } from "../rules/formula-evaluator";
import type { WornGear } from "../rules/formulas";
import type { StatusRecord, TickRow } from "../rules/status-record";
import type { Summons } from "../summons/types";
import type { SupportRow, SupportSuccess } from "../support/types";
import type { Affliction, MonsterStatusPayload, Place, SealState, SupportPayload } from "./payloads";

// Statuses ------------------------------------------------------------------------------------------------

/** A status as it lies on the player. Times are seconds of the page clock. */
export interface BuffRecord extends StatusRecord {
  /** The actor who gave it; null for the player's own doing. */
  readonly src: number | null;
  until: number;
  /** What is left of its shield, and of its extra hits. */
  left: number;
  hits: number;
  /** Damage that it has turned into healing. */
  reversed: number;
  /** When it regenerates next, and the next point of the tick grid to look at. */
  next: number;
  call?: number | null;
  /** Its bubble was spent, and will not burst. */
  popped?: boolean;
}

/** A status as the HUD and the party are told it. */
export interface BuffRow {
  readonly name: string;
  readonly lv: number;
  /** Seconds. */
  readonly left: number;
  readonly shield: number;
  readonly side?: number;
}

/** A status as plain data, its times counted from the moment of saving. */
export type SavedBuff = Readonly<Record<string, unknown>>;

/** What the player's own actions ask before they act. None of it makes garbage. */
export interface Outgoing {
  /** The factors of damage, reach, knock-back and speed. */
  mult(): number;
  rangeMul(): number;
  forceMul(): number;
  speedMul(): number;
  runAdd(): number;
  /** One reused record. */
  runLimits(): RunLimits | null;
  /** Per cent of attacks that miss, and of skills that fail. */
  miss(): number;
  skillFail(): number;
  /** Taken off every damage. */
  flat(): number;
  corruption(): number;
  noAttack(): boolean;
  noAct(): boolean;
  noRegen(): boolean;
  noKo(): boolean;
  /** Pushes do nothing, or nothing along the ground. */
  noForce(): boolean;
  flatForce(): boolean;
  /** The controls work the wrong way round. */
  reverse(): boolean;
  effectDmg(): boolean;
  rapid(): boolean;
  hidden(): boolean;
  /** Uses up one extra hit and gives its damage, else 0. */
  extra(): number;
  /** The first status that has the key; one that serves once is gone then. */
  consume(key: "instant" | "casts" | "focus"): BuffRecord | null;
  /** Ends what an attack breaks. */
  attacked(): void;
  noteHit(monster: Pick<MonsterRecord, "nr">): void;
}

/** Who struck: a monster has a number. */
export interface IncomingFrom {
  readonly pos?: Readonly<Vector3> | null;
  readonly nr?: number;
}

export interface IncomingOptions {
  /** False leaves the flat reduction out. */
  readonly flat?: boolean;
  /** Kind 2 is fixed damage, which most guards do not stop. */
  readonly kind?: number;
}

interface LastIncoming {
  /** Statuses took all the damage, but the hit still lowers the gauge. */
  readonly koStays: boolean;
  /** The hit healed. */
  readonly reversed: boolean;
}

// Fields --------------------------------------------------------------------------------------------------

/** A timed disc on the ground. */
export interface FieldSpec {
  name?: string;
  radius: number;
  /** Seconds, counted from the first tick when `first` is given. */
  time: number;
  first?: number;
  every?: number;

  /** The centre: a point, else so many metres ahead of the player; with follow, the player. */
  at?: Readonly<Vector3>;
  ahead?: number;
  follow?: boolean;

  color?: number;
  noDisc?: boolean;
  /** The rotation is in the degrees of the content. */
  fx?: { rc: string; name: string; scale?: number; rot?: Place };

  /** One of the name at a time, or so many. */
  single?: boolean;
  slots?: number;
  /** Ends when the player falls, and ticks once more at its end; with tickEnd, when that tick is due. */
  fall?: boolean;
  tickEnd?: boolean;

  // Each tick, for the monsters in it
  dmg?: number;
  /** The damage is exact; it is effect damage. */
  flat?: boolean;
  effect?: boolean;
  /** Per cent of a monster's hit points a second, and the most of a tick. */
  dmgPct?: number;
  dmgMax?: number;
  mark?: MonsterStatusPayload;
  tick?(field: GroundField, monsters: readonly MonsterRecord[]): void;

  // Each tick, for the party in it
  heal?: number;
  healPct?: number;
  sp?: number;
  cleanse?: boolean;
  /** Per cent of all pools for whoever plays an emote. */
  posing?: number;

  // For the player
  spPerSec?: number;
  buff?: { stats?: Partial<Stats>; reduce?: number };
  /** What the penguin's vortex has gathered. */
  vortex?: { hp: number; mp: number; mmp: number };
}

export interface GroundField {
  readonly spec: FieldSpec;
  readonly pos: Vector3;
  /** Bring it forward to end the field. */
  until: number;
  readonly gone: boolean;
}

/** What the player has in the world, for the conditions of skills. */
export interface BuffState {
  readonly summons: readonly {
    name: string;
    model: string | null;
    owned: boolean;
    hp: number;
    pos: Vector3;
  }[];
  readonly seals: readonly Vector3[];
  readonly combo: Vector3 | null;
  readonly fields: readonly { name: string; pos: Vector3 }[];
}

// The runtime ---------------------------------------------------------------------------------------------

/** The variables of a skill's formulas, with the level at which it is cast. */
export type LevelContext = FormulaEnvironment & { readonly sLv: number };

export interface BuffRuntime {
  readonly out: Outgoing;
  readonly summons: Summons;

  // Reading
  /** The stats with all statuses, auras and fields. One reused record: copy what you keep. */
  stats(): Readonly<Stats>;
  find(name: string): BuffRecord | null;
  /** The live statuses themselves, for those who look every frame. */
  live(): readonly Readonly<BuffRecord>[];
  /** Grows with every change of the list. */
  readonly changes: number;
  list(): BuffRow[];
  weight(): number;
  maxHpSet(): number;
  state(): BuffState;

  // Putting on and taking off
  buffSelf(status: StatusRecord): boolean;
  afflict(list: readonly Affliction[], source?: number | null): void;
  /** The source is the player himself when absent. */
  receive(payload: SupportPayload, source?: number): void;
  unbuff(name: string): void;
  cleanse(): void;
  clearAll(): void;
  /** The player asks to move. */
  moved(): void;

  // Being struck
  /** The damage that the statuses leave. */
  incoming(damage: number, attacker?: IncomingFrom | null, options?: IncomingOptions): number;
  lastIncoming(): LastIncoming;
  /** Uses up a spare life and gives its hit points, else 0. */
  autoLife(): number;

  // For others
  /** False without a rule for the skill, null when the rule fails. Giving waits for the delay, in seconds. */
  cast(
    skill: SkillRecord,
    rows: readonly SupportRow[],
    level: LevelContext,
    target: Target,
    options?: { readonly delay?: number },
  ): SupportSuccess | false | null;
  giveTo(actor: number, payload: SupportPayload): void;
  /** To the allies who stand, within the range when there is one; not to the player. */
  giveAllies(range: number | null | undefined, payload: SupportPayload): void;
  /** What a monster refuses is left out of its mark. */
  mark(monsters: readonly MonsterRecord[], payload: MonsterStatusPayload): void;

  // On the ground
  field(spec: FieldSpec): GroundField;
  /** The newest of the name. */
  fieldOf(name: string): GroundField | null;
  endField(field: GroundField): void;
  sealState(): SealState;
  /** Grows when the seal state may have changed. */
  readonly groundChanges: number;

  // Its life, which ends with the lifetime of its options
  update(dt: number): void;
  newStage(): void;
  /** What the player has laid and called goes with him. */
  leave(): void;
  saveBuffs(): SavedBuff[];
  loadBuffs(saved: unknown): void;
}

/** What is rolled for a damage: a "hit" against the body's defence, the player's "luck" alone, as for magic, or nothing. */
export type Rolled = "hit" | "luck" | "not";

export interface HurtOptions {
  /** A hit unless said. */
  readonly rolled?: Rolled;
  readonly ko?: number;
  readonly push?: Readonly<Point> | null;
  /** The summon that strikes for the player. */
  readonly by?: MonsterRecord | null;
}

export interface BuffRuntimeOptions {
  readonly life: Lifetime;
  readonly line: PartyLine;
  readonly scene: Object3D;
  readonly effects: Pick<EffectsManager, "spawn" | "attach"> | null;
  readonly player: PlayerController;
  readonly me: PlayerVitals;
  readonly remotes: ReadonlyMap<number, Mate>;
  readonly random?: Random;
  getMonsters(): MonsterWorld | null;
  getNav(): Pick<CollisionWorld, "move" | "standAt" | "surfaceAt">;
  isAlly(mate: Mate): boolean;
  makeSummons(buffs: BuffRuntime, options: BuffRuntimeOptions): Summons;

  // The character
  /** Before statuses. It is only read. */
  baseStats(): Readonly<Stats>;
  getRace(): string | null;
  getLevel(): number;
  hasSkill(id: number): boolean;
  petCode(): string | null;
  worn(): WornGear;
  gear(family: string): Readonly<Partial<Stats>> | null;
  /** The skill motion that plays, or "none". */
  command(): string;
  charging(): boolean;
  combo(): number;
  gil(): number;
  statusTicks(): Readonly<Record<string, readonly TickRow[]>>;

  // What the runtime has others do
  hurtMonster(monster: MonsterRecord, amount: number, options?: HurtOptions): void;
  onScore(points: number): void;
  resetCooldowns(names?: readonly string[]): void;
  takeItem(code: string): void;
  treasure(from: Vector3, radius: number, seconds: number): void;
  onPillaged(): void;
  /** A dispell took off a monster's statuses that pass the test. */
  dispelled(monster: MonsterRecord, test: (name: string, lv: number) => boolean): void;
  onBuffs(): void;

  // Showing and telling
  showDamage(at: Readonly<Vector3>, amount: number | string, kind?: "hit" | "ally" | "heal" | "hurt"): void;
  playFx(name: string): void;
  fxAt(name: string, point: Readonly<Vector3>, facing?: "f"): void;
  systemLine(text: string): void;
  gameMessage(text: string): void;
}
