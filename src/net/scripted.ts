// For tests: a clock that is moved by hand, and sockets whose other end is a script.
import type { Clock, TimerId } from "../core/clock";
import type { SocketLike } from "./peer";
import { decodeRequest, encodeResponse, FrameKind, type WireFields, type WireRequest } from "./wire";

interface Timer {
  readonly id: number;
  readonly fn: () => void;
  due: number;
  /** 0 for one that runs once. */
  readonly every: number;
}

/** Lets everything go on that waits for a settled promise. */
const settle = (): Promise<void> => new Promise((done) => setImmediate(done));

export class ScriptedClock implements Clock {
  private time = 1000;
  private lastId = 0;
  private timers: Timer[] = [];

  now(): number {
    return this.time;
  }

  private start(fn: () => void, ms: number, every: number): TimerId {
    this.lastId++;
    this.timers.push({ id: this.lastId, fn, due: this.time + ms, every });
    return this.lastId as unknown as TimerId;
  }

  setTimeout(fn: () => void, ms: number): TimerId {
    return this.start(fn, ms, 0);
  }

  setInterval(fn: () => void, ms: number): TimerId {
    return this.start(fn, ms, ms);
  }

  clearTimeout(id: TimerId | null | undefined): void {
    this.timers = this.timers.filter((timer) => timer.id !== (id as unknown));
  }

  clearInterval(id: TimerId | null | undefined): void {
    this.clearTimeout(id);
  }

  wait(ms: number): Promise<void> {
    return new Promise((done) => this.setTimeout(done, ms));
  }

  get pending(): number {
    return this.timers.length;
  }

  /** Lets time pass while the page sleeps: what falls due runs late, at the next pass. */
  sleep(ms: number): void {
    this.time += ms;
  }

  /** Lets time pass, running each timer at its moment. */
  async pass(ms: number): Promise<void> {
    const end = this.time + ms;
    await settle();
    for (;;) {
      const next = this.timers
        .filter(({ due }) => due <= end)
        .sort((a, b) => a.due - b.due || a.id - b.id)[0];
      if (!next) break;
      this.time = Math.max(this.time, next.due);
      if (next.every > 0) next.due = this.time + next.every;
      else this.clearTimeout(next.id as unknown as TimerId);
      next.fn();
      await settle();
    }
    this.time = end;
  }
}

/** Answers a request, or lets it wait with null. */
export type Script = (request: WireRequest) => WireFields | null;

export class ScriptedSocket implements SocketLike {
  binaryType = "";
  readyState = 0;
  onopen: SocketLike["onopen"] = null;
  onmessage: SocketLike["onmessage"] = null;
  onerror: SocketLike["onerror"] = null;
  onclose: SocketLike["onclose"] = null;
  readonly frames: Uint8Array<ArrayBuffer>[] = [];

  constructor(readonly script: Script = () => null) {}

  send(frame: Uint8Array<ArrayBuffer>): void {
    this.frames.push(frame);
    if (frame[0] !== FrameKind.request) return;
    const request = decodeRequest(frame);
    const reply = this.script(request);
    if (reply) this.receive(encodeResponse(request.id, request.code, reply));
  }

  /** The requests so far. */
  get requests(): WireRequest[] {
    return this.frames.filter(([kind]) => kind === FrameKind.request).map(decodeRequest);
  }

  open(): void {
    this.readyState = 1;
    this.onopen?.(undefined as never);
  }

  receive(frame: Uint8Array<ArrayBuffer>): void {
    this.onmessage?.({ data: frame.buffer });
  }

  fail(): void {
    this.onerror?.(undefined as never);
    this.close();
  }

  close(): void {
    if (this.readyState === 3) return;
    this.readyState = 3;
    this.onclose?.({ code: 1006 });
  }
}

/** A socket class for a peer, and all sockets that it makes. Each opens at once unless told otherwise. */
export function scriptedSockets(script?: Script, opens = true) {
  const sockets: ScriptedSocket[] = [];
  class Socket extends ScriptedSocket {
    constructor() {
      super(script);
      sockets.push(this);
      if (opens) queueMicrotask(() => this.open());
    }
  }
  return { Socket, sockets };
}
