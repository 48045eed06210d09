// What the code of several races needs: tiers of passives, dice, memory, and the loop over the victims of a blow.
import type { Vector3 } from "three";
import { roundDown } from "../../core/numbers";
import { isMonster } from "../bodies";
import type { BodyHit, CastContext, Foe, Force, HeroApi, HitSource, MaybeFoe, Timing } from "../hero-api";

export { passiveTier } from "../support/helpers";

type Learner = Pick<HeroApi, "has">;

/** 1 with the passive, else 0: for sums such as `4 + 2 * bonus`. */
export const bonus = (hero: Learner, id: number): number => (hero.has(id) ? 1 : 0);

/** How many of the passives are learned in a row, from the first on. */
export function passiveRunLength(hero: Learner, ids: readonly number[]): number {
  let run = 0;
  for (const id of ids) {
    if (!hero.has(id)) break;
    run++;
  }
  return run;
}

/** How many of the passives are learned, in any order. */
export const passivesLearned = (hero: Learner, ids: readonly number[]): number =>
  ids.reduce((count, id) => count + bonus(hero, id), 0);

/** A whole number from 0 to below `count`. */
export const randInt = (hero: HeroApi, count: number): number => Math.floor(hero.random() * count);

/** A roll against a chance in per cent that luck raises. */
export const luckRoll = (hero: HeroApi, chance: number): boolean => hero.roll(hero.lck(chance));

/** The motion's hit time of that place, from 0, or the usual one when it has none. */
export const hitAt = (cast: CastContext, index: number, usual: number): number => cast.hits[index] ?? usual;

/** So many moments, a step apart. */
export const beats = (first: number, step: number, count: number): number[] =>
  Array.from({ length: count }, (_, index) => first + step * index);

/** Only monsters are ever dead in this sense: a fallen player is `ko`. */
export const isDead = (foe: Foe): boolean => isMonster(foe) && foe.dead;

/** It is there and not dead. */
export const lives = (foe: MaybeFoe): foe is Foe => !!foe && !isDead(foe);

/** It lives and has hit points left; a player's count as 1 while unknown. */
export const hasLifeLeft = (foe: MaybeFoe): foe is Foe => lives(foe) && (foe.hp ?? 1) > 0;

/** It lives, and is no player who lies on the ground. */
export const isStanding = (foe: MaybeFoe): foe is Foe => lives(foe) && (isMonster(foe) || !foe.ko);

/** Neither on the hero's side nor a bystander. */
export const isHostileTo = (hero: HeroApi, foe: Foe): boolean =>
  isMonster(foe) ? !foe.friendly && !foe.ally : !hero.ally(foe);

/** The attacker, unless the hero has hurt himself. */
export const attackerOf = (from: HitSource | null | undefined): Foe | null =>
  from && !("self" in from) ? from : null;

/** A monster's number or a player's actor. */
export const idOf = (foe: Foe): number => (isMonster(foe) ? foe.nr : foe.actor);

/** The point so many metres ahead of the hero, as he stands now. */
export const pointAhead = (hero: HeroApi, metres: number): Vector3 => hero.ahead(metres).add(hero.pos());

/**
 * Whoever stands between a shooter and the muzzle of a shot that does not fly, or in him. The line rises from his hip: small
 * monsters do not reach up to a gun.
 */
export function foesAtBarrel(
  hero: HeroApi,
  muzzle: Readonly<Vector3>,
  shooter: Readonly<Vector3> = hero.pos(),
): BodyHit<Foe>[] {
  const hip = hero.up(0.5).add(shooter);
  const way = muzzle.clone().sub(hip);
  return hero.bodyRay(hip, way, way.length(), { all: true });
}

/** A hit effect at a point itself. */
export const hitFxAt = (hero: HeroApi, name: string, point: Readonly<Vector3>): void =>
  hero.hitFx(name, point, 0, point);

/** The camera comes back so much later, also when he is cut short or has become another character. */
export function zoomBackAfter(hero: HeroApi, seconds: number, distance: number): void {
  const at = hero.now() + seconds;
  hero.every(() => {
    if (hero.now() < at) return true;
    hero.zoom(distance, 0.4);
    return false;
  });
}

/** A blur around the middle of the screen. */
export const centreBlur = (hero: HeroApi, amount: number, zoom: number, mask: string, timing: Timing): void =>
  hero.blur(amount, zoom, 0, 0.5, 0.5, mask, timing);

/** Uses up one level of a status of the hero's. The rest stays for the time that `timeOf` makes of what was left. */
export function spendLevel(hero: HeroApi, status: string, timeOf: (left: number) => number): void {
  const { lv = 1, until = 0 } = hero.mineBuff(status) ?? {};
  const time = timeOf(until - hero.now());
  hero.unbuff(status);
  if (lv > 1 && time > 0) hero.buffSelf({ status, lv: lv - 1, time });
}

