// Whom the bot goes for, and whether he sees him.
import { DoubleSide } from "three";
import { Settings } from "../../core/settings";
import { isUnder } from "../../world/collision/collision-rules";
import type { MonsterRecord } from "../bodies";
import { bodyHeight } from "../monsters/sizes";
import { raised } from "../space/directions";
import { flatDist } from "../space/shapes";
import type { Hunt } from "./hunt";

/** Metres. */
const shoulderHeight = 1.2;
const searchRadius = 120;
const closeFoe = 3;
const distantFoe = 10;
const keptWithin = 45;
const nearby = 30;
const newPlace = 6;
/** Seconds. */
const givenUpFor = 30;

/** A ball only rolls away from a blow, and he would run after it for ever. */
export const isFairGame = ({ dead, ally, friendly, stats, ball }: MonsterRecord): boolean =>
  !(dead || ally || friendly || stats.neutral || ball);

/** There was no way to it, and neither has it gone elsewhere since nor struck him. */
export function isGivenUp({ ctx, givenUp }: Hunt, foe: MonsterRecord, now: number): boolean {
  const then = givenUp.get(foe);
  return (
    then !== undefined &&
    now - then.since < givenUpFor &&
    flatDist(foe.pos, then.pos) < newPlace &&
    ctx.struckAt(foe.nr) <= then.since
  );
}

/** The nearest of those that he can't get at. */
export const findGivenUp = (hunt: Hunt, now: number): MonsterRecord | undefined =>
  hunt.ctx
    .getMonsters()
    ?.around(hunt.ctx.player.pos, searchRadius)
    .find((monster) => isFairGame(monster) && isGivenUp(hunt, monster, now));

export function chooseFoe(hunt: Hunt, now: number): MonsterRecord | null {
  const { ctx, foe, home } = hunt;
  const monsters = ctx.getMonsters();
  if (!monsters) return null;
  const distance = (monster: MonsterRecord): number => flatDist(monster.pos, ctx.player.pos);
  const passes = (monster: MonsterRecord): boolean =>
    isFairGame(monster) &&
    !isGivenUp(hunt, monster, now) &&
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

/** Whether something of the map stands between his hands and the middle of its body, where he aims. */
export function isCovered({ ctx }: Hunt, foe: MonsterRecord): boolean {
  const hands = raised(ctx.player.pos, shoulderHeight);
  const middle = raised(foe.pos, bodyHeight(foe) / 2);
  const distance = hands.distanceTo(middle);
  if (distance < 1) return false;
  const hit = ctx.getNav().surfaceBetween(hands, middle.lerp(hands, 0.6 / distance), DoubleSide);
  return hit !== null && !isUnder(hit.object, foe.root);
}
