// A monster that a player has swallowed travels with him, unseen.
import { setHidden } from "../looks";
import { lasts, type MonsterRecord } from "../record";
import { playerAmong } from "../sides";
import type { PlayerEntry } from "../types";

export const isSwallowed = ({ swallow }: MonsterRecord, now: number): boolean => lasts(swallow?.until, now);

/** Without an actor it is let out. */
export function swallow(monster: MonsterRecord, actor: number | null, until: number): void {
  if (actor === null && !monster.swallow) return;
  monster.swallow = actor === null ? null : { by: actor, until };
  setHidden(monster, actor !== null);
}

/** Answers whether it is still carried. */
export function swallowStep(monster: MonsterRecord, now: number, players: readonly PlayerEntry[]): boolean {
  if (!monster.swallow) return false;
  const carrier = playerAmong(players, monster.swallow.by);
  if (!carrier || monster.dead || now >= monster.swallow.until) {
    swallow(monster, null, 0);
    return false;
  }
  monster.root.position.copy(monster.target.copy(monster.pos.copy(carrier.pos)));
  monster.vel.set(0, 0, 0);
  return true;
}
