// What a player calls into a mission, as the buff runtime and the skills know it. Types only.
import type { Object3D, Vector3 } from "three";
import type { Stats } from "../../game/rules/characters/characters";
import type { MonsterRecord } from "../bodies";
import type { BubbleBody } from "../view/bubbles";

export interface SummonSpec {
  name?: string;
  /** Only a model of this name that the others see. */
  phantom?: string;
  /** The one that takes commands: it replaces the one before. */
  owned?: boolean;
  count?: number;
  /** At most so many of the name. */
  keep?: number;
  /** Seconds that it lives. */
  time?: number;
  lv?: number;

  // The body: an effect, a monster's model, a hero of a race, else a pillar of a colour
  fx?: readonly [group: string, name: string];
  clips?: boolean;
  model?: string;
  hero?: string;
  pillar?: number;
  scale?: number;
  dark?: boolean;
  tint?: readonly [r: number, g: number, b: number];

  // Its numbers
  stats?: Readonly<Record<string, number | undefined>>;
  boost?: number;
  /** The player's own stats and hit points. */
  copy?: boolean;
  hp?: number;

  // Where it stands
  at?: Readonly<Vector3>;
  spots?: readonly Readonly<Vector3>[];
  ahead?: number;
  flying?: boolean;
  yaw?: number;

  // What drives it
  mind?: boolean;
  mimic?: {
    hp: number;
    maxHp: number;
    /** The player himself stands in it. */
    worn?: boolean;
    onBody?(body: MonsterRecord, summon: OwnSummon): void;
  };
  ai?: string;
  skipMoves?: readonly string[];
  attackClip?: string;
  fixed?: boolean;
  passive?: boolean;
  range?: number;
  every?: number;
  /** Asked at each blow. */
  dmg?(summon: OwnSummon): number;
  ko?: number;
  cone?: boolean;
  effect?: boolean;
  grows?: boolean;
  burst?: number;
  gyro?: boolean;
  hide?: boolean;
  knight?: boolean;
  guardian?: { dmg: number; lv: number };
  volley?: { first: number; every: number; range: number };
  /** Stats for the owner, within the radius when there is one. */
  aura?: { stats?: Partial<Stats>; radius?: number };
  buiten?: number;

  // Illusions
  illusion?: boolean;
  dmgMod?: number;
  hitMod?: number;
  first?: boolean;
}

/** One of the player's own summons. */
export interface OwnSummon {
  readonly spec: SummonSpec;
  /** Negative, so that it never meets a monster's. */
  readonly nr: number;
  /** What the others know it by. */
  readonly id: number;
  readonly pos: Vector3;
  readonly yaw: number;
  /** The clip that it plays. */
  readonly clip?: string | null;
  /** An illusion lies on the ground until then. */
  readonly downUntil?: number;
  /** The player's own when absent. */
  readonly stats?: Readonly<Partial<Stats>>;
  hp: number;
  readonly maxHp: number;
  released?: boolean;
  /** Its soul has been given away. */
  souled?: boolean;
}

/** The summon that takes commands, with its brain's record when it has one. */
export interface OwnSummonView {
  readonly name: string;
  readonly model: string | null;
  readonly m: MonsterRecord | null;
  readonly hp: number;
  readonly pos: Vector3;
}

/** Another player's summon, as it is mirrored here. */
export interface SummonGhost {
  readonly pos: Vector3;
  /** None until its body has loaded. */
  readonly root: Object3D | null;
  /** The clip that its owner told last. */
  readonly clip: string;
}

export type SummonCommand =
  "recall" | "attack" | "dismiss" | "release" | "blaze" | "guard" | "repair" | "sacrifice";

/** A foe to attack, an amount, or a foe with the wish to be told only whether the command would do. */
export type SummonArgument = MonsterRecord | number | { foe: MonsterRecord | null; check?: boolean } | null;

export interface IllusionRequest {
  at?: Readonly<Vector3>;
  yaw?: number;
  time: number;
  dmgMod?: number;
  hitMod?: number;
  first?: boolean;
}

export interface CopyPoseOptions {
  hold?: number;
  yaw?: number;
  loop?: boolean;
  drift?: readonly [from: number, to: number, speed: number];
  keep?: boolean;
}

/** The player's summons and illusions, and the mirrors of everybody else's. */
export interface Summons {
  /** In the order of their making. */
  readonly all: readonly OwnSummon[];
  summon(spec: SummonSpec): Promise<void>;
  summonsNear(point: Readonly<Vector3>, distance: number): OwnSummon[];
  /** A row for each, for the console. */
  summonList(): readonly Readonly<Record<string, unknown>>[];
  hurtSummon(summon: OwnSummon, amount: number): void;
  ownSummon(): OwnSummonView | null;
  /** Has the commanded summon's brain perform a move; true when it did. */
  summonMove(move: string): boolean;
  /** Without one: the phantom and the summon that takes commands. */
  dropSummon(summon?: OwnSummon | null): void;
  summonCmd(command: SummonCommand, argument?: SummonArgument): boolean;
  cannonForm(target: MonsterRecord | null): boolean;
  /** The mole's guns and bots strike harder by the bonus until then. */
  synchro(bonus: number, until: number): void;

  illusion(request: IllusionRequest): Promise<void>;
  illusions(): OwnSummon[];
  vanishIllusions(): void;
  illusionsDown(): void;
  copyPose(illusion: OwnSummon, clip: string, options?: CopyPoseOptions): void;
  copyStatus(illusion: OwnSummon, name: string, lv: number, seconds: number): void;

  ghostOf(actor: number, id: number): SummonGhost | null;
  /** The mirrored bodies that have statuses to show. */
  ghostLooks(): readonly BubbleBody[];
  ghostList(): readonly Readonly<Record<string, unknown>>[];

  /** A frame's first half, before the fields tick: the mirrors, the phantom, the sync. */
  stepGhosts(dt: number): void;
  /** The second half: the knights' attack, each summon's step, the guard's aura. */
  stepOwn(dt: number): void;
  newStage(): void;
  clear(): void;
}
