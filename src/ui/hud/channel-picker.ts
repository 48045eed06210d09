// The button that shows the channel of a town, and the list from which the player picks another.
import { realClock, type TimerId } from "../../core/clock";
import { clamp } from "../../core/numbers";
import { Settings, saveSettings } from "../../core/settings";
import { translate } from "../../core/text";
import type { GameSession } from "../../net/session/session";
import type { ChannelsReply } from "../../net/session/session-town";
import { classNames } from "../kit/class-names";
import { makeButton, makeElement } from "../kit/elements";
import { keyRanks, onKeyDown } from "../kit/key-stack";
import { setVariable, showIf, showText, showTitle } from "../kit/show";
import "./channel-picker.css";

const channelCount = 10;
const channelPollOpen = 5000;

export interface ChannelListOptions {
  readonly session: Pick<GameSession, "channel" | "channels">;
  /** Whether there is a channel to speak of now. */
  inTown(): boolean;
  townName(): string;
  /** The current town is the guild town, which has one channel only. */
  single?(): boolean;
  onPick?(channel: number): void;
  /** On the character screen: the town that the player will enter. There a pick is only kept for later. */
  readonly lobby?: { town(): number };
}

type Fill = "low" | "mid" | "high" | "full";

function channelFill(players: number, cap: number): Fill {
  if (players >= cap) return "full";
  if (players < 0.5 * cap) return "low";
  return players < 0.85 * cap ? "mid" : "high";
}

export class ChannelList {
  private readonly button = makeButton(classNames.channelButton);
  private readonly popup = makeElement("div", classNames.channelList);
  private timer: TimerId | null = null;

  constructor(
    container: HTMLElement,
    private readonly options: ChannelListOptions,
  ) {
    const { button, popup } = this;
    button.hidden = popup.hidden = true;
    button.title = this.usualTitle();
    button.setAttribute("aria-haspopup", "listbox");
    popup.setAttribute("role", "listbox");
    button.addEventListener("click", () => {
      if (popup.hidden) void this.open();
      else this.close();
    });
    container.append(button, popup);
    const pressedElsewhere = ({ target }: PointerEvent): void => {
      if (popup.hidden || !(target instanceof Node)) return;
      if (!popup.contains(target) && !button.contains(target)) this.close();
    };
    addEventListener("pointerdown", pressedElsewhere, true);
    onKeyDown(keyRanks.list, (event) => !popup.hidden && this.takeKey(event));
  }

  private usualTitle(): string {
    return this.options.lobby ? translate("เลือกช่องก่อนเข้าเกม") : translate("เลือกช่องเมือง");
  }

  private get isSingle(): boolean {
    return !this.options.lobby && (this.options.single?.() ?? false);
  }

  /** Brings the button up to date. */
  refresh(): void {
    const { button, options } = this;
    const there = options.inTown();
    showIf(there, button);
    if (!there) {
      this.close();
      return;
    }
    const single = this.isSingle;
    const ch = (options.lobby ? Settings.channel : options.session.channel) ?? 0;
    button.classList.toggle("one", single);
    showTitle(button, single ? translate("เมืองกิลด์มีช่องเดียว") : this.usualTitle());
    if (single) showText(button, translate("ช่องเดียว"));
    else
      showText(
        button,
        options.lobby ? translate("ช่อง {ch} · เปลี่ยนช่อง", { ch }) : translate("ช่อง {ch}", { ch }),
      );
  }

  async open(): Promise<void> {
    if (!this.options.inTown()) return;
    this.popup.hidden = false;
    // The arrow keys choose from here.
    this.button.focus({ preventScroll: true });
    if (this.isSingle) {
      await this.oneChannel();
      return;
    }
    this.popup.replaceChildren(makeHead(translate("กำลังโหลด…")));
    await this.load(true);
    this.stopTimer();
    if (this.popup.hidden) return;
    this.timer = realClock.setInterval(() => {
      if (!document.hidden) void this.load(false);
    }, channelPollOpen);
  }

  close(): void {
    const { button, popup } = this;
    if (popup.hidden) return;
    const { activeElement } = document;
    // The keys go back to the game.
    if (activeElement instanceof HTMLElement && (activeElement === button || popup.contains(activeElement)))
      activeElement.blur();
    popup.hidden = true;
    this.stopTimer();
  }

  private stopTimer(): void {
    realClock.clearInterval(this.timer);
    this.timer = null;
  }

  private ask(): Promise<ChannelsReply | null> {
    const { session, lobby } = this.options;
    return session.channels(lobby ? lobby.town() : -1).catch(() => null);
  }

