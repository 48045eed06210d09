// The context of one cast: the hero as he was at its start, and steps that stop when its motion is cut.
import type { CastContext, CastLife, EachFrame, Foe, HeroApi } from "./hero-api";
import { scalingApi } from "./hero-scaling";

export interface CastStart {
  readonly sLv: number;
  readonly fxLv?: number;
  readonly hits?: readonly number[];
  readonly target?: Foe | null;
  readonly selfLock?: boolean;
}

/** What a cast watches. */
export interface CastWatch {
  /** The mission goes on, and the hero is neither dead nor knocked down. */
  alive(): boolean;
  /** Whatever stands for the motion that plays; null for none. */
  motion(): unknown;
  /** Unlike the hero's own, it goes on after the mission has finished: casts must still tidy up. */
  every(fn: EachFrame): unknown;
}

function startCastLife(hero: HeroApi, watch: CastWatch): CastLife {
  const motion = watch.motion();
  const live = (): boolean => motion !== null && watch.motion() === motion && watch.alive();
  const ends: (() => void)[] = [];
  watch.every(() => {
    if (live()) return true;
    for (const end of ends.splice(0)) end();
    return false;
  });
  return {
    at: (seconds, fn) => hero.later(seconds, () => live() && fn()),
    tick: (fn) => hero.every((dt) => live() && fn(dt)),
    onEnd: (fn) => void ends.push(fn),
  };
}

/** Call it right after the motion has started. */
export function createCastContext(hero: HeroApi, start: CastStart, watch: CastWatch): CastContext {
  const { sLv, fxLv = sLv, hits = [], target = null, selfLock = false } = start;
  const s = { ...hero.s };
  const { tal, debuff } = scalingApi(() => s, hero.random);
  const own: Omit<CastContext, keyof HeroApi> & Partial<HeroApi> = {
    ...startCastLife(hero, watch),
    sLv,
    fxLv,
    hits,
    target,
    selfLock,
    s,
    rm: hero.rm,
    tal,
    debuff,
    hitFx: (name, victim, h, from) => hero.hitFx(name, victim, h, from, sLv),
    get standing() {
      return watch.alive() && hero.hp > 0;
    },
  };
  return Object.create(hero, Object.getOwnPropertyDescriptors(own));
}
