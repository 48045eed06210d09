// The session's operations on mission rooms, running missions, loot, the mission pass and the duel queue.
import { listOr, numberOr } from "../../core/read";
import { type TextKey, translate } from "../../core/text";
import { splitCodes } from "../../game/rules/items/items";
import { events, keys, ops, subs } from "../codes";
import {
  entriesIn,
  isDone,
  type JsonReply,
  jsonIn,
  jsonOf,
  jsonReply,
  numberIn,
  numberOf,
  payloadOf,
  textIn,
} from "../replies";
import type { WireParams } from "../wire";
import {
  type HardMode,
  type OwnRoom,
  type RoomRecord,
  type RoomSeats,
  readHard,
  readMembers,
  readRaces,
  readRecord,
  readRoom,
  readSeats,
  readSlots,
} from "./room-records";
import type { EconReply } from "./session-base";
import { MarketSession } from "./session-market";

export interface RoomListEntry {
  readonly id: number;
  /** The mission's. */
  readonly code: number;
  readonly players: number;
  readonly owner: string;
  readonly town: number;
  /** Friends and guild mates inside. */
  readonly mates: string[];
}

export interface SeatsReply extends RoomSeats {
  readonly ok: boolean;
}

/** A started game, as the room's owner and, by event 138, its members hear of it. */
export interface StartedMission {
  readonly gameId: number;
  readonly code: number;
  /** Account numbers by place, "0" for an empty one. */
  readonly members: string[];
  /** The guild boss's tier, or 0. */
  readonly guildBoss: number;
  readonly hard: HardMode | null;
  /** Of the room's members when it started; empty when the server doesn't say. */
  readonly levels: readonly number[];
}

export interface MissionGoal {
  readonly goal: number;
  readonly kills: number;
  /** Seconds. */
  readonly limit: number;
  readonly elapsed: number;
  readonly targets: string[];
  readonly survive: boolean;
  readonly protect: string[];
  readonly stage: number;
}

/** A mission that the account can go back to. */
export interface PendingMission extends StartedMission {
  readonly cid: number;
  readonly name: string;
  readonly town: number;
  readonly snapshot: string;
  /** Seconds for which the place is kept. */
  readonly left: number;
  readonly players: number;
  readonly stage: number;
  readonly kills: number;
  readonly elapsed: number;
  readonly limit: number;
}

export interface MissionRecords {
  readonly wins: number;
  readonly losses: number;
  readonly withdraws: number;
  /** The best grade: 0 S to 4 D, 5 none. */
  readonly best: number;
}

const StartMissionErrorTexts: ReadonlyMap<string, TextKey> = new Map([
  ["festival", "ด่านเทศกาลปิดแล้ว"],
  ["guildboss", "บอสกิลด์ต้องมีสมาชิกกิลด์ครบตามขั้นต่ำ"],
  ["ready", "Not all players are ready: สมาชิกทุกคนต้องกดพร้อม (Ready) ก่อน"],
] satisfies [string, TextKey][]);

const startError = (reply: WireParams): Error =>
  new Error(translate(StartMissionErrorTexts.get(textIn(reply, keys.reply.why) ?? "") ?? "เริ่มภารกิจไม่ได้"));

const seatsReply = (reply: WireParams): SeatsReply => ({ ok: isDone(reply), ...readSeats(reply) });

export class MissionSession extends MarketSession {
  static readonly slots = readSlots;
  static readonly members = readMembers;
  static readonly races = readRaces;
  static readonly room = readRoom;
  static readonly hardOf = readHard;

  // Rooms ---------------------------------------------------------------------------------------------------

  async missionRooms(): Promise<RoomListEntry[]> {
    const reply = await this.request(ops.rooms);
    const more = new Map(
      listOr(jsonIn(reply, keys.reply.state)).map((row) => {
        const [id, town, mates] = listOr(row);
        return [id, { town: numberOr(town), mates: listOr(mates).map(String) }];
      }),
    );
    return entriesIn(reply, keys.room.list)
      .map((entry) => entry.split("%"))
      .filter((parts) => parts.length >= 3)
      .map(([idText, code, players, owner = ""]) => {
        const id = numberOf(idText);
        const { town, mates } = more.get(id) ?? { town: 0, mates: [] };
        return { id, code: numberOf(code), players: numberOf(players), owner, town, mates };
      });
  }

  /** Where the server counts the player in. Null for no room, undefined from a server that doesn't say. */
  async ownRoom(): Promise<OwnRoom | null | undefined> {
    const reply = await this.request(ops.rooms);
    const id = numberIn(reply, keys.room.id);
    if (id === null) return undefined;
    return id > 0 ? { ...readRecord(id, reply), code: numberIn(reply, keys.room.code) ?? 0 } : null;
  }

