// The sheep: a healer whose few attacks are light that falls from above, sleep, and the flat of her book.
// Most of what she does is support, and stands with the support rules.
import { percentOf } from "../../../core/numbers";
import { yawOf } from "../../../world/space";
import { isMate, type Mate } from "../../bodies";
import type { CastContext, Foe, RaceHookSet, RaceSet, SkillFn } from "../../hero-api";
import { makeStatus } from "../../rules/status-record";
import {
  attackerOf,
  beats,
  bonus,
  faceLiving,
  followed,
  hitFxAt,
  laterHere,
  lives,
  luckRoll,
  passiveTier,
  randInt,
  strike,
  wholeDamage,
} from "../common";
import { sharedPassives } from "../passives";
import type { SkillKey } from "../skill-keys";
import { passives } from "./passives";

/** Its bolts strike a quarter less, and heal the allies that they touch. */
const healingBook = "w_shp59";

/** The level in the codes of her highest skills. */
const topLevel = 5;

/**
 * Gives MP back by a negative useMana, at a luck roll of 12 per tier. A skill without a listed
 * cost gets nothing. With returnCast a quarter more comes back than the cost: 12 for 10.
 */
function sheepFreeCast(c: CastContext, skill: string, level = c.sLv): void {
  const tier = passiveTier(c, passives.freeCast);
  const cost = tier > 0 && luckRoll(c, 12 * tier) ? c.skillMp(`shp_${skill}${level}`) : null;
  if (cost === null) return;
  const returns = c.has(passives.returnCast);
  // While provoke is on her no MP comes back, but the effect is shown all the same.
  if (c.mine("provoke") === 0) c.useMana(-(returns ? Math.floor(1.25 * cost) : cost), true);
  c.fxAt(returns ? "returnCast" : "freeCast", c.pos(), "f");
}

/** These are only ever free with the higher passive. */
function greatFreeCast(c: CastContext, skill: string): void {
  // The level is passed because the cost is looked up by it: lullaby asks for shp_lullaby5,
  // whatever the level of the cast.
  if (c.has(passives.returnCast)) sheepFreeCast(c, skill, topLevel);
}

// The bolt ------------------------------------------------------------------------------------------------

const bolt =
  (release: number): SkillFn =>
  (c) => {
    // Attack, passive and weapon are read as the swing begins; a change before the release no
    // longer alters this bolt.
    const { atk } = c.s;
    const [homing, heals] = [c.has(passives.homingLight), c.weapon === healingBook];
    // An offset from her until her position is added again below; the length test and the new
    // direction make sense only in that form.
    const aim = c.aimAt(c.target).sub(c.pos());
    // A foe who stands on her toes would send it straight up.
    if (aim.length() < 2) aim.normalize().multiplyScalar(4).setY(1);
    aim.add(c.pos());
    faceLiving(c);
    // Must come before the shot's `aim.sub(from)`, which changes aim in place from a point into a
    // direction.
    const from = c.away({ pos: aim }, 0.3, 1).add(c.pos());
    // Rounded down twice: attack 100 gives 50, and with the healing book floor(37.5) = 37.
    const dmg = Math.floor((heals ? 0.75 : 1) * Math.floor(0.5 * atk));
    c.at(release, () =>
      c.shot({
        fx: homing ? "homingLight" : "nAttack",
        from,
        dir: aim.sub(from),
        speed: 12,
        life: 1.7 * c.rm,
        r: 0.3,
        home: homing && lives(c.target) ? c.target : null,
        onFoe(foe, pos, dir) {
          hitFxAt(c, "nAttack", pos);
          const dealt = strike(c, [foe], {
            dmg: c.crit(dmg),
            ko: 1,
            code: 1,
            force: dir.clone().setLength(0.3),
            procs: true,
            sp: 1,
          });
          // A bolt that did no harm returns no MP. The amount is one for each full 20 levels, so
          // below level 20 it is 0.
          if (homing && dealt > 0) c.useMana(-Math.floor(0.05 * c.level));
        },
        onAlly: heals
          ? (ally, pos) => {
              hitFxAt(c, "nAttack", pos);
              // The heal goes by the full attack, not by the lessened damage: 35 at attack 100.
              c.giveAlly(ally, { heal: Math.floor(percentOf(atk, 35)) });
            }
          : undefined,
        onGround: (pos) => hitFxAt(c, "nAttack", pos),
      }),
    );
  };

