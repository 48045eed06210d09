// Shows the played character wherever the page shows it, and works out how fast it runs.

import { ownValue } from "../../../core/read";
import { eachStat, restSp, runSpeedAndWeight, totalStats } from "../../rules/characters/characters";
import { expForLevel, levelCap } from "../../rules/characters/levels";
import { raceRow } from "../../rules/characters/races";
import { splitCodes } from "../../rules/items/items";
import type { Client } from "../client";

const fullSp = 100;

/** Metres a second on foot, once the character's gear and bag are known. */
export let townRunSpeed: number | null = null;

export function refreshCharacterViews({ session, hud, game }: Client): void {
  const { ch, data, bag } = game;
  if (!ch || !data) return;
  const { race, skills, equipment, pet, level, exp } = ch;
  const stats = totalStats(
    session.stats ?? eachStat(() => 10),
    equipment,
    data.items,
    skills,
    race,
    bag,
    pet,
  );
  const weights = splitCodes(equipment).map((code) => ownValue(data.items, code)?.weight ?? 0);
  townRunSpeed = runSpeedAndWeight(raceRow(race).name, stats.agi, skills, weights, bag.length).run;
  const hp = 10 * stats.vit;
  const mp = 3 * stats.mag;
  hud.setVitals({ hp, maxHp: hp, mp, maxMp: mp, sp: restSp(stats), maxSp: fullSp });
  hud.setExp(exp, level >= levelCap ? 0 : expForLevel(level));
}
