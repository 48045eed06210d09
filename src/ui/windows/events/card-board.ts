// The sixteen cards of the pairs game.
import { translate } from "../../../core/text";
import { cardCount, dealCards, wrongPairTime } from "../../../game/rules/games/mini-games";
import { itemIconUrl } from "../../../game/rules/items/items";
import { actionButton, makeElement, makeImage } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { holder } from "./parts";
import type { Board, Play, PlayResult } from "./play";

const cardFaces = ["f_hpp1", "f_mpp1", "d_brd1", "d_cak6", "n_npc1", "f_box1", "k_dtk1", "f_ibk1"];
/** In seconds: the last pair is seen before the result comes. */
const lastLook = 0.45;

export const starsText = (stars: number): string => "★".repeat(Math.min(10, Math.max(0, stars)));

export class CardBoard implements Board {
  readonly root = makeElement("div", "mgcards");
  private readonly cards: HTMLButtonElement[];
  private readonly deal: number[];
  private readonly found = new Set<number>();
  private readonly turned: number[] = [];
  /** Face up and not matched. While they are two, no other card turns. */
  private up: number[] = [];

  constructor(private readonly play: Play | null) {
    this.deal = play ? dealCards(play.seed) : [];
    this.cards = Array.from({ length: cardCount }, (_, card) => {
      const button = actionButton("", () => this.turn(card), "mgcard");
      button.setAttribute("aria-label", translate("การ์ดใบที่ {n}", { n: card + 1 }));
      const face = play && makeImage(itemIconUrl(cardFaces[this.deal[card]]));
      button.append(makeElement("span", "mgback"), holder("span", "mgface", face));
      return button;
    });
    this.root.append(...this.cards);
    this.frame();
  }

  frame(): void {
    const isIdle = this.play?.over ?? true;
    this.cards.forEach((button, card) => {
      button.classList.toggle("found", this.found.has(card));
      button.classList.toggle("up", this.found.has(card) || this.up.includes(card));
      button.toggleAttribute("disabled", isIdle);
    });
  }

  private turn(card: number): void {
    const { play, found, up } = this;
    if (!play || play.over || up.length === 2 || found.has(card) || up.includes(card)) return;
    up.push(card);
    this.turned.push(card);
    guiSound("tick", 0.6);
    if (up.length === 2 && this.deal[up[0]] === this.deal[card]) {
      found.add(up[0]).add(card);
      this.up = [];
      guiSound("beep");
      if (found.size === cardCount) play.life.later(lastLook, () => play.finish());
    } else if (up.length === 2)
      play.life.later(wrongPairTime / 1000, () => {
        this.up = [];
        this.frame();
      });
    this.frame();
    play.changed();
  }

  standing(): string {
    return translate("เปิด {moves} ครั้ง · คู่ {pairs}/8", {
      moves: this.turned.length >> 1,
      pairs: this.found.size / 2,
    });
  }

  record(): string {
    return this.turned.join();
  }

  wonText({ score, moves, secs }: PlayResult): string {
    const values = { stars: starsText(score), moves, secs };
    return secs === 0
      ? translate("{stars} ({moves} ครั้ง)", values)
      : translate("{stars} ({moves} ครั้ง {secs} วินาที)", values);
  }

  lostText(): string {
    return this.found.size === cardCount
      ? translate("ครบทุกคู่ แต่ยังไม่ถึงรางวัล")
      : translate("หมดเวลา ยังจับคู่ไม่ครบ");
  }
}
