// The nine holes from which Mupos and bombs come, and the countdown over them.
import { translate } from "../../../core/text";
import {
  holeCount,
  type Pop,
  pointsOf,
  scoreAfter,
  type WhackScores,
  whackSchedule,
} from "../../../game/rules/games/mini-games";
import { itemIconUrl } from "../../../game/rules/items/items";
import { audioPlayer } from "../../../world/sound/audio";
import { makeButton, makeElement, makeImage, restartClass } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { showIf, showSource, showText } from "../../kit/show";
import { skinImage } from "../../kit/skin";
import { classes, holder } from "./parts";
import type { Board, Play, PlayResult } from "./play";

/**
 * One hole's elements, kept for the board's whole life. What is shown in it changes through
 * show(), and strike() goes by that same index, so a player hits what was last drawn.
 */
interface Hole {
  readonly button: HTMLElement;
  readonly picture: HTMLImageElement;
  readonly tag: HTMLElement;
  /** The index of the pop that is seen in it; -1 for none. */
  shown: number;
}

/** In ms: "Go!" stands so long. */
const goTime = 500;

const mupo = (colour: "r" | "g"): string => skinImage(`target/plants/mupo_${colour}`);

/**
 * The page calls frame(), which finds the pop for each hole from the play's time, while strikes
 * come from the buttons between frames. The struck pops, the hits and the score are not reset
 * here, so a board serves one play.
 */
export class WhackBoard implements Board {
  readonly root = makeElement("div", "mgfield");
  private readonly holes: Hole[];
  private readonly overlay = makeElement("div", "mgcount");
  /**
   * A pop is known by its index in this list: in shown, in struck and in the record. The order
   * must therefore stay as whackSchedule gives it.
   */
  private readonly pops: Pop[];
  private readonly struck = new Set<number>();
  private readonly hits: string[] = [];
  private score = 0;
  /** The second of the countdown that has sounded last. */
  private count = -1;

  constructor(
    private readonly play: Play | null,
    private readonly scores: WhackScores,
  ) {
    // Without a play there are no pops, so the holes stay empty, and frame() and strike() return
    // at once.
    this.pops = play ? whackSchedule(play.seed, play.seconds) : [];
    // The label counts from 1, but the pops name their hole from 0, which is the index used in
    // frame().
    this.holes = Array.from({ length: holeCount }, (_, i) => this.makeHole(i + 1));
    this.overlay.hidden = true;
    this.root.append(...this.holes.map(({ button }) => button), this.overlay);
  }

  private makeHole(n: number): Hole {
    const hole = {
      button: makeButton("mghole"),
      picture: makeImage(mupo("g")),
      tag: makeElement("span", "mgtag"),
      shown: -1,
    };
    const { button } = hole;
    button.setAttribute("aria-label", translate("หลุมที่ {n}", { n }));
    button.append(holder("span", "mgpit", hole.picture), makeElement("span", "mgmound"), hole.tag);
    // A strike counts when the finger goes down, not when it is lifted. As nothing listens for a
    // click, the keys need their own listener below.
    button.addEventListener("pointerdown", (event) => {
      event.preventDefault();
      this.strike(hole);
    });
    button.addEventListener("keydown", (event) => {
      // A key that is held down repeats; only its first press is a strike.
      if ((event.key === "Enter" || event.key === " ") && !event.repeat) this.strike(hole);
    });
    return hole;
  }

  frame(): void {
    const { play } = this;
    if (!play) return;
    // Once the play is over, an infinite time lies past the end of every pop, so all holes sink,
    // and the countdown overlay is hidden too.
    const now = play.over ? Number.POSITIVE_INFINITY : play.elapsed();
    this.countDown(play, now);
    this.holes.forEach((hole, i) => {
      // Both ends count: a pop with at 1000 and up 800 is seen from 1000 to 1800 ms. If two
      // overlap in one hole, the later one in the list is shown.
      const isThere = ({ hole: where, at, up }: Pop, index: number): boolean =>
        where === i && at <= now && now <= at + up && !this.struck.has(index);
      this.show(hole, this.pops.findLastIndex(isThere));
    });
  }

