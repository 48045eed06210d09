// A character's own multipliers. Of each kind one part runs, and the lower ones wait behind it.
import { sum } from "../../../core/numbers";
import { listOr, numberOr, type Outside, recordOr, shapedLike, textOr } from "../../../core/read";
import { usualCap } from "./records";

export interface BoostPart {
  readonly pct: number;
  /** Seconds. */
  readonly left: number;
}

export interface BoostState {
  readonly cap: number;
  readonly boosts: readonly { readonly kind: string; readonly parts: readonly BoostPart[] }[];
}

export interface CurrentBoost extends BoostPart {
  readonly kind: string;
  /** The seconds of all that waits, and the multiplier of the first of it; 0 for nothing. */
  readonly rest: number;
  readonly next: number;
}

export function readBoostState(value: Outside): BoostState {
  const { cap, boosts } = recordOr(value);
  return {
    cap: numberOr(cap, usualCap),
    boosts: listOr(boosts)
      .map(recordOr)
      .map((boost) => ({
        kind: textOr(boost["kind"]),
        parts: [boost, ...listOr(boost["queue"])].map((part) => shapedLike({ pct: 100, left: 0 }, part)),
      })),
  };
}

/** What remains of the parts when so many seconds have gone. */
export function partsAfter(parts: readonly BoostPart[], seconds: number): BoostPart[] {
  let gone = seconds;
  return parts.flatMap(({ pct, left }) => {
    const used = Math.min(left, gone);
    gone -= used;
    return used < left ? { pct, left: left - used } : [];
  });
}

export const boostsAfter = ({ cap, boosts }: BoostState, seconds: number): CurrentBoost[] =>
  boosts.flatMap(({ kind, parts }) => {
    const [running, ...waiting] = partsAfter(parts, seconds);
    if (!running) return [];
    return {
      kind,
      pct: Math.min(cap, running.pct),
      left: running.left,
      rest: sum(waiting.map(({ left }) => left)),
      next: Math.min(cap, waiting[0]?.pct ?? 0),
    };
  });