/** Streaks that run out from the middle of the screen. */
export const speedBlur = (hero: HeroApi, amount: number, zoom: number, timing: Timing, spare = zoom): void =>
  hero.blur(amount, zoom, spare, 0.5, 0.5, "speedMask", timing);

/** Gives the test whether the stage of this moment still lasts. */
export function sameStage(hero: HeroApi): () => boolean {
  const { nav } = hero;
  return () => hero.nav === nav;
}

/** The same for the stage and the character, for what goes with him. */
export function sameHeroHere(hero: HeroApi): () => boolean {
  const [here, { cid }] = [sameStage(hero), hero];
  return () => here() && hero.cid === cid;
}

/** Like `later`, for what happens at a place: it is forgotten with the stage. */
export function laterHere(hero: HeroApi, seconds: number, fn: () => void): void {
  const here = sameStage(hero);
  hero.later(seconds, () => here() && fn());
}

/** Gives the function that finds a race's own record in the hero's memory of this mission. */
export const raceMemory =
  <Memory extends object>(race: string, fresh: () => Memory) =>
  (hero: Pick<HeroApi, "mem">): Memory => {
    hero.mem[race] ??= fresh();
    return hero.mem[race] as Memory;
  };

/** One for all victims, or a function that is asked anew for each: then each has a roll of his own. */
type PerFoe<T> = T | ((foe: Foe) => T);

/** A share of the attack and a part that talent raises, rolled anew for each victim. */
export const scaledDamage = (hero: HeroApi, share: number, talent: number) => (): number =>
  share * hero.s.atk + hero.tal(talent);

export interface Blow {
  readonly dmg: PerFoe<number>;
  readonly ko?: PerFoe<number>;
  readonly code: number;
  readonly force?: PerFoe<Force>;
  // The rest is for each victim on whom it lands.
  /** A hit effect, and its height above the hero's feet. */
  readonly fx?: readonly [name: string, height: number];
  readonly procs?: boolean;
  readonly sp?: number;
  landed?(foe: Foe, dealt: number): void;
}

const forFoe = <T extends number | Force>(value: PerFoe<T>, foe: Foe): T =>
  typeof value === "function" ? value(foe) : value;

/** Strikes each of the foes. Gives the largest damage dealt: 0 when nothing landed. */
export function strike(hero: HeroApi, foes: Iterable<Foe>, blow: Blow): number {
  const { dmg, ko = 0, code, force = null, fx } = blow;
  let largest = 0;
  for (const foe of foes) {
    const dealt = hero.hit(foe, forFoe(dmg, foe), forFoe(ko, foe), code, forFoe(force, foe));
    if (dealt <= 0) continue;
    largest = Math.max(largest, dealt);
    if (fx) hero.hitFx(fx[0], foe, fx[1]);
    if (blow.procs) hero.procs(foe);
    if (blow.sp) hero.sp(blow.sp);
    blow.landed?.(foe, dealt);
  }
  return largest;
}

/** The hero passes through monsters between two moments, and no longer than the cast lasts. */
export function ghostBetween(cast: CastContext, from: number, to: number): void {
  cast.at(from, () => cast.ghost(true));
  cast.at(to, () => cast.ghost(false));
  cast.onEnd(() => cast.ghost(false));
}

/** Like `scaledDamage`, without the fraction. */
export const wholeDamage = (hero: HeroApi, share: number, talent: number) => (): number =>
  roundDown(share * hero.s.atk + hero.tal(talent));

/** Each of the moments, or the motion's own hit time in its place. */
export const hitTimes = (cast: CastContext, usual: readonly number[]): number[] =>
  usual.map((time, index) => hitAt(cast, index, time));

/** A point that goes with a foe for so long, and stays where he dies. */
export function followed(hero: HeroApi, foe: Foe, seconds: number): Readonly<Vector3> {
  const point = foe.pos.clone();
  const until = hero.now() + seconds;
  hero.every(() => lives(foe) && hero.now() <= until && point.copy(foe.pos));
  return point;
}

/** Turns the hero to his target, if it lives. */
export function faceLiving(cast: CastContext): void {
  if (lives(cast.target)) cast.face(cast.target);
}

/** For so long no blow moves the hero. */
export const standFirm = (hero: HeroApi, time: number): void =>
  hero.buffSelf({ status: "noForce", lv: 1, time });

/** What `raceOf` answers. */
export const bodyKinds = { player: 1, machine: 4, structure: 6 } as const;

/** Whoever has one of these can neither dodge nor block. */
export const helplessStatuses = ["sleep", "snowMan", "snowBall", "petrify", "paralysis"] as const;
