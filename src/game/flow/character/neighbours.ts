// What the bag and the hotbar ask of features that may be absent from the flow. Types only.

/** Each is there once its feature has been wired in. Until then the player is told that it isn't open yet. */
export interface PlayFlow {
  /** False when the code isn't that of the town's fishing rod. */
  useRod(code: string): boolean;
}
