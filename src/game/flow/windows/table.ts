// Every window that the flow can open, a row each. A row fetches its family's code on first use.
import type { Client } from "../client";

/** Builds a window's context from the client, and opens it. */
export type Opener = (client: Client, ...args: never[]) => unknown;

// biome-ignore format: a window a line
export const windowTable = {
  guide:     async () => (await import("./help")).openGuide,
  missionBoard: async () => (await import("./board")).openMissionBoard,
  questBoard: async () => (await import("./quest-board")).openQuestBoard,
  hudLayout: async () => (await import("./help")).openHudLayout,
  shop:      async () => (await import("./keepers")).openShop,
  character: async () => (await import("./character")).openCharacterWindow,
  settings:  async () => (await import("./settings")).openSettings,
  padSettings: async () => (await import("./pad-settings")).openPadSettings,
  worldMap:  async () => (await import("./settings")).openWorldMap,
  areaMap:   async () => (await import("./area-map")).toggleAreaMap,
  passResult: async () => (await import("../mission/pass-result")).showPassResult,
  statPoints: async () => (await import("./character")).openStatPoints,
  bank:      async () => (await import("./keepers")).openBank,
  collector: async () => (await import("./keepers")).openCollector,
  petShop:   async () => (await import("./keepers")).openPetShop,
  iceMixer:  async () => (await import("./keepers")).openIceMixer,
  mailbox:   async () => (await import("./keepers")).openMailbox,
  crafting:  async () => (await import("./keepers")).openCrafting,
  storage:   async () => (await import("./keepers")).openStorage,
  airship:   async () => (await import("./keepers")).openAirship,
  guild:     async () => (await import("./guild-and-trade")).openGuild,
  auction:   async () => (await import("./guild-and-trade")).openAuction,
  stalls:    async () => (await import("./guild-and-trade")).openStalls,
  exchange:  async () => (await import("./keepers")).openExchange,
  lifeAltar: async () => (await import("./town-life")).openLifeAltar,
  messageBoard: async () => (await import("./town-life")).openMessageBoard,
  tutorial:  async () => (await import("./town-life")).openTutorial,
  notInBrowser: async () => (await import("./town-life")).openNotInBrowser,
  inspect:   async () => (await import("./players")).inspectPlayer,
  report:    async () => (await import("./players")).reportPlayer,
  rankings:  async () => (await import("./players")).openRankings,
  shopMarket: async () => (await import("./shop-market")).openShopMarket,
  itemBook:  async () => (await import("./item-book")).openItemBook,
  raceChange: async () => (await import("./tickets")).openRaceChange,
  rename:    async () => (await import("./tickets")).openRename,
  mailWriter: async () => (await import("./tickets")).openMailWriter,
  account:   async () => (await import("./account")).openAccountWindow,
  events:    async () => (await import("./events")).openEvents,
  staffMenu: async () => (await import("./staff-menu")).openStaffMenu,
} satisfies Record<string, () => Promise<Opener>>;
