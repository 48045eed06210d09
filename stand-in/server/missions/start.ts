// Making a game, and telling its members that it starts.
import { ownValue } from "../../../src/core/read";
import { pvpTeamRules } from "../../../src/game/rules/team-rules";
import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Realm } from "../realm";
import { Game, type GameSeat, type GameSetup } from "./game";
import { rulesOf } from "./rules";

/** A member who hasn't begun to join by then won't come. */
const invitationTime = 120_000;

/** A tutorial has an id of its own: its player's account number, negated. */
export function makeGame(realm: Realm, setup: GameSetup, id = ++realm.lastGame): Game {
  const { missions, missionRules } = realm.tables;
  const mission = ownValue(missions, setup.code) ?? {};
  const game = new Game(id, setup, mission, rulesOf(missionRules, setup.code), realm.clock);
  for (const seat of game.seats) {
    const player = realm.playerWith(seat.account.uid);
    seat.keptUntil = realm.clock.now() + invitationTime;
    seat.character = player?.character ?? null;
    seat.town = player?.character.last?.town ?? 0;
  }
  realm.games.set(id, game);
  return game;
}

/**
 * The members of a room in the places that keep their teams. The board deals its slots out to the teams in turn,
 * while some matches read the places in blocks.
 */
export function placesOf<T>(code: number, teams: number, slots: readonly (T | null)[]): (T | null)[] {
  const block = pvpTeamRules.get(code)?.block ?? 0;
  if (block === 0) return [...slots];
  const places: (T | null)[] = [];
  slots.forEach((member, slot) => {
    const row = Math.floor(slot / teams);
    places[((slot % teams) + Math.floor(row / block) * teams) * block + (row % block)] = member;
  });
  return Array.from(places, (member) => member ?? null);
}

export function startFields({ id, code, members, setup }: Game): WireFields {
  const { start } = keys;
  const hard = setup.boss?.hard;
  return {
    [start.result]: 1,
    [start.gameId]: id,
    [start.code]: code,
    [start.members]: members,
    [start.guildBoss]: setup.boss?.tier ?? 0,
    [start.levels]: setup.levels?.join() ?? "",
    ...(hard && { [start.hardHp]: hard.hp, [start.hardAttack]: hard.atk }),
  };
}

export function tellStart(realm: Realm, game: Game, { account, state }: GameSeat): void {
  if (state === "invited")
    realm.sessionOf(account)?.push(events.missionStart, { ...startFields(game), [keys.reply.ret]: 1 });
}
