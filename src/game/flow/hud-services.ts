// What hangs on the HUD for the page's life: the status chip, the channel picker, the player's own arrangement.
import { realClock } from "../../core/clock";
import { config } from "../../core/config";
import { ownValue } from "../../core/read";
import { translateAny } from "../../core/text";
import { ChannelList } from "../../ui/hud/channel-picker";
import { applyHudLayout } from "../../ui/hud/layout";
import { classNames } from "../../ui/kit/class-names";
import type { Client } from "./client";

const beat = 1500;

export function startHudServices({ hud, session, state, game, flow }: Client): void {
  const channels = new ChannelList(hud.root, {
    session,
    inTown: () => state.town !== null,
    townName: () => translateAny(ownValue(config.townTable, state.town?.id ?? 0)?.name ?? ""),
    single: () => state.town?.id === config.guildTownId,
    onPick() {
      const { town } = state;
      if (town && game.ch) void flow.enterTown(game.ch, town.id, town.id);
    },
  });
  realClock.setInterval(() => {
    channels.refresh();
    // The editor shows an arrangement that isn't saved yet.
    if (!hud.root.classList.contains(classNames.layoutEditing)) applyHudLayout(hud.root);
  }, beat);
}
