// All that a script host knows of the place where it runs. Places and directions are in scene space. The host keeps
// the record and reads it when needed, so its owner may change it; what is left out does nothing.

import type { Object3D, Vector3 } from "three";
import type { Mate, MonsterRecord } from "../../combat/bodies";
import type { Markers, MonsterWorld } from "../../combat/monsters/types";
import type { CharacterSlot } from "../../game/rules/characters/characters";
import type { RenderEngine } from "../../world/engine/engine";
import type { LiveEffect } from "../../world/fx/types";
import type { HeroModel } from "../../world/heroes/heroes";
import type { PlayerController } from "../../world/player/controller";
import type { LoadedScene } from "../../world/scene/scene";
import type { SoundLoop } from "../../world/sound/audio";
import type { ScriptModule } from "../core/classes";
import type { ScriptRecord, ScriptValue, Tint, Turn } from "../core/values";
import type { InteractionItem, PrefabDefinition } from "../items";
import type { CameraRig } from "../loading";

export type { ScriptModule } from "../core/classes";

/** What scripts use of the stage's monster director. */
export type ScriptMonsters = Pick<
  MonsterWorld,
  | "byActor"
  | "setHp"
  | "placed"
  | "unplace"
  | "master"
  | "myActor"
  | "structures"
  | "around"
  | "nearest"
  | "play"
  | "hit"
  | "report"
  | "remove"
  | "ensure"
>;

interface ScriptVitals {
  readonly hp: number;
  readonly maxHp: number;
  readonly sp: number;
  readonly msp: number;
  readonly mp: number;
  readonly maxMp: number;
  readonly ko: number;
  readonly maxKo: number;
  readonly dead: boolean;
}

/** Skills that a script lends, until it takes them back or the stage ends. */
interface LentSkills {
  add(skill: number): void;
  remove(skill: number): void;
  command(slot: number, skill: number): void;
  uncommand(skill: number): void;
  has(skill: number): boolean;
}

export type InputKind = "normal" | "charge" | "skill";

/** The page's share in the scripts' own windows. */
export interface ScriptOverlay {
  /** Lies over the 3D view and takes no pointer events. */
  readonly canvas: HTMLCanvasElement;
  /** The page's typeface, as a canvas wants it named. */
  readonly typeface: string;
  /** On a touch layout, what to write under a guide's page: empty for nothing. Null on other layouts. */
  touchTip(picture: string): string | null;
  /** Tells the page whether a guide's page fills the screen. */
  showZoomed(on: boolean): void;
  /** Offers the keys that aren't typed into a field of the page. A key that the handler takes goes no further. */
  onKey(handler: (key: string) => boolean): void;
  dispose(): void;
}

interface Identity {
  /** The main class, and the module that holds it. */
  cls: string;
  module: ScriptModule;
  code?: number;
  gameId?: number;
  advance?: boolean;
  pvp?: boolean;
  /** The score at the start. */
  score?: number;
  missionData?: {
    readonly player?: number;
    readonly team?: number;
    readonly type?: number;
    readonly lv?: number;
  };
  /** Account numbers in slot order; "0" for an empty slot. */
  members?: readonly string[];
  english?: boolean;

  uid: number;
  myActor?: number;
  charName: string;
  /** "Wolf" and the like. */
  raceName?: string;
  raceCode?: string;
  skin?: number;
  equipment?: string;
  level?: number;
  slot?: number;
  /** From 1. */
  team?: number;
}

interface World {
  engine: RenderEngine;
  player: PlayerController;
  map?: LoadedScene | null;
  assets: string;
  /** Position and rotation, seven numbers each. */
  markers?: Markers;
  /** The host disposes it. */
  rigs?: CameraRig | null;
  prefabs?: ReadonlyMap<string, PrefabDefinition>;
  /** The modules of the prefabs' behaviours, by class. */
  components?: ReadonlyMap<string, ScriptModule>;
  getMonsters?(): ScriptMonsters | null;
  peers?(): readonly Mate[];
  /** From 1; 0 for none. */
  teamOf?(uid: number): number;
  /** By account number or by place in `members`. */
  memberName?(who: string): string;
  isMaster?(): boolean;
  ground?(x: number, y: number, z: number): number | null;
}

interface Hero {
  vitals?(): ScriptVitals;
  setVitals?(values: Partial<Record<"hp" | "sp" | "mp" | "ko", number>>): void;
  transformed?: boolean;
  lastAttacker?(): number;
  /** In seconds. */
  sinceAction?(): number;
  /** `announce` tells the party. */
  placePlayer?(position: Vector3, announce: boolean): void;
  /** Takes the player out of play. */
  bench?(): void;
  hideHero?(): void;
  respawnAt?(position: Vector3, cid: number): void;
  resetPlayer?(): void;
  hurt?(damage: number, ko?: number): void;
  status?(name: string, level: number, seconds: number, value: number): void;
  hasStatus?(name: string): boolean;
  clearStatus?(): void;
  /** 0 seconds keep the body for good. */
  transform?(body: string, seconds: number): void;
  /** The empty name gets off. */
  mount?(name: string): void;
  skills?: LentSkills;
  enableInput?(kind: InputKind, on: boolean): void;
  syncPos?(): void;
  emote?(code: number): void;
  activateIcon?(id: number): void;
  bagCount?(code: string): number;
  takeItem?(code: string, count: number): void;
  /** The account's character in a slot. */
  cdat?(slot: number): CharacterSlot | null;
  contentRace?(raceCode: string): string;
}

interface Party {
  spawn?(name: string, team: number, position: Vector3, direction: Vector3): void;
  shadowCopy?(position: Vector3): void;
  hitMonster?(monster: MonsterRecord, damage: number, ko?: number): void;
  sendEvent?(name: ScriptValue, value: ScriptValue): void;
  questUpdate?(state: number): void;
  loadLevel?(scene: string): void;
}

interface Presentation {
  /** What the player presses for an action on the device that he uses. */
  inputName?(action: string): string;
  notice(text: string): void;
  chat(text: string): void;
  /** Null closes the story box. */
  story(line: readonly [portrait: string, speaker: string, text: string, kind: number] | null): void;
  overlay(): ScriptOverlay;
  number?(position: Vector3, value: number, ally: boolean): void;
  sound?(path: string, volume?: number): void;
  /** The empty path is the stage's own music, and null is silence. */
  music?(path: string | null, options?: { loop: boolean; restart: boolean }): void;
  musicLevel?(volume: number): void;
  loopSound?(name: string): SoundLoop;
  sceneEmitters?(name: string): readonly { emit?: boolean }[];
  skybox?(material: ScriptRecord | null): void;
  fogColor?(colour: Tint | null): void;
  /** The timing is the delay, the fade in, the hold and the fade out. */
  colorRamp?(ramp: string, mask: string, timing: Turn): void;
  clearFx?(): void;
  effect?(name: string, node: Object3D, options: { own: boolean; onEnd(): void }): Promise<LiveEffect | null>;
  scenery?(path: string): Promise<LoadedScene | null>;
  addItems?(items: readonly InteractionItem[], node: Object3D, prefab: PrefabDefinition): void;
  heroOf?(race: string): Promise<HeroModel | null>;
  dressHero?(race: string, character: CharacterSlot | null): Promise<HeroModel | null>;
  deadMenu?(open: boolean): void;
  resetTeamBar?(): void;
  lifeAltar?(): void;
  altarState?(): number;
  closeAltar?(): void;
}

export interface ScriptHostContext extends Identity, World, Hero, Party, Presentation {}
