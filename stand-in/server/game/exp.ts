// How a character gains experience and levels.
import { expForLevel, levelCap } from "../../../src/game/rules/characters/levels";
import { events, keys } from "../../../src/net/codes";
import { byteMap, encodeEvent } from "../../../src/net/wire";
import type { Character } from "../accounts/records";
import { eventFrame } from "../frames";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { pushHero } from "./pushes";

/** Counts it without a word to anybody; gives the exp that was left over at each level reached. */
export function addExp(character: Character, amount: number): number[] {
  const leftOver: number[] = [];
  if (character.level < levelCap) character.exp += amount;
  while (character.level < levelCap && character.exp >= expForLevel(character.level)) {
    character.exp -= expForLevel(character.level++);
    if (character.level === levelCap) character.exp = 0;
    leftOver.push(character.exp);
  }
  return leftOver;
}

/** The client shows each new level; what `addExp` gives says how many there were. */
export function tellLevels({ player }: Session, leftOver: readonly number[]): void {
  for (const left of leftOver)
    player?.place?.tell(eventFrame(events.levelUp, { [keys.exp.left]: left }, player.actor));
}

/** Exp of a kill, an item or a prize: the client adds it by itself. */
export function gainExp(realm: Realm, session: Session, amount: number): void {
  const { player } = session;
  if (!player || amount <= 0) return;
  const levels = addExp(player.character, amount);
  realm.store.changed();
  // Clients look for the amount in both places.
  const gained = { [keys.exp.gained]: amount };
  session.hear(encodeEvent(events.exp, { ...gained, [keys.frame.payload]: byteMap(gained) }));
  tellLevels(session, levels);
  if (levels.length > 0) pushHero(session);
}
