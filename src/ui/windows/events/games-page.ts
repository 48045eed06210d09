// The games tab: a choice between the wheel and the two mini-games, and the one that is chosen.
import { translate } from "../../../core/text";
import type { EventsState } from "../../../game/rules/events/records";
import { itemIconUrl } from "../../../game/rules/items/items";
import { makeImage } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { skinImage } from "../../kit/skin";
import { redraw } from "../shared/placing";
import { type MiniGame, MiniGamePage, miniGames } from "./mini-game-page";
import type { PageHost } from "./page";
import { classes, helpLine, holder, keyedButton, readyDot } from "./parts";
import { LuckyWheel } from "./wheel";
import "./games.css";

type Game = "wheel" | MiniGame;

export class GamesPage {
  readonly wheel: LuckyWheel;
  /** Lives on while the wheel is shown. */
  mg: MiniGamePage | null = null;
  private game?: Game;

  constructor(private readonly host: PageHost) {
    this.wheel = new LuckyWheel(host);
    host.life.add(() => this.mg?.dispose());
  }

  get playing(): boolean {
    return this.mg?.playing ?? false;
  }

  draw(state: EventsState): void {
    const { host } = this;
    const chosen = this.game ?? (state.wheel.on ? "wheel" : "cards");
    const choice = (game: Game, icon: string, name: string): HTMLElement => {
      const className = classes("evgame", {
        on: game === chosen,
        dot: game === "wheel" && host.k.ready("games"),
      });
      return keyedButton(game, className, () => this.choose(game), makeImage(icon), name, readyDot());
    };
    const chooser = holder(
      "div",
      "evgames",
      choice("wheel", itemIconUrl("f_box1"), translate("วงล้อนำโชค")),
      choice("cards", itemIconUrl("n_npc1"), translate(miniGames.cards.name)),
      choice("whack", skinImage("target/plants/mupo_g"), translate(miniGames.whack.name)),
    );
    if (chosen !== "wheel") this.drawMiniGame(chosen, chooser);
    else if (!state.wheel.on)
      redraw(host.page, [chooser, helpLine(translate("วงล้อนำโชคยังไม่เปิด"), "evhelp evonly")]);
    else {
      chooser.append(this.iceMixerButton());
      this.wheel.draw(state, chooser);
    }
  }

  private drawMiniGame(game: MiniGame, chooser: HTMLElement): void {
    if (this.mg?.game !== game) {
      this.mg?.dispose();
      this.mg = new MiniGamePage(this.host, game);
    }
    const { page } = this.host;
    // A board that stays in the page keeps its focus and its motions.
    if (this.mg.root.parentNode === page)
      redraw(page.firstElementChild as HTMLElement, [...chooser.children]);
    else redraw(page, [chooser, this.mg.root]);
    if (!this.mg.playing) this.mg.draw();
  }

  private choose(game: Game): void {
    if (this.playing || this.wheel.spinning) return;
    guiSound("toggle");
    this.game = game;
    this.host.msg = null;
    this.host.render(true);
  }

  private iceMixerButton(): HTMLElement {
    const { host } = this;
    const open = (): void => {
      if (!host.k.options.iceMixer()) host.say(translate("เครื่องปั่นน้ำแข็งเปิดได้ในเมือง"), true);
    };
    const button = keyedButton(
      "ice",
      "evgame",
      open,
      makeImage(itemIconUrl("f_ibk1")),
      translate("เครื่องปั่นน้ำแข็ง"),
    );
    button.title = translate("ปั่นน้ำแข็งลุ้นรางวัล (5 Jil ต่อครั้ง)");
    return button;
  }
}
