// Gives the page its one events controller, made when a character first comes into play.
import { realClock } from "../../core/clock";
import { isTouchUi } from "../../core/device";
import { Settings } from "../../core/settings";
import { isShown, touchWindowSelectors } from "../../ui/input/open-windows";
import { EventsController } from "../../ui/windows/events/controller";
import type { Client } from "./client";

const beforeCheckIn = `${touchWindowSelectors}, .askbar, .tguide`;

/** Milliseconds. What a press has asked for may still be on its way, and nobody wants another window in its place. */
const afterPress = 1500;
let pressedAt = Number.NEGATIVE_INFINITY;

function notePresses(): void {
  const note = (): void => {
    pressedAt = realClock.now();
  };
  for (const type of ["pointerdown", "keydown"]) window.addEventListener(type, note, true);
}

export function eventsOf(client: Client): EventsController {
  const { session, hud, game, state, flow } = client;
  if (!game.events) notePresses();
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
    busy: () =>
      realClock.now() - pressedAt < afterPress ||
      flow.isWindowComing() ||
      flow.isTalkBusy() ||
      isShown(beforeCheckIn) ||
      (isTouchUi() && !Settings.touchGuided),
    fetchWindow: () => flow.fetchWindow("events", "checkin"),
    openWindow: (tab) => void flow.openWindow("events", tab),
  });
  return game.events;
}
