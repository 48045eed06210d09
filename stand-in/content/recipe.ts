// What a recipe of the sample content is: one file in recipes/ that exports `recipe` and writes its own outputs.

export interface Output {
  /** Writes one file below out/, such as "assets/maps/town30.glb" or "seed/accounts.json". */
  write(path: string, data: Uint8Array | string): void;
  /** The same for a JSON value. */
  json(path: string, value: unknown): void;
}

export interface Recipe {
  readonly name: string;
  /** Must give the same bytes every time: own seeded random numbers, no clock, no outputs of other recipes. */
  make(out: Output): void | Promise<void>;
}
