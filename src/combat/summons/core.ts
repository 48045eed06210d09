// What the files of the summons share: what they are built from, and the verbs of their list. Types only.
import type { Vector3 } from "three";
import type { Random } from "../../core/random";
import type { HeroModel } from "../../world/heroes/heroes";
import type { Point } from "../../world/space";
import type { Mate, MonsterRecord } from "../bodies";
import type { BuffRuntime, BuffRuntimeOptions } from "../buffs/types";
import type { LobSpec } from "../hero-api";
import type { Summon } from "./summon";

type Shared =
  | "life"
  | "line"
  | "scene"
  | "effects"
  | "player"
  | "me"
  | "remotes"
  | "getMonsters"
  | "getNav"
  | "isAlly"
  | "baseStats"
  | "getLevel"
  | "hasSkill"
  | "command"
  | "hurtMonster"
  | "charging"
  | "showDamage"
  | "fxAt"
  | "systemLine"
  | "gameMessage";

type Push = Readonly<Point> | null;

export interface SummonsOptions extends Pick<BuffRuntimeOptions, Shared> {
  readonly assets: string;
  readonly buffs: Pick<BuffRuntime, "stats" | "out" | "find" | "buffSelf" | "receive" | "mark">;
  readonly random?: Random;
  /** Where the player's eye is, for bodies that would stand in his view. */
  readonly eye?: Readonly<Vector3>;
  /** The player's own look when he is of that race, else the race's plain one; and the same for another player. */
  makeHero(race: string): Promise<HeroModel>;
  ghostHero(actor: number, race: string): Promise<HeroModel>;

  putStatus(monster: MonsterRecord, name: string, lv: number, seconds: number): void;
  /** The hostile players who stand: all of them, and those in a trapezoid. */
  foePlayers(): Mate[];
  rectPlayers(from: Vector3, yaw: number, near: number, far: number, length: number, height: number): Mate[];
  hitPlayer(mate: Mate, damage: number, ko: number, push: Push): void;
  lob(spec: LobSpec): void;
  pointFx(name: string, point: Vector3): void;
}

export interface SummonCore extends SummonsOptions {
  readonly random: Random;
  /** In the order of their making. */
  readonly all: readonly Summon[];
  remove(summon: Summon): void;
  /** The player has no hit points left. */
  fallen(): boolean;
}

/** One frame of a summon that keeps something between its frames. */
export type Behaviour = (dt: number, now: number) => void;
