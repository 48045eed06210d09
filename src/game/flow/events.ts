// Gives the page its one events controller, made when a character first comes into play.
import { EventsController } from "../../ui/windows/events/controller";
import type { Client } from "./client";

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
    busy: () => flow.isTalkBusy() || document.querySelector(".tguide") !== null,
    openWindow: (tab) => void flow.openWindow("events", tab),
  });
  return game.events;
}
