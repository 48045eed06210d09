// Every window that the flow can open, a row each. A row fetches its family's code on first use.
import type { Client } from "../client";

/** Builds a window's context from the client, and opens it. */
export type Opener = (client: Client, ...args: never[]) => unknown;

// biome-ignore format: a window a line
export const windowTable = {
  guide:     async () => (await import("./help")).openGuide,
  missionBoard: async () => (await import("./board")).openMissionBoard,
  hudLayout: async () => (await import("./help")).openHudLayout,
  shop:      async () => (await import("./keepers")).openShop,
} satisfies Record<string, () => Promise<Opener>>;
