// The penguin's spells of mana and of the sky: missiles, stars, comets and a meteor, his steps through space, his shelter.
import { Vector3 } from "three";
import { yawOf } from "../../../world/space";
import { isMonster } from "../../bodies";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { turnToward } from "../../space/flight";
import { flatDist } from "../../space/shapes";
import { flyBolt } from "../bolts";
import { beats, bonus, idOf, isDead, laterHere, pointAhead, randInt, speedBlur, strike } from "../common";
import { sharedPassives } from "../passives";
import {
  aimedSpell,
  focusMultiplier,
  freshCast,
  isLive,
  liveTarget,
  memoryOf,
  repeatCast,
  rollMultiCast,
  turnDir,
} from "./casting";
import { passives } from "./passives";

/** Metres ahead at which a meteor without a target falls. */
export const meteoraDistance = 20;

// Mana ----------------------------------------------------------------------------------------------------

/** By the number of missiles: the degrees of the first, and from one to the next. Any more fly in one line. */
// biome-ignore format: one row
const spreads: Readonly<Partial<Record<number, readonly [first: number, step: number]>>> = {
  2: [-30, 60], 3: [-45, 45], 4: [-54, 36], 5: [-60, 30], 6: [-67, 27], 7: [-72, 24],
};
/**
 * One correcting turn. It is handed to flyBolt as `turn` and used again in launchMissile's own
 * steering, so both follow one value.
 */
const missileTurn = 0.15;

function launchMissile(c: CastContext, target: Foe, from: Vector3, dir: Vector3, dmg: number): void {
  let untilTurn = 0.1;
  flyBolt(c, {
    race: "pgn",
    fx: "manaMissile_fire",
    hitFx: "manaMissile",
    from,
    dir,
    speed: 12,
    life: 3 * c.rm,
    reach: 0.3,
    home: idOf(target),
    turn: missileTurn,
    steer(velocity, pos, dt) {
      // Makes one turn for each 0.1 s gone by, so a long frame catches up: with 0.1 left and a dt
      // of 0.25 the count runs -0.15, -0.05, 0.05, which is two turns. Once the target is dead the
      // missile keeps its heading.
      for (untilTurn -= dt; untilTurn <= 0; untilTurn += 0.1)
        if (isLive(target)) turnToward(velocity, pos, c.center(target), missileTurn);
    },
    onFoe: (foe, heading) =>
      strike(c, [foe], { dmg, ko: 1, code: 1, force: heading.multiplyScalar(0.3), sp: 1 }),
  });
}

export const manaMissile: SkillFn = (c) =>
  aimedSpell(c, "manaMissile", (target) => {
    const barrage = bonus(c, passives.manaBarrage);
    // Level 5 with the passive gives 5 + 1 + 2 = 8 missiles, one more than `spreads` lists, so
    // they all get yaw 0.
    const count = c.sLv + 1 + 2 * barrage;
    // The passive's share is added after the focus and is not multiplied by it. At skill level 5,
    // hero level 40 and a tal that doubles, this is 54 + 4 = 58.
    const dmg = Math.floor(focusMultiplier(c)(c.tal(3 * c.sLv + 12)) + 0.1 * barrage * c.level);
    const from = c.local(0, 1, 1).add(c.pos());
    const dir = c.center(target).sub(from);
    const [first, step] = spreads[count] ?? [0, 0];
    // The second angle grows with the size of the yaw and ignores its side: missiles at -30 and 30
    // both get 6, a middle one at 0 gets none.
    for (const yaw of beats(first, step, count))
      launchMissile(c, target, from, turnDir(dir, yaw, 0.2 * Math.abs(yaw)), dmg);
  });

export const manaArc: SkillFn = (c) => {
  const dmg = Math.floor(focusMultiplier(c)(c.tal(10 * c.sLv)) + 0.5 * bonus(c, passives.greatArc) * c.level);
  // The damage is settled at the cast, but the foes are looked up when the blow lands, so whoever
  // has stepped into reach by then is struck.
  c.later(0.1, () => strike(c, c.area(3, 3), { dmg, code: 210 + c.sLv, force: (foe) => c.away3(foe, 0.5) }));
};

export const manaBurn: SkillFn = (c) =>
  aimedSpell(c, "manaBurn", (target) =>
    laterHere(c, 0.3, () => {
      // The target may die in the 0.3 s between the cast and the landing.
      if (isDead(target)) return;
      const deep = bonus(c, passives.manaMaster);
      // Mana is read at the landing, not at the cast. With the passive, level 1 and 100 mana, the
      // value is 20 + 5 + 10 = 35.
      const value = 20 * c.sLv + 5 + deep * Math.floor(0.1 * c.mana());
      if (c.status(target, "manaBurn", c.sLv + 2 * deep, 1, value) && isMonster(target))
        c.markFoes([target], { manaBurn: value, time: 1 });
    }),
  );

