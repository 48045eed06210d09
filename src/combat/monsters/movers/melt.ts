// A snowman shrinks as it is hurt, and never grows again.
import type { MonsterRecord } from "../record";

const stages = 10;

export function giveMelt(monster: MonsterRecord): void {
  const parts = Array.from({ length: stages }, (_, i) => monster.root.getObjectByName(`snowman${i + 1}`));
  monster.melt = { parts, stage: 0 };
}

export function melt({ melt: state, hp, maxHp }: MonsterRecord): void {
  if (!state) return;
  const stage = Math.min(stages - 1, Math.floor((stages * (maxHp - hp)) / maxHp));
  const before = state.parts[state.stage];
  const after = state.parts[stage];
  if (stage <= state.stage || !after) return;
  if (before) before.visible = false;
  after.visible = true;
  state.stage = stage;
}
