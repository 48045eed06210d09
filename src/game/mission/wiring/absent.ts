// Idle stand-ins for the modules that are not built yet.
import type { Summons } from "../../../combat/summons/types";

const nothing = (): void => {};
const none: readonly never[] = [];

/** Nobody comes when called. */
export const noSummons: Summons = {
  all: none,
  summon: async () => {},
  summonsNear: () => [],
  hurtSummon: nothing,
  ownSummon: () => null,
  summonMove: () => false,
  dropSummon: nothing,
  summonCmd: () => false,
  cannonForm: () => true,
  synchro: nothing,
  illusion: async () => {},
  illusions: () => [],
  vanishIllusions: nothing,
  illusionsDown: nothing,
  copyPose: nothing,
  copyStatus: nothing,
  ghostOf: () => null,
  ghostLooks: () => none,
  stepGhosts: nothing,
  stepOwn: nothing,
  newStage: nothing,
};