// The sky -------------------------------------------------------------------------------------------------

/** Seconds from the sight of a star or a comet to its blow. */
const fallTime = 0.6;

function starDamage(c: CastContext): number {
  const plain = Math.floor(focusMultiplier(c)(c.tal(15 + 15 * c.sLv)));
  // Rounded down before and after the bonus, so the giant figure derives from the whole plain one:
  // 60 becomes 75.
  return c.has(passives.giantStars) ? Math.floor(1.25 * plain) : plain;
}

export const fallingStars: SkillFn = (c) => {
  rollMultiCast(c);
  const giant = c.has(passives.giantStars);
  const blow = { dmg: starDamage(c), code: (giant ? 4420 : 240) + c.sLv };
  // A copy, so the stars are sought round the place of the cast even if he moves in the next 0.4
  // s.
  const centre = c.pos().clone();
  c.at(0.4, () => {
    speedBlur(c, 4, 2, [0, 0.1, 0, 0.2]);
    const victims = c.area(8 + 4 * c.sLv, 6, centre).filter(isLive);
    // The sort decides who gets a star, since the slice below keeps the nearest five, or ten with
    // the passive.
    victims.sort((a, b) => flatDist(a.pos, centre) - flatDist(b.pos, centre));
    for (const victim of victims.slice(0, giant ? 10 : 5)) {
      // The star falls where the victim stood when it appeared. One who walks off in time escapes,
      // and a bystander near the spot is struck.
      const spot = victim.pos.clone();
      void c.fxAt(giant ? "giantStar" : "fallingStar", spot);
      laterHere(c, fallTime, () => strike(c, c.area(giant ? 3 : 2, 4, spot), blow));
    }
  });
  // Comes before the stars sighted at 0.4 land at 1, so a repeat overlaps the first run.
  c.at(0.57, () => repeatCast(c, "fallingStars"));
};

function dropComet(c: CastContext, place: Vector3, dmg: number): void {
  const giant = c.has(passives.giantStars);
  const [scatter, radius] = giant ? [10, 9] : [8, 6];
  const offset = (): number => randInt(c, 2 * scatter) - scatter;
  const somewhere = (): Vector3 => new Vector3(offset(), 0, offset()).add(place);
  // `somewhere` rolls anew at each call. If no ground is found under the first point, a second one
  // is taken as it is.
  const impact = c.ground(somewhere()) ?? somewhere();
  void c.fxAt(
    giant ? "giantComet" : "fallingComet",
    impact,
    yawOf(impact.x - c.pos().x, impact.z - c.pos().z),
  );
  laterHere(c, fallTime, () =>
    strike(c, c.area(radius, 4, impact), {
      // Full damage at the impact, falling evenly to half at the radius: 60 becomes 30 at 5.9 m of
      // 6.
      dmg: (foe) => Math.floor(dmg * (1 - (0.5 * foe.pos.distanceTo(impact)) / radius)),
      code: 242 + c.sLv,
    }),
  );
}

/** A repeat rains where the last one did, even when its target has died of it. */
export const fallingComets: SkillFn = (c) => {
  const memory = memoryOf(c);
  if (freshCast(c, "fallingComets") || !memory.comets) {
    const target = liveTarget(c);
    // Without a living target this stores an empty value, and the cast ends just below. The place
    // is a copy, because it must outlast the target.
    memory.comets = target && { target, place: target.pos.clone() };
  }
  if (!memory.comets) return;
  const { target, place } = memory.comets;
  const dmg = starDamage(c);
  const count = 2 + 3 * c.sLv;
  speedBlur(c, 4, 2, [0.2, 0.3, 0, 0.3]);
  // While the target lives, the remembered place is moved along with it. After its death the last
  // place stays, for the remaining comets and for a repeat.
  for (const time of beats(0.4, 0.15, count))
    c.at(time, () => dropComet(c, isLive(target) ? place.copy(target.pos) : place, dmg));
  // Follows the last comet by 0.12 s: at level 1 the five start from 0.4 to 1, and the repeat
  // comes at 1.12.
  c.at(0.37 + 0.15 * count, () => repeatCast(c, "fallingComets_cast"));
};

