// What the rabbit sees round his aim: the scope's picture, the distance, and the bar of a dead shot.
import { makeElement, makeImage } from "../kit/elements";
import { skinImage } from "../kit/skin";
import "./sniper-sight.css";

/** Pixels of the full bar. */
const barWidth = 120;

export class SniperSight {
  private readonly root = makeElement("div", "sniper-sight");
  private readonly distance = makeElement("div", "distance");
  private readonly bar = makeImage(skinImage("gamewindow/castbar/castbar"), "dead bar");

  constructor() {
    this.root.append(
      makeImage(skinImage("scope/sniper"), "plain scope"),
      makeImage(skinImage("scope/deadshot"), "dead scope"),
      makeImage(skinImage("gamewindow/castbar/castbarbg"), "dead ground"),
      this.bar,
      makeImage(skinImage("gamewindow/castbar/castbartop"), "dead frame"),
      this.distance,
    );
    document.body.append(this.root);
  }

  /** The metres to what it is on, and how full the bar of a dead shot is; null for neither. */
  show(distance: number | null, deadShot: number | null): void {
    this.distance.textContent = distance === null ? "" : `${distance} tm`;
    this.root.classList.toggle("on-head", deadShot !== null);
    this.bar.style.width = `${barWidth * (deadShot ?? 0)}px`;
  }

  dispose(): void {
    this.root.remove();
  }
}
