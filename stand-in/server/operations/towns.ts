// Entering a town and its channels, and the figures of who is where.
import { config } from "../../../src/core/config";
import { ownValue } from "../../../src/core/read";
import { printBag } from "../../../src/game/rules/items";
import { member, type Operation } from "../operation";
import { channelsPerTown, isOneChannelTown, Player } from "../places";
import { enterPlace, leavePlay, placeFor } from "../presence";
import { statFields } from "../pushes";
import type { Realm } from "../realm";
import { mustBind } from "./account";

/** The character goes out of its place; the reply has the announcement that the town shows. */
export const leaveForTown = member((realm, session, _params, account) => {
  leavePlay(realm, session);
  if (mustBind(realm, account)) return { 31: 0 };
  return { 32: realm.announcement };
});

export const prepareTown = member(() => ({}));

export const enterTown = member((realm, session, params, account) => {
  const character = account.characters.find(({ cid }) => cid === params.int(71));
  const town = params.int(131);
  if (!character || !ownValue(config.townTable, town) || mustBind(realm, account)) return { 31: 0 };
  const motion = {
    x: params.short(122),
    y: params.short(123),
    z: params.short(124),
    speed: 0,
    dirX: params.short(126),
    dirZ: params.short(128),
  };
  const wanted = params.has(163) ? params.int(163) : 0;
  if (wanted < 0) return { 31: 0 };
  leavePlay(realm, session);
  const player = new Player(account, character, session.hear);
  player.motion = motion;
  session.player = player;
  const place = placeFor(realm, town, wanted);
  enterPlace(realm, player, place);
  rememberSpot(realm, player);
  session.push(11, { 63: character.recipes });
  return {
    9: player.actor,
    72: character.name,
    ...statFields(character),
    163: place.channel,
    ...(account.staff > 0 && { 174: 0, 175: 0, 176: account.staff, 177: 0 }),
  };
});

/** What a restart must not lose of where somebody stood. */
export function rememberSpot(realm: Realm, { character, place, motion }: Player): void {
  if (!place) return;
  character.last = { town: place.town, channel: place.channel, x: motion.x, y: motion.y, z: motion.z };
  realm.store.changed();
}

export const channels = member((realm, session, params) => {
  const here = session.player?.place ?? null;
  const asked = params.int(21, -1);
  const town = asked === -1 ? (here?.town ?? config.defaultTownId) : asked;
  const count = isOneChannelTown(town) ? 1 : channelsPerTown;
  const rows = Array.from({ length: count }, (_, i) => [i, realm.towns.size(town, i)]);
  const totals = Array.from({ length: channelsPerTown }, (_, i) => [i, realm.towns.size(null, i)]);
  const inTowns = realm.towns.size(null, null);
  return {
    150: JSON.stringify(rows),
    151: realm.towns.cap,
    152: here?.town === town ? here.channel : -1,
    153: realm.online(),
    154: 0,
    155: inTowns,
    156: realm.towns.size(town, null),
    157: JSON.stringify(totals),
    158: Number(isOneChannelTown(town)),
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
    150: JSON.stringify({
      online: realm.online(),
      here: here?.size ?? 0,
      inTowns,
      towns,
      inMissions: 0,
      rooms: 0,
      lobbies: 0,
      select: realm.online() - inTowns,
      channel: here?.channel ?? -1,
      now: realm.now(),
    }),
  };
};

/** The bag as it is, and how much of each thing it holds. */
export const readBag = member((_realm, _session, _params, account) => {
  const quantities = new Map<string, number>();
  for (const { code, qty } of account.bag) quantities.set(code, (quantities.get(code) ?? 0) + qty);
  return { 48: account.gil, 117: quantities, 152: printBag(account.bag) };
});
