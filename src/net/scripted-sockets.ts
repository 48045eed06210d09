// For tests: sockets whose other end is a script.
import type { SocketLike } from "./peer";
import { decodeRequest, encodeResponse, FrameKind, type WireFields, type WireRequest } from "./wire";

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
