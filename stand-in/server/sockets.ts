// The players' sockets: who may open one, and how frames get in and out of it.
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { receive } from "./dispatch";
import { endSession } from "./game/presence";
import type { Realm } from "./realm";
import { Session, type Socket } from "./session";

/** Larger than any message of an honest client. */
const largestFrame = 128 * 1024;
/** Whoever leaves so much unread isn't listening any more. */
const largestBacklog = 4 * 1024 * 1024;

/** Our own page, a page of this machine, or a program that is no browser. */
export function isOwnOrigin({ headers: { origin, host } }: IncomingMessage): boolean {
  const from = /^\w+:\/\/(.+)$/.exec(origin ?? "")?.[1];
  return (
    origin === undefined || from === host || /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(from ?? "")
  );
}

/** Gathers the frames of one turn of the event loop into one write: in a full town, writes are what costs. */
function batched(socket: WebSocket, stream: Duplex): Socket {
  let corked = false;
  const flush = (): void => {
    if (corked) stream.uncork();
    corked = false;
  };
  const terminate = (): void => {
    flush();
    socket.terminate();
  };
  return {
    send(frame) {
      if (socket.bufferedAmount > largestBacklog) return terminate();
      if (!corked) {
        corked = true;
        stream.cork();
        setImmediate(flush);
      }
      socket.send(frame);
    },
    close: () => socket.close(),
    terminate,
  };
}

function welcome(realm: Realm, socket: WebSocket, stream: Duplex, address: string): void {
  const session = new Session(batched(socket, stream), address, realm.clock.now(), realm.log);
  realm.sessions.add(session);
  socket.on("message", (data: Buffer) => receive(realm, session, new Uint8Array(data)));
  socket.on("error", () => socket.terminate());
  socket.on("close", () => {
    endSession(realm, session);
    realm.sessions.delete(session);
  });
}

/** The listener for an HTTP server's "upgrade". */
export function acceptSockets(
  realm: Realm,
): (request: IncomingMessage, stream: Duplex, head: Buffer) => void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: largestFrame });
  return (request, stream, head) => {
    const known = (request.url ?? "").split("?", 1)[0] === "/socket";
    if (!known || !isOwnOrigin(request) || realm.switches.closedUntil > realm.clock.now()) {
      stream.destroy();
      return;
    }
    sockets.handleUpgrade(request, stream, head, (socket) =>
      welcome(realm, socket, stream, request.socket.remoteAddress ?? ""),
    );
  };
}
