// The window of events and rewards: its frame, its tabs, its message line, and when a page may be drawn again.
import { realClock } from "../../../core/clock";
import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { subs } from "../../../net/codes";
import { Lifetime } from "../../../world/engine/lifetime";
import { closeButton } from "../../kit/close-button";
import { actionButton, makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { GameWindow } from "../shared/game-window";
import { ClaimPages } from "./claim-pages";
import { type EventsController, type EventTab, eventTabs } from "./controller";
import { drawDuel } from "./duel-page";
import { GamesPage } from "./games-page";
import type { Message, PageHost } from "./page";
import { classes, helpLine, holder, readyDot } from "./parts";
import { drawSchedule } from "./schedule-page";
import "./events-window.css";

/** In ms: a second close within this time after the warning gives a running game up. */
const warningHolds = 4000;

export class EventsWindow extends GameWindow implements PageHost {
  readonly page = makeElement("div", "evpage");
  readonly life = new Lifetime();
  msg: Message | null = null;
  busy = false;
  private readonly tabButtons = new Map<EventTab, HTMLElement>();
  private readonly jil = makeElement("div", "evjil");
  private readonly claims = new ClaimPages(this);
  private readonly games = new GamesPage(this);
  private askAt = Number.NEGATIVE_INFINITY;

  constructor(
    readonly k: EventsController,
    public tab: EventTab,
  ) {
    super(translate("กิจกรรม / รางวัล"));
    const { root, scope } = this;
    k.window = this;
    const close = closeButton(() => this.ask(), "evx");
    const nav = holder(
      "div",
      "evnav",
      ...eventTabs.map(({ key, label }) => this.makeTab(key, translate(label))),
      this.jil,
    );
    const frame = holder("div", "evwin", this.titleEl, close, nav, this.page);
    root.className = "evroot";
    root.replaceChildren(frame);

    this.onKey = (event) => {
      if (event.key !== "Escape") return false;
      // A key that is held must not answer the warning that it has just brought up.
      if (!event.repeat) this.ask();
      return true;
    };
    scope.listen(root, "pointerdown", (event: PointerEvent) => event.target === root && this.ask());
    const rescale = (): void =>
      frame.style.setProperty("--wk", String(clamp(innerHeight / 1440, 0.42, 0.75)));
    scope.listen(window, "resize", rescale);
    rescale();
    const ticker = realClock.setInterval(() => this.ticking(), 500);
    scope.add(() => {
      realClock.clearInterval(ticker);
      this.life.dispose();
      if (k.window === this) k.window = null;
      guiSound("cancel");
    });
    this.show(tab);
  }

  private makeTab(key: EventTab, label: string): HTMLElement {
    const press = (): void => {
      if (key !== this.tab) guiSound("toggle");
      this.show(key);
    };
    const button = actionButton(label, press, "evtab");
    button.append(readyDot());
    this.tabButtons.set(key, button);
    return button;
  }

  /** The player wants the window closed. */
  private ask(): void {
    if (!this.games.playing || realClock.now() - this.askAt < warningHolds) {
      this.close();
      return;
    }
    this.askAt = realClock.now();
    this.refuse(translate("ปิดตอนนี้เกมที่เล่นอยู่จะถูกยกเลิกและไม่คืนสิทธิ์เล่น กดปิดอีกครั้งเพื่อยืนยัน"));
    this.games.mg?.showLine();
  }

  show(tab: EventTab): void {
    if (tab !== this.tab) {
      if (this.games.playing) {
        this.say(translate("จบเกมที่เล่นอยู่ก่อน"), true);
        this.games.mg?.showLine();
        return;
      }
      this.msg = null;
      this.page.replaceChildren();
      this.tab = tab;
    }
    this.render(true);
    if (tab === "duel") void this.k.duelOp(subs.duelQueue.look);
  }

  refresh(): void {
    if (!this.games.wheel.spinning) this.render();
  }

  override render(force = false): void {
    const { k, tab, games } = this;
    const { state } = k;
    if (this.closed) return;
    for (const [key, button] of this.tabButtons) {
      button.className = classes("evtab", { on: key === tab, dot: k.ready(key) });
      button.setAttribute("aria-pressed", String(key === tab));
    }
    this.jil.textContent = state
      ? `Jil ${formatAmount(games.wheel.spinning ? games.wheel.jilHeld : state.jil)}`
      : "";
    if (!force && (games.wheel.spinning || games.playing)) return;
    if (tab === "duel") drawDuel(this);
    else if (!state) this.page.replaceChildren(helpLine(translate("กำลังโหลด..."), "evhelp evonly"));
    else if (tab === "games") games.draw(state);
    else if (!state[tab].on)
      this.page.replaceChildren(helpLine(translate("กิจกรรมนี้ยังไม่เปิด"), "evhelp evonly"));
    else if (tab === "schedule") drawSchedule(this, state.schedule);
    else if (tab === "online") this.claims.drawOnline(state);
    else this.claims.drawCheckIn(state);
  }

  private ticking(): void {
    const { k, tab } = this;
    const { state } = k;
    if (!state) return;
    if (tab === "checkin" || tab === "online") this.claims.tick(state);
    else if (tab === "schedule" && state.schedule.on) drawSchedule(this, state.schedule);
    else if (tab === "duel" && k.duel?.queue.in && !this.busy) drawDuel(this);
  }

  say(text: string, bad = false): void {
    this.msg = { text, bad };
    const line = this.page.querySelector(".evmsg");
    if (!line) return;
    line.textContent = text;
    line.classList.toggle("bad", bad);
  }

  refuse(text: string): void {
    guiSound("cancel");
    this.say(text, true);
  }

  msgLine(): HTMLElement {
    const line = makeElement("p", this.msg?.bad ? "evmsg bad" : "evmsg", this.msg?.text ?? "");
    line.setAttribute("role", "status");
    return line;
  }
}
