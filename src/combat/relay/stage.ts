// The relays that keep a party in one place: the change of stage, and the hello of somebody who is back.
import { keys, relays } from "../../net/codes";
import type { RelayKind } from "./types";
import { flagAt, numberAt, textAt } from "./values";

export interface StageChange {
  /** From 0. */
  readonly index: number;
  /** Only a script goes back; any other change to an earlier stage is a late echo. */
  readonly back: boolean;
}

export const stageEvent: RelayKind<StageChange> = {
  code: relays.stage,
  write: ({ index, back }, me) => ({
    [keys.stage.who]: me,
    [keys.stage.index]: index,
    [keys.stage.back]: back ? 1 : undefined,
  }),
  read: (payload) => ({
    index: Math.trunc(numberAt(payload, keys.stage.index)),
    back: flagAt(payload, keys.stage.back),
  }),
};

export const rejoinHelloEvent: RelayKind<{ uid: string }, { actor: number; uid: string }> = {
  code: relays.back,
  write: ({ uid }, me) => ({ [keys.back.who]: me, [keys.back.uid]: uid }),
  read(payload) {
    const uid = textAt(payload, keys.back.uid);
    return uid === "" ? null : { actor: numberAt(payload, keys.back.who), uid };
  },
};
