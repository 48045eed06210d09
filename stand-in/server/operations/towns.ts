// Entering a town and its channels, and the figures of who is where.

import { config } from "../../../src/core/config";
import { ownValue } from "../../../src/core/read";
import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import { bagFields } from "../game/belongings";
import { channelsPerTown, isOneChannelTown, Player } from "../game/places";
import { enterPlace, leavePlay, placeFor } from "../game/presence";
import { statFields } from "../game/pushes";
import { leaveRoomUnlessAs, waitingRooms } from "../game/rooms";
import { returnToTown, settleTime } from "../missions/seats";
import { member, type Operation } from "../operation";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { bringOwnState, ownStateFields } from "../staff/own-state";
import { mustBind } from "./account";
import { enterJoinedGame } from "./games";
import { tellInvitations } from "./guild";

const { enter, channels: figures } = keys;
const refused = { [keys.reply.ret]: 0 };

/** The character goes out of its place; the reply has the announcement that the town shows. */
export const leaveForTown = member((realm, session, _params, account) => {
  returnToTown(realm, account, null);
  leavePlay(realm, session);
  if (mustBind(realm, account)) return refused;
  return { [enter.announcement]: realm.announcement };
});

export const prepareTown = member((realm, _session, _params, account) =>
  mustBind(realm, account) ? refused : {},
);

function enterTown(
  realm: Realm,
  session: Session,
  town: number,
  channel: number,
  player: Player,
): WireFields {
  returnToTown(realm, player.account, player.character);
  leavePlay(realm, session);
  leaveRoomUnlessAs(realm, player.account, player.character);
  session.player = player;
  const place = placeFor(realm, town, channel);
  enterPlace(realm, player, place);
  rememberSpot(realm, player);
  realm.after(settleTime, () => player.place === place && tellInvitations(realm, player));
  return { [enter.channel]: place.channel };
}

/** A character comes into play: in a town, or in the game that its page has joined. */
export const createPlayer = member((realm, session, params, account) => {
  const character = account.characters.find(({ cid }) => cid === params.int(keys.hero.cid));
  const id = params.int(enter.place);
  if (!character || mustBind(realm, account)) return refused;
  const motion = {
    x: params.short(keys.move.x),
    y: params.short(keys.move.y),
    z: params.short(keys.move.z),
    speed: 0,
    dirX: params.short(keys.facing.x),
    dirZ: params.short(keys.facing.z),
  };
  const wanted = params.has(enter.channel) ? params.int(enter.channel) : 0;
  if (wanted < 0) return refused;
  const player = new Player(account, character, session.hear);
  player.motion = motion;
  bringOwnState(realm, player, realm.games.get(id)?.isMatch ?? false);
  const place = ownValue(config.townTable, id)
    ? enterTown(realm, session, id, wanted, player)
    : enterJoinedGame(realm, session, id, player);
  if (!place) return refused;
  session.push(events.account, { [keys.account.recipes]: character.recipes });
  return {
    [keys.frame.actor]: player.actor,
    [keys.hero.name]: character.name,
    ...statFields(character),
    ...place,
    ...ownStateFields(player),
  };
});

/** What a restart must not lose of where somebody stood. */
export function rememberSpot(realm: Realm, { character, place, motion }: Player): void {
  if (!place?.isTown) return;
  character.last = { town: place.town, channel: place.channel, x: motion.x, y: motion.y, z: motion.z };
  realm.store.changed();
}

export const channels = member((realm, session, params) => {
  const here = session.player?.place?.isTown ? session.player.place : null;
  const asked = params.int(21, -1);
  const town = asked === -1 ? (here?.town ?? config.defaultTownId) : asked;
  const count = isOneChannelTown(town) ? 1 : channelsPerTown;
  const rows = Array.from({ length: count }, (_, i) => [i, realm.towns.size(town, i)]);
  const totals = Array.from({ length: channelsPerTown }, (_, i) => [i, realm.towns.size(null, i)]);
  const inTowns = realm.towns.size(null, null);
  return {
    [keys.reply.state]: JSON.stringify(rows),
    [figures.cap]: realm.towns.cap,
    [figures.mine]: here?.town === town ? here.channel : -1,
    [figures.online]: realm.online(),
    [figures.inMissions]: realm.inMissions(),
    [figures.inTowns]: inTowns,
    [figures.inTown]: realm.towns.size(town, null),
    [figures.totals]: JSON.stringify(totals),
    [figures.oneChannel]: Number(isOneChannelTown(town)),
  };
});

export const status: Operation = (realm, session) => {
  const here = session.player?.place ?? null;
  const towns = Object.keys(config.townTable)
    .map((town) => [Number(town), realm.towns.size(Number(town), null)] as const)
    .filter(([, players]) => players > 0)
    .sort(([, a], [, b]) => b - a);
  const inTowns = realm.towns.size(null, null);
  return {
    [keys.reply.state]: JSON.stringify({
      online: realm.online(),
      here: here?.size ?? 0,
      inTowns,
      towns,
      inMissions: realm.inMissions(),
      rooms: realm.games.size,
      lobbies: waitingRooms(realm).length,
      select: realm.online() - inTowns - realm.inMissions(),
      channel: here?.isTown ? here.channel : -1,
      now: realm.now(),
    }),
  };
};

export const readBag = member((_realm, _session, _params, account) => bagFields(account));
