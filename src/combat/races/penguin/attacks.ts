// The penguin's normal attack: a shard of ice that may come in threes, and chills whom it strikes.
import type { Vector3 } from "three";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { flyBolt } from "../bolts";
import { hitAt, lives, luckRoll, passiveTier, randInt, strike } from "../common";
import { turnDir } from "./casting";
import { passives } from "./passives";

/** Its shots stand in the air and wait for a foe, and strike a quarter less. */
const orbStaff = "w_pgn59";
const orb = { speed: 0, life: 12, reach: 3, r: 3, floats: true };
const shard = { speed: 14, life: 1.4, reach: 0.35 };

function chill(c: CastContext, foe: Foe): void {
  const tier = passiveTier(c, passives.chill);
  if (tier === 0) return;
  const bites = luckRoll(c, 4 * tier + 4);
  c.status(foe, bites ? "frost" : "ice", tier, c.debuff(bites ? 2 : 3, foe));
  c.say(bites ? "Frost Bite!" : "Ice!");
}

function shoot(c: CastContext, fx: string, from: Vector3, dir: Vector3): void {
  const waits = c.weapon === orbStaff;
  const whole = Math.floor(0.5 * c.s.atk);
  flyBolt(c, {
    ...(waits ? orb : shard),
    race: "pgn",
    fx,
    hitFx: "nAttack",
    from,
    dir,
    onFoe: (foe, heading) =>
      strike(c, [foe], {
        dmg: c.crit(waits ? Math.floor(0.75 * whole) : whole),
        ko: 1,
        code: 1,
        force: heading.multiplyScalar(0.3),
        procs: true,
        sp: 1,
        landed: () => chill(c, foe),
      }),
  });
}

const step =
  (time: number, spreadChance: number): SkillFn =>
  (c) => {
    const origin = c.pos().clone();
    const aim = c.aimAt(c.target).sub(origin);
    if (aim.length() < 2) aim.setY(0).setLength(4).setY(1);
    if (!lives(c.target)) aim.y -= 0.25;
    c.at(hitAt(c, 0, time), () => {
      const offset = c.local(0, 0.75, 0.5);
      const from = origin.add(offset);
      const dir = aim.sub(offset);
      // Unlike other rolls, this one succeeds on the chance itself too.
      if (c.has(passives.spreadShot) && randInt(c, 100) <= c.lck(spreadChance))
        for (const side of [-1, 0, 1])
          shoot(c, "spreadShot_fire", c.local(0.3 * side, 0, 0).add(from), turnDir(dir, 15 * side, 0));
      else shoot(c, "nAttack_fire", from, dir);
    });
  };

export const penguinAttacks: Readonly<Record<string, SkillFn>> = {
  nAttack1: step(0.3, 20),
  nAttack2: step(0.32, 20),
  nAttack3: step(0.32, 40),
};
