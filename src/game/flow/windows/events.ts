// Opens the window of events and rewards.
import type { EventTab } from "../../../ui/windows/events/controller";
import { EventsWindow } from "../../../ui/windows/events/events-window";
import type { Client } from "../client";
import { eventsOf } from "../events";

export function openEvents(client: Client, tab: EventTab): void {
  const events = eventsOf(client);
  // A second press may have come while this code was on its way.
  if (events.window) events.window.show(tab);
  else new EventsWindow(events, tab);
}
