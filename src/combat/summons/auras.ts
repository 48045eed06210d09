// What a summon does to the player who stands near it, whoever owns it: a Buiten's guard and the heat of a Gaos.
import type { Point } from "../../world/space";
import type { MonsterRecord } from "../monsters/record";
import { flatDist } from "../space/shapes";
import type { SummonCore } from "./core";

export const heatOfGaos = { every: 3, reach: 40, height: 13.5, damage: 90 } as const;
/** Seconds between two looks for a Buiten; its status lasts one more. */
export const buitenBeat = 4;

const reaches = ({ player }: SummonCore, from: Readonly<Point>, reach: number, height: number): boolean =>
  flatDist(player.pos, from) <= reach && Math.abs(player.pos.y - from.y) <= height;

export function heat(core: SummonCore, from: Readonly<Point>): void {
  if (!core.me.ko && reaches(core, from, heatOfGaos.reach, heatOfGaos.height))
    core.me.damage(heatOfGaos.damage);
}

/** Only the player's own Buiten adds to his defence. */
export function guardBy(core: SummonCore, { nr, pos, hp, mine }: MonsterRecord, lv: number): void {
  if (hp <= 0 || !reaches(core, pos, 20 + 5 * lv, 10.5)) return;
  const had = core.buffs.find("buiten");
  const hadLevel = had?.lv ?? 1;
  if (had && (hadLevel > lv || (hadLevel === lv && had.buitenOf !== nr))) return;
  const stats = mine ? { def: 10 * lv } : undefined;
  core.buffs.buffSelf({ name: "buiten", lv, time: buitenBeat + 1, buitenOf: nr, stats });
}
