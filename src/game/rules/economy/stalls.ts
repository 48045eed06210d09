// Players' stalls: where they may stand, and what the own one offers.
import type { BagEntry } from "../items/items";

export const stallRows = 8;
export const longestStallTitle = 20;

// biome-ignore format: a list
export const stallScenes: ReadonlySet<string> = new Set([
  "G30_NoGuild", "G31_GuildPlain", "G32_SnowCamp", "G33_CrystalBeach", "T51_MainStreet", "T52_CentralSquare",
  "T54_LightPark", "G36_ForestCamp",
]);

/** Outlives the window, so that a stall is set up only once. */
export interface MyStall {
  open: boolean;
  name: string;
  /** The whole stack of a bag slot is on offer, at a price for each piece. */
  rows: (Pick<BagEntry, "slot" | "code" | "meta"> & { price: number })[];
}

/** Without the signs that part the server's lists. */
export const stallTitle = (typed: string): string => typed.replace(/[,%@#\p{Cc}]/gu, "");
