// The places of the Action Yard that both its map and its script's items need.
import type { Spot } from "../maps/plan";

export const actionYard = {
  start: [0, -43],
  keeper: [-4, -53],
  exit: [0, -58],
  roundabout: [-12, 4],
} as const satisfies Record<string, Spot>;
