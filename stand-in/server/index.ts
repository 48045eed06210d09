// The project's own local game server, as a function: `npm start` and the browser tests run it in their own process.
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { type WebSocket, WebSocketServer } from "ws";
import { makeReadyAccounts, readyLinks } from "./accounts/seed";
import { expireAllTickets } from "./accounts/tickets";
import { runCommand } from "./console/commands";
import { startWalkers } from "./console/walkers";
import { receive } from "./dispatch";
import { endSession } from "./game/presence";
import { Files, type Folder } from "./http";
import { watchGames } from "./missions/watch";
import { carryOutDeletions } from "./operations/account";
import { stopSilentRunners } from "./operations/actions";
import type { LocalServer, ServerOptions } from "./options";
import { Realm } from "./realm";
import { deadAfter, Session } from "./session";
import { sitePage } from "./site";

export type { LocalServer, ServerOptions } from "./options";

/** Larger than any message of an honest client. */
const largestFrame = 128 * 1024;

const isLocal = (address: string | undefined): boolean => /^(::1|127\.|::ffff:127\.)/.test(address ?? "");

/** Test commands come from this machine, and from no page that was loaded from elsewhere. */
const mayControl = ({ socket, headers }: IncomingMessage): boolean =>
  isLocal(socket.remoteAddress) &&
  /^(https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?)?$/.test(headers.origin ?? "");

function answerPage(realm: Realm, files: Files, request: IncomingMessage, response: ServerResponse): void {
  const path = (request.url ?? "/").split("?", 1)[0] ?? "/";
  if (request.method === "POST" && path === "/control" && realm.options.control && mayControl(request)) {
    let line = "";
    request.on("data", (part: Buffer) => {
      line += part;
      if (line.length > 1000) request.destroy();
    });
    request.on("end", () => response.end(runCommand(realm, files, line)));
    return;
  }
  if (request.method !== "GET" && request.method !== "HEAD") {
    response.writeHead(405).end();
    return;
  }
  const language = /^th\b/i.test(request.headers["accept-language"] ?? "") ? "th" : "en";
  const page = path.startsWith("/site/") ? sitePage(path.slice("/site/".length), language) : null;
  if (page) response.writeHead(200, { "Content-Type": "text/html; charset=utf-8" }).end(page);
  else if (!files.serve(request, response))
    response.writeHead(404, { "Access-Control-Allow-Origin": "*" }).end();
}

function welcome(realm: Realm, socket: WebSocket, address: string): void {
  const session = new Session(socket, address, realm.clock.now());
  realm.sessions.add(session);
  socket.on("message", (data: Buffer) => receive(realm, session, new Uint8Array(data)));
  socket.on("error", () => socket.terminate());
  socket.on("close", () => {
    endSession(realm, session);
    realm.sessions.delete(session);
  });
}

export async function startServer(options: ServerOptions = {}): Promise<LocalServer> {
  const log = options.log ?? console.log;
  const realm = new Realm(options, log);
  if (realm.store.empty) makeReadyAccounts(realm);
  expireAllTickets(realm);
  carryOutDeletions(realm);

  const folders: Folder[] = [{ at: "/assets/", folder: options.assets ?? "out/assets" }];
  if (options.page) folders.unshift({ at: "/", folder: options.page });
  const files = new Files(folders);
  const http = createServer((request, response) => answerPage(realm, files, request, response));
  const sockets = new WebSocketServer({ noServer: true, maxPayload: largestFrame });
  http.on("upgrade", (request, stream, head) => {
    const known = (request.url ?? "").split("?", 1)[0] === "/socket";
    if (!known || realm.switches.closedUntil > realm.clock.now()) {
      stream.destroy();
      return;
    }
    sockets.handleUpgrade(request, stream, head, (socket) =>
      welcome(realm, socket, request.socket.remoteAddress ?? ""),
    );
  });

  const host = options.host ?? "127.0.0.1";
  await new Promise<void>((done, fail) => {
    http.once("error", fail);
    http.listen(options.port ?? 7780, host, done);
  });
  const { port } = http.address() as AddressInfo;

  realm.every(100, () => stopSilentRunners(realm));
  realm.every(100, () => watchGames(realm));
  realm.every(10_000, () => {
    carryOutDeletions(realm);
    for (const session of realm.sessions)
      if (realm.clock.now() - session.lastBeat > deadAfter) session.socket.terminate();
  });
  if (options.walkers) startWalkers(realm);

  async function stop(save: boolean): Promise<void> {
    if (!save) realm.store.close(false);
    for (const session of realm.sessions) {
      endSession(realm, session);
      session.socket.terminate();
    }
    realm.store.close(save);
    realm.stop();
    http.closeAllConnections();
    await new Promise((done) => http.close(done));
  }

  const shownHost = host === "0.0.0.0" || host === "::" ? "127.0.0.1" : host;
  return {
    port,
    url: `http://${shownHost}:${port}`,
    socketUrl: `ws://${shownHost}:${port}/socket`,
    get working() {
      return realm.hashing > 0;
    },
    links: (page) => readyLinks(realm, page),
    command: (line) => runCommand(realm, files, line),
    close: () => stop(true),
    kill: () => stop(false),
  };
}
