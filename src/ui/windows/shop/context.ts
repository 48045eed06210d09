// What the shop window gets from the client, and what its pages get from the window. Types only.
import type { Outside } from "../../../core/read";
import type { Scope } from "../../../core/scope";
import type { CharacterSlot } from "../../../game/rules/characters/characters";
import type { BagState } from "../../../game/rules/items/bag-state";
import type { BagEntry } from "../../../game/rules/items/items";
import type { PrizeOdds } from "../../../game/rules/items/prize-odds";
import type { ItemRecord, ItemTable, StaticData } from "../../../game/rules/static-data";
import type { GameSession } from "../../../net/session/session";

export type ShopTab = "mall" | "market" | "exchange" | "gift";

export interface ShopOptions {
  /** The bag slot that the market's selling page begins on. */
  readonly sell?: number;
  /** The item that the item mall begins on. */
  readonly focus?: string;
}

export interface ShopContext {
  readonly game: {
    readonly ch: CharacterSlot | null;
    readonly data: StaticData | null;
    readonly gil: number;
    readonly bag: readonly BagEntry[];
    readonly bagState: BagState;
    readonly prizeOdds?: PrizeOdds | null;
  };
  readonly session: GameSession;
  readonly chat: { system(text: string): void } | null;
  /** Both take the shop's place, and give it back when they close. */
  openBook(code: string, tab: ShopTab): void;
  openAccount(): void;
  /** The window is drawn again when they have come. */
  loadPrizeOdds(): void;
  /** After a request without an answer. Never fails. */
  rereadBag(): Promise<void>;
}

export interface ShopFrame {
  readonly ctx: ShopContext;
  readonly page: HTMLElement;
  readonly scope: Scope;
  readonly items: ItemTable;
  /** False once the window has closed. An answer that comes late asks this before it draws. */
  shows(tab: ShopTab): boolean;
  show(tab: ShopTab): Promise<void>;
  /** An empty text clears the message line. */
  say(text: string, bad?: boolean): void;
  /** A code that nobody knows is its own name. */
  item(code: string): ItemRecord & { readonly name: string };
  keepItems(records: Outside): void;
  icon(code: string): HTMLElement;
}
