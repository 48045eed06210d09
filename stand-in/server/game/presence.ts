// Coming into a place and leaving it, and what the others there are told of it.
import { events, keys } from "../../../src/net/codes";
import { typed, type WireFields } from "../../../src/net/wire";
import { expireTicket } from "../accounts/tickets";
import { eventFrame } from "../frames";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { type LineName, lineText } from "../texts";
import { guildTag } from "./guilds";
import { type Frame, isOneChannelTown, type Place, type Player } from "./places";
import { keepSeat } from "./rooms";
import { setStall } from "./stalls";

const known = keys.player;

/** By then a newcomer has the models to play a pose on. */
const poseDelay = 5000;

/** The look that others see: fashion only while it is shown. */
export const shownFashion = ({ character }: Player): string =>
  character.fashionShow ? character.fashion : "";

/** The staff rank that shows over the head; 0 for none. */
export const badgeOf = ({ account, character }: Player): number => (character.badge ? account.staff : 0);

export function playerFrame(realm: Realm, player: Player): Frame {
  const { account, character, actor, motion } = player;
  return eventFrame(
    events.player,
    {
      [keys.frame.actor]: actor,
      [known.uid]: account.uid,
      [known.name]: character.name,
      [known.displayName]: account.display,
      [known.guild]: guildTag(realm, account),
      [known.level]: character.level,
      [known.race]: character.race,
      [known.skin]: character.skin,
      [known.equipment]: character.equipment,
      [known.fashion]: shownFashion(player),
      [known.pet]: character.pet,
      [known.mount]: player.mount,
      [known.hidden]: Number(player.hidden),
      [known.badge]: badgeOf(player),
      ...(player.hp !== null && { [known.hp]: player.hp }),
      [keys.move.x]: typed.short(motion.x),
      [keys.move.y]: typed.short(motion.y),
      [keys.move.z]: typed.short(motion.z),
      [keys.move.directionX]: typed.short(motion.dirX),
      [keys.move.directionZ]: typed.short(motion.dirZ),
    },
    actor,
  );
}

/** Whether a character can be seen, and those of its names that have changed. */
export const namesFrame = (player: Player, changed: WireFields = {}): Frame =>
  eventFrame(
    events.names,
    { ...changed, [known.hidden]: Number(player.hidden), [known.badge]: badgeOf(player) },
    player.actor,
  );

/** Both sides hear of each other; latecomers also of who sits, dances or keeps a stall. */
export function enterPlace(realm: Realm, player: Player, place: Place): void {
  place.enter(player);
  const { actor } = player;
  for (const other of place.players.values()) if (other !== player) player.hear(playerFrame(realm, other));
  place.tell(playerFrame(realm, player), player);
  for (const other of place.players.values())
    if (other !== player)
      poseLater(realm, other, (pose) => place.players.get(actor) === player && player.hear(pose));
}

function poseLater(realm: Realm, player: Player, tell: (pose: Frame) => void): void {
  const { place, pose } = player;
  if (pose) realm.after(poseDelay, () => player.place === place && player.pose && tell(player.pose));
}

export function leavePlace(player: Player): void {
  player.cast = null;
  const { place, actor } = player;
  if (!place) return;
  setStall(player, null);
  place.leave(player);
  place.tell(eventFrame(events.gone, {}, actor));
}

/**
 * A new skin or guild: others in a town learn of it only by a player who goes and comes again. In a mission his mates
 * would take him for somebody who has left, and lose what he wears and what he leads.
 */
export function showAnew(realm: Realm, player: Player): void {
  const { place, actor } = player;
  if (!place?.isTown) return;
  place.tell(eventFrame(events.gone, {}, actor), player);
  place.tell(playerFrame(realm, player), player);
  poseLater(realm, player, (pose) => place.tell(pose, player));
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
  if (session.account) keepSeat(realm, session.account);
  expireTicket(realm, session);
  session.account = null;
}

/** Tells why and closes the socket; the page then stays on its log-in screen instead of coming back by itself. */
export function sendAway(realm: Realm, session: Session, why: string, line: LineName, due = 0): void {
  const text = lineText(line, session.account?.language ?? "th");
  const { logout } = keys;
  session.push(events.logout, { [logout.why]: why, [logout.due]: due, [logout.line]: text });
  endSession(realm, session);
  session.socket.close();
}

/** The place of a town that a newcomer gets: the wanted channel when it has room. */
export const placeFor = (realm: Realm, town: number, channel: number): Place =>
  realm.towns.withRoom(town, isOneChannelTown(town) ? 0 : channel);
