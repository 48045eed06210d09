// What the cat remembers during a mission.
import type { HeldStatus } from "../../hero-api";
import { raceMemory } from "../common";

export const memoryOf = raceMemory("cat", () => ({
  /** The times from which a wound is announced again, and from which bad luck is turned away again. */
  woundAt: Number.NEGATIVE_INFINITY,
  evenOddsAt: Number.NEGATIVE_INFINITY,
  /** He was unseen in the last frame. */
  veiled: false,
  /** When each bleeding bites next. */
  bleedAt: new WeakMap<HeldStatus, number>(),
}));
