// Pets grow with the missions that they are taken along on, each kind by itself.
import { ownValue } from "../../../src/core/read";
import { events, keys } from "../../../src/net/codes";
import type { Character } from "../accounts/records";
import type { Session } from "../session";

/** The exp that leads out of level 1, 2 and so on. */
const table = [100, 250, 500, 900, 1500, 2400, 3600, 5200, 7500];
const max = table.length + 1;
export const highestPetLevel = max;
/** Per cent: of its hero's exp that a pet gains, and more exp and Gil for each of its levels above the first. */
const share = 20;
const per = 1;

/** What the item mall says about pets. */
export const petFacts = { clearPct: share, maxLv: max, bonusPct: per };

const stemOf = (code: string): string => code.replace(/\d+$/, "");

const growthOf = ({ pet, petLevels }: Character): readonly [lv: number, exp: number] =>
  ownValue(petLevels, stemOf(pet)) ?? [1, 0];

export function petRecordText(character: Character): string {
  const { pet: code, petLevels: kinds } = character;
  const [lv, exp] = growthOf(character);
  return JSON.stringify({ max, kinds, code, lv, exp, table, next: table[lv - 1] ?? 0, per, share });
}

export function pushPets(session: Session): void {
  const character = session.player?.character;
  if (character) session.push(events.petLevels, { [keys.reply.state]: petRecordText(character) });
}

/** Of the pet that is out. */
export function setPetLevel(character: Character, lv: number): void {
  character.petLevels[stemOf(character.pet)] = [lv, 0];
}

/** A mission's exp or Gil with what the pet that is out adds to it. */
export const withPetBonus = (character: Character, amount: number): number =>
  Math.floor((amount * (100 + per * (growthOf(character)[0] - 1))) / 100);

/** Gives the pet that is out its share of a mission's exp. False when that changes nothing. */
export function feedPet(character: Character, missionExp: number): boolean {
  const gained = Math.floor((missionExp * share) / 100);
  let [lv, exp] = growthOf(character);
  if (!character.pet || gained <= 0 || lv >= max) return false;
  exp += gained;
  for (let next = table[lv - 1]; next !== undefined && exp >= next; next = table[lv - 1]) {
    exp -= next;
    lv++;
  }
  character.petLevels[stemOf(character.pet)] = [lv, lv < max ? exp : 0];
  return true;
}
