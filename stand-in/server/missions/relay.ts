// Passing on what the clients of a game tell each other: only known codes, and only from who speaks for himself.

import { listOr, numberOr } from "../../../src/core/read";
import { keys, relays } from "../../../src/net/codes";
import { jsonOf } from "../../../src/net/replies";
import { encodeEvent } from "../../../src/net/wire";
import type { Frame, Player } from "../game/places";
import type { Params } from "../params";
import type { Realm } from "../realm";
import type { Game, GameSeat } from "./game";
import { noteFall } from "./matches";
import { changeStage, noteDeath } from "./monsters";

interface Message {
  readonly realm: Realm;
  readonly game: Game;
  readonly seat: GameSeat;
  readonly player: Player;
  /** Whom it is about: the payload's actor, else the sender. */
  readonly who: number;
  readonly payload: Params;
}

interface Relay {
  mayPass(message: Message): boolean;
  /** What the server takes from it, after it has gone on. */
  note?(message: Message, frame: Frame): void;
}

const largestPayload = 32 * 1024;

const aboutSelf = ({ who, player }: Message): boolean => who === player.actor;
const fromSelf = ({ payload, player }: Message): boolean =>
  payload.int(keys.support.from, 0) === player.actor;
/** These codes also speak for players when the server sends them. */
const aboutNoPlayer = ({ who, game }: Message): boolean => !game.players.has(who);
/** Monsters and summons act under their own numbers, on any client. */
const free = (): boolean => true;

function noteMove({ game, who, payload }: Message): void {
  const pose = game.monsters.get(who)?.pose;
  if (pose)
    for (const key of [keys.move.x, keys.move.y, keys.move.z]) pose[key] = payload.short(key, pose[key]);
}

/** The phase that tells of somebody who is up again. */
const revived = 2;

function notePlayerDown({ realm, game, seat, payload }: Message): void {
  if (!payload.has(keys.death.phase)) noteFall(realm, game, seat, payload.int(keys.death.attacker, 0));
  else if (payload.int(keys.death.phase) === revived) seat.isDown = false;
}

const noteKill = ({ realm, game, seat, who }: Message): void => noteDeath(realm, game, seat, who);

const noteStage = ({ game, payload }: Message): void =>
  changeStage(game, payload.int(keys.stage.index), payload.flag(keys.stage.back, false));

function noteBody({ seat, payload }: Message, frame: Frame): void {
  seat.body = payload.text(keys.body.look, "") === "" ? null : frame;
}

function noteVitals({ player, payload }: Message): void {
  const [hp] = listOr(jsonOf(payload.text(keys.vitals.numbers, "")));
  player.hp = Math.max(0, Math.min(2_000_000_000, Math.round(numberOr(hp))));
}

/** Each has to be here: what isn't passed on reaches nobody. */
// biome-ignore format: one relay a line
const rules: Readonly<Record<keyof typeof relays, Relay>> = {
  monsterMove:   { mayPass: aboutNoPlayer, note: noteMove },
  structure:     { mayPass: aboutNoPlayer },
  monsterGone:   { mayPass: free, note: noteKill },
  itemEffect:    { mayPass: free },
  hitMonster:    { mayPass: free },
  monsterAttack: { mayPass: free },
  death:         { mayPass: aboutSelf, note: notePlayerDown },
  stage:         { mayPass: aboutSelf, note: noteStage },
  hitPlayer:     { mayPass: fromSelf },
  support:       { mayPass: fromSelf },
  mark:          { mayPass: free },
  action:        { mayPass: aboutSelf },
  body:          { mayPass: aboutSelf, note: noteBody },
  statuses:      { mayPass: aboutSelf },
  vitals:        { mayPass: aboutSelf, note: noteVitals },
  cutSceneVote:  { mayPass: aboutSelf },
  monsterBegins: { mayPass: free },
  summons:       { mayPass: aboutSelf },
  control:       { mayPass: fromSelf },
  monsterStates: { mayPass: aboutSelf },
  back:          { mayPass: aboutSelf },
};
const relayOf = new Map<number, Relay>(
  Object.entries(relays).map(([name, code]) => [code, rules[name as keyof typeof relays]]),
);

/** Everybody hears it, the sender too, with the payload in the very bytes that it came in. */
export function relayInGame(realm: Realm, game: Game, seat: GameSeat, player: Player, params: Params): void {
  const { frame: key } = keys;
  const code = params.int(key.code);
  const relay = relayOf.get(code);
  const payload = params.inner(key.payload);
  const encoded = params.encoded(key.payload);
  if (!relay || !encoded || encoded.bytes.length >= largestPayload) return;
  const who = payload.actor(key.actor, player.actor);
  const message = { realm, game, seat, player, who, payload };
  if (!relay.mayPass(message)) return;
  const frame = encodeEvent(code, { [key.actor]: who, [key.payload]: encoded });
  game.tell(frame);
  relay.note?.(message, frame);
}
