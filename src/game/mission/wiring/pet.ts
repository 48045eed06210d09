// Gives the player's pet what its abilities act through.
import type { Vector3 } from "three";
import { PetAbilityDriver, type PetAlly } from "../../../combat/actions/pets/driver";
import { hitKinds } from "../../../combat/bodies";
import { whole } from "../api/amounts";
import type { Run } from "../run";

function alliesNear({ mates, sides, hits, buffs }: Run, point: Readonly<Vector3>, radius: number): PetAlly[] {
  const { summons } = buffs;
  const players = mates.all.filter(
    (mate) => !mate.ko && sides.isAlly(mate) && mate.pos.distanceTo(point) < radius,
  );
  return [
    ...players.map((mate) => ({
      pos: mate.pos,
      hurt: (damage: number) => hits.sendPlayerHit(mate, whole(damage, 1), { kind: hitKinds.effect }),
    })),
    ...summons.summonsNear(point, radius).map((summon) => ({
      pos: summon.pos,
      hurt: (damage: number) => summons.hurtSummon(summon, whole(damage, 1)),
    })),
  ];
}

export function wirePetAbilities(run: Run): void {
  const { pet, effects, buffs, me, hits } = run;
  run.petAbilities = new PetAbilityDriver({
    pet,
    effects,
    me,
    owner: run.player,
    support: buffs,
    chat: run.options.chat,
    getMonsters: () => run.monsters,
    hit(monster, damage, ko) {
      if (!monster.dead) hits.sendMonsterHit(monster, whole(damage, 1), { ko });
    },
    lck: () => run.form.stats().lck,
    addMana: (amount) => run.purse.addMana(amount),
    allies: (point, radius) => alliesNear(run, point, radius),
  });
}
