// Fares: of the airship, of the life altar, and of the way from a mission to the guild's town.

import { config } from "../../../src/core/config";
import { airshipCamps } from "../../../src/game/rules/economy/airship";
import { altarFee, altarTowns } from "../../../src/game/rules/economy/town-services";
import { keys } from "../../../src/net/codes";
import { guildOf } from "../game/guilds";
import type { Player } from "../game/places";
import { pushMoney } from "../game/pushes";
import { inPlay } from "../operation";
import type { Realm } from "../realm";

// biome-ignore format: first and last mission code, fare
const missionFares = [
  [301, 499, 10], [501, 699, 20], [701, 899, 40], [901, 919, 70], [921, 939, 100], [971, 971, 40], [972, 972, 20],
];

function faresTo(realm: Realm, town: number, { account }: Player): number[] {
  if (town !== config.guildTownId)
    return [
      ...airshipCamps.flatMap((camp) => (camp.town === town ? camp.fare : [])),
      ...(altarTowns.includes(town) ? [altarFee] : []),
    ];
  const won = Object.entries(account.records).flatMap(([code, { wins }]) => (wins > 0 ? Number(code) : []));
  const fromMissions = won.map(
    (code) => missionFares.find(([first, last]) => code >= first && code <= last)?.[2] ?? 0,
  );
  return [...fromMissions, ...(guildOf(realm, account) ? [0] : [])];
}

export const transport = inPlay((realm, session, params, player) => {
  const fare = params.int(keys.money.gil);
  const { account } = player;
  if (!faresTo(realm, params.int(5), player).includes(fare) || fare > account.gil)
    return { [keys.reply.ret]: 0 };
  account.gil -= fare;
  realm.store.moved();
  // The page takes the fare off by itself when it hears the answer.
  session.afterReply(() => pushMoney(session));
  return { [keys.reply.ret]: 1 };
});
