// The local player in a mission: what each owner of his state shows to the others, and the verbs that change it.
// Times are seconds of the page clock.
import type { Vector3 } from "three";
import type { Formula } from "../../../combat/rules/formula-evaluator";
import type { WornGear } from "../../../combat/rules/formulas";
import type { Undo } from "../../../core/scope";
import type { EffectOwner } from "../../../world/fx/types";
import type { HeroModel } from "../../../world/heroes/heroes";
import type { RaceTimelines, ResolveOptions, SkillTimeline } from "../../../world/timelines/timelines";
import type { CharacterSlot, Stats } from "../../rules/characters/characters";
import type { SkillTable } from "../../rules/static-data";
import type { GuildBuff } from "../types";

/** One effect of a skill in data/skillFormulas.json. */
export interface EffectRow {
  readonly dmg?: Formula;
  readonly ko?: Formula;
  readonly status?: string;
  readonly lv?: Formula;
  readonly time?: Formula;
  readonly value?: Formula;
}

/** A race's effect rows by animation name. */
export type EffectRows = Readonly<Record<string, readonly EffectRow[]>>;

export type HeroCharacter = CharacterSlot & { gmHidden?: boolean };

/** A transformation body, as far as the rest of the hero needs to know it. */
export interface WornBody {
  readonly type: string;
  /** The name under which its sounds are listed. */
  readonly soundKey: string;
  readonly stats: Stats;
  readonly mko: number;
  readonly msp: number;
  attack(): void;
  /** Its hit points are gone. "holds": it stays with one; "left": the hero is out and lives; "ended": he falls too. */
  spent(): "holds" | "left" | "ended";
}

/** What a change of character or a mimicry replaces. */
export interface Identity {
  readonly race: string;
  readonly skills: SkillTable;
  readonly rows: EffectRows;
  /** With gear, pet and passive skills, without statuses. */
  readonly baseStats: Stats;
  /** It is a mimicked player's, whose stats and maxima the own gear does not change. */
  readonly borrowed?: boolean;
}

export interface FormView extends Identity {
  readonly character: HeroCharacter;
  readonly level: number;
  readonly avatar: HeroModel;
  /** The armour is the race's own when none is worn. */
  readonly worn: Readonly<WornGear>;
  /** The steps of the normal attack, in order. */
  readonly attackClips: readonly string[];
  readonly body: WornBody | null;
  /** The race's section of the animation data. */
  readonly anims: RaceTimelines | undefined;
  /** The body's stats while one is worn, else those with statuses. The record is reused: copy what you keep. */
  stats(): Readonly<Stats>;
  timeline(name: string, options?: ResolveOptions): SkillTimeline | null;
  /** Whether the model has a clip of that name, or the race a timeline. */
  knows(clip: string): boolean;
  /** A roll against a chance in per cent that the present luck raises. */
  lucky(chance: number): boolean;
}

export interface Form extends FormView {
  /** Works the base stats out again from the character, his gear and his skills. */
  restat(): void;
  /** Another character, or a mimicked one; the avatar must be the new one already. */
  become(identity: Identity, character?: HeroCharacter): void;
  wear(body: WornBody | null): void;
}

export interface Pools {
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  sp: number;
  koGauge: number;
}

/** The pools themselves. Most callers want `PlayerVitals`, whose setters know the rules. */
export interface Vitals extends Readonly<Pools> {
  /** The hero's own; `msp` and `mko` are the body's while one is worn. */
  readonly restSp: number;
  readonly maxKo: number;
  readonly msp: number;
  readonly mko: number;
  readonly guildRecoveryPct: number;
  /** Writes as it is told, without bonus, number or clamp: revival, scripts, bodies, snapshots. */
  put(pools: Partial<Pools>): void;
  /** Stats and maxima again, after a change of gear or skills. */
  restat(): void;
  setGuildBuff(buff: GuildBuff | null): void;
  setGod(on: boolean): void;
  /** A status may have raised the most hit points, or has ended. */
  fitMaxHp(): void;
  /** The HUD shows the pools at the end of this frame. */
  push(): void;
}

