// Mission rooms as the server writes them: slots, races, the room itself, hard mode.
import { refusalTexts } from "../../core/text";
import { keys, refusals } from "../codes";
import { numberIn, numberOf, textIn } from "../replies";
import type { WireParams } from "../wire";

export const SlotStates = ["close", "public", "private"] as const;
export type SlotState = (typeof SlotStates)[number];

export interface RoomMember {
  readonly uid: number;
  readonly name: string;
  readonly lv: number;
  readonly ready: boolean;
  readonly slot: number;
}

interface EmptySlot {
  readonly uid: 0;
  readonly state: SlotState;
  readonly slot: number;
}

export type RoomSlot = RoomMember | EmptySlot;

export interface RoomSeats {
  readonly members: RoomMember[];
  /** All slots; the host has the first. */
  readonly slots: RoomSlot[];
  /** Account number to race code. */
  readonly races: Map<number, string>;
}

export interface RoomRecord extends RoomSeats {
  readonly id: number;
  readonly randomLoot: boolean;
  /** A guild has called a boss for it. */
  readonly boss: boolean;
}

export interface OwnRoom extends RoomRecord {
  /** The mission's. */
  readonly code: number;
}

export interface HardMode {
  /** Percent of the usual hit points. */
  readonly hp: number;
  /** Percent of the usual attack. */
  readonly atk: number;
}

const roomErrorText = refusalTexts(refusals.joinRoom, {
  gone: "ไม่พบห้องนี้แล้ว",
  noSeat: "ห้องนี้ไม่มีช่องว่างที่คุณเข้าได้",
  removed: "หัวหน้าห้องเอาคุณออกจากทีมแล้ว",
});

/** Reads "uid,name,x,level,ready" for a taken slot and "0,state" for an empty one, joined by "%". */
export function readSlots(text: string | null): RoomSlot[] {
  if (!text || text === "0") return [];
  return text.split("%").map((part, slot): RoomSlot => {
    const [uidText, second = "", , lv, ready] = part.split(",");
    const uid = numberOf(uidText);
    if (uid > 0) return { uid, name: second, lv: numberOf(lv), ready: ready === "1", slot };
    return { uid: 0, state: SlotStates[numberOf(second, -1)] ?? "public", slot };
  });
}

const isMember = (slot: RoomSlot): slot is RoomMember => slot.uid > 0;
export const readMembers = (text: string | null): RoomMember[] => readSlots(text).filter(isMember);

/** Reads "uid%race,...". */
export function readRaces(text: string | null): Map<number, string> {
  const races = new Map<number, string>();
  for (const entry of (text ?? "").split(",")) {
    const [uid, race, more] = entry.split("%");
    if (race !== undefined && more === undefined) races.set(numberOf(uid), race);
  }
  return races;
}

/** The seats that a reply or event 200 carries. */
export function readSeats(reply: WireParams): RoomSeats {
  const slots = readSlots(textIn(reply, keys.room.slots));
  return { members: slots.filter(isMember), slots, races: readRaces(textIn(reply, keys.room.races)) };
}

export const readRecord = (id: number, reply: WireParams): RoomRecord => ({
  id,
  ...readSeats(reply),
  randomLoot: numberIn(reply, keys.room.randomLoot) === 1,
  boss: (numberIn(reply, keys.room.guildBoss) ?? 0) > 0,
});

/** The server itself has said that the player is not, or won't be, in a room. */
export class RoomRefusal extends Error {}

/** The room of a join reply; fails with the reason when the server said no. */
export function readRoom(id: number, reply: WireParams): RoomRecord {
  const code = numberIn(reply, keys.room.id);
  if (code === null || code <= 0) throw new RoomRefusal(roomErrorText(code, "เข้าห้องไม่ได้"));
  return readRecord(id, reply);
}

/** The stronger guild boss, or null. */
export function readHard(reply: WireParams): HardMode | null {
  const hp = numberIn(reply, keys.start.hardHp) ?? 0;
  return hp > 0 ? { hp, atk: numberIn(reply, keys.start.hardAttack) ?? 100 } : null;
}
