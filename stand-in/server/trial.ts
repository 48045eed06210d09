// For tests: a server on a free port, and players who talk to it over real sockets.
import { WebSocket } from "ws";
import type { Clock, TimerId } from "../../src/core/clock";
import { raceStartStats } from "../../src/game/rules/characters";
import { keys } from "../../src/net/codes";
import { PeerSocket } from "../../src/net/peer";
import { FrameKind, type WireFields, type WireParams, type WireValue } from "../../src/net/wire";
import { type LocalServer, type ServerOptions, startServer } from "./index";

/** Knows nothing of the sample content unless a test brings some. */
export const startTrial = (options: ServerOptions = {}): Promise<LocalServer> =>
  startServer({ port: 0, state: null, assets: "none", seed: "none", log: () => {}, ...options });

/** Time that passes only when a test says so. */
export class ScriptedClock implements Clock {
  /**
   * In milliseconds from 0; `advance` alone moves it.
   */
  private time = 0;
  private nextId = 1;
  /**
   * `at` is the absolute time when a timer is due, and `every` is 0 for one that runs once.
   * Timeouts and intervals share this map, which is why one clearing function does for both.
   */
  private readonly timers = new Map<number, { at: number; every: number; fn: () => void }>();

  readonly now = (): number => this.time;

  private start(fn: () => void, ms: number, every: number): TimerId {
    const id = this.nextId++;
    this.timers.set(id, { at: this.time + ms, every, fn });
    return id as unknown as TimerId;
  }

  readonly setTimeout = (fn: () => void, ms: number): TimerId => this.start(fn, ms, 0);
  readonly setInterval = (fn: () => void, ms: number): TimerId => this.start(fn, ms, ms);
  /**
   * Clearing null, undefined or a timer that has already run finds no entry and changes nothing.
   */
  readonly clearTimeout = (id: TimerId | null | undefined): void =>
    void this.timers.delete(id as unknown as number);
  /**
   * Must stay below clearTimeout, since fields are set in the order they are written.
   */
  readonly clearInterval = this.clearTimeout;
  /**
   * The promise resolves during `advance`, but code awaiting it continues after `advance` has
   * returned, when `now` already gives the end time.
   */
  readonly wait = (ms: number): Promise<void> => new Promise((done) => this.setTimeout(done, ms));

  /**
   * Runs what falls due on the way, in order of time, the end itself included. With an interval of
   * 1000 started at 0, advance(2500) runs it at 1000 and 2000, stops at 2500 and leaves it due at
   * 3000.
   */
  advance(ms: number): void {
    const end = this.time + ms;
    for (;;) {
      // Looked up afresh on each pass, because a callback may start or clear timers. The sort is
      // stable, so timers due at the same moment run in the order they were started.
      const [next] = [...this.timers].filter(([, { at }]) => at <= end).sort(([, a], [, b]) => a.at - b.at);
      if (!next) break;
      const [id, timer] = next;
      // The callback sees its own due time, and a timer that it starts counts from there, not from
      // the end of the advance.
      this.time = timer.at;
      // Settled before the callback runs, so an interval that clears itself stays cleared. An
      // interval of 0 ms is removed like a timeout; kept, it would be due again at once and the
      // loop wouldn't end.
      if (timer.every > 0) timer.at += timer.every;
      else this.timers.delete(id);
      timer.fn();
    }
    this.time = end;
  }
}

export interface TrialEvent {
  code: number;
  actor: WireValue | undefined;
  payload: WireParams;
}

export class TrialPlayer {
  readonly events: TrialEvent[] = [];
  uid = 0;
  ticket = "";
  actor = 0;
  closed = false;
  private readonly hooks = new Set<() => void>();

  private constructor(readonly peer: PeerSocket) {
    const { code, actor, payload } = keys.frame;
    peer.on("*", (params) => {
      // Stored before the hooks run, because their tests look at this list.
      this.events.push({
        code: Number(params.get(code)),
        actor: params.get(actor),
        payload: params.get(payload) as WireParams,
      });
      for (const hook of this.hooks) hook();
    });
    peer.onclose = () => {
      this.closed = true;
      // Lets `until` wait for `closed` as well as for events.
      for (const hook of this.hooks) hook();
    };
  }

