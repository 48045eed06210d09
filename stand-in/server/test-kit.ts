// For tests: a server on a free port, and players who talk to it over real sockets.
import { WebSocket } from "ws";
import { type Clock, realClock } from "../../src/core/clock";
import { raceStartStats } from "../../src/game/rules/characters/start-stats";
import { keys, ops, statKeys, subs } from "../../src/net/codes";
import { GameSession } from "../../src/net/session/session";
import { LoginError } from "../../src/net/session/session-base";
import { FrameKind, type WireFields, type WireParams, type WireValue } from "../../src/net/wire";
import { type LocalServer, type ServerOptions, startServer } from "./index";

/** Knows nothing of the sample content unless a test brings some. */
export const startTrial = (options: ServerOptions = {}): Promise<LocalServer> =>
  startServer({ port: 0, state: null, assets: "none", seed: "none", log: () => {}, ...options });

/** Only ends what hangs: a busy machine may take its time. */
const patience = 120_000;
const patientClock: Clock = { ...realClock, setTimeout: (fn) => realClock.setTimeout(fn, patience) };

export interface TrialEvent {
  code: number;
  actor: WireValue | undefined;
  payload: WireParams;
}

/** A client's session with a memory of what it has heard. */
export class TrialPlayer {
  readonly events: TrialEvent[] = [];
  closed = false;
  private readonly hooks = new Set<() => void>();

  private constructor(readonly session: GameSession) {
    const { code, actor, payload } = keys.frame;
    session.on("*", (params) => {
      this.events.push({
        code: Number(params.get(code)),
        actor: params.get(actor),
        payload: params.get(payload) as WireParams,
      });
      for (const hook of this.hooks) hook();
    });
    session.net.onclose = () => {
      this.closed = true;
      for (const hook of this.hooks) hook();
    };
  }

  static async connect(server: LocalServer): Promise<TrialPlayer> {
    const session = new GameSession(server.socketUrl, { Socket: WebSocket, clock: patientClock });
    await session.connect();
    return new TrialPlayer(session);
  }

  /** A new guest with one character. */
  static async join(server: LocalServer, name: string, race = "wlf"): Promise<TrialPlayer> {
    const player = await TrialPlayer.connect(server);
    const guest = await player.session.account(subs.account.makeGuest);
    await player.session.logIn(guest.name ?? "", guest.pwd ?? "", { byHand: true });
    await player.create(1, name, race);
    return player;
  }

  get uid(): number {
    return this.session.uid;
  }

  get actor(): number {
    return this.session.actor;
  }

  get ticket(): string {
    return this.session.resume ?? "";
  }

  /** A request as no honest client might send it. */
  send(code: number, fields: WireFields = {}): void {
    this.session.net.send(code, fields);
  }

  async op(code: number, fields: WireFields = {}): Promise<WireParams> {
    return (await this.session.net.op(code, fields)).params;
  }

  raw(bytes: Uint8Array<ArrayBuffer>): void {
    this.session.net.ws?.send(bytes);
  }

  /** For a server whose time is scripted: a socket without heartbeats is soon taken for dead. */
  beat(): void {
    this.raw(new Uint8Array([FrameKind.heartbeat, 0, 0, 0, 0, 0, 0, 0, 0]));
  }

  /** Waits until something that the socket brings makes it true. */
  async until(what: string, test: () => boolean): Promise<void> {
    if (test()) return;
    await new Promise<void>((done, fail) => {
      const hook = (): void => {
        if (!test()) return;
        clearTimeout(timer);
        this.hooks.delete(hook);
        done();
      };
      const timer = setTimeout(() => fail(new Error(`Waited in vain for ${what}`)), patience);
      this.hooks.add(hook);
    });
  }

  heard(code: number): TrialEvent[] {
    return this.events.filter((event) => event.code === code);
  }

  /** The first event of that code since the last `forget`, or the next one. */
  async hears(code: number): Promise<TrialEvent> {
    await this.until(`event ${code}`, () => this.heard(code).length > 0);
    return this.heard(code)[0] as TrialEvent;
  }

  forget(): void {
    this.events.length = 0;
  }

  /** Gives the server the time to answer: what it would have sent before has come by then. */
  async settled(): Promise<void> {
    await this.session.serverStatus();
  }

  /** The account number, or the code of the refusal. */
  async logIn(id: string, password: string, byHand = true): Promise<number> {
    try {
      await this.session.logIn(id, password, { byHand });
      return this.uid;
    } catch (error) {
      if (error instanceof LoginError) return error.code;
      throw error;
    }
  }

  create(slot: number, name: string, race: string): Promise<WireParams> {
    const { hero } = keys;
    const stats = Object.fromEntries(raceStartStats(race).map((value, i) => [statKeys[i], value]));
    const fields = {
      [hero.cid]: this.uid * 10 + slot,
      [hero.name]: name,
      [hero.race]: race,
      [hero.skin]: 101,
    };
    return this.op(ops.createCharacter, { ...fields, ...stats });
  }

  /** Gives the channel. */
  async enter(town = 30, channel = -1, slot = 1): Promise<number | null> {
    const start = { x: 0, y: 48, z: -30 };
    await this.session.enterTown(town, this.uid * 10 + slot, start, { x: 0, z: 1 }, channel);
    return this.session.channel;
  }

  close(): void {
    this.session.close();
  }
}
