// What the quest board and the people of a town ask of the automatic quest mode. Types only.

export interface AutoQuest {
  /** Switched on, paused or not. */
  readonly on: boolean;
  /** On and not paused. */
  readonly running: boolean;
  pause(reason: string): void;
  /** It is on, and the player wants the talk over with. */
  skipDialogue(): boolean;
}
