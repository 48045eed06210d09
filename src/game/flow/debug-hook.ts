// `window.__brm`: a look inside the running page, for the console, the tests and the phone app's shell.

import { config } from "../../core/config";
import type { GearSet } from "../../core/settings";
import { setCommunityLinks } from "../../ui/account/community-links";
import { installPageWatch } from "../../ui/page-watch";
import type { Npc } from "../rules/npcs/npc-talk";
import type { Client } from "./client";
import { gamepad } from "./page/gamepad";

export type DebugHook = ReturnType<typeof makeDebugHook>;

declare global {
  interface Window {
    __brm?: DebugHook;
  }
}

export function makeDebugHook(client: Client) {
  const { engine, session, state, game, hud, flow } = client;
  return {
    client,
    engine,
    session,
    state,
    game,
    hud,
    touch: client.touch,
    /** Null until a pad has shown itself. */
    get gamepad() {
      return gamepad;
    },
    links: setCommunityLinks,
    pagewatch: installPageWatch(engine.canvas, { app: config.nativeApp }),
    enterTown: flow.enterTown,
    enterMission: flow.enterMission,
    talk: (npc: Npc) => state.town?.talk.talk(npc),
    async useBag(code: string) {
      const { useBagItem } = await import("./character/use-bag-item");
      const entry = game.bag.find((own) => own.code === code);
      return entry ? useBagItem(client, entry) : null;
    },
    wear: async (code: string, slot?: number) =>
      (await import("./character/wearing")).wear(client, code, slot),
    equipSet: async (set: GearSet) => (await import("./character/gear-sets")).equipSet(client, set),
    inspect: (actor: number) => flow.openWindow("inspect", actor),
    report: (actor: number) => flow.openWindow("report", actor),
    lost: () => session.close(),
  };
}