  /** Reads the list afresh. A later failure leaves it as it was. */
  async load(first: boolean): Promise<void> {
    const reply = await this.ask();
    if (this.popup.hidden) return;
    if (!reply) {
      if (first) this.popup.replaceChildren(makeHead(translate("โหลดไม่สำเร็จ")));
      return;
    }
    if (reply.single) {
      await this.oneChannel(reply);
      return;
    }
    const { activeElement } = document;
    const focused =
      activeElement instanceof HTMLElement && this.popup.contains(activeElement)
        ? activeElement.dataset["channel"]
        : undefined;
    const chosen = this.options.lobby ? clamp(Settings.channel, 0, channelCount - 1) : reply.mine;
    const players = new Map(reply.rows);
    const rows = Array.from({ length: channelCount }, (_, channel) =>
      this.makeRow(channel, players.get(channel) ?? 0, channel === chosen, reply),
    );
    const list = makeElement("div", "chlist");
    list.append(...rows);
    const full = rows.every((row) => row.classList.contains("full"));
    this.popup.replaceChildren(
      makeHead(translate("เลือกช่อง · {town}", { town: this.options.townName() }), this.figures(reply)),
      list,
      makeElement("div", full ? "chnote bad" : "chnote", this.note(full, reply.cap)),
    );
    const wanted = focused === undefined ? (first ? rows[chosen] : null) : rows[Number(focused)];
    if (wanted && !wanted.disabled) wanted.focus({ preventScroll: true });
  }

  private makeRow(channel: number, n: number, here: boolean, reply: ChannelsReply): HTMLButtonElement {
    const { lobby, onPick } = this.options;
    const { cap, totals } = reply;
    const fill = channelFill(n, cap);
    const full = fill === "full";
    const row = makeButton(`chrow chn-${fill}${here ? " here" : ""}${full ? " full" : ""}`);
    row.dataset["channel"] = String(channel);
    row.setAttribute("role", "option");
    row.setAttribute("aria-selected", String(here));
    row.disabled = full || (here && !lobby);

    const bar = makeElement("i", "chbar");
    setVariable(bar, "--p", String(Math.min(1, n / cap)));
    const count = makeElement("span", "chn", full ? translate("เต็ม") : `${n}/${cap}`);
    if (here) count.append(makeElement("b", "chtag", lobby ? translate("เลือกไว้") : translate("อยู่ที่นี่")));
    row.append(makeElement("span", "chname", translate("ช่อง {ch}", { ch: channel })), bar, count);

    row.title = translate("ในเมืองนี้ {n}/{cap}", { n, cap });
    if (totals.size > 0) {
      const total = totals.get(channel) ?? 0;
      row.title += translate(" · ทั้งเซิร์ฟในช่องนี้ {total} คน", { total });
      if (total > n)
        row.append(makeElement("span", "chall", translate("ทั้งเซิร์ฟในช่องนี้ {total} คน", { total })));
    }
    row.addEventListener("click", () => {
      Settings.channel = channel;
      saveSettings();
      this.close();
      if (lobby) this.refresh();
      else onPick?.(channel);
    });
    return row;
  }

  private figures({ online, missions, towns, town }: ChannelsReply): string {
    if (missions === null) return translate("ออนไลน์ทั้งหมด {online} คน", { online });
    const inTowns = towns ?? 0;
    const here = town ?? 0;
    return (
      translate("ออนไลน์ {online} · ในด่าน {missions} · ", { online, missions }) +
      (this.options.lobby
        ? translate("ในเมือง {towns}", { towns: inTowns })
        : translate("เมืองนี้ {here} · เมืองอื่น {other}", { here, other: Math.max(0, inTowns - here) }))
    );
  }

  private note(full: boolean, cap: number): string {
    if (full) return translate("ทุกช่องเต็ม รอสักครู่แล้วลองใหม่");
    return this.options.lobby
      ? translate("เข้าเกมที่ช่องที่เลือก · เปลี่ยนในเกมได้ที่ปุ่มช่องข้างแผนที่ย่อ")
      : translate("ย้ายช่องได้เฉพาะในเมือง · ช่องเต็มที่ {cap} คน", { cap });
  }

  /** In place of the list: why there is nothing to pick. Without a reply, its figure comes later. */
  async oneChannel(reply: ChannelsReply | null = null): Promise<void> {
    const town = this.options.lobby ? translate("เมืองกิลด์") : this.options.townName();
    const figure = reply ? translate("อยู่ในเมืองกิลด์ {n} คน", { n: reply.rows[0]?.[1] ?? 0 }) : "";
    this.popup.replaceChildren(
      makeHead(translate("{town} · ช่องเดียว", { town }), figure),
      makeElement("div", "chnote", translate("เมืองกิลด์มีช่องเดียว ทุกกิลด์พบกันที่นี่ ย้ายช่องไม่ได้")),
    );
    if (reply) return;
    const late = await this.ask();
    if (late && !this.popup.hidden) await this.oneChannel(late);
  }

  private takeKey(event: KeyboardEvent): boolean {
    const { activeElement } = document;
    if (event.key === "Escape") {
      this.close();
      return true;
    }
    const rows = [...this.popup.querySelectorAll<HTMLButtonElement>(".chrow:not(:disabled)")];
    const at = rows.indexOf(activeElement as HTMLButtonElement);
    if (event.key === "Enter") {
      rows[at]?.click();
      return at >= 0;
    }
    const step = event.key === "ArrowDown" ? 1 : event.key === "ArrowUp" ? -1 : 0;
    const inside = activeElement === this.button || this.popup.contains(activeElement);
    if (!step || !inside || rows.length === 0) return false;
    const next = at < 0 && step < 0 ? -1 : at + step;
    rows.at(next % rows.length)?.focus();
    return true;
  }
}

function makeHead(title: string, line = ""): HTMLElement {
  const head = makeElement("div", "chhead");
  head.append(makeElement("b", null, title), makeElement("div", "chsub", line));
  return head;
}
