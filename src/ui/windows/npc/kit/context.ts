// What the client flow hands to every keeper's window. Types only.
import type { CharacterSlot } from "../../../../game/rules/characters/characters";
import type { BagState } from "../../../../game/rules/items/bag-state";
import type { BagEntry } from "../../../../game/rules/items/items";
import type { StaticData } from "../../../../game/rules/static-data";
import type { GameSession } from "../../../../net/session/session";
import type { BagReply } from "../../../../net/session/session-town";
import type { RenderEngine } from "../../../../world/engine/engine";
import type { ChatPanel } from "../../../chat/chat-panel";

/** A reply as far as it tells of money and bag. */
interface MoneyChange extends Partial<BagReply> {
  readonly jil?: number | null;
  readonly rp?: number | null;
}

export interface NpcWindowContext {
  readonly game: {
    readonly ch: CharacterSlot | null;
    readonly gil: number;
    readonly bag: readonly BagEntry[];
    readonly bagState: BagState;
    readonly data: StaticData | null;
  };
  readonly session: GameSession;
  /** Its view moves out from under the window. */
  readonly engine: Pick<RenderEngine, "setRect">;
  readonly chat: Pick<ChatPanel, "say" | "system"> | null;
  onChange(change: MoneyChange): void;
  /** Reads bag and Gil again. Never fails. */
  onTraded(): Promise<void>;
  /** True when it was sorted. */
  onSortBag(): Promise<boolean>;
  /** Opens the mail writer, which leads back to the mailbox when a letter has gone. */
  writeMail(): void;
}
