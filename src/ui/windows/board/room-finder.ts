// The ways into a room: reading the list, making one, joining one, taking the first that is open.
import { pageClock, wallTime } from "../../../core/clock";
import { translate } from "../../../core/text";
import { roomSizeOf, roomsWithMatesFirst } from "../../../game/rules/mission-codes";
import { messageOf } from "../../../net/error-text";
import { isConnectionError } from "../../../net/replies";
import type { RoomListEntry } from "../../../net/session/session-mission";
import { guiSound } from "../../kit/gui-sound";
import { type MissionRoom, setCurrentRoom } from "./current-room";
import { bagWarning, lowBagSlots } from "./parts";
import type { Board, BoardState } from "./types";

const bagAskWindowMs = 8000;

/** A tab reads the rooms again when the list is older than this. */
const listAges = { mission: 12_000, area: 3000, friend: 3000 } as const;

export class RoomFinder {
  private listedAt = 0;
  private bagAsk: { key: string; at: number } | null = null;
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
    const free = this.board.options.bagFree();
    const now = pageClock.now();
    const isWarned = this.bagAsk?.key === key && now - this.bagAsk.at < bagAskWindowMs;
    if (free === null || free >= lowBagSlots || isWarned) {
      this.bagAsk = null;
      fn();
      return;
    }
    this.bagAsk = { key, at: now };
    guiSound("beep");
    this.board.update({ msg: bagWarning(free) });
  }

  /** Doesn't warn of the bag: auto-quest has nobody who would press again. */
  create(code: number): Promise<void> {
    return this.enterBy(code, () => this.make(code));
  }

  pressCreate(code: number): void {
    this.bagGate(`create${code}`, () => this.create(code));
  }

  pressJoin(room: RoomListEntry): void {
    this.bagGate(`join${room.id}`, () =>
      this.enterBy(room.code, () => {
        if (this.isFull(room)) throw new Error(translate("ห้องนี้เต็มแล้ว"));
        return this.enter(room);
      }),
    );
  }

  pressQuickJoin(code: number): void {
    this.bagGate(`quick${code}`, () =>
      this.enterBy(code, async () => {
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
    return { ...(await options.session.createMission(code, state.isPrivate)), code, randomLoot: false };
  }

  private async enter({ id, code }: RoomListEntry): Promise<MissionRoom> {
    return { ...(await this.board.options.session.joinMission(id)), code };
  }

  /** Without an answer the server may keep a seat for the player all the same, and others would wait for him there. */
  private async findOwnSeat(code: number): Promise<MissionRoom | null> {
    await this.loadRooms();
    for (const { id } of this.roomsFor(code)) {
      const room = await this.board.options.session.missionRefresh(id).catch(() => null);
      if (room) return { ...room, code };
    }
    return null;
  }

  private async enterBy(code: number, ask: () => Promise<MissionRoom>): Promise<void> {
    if (this.isEntering) return;
    this.isEntering = true;
    try {
      const room = await ask().catch(async (error) => {
        const own = isConnectionError(error) ? await this.findOwnSeat(code) : null;
        if (own) return own;
        throw error;
      });
      setCurrentRoom(room);
      this.onEntered();
      this.board.update({ view: "team", sel: room.code, msg: "", slotMenu: null, moveFrom: null });
    } catch (error) {
      this.board.update({ msg: messageOf(error) });
    } finally {
      this.isEntering = false;
    }
  }
}
