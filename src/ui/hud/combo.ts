// The combo counter: the player's own hits in a row, and what they did.
import { pageClock } from "../../core/clock";
import { makeElement, makeWordImage } from "../kit/elements";
import { skinImage } from "../kit/skin";
import { DigitPictures } from "./bars";

/** Seconds without a hit that end a combo. */
const comboTime = 3;
/** Seconds after which the counter is drawn whatever it showed. */
const shownTime = 2;
/** Milliseconds. */
const stayTime = 1000;
const fadeTime = 1000;
const slideTime = 250;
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

/** The digits of one number, from the right. */
class ComboNumber {
  private readonly pictures = new DigitPictures("gamewindow/combobar/", "cdigit");

  constructor(private readonly row: DigitRow) {}

  digitsOf(value: number): HTMLElement[] {
    const { row } = this;
    // The next blow wants others, and a picture that is asked for only then comes too late.
    for (const digit of "0123456789") this.pictures.at(0, digit);
    let used = 0;
    return [...String(value)].reverse().map((digit, i) => {
      const width = (comboDigitWidths[Number(digit)] ?? 50) * row.size;
      const image = this.pictures.at(i, digit);
      image.style.left = `${boxWidth - used - width - wordWidth}px`;
      image.style.top = `${row.top + row.step * i}px`;
      image.style.width = `${width}px`;
      image.style.height = `${row.height}px`;
      used += width - row.overlap;
      return image;
    });
  }
}

const seconds = (): number => pageClock.now() / 1000;

export class Combo {
  readonly root = makeElement("div", "combo");
  private hitAt = -10;
  private hits = 0;
  private damage = 0;
  private shown = { at: -10, hits: 0, damage: 0 };
  private changed = false;
  private readonly digits = makeElement("div");
  private readonly hitNumber = new ComboNumber(hitRow);
  private readonly damageNumber = new ComboNumber(damageRow);
  /** They are played again with each blow, which costs no new layout as a class would. */
  private readonly motions: Animation[] = [];

  constructor() {
    const hitWord = makeWordImage(skinImage("gamewindow/combobar/hit"), "HIT", "chit");
    const damageWord = makeWordImage(skinImage("gamewindow/combobar/dmg"), "DMG", "cdmg");
    this.root.append(this.digits, hitWord, damageWord);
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

  /** Shows the counter with the next frame, unless it would step back from what it just showed. */
  show(hits: number, damage: number): void {
    const { shown } = this;
    const now = seconds();
    const better = hits > shown.hits || (hits === shown.hits && damage > shown.damage);
    if (now - shown.at <= shownTime && !better) return;
    this.shown = { at: now, hits, damage };
    this.changed = true;
  }

  /** Each frame: several blows in one are drawn once. */
  draw(): void {
    if (!this.changed) return;
    this.changed = false;
    const { hits, damage } = this.shown;
    this.digits.replaceChildren(...this.hitNumber.digitsOf(hits), ...this.damageNumber.digitsOf(damage));
    if (this.motions.length === 0)
      this.motions.push(
        // Only a change works styles out, so they go in steps, and the fading waits instead of standing still.
        this.root.animate(
          { opacity: [1, 0] },
          { delay: stayTime, duration: fadeTime, easing: "steps(15)", fill: "backwards" },
        ),
        this.digits.animate(
          { translate: ["-22px 0", "0 0"] },
          { duration: slideTime, easing: "steps(5, jump-none)" },
        ),
      );
    for (const motion of this.motions) {
      motion.currentTime = 0;
      motion.play();
    }
  }
}
