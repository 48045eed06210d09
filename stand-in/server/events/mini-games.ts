// The plays of card pairs and whack-a-Mupo: the day's count, the seed of each play, and its prize.
import { randomInt } from "../../../src/core/random";
import { cardGameKind, whackGameKind } from "../../../src/game/rules/games/mini-games";
import { keys, subs } from "../../../src/net/codes";
import { windowRefusals } from "../../../src/net/window-refusals";
import type { WireFields } from "../../../src/net/wire";
import type { Account } from "../accounts/records";
import { addCount, counted } from "../game/periods";
import { member } from "../operation";
import { BadRequest } from "../params";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { eventCounter, givePrizes } from "./daily-rewards";
import { replayCards, replayWhack } from "./replay";

type Game = "cards" | "whack";

const { ret, state } = keys.reply;
const told = keys.miniGame;
const results = { prize: 1, noPrize: 2, ...windowRefusals.miniGame };
/** So many ms after its end a play is still taken. */
const grace = 15_000;

const games = new Map<number, Game>([
  [cardGameKind, "cards"],
  [whackGameKind, "whack"],
]);
const playsCounter = (game: Game): string => `${eventCounter}${game}`;
const bestCounter = (game: Game): string => `${eventCounter}${game}-best`;
const leadOf = ({ tables }: Realm, game: Game): number =>
  game === "whack" ? tables.events.whack.points.lead : 0;

function rulesOf(realm: Realm, { counters }: Account, game: Game) {
  const rules = realm.tables.events[game];
  return {
    ...rules,
    left: Math.max(0, rules.plays - counted(counters, playsCounter(game), "day", realm.now())),
    best: counted(counters, bestCounter(game), "day", realm.now()),
    tiers: rules.tiers.map(([min, r]) => ({ min, r })),
  };
}

function start(realm: Realm, session: Session, account: Account, game: Game): WireFields {
  const { on, left, seconds } = rulesOf(realm, account, game);
  if (!on) return { [ret]: results.closed };
  if (!session.player) return { [ret]: results.noHero };
  if (left < 1) return { [ret]: results.noPlays };
  addCount(account.counters, playsCounter(game), "day", realm.now());
  realm.store.moved();
  const seed = randomInt(-(2 ** 31), 2 ** 31 - 1, realm.random);
  realm.events.plays.set(`${account.uid}/${game}`, { seed, startedAt: realm.clock.now() });
  return { [ret]: 1, [told.seed]: seed, [told.seconds]: seconds, [told.lead]: leadOf(realm, game) };
}

function finish(realm: Realm, session: Session, account: Account, game: Game, record: string): WireFields {
  const { cards, whack } = realm.tables.events;
  const { seconds, tiers, best, bound } = rulesOf(realm, account, game);
  const key = `${account.uid}/${game}`;
  const play = realm.events.plays.get(key);
  if (!play) return { [ret]: results.noneOpen };
  if (!session.player) return { [ret]: results.noHero };
  realm.events.plays.delete(key);
  const played = realm.clock.now() - play.startedAt - leadOf(realm, game);
  if (played > seconds * 1000 + grace) return { [ret]: results.late };
  const verdict =
    game === "cards"
      ? replayCards(cards, play.seed, record, played)
      : replayWhack(whack, play.seed, record, played);
  if (!verdict) return { [ret]: results.impossible };
  const { score, moves = 0, secs = 0, bombs = 0, golds = 0 } = verdict;
  addCount(account.counters, bestCounter(game), "day", realm.now(), Math.max(0, score - best));
  realm.store.changed();
  const tier = tiers.findLastIndex(({ min }) => score >= min) + 1;
  const given = tier > 0 ? givePrizes(realm, session, session.player, tiers[tier - 1].r, bound) : [];
  return {
    [ret]: tier > 0 ? results.prize : results.noPrize,
    [told.score]: score,
    [told.tier]: tier,
    [told.moves]: moves,
    [told.bombs]: bombs,
    [told.secs]: secs,
    [told.golds]: golds,
    [told.given]: JSON.stringify(given),
  };
}

export const miniGame = member((realm, session, params, account) => {
  const [sub, game] = [params.int(21), games.get(params.int(22, 0))];
  let reply: WireFields;
  if (sub === subs.miniGame.read) reply = { [ret]: 1 };
  else if (game && sub === subs.miniGame.start) reply = start(realm, session, account, game);
  else if (game && sub === subs.miniGame.finish)
    reply = finish(realm, session, account, game, params.text(23, ""));
  else throw new BadRequest("there is no such mini-game request");
  const rules = { cards: rulesOf(realm, account, "cards"), whack: rulesOf(realm, account, "whack") };
  return { ...reply, [state]: JSON.stringify(rules) };
});
