// The ways into a room: reading the list, making one, joining one, taking the first that is open.
import { wallTime } from "../../../core/clock";
import { translate } from "../../../core/text";
import { roomSizeOf, roomsWithMatesFirst } from "../../../game/rules/mission-codes";
import {
  CurrentMissionRoom,
  findOwnSeat,
  inRoomText,
  type MissionRoom,
  setCurrentRoom,
} from "../../../net/current-room";
import { messageOf } from "../../../net/error-text";
import { isConnectionError } from "../../../net/replies";
import type { RoomListEntry } from "../../../net/session/session-mission";
import { guiSound } from "../../kit/gui-sound";
import { bagWarning, lowBagSlots } from "./parts";
import type { Board, BoardState } from "./types";

/** Seconds for which the warning of a nearly full bag stands, and a second press goes on. */
const warningTime = 8;

/** A tab reads the rooms again when the list is older than this. */
const listAges = { mission: 12_000, area: 3000, friend: 3000 } as const;

export class RoomFinder {
  private listedAt = 0;
  /** The button that has warned of the bag last. */
  private warnedBy = "";
  private dropTimer?: () => void;
  /** A second press while the first is on its way would make the player leave the room that he has just got. */
  private isEntering = false;

  constructor(
    private readonly board: Board,
    private readonly onEntered: () => void,
  ) {}

  roomsFor(code: number): RoomListEntry[] {
    return roomsWithMatesFirst(this.board.state.rooms.filter((room) => room.code === code));
  }

  /** The rooms of the area's or the friends' tab. */
  tabRooms(): RoomListEntry[] {
    const { state, options } = this.board;
    const isHere = ({ town }: RoomListEntry): boolean =>
      options.town === null || town === 0 || town === options.town;
    return roomsWithMatesFirst(
      state.rooms.filter((room) => (state.tab === "friend" ? room.mates.length > 0 : isHere(room))),
    );
  }

  showTab(tab: BoardState["tab"]): void {
    if (wallTime() - this.listedAt > listAges[tab]) {
      this.listedAt = wallTime();
      void this.loadRooms();
    }
    this.board.update({ tab });
  }

  async loadRooms(): Promise<void> {
    const { board } = this;
    try {
      board.update({ rooms: await board.options.session.missionRooms() });
    } catch (error) {
      board.update({ msg: messageOf(error) });
    }
  }

  /** With a nearly full bag the first press only warns; the same press again goes on. */
  bagGate(key: string, fn: () => unknown): void {
    const { board } = this;
    const warning = bagWarning(board.options.bagFree() ?? lowBagSlots);
    const isWarned = this.warnedBy === key && board.state.msg === warning;
    if (!this.isBagLow || CurrentMissionRoom?.withFullBag || isWarned) {
      this.dropTimer?.();
      fn();
      return;
    }
    this.warnedBy = key;
    guiSound("beep");
    board.update({ msg: warning });
    this.dropTimer?.();
    this.dropTimer = board.life.later(warningTime, () => {
      if (board.state.msg === warning) board.update({ msg: "" });
    });
  }

  private get isBagLow(): boolean {
    return (this.board.options.bagFree() ?? lowBagSlots) < lowBagSlots;
  }

  /** Doesn't warn of the bag: auto-quest has nobody who would press again. */
  create(code: number): Promise<void> {
    return this.enterBy(() => this.make(code));
  }

  pressCreate(code: number): void {
    this.bagGate(`create${code}`, () => this.create(code));
  }

  pressJoin(room: RoomListEntry): void {
    this.bagGate(`join${room.id}`, () =>
      this.enterBy(() => {
        if (this.isFull(room)) throw new Error(translate("ห้องนี้เต็มแล้ว"));
        return this.enter(room);
      }),
    );
  }

  pressQuickJoin(code: number): void {
    this.bagGate(`quick${code}`, () =>
      this.enterBy(async () => {
        await this.loadRooms();
        for (const room of this.roomsFor(code).filter((listed) => !this.isFull(listed))) {
          const entered = await this.enter(room).catch((error) => {
            // After a silence he may sit there already.
            if (isConnectionError(error)) throw error;
            return null;
          });
          if (entered) return entered;
        }
        return this.make(code);
      }),
    );
  }

  private isFull({ code, players }: RoomListEntry): boolean {
    return players >= roomSizeOf(this.board.options.missions.get(code));
  }

  private async make(code: number): Promise<MissionRoom> {
    const { options, state } = this.board;
    return { ...(await options.session.createMission(code, state.isPrivate)), code };
  }

  private async enter({ id, code }: RoomListEntry): Promise<MissionRoom> {
    return { ...(await this.board.options.session.joinMission(id)), code };
  }

  private async enterBy(ask: () => Promise<MissionRoom>): Promise<void> {
    if (this.isEntering) return;
    this.isEntering = true;
    /** In another town he may have read of his seat before the answer is here. */
    let known: number | undefined;
    try {
      const room = await ask()
        .finally(() => {
          known = CurrentMissionRoom?.id;
        })
        .catch(async (error) => {
          // Without an answer the server may keep a seat for the player all the same.
          const own = isConnectionError(error) ? await findOwnSeat(this.board.options.session) : null;
          if (own) return own;
          throw error;
        });
      setCurrentRoom({ ...room, withFullBag: this.isBagLow });
      if (this.board.life.disposed && room.id !== known) this.board.options.chat?.system(inRoomText);
      this.onEntered();
      this.board.update({ view: "team", sel: room.code, msg: "", slotMenu: null, moveFrom: null });
    } catch (error) {
      this.board.update({ msg: messageOf(error) });
    } finally {
      this.isEntering = false;
    }
  }
}