interface FallView {
  readonly dead: boolean;
  readonly diedAt: number;
  /** The end of a knock-down, and whether it lies ahead. */
  readonly downUntil: number;
  readonly down: boolean;
  /** The actor of the player who struck last; 0 for a monster. */
  readonly lastAttacker: number;
}

export interface Fall extends FallView {
  lastAttacker: number;
  knockDown(): void;
  /** Falls once more within a knock-down, without making it longer. */
  fallDown(): void;
  /** Ends a knock-down now, without a word to the party. */
  standUp(): void;
  die(): void;
  /** He was dead when the run was left, and is so again. */
  stayDead(): void;
  /** A stage's script has begun, and hasn't heard of an earlier death. */
  scriptBegan(): void;
  /** Alive again where he lies or at the point, without a word to anybody. */
  reviveCore(hp: number, at?: Readonly<Vector3> | null): void;
  /** Tells the party and the stage script. */
  announceRevived(): void;
  /** With all hit points, on the ground at the point. Nothing unless he is dead. */
  reviveAt(point: Readonly<Vector3> | null): void;
  /** The script's reset: up in place when dead; then mana, skill points and gauge as at the start. */
  resetPlayer(): void;
  /** The script opens or closes the menu of the fallen. */
  deadMenu(open: boolean): void;
  /** A dead player rises as somebody's servant, and falls again. */
  raiseServant(): void;
  fellServant(open: boolean): void;
}

/** Coming back in a match. */
export interface Respawn {
  /** Whether the mission has a picker at all. */
  readonly allowed: boolean;
  pvpDown(): void;
  openPicker(): void;
  /** The picker goes, and what it had planned is called off. */
  closePicker(): void;
  respawnAs(point: Readonly<Vector3> | null, cid: number): Promise<void>;
}

export type ControlHold = "dead" | "down" | "script" | "hidden" | "body" | "possession";

/** The controller's switches. Nobody else writes `enabled` or `blocked`. */
export interface Controls {
  /** The controller is enabled while no reason holds it. */
  hold(reason: ControlHold, on: boolean): void;
  /** The base clips leave the body alone until then; 0 frees it. */
  busyUntil(time: number): void;
  /** Works his run speed and weight out again. */
  weigh(): void;
  ghostThroughMonsters(on: boolean): void;
  /** The jump, with the mount's. */
  jump(): void;
  /** On the ground below a metre above the point; at the point's own height where there is none. */
  standAt(point: Readonly<Vector3>): void;
  /** Tells the server where he stands. */
  sendMove(dirX?: number, dirZ?: number): void;
}

export type CancelReason = "knocked" | "dead" | "switch" | "stage";

export interface Action {
  /** Rises with each cast, swing and perform. */
  readonly number: number;
  readonly lastActionAt: number;
  /** While a motion plays: "emotion", or the last action told with phase 0. Else "none". */
  readonly command: string;
  /** The own number in the game when the party last heard of a deed. Whoever loses his line comes back under another. */
  readonly toldAs: number;
  /** The owner of the player's effects. */
  readonly caster: Required<EffectOwner>;
  /** Raises the number, sets the effect hold as told (off by default) and notes the time. */
  begin(holdEffects?: boolean): void;
  /** Notes the time only. */
  touch(): void;
  /** Stops the skill motion and calls all who have signed up. */
  cancel(reason: CancelReason): void;
  onCancel(fn: (reason: CancelReason) => void): Undo;
  /** Tells the party. Without a clip the action's own text is sent as one. */
  send(
    action: string,
    clip: string | null,
    phase: 0 | 1,
    points?: readonly Readonly<Vector3>[],
    level?: number,
    arg?: number | string | null,
  ): void;
  /** Plays the race's hit effects at the points and tells the party. */
  showHits(name: string, clip: string | null, points: readonly Readonly<Vector3>[], level?: number): void;
}

/** The mission's mana and score: a running stage script holds them, else the purse does. */
export interface Purse {
  readonly mana: number;
  readonly score: number;
  /** The score that the next script starts with. */
  readonly localScore: number;
  addMana(amount: number): void;
  addScore(amount: number): void;
  /** The statics of a script that starts; null when it stops, which keeps its score. */
  keepIn(game: { mGameMana?: unknown; mGameScore?: unknown } | null): void;
  restore(score: number, mana: number): void;
}
