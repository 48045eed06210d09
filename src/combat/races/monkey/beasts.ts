// The great moves that the monkey asks of his phoenix and his gadina. Their blows are the beast's, not his.
import { numberOr } from "../../../core/read";
import { isMonster, type MonsterRecord } from "../../bodies";
import type { CastContext, Foe, Force, SkillFn } from "../../hero-api";
import { baseDamage, hitDamage, talentScaled } from "../../rules/formulas";
import { isDead, laterHere } from "../common";

/**
 * Deals one blow in the beast's name and gives what summonBlow returns, or 0 for a dead foe.
 * planetSlam shows its hit only when that is above 0.
 */
function summonStrike(
  c: CastContext,
  beast: MonsterRecord,
  foe: Foe,
  dmg: number,
  ko: number,
  force: Force,
): number {
  if (isDead(foe)) return 0;
  // Against a monster both sides' stats count. Other foes go through baseDamage, where the amount
  // is first rounded down and kept at 1 or more.
  const amount = isMonster(foe)
    ? hitDamage(dmg, beast.stats, c.statsOf(foe), c.random)
    : baseDamage(Math.max(1, Math.floor(dmg)), beast.stats.lck, 1, c.random);
  return c.summonBlow(foe, amount, ko, force, beast);
}

/** Gives the beast when it has begun the move. */
function order(c: CastContext, kind: string, move: string, title: string): MonsterRecord | null {
  // No summon at all gets the same message as one of the wrong kind or level. A dead beast is
  // passed over without a word. The beast is returned only when summonMove has accepted the move,
  // so callers may go on without asking again.
  const summon = c.ownSummon();
  if (summon?.model !== `${kind}4`) c.say(`${title} can only be used with ${kind}4`);
  else if (!summon.m || summon.m.dead) return null;
  else if (c.summonMove(move)) return summon.m;
  else c.say(`${kind} is not ready`);
  return null;
}

/** What the beast gains from its master's own power, by the level of a passive. */
const lent = (level: number, power: number): number =>
  level > 0 ? Math.floor(((level + 1) * power) / 10) : 0;

function crimsonBolt(c: CastContext, phoenix: MonsterRecord, victim: Foe, intense: number): void {
  const centre = c.center(victim);
  const dir = centre.clone().sub(phoenix.pos);
  // Taking 20 off the height makes the bolt fall steeply, however level the phoenix and its victim
  // are.
  dir.setY(dir.y - 20).normalize();
  // Twelve metres back along the path, so at 16 m/s the bolt reaches the victim's old centre after
  // 0.75 s. It does not follow him.
  const from = centre.addScaledVector(dir, -12);
  // The look is aimed before the flight is set up, because multiplyScalar below lengthens dir
  // itself.
  const look = c.carryFx("mon:Phoenix", "fireball_fire", from);
  look.aim(dir);
  c.fly({
    from,
    vel: dir.multiplyScalar(16),
    life: 2,
    onMove: (pos) => look.pos.copy(pos),
    onEnd: () => look.end(),
    // Damage is dealt only where the bolt meets the ground, to everyone within 5 m. Foes who stand
    // close together can be hit by each other's bolts.
    onGround(point) {
      const { tal, mag, lck } = phoenix.stats;
      void c.fxOf("mon:Phoenix", "skyCrimson_hit", point);
      for (const foe of c.area(5, 3, point)) {
        // The beast's own talent damage comes first, then a part of the master's: at passive level
        // 2 and a power of 50 that is 3 * 50 / 10 = 15. At level 0 nothing is added.
        const dmg = talentScaled(40, tal ?? mag ?? 0, lck, c.random) + lent(intense, c.tal(40));
        summonStrike(c, phoenix, foe, dmg, 1, c.away3(foe, 0.5, point));
      }
    },
  });
}

export const skyCrimson: SkillFn = (c) =>
  c.at(0.3, () => {
    const phoenix = order(c, "Phoenix", "skyCrimson", "SkyCrimson");
    if (!phoenix) return;
    // Read when the order is given, while foes are looked up round the phoenix only 3 s later, if
    // it still lives.
    const intense = numberOr(phoenix.summon?.["mIntenseFireLv"]);
    laterHere(c, 2, () => c.ramp("crimsonRamp", "none", [0, 0.5, 0.5, 0.5]));
    laterHere(c, 3, () => {
      if (!phoenix.dead) for (const foe of c.area(24, 6, phoenix.pos)) crimsonBolt(c, phoenix, foe, intense);
    });
  });

/** It crushes those near it, and drags the others in. */
function planetSlam(c: CastContext, gadina: MonsterRecord, sword: number): void {
  const { pos } = gadina;
  // With sword at 1 and a master's attack of 200, the beast gains 40.
  const dmg = gadina.stats.atk + lent(sword, c.s.atk);
  // Taken before the first blow, as the blows move foes. The outer ring skips this list, so one
  // slam either crushes a foe or drags him, never both. A negative force pulls towards the beast.
  const near = c.area(5, 3, pos);
  for (const foe of near)
    if (summonStrike(c, gadina, foe, dmg, 10, c.away3(foe, -1, pos)) > 0)
      void c.fxOf("mon:Gadina", "nAttack_hit4", foe.pos.clone().setY(pos.y + 1));
  for (const foe of c.area(12, 3, pos))
    if (!near.includes(foe)) summonStrike(c, gadina, foe, 5, 5, c.away3(foe, -2, pos));
}

export const planetBreaker: SkillFn = (c) =>
  c.at(0.3, () => {
    const gadina = order(c, "Gadina", "planetBreaker", "Planet Breaker");
    if (!gadina) return;
    // Each of the three slams asks again whether the beast lives, so its death cancels those still
    // to come.
    const sword = numberOr(gadina.summon?.["mSwordLv"]);
    for (const time of [0.8, 1.1, 1.4]) laterHere(c, time, () => gadina.dead || planetSlam(c, gadina, sword));
  });
