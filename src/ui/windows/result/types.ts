// What the window of a mission's result is opened with.
import type { Scope, Undo } from "../../../core/scope";
import type { MissionResult, MissionSuccess } from "../../../game/rules/mission-result";
import type { ItemTable } from "../../../game/rules/static-data";
import type { ChatChannel } from "../../../net/session/session-social";

/** A mission that a pass has cleared without a run, or the party without the player. */
export interface PassResult extends MissionSuccess {
  readonly pass: true;
  /** He had lost his line. */
  readonly away: boolean;
  /** Cells that the player has picked before. */
  readonly taken: readonly number[];
}

export interface HeroProgress {
  readonly level: number;
  readonly exp: number;
  /** What the level costs. */
  readonly next: number;
}

export interface AutoPickRules {
  /** Higher is taken first; null is left lying. */
  rank(code: string): number | null;
  why(code: string): "never" | "only" | "valuable" | null;
  notice(text: string): void;
}

export type Destination = "guild" | "camp";

export interface ResultWindowOptions {
  readonly result: MissionResult | PassResult;
  /** The scope of the mission or the town: a player who leaves it doesn't meet the result elsewhere. */
  readonly place: Scope | null;
  readonly items: ItemTable;
  /** `folder` is the word of his race. */
  readonly player: HeroProgress & { readonly name: string; readonly folder: string; readonly skin: number };
  /** The hero's numbers at the time of the call. */
  live?(): HeroProgress;
  readonly inGuild: boolean;
  gil(): number;
  /** The mission's. */
  readonly code: number;
  onChat?(text: string, channel?: ChatChannel): void;
  onGo(where: Destination, fee: number): void;
  /** Asks for one cell: 2 it is the player's, 3 it is gone. */
  pick?(index: number): Promise<number | null>;
  /** Tells of each cell that another member takes. */
  onTaken?(fn: (index: number) => void): Undo;
  listen?(fn: (name: string, text: string, channel: number) => void): Undo;
  bagFull?(): boolean;
  bagFree?(): number | null;
  readonly auto?: AutoPickRules | { readonly off: true } | null;
}