// Spells --------------------------------------------------------------------------------------------------

/** It needs a living target, and may turn out to be free. */
const spell =
  (name: string, run: (c: CastContext, target: Foe) => void, freeCast = sheepFreeCast): SkillFn =>
  (c) => {
    // Stands before the free cast, so that a dead or absent target can't win her any MP.
    if (!lives(c.target)) return;
    freeCast(c, name);
    run(c, c.target);
  };

const sleep_cast = spell("sleep", (c, target) => {
  c.fxAt("sleep", c.center(target));
  c.status(target, "sleep", c.sLv, c.debuff(3 + 3 * c.sLv, target));
});

const lightBind_cast = spell("lightBind", (c, target) => {
  // The passive adds to the level, and through it to the damage. Its added time stays outside
  // `debuff`, so it isn't lengthened: at level 1 the tests have 2 x 3 + 1 = 7 s, and 6 x 2 = 12
  // damage.
  const firm = bonus(c, passives.firmBind);
  const [lv, time] = [c.sLv + firm, c.debuff(3, target) + firm];
  c.status(target, "lightBind", lv, time);
  c.dot(target, "lightBind", lv, time, { dmg: 6 * lv, every: 1 });
});

/** A heal that has nowhere to go: it hurts only those who are unhurt. */
const overHeal_cast = spell("overHeal", (c, target) => {
  const vitals = c.vitals(target);
  if (!vitals || vitals.hp < vitals.maxHp) return;
  // At level 1 the base is 50, and tier 2 makes it 65 before `tal`. The next line caps the result
  // at 30% of the target's full HP, 10 points more for each further level.
  const power = c.tal(Math.trunc(percentOf(20 + 30 * c.sLv, 100 + 15 * passiveTier(c, passives.healPower))));
  c.raw(target, Math.min(power, Math.floor(percentOf(vitals.maxHp, 20 + 10 * c.sLv))));
});

const divinitySword_cast = spell("divinitySword", (c, target) =>
  c.at(0.2, () => {
    if (!lives(target)) return;
    // Cloned, since the sword falls where he stood: 0.8 s later, 1 s into the cast, he may have
    // walked out of it.
    const spot = target.pos.clone();
    laterHere(c, 0.8, () =>
      strike(c, c.area(2, 4, spot), { dmg: () => c.tal(10 + 20 * c.sLv), ko: 5, code: 240 + c.sLv }),
    );
  }),
);

const divinitySpear_cast = spell("divinitySpear", (c, target) =>
  c.at(0.2, () => {
    // Unlike the sword's, this spot is not a fixed copy. All three blows read the same object when
    // they land, at 1.2, 2.2 and 3.2 s, so they come down where the target has gone.
    const spot = followed(c, target, 3);
    c.fxAt("divinitySpear_ring", spot);
    for (const time of [1, 2, 3])
      laterHere(c, time, () => {
        c.fxAt("divinitySpear", spot, yawOf(spot.x - c.pos().x, spot.z - c.pos().z));
        strike(c, c.area(2, 4, spot), { dmg: () => c.tal(10 + 15 * c.sLv), ko: 5, code: 340 + c.sLv });
      });
  }),
);

