// The short message in the middle of the screen.
import { realClock, type TimerId } from "../../core/clock";
import { makeElement } from "../kit/elements";
import { showText } from "../kit/show";

const shownFor = 2000;

export class GameMessage {
  readonly root = makeElement("div", "gamemsg gone");
  private timer: TimerId | null = null;
  private cheering = false;
  /** What has come in meanwhile. */
  private next = "";

  constructor() {
    this.root.setAttribute("role", "status");
  }

  show(text: string): void {
    if (this.cheering) this.next = text;
    else this.put(text);
  }

  /** Good news that no other message cuts short. */
  cheer(text: string): void {
    this.cheering = true;
    this.put(text);
  }

  private put(text: string): void {
    showText(this.root, text);
    this.root.classList.remove("gone");
    this.root.classList.toggle("cheer", this.cheering);
    realClock.clearTimeout(this.timer);
    this.timer = realClock.setTimeout(() => this.end(), shownFor);
  }

  private end(): void {
    const { next } = this;
    this.cheering = false;
    this.next = "";
    if (next) this.put(next);
    else this.root.classList.add("gone");
  }

  dispose(): void {
    realClock.clearTimeout(this.timer);
  }
}
