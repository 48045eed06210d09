// The staff's window. Anybody may open it: what it offers follows the server's answers.
import { config } from "../../../core/config";
import { withOwnKey } from "../../../core/input-names";
import { ownValue, recordOr, textOr } from "../../../core/read";
import { Scope } from "../../../core/scope";
import { englishOn, type TextKey, translate, translateAny } from "../../../core/text";
import { subs } from "../../../net/codes";
import { messageOf } from "../../../net/error-text";
import { windowRefusals } from "../../../net/window-refusals";
import { guiSound } from "../../kit/gui-sound";
import { FormWindow, makeGroup } from "../shared/form-window";
import { redraw } from "../shared/placing";
import { drawLog } from "./log-tab";
import { type GmAnswer, type GmMenu, type GmMenuOptions, gmButton } from "./menu";
import { drawPlayers } from "./players-tab";
import { drawSelf } from "./self-tab";
import {
  type GmLogEntry,
  type GmPlayerRow,
  type GmSelfState,
  gmErrorText,
  minReasonLength,
  readLog,
  readPlayers,
  readSelf,
} from "./staff-records";
import "./staff.css";

type Refusal = Pick<GmAnswer, "ret" | "err">;

/**
 * The text of a failed call comes before the one for the code.
 */
const refusalOf = ({ ret, err }: Refusal, fallback: TextKey = "ไม่สำเร็จ"): string =>
  err ?? gmErrorText(ret, fallback, { n: minReasonLength });

type Tab = "players" | "self" | "log";

/**
 * Every request goes through op, which brings the rights, the title and the tabs in line with the
 * answer. The tabs' pages are built anew by each draw, so what must outlast one is kept in fields
 * here.
 */
export class GmMenuWindow extends FormWindow implements GmMenu {
  admin = false;
  accepted = false;
  own: GmSelfState;
  list: readonly GmPlayerRow[] = [];
  whyNoList = "";
  query = "";
  private tab: Tab = "players";
  /**
   * Null until a log has been read, and again while a new one is on its way.
   */
  private log: readonly GmLogEntry[] | null = null;
  private readonly tabs = makeGroup("gmtabs");
  /** What the shown tab keeps running. */
  private shown = new Scope();
  /** What has been typed on the tab of the own tools, by field. */
  private readonly typed = new Map<string, string>();

  constructor(readonly options: GmMenuOptions) {
    super(withOwnKey(translate("เมนู GM (F8)"), "gm"), "gmwin", "gmmsg");
    this.own = options.self ?? { hidden: false, badge: false, god: false, rank: 0 };
    this.page.classList.add("gmpage");
    this.body.prepend(this.tabs);
    // Looks up shown only when the window ends, so it disposes the scope of the latest draw and
    // not the first one.
    this.scope.add(() => this.shown.dispose());
    // Kept because the handler below takes its place and still has to pass on the keys that it
    // doesn't use.
    const closeOnEscape = this.onKey;
    this.onKey = (event) => {
      // Escape first takes away an open question on the page and counts as used; only the next one
      // reaches the window's own handler.
      const asking = event.key === "Escape" ? this.page.querySelector(".gmask") : null;
      asking?.remove();
      return asking !== null || closeOnEscape(event);
    };
    this.drawTabs();
    void this.load();
  }

  /**
   * A failed call doesn't reject but comes back with ret 0 and its text in err, so callers need
   * only look at ret.
   */
  async op(sub: number, name = "", arg = "", reason = ""): Promise<GmAnswer> {
    const reply: GmAnswer = await this.options.session
      .gmTool(sub, name, arg, 1, { reason })
      .catch((error) => {
        // The rank known so far is kept, so a failed call doesn't change the title.
        const { rank } = this.own;
        return { ret: 0, json: null, admin: false, self: null, rank, err: messageOf(error) };
      });
    const { ret, admin, rank } = reply;
    // A refusal for another reason still shows that the server accepts him as staff. Only 0,
    // staffOnly and noRights speak against it, and an admin passes with any code.
    this.accepted =
      admin || ![0, windowRefusals.gmTool.staffOnly, windowRefusals.gmTool.noRights].includes(ret);
    this.own = { ...this.own, rank };
    const title = translate("เมนู {rank} (F8)", { rank: rank === 2 ? "ADMIN" : "GM" });
    this.titleEl.textContent = withOwnKey(title, "gm");
    // The tabs depend on the rights only through the log, so they are rebuilt just when admin
    // changes.
    if (admin !== this.admin) {
      this.admin = admin;
      this.drawTabs();
    }
    return reply;
  }

