// What the rule for using items is asked with, and what it answers. Towns and missions share it.
import type { SupportPayload } from "../buffs/payloads";

/** The player himself, another player, or a monster. */
export interface ItemTarget {
  readonly self?: boolean;
  readonly actor?: number;
  readonly ally?: boolean;
  readonly dead?: boolean;
  /** Seconds since he fell. */
  readonly deadFor?: number;
  readonly monster?: boolean;
}

export interface ItemUseState {
  /** The player can't act now. */
  readonly busy: boolean;
  readonly place: "mission" | "town";
  /** The mission's code or the town's number. */
  readonly gameCode: number;
  /** The player's height in the world. */
  readonly y: number;
  readonly race: string;
  /** Whether a skill is learnt. */
  has(skill: number): boolean;
  readonly level?: number;
  readonly rank?: number;
  /** Items are allowed in this place. */
  readonly canUseItem: boolean;
  readonly specialForm: boolean;
  /** Riding, or in another body. */
  readonly transformed: boolean;
  /** Inventory keys owned. */
  readonly keys?: number;
  readonly emptySlots?: number;
  /** Seconds until an item of that kind may be used again. */
  timeLeft(kind: string): number;
  readonly target: ItemTarget | null;
  readonly sp: number;
  readonly maxHp: number;
  readonly maxMp: number;
}

export interface ItemUseRefusal {
  readonly refuse: string;
  /** Not in this place or form at all: a line in the chat. Other refusals pass, and are a game message. */
  readonly notice?: true;
  readonly sound?: true;
  readonly quiet?: true;
}

export interface ItemUsePlan {
  /** The caller starts the cooldown of this kind. */
  readonly kind: string;
  /** Seconds. */
  readonly cooldown: number;
  /** The effect is the server's. */
  readonly here?: true;
  /** The item isn't used up. */
  readonly keep?: true;
  /** The use effect to play on the player, for everybody to see. */
  readonly fx?: number;
  /** The special item to play in the world. */
  readonly useItem?: number;
  /** What the player rides afterwards. */
  readonly ride?: string;
  readonly self?: SupportPayload;
  readonly onTarget?: ItemTarget & { readonly payload: SupportPayload; readonly fx: number };
  /** For the player and his allies: for the fallen with `dead`, else for the living. */
  readonly team?: { readonly payload: SupportPayload; readonly fx: number; readonly dead?: true };
}

export type ItemUseDecision = ItemUseRefusal | ItemUsePlan;

/** What a town or a mission answers when it has carried a decision out. */
export type ItemUseResult =
  | { readonly refuse: ItemUseRefusal }
  | {
      readonly ok: true;
      readonly here?: boolean | undefined;
      readonly keep?: boolean | undefined;
      readonly ride?: string | null | undefined;
      /** False when the item's effect has made a sound of its own. */
      readonly sound?: boolean | undefined;
    };
