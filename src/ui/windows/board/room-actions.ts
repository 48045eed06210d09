// What a player does in his room, and how the board keeps the room as the server knows it.
import { type TextKey, translate } from "../../../core/text";
import {
  CurrentMissionRoom,
  clearCurrentRoom,
  type MissionRoom,
  quitRoom,
  rereadRoom,
  takeSeats,
} from "../../../net/current-room";
import { messageOf } from "../../../net/error-text";
import { type SlotState, SlotStates } from "../../../net/session/room-records";
import type { SeatsReply } from "../../../net/session/session-mission";
import { guiSound } from "../../kit/gui-sound";
import type { Board } from "./types";

const hostSlotText = "Cannot change host player slot: ย้ายช่องของหัวหน้าห้องไม่ได้";

/** Tells why something isn't done, with the sound of a refusal. */
export function refuse(board: Board, text: TextKey): void {
  guiSound("toggle");
  board.update({ msg: translate(text) });
}

export class RoomActions {
  constructor(
    private readonly board: Board,
    /** The player is out of the room; the text says why. */
    private readonly onLost: (text: string) => void,
  ) {}

  /** False when the player's room is another one by now, or none. */
  async refresh(room: MissionRoom): Promise<boolean> {
    const refusal = await rereadRoom(this.board.options.session, room);
    if (refusal !== null) this.onLost(refusal);
    return CurrentMissionRoom === room;
  }

  async swap(room: MissionRoom, a: number, b: number): Promise<void> {
    if (a === 0 || b === 0) return refuse(this.board, hostSlotText);
    const reply = this.board.options.session.missionSwap(room.id, a, b);
    await this.arrange(room, reply, ({ host }) => (host ? hostSlotText : "สลับช่องนี้ไม่ได้"));
  }

  async ready(room: MissionRoom, slot: number): Promise<void> {
    await this.arrange(room, this.board.options.session.missionReady(room.id, slot), () => "กดพร้อมไม่ได้");
  }

  /** Closing a slot sends away who has it. */
  setSlot(room: MissionRoom, slot: number, state: SlotState): Promise<boolean> {
    this.board.update({ slotMenu: null });
    const reply = this.board.options.session.missionSlot(room.id, slot, SlotStates.indexOf(state));
    return this.arrange(room, reply, () => "ตั้งช่องนี้ไม่ได้");
  }

  async kick(room: MissionRoom, slot: number): Promise<void> {
    const member = room.members.find((one) => one.slot === slot);
    await this.setSlot(room, slot, "close");
    if (!member || room.slots[slot]?.uid === member.uid) return;
    await this.setSlot(room, slot, this.board.state.isPrivate ? "private" : "public");
    this.board.update({ msg: translate("เชิญ {name} ออกจากทีมแล้ว", { name: member.name }) });
  }

  /** The box shows the wish at once; the next push of the room shows the truth. */
  setLoot(room: MissionRoom, on: boolean): void {
    room.randomLoot = on;
    this.board.options.session.missionRandomLoot(room.id, on).catch(() => {});
    this.board.update();
  }

  async leave(room: MissionRoom): Promise<void> {
    await quitRoom(this.board.options.session, room.id).catch(() => {});
    if (CurrentMissionRoom !== room) return;
    clearCurrentRoom();
    this.onLost("");
  }

  private async arrange<Reply extends SeatsReply>(
    room: MissionRoom,
    request: Promise<Reply>,
    refusal: (reply: Reply) => TextKey,
  ): Promise<boolean> {
    try {
      const reply = await request;
      takeSeats(room, reply);
      this.board.update({ msg: reply.ok ? "" : translate(refusal(reply)) });
      return reply.ok;
    } catch (error) {
      this.board.update({ msg: messageOf(error) });
      return false;
    }
  }
}
