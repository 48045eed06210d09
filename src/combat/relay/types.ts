// How the clients of one game tell each other what happened. A kind of relay is a value with one writer and one
// checked reader, so key numbers, JSON and the mirrored z appear in this folder only.
import type { Scope } from "../../core/scope";
import type { WireFields, WireParams } from "../../net/wire";

/** What a relay or a server event carries. Anybody may have written it: take it apart with `values.ts`. */
export type Payload = WireParams;

/** Something that can be heard: a relay, or an event of the server. */
export interface EventKind<Heard> {
  readonly code: number;
  /** Null drops it. `frame` is the event around the payload, which only events of the server need. */
  read(payload: Payload, frame: Payload): Heard | null;
}

/** A relay. What is heard may say more than what was sent, such as the sender. */
export interface RelayKind<Sent, Heard = Sent> extends EventKind<Heard> {
  /** `me` is the sender's actor. A key whose value is `undefined` is left out. */
  write(record: Sent, me: number): Exclude<WireFields, ReadonlyMap<number, unknown>>;
}

/** The one door for relays, in and out. */
export interface PartyLine {
  /** The local player's actor on the server: 0 before the join, and it may change at a rejoin. Never keep it. */
  readonly myActor: number;
  /** What is being heard has waited, and the server has counted it by now. */
  readonly late?: boolean;
  /** Tells everybody in the game, the sender too. Without a connection it is lost, and nothing is sent again. */
  send<Sent>(kind: RelayKind<Sent, unknown>, record: Sent): void;
  /** Listens until `life` ends. A message is read once, and all listeners of its kind get the same record. */
  on<Heard>(kind: EventKind<Heard>, fn: (record: Heard) => void, life: Pick<Scope, "add">): void;
}
