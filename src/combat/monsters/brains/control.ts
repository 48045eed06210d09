// What a script and the game both read and write of a monster: what it is doing, how it moves, its pools and time-outs.

import { clamp } from "../../../core/numbers";
import { scriptVector3 } from "../../../script/core/values";
import type { Point } from "../../../world/space";
import { SteeredCharacter } from "./character";
import type { MonsterPrefab, ScriptStart } from "./move-data";

/** Whom a script is after. */
export interface ScriptTarget {
  /** A player's actor or a monster's number; none for a node of the map. */
  readonly actor: number | null;
  readonly destroyed: boolean;
}

const longestTimeOut = 999;

export abstract class CombatControl extends SteeredCharacter {
  actionState = "standby";
  myCommand = "none";
  actionTime = 0;
  myAttackTarget: ScriptTarget | null = null;
  /** In script axes. */
  vMovement: Point;
  moveMod = 1;
  /** For summons: whom it belongs to, and how closely it follows him. */
  isSummon = 0;
  mSummoner: ScriptTarget | null = null;
  followDistance = 0;
  mp: number;
  sp: number;
  readonly mmp: number;
  readonly msp: number;
  /** When each pool changed last, or changes next. */
  mpTimer = 0;
  spTimer = 0;
  private readonly timeOuts = new Map<string, number>();

  constructor(
    private readonly clock: { readonly now: number },
    yaw: number,
    pools?: MonsterPrefab["cc"],
    start?: ScriptStart,
  ) {
    super();
    this.vMovement = scriptVector3(Math.sin(yaw), 0, -Math.cos(yaw));
    this.mp = pools?.mp ?? 200;
    this.sp = pools?.sp ?? 0;
    this.mmp = pools?.mmp ?? 200;
    this.msp = pools?.msp ?? 100;
    if (start?.state) this.actionState = start.state;
    for (const [name, seconds] of start?.to ?? []) this.addTimeOut(name, seconds);
  }

  addTimeOut(name: string, seconds: number): void {
    this.timeOuts.set(name, this.clock.now + seconds);
  }

  removeTimeOut(name: string): void {
    this.timeOuts.delete(name);
  }

  /** Seconds left. */
  getTimeOut(name: string): number {
    return clamp((this.timeOuts.get(name) ?? 0) - this.clock.now, 0, longestTimeOut);
  }

  /** It has begun or ended something. */
  setAction(state: string, command: string): void {
    this.actionState = state;
    this.myCommand = command;
    this.actionTime = this.clock.now;
  }
}