const divinityAxe_cast = spell(
  "divinityAxe",
  (c, target) =>
    c.at(0.2, () => {
      const spot = target.pos.clone();
      // With the 0.2 s before it, the five blows land from 1.2 to 2.8 s, all on the spot that was
      // copied once.
      for (const time of beats(1, 0.4, 5))
        laterHere(c, time, () =>
          strike(c, c.area(3, 4, spot), {
            dmg: () => c.tal(45),
            ko: 3,
            code: 343,
            landed: (foe) => c.hitFx("divinityAxe", foe, 1.5, spot),
          }),
        );
    }),
  greatFreeCast,
);

const bookBash: SkillFn = (c) => {
  // One of three looks, 1 to 3. It picks only the pose and the ring; the blow is the same for
  // each.
  const way = 1 + randInt(c, 3);
  const dmg = wholeDamage(c, 0.5, 10);
  c.pose(`bookBash${way}`);
  c.fxAt(`bookBash_ring${way}`, c.pos(), "f");
  c.at(0.3, () =>
    strike(c, c.rect(0, 1, 1, 2, 2), {
      dmg: () => c.crit(dmg()),
      ko: 3,
      code: 434,
      force: c.ahead(0.5),
      fx: ["bookBash", 1.5],
      procs: true,
      sp: 1,
    }),
  );
};

/** Pages whirl round her or round a friend, and cut whoever comes near. */
const worldEncarta: SkillFn = (c) => {
  const status = "worldEncarta";
  // One function serves both keys: selfLock means that the pages are for herself. Otherwise the
  // target must be an ally, and a cast at a foe ends on the next line, before any MP or status is
  // touched.
  const friend: Mate | null = !c.selfLock && isMate(c.target) && c.ally(c.target) ? c.target : null;
  if (!friend && !c.selfLock) return;
  const [began, time, { atk }] = [c.now(), c.cha(9), c.s];
  sheepFreeCast(c, status, topLevel);
  if (friend) c.giveAlly(friend, { buff: makeStatus(status, topLevel, time, atk) });
  else c.buffSelf({ status, lv: topLevel, time, value: atk });

  // A friend's page needs a moment to tell that he has it.
  const lasts = (): boolean =>
    friend
      ? c.there(friend) && !friend.ko && c.statusOn(friend, status, began + 1) !== 0
      : c.mine(status) > 0;
  // Plans its own next beat, so the first failed check ends the whole chain. A time of 9 s gives
  // 18 beats, at 0 to 8.5, for the one at 9 is already too late.
  const whirl = (elapsed: number): void => {
    if (elapsed >= time || !lasts()) return;
    // Read anew at each beat, so the pages move along with whoever carries them.
    const centre = friend?.pos ?? c.pos();
    strike(c, c.area(2, 2, centre), {
      dmg: Math.floor(0.5 * atk),
      ko: 1,
      code: 444,
      force: (foe) => c.away(foe, 1, 0, centre),
      landed: (foe) => c.hitFx(status, foe, 1.5, centre),
    });
    c.later(0.5, () => whirl(elapsed + 0.5));
  };
  // Has to follow the buff: the first beat runs at once, and without her status `lasts` would stop
  // it there.
  whirl(0);
};

// Channels ------------------------------------------------------------------------------------------------

/** A pulse each second from the first on, until she moves or can pay no more. */
function channel(c: CastContext, first: number, canPay: () => boolean, pulse: () => void): void {
  const start = c.now() + first;
  let next = start;
  c.tick(() => {
    if (c.now() < start) return true;
    // Asked at every tick, not just when a pulse is due, so she stops as soon as her MP run short.
    // Before the first pulse neither moving nor a lack of MP ends it.
    if (c.wantsMove() || !canPay()) {
      c.endMove();
      return false;
    }
    if (c.now() < next) return true;
    // Counted from the planned moment and not from now, so late frames don't make the pulses
    // drift. A tick gives one pulse at most, and later ticks catch up.
    next += 1;
    pulse();
    return true;
  });
}

/** MP for each pulse. */
export const holyLightCost = (lv: number): number => 4 * lv + 4;

