// What the character window is given by its owner. Types only; a callback that is absent takes its button with it.

import type { CharacterSlot } from "../../../game/rules/characters/characters";
import type { LentSkill } from "../../../game/rules/characters/skill-tree";
import type { BagState } from "../../../game/rules/items/bag-state";
import type { BagEntry } from "../../../game/rules/items/items";
import type { PrizeOdds } from "../../../game/rules/items/prize-odds";
import type { DailyTask } from "../../../game/rules/quests/daily-tasks";
import type { StaticData } from "../../../game/rules/static-data";
import type { QuestReply } from "../../../net/session/character-records";
import type { GameSession } from "../../../net/session/session";
import type { Friend, GuildRecord } from "../../../net/session/session-social";
import type { ChatPanel } from "../../chat/chat-panel";
import type { Hud } from "../../hud/hud";

/** What the daily tab asks of whoever follows the day's tasks. */
export interface DailyTracker {
  /** Null until the server has told. */
  readonly set: { readonly swaps: number } | null;
  daily(): readonly DailyTask[];
  boss(): readonly DailyTask[];
  /** Seconds. */
  resetIn(): number;
  progress(task: DailyTask): number;
  canClaim(task: DailyTask): boolean;
  text(task: DailyTask): string;
  where(task: DailyTask): string;
  reward(task: DailyTask): string;
  missionName(code: number): string;
  load(): Promise<unknown>;
  claim(slot: number): Promise<unknown>;
  swap(slot: number): Promise<unknown>;
}

/** The part of the game record that the window shows. */
export interface CharacterGame {
  readonly ch: CharacterSlot | null;
  readonly data: StaticData | null;
  readonly townId: number | null;
  readonly gil: number;
  readonly bag: readonly BagEntry[];
  readonly bagState: BagState;
  readonly recipes: readonly number[];
  readonly prizeOdds?: PrizeOdds | null;
  readonly friends: readonly Friend[];
  readonly guild: GuildRecord | false | null;
  /** Both are there from the first town or mission on. */
  readonly daily?: DailyTracker;
  readonly quest?: { read(reply: QuestReply): unknown };
}

interface MissionInfo {
  readonly name: string;
  readonly summary: string;
  readonly objective: string;
}

export interface CharacterContext {
  readonly game: CharacterGame;
  readonly session: GameSession;
  readonly hud: Hud;
  /** That of the town or mission of the moment. */
  readonly chat: Pick<ChatPanel, "system" | "setChannel" | "history"> | null;
  inTown(): boolean;
  /** Null in a town. */
  mission(): MissionInfo | null;
  mana(): number;
  /** The account's characters. */
  slots(): readonly CharacterSlot[];
  /** The code of what the player rides; empty on foot. */
  mount(): string;

  /** Wears the piece in that bag slot; without a slot, takes it off. */
  onEquip(code: string, slot?: number): void;
  /** Puts a look on, or takes it off when it is the one in its place. */
  onFashion(code: string): void;
  onFashionShow(show: boolean): void;
  onUse(entry: BagEntry, count?: number): void;
  /** Why an item that can be used can't be used where the player is; else empty. */
  whyUnusable(code: string): string;
  onSortBag(): void;
  /** What lay in that slot has been thrown away. */
  onTrash(slot: number): void;
  loadPrizeOdds(): void;
  /** The own guild, for the window and for the name tag. Never fails. */
  loadGuild(): Promise<void>;
  onBook(code: string): void;
  onMarket(entry: BagEntry): void;
  onMail(entry: BagEntry): void;
  onOpenMall(code: string): void;

  /** With the stat to begin on, or -1. */
  onStatUp(stat: number): void;
  /** A skill has been learnt. */
  onSkills(): void;
  /** The next slot of the command bar that is clicked takes the command; null calls that off. */
  onPick(command: number | null): void;
  /** Both give false when nothing came of it. */
  onEmote(emote: number): boolean;
  onCast(command: number | null, support: LentSkill | null): boolean;

  onLeaveMission(): void;
  onWhisper(friend: Friend): void;
}