export const meteora: SkillFn = (c) => {
  const { sLv } = c;
  const memory = memoryOf(c);
  const spot = memory.meteora ?? pointAhead(c, meteoraDistance);
  // The spot chosen when the cast bar began serves one cast. Left in place, it would draw a later
  // meteor to an old spot.
  memory.meteora = null;
  c.at(0.4, () => {
    // Focus is fixed here, 2.6 s before the blow, while tal is read when `strike` asks for the
    // damage.
    const focus = focusMultiplier(c);
    void c.fxAt("meteora_ring", spot);
    laterHere(c, 1, () => void c.fxAt("meteora", spot));
    laterHere(c, 2.2, () => {
      c.shake(1);
      void c.fxAt("meteora_hit", spot);
    });
    laterHere(c, 2.6, () => {
      c.shake(2);
      const dmg = (): number => Math.floor(focus(c.tal(200 + 150 * sLv)));
      strike(c, c.area(6 + 3 * sLv, 6, spot), { dmg, code: 270 + sLv });
    });
  });
};

// Space ---------------------------------------------------------------------------------------------------

/** In short steps, so that no wall is passed. */
function glide(c: CastContext, distance: number, dir = c.fwd()): void {
  const pos = c.pos().clone();
  const steps = Math.ceil(distance / 0.5);
  // The direction is cloned because setLength changes its vector, and parallelShift still owns the
  // one it passes in. Blink at level 1 goes 5 m in 10 steps of 0.5.
  const step = dir.clone().setLength(distance / steps);
  let taken = 0;
  // Stops at the first step that `slide` refuses. The hero himself moves once, by the warp below,
  // to the last point reached.
  while (taken < steps && c.slide(pos, step)) taken++;
  c.warp(pos);
}

export const blink: SkillFn = (c) => {
  rollMultiCast(c);
  c.at(0.1, () => c.unlock(2 * c.sLv));
  c.at(0.3, () => {
    glide(c, 3 * c.sLv + 2);
    void c.fxAt("blink", c.pos(), "f");
  });
  c.at(0.4, () => {
    c.unlock(2 * c.sLv);
    repeatCast(c, "blink");
  });
};

export const parallelShift: SkillFn = (c) => {
  const start = c.pos().clone();
  // Taken at the cast, so that he and his allies are moved the same way 0.3 s later.
  const dir = c.fwd();
  c.at(0.1, () => c.unlock(5));
  c.at(0.3, () => {
    for (const ally of c.alliesNear(6, start)) {
      if (c.idle(ally)) void c.fxOn("blink", ally.pos, ally, ally.yaw);
      c.giveAlly(ally, { shift: { x: 10 * dir.x, z: 10 * dir.z } });
    }
    c.unlock(5);
    glide(c, 10, dir);
    void c.fxAt("parallelShift", c.pos(), "f");
  });
  c.at(0.4, () => repeatCast(c, "parallelShift"));
};

/** Seconds between two words to the party of where a carried effect is. */
export const tellEvery = 0.35;
const fridayMana = 25;

/** Nothing hurts him and those beside him, for as long as his mana lasts. */
export const cosmicFriday: SkillFn = (c) => {
  // Lasts 3 s but is renewed each 2 s, so there is no gap between pulses. Ending the move does not
  // take the last one back.
  const shelter = { lv: 5, time: 3 };
  const still = new Vector3();
  c.hold();
  c.at(0.4, () => {
    const look = c.carryFx("pgn", "cosmicFriday", c.pos());
    const link = c.told("cosmicFriday", c.pos(), null, { follow: true, held: true });
    let tellAt = c.now() + tellEvery;
    let pulseAt = c.now();
    c.onEnd(() => {
      look.end();
      link.end();
    });
    c.tick(() => {
      look.pos.copy(c.pos());
      if (c.now() >= tellAt) {
        tellAt = c.now() + tellEvery;
        link.tell(c.pos(), still);
      }
      // Checked at every tick and always against 25, even when a pulse costs 20. From 100 mana,
      // four pulses of 20 leave 20, and the move ends at the next tick.
      if (c.mana() < fridayMana) return c.endMove();
      if (c.now() < pulseAt) return;
      // Counted from the planned time, not from now, so late frames do not stretch the beat.
      pulseAt += 2;
      c.useMana(c.has(sharedPassives.clearMind) ? 20 : fridayMana);
      c.buffSelf({ status: "cosmicFriday", ...shelter });
      for (const ally of c.alliesNear(3))
        c.giveAlly(ally, { buff: { name: "cosmicFriday", ...shelter, block: true, noAttack: true } });
    });
  });
};
