// The server's messages about other players and walkers, as map keys by name.
import { listOr, mapOr, numberOr } from "../core/read";

/** A message's values by their one-byte keys. */
export type Payload = ReadonlyMap<unknown, unknown>;

/** What the world needs of the game session: hearing the server's events. */
export interface EventSource {
  on(code: number, fn: (event: ReadonlyMap<number, unknown>) => void): () => void;
}

export const remoteEvents = {
  gone: 62,
  player: 66,
  move: 71,
  position: 72,
  batch: 73,
  petOrMount: 158,
  look: 167,
  staffLook: 194,
} as const;

/** Keys of an event's outer map. */
const envelope = { actor: 9, payload: 42 } as const;

export const playerKeys = {
  actor: 9,
  name: 72,
  race: 73,
  skin: 74,
  level: 76,
  uid: 81,
  owner: 82,
  guild: 83,
  hp: 101,
  look: 116,
  x: 122,
  y: 123,
  z: 124,
  speed: 125,
  dirX: 126,
  dirZ: 128,
  pet: 160,
  mount: 161,
  fashion: 166,
  hidden: 174,
  staffMark: 175,
} as const;

const batchKeys = { actors: 21, xs: 22, ys: 23, zs: 24, speeds: 25 } as const;

export type PositionHandler = (actor: number, payload: Payload) => void;

const payloadOf = (event: ReadonlyMap<number, unknown>): Payload | null => {
  const payload = event.get(envelope.payload);
  return payload instanceof Map ? payload : null;
};

/** Hears an event's payload (empty when it brought none) and the actor it is about (none when it names none). */
export function onActorEvent(
  session: EventSource,
  code: number,
  fn: (actor: number | null, payload: Payload | null) => void,
): () => void {
  return session.on(code, (event) => {
    const actor = event.get(envelope.actor);
    fn(typeof actor === "number" ? actor : null, payloadOf(event));
  });
}

/** Single positions and batches of them, for those who draw actors that the server moves. */
export function onBatchPositions(session: EventSource, fn: PositionHandler): [() => void, () => void] {
  const one = onActorEvent(session, remoteEvents.position, (actor, payload) => {
    if (payload) fn(actor ?? numberOr(payload.get(playerKeys.actor)), payload);
  });
  const many = onActorEvent(session, remoteEvents.batch, (_, payload) => {
    const lists = mapOr(payload);
    const xs = listOr(lists.get(batchKeys.xs));
    const ys = listOr(lists.get(batchKeys.ys));
    const zs = listOr(lists.get(batchKeys.zs));
    const speeds = listOr(lists.get(batchKeys.speeds));
    listOr(lists.get(batchKeys.actors)).forEach((actor, i) => {
      const position = new Map<number, unknown>([
        [playerKeys.x, xs[i]],
        [playerKeys.y, ys[i]],
        [playerKeys.z, zs[i]],
        [playerKeys.speed, speeds[i]],
      ]);
      fn(numberOr(actor), position);
    });
  });
  return [one, many];
}
