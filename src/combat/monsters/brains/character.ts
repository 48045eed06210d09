// What a brain's script finds on every character, and on each of those that it steers.
import { flag, type ScriptValue, scriptVector3 } from "../../../script/core/values";
import type { AiGameObject } from "../ai/objects";

export const statusRecord = (name: string, lv: number, value: number, left: number) => ({
  __t: "statusClass",
  sType: name,
  sLv: lv,
  sValue: value,
  sTime: left,
});

export abstract class SeenCharacter {
  readonly __t = "CharacterControl";
  abstract readonly gameObject: AiGameObject;
  abstract readonly ActorNr: number | null;

  get transform() {
    return this.gameObject.transform;
  }

  get ID(): number | null {
    return this.ActorNr;
  }

  abstract getStatus(name: ScriptValue): ReturnType<typeof statusRecord> | null;

  hasStatus(name: ScriptValue): number {
    return flag(this.getStatus(name));
  }

  getStatusLv(name: ScriptValue): number {
    return this.getStatus(name)?.sLv ?? 0;
  }
}

const unchanged = (value: ScriptValue): ScriptValue => value;

export abstract class SteeredCharacter extends SeenCharacter {
  readonly isMine = 1;
  readonly isControlled = 0;
  isAlert = 0;
  moveSpeed = 0;
  // Scripts keep their own notes in these.
  vDirection = scriptVector3();
  CFlags = 0;
  myDamage = 0;

  /** Seconds left. */
  abstract getTimeOut(name: ScriptValue): number;

  isTimeOut(name: ScriptValue): number {
    return this.getTimeOut(name);
  }

  // Whom a script steers doesn't talk, and his stats are counted where his blows are.
  readonly doChatBubble = (): null => null;
  readonly doEmoticon = this.doChatBubble;
  readonly chaAdjust = unchanged;
  readonly talAdjust = unchanged;
  readonly agiAdjust = unchanged;
  readonly magAdjust = unchanged;
  readonly lckAdjust = unchanged;
}
