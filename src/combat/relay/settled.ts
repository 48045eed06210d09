// The server's answer to an action that it settles. Structures act under the same code, with their own numbers.
import { events, keys } from "../../net/codes";
import { subjectOf } from "./hits";
import type { EventKind } from "./types";
import { numberAt } from "./values";

export const settledActionEvent: EventKind<{
  readonly actor: number | null;
  readonly id: number;
  readonly value: number;
}> = {
  code: events.action,
  read: (payload, frame) => ({
    actor: subjectOf(payload, frame),
    id: numberAt(payload, keys.act.id),
    value: numberAt(payload, keys.act.target),
  }),
};
