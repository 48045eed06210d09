// From a frame to its operation and back: whatever a client sends, it gets an answer and the server goes on.

import { keys, ops } from "../../src/net/codes";
import {
  decodeRequest,
  encodeResponse,
  FrameKind,
  type WireFields,
  type WireRequest,
} from "../../src/net/wire";
import { spendOldTickets } from "./accounts/tickets";
import { takePrank } from "./console/switches";
import { noteActivity } from "./events/watch";
import { isSend, operations } from "./operations";
import { refuseForTrade } from "./operations/trade";
import { BadRequest, Params } from "./params";
import { isTooOften } from "./rate-limits";
import type { Realm } from "./realm";
import type { Session } from "./session";

type Request = WireRequest & { readonly bytes: Uint8Array };

/** With these operations 0 means that it is done. */
const zeroIsDone = new Set<number>([ops.guildLevel, ops.collect, ops.petUpgrade]);

const refused = (code: number): WireFields => ({ [keys.reply.ret]: Number(zeroIsDone.has(code)) });

const afterLag = (realm: Realm, ms: number, fn: () => void): void => {
  if (ms > 0) realm.after(ms, fn);
  else fn();
};

/** A kind byte and the sender's time. */
const heartbeatLength = 9;
/** No honest client asks for so much while it waits for a log-in. */
const longestQueue = 256;

/** What a client has sent may stand in a reason, and must not steer the console. */
const quoted = (text: string): string => JSON.stringify(text.slice(0, 120)).replace(/[\p{Cc}\p{Cf}]/gu, "?");

/** Logs why a request went wrong, and gives its refusal. */
function refuse(realm: Realm, code: number, error: unknown): WireFields {
  if (error instanceof BadRequest) realm.log(`Operation ${code} refused: ${quoted(error.message)}`);
  else realm.log(`Operation ${code} failed: ${error instanceof Error ? error.stack : error}`);
  return refused(code);
}

/** Runs what a request asks for; whatever goes wrong on the way gives the refusal instead. */
function carryOut(realm: Realm, session: Session, request: Request): WireFields | Promise<WireFields> {
  const { code, params, bytes } = request;
  const operation = operations[code];
  if (!operation) {
    realm.log(`Operation ${code} isn't known`);
    return refused(code);
  }
  if (isTooOften(session, code, realm.clock.now())) return refused(code);
  try {
    const given = new Params(params, bytes);
    if (refuseForTrade(realm, session, code, given)) return refused(code);
    const reply = operation(realm, session, given) ?? {};
    return reply instanceof Promise ? reply.catch((error) => refuse(realm, code, error)) : reply;
  } catch (error) {
    return refuse(realm, code, error);
  }
}

function frameOf(realm: Realm, { id, code }: Request, reply: WireFields): Uint8Array<ArrayBuffer> {
  try {
    return encodeResponse(id, code, reply);
  } catch (error) {
    // A list may have grown longer than a frame can carry.
    return encodeResponse(id, code, refuse(realm, code, error));
  }
}

/** The socket's later requests wait their turn, so that they are carried out in the order they were sent. */
async function awaitReply(realm: Realm, session: Session, reply: Promise<void>): Promise<void> {
  const queue: Uint8Array<ArrayBuffer>[] = [];
  session.queue = queue;
  realm.hashing++;
  await reply;
  realm.hashing--;
  session.queue = null;
  if (realm.sessions.has(session)) for (const bytes of queue) receive(realm, session, bytes);
}

function answer(realm: Realm, session: Session, request: Request): void {
  const { code, params } = request;
  const prank = takePrank(realm.switches, code, params.get(21));
  const why = prank?.value ?? 0;
  const reply =
    prank?.kind === "refuse"
      ? { [keys.reply.ret]: why, [keys.reply.why]: why, [keys.logIn.uid]: why }
      : carryOut(realm, session, request);
  const send = (fields: WireFields): void => {
    const frame = frameOf(realm, request, fields);
    // What has moved is on the disk before anybody hears that it worked.
    realm.store.settle();
    const delay = realm.switches.lag + (prank?.kind === "delay" ? prank.value : 0);
    afterLag(realm, delay, () => {
      if (prank?.kind !== "drop") session.hear(frame);
      if (prank?.kind === "repeat") session.hear(frame);
      session.runLater();
    });
  };
  if (reply instanceof Promise) void awaitReply(realm, session, reply.then(send));
  else send(reply);
}

/** Takes one frame of a client. */
export function receive(realm: Realm, session: Session, bytes: Uint8Array<ArrayBuffer>): void {
  if (bytes[0] === FrameKind.heartbeat) {
    session.lastBeat = realm.clock.now();
    afterLag(realm, realm.switches.beatLag, () => session.hear(bytes.slice(0, heartbeatLength)));
    return;
  }
  if (session.queue) {
    if (session.queue.push(bytes) > longestQueue) session.socket.terminate();
    return;
  }
  let request: Request;
  try {
    request = { ...decodeRequest(bytes), bytes };
  } catch (error) {
    realm.log(`A frame can't be read: ${quoted(String(error))}`);
    return;
  }
  spendOldTickets(realm, session);
  noteActivity(realm, session, request.code);
  if (!isSend(request.code, request.params.get(21))) answer(realm, session, request);
  else if (realm.switches.relayLag > 0)
    realm.after(realm.switches.relayLag, () => carryOut(realm, session, request));
  else void carryOut(realm, session, request);
}
