// The penguin's spells of ice and snow: blasts and winds that chill, walls, snowmen, and the cold that shatters.
import type { Vector3 } from "three";
import { clamp01 } from "../../../core/numbers";
import { activeStatus, isMonster, type MonsterRecord } from "../../bodies";
import type { CastContext, Foe, HeroApi, SkillFn } from "../../hero-api";
import { beats, bonus, hitAt, laterHere, luckRoll, pointAhead, speedBlur, strike } from "../common";
import {
  aimedSpell,
  focusMultiplier,
  freshCast,
  frostOn,
  isLive,
  liveTarget,
  memoryOf,
  repeatCast,
  type SnowWatch,
} from "./casting";
import { passives } from "./passives";

/** So short a time ends the hero's own status on a monster. */
const cutOff = (hero: HeroApi, monster: Foe, name: string, lv: number): boolean =>
  hero.dot(monster, name, lv, 0.01);

function shatter(c: CastContext, word: string): void {
  c.say(word);
  c.ramp("whiteRamp", "burstMask", [0, 0, 0.1, 0.1]);
}

function blastAt(c: CastContext, spot: Vector3): void {
  const { sLv } = c;
  const breaks = bonus(c, passives.frozenBreak);
  const radius = 2 + sLv + 2 * breaks;
  // Focus is used up by this call, so it is taken once for the whole blast and not for each foe.
  const power = Math.floor(focusMultiplier(c)(c.tal(12 * sLv + 18)));
  let broke = false;
  for (const foe of c.area(radius, 3, spot)) {
    // The ice is read before this blast lays its own below, so only ice that was there already
    // counts: level 2 gives an extra effect of 30. That comes before the hit and doesn't depend on
    // it.
    const ice = breaks * c.statusLv(foe, "ice");
    if (ice > 0) c.effect(foe, 15 * ice);
    broke ||= ice > 0;
    // Full power at the centre falls to half at the edge; with radius 3 a foe 1.5 m away takes
    // 0.75 of it. The clamp keeps it at half for one whose centre lies beyond the radius.
    const dmg = Math.floor((1 - 0.5 * clamp01(foe.pos.distanceTo(spot) / radius)) * power);
    if (c.hit(foe, dmg, 1, 300 + sLv, c.up(0.5)) <= 0) continue;
    c.status(foe, "ice", sLv, c.cha(3));
    c.sp(1);
  }
  if (broke) shatter(c, "Frozen Break!");
}

export const frozenBlast: SkillFn = (c) =>
  aimedSpell(c, "frozenBlast", (target) => {
    // Copied at the release, so the blast bursts a second later where the target stood, wherever
    // it has gone since.
    const spot = target.pos.clone();
    laterHere(c, 1, () => blastAt(c, spot));
  });

function gust(c: CastContext, foes: readonly Foe[], dmg: number): void {
  let bit = false;
  for (const foe of foes) {
    // Frost is looked up before the hit, because the frost that this gust may lay must not bite in
    // the same wave.
    const frozen = c.has(passives.deadlyFrost) && c.statusLv(foe, "frost") > 0;
    if (frozen) c.effect(foe, 50);
    bit ||= frozen;
    if (c.hit(foe, dmg, 1, 210 + c.sLv, c.ahead(0.5)) <= 0) continue;
    if (c.has(passives.frostWind) && luckRoll(c, 20)) c.status(foe, "frost", 1, c.cha(2));
    else c.status(foe, "ice", c.sLv, c.cha(3));
    c.sp(1);
  }
  if (bit) shatter(c, "Deadly Frost!");
}

