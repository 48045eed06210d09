// What the staff and testers can switch on for themselves, and what that costs them in a mission.
import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account } from "../accounts/records";
import type { Player } from "../game/places";
import { badgeOf, namesFrame } from "../game/presence";
import { pushHero } from "../game/pushes";
import { gameOf } from "../missions/game";
import type { Realm } from "../realm";
import type { Session } from "../session";

export interface OwnState {
  hidden: boolean;
  badge: boolean;
  god: boolean;
  mighty: boolean;
}

/** Rights belong to the account, never to a name. */
export const hasTools = ({ staff, tester }: Account): boolean => staff > 0 || tester;

export const ownStateOf = ({ hidden, character: { badge, god }, account }: Player) => ({
  hidden,
  badge,
  god,
  rank: account.staff,
});

/** Whoever has had an edge in a mission, however briefly, is paid nothing for it. */
export function noteEdge(player: Player): void {
  const seat = gameOf(player)?.seat;
  if (seat && (player.hidden || player.character.god || player.character.mighty)) seat.isUnpaid = true;
}

/** False when a match forbids it. */
export function switchOwnState(
  realm: Realm,
  session: Session,
  player: Player,
  change: Partial<OwnState>,
): boolean {
  const { hidden = player.hidden, ...kept } = change;
  const { character } = player;
  if (gameOf(player)?.game.isMatch && (change.hidden || change.god || change.mighty)) return false;
  player.hidden = hidden;
  if (hidden) realm.unseen.add(player.account);
  else realm.unseen.delete(player.account);
  Object.assign(character, kept);
  noteEdge(player);
  realm.store.changed();
  if ("mighty" in change) pushHero(session);
  session.push(events.hero, { [keys.hero.cid]: character.cid, [keys.hero.god]: Number(character.god) });
  player.place?.tell(namesFrame(player), player);
  return true;
}

/** Before a character comes into play. What his rights or a match don't allow is switched off. */
export function bringOwnState(realm: Realm, player: Player, isMatch: boolean): void {
  const { account, character } = player;
  if (isMatch || account.staff === 0) realm.unseen.delete(account);
  if (isMatch || !hasTools(account)) character.god = character.mighty = false;
  player.hidden = realm.unseen.has(account);
}

/** What the reply to an entry tells of it. */
export const ownStateFields = (player: Player): WireFields =>
  hasTools(player.account)
    ? {
        [keys.enter.hidden]: Number(player.hidden),
        [keys.enter.badge]: badgeOf(player),
        [keys.enter.staffRank]: player.account.staff,
        [keys.enter.god]: Number(player.character.god),
      }
    : {};
