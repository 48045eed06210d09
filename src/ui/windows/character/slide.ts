// Lets the side panel come up from below and go down again, for players who like that.
import { realClock } from "../../../core/clock";
import { Settings } from "../../../core/settings";

const distance = 900;
const duration = 1000;
/** A hidden page never finishes an animation. */
const atTheLatest = 1100;

export class Slide {
  /** The panel is on its way out. */
  get closing(): boolean {
    return this.root.inert;
  }

  private anim: Animation | null = null;

  constructor(private readonly root: HTMLElement) {}

  slideIn(): void {
    this.stop();
    if (Settings.menuSlide) this.play("normal");
  }

  /** Hides the panel in the end. */
  slideOut(): void {
    const { root } = this;
    this.stop();
    if (!Settings.menuSlide || root.hidden) {
      root.hidden = true;
      return;
    }
    const anim = this.play("reverse");
    // To the player it is closed, and so it is for keys, fingers and gamepads.
    root.inert = true;
    const end = (): void => {
      if (this.anim !== anim) return;
      this.stop();
      root.hidden = true;
    };
    anim.onfinish = end;
    realClock.setTimeout(end, atTheLatest);
  }

  private play(direction: PlaybackDirection): Animation {
    const scale = Number.parseFloat(getComputedStyle(this.root).getPropertyValue("--sp")) || 1;
    const translate = [`0 ${distance * scale}px`, "0 0"];
    this.anim = this.root.animate(
      { translate },
      { duration, direction, easing: "cubic-bezier(.33, 0, .67, 1)" },
    );
    return this.anim;
  }

  private stop(): void {
    this.anim?.cancel();
    this.anim = null;
    this.root.inert = false;
  }
}