export const arcticWind: SkillFn = (c) => {
  freshCast(c, "arcticWind");
  // The start is copied at the cast, so the waves set out from there even if he moves meanwhile.
  const start = c.pos().clone();
  const dir = c.fwd();
  const yaw = c.yaw();
  c.at(0.4, () => {
    // Asked once for all waves: a second call would find the focus already spent.
    const focus = focusMultiplier(c);
    // Four waves from 0.6 s to 1.2 s, or eight up to 2 s, each starting a step further along dir.
    for (const [wave, time] of beats(0.2, 0.2, c.has(passives.deadlyFrost) ? 8 : 4).entries())
      laterHere(c, time, () => {
        const foes = c.rectFrom(start.clone().addScaledVector(dir, wave), yaw, 2, 2.5, 4, 3);
        gust(c, foes, Math.floor(focus(c.tal(10 * c.sLv + 5))));
      });
  });
  c.at(0.6, () => repeatCast(c, "arcticWind_cast"));
};

// Walls ---------------------------------------------------------------------------------------------------

function iceAura(c: CastContext, point: Vector3, lv: number, seconds: number): void {
  const until = c.now() + seconds;
  const pulse = (): void => {
    if (c.now() >= until) return;
    for (const foe of c.area(6 + 3 * lv, 6, point))
      if (c.statusLv(foe, "ice") === 0) c.status(foe, "ice", lv, 2);
    laterHere(c, 1, pulse);
  };
  // The random start, 1.1 to 1.9 s after the segment rises, keeps the segments of a wall from
  // pulsing all at once.
  laterHere(c, 1.1 + 0.8 * c.random(), pulse);
}

/** Repeats make the wall longer instead. */
export const iceBlock: SkillFn = (c) => {
  freshCast(c, "iceBlock");
  c.at(0.4, () => {
    const repeats = c.mine("multiCast");
    // At level 2 with one repeat there are 4 segments on each side and one in the middle, 9 in
    // all.
    const perSide = c.sLv * (1 + repeats);
    const centre = pointAhead(c, 1.5);
    const yaw = c.yaw();
    const life = c.cha(6) + 6;
    const raise = (place: number): void => {
      const base = c.wall("iceBlock", c.local(1.5 * place, 0, 0, yaw).add(centre), yaw, life, [1.2, 1, 1.1]);
      if (base) iceAura(c, base, c.sLv, life);
    };
    raise(0);
    for (let place = 1; place <= perSide; place++) {
      laterHere(c, 0.1 * place, () => raise(place));
      laterHere(c, 0.1 * place + 0.05, () => raise(-place));
    }
    if (repeats === 0) return;
    // The repeats have gone into the length, so they are taken off here, and he is held until the
    // last segment is up.
    c.unbuff("multiCast");
    c.hold();
    c.at(0.5 + 0.1 * perSide, () => c.endMove());
  });
};

// Snow ----------------------------------------------------------------------------------------------------

/** Gives true for a monster that is shut in now. */
function shutIn(
  c: CastContext,
  foe: Foe,
  kind: SnowWatch["kind"],
  lv: number,
  time: number,
  shell: number,
): boolean {
  // A foe who isn't a monster may take the status, but gets no mark and no watch, and the answer
  // is false.
  if (!c.status(foe, kind, lv, time, shell) || !isMonster(foe)) return false;
  c.markFoes([foe], { shell, shellKind: kind, shellLv: lv, time });
  memoryOf(c).snows.add({ monster: foe, kind, lv, at: c.now(), seen: false });
  return true;
}

function shellOf(hero: HeroApi, { fx: { shell } }: MonsterRecord, kind: string) {
  return shell?.kind === kind && shell.until > hero.now() ? shell : null;
}

export const snowMan: SkillFn = (c) => {
  const { sLv } = c;
  const target = liveTarget(c);
  if (!target) return;
  c.at(
    0.4,
    () => isLive(target) && shutIn(c, target, "snowMan", sLv, c.debuff(2 + 4 * sLv, target), c.tal(50 * sLv)),
  );
};

function snowManOn(c: CastContext, foe: Foe): { readonly lv: number; readonly time: number } | null {
  const snow = isMonster(foe) ? shellOf(c, foe, "snowMan") : activeStatus(foe, "snowMan", c.now());
  return snow && { lv: snow.lv, time: snow.until - c.now() };
}

