// Commands for trials of missions: starting one without a room, and ending it at once.
import type { Account } from "../accounts/records";
import { leaveRoom } from "../game/rooms";
import { failGame, winGame } from "../missions/end";
import type { Game } from "../missions/game";
import { endMatch } from "../missions/matches";
import { makeGame, tellStart } from "../missions/start";
import { runOutOfTime } from "../missions/watch";
import type { Realm } from "../realm";

/** Every member hears the start as the guests of a room do; the first is the master. */
export function startWithoutRoom(realm: Realm, code: number, members: readonly (Account | null)[]): Game {
  const game = makeGame(realm, { code, members });
  for (const seat of game.seats) {
    leaveRoom(realm, seat.account);
    tellStart(realm, game, seat);
  }
  return game;
}

/** In a match, the first team wins or loses. */
export const endings: Readonly<Record<string, (realm: Realm, game: Game) => void>> = {
  win: (realm, game) => (game.isMatch ? endMatch(realm, game, 1) : winGame(realm, game)),
  loss: (realm, game) => (game.isMatch ? endMatch(realm, game, 2) : failGame(realm, game, "script")),
  time: runOutOfTime,
};
