// The session's ground: connection, log-in, account, characters, entering a place as a player, in-game actions.
import { type Clock, realClock } from "../core/clock";
import { config } from "../core/config";
import { type Random, random } from "../core/random";
import { numbersOr } from "../core/read";
import { language, type TextKey, translate } from "../core/text";
import { type CharacterSlot, readCharacterSlot, readStats, type Stats } from "../game/rules/characters";
import { actions, keys, ops, statKeys, subs } from "./codes";
import { type EventListener, PeerSocket, type SocketClass } from "./peer";
import { isDone, isSet, jsonIn, numberIn, retOf, textIn } from "./replies";
import { byteMap, typed, type WireFields, type WireInput, type WireParams } from "./wire";

export interface SessionOptions {
  readonly Socket?: SocketClass;
  readonly clock?: Clock;
  readonly random?: Random;
}

/** A point in the server's coordinates, in metres. */
export interface ServerPoint {
  readonly x: number;
  readonly y: number;
  readonly z: number;
}

/** A unit vector on the ground, in the server's coordinates. */
export interface ServerDirection {
  readonly x: number;
  readonly z: number;
}

/** How the other players see a member of the staff. */
export interface GmLook {
  readonly hidden: boolean;
  readonly badge: boolean;
  readonly tag: number;
  readonly rank: number;
  readonly god: boolean;
}

export interface LogInOptions {
  /** True when the player typed it: only then may the server call off a pending deletion. */
  readonly byHand?: boolean;
  /** Called before each wait for a place on a full server. */
  readonly onQueue?: () => void;
}

/** What the account operation tells. Which fields hold depends on the sub-code. */
export interface AccountReply {
  readonly ret: number;
  readonly name: string | null;
  readonly pwd: string | null;
  readonly guest: boolean;
  /** A character-delete code is set. */
  readonly code: boolean;
  readonly display: string;
  readonly mustName: boolean;
  readonly nameOnce: boolean;
  readonly gm: boolean;
  /** What deleting a character asks for: 0 nothing, 1 the delete code, 2 the password. */
  readonly deleteMode: number;
  readonly rules: string | null;
  /** Of "is guest play open". */
  readonly open: boolean;
  /** Of the account state. */
  readonly mustBind: boolean;
  /** Of a deletion request: its date as Unix time in seconds. */
  readonly due: number;
  /** Of the account state: this log-in called a deletion off. */
  readonly calledOff: number;
}

/** The answer of an economy operation. What the state holds is known to the window that shows it. */
export interface EconReply {
  readonly ret: number;
  readonly state: unknown;
  readonly line: string | null;
  /** Seconds. */
  readonly wait: number;
  readonly name: string;
}

export interface NewCharacter {
  readonly slot: number;
  readonly cid: number;
  readonly name: string;
  readonly race: string;
  readonly skin: number;
  readonly level: 1;
}

const serverFull = -5;
const longestQueue = 20_000;

export const LoginErrorTexts: ReadonlyMap<number, TextKey> = new Map([
  [-1, "บัญชีนี้กำลังเล่นอยู่"],
  [-2, "เวอร์ชันไม่ตรงกับเซิร์ฟเวอร์"],
  [-3, "กรอกชื่อและรหัสผ่าน"],
  [-4, "เซิร์ฟเวอร์กำลังปิดปรับปรุง"],
  [serverFull, "เซิร์ฟเวอร์เต็ม รอสักครู่แล้วลองใหม่อีกครั้ง"],
  [-6, "ชื่อหรือรหัสผ่านไม่ถูกต้อง"],
  [-7, "เครื่องนี้ (IP เดียวกัน) เปิดเกมได้สูงสุด 2 จอ ปิดจอหนึ่งก่อนแล้วลองใหม่"],
  [-8, "ทีมงานเพิ่งเชิญบัญชีนี้ออกจากเกม เข้าใหม่ได้ในอีกสักครู่"],
  [-9, "บัญชีนี้มีคำขอลบรออยู่ เกมจึงไม่เข้าสู่ระบบให้เอง กดเข้าสู่ระบบด้วยตัวเองเพื่อยกเลิกคำขอลบ"],
] satisfies [number, TextKey][]);

