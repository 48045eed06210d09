// Coming into a place and leaving it, and what the others there are told of it.
import { typed } from "../../src/net/wire";
import { eventFrame } from "./frames";
import { type LineName, lineText } from "./lines";
import { type Frame, isOneChannelTown, type Place, type Player } from "./places";
import type { Realm } from "./realm";
import type { Session } from "./session";
import { expireTicket } from "./tickets";

/** By then a newcomer has the models to play a pose on. */
const poseDelay = 5000;

/** The look that others see: fashion only while it is shown. */
export const shownFashion = ({ character }: Player): string =>
  character.fashionShow ? character.fashion : "";

function playerFrame(player: Player): Frame {
  const { account, character, actor, motion } = player;
  return eventFrame(
    66,
    {
      9: actor,
      72: character.name,
      73: character.race,
      74: character.skin,
      76: character.level,
      81: account.uid,
      82: account.display,
      83: "none",
      116: character.equipment,
      122: typed.short(motion.x),
      123: typed.short(motion.y),
      124: typed.short(motion.z),
      126: typed.short(motion.dirX),
      128: typed.short(motion.dirZ),
      160: character.pet,
      161: player.mount,
      166: shownFashion(player),
      174: Number(player.hidden),
      175: 0,
    },
    { 9: actor },
  );
}

/** Both sides hear of each other; latecomers also of who sits, dances or keeps a stall. */
export function enterPlace(realm: Realm, player: Player, place: Place): void {
  place.enter(player);
  const { actor } = player;
  for (const other of place.players.values()) if (other !== player) player.hear(playerFrame(other));
  place.tell(playerFrame(player), player);
  const posed = [...place.players.values()].filter((other) => other.pose && other !== player);
  if (posed.length === 0) return;
  realm.after(poseDelay, () => {
    if (place.players.get(actor) !== player) return;
    for (const other of posed) if (other.pose && other.place === place) player.hear(other.pose);
  });
}

export function leavePlace(player: Player): void {
  const { place, actor } = player;
  if (!place) return;
  place.leave(player);
  place.tell(eventFrame(62, {}, { 9: actor }));
}

/** The character of a socket goes out of play. */
export function leavePlay(realm: Realm, session: Session): void {
  const { player } = session;
  if (!player) return;
  leavePlace(player);
  session.player = null;
  player.account.seen = realm.now();
  realm.store.changed();
}

/** Nobody is logged in on the socket any more. */
export function endSession(realm: Realm, session: Session): void {
  leavePlay(realm, session);
  expireTicket(realm, session);
  session.account = null;
}

/** Tells why and closes the socket; the page then stays on its log-in screen instead of coming back by itself. */
export function sendAway(realm: Realm, session: Session, why: string, line: LineName, due = 0): void {
  const text = lineText(line, session.account?.language ?? "th");
  session.push(198, { 150: why, 151: due, 152: text });
  endSession(realm, session);
  session.socket.close();
}

/** The place of a town that a newcomer gets: the wanted channel when it has room. */
export function placeFor(realm: Realm, town: number, channel: number | null): Place {
  return realm.towns.withRoom(town, isOneChannelTown(town) ? 0 : (channel ?? 0));
}
