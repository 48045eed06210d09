// The mole's platform: now and then it fires eight missiles, which come down on the foes round him.
import { Vector3 } from "three";
import { pick } from "../../../core/random";
import { isMonster, type Mate, type MonsterRecord } from "../../bodies";
import { talentScaled } from "../../rules/formulas";
import { flatDirectionTo, localOffset, yawTurn } from "../../space/directions";
import { inArea, inBand, playerRadius } from "../../space/shapes";
import type { Behaviour, SummonCore } from "../core";
import type { Summon } from "../summon";
import type { SummonSpec } from "../types";

/** To the side and up, in the order of firing. */
// biome-ignore format: a table
const firePoints = [[-0.6, 2.7], [0.2, 2.2], [0.6, 2.2], [-0.2, 2.2], [0.2, 2.7], [-0.6, 2.2], [-0.2, 2.7], [0.6, 2.7]] as const;
const searchHeight = 10;

function impact(core: SummonCore, at: Vector3): void {
  const { tal, lck } = core.buffs.stats();
  const damage = Math.max(1, Math.round(talentScaled(50, tal, lck, core.random) * core.buffs.out.mult()));
  const push = ({ pos }: Mate | MonsterRecord) => flatDirectionTo(at, pos, 0).multiplyScalar(0.5);
  core.pointFx("warMissile", at);
  for (const monster of core.getMonsters()?.near(at, 1) ?? [])
    if (inBand(monster.pos.y, at.y, 1)) core.hurtMonster(monster, damage, { ko: 3, push: push(monster) });
  for (const mate of core.foePlayers())
    if (inArea(mate.pos, at, 1, 1, playerRadius)) core.hitPlayer(mate, damage, 3, push(mate));
}

function dropMissile(core: SummonCore, platform: Summon, target: Mate | MonsterRecord): void {
  if (isMonster(target) ? target.dead : target.ko) return;
  const { random } = core;
  // A point in a ball of 2 m, seen from above.
  const radius = 2 * Math.cbrt(random());
  const turn = 2 * Math.PI * random();
  const along = 2 * random() - 1;
  const aside = Math.sqrt(1 - along * along) * Math.cos(turn);
  const aim = new Vector3(radius * aside, 0, radius * along).add(target.pos);
  const heading = flatDirectionTo(platform.pos, aim, platform.yaw).setY(-1);
  const burst = (at: Vector3): void => impact(core, at);
  core.lob({
    fx: "warMissile",
    from: aim.addScaledVector(heading, -6),
    vel: heading.setLength(12),
    gravity: false,
    life: 12,
    home: target,
    onHit: burst,
    onEnd: burst,
  });
}

export function volleyBehaviour(
  core: SummonCore,
  platform: Summon,
  { first, every, range }: NonNullable<SummonSpec["volley"]>,
): Behaviour {
  const { pos } = core.player;
  let lookAt = platform.born;
  let fireAt = platform.born + first;

  return (_dt, now) => {
    const world = core.getMonsters();
    if (core.fallen() || platform.hp <= 0) return core.remove(platform);
    if (now < lookAt || !world) return;
    lookAt = now + 6;
    if (now < fireAt) return;
    const targets = [
      ...world.around(pos, range).filter((foe) => !foe.friendly && inBand(foe.pos.y, pos.y, searchHeight)),
      ...core.foePlayers().filter((mate) => inArea(mate.pos, pos, range, searchHeight, playerRadius)),
    ];
    if (targets.length === 0) return;
    fireAt = now + every;
    lookAt = now + 11;
    firePoints.forEach(([x, y], i) => {
      platform.life.later(0.15 * i, () => {
        const muzzle = localOffset(x, y, 0, platform.yaw).add(platform.pos);
        void core.effects?.spawn("mol", "warCapital_fire", muzzle, yawTurn(platform.yaw));
      });
      platform.life.later(3 + 0.25 * i, () => dropMissile(core, platform, pick(targets, core.random)));
    });
  };
}
