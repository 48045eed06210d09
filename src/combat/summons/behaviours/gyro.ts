// The mole's gun on a stand: it turns to any foe in reach and shoots through all who stand in that line.
import { pick } from "../../../core/random";
import { inDisc } from "../../space/shapes";
import type { Behaviour, SummonCore } from "../core";
import type { Summon } from "../summon";

/** Seconds for which it stays out after it has seen a foe. */
const watchSeconds = 6;

export function gyroBehaviour(core: SummonCore, gun: Summon): Behaviour {
  const { pos, life, record } = gun;
  const reach = 8 + 4 * gun.lv;
  let lookAt = gun.born + 2;
  let seenUntil = gun.born + 3;
  let hidden = false;

  function playThenRest(clip: string, seconds: number): void {
    gun.replay(clip);
    life.later(seconds, () => hidden || gun.play("root"));
  }

  function shoot(): void {
    const damage = Math.max(1, gun.stats.atk + (gun.synchro?.add ?? 0));
    for (const monster of core.getMonsters()?.rect(pos, gun.yaw, 0.2, 0.5, reach, 2) ?? [])
      core.hurtMonster(monster, damage, { ko: 1, by: record });
    for (const mate of core.rectPlayers(pos, gun.yaw, 0.2, 0.5, reach, 2))
      core.hitPlayer(mate, damage, 1, null);
  }

  return (_dt, now) => {
    const world = core.getMonsters();
    if (core.fallen()) return core.remove(gun);
    if (now < lookAt || !world) return;
    lookAt = now + 1;
    const targets = [
      ...world.around(pos, reach).filter(({ friendly }) => !friendly),
      ...core.foePlayers().filter((mate) => inDisc(mate.pos, pos, reach)),
    ];
    if (targets.length === 0) {
      if (hidden || !gun.spec.hide || now <= seenUntil) return;
      hidden = true;
      gun.play("hide", true);
      return;
    }
    seenUntil = now + watchSeconds;
    if (hidden) {
      hidden = false;
      playThenRest("create", 1);
      return;
    }
    lookAt = now + 2;
    gun.face(pick(targets, core.random).pos);
    playThenRest("fire", 0.7);
    life.later(0.1, shoot);
  };
}
