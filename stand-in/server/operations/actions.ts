// In-game actions, never answered: moving, emotes and thrown things.

import { actions, events, keys, relays } from "../../../src/net/codes";
import { typed } from "../../../src/net/wire";
import { eventFrame } from "../frames";
import { hasWalkedOff } from "../game/fish";
import type { Player } from "../game/places";
import { gameOf } from "../missions/game";
import { relayInGame } from "../missions/relay";
import { settleAction } from "../missions/settled";
import { inPlay, type Operation } from "../operation";
import type { Params } from "../params";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { forgetRecipe, moveItem, splitItem, throwAway } from "./bag";
import { showAngler } from "./fishing";
import { raiseStat } from "./growth";
import { rememberSpot } from "./towns";
import { useItem } from "./use-item";

const point = keys.move;

/** A runner of whom nothing is heard for so long has stopped: a hidden page sends no stop. */
const stopGuard = 1000;

/** Stores a player's motion and tells the others. */
export function move(realm: Realm, player: Player, motion: Player["motion"]): void {
  player.motion = motion;
  player.movedAt = realm.clock.now();
  if (motion.speed !== 0) player.pose = null;
  if (player.cast && hasWalkedOff(player.cast, motion)) player.cast = null;
  const { x, y, z, speed, dirX, dirZ } = motion;
  const payload = {
    [point.x]: typed.short(x),
    [point.y]: typed.short(y),
    [point.z]: typed.short(z),
    [point.speed]: typed.short(speed),
    [point.directionX]: typed.short(dirX),
    [point.directionZ]: typed.short(dirZ),
  };
  player.place?.tell(eventFrame(events.move, payload, player.actor), player);
}

/** Stops everybody whose page has gone silent while running. */
export function stopSilentRunners(realm: Realm): void {
  const now = realm.clock.now();
  for (const player of realm.players())
    if (player.motion.speed !== 0 && now - player.movedAt >= stopGuard)
      move(realm, player, { ...player.motion, speed: 0 });
}

function walk(realm: Realm, _session: Session, params: Params, player: Player): void {
  move(realm, player, {
    x: params.short(point.x),
    y: params.short(point.y),
    z: params.short(point.z),
    speed: params.short(point.speed),
    dirX: params.short(point.directionX),
    dirZ: params.short(point.directionZ),
  });
  rememberSpot(realm, player);
}

/** Body emotes that last until the player does something else, and the mats of stalls. */
const lastingPoses = new Set([503, 504, 512, 513, 514, 521, 522, 523, 524, 341, 342]);
const poseEnds = new Set([500, 349]);

/** Everybody in the place sees it, the player too; a lasting pose is kept for latecomers. */
export function showAction(player: Player, action: Readonly<Record<number, number>>): void {
  const payload = Object.fromEntries(
    // Only the strength of a thrown plane may need more than 16 bits.
    Object.entries(action).map(([key, value]) => [
      key,
      Number(key) < keys.act.first ? typed.short(value) : value,
    ]),
  );
  const frame = eventFrame(events.action, payload, player.actor);
  const code = action[keys.act.id] ?? 0;
  if (lastingPoses.has(code)) player.pose = frame;
  else if (poseEnds.has(code)) player.pose = null;
  player.place?.tell(frame);
}

const actionKeys = Object.values(keys.act);

function act(realm: Realm, session: Session, params: Params, player: Player): void {
  if (!session.mayDo("action", 10, 1000, realm.clock.now())) return;
  const given = actionKeys.filter((key) => params.has(key));
  const action = Object.fromEntries(
    given.map((key) => [key, key < keys.act.first ? params.short(key) : params.int(key)]),
  );
  const playing = gameOf(player);
  if (playing)
    settleAction({ realm, session, player, ...playing }, action, (answer) => showAction(player, answer));
  else showAction(player, action);
}

const handlers: Readonly<Record<number, typeof walk>> = {
  [actions.move]: walk,
  [actions.act]: act,
  [actions.useItem]: useItem,
  [actions.moveItem]: moveItem,
  [actions.throwAway]: throwAway,
  [actions.splitItem]: splitItem,
  [actions.forgetRecipe]: forgetRecipe,
  [actions.statUp]: raiseStat,
  [actions.fishing]: showAngler,
};

export const inGameAction = inPlay((realm, session, params, player) => {
  const { code, payload } = keys.action;
  handlers[params.int(code)]?.(realm, session, params.inner(payload), player);
  return undefined;
});

/** An item's effect on somebody of the place, such as the water of a bucket. */
export function showEffect(player: Player, actor: number, effect: number): void {
  const payload = { [keys.frame.actor]: actor, [keys.act.id]: typed.short(effect) };
  player.place?.tell(eventFrame(events.itemEffect, payload, actor));
}

/** What clients tell each other. In a town that is only an effect on somebody, such as a thrown bucket. */
export const relay: Operation = inPlay((realm, _session, params, player) => {
  const payload = params.inner(keys.frame.payload);
  const code = params.int(keys.frame.code);
  if (realm.switches.logRelays) realm.log(`${new Date(realm.now()).toISOString()} relay ${code}`);
  const playing = gameOf(player);
  if (playing) relayInGame(realm, playing.game, playing.seat, player, params);
  else if (code === relays.itemEffect) {
    const actor = payload.actor(keys.frame.actor, player.actor);
    showEffect(player, actor, payload.short(keys.act.id));
  }
  return undefined;
});