/** The light finds a foe at one pulse, and burns him at each later one while he stays. */
const holyLight: SkillFn = (c) => {
  const { sLv } = c;
  const cost = holyLightCost(sLv);
  const foundUntil = new WeakMap<Foe, number>();
  c.pose("holyLight3");
  sheepFreeCast(c, "holyLight");
  c.fxAt("holylight_ring", c.pos(), [270, 90, 0], true);
  c.at(0.4, () => c.pose("holyLight4", true));
  const pulse = (): void => {
    c.useMana(c.has(sharedPassives.clearMind) ? Math.floor(0.8 * cost) : cost);
    for (const foe of c.area(24, 6)) {
      // Found at 0.5, a foe is marked until 1.7; the pulse at 1.5 burns him and moves the mark to
      // 2.7. The spare 0.2 s allows for a late frame. If he misses a pulse the mark runs out, and
      // the next one only finds him again.
      const until = foundUntil.get(foe) ?? 0;
      if (until > c.now()) c.hit(foe, c.tal(12 * sLv + 12), 1, 270 + sLv);
      foundUntil.set(foe, until > c.now() ? until + 1 : c.now() + 1.2);
      c.fxAt("holylight", foe.pos);
    }
  };
  // The full cost must be there even when clearMind lowers what is taken: at level 2 she needs 12
  // MP, though 9 go.
  channel(c, 0.5, () => c.mana() >= cost, pulse);
};

/** It spares no friend. */
const lullaby: SkillFn = (c) => {
  c.pose("lullaby", true);
  greatFreeCast(c, "lullaby");
  c.fxAt("lullaby_ring", c.pos(), true);
  const pulse = (): void => {
    c.sp(c.has(sharedPassives.lightBreath) ? -2 : -3);
    c.useMana(c.has(sharedPassives.clearMind) ? 9 : 12);
    // Sleepers are passed over, so a sleep that is running is not renewed.
    for (const foe of c.area(12, 6)) if (!c.asleep(foe)) c.status(foe, "sleep", 1, c.debuff(6, foe));
    c.toAllies(12, { afflict: [["sleep", 1, 6, 0]], debuffOf: c.s.cha, unless: "sleep" });
  };
  channel(c, 0, () => c.mana() >= 12 && c.curSp() >= 3, pulse);
};

const sheepChannels = { holyLight: { secs: 6, run: holyLight }, lullaby: { secs: 9, run: lullaby } };

const hooks: RaceHookSet = {
  taken(hero, { dmg, from, reversed }) {
    const tier = passiveTier(hero, passives.thorns);
    const attacker = attackerOf(from);
    // The threshold uses 5% per tier and the answer 6%. At tier 2 an answer starts from 10 damage,
    // and 100 damage sends back 12. Reversed damage is left alone, so answers don't call forth
    // answers.
    if (attacker && !reversed && Math.floor(0.05 * tier * dmg) > 0)
      hero.effect(attacker, Math.floor(0.06 * tier * dmg));
  },
  // Each tier takes off 0.15, down to 0.4 at the fourth.
  hateMul: (hero) => 1 - 0.15 * passiveTier(hero, passives.gentle),
  timeout: (hero, anim, level) =>
    anim === "bless" ? 30 + (hero.has(passives.gospel) ? 0 : 15 * level) : null,
};

/**
 * The attacks differ only in their moment of release. Names in `skills` must agree with the
 * sheep's list in skill-keys.ts.
 */
export const SheepSkillSet: RaceSet<SkillKey<"shp">> = {
  skills: {
    sleep_cast,
    lightBind_cast,
    overHeal_cast,
    divinitySword_cast,
    divinitySpear_cast,
    divinityAxe_cast,
    bookBash,
    worldEncarta_cast: worldEncarta,
    worldEncarta,
  },
  attacks: { nAttack1: bolt(0.5), nAttack2: bolt(0.52), nAttack3: bolt(0.52) },
  channels: sheepChannels,
  hooks,
};
