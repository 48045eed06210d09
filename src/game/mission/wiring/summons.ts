// Gives the summons the player's hands and the party's looks.
import type { BuffRuntime, BuffRuntimeOptions } from "../../../combat/buffs/types";
import { createSummons } from "../../../combat/summons/summons";
import type { Summons } from "../../../combat/summons/types";
import { buildHeroFromLook } from "../../../world/heroes/heroes";
import { raceCode } from "../../rules/characters/races";
import { shownFashion } from "../../rules/items/looks";
import type { Run } from "../run";

const plainSkin = 100;

export function wireSummons(run: Run, buffs: BuffRuntime, shared: BuffRuntimeOptions): Summons {
  const { assets } = run.options;
  const plainHero = (race: string) => buildHeroFromLook(assets, race, "", plainSkin);
  return createSummons({
    ...shared,
    assets,
    buffs,
    eye: run.options.engine.camera.position,
    makeHero(race) {
      const { character } = run.form;
      if (raceCode(character.race) !== race) return plainHero(race);
      return buildHeroFromLook(assets, race, character.equipment, character.skin, shownFashion(character));
    },
    ghostHero(actor, race) {
      const mate = run.mates.byActor.get(actor);
      if (!mate || raceCode(mate.race) !== race) return plainHero(race);
      return buildHeroFromLook(
        assets,
        race,
        mate.look,
        (mate.hero ?? mate.avatar)?.skin ?? plainSkin,
        mate.fashion,
      );
    },
    hurtMonster: (...hit) => run.hits.hurtMonster(...hit),
    putStatus: (...status) => void run.statuses.put(...status),
    // Foes who are knocked down are struck too.
    foePlayers: () => run.foes.foePlayers(Number.POSITIVE_INFINITY, false, true),
    rectPlayers: (...shape) => run.foes.rectPlayers(...shape, true),
    hitPlayer: (mate, damage, ko, push) => run.hits.sendPlayerHit(mate, damage, { push, ko }),
    lob: (spec) => run.api.lob(spec),
    pointFx: (name, point) => run.api.hitFx(name, point, 0, point),
  });
}
