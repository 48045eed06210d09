// The strip at the top: mana, score, time, ping and frame rate in picture digits.
import { pageClock } from "../../core/clock";
import { type TextKey, translate } from "../../core/text";
import { classNames } from "../kit/class-names";
import { makeElement, makeWordImage } from "../kit/elements";
import { showIf } from "../kit/show";
import { skinImage } from "../kit/skin";
import { imageDigits } from "./bars";

/** What the strip reads of the game session. */
export interface ScoreSession {
  readonly net: { readonly rtt: number };
}

export interface HudScore {
  readonly mana?: number;
  readonly score?: number;
  readonly advance?: boolean;
}

/** Where the last digit of each number stands; the leading zero of the seconds keeps its place. */
const places = { mana: 115, score: 270, minutes: 388, zero: 410, seconds: 422, ping: 532, fps: 633 } as const;

export class ScoreBar {
  readonly root = makeElement("div", classNames.scoreBar);
  private readonly digits = {
    mana: makeElement("span", "gold"),
    score: makeElement("span", "gold"),
    minutes: makeElement("span", "gold"),
    zero: makeElement("span", "gold"),
    seconds: makeElement("span", "gold"),
    ping: makeElement("span", "gold gping"),
    fps: makeElement("span", "gold gfps"),
  };
  private readonly advance = label("advancemode", "lb-adv", "Advance", "โหมด Advance");
  private shown: HudScore = {};
  private since = pageClock.now();
  private frames = 0;
  private framesSince = pageClock.now();

  constructor(private readonly session: ScoreSession) {
    const { mana, score, minutes, zero, seconds, ping, fps } = this.digits;
    this.advance.hidden = true;
    this.root.append(label("mana", "lb-mana", "Mana", "มานา"), mana);
    this.root.append(label("score", "lb-score", "Score", "คะแนนภารกิจ"), score);
    this.root.append(label("time", "lb-time", "Time", "เวลาที่ผ่านไป"), minutes, zero, seconds);
    this.root.append(makeElement("span", "lb-ping", "Ping"), ping, makeElement("span", "lb-fps", "FPS"), fps);
    this.root.append(this.advance);
    imageDigits(zero, 0, places.zero, true);
  }

  set(score: HudScore): void {
    this.shown = score;
  }

  draw(): void {
    const { mana = 0, score = 0, advance = false } = this.shown;
    imageDigits(this.digits.mana, mana, places.mana);
    imageDigits(this.digits.score, score, places.score);
    showIf(advance, this.advance);
  }

  resetTimer(): void {
    this.since = pageClock.now();
    this.update();
  }

  countFrame(): void {
    this.frames++;
  }

  update(): void {
    const now = pageClock.now();
    const elapsed = Math.floor((now - this.since) / 1000);
    const seconds = elapsed % 60;
    imageDigits(this.digits.minutes, elapsed / 60, places.minutes);
    imageDigits(this.digits.seconds, seconds, places.seconds);
    showIf(seconds < 10, this.digits.zero);
    imageDigits(this.digits.ping, Math.round(this.session.net.rtt), places.ping);
    const span = now - this.framesSince;
    if (span >= 1000) {
      imageDigits(this.digits.fps, Math.round((this.frames * 1000) / span), places.fps);
      this.frames = 0;
      this.framesSince = now;
    }
  }
}

function label(name: string, className: string, word: string, title: TextKey): HTMLElement {
  const element = makeWordImage(skinImage(`gamewindow/scorebar/${name}`), word, className);
  element.role = "img";
  element.title = translate(title);
  return element;
}
