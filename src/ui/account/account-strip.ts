// The strip on the character screen that says who is logged in, and lets him choose the channel of the next town.
import { translate } from "../../core/text";
import { subs } from "../../net/codes";
import type { GameSession } from "../../net/session/session";
import type { AccountReply } from "../../net/session/session-base";
import { ChannelList } from "../hud/channel-picker";
import { makeElement } from "../kit/elements";
import { showIf, showText } from "../kit/show";
import "./account.css";

export interface AccountStripOptions {
  readonly session: Pick<GameSession, "account" | "channel" | "channels">;
  /** The id used to log in; may be empty. */
  login(): string;
  /** Whether the character screen is visible. */
  shown(): boolean;
  /** The town that the selected character would enter. */
  town(): number;
  townName(): string;
}

/** The account's state as far as the strip keeps it up to date. */
type AccountState = { -readonly [Field in keyof AccountReply]: AccountReply[Field] };

export class LobbyAccountStrip {
  readonly who = makeElement("div", "la-who");
  readonly mid = makeElement("div", "la-mid");
  readonly channels: ChannelList;
  /** The account's state, or null when it could not be read. */
  state: AccountState | null = null;

  constructor(
    root: HTMLElement,
    private readonly options: AccountStripOptions,
  ) {
    this.mid.hidden = true;
    const chooser = makeElement("div", "lobbych");
    root.append(this.who, this.mid, chooser);
    const { shown, townName, town } = options;
    this.channels = new ChannelList(chooser, {
      session: options.session,
      inTown: shown,
      townName,
      lobby: { town },
    });
  }

  /** Whether the account belongs to the staff. */
  get gm(): boolean {
    return this.state?.gm ?? false;
  }

  async load(): Promise<AccountState | null> {
    const reply = await this.options.session.account(subs.account.state).catch(() => null);
    this.state = reply?.ret === 1 ? { ...reply } : null;
    this.render();
    return this.state;
  }

  setDisplay(name: string): void {
    if (this.state) Object.assign(this.state, { display: name, mustName: false });
    this.render();
  }

  render(): void {
    const { state, who, mid } = this;
    const login = this.options.login();
    if (state?.guest)
      who.replaceChildren(
        makeElement("b", null, translate("ผู้เล่นทดลอง")),
        makeElement("span", "la-hint", translate(' (ผูกบัญชีได้ที่ปุ่ม "บัญชี")')),
      );
    else if (login) who.replaceChildren(translate("ไอดี "), makeElement("b", null, login));
    else who.replaceChildren();
    showText(mid, displayLine(state));
    showIf(mid.textContent !== "", mid);
    this.channels.refresh();
  }
}

function displayLine(state: AccountState | null): string {
  if (state?.display) return translate("ชื่อกลาง: {name}", { name: state.display });
  return state && !state.guest && state.nameOnce ? translate("ยังไม่ได้ตั้งชื่อกลาง") : "";
}
