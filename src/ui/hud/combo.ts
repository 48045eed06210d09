// The combo counter: the player's own hits in a row, and what they did.
import { pageClock } from "../../core/clock";
import { makeElement, makeWordImage, restartClass } from "../kit/elements";
import { skinImage } from "../kit/skin";

/** Seconds without a hit that end a combo. */
const comboTime = 3;
/** Seconds after which the counter is drawn whatever it showed. */
const shownTime = 2;
const comboDigitWidths = [52, 34, 60, 62, 50, 50, 58, 50, 53, 52] as const;
const boxWidth = 400;
/** Room for the words at the right. */
const wordWidth = 112;

interface DigitRow {
  readonly top: number;
  /** How far each digit stands below the one to its right. */
  readonly step: number;
  readonly height: number;
  readonly size: number;
  readonly overlap: number;
}

const hitRow: DigitRow = { top: 156, step: 10, height: 84, size: 1, overlap: 10 };
const damageRow: DigitRow = { top: 240, step: 5, height: 42, size: 0.5, overlap: 5 };

function digitsOf(value: number, row: DigitRow): HTMLElement[] {
  let used = 0;
  return [...String(value)].reverse().map((digit, i) => {
    const width = (comboDigitWidths[Number(digit)] ?? 50) * row.size;
    const image = makeWordImage(skinImage(`gamewindow/combobar/${digit}`), digit, "cdigit");
    image.style.left = `${boxWidth - used - width - wordWidth}px`;
    image.style.top = `${row.top + row.step * i}px`;
    image.style.width = `${width}px`;
    image.style.height = `${row.height}px`;
    used += width - row.overlap;
    return image;
  });
}

const seconds = (): number => pageClock.now() / 1000;

export class Combo {
  readonly root = makeElement("div", "combo");
  private hitAt = -10;
  private hits = 0;
  private damage = 0;
  private shown = { at: -10, hits: 0, damage: 0 };

  constructor() {
    // A browser plays an animation again whenever its element comes back into view, as the HUD does in each new place.
    const rest = (): void => {
      const isFading = this.root.getAnimations().some(({ playState }) => playState === "running");
      if (!isFading) this.root.classList.remove("run");
    };
    for (const end of ["animationend", "animationcancel"]) this.root.addEventListener(end, rest);
  }

  /** Counts one hit of the player. */
  hit(damage: number): void {
    const now = seconds();
    if (now - this.hitAt > comboTime) {
      this.hits = 0;
      this.damage = 0;
    }
    this.hitAt = now;
    this.hits++;
    this.damage += Math.round(damage);
    this.show(this.hits, this.damage);
  }

  /** The running number of hits. */
  now(): number {
    return seconds() - this.hitAt < comboTime ? this.hits : 0;
  }

  /** Draws the counter, unless it would step back from what it just showed. */
  show(hits: number, damage: number): void {
    const { shown } = this;
    const now = seconds();
    const better = hits > shown.hits || (hits === shown.hits && damage > shown.damage);
    if (now - shown.at <= shownTime && !better) return;
    this.shown = { at: now, hits, damage };
    const hitWord = makeWordImage(skinImage("gamewindow/combobar/hit"), "HIT", "chit");
    const damageWord = makeWordImage(skinImage("gamewindow/combobar/dmg"), "DMG", "cdmg");
    this.root.replaceChildren(...digitsOf(hits, hitRow), hitWord, ...digitsOf(damage, damageRow), damageWord);
    restartClass(this.root, "run");
  }
}