  async createMission(code: number, isPrivate = false): Promise<RoomRecord> {
    const { room } = keys;
    const fields = { [room.code]: code, [room.private]: isPrivate ? 1 : 0 };
    const reply = await this.request(ops.createRoom, fields);
    const id = numberIn(reply, room.id) ?? 0;
    if (id > 0) return readRecord(id, reply);
    throw new Error(
      textIn(reply, keys.reply.why) === "festival"
        ? translate("ด่านเทศกาลยังไม่เปิด ดูเวลาได้ที่ กิจกรรม / รางวัล > ตารางกิจกรรม")
        : translate("สร้างห้องไม่ได้"),
    );
  }

  async joinMission(id: number): Promise<RoomRecord> {
    const { room } = keys;
    return readRoom(id, await this.request(ops.joinRoom, { [room.id]: id, [room.join]: 1 }));
  }

  async missionRefresh(id: number): Promise<RoomRecord> {
    const { room } = keys;
    return readRoom(id, await this.request(ops.joinRoom, { [room.id]: id, [room.refresh]: 1 }));
  }

  /** Sets an empty slot's state, as its place in SlotStates. Closing a taken slot removes the member. */
  async missionSlot(room: number, slot: number, state: number): Promise<SeatsReply> {
    return seatsReply(await this.roomSlot(room, { 21: subs.roomSlot.state, 22: slot, 23: state }));
  }

  /** `host` is true when it was refused because the host's own slot is concerned. */
  async missionSwap(room: number, a: number, b: number): Promise<SeatsReply & { readonly host: boolean }> {
    const reply = await this.roomSlot(room, { 21: subs.roomSlot.swap, 22: a, 23: b });
    return { ...seatsReply(reply), host: textIn(reply, keys.reply.why) === "host" };
  }

  async missionReady(room: number, slot: number): Promise<SeatsReply> {
    return seatsReply(await this.roomSlot(room, { 21: subs.roomSlot.ready, 22: slot, 23: 1 }));
  }

  async missionRandomLoot(room: number, on: boolean): Promise<void> {
    await this.roomSlot(room, { 23: 1, [keys.room.randomLoot]: on ? 1 : 0 });
  }

  private roomSlot(room: number, fields: { readonly [key: number]: number }): Promise<WireParams> {
    return this.request(ops.roomSlot, { [keys.room.id]: room, ...fields });
  }

  /** Hears every change of the own room. Gives back the way to stop. */
  onRoster(fn: (roster: RoomRecord) => void): () => void {
    return this.on(events.room, (event) => {
      const payload = payloadOf(event);
      if (payload) fn(readRecord(numberIn(payload, keys.room.id) ?? 0, payload));
    });
  }

  /** Leaves a room. */
  async leaveMission(room: number): Promise<void> {
    await this.request(ops.leaveRoom, { [keys.room.id]: room });
  }

  // Starting and running ------------------------------------------------------------------------------------

  async startMission(room: number): Promise<StartedMission> {
    const { start } = keys;
    const reply = await this.request(ops.startMission, { [keys.room.id]: room });
    if (numberIn(reply, start.result) !== 1) throw startError(reply);
    return readStart(reply);
  }

  /** Tells the room that the start is being counted down. */
  async missionCountdown(room: number): Promise<void> {
    const fields = { [keys.room.id]: room, 21: 0, [keys.room.countdown]: 1 };
    const reply = await this.request(ops.startMission, fields);
    if (numberIn(reply, keys.start.result) === -1) throw startError(reply);
  }

  /** Gives the party's stage, if the server says it. A refusal shows only in its silence afterwards. */
  async joinGame(gameId: number, code: number): Promise<number | null> {
    const fields = { [keys.start.gameId]: gameId, [keys.start.code]: code };
    return numberIn(await this.request(ops.joinGame, fields), keys.mission.stage);
  }

  async gameReady(): Promise<void> {
    await this.request(ops.gameReady);
  }

  /** Gives up the place in the running game. */
  async leaveGame(): Promise<void> {
    await this.request(ops.leaveGame);
  }

