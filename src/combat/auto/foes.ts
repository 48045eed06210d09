// Whom the bot goes for, and whether he sees him.
import { DoubleSide } from "three";
import { Settings } from "../../core/settings";
import { isUnder } from "../../world/collision/collision-rules";
import type { MonsterRecord } from "../bodies";
import { raised } from "../space/directions";
import { flatDist } from "../space/shapes";
import type { Hunt } from "./hunt";

/** Metres. */
const searchRadius = 120;
const closeFoe = 3;
const distantFoe = 10;
const keptWithin = 45;
const nearby = 30;

/** A ball only rolls away from a blow, and he would run after it for ever. */
export const isFairGame = ({ dead, ally, friendly, stats, ball }: MonsterRecord): boolean =>
  !(dead || ally || friendly || stats.neutral || ball);

export function chooseFoe({ ctx, foe, home, ignored }: Hunt, now: number): MonsterRecord | null {
  const monsters = ctx.getMonsters();
  if (!monsters) return null;
  const distance = (monster: MonsterRecord): number => flatDist(monster.pos, ctx.player.pos);
  const passes = (monster: MonsterRecord): boolean =>
    isFairGame(monster) &&
    (ignored.get(monster) ?? 0) <= now &&
    (Settings.autoRadius <= 0 || flatDist(monster.pos, home) <= Settings.autoRadius);
  const candidates = monsters.around(ctx.player.pos, searchRadius).filter(passes);

  const close = candidates.find((one) => !one.hidden && !one.untargetable && distance(one) <= closeFoe);
  if (close && (!foe || distance(foe) > distantFoe)) return close;
  if (foe && passes(foe) && monsters.byActor.get(foe.nr) === foe && distance(foe) <= keptWithin) return foe;

  const prefixes = ctx.prefer();
  const wanted = (among: readonly MonsterRecord[]) =>
    among.find(({ name }) => prefixes.some((prefix) => name.startsWith(prefix))) ??
    among.find(({ name }) => ctx.isTarget(name));
  const near = candidates.filter((one) => distance(one) <= nearby);
  return wanted(near) ?? near.at(0) ?? wanted(candidates) ?? null;
}

export function hasLineOfSight({ ctx }: Hunt, foe: MonsterRecord): boolean {
  const eyes = raised(ctx.player.pos, 1.2);
  const chest = raised(foe.pos, 1);
  const distance = eyes.distanceTo(chest);
  if (distance < 1) return true;
  const hit = ctx.getNav().surfaceBetween(eyes, chest.lerp(eyes, 0.6 / distance), DoubleSide);
  return !hit || isUnder(hit.object, foe.root);
}