  refuse(reply: Refusal, fallback?: TextKey): void {
    this.note(refusalOf(reply, fallback), true);
  }

  async load(): Promise<void> {
    const reply = await this.op(subs.gmTool.list);
    // A refusal empties the list and leaves its reason in whyNoList, so old rows don't stay beside
    // an error.
    this.list = reply.ret === 1 ? readPlayers(reply.json) : [];
    this.whyNoList = reply.ret === 1 ? "" : refusalOf(reply, "เปิดเมนู GM ไม่ได้");
    if (reply.ret === 1) this.takeSelf(reply.self);
    this.draw();
  }

  takeSelf(state: unknown): void {
    // Uses the rank that op has just stored. A state that can't be read leaves the old one in
    // place and isn't reported to onSelf.
    const own = readSelf(state, this.own.rank);
    if (!own) return;
    this.own = own;
    this.options.onSelf(own);
  }

  private async loadLog(): Promise<void> {
    // Clears and draws at once, so old entries aren't taken for the new ones. After a refusal the
    // log stays null.
    this.log = null;
    this.draw();
    const reply = await this.op(subs.gmTool.log);
    if (reply.ret === 1) this.log = readLog(reply.json);
    else this.refuse(reply);
    this.draw();
  }

  /**
   * The configured table goes before the towns of the options. With a name in neither, town 7
   * reads as "town 7".
   */
  townName(id: number): string {
    const name =
      ownValue(config.townTable, id)?.name || textOr(recordOr(ownValue(this.options.towns, id))["name"]);
    return name ? translateAny(name) : `town ${id}`;
  }

  private drawTabs(): void {
    const labels: [Tab, string][] = [
      ["players", translate("ผู้เล่นออนไลน์")],
      ["self", translate("ตัวเรา")],
    ];
    if (this.admin) labels.push(["log", englishOn ? "Log" : "บันทึก"]);
    const buttons = labels.map(([tab, label]) => {
      const button = gmButton(tab, label, () => this.show(tab), `gmtab ${tab === this.tab ? "on" : "ghost"}`);
      button.setAttribute("aria-pressed", String(tab === this.tab));
      return button;
    });
    redraw(this.tabs, buttons);
  }

  private show(tab: Tab): void {
    // Must be worked out before the tab is set. Pressing the shown tab again only redraws it: the
    // log isn't fetched anew and the page doesn't jump to the top.
    const moved = tab !== this.tab;
    guiSound("toggle");
    this.tab = tab;
    this.drawTabs();
    if (tab === "log" && moved) void this.loadLog();
    else this.draw();
    if (moved) this.page.scrollTop = 0;
    // The list says it itself.
    if (moved && this.whyNoList) this.note(tab === "players" ? "" : this.whyNoList, true);
  }

  draw(): void {
    // Answers may arrive after the window has closed, and then there is nothing to draw on.
    if (this.closed) return;
    // Ends what the old page kept running before a new one is built with a fresh scope.
    this.shown.dispose();
    this.shown = new Scope();
    // Read before the content is replaced and put back after it, so an answer that arrives doesn't
    // move the page under the reader.
    const { scrollTop } = this.page;
    // Functions, so that only the shown tab is built. The self tab is given the typed texts, which
    // live on in the window from one draw to the next.
    const pages: Record<Tab, () => HTMLElement[]> = {
      players: () => drawPlayers(this),
      self: () => drawSelf(this, this.shown, this.typed),
      log: () => drawLog(this.log, () => void this.loadLog()),
    };
    redraw(this.page, pages[this.tab]());
    this.page.scrollTop = scrollTop;
  }
}
