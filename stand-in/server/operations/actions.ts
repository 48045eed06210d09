// In-game actions, never answered: moving, emotes and thrown things.
import { typed } from "../../../src/net/wire";
import { eventFrame } from "../frames";
import { inPlay, type Operation } from "../operation";
import type { Params } from "../params";
import type { Player } from "../places";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { raiseStat } from "./growth";
import { rememberSpot } from "./towns";

/** A runner of whom nothing is heard for so long has stopped: a hidden page sends no stop. */
const stopGuard = 1000;

/** Stores a player's motion and tells the others. */
export function move(realm: Realm, player: Player, motion: Player["motion"]): void {
  player.motion = motion;
  player.movedAt = realm.clock.now();
  if (motion.speed !== 0) player.pose = null;
  const { x, y, z, speed, dirX, dirZ } = motion;
  const payload = {
    122: typed.short(x),
    123: typed.short(y),
    124: typed.short(z),
    125: typed.short(speed),
    126: typed.short(dirX),
    128: typed.short(dirZ),
  };
  player.place?.tell(eventFrame(71, payload, { 9: player.actor }), player);
}

/** Stops everybody whose page has gone silent while running. */
export function stopSilentRunners(realm: Realm): void {
  const now = realm.clock.now();
  for (const player of realm.towns.players())
    if (player.motion.speed !== 0 && now - player.movedAt >= stopGuard)
      move(realm, player, { ...player.motion, speed: 0 });
}

function walk(realm: Realm, _session: Session, params: Params, player: Player): void {
  move(realm, player, {
    x: params.short(122),
    y: params.short(123),
    z: params.short(124),
    speed: params.short(125),
    dirX: params.short(126),
    dirZ: params.short(128),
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
    Object.entries(action).map(([key, value]) => [key, Number(key) < 130 ? typed.short(value) : value]),
  );
  const frame = eventFrame(74, payload, { 9: player.actor });
  const code = action[120] ?? 0;
  if (lastingPoses.has(code)) player.pose = frame;
  else if (poseEnds.has(code)) player.pose = null;
  player.place?.tell(frame);
}

const actionKeys = [120, 122, 123, 124, 126, 127, 128, 129, 130, 131];

function act(realm: Realm, session: Session, params: Params, player: Player): void {
  if (!session.mayDo("action", 10, 1000, realm.clock.now())) return;
  const given = actionKeys.filter((key) => params.has(key));
  showAction(
    player,
    Object.fromEntries(given.map((key) => [key, key < 130 ? params.short(key) : params.int(key)])),
  );
}

const actions: Readonly<Record<number, typeof walk>> = { 71: walk, 74: act, 181: raiseStat };

export const inGameAction = inPlay((realm, session, params, player) => {
  actions[params.int(244)]?.(realm, session, params.inner(245), player);
  return undefined;
});

/** What clients tell each other. In a town that is only an effect on somebody, such as a thrown bucket. */
export const relay: Operation = inPlay((_realm, _session, params, player) => {
  const payload = params.inner(42);
  if (params.int(60) === 88) {
    const actor = payload.short(9, player.actor);
    player.place?.tell(eventFrame(88, { 9: actor, 120: typed.short(payload.short(120)) }, { 9: actor }));
  }
  return undefined;
});