export const snowBall: SkillFn = (c) => {
  const target = liveTarget(c);
  if (!target) return;
  c.at(0.4, () => {
    const man = snowManOn(c, target);
    if (!man) c.say("Can only cast on snowman");
    else if (shutIn(c, target, "snowBall", man.lv, Math.max(1, Math.floor(man.time)), 150 * man.lv))
      cutOff(c, target, "snowMan", man.lv);
  });
};

/** Each frame: a status ends when its shell has been broken. */
export function watchSnows(hero: HeroApi): void {
  const { snows } = memoryOf(hero);
  if (snows.size === 0) return;
  for (const watch of snows) {
    const { monster, kind } = watch;
    const gone = monster.dead || !hero.there(monster);
    const holds = shellOf(hero, monster, kind) !== null;
    watch.seen ||= holds;
    // A shell not seen yet gets 3 s to arrive. Once it has been seen, its absence means that it is
    // broken or has run out, and the watch ends.
    if (!gone && (holds || (!watch.seen && hero.now() < watch.at + 3))) continue;
    snows.delete(watch);
    // A shell of the same kind still on record has merely run out of time, so the status isn't
    // cut. With none, or another kind, it is.
    if (!gone && monster.fx.shell?.kind !== kind && hero.statusLv(monster, kind) > 0)
      cutOff(hero, monster, kind, watch.lv);
  }
}

// Great cold ----------------------------------------------------------------------------------------------

export const absoluteZero: SkillFn = (c) => {
  const { sLv } = c;
  const target = liveTarget(c);
  if (!target) return;
  const focus = focusMultiplier(c);
  c.at(0.4, () => {
    if (!isLive(target) || c.hit(target, Math.floor(focus(c.tal(40 * sLv + 55))), 10 * sLv, 260 + sLv) <= 0)
      return;
    c.sp(1);
    // Twice the spell's level makes this strong ice for frozenBlast: level 3 lays ice 6, worth an
    // extra effect of 90 with frozenBreak.
    c.status(target, "ice", 2 * sLv, c.debuff(12, target));
  });
};

/** It rages round somebody and spares him: an ally, a foe or the penguin himself. */
export const blizzard: SkillFn = (c) => {
  const { sLv, target } = c;
  // Without a target it goes on only when selfLock is set, and then rages round himself.
  if ((target || !c.selfLock) && !liveTarget(c)) return;
  const focus = focusMultiplier(c);
  c.at(0.4, () => speedBlur(c, 4, 2, [0, 2, 4, 1]));
  for (let wave = 0; wave < 6; wave++)
    c.at(hitAt(c, wave, 0.4 + wave), () => {
      if (target && !liveTarget(c)) return;
      const centre = target?.pos ?? c.pos();
      const victims = c.area(6 + 3 * sLv, 6, centre).filter((foe) => foe !== target);
      strike(c, victims, {
        dmg: () => Math.floor(focus(c.tal(20 * sLv + 20))),
        code: 360 + sLv,
        force: (foe) => c.away3(foe, -1, centre),
      });
    });
};

/** Eight seconds of frost, and then all of it breaks. */
export const arcticEmperor: SkillFn = (c) =>
  c.at(0.3, () => {
    const centre = c.pos().clone();
    const focus = focusMultiplier(c);
    // Asked again at each beat, so foes who come in during the eight seconds are frozen too, and
    // those who have left by the end escape the break.
    const inside = (): Foe[] => c.area(8, 6, centre);
    for (const time of beats(0, 1, 8))
      laterHere(c, time, () => frostOn(c, inside(), (foe) => c.debuff(3, foe)));
    laterHere(c, 8, () => {
      strike(c, inside(), {
        dmg: () => Math.floor(focus(c.tal(60 + 60 * c.sLv))),
        code: 270 + c.sLv,
        landed(foe) {
          if (!isMonster(foe)) return;
          // Monsters are let go when the cold breaks: their frost is cut short, and the root that
          // belongs to it is marked with no time left.
          cutOff(c, foe, "frost", 1);
          c.markFoes([foe], { root: true, force: "all", time: 0, of: "frost", lv: 1 });
        },
      });
      c.ramp("iceRamp", "none", [0, 0, 0.1, 0.1]);
    });
  });
