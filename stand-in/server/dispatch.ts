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
import { isSend, operations } from "./operations";
import { BadRequest, Params } from "./params";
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

/** Runs what a request asks for; whatever goes wrong on the way gives the refusal instead. */
function guarded<T>(realm: Realm, code: number, run: () => T, refusal: () => T): T {
  try {
    return run();
  } catch (error) {
    if (error instanceof BadRequest) realm.log(`Operation ${code} refused: ${error.message}`);
    else realm.log(`Operation ${code} failed: ${error instanceof Error ? error.stack : error}`);
    return refusal();
  }
}

function carryOut(realm: Realm, session: Session, { code, params, bytes }: Request): WireFields {
  const operation = operations[code];
  if (!operation) {
    realm.log(`Operation ${code} isn't known`);
    return refused(code);
  }
  const run = (): WireFields => operation(realm, session, new Params(params, bytes)) ?? {};
  return guarded(realm, code, run, () => refused(code));
}

function answer(realm: Realm, session: Session, request: Request): void {
  const { code, id, params } = request;
  const prank = takePrank(realm.switches, code, params.get(21));
  const why = prank?.value ?? 0;
  const reply =
    prank?.kind === "refuse"
      ? { [keys.reply.ret]: why, [keys.reply.why]: why, [keys.logIn.uid]: why }
      : carryOut(realm, session, request);
  // A list may have grown longer than a frame can carry.
  const encode = (fields: WireFields) => () => encodeResponse(id, code, fields);
  const frame = guarded(realm, code, encode(reply), encode(refused(code)));
  // What has moved is on the disk before anybody hears that it worked.
  realm.store.settle();
  const delay = realm.switches.lag + (prank?.kind === "delay" ? prank.value : 0);
  afterLag(realm, delay, () => {
    if (prank?.kind !== "drop") session.hear(frame);
    if (prank?.kind === "repeat") session.hear(frame);
    session.runLater();
  });
}

/** Takes one frame of a client. */
export function receive(realm: Realm, session: Session, bytes: Uint8Array<ArrayBuffer>): void {
  if (bytes[0] === FrameKind.heartbeat) {
    session.lastBeat = realm.clock.now();
    afterLag(realm, realm.switches.beatLag, () => session.hear(bytes));
    return;
  }
  let request: Request;
  try {
    request = { ...decodeRequest(bytes), bytes };
  } catch (error) {
    realm.log(`A frame can't be read: ${error}`);
    return;
  }
  spendOldTickets(realm, session);
  if (!isSend(request.code, request.params.get(21))) answer(realm, session, request);
  else if (realm.switches.relayLag > 0)
    realm.after(realm.switches.relayLag, () => carryOut(realm, session, request));
  else carryOut(realm, session, request);
}
