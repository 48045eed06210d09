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

/** Heard with the actor of whoever has said it. */
export const stageEvent: RelayKind<StageChange, StageChange & { readonly actor: number }> = {
  code: relays.stage,
  write: ({ index, back }, me) => ({
    [keys.stage.who]: me,
    [keys.stage.index]: index,
    [keys.stage.back]: back ? 1 : undefined,
  }),
  read: (payload) => ({
    actor: numberAt(payload, keys.stage.who),
    index: Math.trunc(numberAt(payload, keys.stage.index)),
    back: flagAt(payload, keys.stage.back),
  }),
};

export interface Hello {
  readonly uid: string;
  /** Counts the sender's hellos. The answer names it; 0 for one that the server says for somebody. */
  readonly hello: number;
}

export const rejoinHelloEvent: RelayKind<Hello, Hello & { readonly actor: number }> = {
  code: relays.back,
  write: ({ uid, hello }, me) => ({
    [keys.back.who]: me,
    [keys.back.uid]: uid,
    [keys.back.hello]: hello,
  }),
  read(payload) {
    const uid = textAt(payload, keys.back.uid);
    const hello = numberAt(payload, keys.back.hello);
    return uid === "" ? null : { actor: numberAt(payload, keys.back.who), uid, hello };
  },
};
