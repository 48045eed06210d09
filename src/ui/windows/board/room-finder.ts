// The ways into a room: reading the list, making one, joining one, taking the first that is open.
import { pageClock, wallTime } from "../../../core/clock";
import { translate } from "../../../core/text";
import { roomSizeOf, roomsWithMatesFirst } from "../../../game/rules/mission-codes";
import { messageOf } from "../../../net/error-text";
import type { RoomEntry } from "../../../net/session/session-mission";
import { audioPlayer } from "../../../world/sound/audio";
import { type MissionRoom, setCurrentRoom } from "./current-room";
import { lowBagSlots } from "./parts";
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

  roomsFor(code: number): RoomEntry[] {
    return roomsWithMatesFirst(this.board.state.rooms.filter((room) => room.code === code));
  }

  /** The rooms of the area's or the friends' tab. */
  tabRooms(): RoomEntry[] {
    const { state, options } = this.board;
    const isHere = ({ town }: RoomEntry): boolean =>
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
  bagGate<T>(key: string, fn: () => T): T | null {
    const free = this.board.options.bagFree();
    const now = pageClock.now();
    const isWarned = this.bagAsk?.key === key && now - this.bagAsk.at < bagAskWindowMs;
    if (free === null || free >= lowBagSlots || isWarned) {
      this.bagAsk = null;
      return fn();
    }
    this.bagAsk = { key, at: now };
    audioPlayer.play("Sound/GUI/beep");
    this.board.update({
      msg: translate("กระเป๋าว่าง {free} ช่อง ของรางวัลอาจเก็บไม่ได้ (ขยายกระเป๋าได้ที่ Item Mall) กดอีกครั้งเพื่อไปต่อ", {
        free,
      }),
    });
    return null;
  }

  create(code: number): Promise<void> | null {
    return this.enterBy(`create${code}`, () => this.make(code));
  }

  join(room: RoomEntry): void {
    void this.enterBy(`join${room.id}`, () => {
      if (this.isFull(room)) throw new Error(translate("ห้องนี้เต็มแล้ว"));
      return this.enter(room);
    });
  }

  quickJoin(code: number): void {
    void this.enterBy(`quick${code}`, async () => {
      await this.loadRooms();
      for (const room of this.roomsFor(code).filter((listed) => !this.isFull(listed))) {
        const entered = await this.enter(room).catch(() => null);
        if (entered) return entered;
      }
      return this.make(code);
    });
  }

  private isFull({ code, players }: RoomEntry): boolean {
    return players >= roomSizeOf(this.board.options.missions.get(code));
  }

  private async make(code: number): Promise<MissionRoom> {
    const { options, state } = this.board;
    return { ...(await options.session.createMission(code, state.isPrivate)), code, randomLoot: false };
  }

  private async enter({ id, code }: RoomEntry): Promise<MissionRoom> {
    return { ...(await this.board.options.session.joinMission(id)), code };
  }

  private enterBy(key: string, ask: () => Promise<MissionRoom>): Promise<void> | null {
    if (this.isEntering) return null;
    return this.bagGate(key, async () => {
      this.isEntering = true;
      try {
        const room = await ask();
        setCurrentRoom(room);
        this.onEntered();
        this.board.update({ view: "team", sel: room.code, msg: "", slotMenu: null, moveFrom: null });
      } catch (error) {
        this.board.update({ msg: messageOf(error) });
      } finally {
        this.isEntering = false;
      }
    });
  }
}
