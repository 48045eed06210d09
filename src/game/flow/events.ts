// Gives the page its one events controller, made when a character first comes into play.
import { Settings } from "../../core/settings";
import { isShown, touchWindowSelectors } from "../../ui/input/open-windows";
import { isTouchUi } from "../../ui/kit/elements";
import { EventsController } from "../../ui/windows/events/controller";
import type { Client } from "./client";

const beforeCheckIn = `${touchWindowSelectors}, .askbar, .tguide`;

export function eventsOf(client: Client): EventsController {
  const { session, hud, game, state, flow } = client;
  game.events ??= new EventsController({
    session,
    hud,
    items: () => game.data?.items,
    chat: (text) => client.chat?.system(text),
    iceMixer() {
      if (state.town) void flow.openWindow("iceMixer", "IceMixer");
      return state.town !== null;
    },
    // One thing comes after the other, and a touch player's first is the tour of his buttons.
    busy: () => flow.isTalkBusy() || isShown(beforeCheckIn) || (isTouchUi() && !Settings.touchGuided),
    openWindow: (tab) => void flow.openWindow("events", tab),
  });
  return game.events;
}
