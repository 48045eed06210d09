// What a character makes of its levels: skills, the command bar and stat points.
import { canRaiseStat, hotbarLength, mostSkills } from "../../../src/game/rules/characters/characters";
import { keys } from "../../../src/net/codes";
import type { Player } from "../game/places";
import { pushHero, pushSkills } from "../game/pushes";
import { maySkills, mergeHotbar } from "../game/skills";
import { inPlay } from "../operation";
import type { Params } from "../params";
import type { Realm } from "../realm";
import type { Session } from "../session";

const { hero } = keys;

export const saveSkills = inPlay((realm, session, params, { character }) => {
  const skills = params.ints(hero.skills, mostSkills).filter((id) => id !== 0);
  const hotbar = params.ints(hero.hotbar, hotbarLength);
  const same = skills.join() === character.skills.join();
  if (same || maySkills(realm.tables.skills[character.race] ?? {}, skills, character.level))
    character.skills = skills;
  else pushSkills(session, character);
  character.hotbar = mergeHotbar(character, hotbar);
  realm.store.changed();
  return undefined;
});

/** One point into one stat. The client has counted it already, so it hears the truth also when refused. */
export function raiseStat(realm: Realm, session: Session, params: Params, { character }: Player): void {
  const stat = params.int(keys.statUp.stat);
  if (stat >= 0 && stat < 8 && canRaiseStat(character.level, character.spent, stat)) {
    character.spent[stat] = (character.spent[stat] ?? 0) + 1;
    realm.store.changed();
  }
  pushHero(session);
}
