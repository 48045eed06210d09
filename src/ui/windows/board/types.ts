// What the mission board is opened with, and what its panes share.
import type { Outside } from "../../../core/read";
import type { Shelf } from "../../../game/rules/mission-codes";
import type { MissionTable } from "../../../game/rules/mission-table";
import type { GameSession } from "../../../net/session/session";
import type { MissionRecords, RoomListEntry, StartedMission } from "../../../net/session/session-mission";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { ChatPanel } from "../../chat/chat-panel";

/** The quest that has sent the player to the board. */
export interface AutoQuestHandle {
  /** Its mission, which is selected at first. */
  readonly code: number;
  readonly hint: string;
  /** It asks for items. */
  readonly item: boolean;
  /** Auto-quest is on and not paused. */
  on(): boolean;
  pause(reason: string): void;
}

export interface MissionBoardOptions {
  readonly npc: string;
  readonly missions: MissionTable;
  /** The character's. */
  readonly level: number;
  readonly session: GameSession;
  readonly chat: ChatPanel | null;
  /** The player's own start has succeeded. */
  onStart(start: StartedMission & { readonly advance: boolean }): void;
  /** A pass has cleared a mission; the result is as the server has sent it. */
  onPass(result: Outside, code: number): void;
  readonly quest: AutoQuestHandle | null;
  readonly town: number | null;
  /** Null when the bag can't be counted. */
  bagFree(): number | null;
}

export interface BoardState {
  tab: "mission" | "area" | "friend";
  shelf: Shelf;
  view: "info" | "rooms" | "team";
  /** The selected mission's code. */
  sel: number | null;
  /** The room that is marked in the list. */
  pick: number | null;
  isPrivate: boolean;
  records: ReadonlyMap<number, MissionRecords>;
  rooms: readonly RoomListEntry[];
  /** The message line. */
  msg: string;
  /** The slot whose menu is open, and the one that waits for another to swap with. */
  slotMenu: number | null;
  moveFrom: number | null;
}

/** The board as its panes and helpers see it. */
export interface Board {
  readonly options: MissionBoardOptions;
  readonly state: BoardState;
  readonly life: Lifetime;
  readonly root: HTMLElement;
  /** The own room is about to start. */
  readonly isCounting: boolean;
  /** Changes the state and draws. */
  update(change?: Partial<BoardState>): void;
}