  static async connect(server: LocalServer): Promise<TrialPlayer> {
    return new TrialPlayer(await new PeerSocket(server.socketUrl, { Socket: WebSocket }).connect());
  }

  send(code: number, fields: WireFields = {}): void {
    this.peer.send(code, fields);
  }

  async op(code: number, fields: WireFields = {}): Promise<WireParams> {
    return (await this.peer.op(code, fields, 3000)).params;
  }

  /** For a server whose time is scripted: a socket without heartbeats is soon taken for dead. */
  beat(): void {
    this.peer.ws?.send(new Uint8Array([FrameKind.heartbeat, 0, 0, 0, 0, 0, 0, 0, 0]));
  }

  /** Waits until something that the socket brings makes it true. */
  async until(what: string, test: () => boolean): Promise<void> {
    // What has already arrived counts; waiting for a further event could hang.
    if (test()) return;
    await new Promise<void>((done, fail) => {
      const hook = (): void => {
        if (!test()) return;
        clearTimeout(timer);
        this.hooks.delete(hook);
        done();
      };
      // Real time, not the scripted clock: a test that forgets to advance its clock fails here
      // after three seconds.
      const timer = setTimeout(() => fail(new Error(`Waited in vain for ${what}`)), 3000);
      this.hooks.add(hook);
    });
  }

  heard(code: number): TrialEvent[] {
    return this.events.filter((event) => event.code === code);
  }

  /** The first event of that code from now on, or one that has come since the last `forget`. */
  async hears(code: number): Promise<TrialEvent> {
    await this.until(`event ${code}`, () => this.heard(code).length > 0);
    return this.heard(code)[0] as TrialEvent;
  }

  forget(): void {
    // Empties the array in place, so a reference that a test holds sees it too.
    this.events.length = 0;
  }

  /** Gives the server the time to answer: what it would have sent before has come by then. */
  async settled(): Promise<void> {
    await this.op(183);
  }

  async logIn(id: string, password: string, byHand = true): Promise<number> {
    const reply = await this.op(21, { 41: id, 42: password, 44: Number(byHand), 46: "en" });
    const code = Number(reply.get(43));
    // A positive number is the account's uid; anything else is returned as the refusal and leaves
    // uid and ticket as they were.
    if (code > 0) {
      this.uid = code;
      this.ticket = String(reply.get(168));
    }
    return code;
  }

  /** A new guest with one character. */
  async join(name: string, race = "wlf"): Promise<this> {
    const guest = await this.op(151, { 21: 1, 22: "", 23: "", 24: "" });
    // Has to come before `create`, which builds the character's number from the uid set here.
    await this.logIn(String(guest.get(32)), String(guest.get(33)));
    await this.create(1, name, race);
    return this;
  }

  create(slot: number, name: string, race: string): Promise<WireParams> {
    // The stats take consecutive keys from 105: the first value goes under 105, the second under
    // 106.
    const stats = Object.fromEntries(raceStartStats(race).map((value, i) => [105 + i, value]));
    // Account 12 with slot 1 gives character 121; `enter` works out the same number.
    return this.op(25, { 71: this.uid * 10 + slot, 72: name, 73: race, 74: 101, ...stats });
  }

  async enter(town = 30, channel = -1, slot = 1): Promise<WireParams> {
    await this.op(42, { 47: `town${town}` });
    await this.op(43);
    // A negative channel leaves 163 out of the request, while channel 0 is sent.
    const reply = await this.op(61, {
      71: this.uid * 10 + slot,
      75: 0,
      131: town,
      122: 0,
      123: 2400,
      124: -1500,
      126: 0,
      127: 0,
      128: 200,
      ...(channel >= 0 && { 163: channel }),
    });
    this.actor = Number(reply.get(9));
    return reply;
  }

  close(): void {
    this.peer.close();
  }
}
