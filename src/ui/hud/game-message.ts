// The short message in the middle of the screen.
import { pageClock, type TimerId } from "../../core/clock";
import { makeElement } from "../kit/elements";
import { showText } from "../kit/show";

const shownFor = 2000;

export class GameMessage {
  readonly root = makeElement("div", "gamemsg gone");
  private timer: TimerId | null = null;

  constructor() {
    this.root.setAttribute("role", "status");
  }

  show(text: string): void {
    showText(this.root, text);
    this.root.classList.remove("gone");
    pageClock.clearTimeout(this.timer);
    this.timer = pageClock.setTimeout(() => this.root.classList.add("gone"), shownFor);
  }

  dispose(): void {
    pageClock.clearTimeout(this.timer);
  }
}
