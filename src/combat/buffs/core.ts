// What the files of the buff runtime share: its options and its own parts. Types only.
import type { Random } from "../../core/random";
import type { Stats } from "../../game/rules/characters/characters";
import type { Lifetime } from "../../world/engine/lifetime";
import type { Summons } from "../summons/types";
import type { Fields } from "./fields";
import type { StatusList } from "./list";
import type { Seals } from "./seals";
import type { BuffRuntimeOptions, Outgoing } from "./types";

export interface BuffCore extends BuffRuntimeOptions {
  readonly random: Random;
  readonly list: StatusList;
  readonly out: Outgoing;
  readonly fields: Fields;
  readonly seals: Seals;
  /** What his support skills are yet to give or lay. It ends with the stage, and with the character. */
  coming: Lifetime;
  /** When each named timer runs out. The acceptance of statuses and the support rules share them. */
  readonly timers: Map<string, number>;
  /** The numbers of the monsters that the player has struck. */
  readonly hitByMe: ReadonlySet<number>;
  readonly lastIncoming: { koStays: boolean; reversed: boolean };
  stats(): Readonly<Stats>;
  summons(): Summons;
}
