// The mission that waits for a member who has lost his line, and the snapshot that his page leaves for that case.
import { keys, subs } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Game, GameSeat } from "../missions/game";
import { giveUp, seatsOf, seatTimeOf } from "../missions/seats";
import { startFields } from "../missions/start";
import { member } from "../operation";
import type { Realm } from "../realm";

const { ret } = keys.reply;
/** Who has taken his place up again has so much longer to load the map. */
const loadingTime = 60_000;

/** A reload can be faster than the end of the old line, so a member who still counts as in may ask too. */
const waits = ({ game, seat }: { game: Game; seat: GameSeat }): boolean =>
  seat.player !== null && !game.isMatch && !game.isOver && game.id > 0;

function describe(realm: Realm, game: Game, seat: GameSeat): WireFields {
  const key = keys.pending;
  const kept = seat.state === "away" ? (seat.keptUntil - realm.clock.now()) / 1000 : seatTimeOf(realm);
  return {
    ...startFields(game),
    [ret]: 1,
    [key.cid]: seat.character?.cid ?? 0,
    [key.name]: seat.character?.name ?? "",
    [key.town]: seat.town,
    [key.snapshot]: seat.snapshot,
    [key.left]: Math.max(0, Math.floor(kept)),
    [key.players]: game.seatsIn.filter((other) => other !== seat).length,
    [key.stage]: game.stage,
    [key.kills]: game.kills,
    [key.elapsed]: Math.floor(game.elapsed),
    [key.limit]: game.limit,
  };
}

export const resume = member((realm, _session, params, account) => {
  const sub = params.int(21, subs.resume.ask);
  const waiting = seatsOf(realm, account).find(waits);
  if (sub === subs.resume.snapshot) {
    if (waiting) waiting.seat.snapshot = params.text(keys.pending.snapshot);
    return undefined;
  }
  if (!waiting) return { [ret]: 0 };
  const { game, seat } = waiting;
  if (sub === subs.resume.giveUp) {
    giveUp(realm, game, seat);
    return { [ret]: 1 };
  }
  if (sub === subs.resume.takeUp) seat.keptUntil = Math.max(seat.keptUntil, realm.clock.now() + loadingTime);
  return describe(realm, game, seat);
});
