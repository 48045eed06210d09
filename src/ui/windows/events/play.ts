// One play of a mini-game, as its page and its board see it. Types only.
import type { Lifetime } from "../../../world/engine/lifetime";

export interface Play {
  readonly seed: number;
  readonly seconds: number;
  /** The countdown before it, in ms. */
  readonly lead: number;
  /** Ends when the next play begins, so that no timer of this one acts on another. */
  readonly life: Lifetime;
  readonly over: boolean;
  /** In ms; negative during the countdown. */
  elapsed(): number;
  /** The score or the moves are others now. */
  changed(): void;
  finish(): void;
}

/** Without a play a board only lies there to be looked at. */
export interface Board {
  readonly root: HTMLElement;
  /** Brings the picture up to the play's time. */
  frame(): void;
  /** How it stands, for the line above it. */
  standing(): string;
  /** What the player has done, for the server to play again. */
  record(): string;
  wonText(result: PlayResult): string;
  lostText(result: PlayResult): string;
}

export interface PlayResult {
  /** Stars, or points. */
  readonly score: number;
  readonly moves: number;
  readonly secs: number;
  readonly golds: number;
}
