// Knows what is on its way between pages and server, so that simulated time moves only when nothing is.
import type { Socket } from "node:net";
import { WebSocket } from "ws";

/** One end of a connection. */
interface End {
  readonly socket: WebSocket;
  sent: number;
  heard: number;
}

const ends = new WeakMap<WebSocket, End>();
/** Both ends of each connection, by the port on the page's side. */
const lines = new Map<number, End[]>();
let waits = 0;

function endOf(socket: WebSocket): End {
  const end = ends.get(socket) ?? { socket, sent: 0, heard: 0 };
  ends.set(socket, end);
  return end;
}

interface Hooks {
  send(this: WebSocket, ...args: unknown[]): void;
  emit(this: WebSocket, name: string, ...args: unknown[]): boolean;
  setSocket(this: WebSocket, stream: Socket, ...args: unknown[]): void;
}

const hooks = WebSocket.prototype as unknown as Hooks;
const { send, emit, setSocket } = hooks;
hooks.send = function (...args) {
  if (this.readyState === WebSocket.OPEN) endOf(this).sent++;
  send.apply(this, args);
};
hooks.emit = function (name, ...args) {
  if (name === "message") endOf(this).heard++;
  return emit.call(this, name, ...args);
};
hooks.setSocket = function (stream, ...args) {
  // Only the page's end has an address.
  const port = (this.url ? stream.localPort : stream.remotePort) ?? 0;
  // The system may give a new line the port of one that has ended.
  const waiting = lines.get(port)?.filter(({ socket }) => socket.readyState <= WebSocket.OPEN) ?? [];
  lines.set(port, [...(waiting.length < 2 ? waiting : []), endOf(this)]);
  setSocket.call(this, stream, ...args);
};

function linesAreQuiet(): boolean {
  for (const [port, both] of lines) {
    if (both.every(({ socket }) => socket.readyState === WebSocket.CLOSED)) lines.delete(port);
    else if (both.length < 2 || both.some(({ socket }) => socket.readyState !== WebSocket.OPEN)) return false;
    else if (both[0].sent !== both[1].heard || both[1].sent !== both[0].heard) return false;
  }
  return true;
}

/** Time stands still until this work of the real world is done. */
export function waitFor<T>(work: Promise<T>): Promise<T> {
  waits++;
  return work.finally(() => waits--);
}

const turn = (): Promise<void> => new Promise((done) => setImmediate(done));

/** Resolves when no message, file or other work is on its way. */
export async function quiet(isWorking: () => boolean): Promise<void> {
  do await turn();
  while (waits > 0 || !linesAreQuiet() || isWorking());
}