  async missionInfo(): Promise<MissionGoal> {
    const { mission } = keys;
    const reply = await this.request(ops.missionInfo);
    return {
      goal: numberIn(reply, mission.goal) ?? 0,
      kills: numberIn(reply, mission.kills) ?? 0,
      limit: numberIn(reply, mission.limit) ?? 0,
      elapsed: numberIn(reply, mission.elapsed) ?? 0,
      targets: splitCodes(textIn(reply, mission.targets)),
      survive: numberIn(reply, mission.survive) === 1,
      protect: splitCodes(textIn(reply, mission.protect)),
      stage: numberIn(reply, mission.stage) ?? 0,
    };
  }

  /** 2 it is yours, 3 it is gone, 0 refused. */
  async lootPick(key: number, pick: number): Promise<number | null> {
    return numberIn(await this.request(ops.lootPick, { 21: key, 22: pick }), 31);
  }

  /** By mission code. */
  async missionRecords(): Promise<Map<number, MissionRecords>> {
    const entries = entriesIn(await this.request(ops.missionRecords), 150);
    return new Map(
      entries.map((entry) => {
        const [code = 0, wins = 0, losses = 0, withdraws = 0, best = 0] = entry
          .split("%")
          .map((part) => numberOf(part));
        return [code, { wins, losses, withdraws, best }];
      }),
    );
  }

  /** Asks for a mission to go back to (0), takes it up again (1), or gives it up (2). */
  resumeMission(mode: 2): Promise<boolean>;
  resumeMission(mode?: 0 | 1): Promise<PendingMission | null>;
  async resumeMission(mode: 0 | 1 | 2 = 0): Promise<PendingMission | boolean | null> {
    const reply = await this.request(ops.resume, { 21: mode });
    if (mode === subs.resume.giveUp) return isDone(reply);
    return isDone(reply) ? readPending(reply) : null;
  }

  /** Leaves a snapshot of the run with the server. One that can't be sent is no loss: the next follows soon. */
  saveRun(snapshot: string): void {
    try {
      this.net.send(ops.resume, { 21: subs.resume.snapshot, [keys.pending.snapshot]: snapshot });
    } catch {
      // The copy on this device stays.
    }
  }

  // Mission pass and duel queue -----------------------------------------------------------------------------

  /** 0 reads; 1 passes the mission of a code at once. */
  missionPass(sub: number, code = 0): Promise<EconReply> {
    const fields = { 21: sub, 22: code, ...(sub === subs.missionPass.use && { 23: 1 }) };
    return this.econ(ops.missionPass, fields);
  }

  async passPreview(code: number): Promise<EconReply & { readonly preview: unknown }> {
    const reply = await this.econ(ops.missionPass, { 21: subs.missionPass.preview, 22: code });
    return { ...reply, preview: jsonOf(reply.line) };
  }

  /** Answers like lootPick. */
  async passPick(item: number, key: number): Promise<number> {
    return (await this.econ(ops.missionPass, { 21: subs.missionPass.pick, 22: item, 23: key })).ret;
  }

  async passClose(key = 0): Promise<EconReply | null> {
    try {
      return await this.econ(ops.missionPass, { 21: subs.missionPass.close, 23: Math.trunc(key) });
    } catch {
      return null;
    }
  }

  /** The pass result whose loot still waits, or null. */
  async passOpen(): Promise<unknown> {
    const { ret, line } = await this.econ(ops.missionPass, { 21: subs.missionPass.open });
    return ret === 1 ? jsonOf(line) : null;
  }

  /** Looks at (0), joins (1) or leaves (2) the ranked duel queue. */
  async duelQueue(sub: number): Promise<JsonReply> {
    return jsonReply(await this.request(ops.duelQueue, { 21: sub }));
  }
}

/** Reads a started game from a start reply or from event 138's payload. */
export function readStart(reply: WireParams): StartedMission {
  const { start } = keys;
  return {
    gameId: numberIn(reply, start.gameId) ?? 0,
    code: numberIn(reply, start.code) ?? 0,
    members: splitCodes(textIn(reply, start.members)),
    guildBoss: numberIn(reply, start.guildBoss) ?? 0,
    hard: readHard(reply),
    levels: splitCodes(textIn(reply, start.levels)).map((level) => numberOf(level)),
  };
}

function readPending(reply: WireParams): PendingMission {
  const { pending } = keys;
  const number = (key: number): number => numberIn(reply, key) ?? 0;
  return {
    ...readStart(reply),
    cid: number(pending.cid),
    name: textIn(reply, pending.name) ?? "",
    town: number(pending.town),
    snapshot: textIn(reply, pending.snapshot) ?? "",
    left: number(pending.left),
    players: number(pending.players),
    stage: number(pending.stage),
    kills: number(pending.kills),
    elapsed: number(pending.elapsed),
    limit: number(pending.limit),
  };
}