const createErrorTexts: ReadonlyMap<number, TextKey> = new Map([
  [-2, "ชื่อนี้มีผู้ใช้แล้ว ลองชื่ออื่น"],
  [-3, "ชื่อมีตัวอักษรที่ใช้ไม่ได้ (ไทย อังกฤษ ตัวเลข หรือ _ 2-15 ตัว) หรือเป็นชื่อของระบบ (SYSTEM)"],
  [-4, "ชื่อนี้คล้ายทีมงาน/ผู้ดูแลเกม ใช้ไม่ได้"],
] satisfies [number, TextKey][]);

/** A log-in that the server refused, with its code. */
export class LoginError extends Error {
  constructor(readonly code: number) {
    const text = LoginErrorTexts.get(code);
    super(text ? translate(text) : translate("เข้าสู่ระบบไม่สำเร็จ ({code})", { code }));
  }
}

const scaled = (value: number, scale: number): number => Math.round(value * scale);
/** A scaled value beyond 16 bits goes out as the largest there is. */
const short = (value: number, scale: number): WireInput =>
  typed.short(Math.max(-0x8000, Math.min(0x7fff, scaled(value, scale))));

export class SessionBase {
  readonly net: PeerSocket;
  /** The account number; 0 before the log-in. */
  uid = 0;
  /** The log-in's whole reply. Its money keys are kept up to date by whoever hears event 11. */
  login: WireParams | null = null;
  /** Logs in again without a password. */
  resume: string | null = null;
  onTicket: ((ticket: string) => void) | null = null;

  // From the last createPlayer or changePlayer.
  channel: number | null = null;
  liveActors: number[] | null = null;
  stats: Stats | null = null;
  /** The own actor number; 0 for none. */
  actor = 0;
  charName: string | null = null;
  gmLook: GmLook | null = null;

  /** The id or ready text of the town's announcement, "0" for none. */
  announcement = "0";

  protected readonly clock: Clock;
  private readonly random: Random;
  // Truly private, so that no debugging hook on the page can read a typed password.
  #credentials: readonly [user: string, password: string] | null = null;

  constructor(address: string, options: SessionOptions = {}) {
    this.net = new PeerSocket(address, options);
    this.clock = options.clock ?? realClock;
    this.random = options.random ?? random;
  }

  // Connection ----------------------------------------------------------------------------------------------

  async connect(): Promise<void> {
    await this.net.connect();
  }

  on(code: number | "*", fn: EventListener): () => void {
    return this.net.on(code, fn);
  }

  close(): void {
    this.net.close();
  }

  protected async request(code: number, fields: WireFields = {}, timeout?: number): Promise<WireParams> {
    return (await this.net.op(code, fields, timeout)).params;
  }

  /** The common way of the economy operations. */
  async econ(code: number, fields: WireFields, timeout?: number): Promise<EconReply> {
    const reply = await this.request(code, fields, timeout);
    return {
      ret: retOf(reply),
      state: jsonIn(reply, keys.reply.state),
      line: textIn(reply, keys.reply.line),
      wait: numberIn(reply, keys.reply.why) ?? 0,
      name: textIn(reply, keys.reply.extra) ?? "",
    };
  }

  // Log-in and account --------------------------------------------------------------------------------------

  /** The user may also be "#ticket" or "#resume", with that ticket as the password. Waits while the server is full. */
  async logIn(
    user: string,
    password: string,
    { byHand = false, onQueue }: LogInOptions = {},
  ): Promise<WireParams> {
    const { logIn } = keys;
    const fields = {
      [logIn.user]: user,
      [logIn.password]: password,
      [logIn.byHand]: byHand ? 1 : 0,
      [logIn.language]: language,
    };
    let step = 500;
    let waited = 0;
    for (;;) {
      const reply = await this.request(ops.logIn, fields);
      const code = numberIn(reply, logIn.uid) ?? 0;
      if (code > 0) return this.loggedIn(code, reply, user, password);
      const wait = step * (0.5 + this.random());
      if (code !== serverFull || waited + wait > longestQueue) throw new LoginError(code);
      onQueue?.();
      await this.clock.wait(wait);
      waited += wait;
      step = Math.min(step * 2, 4000);
    }
  }

  private loggedIn(uid: number, reply: WireParams, user: string, password: string): WireParams {
    this.uid = uid;
    this.login = reply;
    this.#credentials = [user, password];
    const ticket = textIn(reply, keys.logIn.ticket);
    if (ticket) {
      this.resume = ticket;
      this.onTicket?.(ticket);
    }
    return reply;
  }

