// Which names characters and guilds may take, and who hears of a new one.
import { checkCharacterName, looksLikeStaffName } from "../../../src/game/rules/characters/names";
import { keys, refusals } from "../../../src/net/codes";
import type { Account, Character } from "../accounts/records";
import { isRude } from "../chat-words";
import type { Realm } from "../realm";
import { guildOf, tellGuild } from "./guilds";
import { namesFrame } from "./presence";

const refusal = refusals.createCharacter;
export const nameTaken = refusal.taken;

/** Why a name can't be given to a character, one of `refusals.createCharacter`; 0 when it can. */
export function nameRefusal(realm: Realm, name: string, account: Account): number {
  const staffOk = account.staff > 0;
  if (!staffOk && looksLikeStaffName(name)) return refusal.likeStaff;
  if (checkCharacterName(name, { staffOk }) !== null || name !== name.trim() || isRude(name))
    return refusal.name;
  return realm.store.characterNamed(name) ? nameTaken : 0;
}

export function guildNameRefusal({ store }: Realm, name: string): number {
  if (!/^[^,%@#|\p{Cc}]{1,15}$/u.test(name)) return refusal.name;
  const wanted = name.toLowerCase();
  return [...store.guilds.values()].some((guild) => guild.name.toLowerCase() === wanted) ? nameTaken : 0;
}

export function renameCharacter(realm: Realm, account: Account, character: Character, name: string): void {
  character.name = name;
  realm.store.moved();
  const player = realm.playerOf(character);
  player?.place?.tell(namesFrame(player, { [keys.player.name]: name }), player);
  const guild = guildOf(realm, account);
  if (guild) tellGuild(realm, guild);
}
