// The player's statuses as plain data for a run that is resumed, and the way back.

import { pageSeconds } from "../../core/clock";
import { listOr, numberOr, ownValue, recordOr } from "../../core/read";
import { aNumber } from "../relay/records";
import { aStatus } from "../relay/status-reader";
import { pendingCallbacks } from "../rules/bad-statuses";
import { plainClone } from "../rules/plain-clone";
import { nextTickTime } from "../rules/tick-grid";
import type { BuffCore } from "./core";
import type { BuffRecord, SavedBuff } from "./types";

/** Tick rows are not saved: the skill data has them. */
export function saveBuffs({ list }: BuffCore): SavedBuff[] {
  const now = pageSeconds();
  return list
    .live()
    .filter(({ until }) => until > now)
    .map((status) => {
      const { until, next, call, dot } = status;
      const times = {
        until: until - now,
        next: next - now,
        call: typeof call === "number" ? call - now : null,
      };
      return recordOr(plainClone({ ...status, ...times, dot: dot && { ticks: [], value: dot.value } }));
    });
}

function restored(core: BuffCore, saved: SavedBuff, now: number): BuffRecord | null {
  const status = aStatus(saved);
  const left = numberOr(saved["until"]);
  if (!status?.name || left <= 0) return null;
  const dot = status.dot && {
    ticks: ownValue(core.statusTicks(), status.name) ?? [],
    value: status.dot.value,
  };
  const call = numberOr(saved["call"], -1);
  return {
    ...status,
    ...pendingCallbacks(status, core.me),
    dot,
    src: aNumber(saved["src"]) ?? null,
    until: now + left,
    left: numberOr(saved["left"]),
    hits: numberOr(saved["hits"]),
    reversed: numberOr(saved["reversed"]),
    next: now + numberOr(saved["next"], 1),
    call: dot ? (call >= 0 && call <= 0.5 ? now + call : nextTickTime(now)) : null,
    popped: saved["popped"] === true,
  };
}

export function loadBuffs(core: BuffCore, saved: unknown): void {
  const now = pageSeconds();
  for (const entry of listOr(saved)) {
    const status = restored(core, recordOr(entry), now);
    if (!status) continue;
    core.list.remove(({ name }) => name === status.name);
    core.list.append(status);
  }
  core.list.changed();
}