  /** Logs in again as the last time; after a log-in by ticket with the newest resume ticket, as the first is spent. */
  relog(): Promise<WireParams> {
    if (!this.#credentials || !this.canRelog) return Promise.reject(new LoginError(-3));
    const [user, password] = this.#credentials;
    return user.startsWith("#") ? this.logIn("#resume", this.resume ?? "") : this.logIn(user, password);
  }

  /** Whether relog has something to log in with. */
  get canRelog(): boolean {
    const user = this.credentialId;
    return user !== null && (!user.startsWith("#") || this.resume !== null);
  }

  /** The user that relog would log in, or null. */
  get credentialId(): string | null {
    return this.#credentials?.[0] ?? null;
  }

  setCredentials(user: string, password: string): void {
    this.#credentials = [user, password];
  }

  clearCredentials(): void {
    this.#credentials = null;
  }

  async account(sub: number, a: string = "", b: string = "", c: string | number = ""): Promise<AccountReply> {
    const reply = await this.request(ops.account, { 21: sub, 22: a, 23: b, 24: c });
    return {
      ret: retOf(reply),
      name: textIn(reply, 32),
      pwd: textIn(reply, 33),
      guest: isSet(reply, 34),
      code: isSet(reply, 35),
      display: textIn(reply, 36) ?? "",
      mustName: isSet(reply, 37),
      nameOnce: isSet(reply, 38),
      gm: isSet(reply, 39),
      deleteMode: numberIn(reply, 40) ?? 0,
      rules: textIn(reply, keys.reply.state),
      open: isSet(reply, 41),
      mustBind: isSet(reply, 41),
      due: numberIn(reply, 42) ?? 0,
      calledOff: numberIn(reply, 42) ?? 0,
    };
  }

  /** The server's rules for new characters, as `applyCreationRules` reads them. */
  async creationRules(): Promise<string | null> {
    return (await this.account(subs.account.creationRules)).rules;
  }

  async register(user: string, password: string, code = ""): Promise<{ ok: boolean; why: number }> {
    const { logIn } = keys;
    const fields = { [logIn.user]: user, [logIn.password]: password, [logIn.byHand]: 1, 23: code };
    const reply = await this.request(ops.register, fields);
    return { ok: retOf(reply) > 0, why: numberIn(reply, keys.reply.why) ?? -2 };
  }

  // Characters ----------------------------------------------------------------------------------------------

  /** All three, in the order of their slots. */
  async characters(): Promise<CharacterSlot[]> {
    const slots: CharacterSlot[] = [];
    while (slots.length < 3) slots.push(readCharacterSlot(await this.request(ops.character), this.uid));
    return slots;
  }

  /** The code is the delete code or the password, whichever the account state asks for. */
  async deleteCharacter(cid: number, code = ""): Promise<{ ok: boolean; why: number; codeWrong: boolean }> {
    const reply = await this.request(ops.deleteCharacter, { [keys.hero.cid]: cid, 23: code });
    const why = numberIn(reply, keys.reply.why) ?? 0;
    return { ok: isDone(reply), why, codeWrong: why === -4 };
  }

  async createCharacter(
    slot: number,
    name: string,
    race: string,
    skin: number,
    stats: readonly number[],
  ): Promise<NewCharacter> {
    const { hero } = keys;
    const reply = await this.request(ops.createCharacter, {
      [hero.cid]: this.uid * 10 + slot,
      [hero.name]: name,
      [hero.race]: race,
      [hero.skin]: skin,
      ...Object.fromEntries(statKeys.map((key, i) => [key, stats[i]])),
    });
    const given = textIn(reply, hero.name);
    if (given === null) throw new Error(translate(createErrorTexts.get(retOf(reply)) ?? "ช่องนี้มีตัวละครแล้ว"));
    return {
      slot,
      cid: numberIn(reply, hero.cid) ?? 0,
      name: given,
      race: textIn(reply, hero.race) ?? race,
      skin: numberIn(reply, hero.skin) ?? skin,
      level: 1,
    };
  }

  // Entering as a player ------------------------------------------------------------------------------------

  /** Gives the own actor number; 0 when the server did not let the character in. */
  async enterTown(
    town: number,
    cid: number,
    pos: ServerPoint,
    dir: ServerDirection = { x: 0, z: 1 },
    channel = -1,
  ): Promise<number> {
    const reply = await this.request(ops.leaveForTown, { [keys.enter.townName]: `town${town}` });
    this.announcement = textIn(reply, keys.enter.announcement) ?? "0";
    await this.request(ops.openTown);
    return this.createPlayer(town, cid, pos, dir, channel);
  }

  /** The place is a town's number, or the game's id. Gives what enterTown gives. */
  async createPlayer(
    place: number,
    cid: number,
    pos: ServerPoint,
    dir: ServerDirection = { x: 0, z: 1 },
    channel = -1,
  ): Promise<number> {
    const { hero, move, facing, enter } = keys;
    const reply = await this.request(ops.createPlayer, {
      [hero.cid]: cid,
      [hero.team]: 0,
      [enter.place]: place,
      [move.x]: scaled(pos.x, config.positionScale),
      [move.y]: scaled(pos.y, config.positionScale),
      [move.z]: scaled(pos.z, config.positionScale),
      [facing.x]: scaled(dir.x, config.facingScale),
      [facing.y]: 0,
      [facing.z]: scaled(dir.z, config.facingScale),
      ...(channel >= 0 && { [enter.channel]: channel }),
    });
    this.channel = numberIn(reply, enter.channel);
    this.liveActors = reply.has(enter.liveActors) ? numbersOr(reply.get(enter.liveActors)) : null;
    this.charName = textIn(reply, hero.name);
    this.gmLook = reply.has(enter.staffRank) ? readGmLook(reply) : null;
    return this.readPlayer(reply);
  }

  /** Goes on as another character of the account, inside a mission. */
  async changePlayer(
    cid: number,
    pos: ServerPoint,
    dir: ServerDirection = { x: 0, z: 1 },
    team = 0,
  ): Promise<WireParams> {
    const { hero, move, facing } = keys;
    const reply = await this.request(ops.changePlayer, {
      [hero.uid]: this.uid,
      [hero.cid]: cid,
      [hero.team]: typed.short(team),
      [move.x]: short(pos.x, config.positionScale),
      [move.y]: short(pos.y, config.positionScale),
      [move.z]: short(pos.z, config.positionScale),
      [facing.x]: short(dir.x, config.facingScale),
      [facing.y]: typed.short(0),
      [facing.z]: short(dir.z, config.facingScale),
    });
    this.readPlayer(reply);
    return reply;
  }

  private readPlayer(reply: WireParams): number {
    this.stats = readStats(reply);
    this.actor = numberIn(reply, keys.frame.actor) ?? 0;
    return this.actor;
  }

  // In-game actions: never answered -------------------------------------------------------------------------

  /** The envelope of all of them. */
  act(sub: number, fields: WireFields): void {
    this.net.send(ops.action, {
      [keys.action.code]: typed.byte(sub),
      [keys.action.payload]: byteMap(fields),
    });
  }

  move(pos: ServerPoint, speed: number, dirX: number, dirZ: number): void {
    const { move } = keys;
    this.act(actions.move, {
      [move.x]: short(pos.x, config.positionScale),
      [move.y]: short(pos.y, config.positionScale),
      [move.z]: short(pos.z, config.positionScale),
      [move.speed]: short(speed, config.directionScale),
      [move.directionX]: short(dirX, config.directionScale),
      [move.directionZ]: short(dirZ, config.directionScale),
    });
  }

  /** Spends a stat point on a stat, by its place in the stat order. */
  statUp(i: number): void {
    this.act(actions.statUp, { 115: typed.short(i) });
  }

  /** The value is the item's own, such as the new skin of a face change. */
  useItem(slot: number, value: number | null = null, qty = 1): void {
    this.act(actions.useItem, {
      117: typed.short(slot),
      ...(value !== null && { 21: value }),
      ...(qty > 1 && { 22: typed.short(qty) }),
    });
  }
}

function readGmLook(reply: WireParams): GmLook {
  const { enter } = keys;
  return {
    hidden: isSet(reply, enter.hidden),
    badge: isSet(reply, enter.badge),
    tag: numberIn(reply, enter.badge) ?? 0,
    rank: numberIn(reply, enter.staffRank) ?? 0,
    god: isSet(reply, enter.god),
  };
}
