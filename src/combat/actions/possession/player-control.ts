// The player's own character in the shape in which an AI script knows its monster.
import { clamp } from "../../../core/numbers";
import { raceRow } from "../../../game/rules/characters/races";
import { toEngineVector, toScriptVector } from "../../../script/core/maths";
import {
  flag,
  num,
  type ScriptValue,
  type ScriptVector3,
  scriptVector3,
  textOf,
} from "../../../script/core/values";
import type { AiGameObject } from "../../monsters/ai/objects";
import { SteeredCharacter, statusRecord } from "../../monsters/brains/character";
import { flatDist } from "../../space/shapes";
import type { ServantAiContext } from "./types";

interface ControlHost {
  readonly now: number;
  goOfActor(actor: number): AiGameObject | null;
  isOnHisSide(object: AiGameObject): boolean;
}

const longestTimeOut = 999;

export class PlayerCharacterControl extends SteeredCharacter {
  readonly Race = 1;
  readonly isPlayer = 1;
  readonly recieveTarget = 1;
  /** The action state that the script has asked for. */
  want = "standby";
  myAttackTarget: AiGameObject | null = null;
  vMovement: ScriptValue = scriptVector3(0, 0, 1);
  // Scripts keep their own notes in these, too.
  nPosition: ScriptVector3;
  oPosition: ScriptVector3;
  mOriginalPosition: ScriptVector3;
  isSummon = 0;
  mSummoner: ScriptValue = null;
  /** Until when he hates each actor. */
  private readonly hate = new Map<number, number>();

  constructor(
    private readonly context: ServantAiContext,
    private readonly host: ControlHost,
    readonly gameObject: AiGameObject,
  ) {
    super();
    const { pos } = context.player;
    this.nPosition = toScriptVector(pos);
    this.oPosition = toScriptVector(pos);
    this.mOriginalPosition = toScriptVector(pos);
  }

  get actionState(): string {
    const state = this.context.state();
    return state === "free" ? this.want : state;
  }

  set actionState(state: ScriptValue) {
    this.want = textOf(state);
  }

  get myCommand(): string {
    return this.context.command();
  }

  /** What he does follows from his skills, not from a script's word. */
  set myCommand(_command: ScriptValue) {}

  get hp(): number {
    return this.context.me.hp;
  }

  get mhp(): number {
    return this.context.me.maxHp;
  }

  get sp(): number {
    return this.context.me.sp;
  }

  get mp(): number {
    return this.context.me.mp;
  }

  get mmp(): number {
    return this.context.me.maxMp;
  }

  get runSpeed(): number {
    return this.context.runSpeed();
  }

  get ActorNr(): number {
    return this.context.myActor();
  }

  get Type(): string {
    return raceRow(this.context.race()).name;
  }

  get Lv(): number {
    return this.context.level();
  }

  getTimeOut(name: ScriptValue): number {
    return clamp(this.context.timeout(textOf(name)), 0, longestTimeOut);
  }

  // Hate

  addHate(actor: ScriptValue, amount: ScriptValue): void {
    this.hate.set(num(actor), this.host.now + this.getHate(actor) + num(amount));
  }

  getHate(actor: ScriptValue): number {
    return Math.max(0, (this.hate.get(num(actor)) ?? 0) - this.host.now);
  }

  clearHate(): void {
    this.hate.clear();
  }

  getHateTarget(preferred: ScriptValue, range: ScriptValue): AiGameObject | null {
    let best: AiGameObject | null = null;
    let highest = 0;
    for (const [actor, until] of this.hate) {
      const object = this.host.goOfActor(actor);
      if (!object || object.destroyed || object.monster?.dead || object.monster?.hidden) {
        this.hate.delete(actor);
        continue;
      }
      const left = until - this.host.now;
      const far = flatDist(object.posU, this.gameObject.posU);
      const score = left + num(range) - Math.abs(num(preferred) - far);
      if (left <= 0 || far >= num(range) || this.host.isOnHisSide(object) || score <= highest) continue;
      best = object;
      highest = score;
    }
    return best;
  }

  getHateClosestTarget(range: ScriptValue): AiGameObject | null {
    return this.getHateTarget(0, range);
  }

  // The rest

  getStatus(name: ScriptValue) {
    const status = this.context.status(textOf(name));
    return status && statusRecord(textOf(name), status.lv, 0, status.left);
  }

  hasSkill(id: ScriptValue): number {
    return flag(this.context.learned(num(id)));
  }

  turnToPos(point: ScriptValue): void {
    this.context.player.face(toEngineVector(point));
  }

  /** His skills set their own cooldowns. */
  addTimeOut(): void {}
}
