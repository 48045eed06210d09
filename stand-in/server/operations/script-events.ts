// What a mission's script tells its copies on the other pages. The server passes it on to all in one order, and acts
// on it only where the mission's rules name it.
import { numbersOr } from "../../../src/core/read";
import { events, keys } from "../../../src/net/codes";
import { eventFrame } from "../frames";
import { failGame, winGame } from "../missions/end";
import { gameOf } from "../missions/game";
import { endMatch, scoreFor } from "../missions/matches";
import { inPlay } from "../operation";

const largestEvent = 2048;

export const scriptEvent = inPlay((realm, _session, params, player) => {
  const key = keys.script;
  const game = gameOf(player)?.game;
  const name = typeof params.any(key.name) === "string" ? params.text(key.name) : params.int(key.name);
  const value = params.encoded(key.value);
  if (!game || Buffer.byteLength(String(name)) + (value?.bytes.length ?? 0) > largestEvent) return undefined;
  game.tell(
    eventFrame(events.scriptEvent, { [key.uid]: player.account.uid, [key.name]: name, [key.value]: value }),
  );
  const meaning = game.rules.on.get(String(name));
  if (meaning === "win") winGame(realm, game);
  else if (meaning === "fail") failGame(realm, game, "script");
  else if (meaning === "over" && game.isMatch) endMatch(realm, game);
  else if (meaning === "over") failGame(realm, game, "script");
  else if (meaning === "score") {
    const [team = 0, points = 1] = numbersOr(params.any(key.value));
    scoreFor(realm, game, team, Math.max(0, Math.floor(points)));
  }
  return undefined;
});
