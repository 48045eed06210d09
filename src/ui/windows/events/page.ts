// What the events window and its pages know of each other. Types only.
import type { Lifetime } from "../../../world/engine/lifetime";
import type { EventsController, EventTab } from "./controller";

export interface Message {
  readonly text: string;
  readonly bad: boolean;
}

export interface PageHost {
  readonly k: EventsController;
  readonly page: HTMLElement;
  /** Ends with the window. */
  readonly life: Lifetime;
  /** One for the whole window: whichever page is drawn shows it. */
  msg: Message | null;
  /** A claim or a request to the queue is on its way; there is one at a time. */
  busy: boolean;
  show(tab: EventTab): void;
  /** Leaves a turning wheel and a running game alone unless forced. */
  render(force?: boolean): void;
  say(text: string, bad?: boolean): void;
  /** Says what went wrong, with the sound of it. */
  refuse(text: string): void;
  msgLine(): HTMLElement;
}
