// The staff menu, with the tools that the page carries out itself.
import { Settings } from "../../../core/settings";
import { ops } from "../../../net/codes";
import { GmMenuWindow } from "../../../ui/windows/staff/gm-menu";
import type { Client } from "../client";
import { goToSpot, staffMenu } from "../social/staff";
import { takeOwnLook } from "../social/staff-look";

/** Where the ground of another town lies isn't known: the hero drops onto it. */
const dropHeight = 60;

export function openStaffMenu(client: Client): void {
  const { session, game, state, flow } = client;

  function where() {
    const { town, mission } = state;
    if (!town || mission) return null;
    const { x, y, z } = town.player.pos;
    return { town: town.id, x, y, z: -z };
  }

  const window = new GmMenuWindow({
    session,
    self: game.gmSelf,
    onSelf: (own) => takeOwnLook(client, own),
    say: (text) => session.chat(ops.chatNearby, text),
    goto: (spot) => goToSpot(client, spot),
    towns: game.data?.towns ?? {},
    where,
    pvp: () => state.mission?.pvp ?? false,
    restore() {
      state.mission?.restore();
      return state.mission !== null;
    },
    warp(town) {
      if (state.mission || !game.ch) return false;
      void flow.enterTown(game.ch, town, game.townId);
      return true;
    },
    coords(town, x, z) {
      if (state.mission || !game.ch) return false;
      const at = where();
      const here = at?.town === town ? at : null;
      const ch = (here && session.channel) ?? Settings.channel ?? 0;
      goToSpot(client, { town, ch, x, y: here?.y ?? dropHeight, z });
      return true;
    },
  });
  staffMenu.window = window;
  window.scope.add(() => {
    if (staffMenu.window === window) staffMenu.window = null;
  });
}