  private countDown({ lead }: Play, now: number): void {
    // Rounds up the seconds that are left: -2300 ms gives 3, -1000 gives 1, and from 0 on it stays
    // 0.
    const count = Math.max(0, Math.ceil(-now / 1000));
    showIf(now < goTime, this.overlay);
    // Frames come far more often than the number changes; without this the sound and the animation
    // would start again on each of them.
    if (count === this.count) return;
    this.count = count;
    this.overlay.textContent = count > 0 ? String(count) : translate("เริ่ม!");
    restartClass(this.overlay, "pop");
    // A play without a countdown begins with no beep.
    if (count > 0) guiSound("tick", 0.7);
    else if (lead > 0) guiSound("beep", 0.7);
  }

  private show(hole: Hole, index: number): void {
    // Leaves the elements alone while the same pop stays up.
    if (hole.shown === index) return;
    hole.shown = index;
    const { classList } = hole.button;
    // What sinks back keeps its looks.
    if (!classList.toggle("up", index >= 0)) return;
    const pop = this.pops[index];
    const n = pointsOf(pop, this.scores);
    classList.toggle("bomb", pop.bomb);
    classList.toggle("gold", pop.gold);
    // Among the plain ones, each index divisible by 3 is red: 6 is red, 7 is green. As it follows
    // from the index, the colour holds while the pop is up.
    showSource(
      hole.picture,
      pop.bomb ? itemIconUrl("f_bmb1") : mupo(!pop.gold && index % 3 === 0 ? "r" : "g"),
    );
    showText(
      hole.tag,
      pop.bomb ? translate("ระเบิด {n}", { n }) : pop.gold ? translate("ทอง +{n}", { n }) : "+1",
    );
  }

  private strike(hole: Hole): void {
    const { play } = this;
    // Strikes during the countdown, when the elapsed time is negative, are ignored and not even
    // shown as misses.
    if (!play || play.over || play.elapsed() < 0) return;
    const flash = (name: string, seconds: number): void => {
      restartClass(hole.button, name);
      play.life.later(seconds, () => hole.button.classList.remove(name));
    };
    const index = hole.shown;
    // A miss flashes, but it neither enters the record nor changes the score.
    if (index < 0) {
      flash("miss", 0.15);
      return;
    }
    const pop = this.pops[index];
    const { bomb, gold } = pop;
    const points = pointsOf(pop, this.scores);
    // Without this the next frame would raise the same pop again while its time lasts.
    this.struck.add(index);
    // The pop's index and the time of the hit in whole ms, such as 4@1520.
    this.hits.push(`${index}@${Math.round(play.elapsed())}`);
    this.score = scoreAfter(this.score, pop, this.scores);
    // At once: a second finger must not score the same pop before the next frame.
    this.show(hole, -1);
    // The hole has begun to sink by now but keeps its picture, so the flash still plays on what
    // was struck.
    flash(bomb ? "boom" : "bonk", 0.26);
    const flying = makeElement(
      "span",
      classes("mgfly", { bad: bomb, gold }),
      points > 0 ? `+${points}` : points,
    );
    hole.button.append(flying);
    play.life.later(0.7, () => flying.remove());
    audioPlayer.play(bomb ? "bomb1" : "mupo_cry", { volume: gold ? 0.75 : 0.55, gap: 0.03 });
    if (gold) guiSound("beep", 0.5);
    play.changed();
  }

  standing(): string {
    return translate("คะแนน {score}", { score: this.score });
  }

  record(): string {
    // The hits in the order they were made, with commas between: 4@1520,7@2310. Without a hit it
    // is empty.
    return this.hits.join();
  }

  wonText({ score, golds }: PlayResult): string {
    return golds === 0
      ? translate("{score} คะแนน", { score })
      : translate("{score} คะแนน (มูโปทอง {golds})", { score, golds });
  }

  lostText({ score }: PlayResult): string {
    return translate("{score} คะแนน ยังไม่ถึงรางวัล", { score });
  }
}
