// What time does to the running games: waits run out, lost lines are noticed, the limit is reached.
import { keys, relays } from "../../../src/net/codes";
import { eventFrame } from "../frames";
import type { Realm } from "../realm";
import { failGame, winGame } from "./end";
import type { Game, GameSeat } from "./game";
import { endIfOneSideIsLeft, endMatch } from "./matches";
import { changeStage } from "./monsters";
import { giveUp, goIfAllAreReady, loseLine, settleTime } from "./seats";

function watchSeat(realm: Realm, game: Game, seat: GameSeat): void {
  const isLate = game.isTold || realm.clock.now() >= seat.keptUntil;
  switch (seat.state) {
    case "invited":
      if (isLate) giveUp(realm, game, seat);
      else if (!realm.sessionOf(seat.account)) loseLine(realm, game, seat);
      return;
    case "away":
      if (isLate) giveUp(realm, game, seat);
      return;
    case "joining":
      if (!seat.isListening) loseLine(realm, game, seat);
      return;
    case "in":
      if (seat.player?.place !== game) loseLine(realm, game, seat);
  }
}

/** The master went before he had asked for any monster: all load the stage again, and the new master asks. */
function restartEmptyStage(game: Game): void {
  const spare = game.nextActor();
  const { who, index, back } = keys.stage;
  game.tell(eventFrame(relays.stage, { [who]: spare, [index]: game.stage, [back]: 1 }, spare));
  changeStage(game, game.stage, true);
}

function watchGame(realm: Realm, game: Game): void {
  for (const seat of game.seats) watchSeat(realm, game, seat);
  goIfAllAreReady(realm, game);
  if (game.isOver || game.players.size === 0) return;
  // The opponent of a duel may have gone while nobody was in yet.
  if (game.setup.onDecided && game.elapsed * 1000 >= settleTime) endIfOneSideIsLeft(realm, game);
  if (game.restartAt > 0 && realm.clock.now() >= game.restartAt) restartEmptyStage(game);
  if (game.limit > 0 && game.elapsed >= game.limit) runOutOfTime(realm, game);
}

export function runOutOfTime(realm: Realm, game: Game): void {
  if (game.isMatch) endMatch(realm, game);
  else if (game.rules.survive) winGame(realm, game);
  else failGame(realm, game, "time");
}

/** Called ten times a second. */
export function watchGames(realm: Realm): void {
  for (const game of realm.games.values()) watchGame(realm, game);
}
