// What a page asks of a running mission: joining and leaving it, monsters, the objective, loot and records.
import { tutorialCode } from "../../../src/game/rules/mission-table";
import { keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Player } from "../game/places";
import { gameOf } from "../missions/game";
import { pickLoot } from "../missions/loot";
import { spawn } from "../missions/monsters";
import { printRecords } from "../missions/records";
import { enterGame, giveUp, join, joinedSeat, setReady } from "../missions/seats";
import { makeGame } from "../missions/start";
import { inPlay, member } from "../operation";
import type { Realm } from "../realm";
import type { Session } from "../session";

const { ret, state } = keys.reply;

export const joinGame = member((realm, session, params, account) => {
  const id = params.int(keys.start.gameId);
  if (id === -account.uid && params.int(keys.start.code) === tutorialCode) {
    // The tutorial has no room, and starts anew each time.
    const old = realm.games.get(id);
    if (old) for (const seat of old.seats) giveUp(realm, old, seat);
    makeGame(realm, { code: tutorialCode, members: [account] }, id);
  }
  const game = realm.games.get(id);
  const seat = game?.seatOf(account);
  if (!game || !seat || seat.state === "left" || game.isOver) return { [ret]: 0 };
  join(realm, session, game, seat);
  return { [ret]: 1, [keys.mission.stage]: game.stage };
});

export const gameReady = member((realm, _session, _params, account) => {
  const joined = joinedSeat(realm, account);
  if (joined) setReady(realm, joined.game, joined.seat);
  return { [ret]: Number(joined !== undefined) };
});

/** Puts a hero into the game that its page has joined; gives what the reply says of the game, or null. */
export function enterJoinedGame(
  realm: Realm,
  session: Session,
  id: number,
  player: Player,
): WireFields | null {
  const joined = joinedSeat(realm, player.account);
  if (joined?.game.id !== id || joined.seat.state !== "joining" || joined.game.isOver) return null;
  const { game, seat } = joined;
  session.player = player;
  enterGame(realm, game, seat, player);
  return { [keys.enter.liveActors]: [...game.players.keys(), ...game.monsters.keys()] };
}

export const leaveGame = member((realm, _session, _params, account) => {
  const joined = joinedSeat(realm, account);
  if (joined) giveUp(realm, joined.game, joined.seat);
  return { [ret]: 1 };
});

const { name, team, x, y, z, facingX, facingY, facingZ } = keys.monster;

export const spawnMonster = inPlay((_realm, _session, params, player) => {
  const game = gameOf(player)?.game;
  if (!game) return undefined;
  const pose = Object.fromEntries(
    [x, y, z, facingX, facingY, facingZ].map((key) => [key, params.short(key, 0)]),
  );
  spawn(game, { name: params.text(name), team: params.short(team), pose, asker: player.account.uid });
  return undefined;
});

export const missionInfo = member((realm, _session, _params, account) => {
  const game = joinedSeat(realm, account)?.game;
  if (!game) return { [ret]: 0 };
  const { goal, targets, survive, protect } = game.rules;
  const key = keys.mission;
  return {
    [key.goal]: game.isMatch ? 0 : goal,
    [key.kills]: game.kills,
    [key.limit]: game.limit,
    [key.elapsed]: Math.floor(game.elapsed),
    [key.targets]: targets.join(),
    [key.survive]: Number(survive),
    [key.protect]: protect.join(),
    [key.stage]: game.stage,
  };
});

/** The loot is that of the account's last game, whatever key the page names. */
export const lootPick = member((realm, session, params, account) => ({
  [ret]: pickLoot(realm, session, account, params.int(22)),
}));

export const missionRecords = member((_realm, _session, _params, account) => ({
  [state]: printRecords(account),
}));
