// The whale's knights: they keep a formation round him, and all strike together.
import { Vector3 } from "three";
import { turnBetween } from "../../../world/space";
import { localOffset } from "../../space/directions";
import type { Behaviour, SummonCore } from "../core";
import type { Summon } from "../summon";

/** To the player's right, and ahead of him. */
// biome-ignore format: a table
const slots = [[1.6, 1.6], [-1.6, 1.6], [1.6, -1.6], [-1.6, -1.6], [2.2, 0], [-2.2, 0]] as const;
const attackBeat = 3;
const place = new Vector3();

export function knightBehaviour(core: SummonCore, knight: Summon): Behaviour {
  const { player } = core;
  const [right, ahead] = slots[knight.index % slots.length];
  return (dt, now) => {
    if (knight.dying !== null) {
      if (now > knight.dying) core.remove(knight);
    } else if (now > knight.until || core.fallen()) {
      knight.dying = now + 1;
      knight.play("unsummon", true);
    } else if (now >= knight.busyUntil) {
      const share = Math.min(1, 4 * dt);
      knight.pos.lerp(localOffset(right, 0, ahead, player.yaw, place).add(player.pos), share);
      knight.record.yaw += turnBetween(knight.yaw, player.yaw) * share;
      knight.play("root");
    }
  };
}

/** Gives what runs each frame, before the knights' own steps. */
export function knightAttack(core: SummonCore): (now: number) => void {
  const { me, player } = core;
  let due: number | null = null;
  let time = 0;
  const serves = ({ spec, dying, until }: Summon): boolean =>
    !!spec.knight && dying === null && time <= until;

  return (now) => {
    time = now;
    due = core.all.some(serves) ? (due ?? now + attackBeat) : null;
    if (due === null || now < due || core.command() !== "none" || core.charging() || me.ko) return;
    due = now + attackBeat;
    const foe = core.getMonsters()?.around(player.pos, 8)[0];
    if (!foe) return;
    for (const knight of core.all.filter(serves)) {
      knight.face(foe.pos);
      knight.playFor("nAttack", 1);
      knight.life.later(0.5, () => {
        if (me.ko || foe.dead || core.getMonsters()?.byActor.get(foe.nr) !== foe) return;
        core.hurtMonster(foe, Math.floor(0.2 * core.buffs.stats().atk + 10 * knight.lv), { ko: 1 });
        me.setSp(me.sp + 1);
      });
    }
  };
}
