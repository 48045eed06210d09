// The hit points of monsters and summons. Nobody else writes them.
import type { MonsterRecord } from "./record";

type Open = { -readonly [Key in "hp" | "maxHp"]: MonsterRecord[Key] };

export function setHp(monster: MonsterRecord, hp: number, maxHp = monster.maxHp): void {
  const open: Open = monster;
  open.hp = hp;
  open.maxHp = maxHp;
}

export const loseHp = (monster: MonsterRecord, amount: number): void =>
  setHp(monster, Math.max(0, monster.hp - amount));

export const gainHp = (monster: MonsterRecord, amount: number): void =>
  setHp(monster, Math.min(monster.maxHp, monster.hp + amount));
