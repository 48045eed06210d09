// The leader boards, each with the player's own place.
import { listOr, numberOr, type Outside, recordOr, textOr } from "../../../core/read";
import { translate } from "../../../core/text";
import { raceCode, raceLabels } from "../../../game/rules/characters/races";
import { rankTitle } from "../../../game/rules/characters/rank-titles";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { messageOf } from "../../../net/error-text";
import type { GameSession } from "../../../net/session/session";
import { actionButton, makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { GameWindow } from "../shared/game-window";
import "./rankings.css";

/**
 * Turns one raw row into the texts that all the boards pick from. Only the place stays a number as
 * well, since draw compares it to mark the first three.
 */
function readRow(record: Outside) {
  const row = recordOr(record);
  const amount = (key: string): string => formatAmount(numberOr(row[key]));
  // The race may come as a number or as text, and raceCode takes both. A code without a label is
  // shown as it is.
  const race = raceCode(typeof row["race"] === "number" ? row["race"] : textOr(row["race"]));
  return {
    place: numberOr(row["place"]),
    name: textOr(row["name"]),
    extra: textOr(row["extra"]),
    race: raceLabels[race] ?? race,
    rank: rankTitle(numberOr(row["rank"])),
    level: `Lv ${amount("level")}`,
    guildLevel: `Lv ${amount("lv")}`,
    members: amount("members"),
    value: amount("value"),
    record: `${amount("wins")}-${amount("losses")}`,
  };
}

interface Category {
  readonly label: string;
  /** What it is ordered by. */
  readonly what: string;
  /** After the place. */
  readonly heads: readonly string[];
  /**
   * Gives one text for each of the heads, in the same order; the place is put in front by draw.
   * The row's extra differs by board: it fills the guild column for levels, follows a guild's name
   * in brackets, and fills the second column for duels.
   */
  cells(row: ReturnType<typeof readRow>): readonly string[];
}

const [nameHead, levelHead, guildHead] = [translate("ชื่อ"), translate("เลเวล"), translate("กิลด์")];

/**
 * The index of a board is also the number that the server is asked with and the index of its tab,
 * so a board can't be moved without changing what is requested.
 */
const rankingCategories: readonly Category[] = [
  {
    label: levelHead,
    what: translate("เรียงตามเลเวล แล้ว EXP"),
    heads: [nameHead, translate("เผ่า"), levelHead, guildHead],
    cells: ({ name, race, level, extra }) => [name, race, level, extra || "-"],
  },
  {
    label: "Rank Point",
    what: translate("เรียงตาม Rank Point ที่เคยได้ทั้งหมด (ARP: การใช้ RP ในร้านไม่ลด)"),
    heads: [nameHead, translate("เผ่า / เลเวล"), translate("ยศ"), "ARP"],
    cells: ({ name, race, level, rank, value }) => [name, `${race} ${level}`, rank, value],
  },
  {
    label: guildHead,
    what: translate("เรียงตาม GXP ของกิลด์ แล้วจำนวนสมาชิก"),
    heads: [guildHead, translate("เลเวลกิลด์"), translate("สมาชิก"), "GXP"],
    cells: ({ name, extra, guildLevel, members, value }) => [
      extra ? `${name} (${extra})` : name,
      guildLevel,
      members,
      value,
    ],
  },
  {
    label: translate("ดวลจัดอันดับ"),
    what: translate("คะแนนดวลจัดอันดับของซีซันนี้"),
    heads: [nameHead, translate("ระดับ"), translate("ชนะ-แพ้"), translate("คะแนน")],
    cells: ({ name, extra, record, value }) => [name, extra, record, value],
  },
];
/**
 * Indexes into rankingCategories; they must move along with the boards they stand for.
 */
const levels = 0;
const guilds = 2;

function tableRow(tag: "th" | "td", texts: readonly string[]): HTMLElement {
  const row = makeElement("tr");
  row.append(...texts.map((text) => makeElement(tag, null, text)));
  return row;
}

/**
 * A place of zero or less means no place yet, and the guild board words that differently. The
 * value follows in brackets except on the level board.
 */
function ownPlaceText(kind: number, me: Outside): string {
  const place = numberOr(recordOr(me)["place"]);
  if (place <= 0) return translate(kind === guilds ? "คุณยังไม่ได้อยู่ในกิลด์ หรือกิลด์ยังไม่ติดอันดับ" : "คุณยังไม่ติดอันดับ");
  const value = kind === levels ? "" : ` (${formatAmount(numberOr(recordOr(me)["value"]))})`;
  return translate("อันดับของคุณ: {place}{value}", { place: formatAmount(place), value });
}

export class RankingsWindow extends GameWindow {
  /**
   * The board chosen last. Answers for any other board are kept but not drawn.
   */
  private kind = levels;
  /**
   * Holds the promise and not its result, so a second click on a tab that is still loading shares
   * the first request. What has loaded stays for as long as the window lives.
   */
  private readonly cache = new Map<number, Promise<Outside>>();
  private readonly page = makeElement("div", "rk-page");
  private readonly tabs = rankingCategories.map(({ label }, kind) =>
    actionButton(label, () => {
      guiSound("toggle");
      void this.show(kind);
    }),
  );

  /** `me` is the played character's name. */
  constructor(private readonly options: { session: Pick<GameSession, "rankings">; me?: string }) {
    super(translate("อันดับผู้เล่น"));
    const band = makeElement("div", "rk-tabs");
    band.append(...this.tabs);
    this.root.classList.add("rankwin");
    this.body.append(band, this.page);
    void this.show(levels);
  }

  /**
   * Marks the tab, then draws the board from the cache or from a new request.
   */
  private async show(kind: number): Promise<void> {
    this.kind = kind;
    this.tabs.forEach((tab, i) => {
      tab.className = i === kind ? "tr-tab on" : "tr-tab ghost";
      tab.ariaPressed = String(i === kind);
    });
    const asked = this.cache.get(kind) ?? this.options.session.rankings(kind).then(({ state }) => state);
    this.cache.set(kind, asked);
    // For a board that has already loaded this is replaced before the browser paints, so it isn't
    // seen.
    this.say(translate("กำลังโหลด..."));
    try {
      const state = await asked;
      // The player may have changed tabs or closed the window during the wait. If guilds (2) is
      // chosen while levels (0) still loads, the late answer for 0 no longer matches and leaves
      // the page alone.
      if (kind === this.kind && !this.closed) this.draw(state);
    } catch (error) {
      // Without this the failed promise would stay in the cache, and every later click on the tab
      // would show the same error without asking again.
      this.cache.delete(kind);
      if (kind === this.kind) this.say(messageOf(error));
    }
  }

  private say(text: string): void {
    this.page.replaceChildren(makeElement("p", "rk-note", text));
  }

  private draw(state: Outside): void {
    if (!state) {
      this.say(translate("โหลดอันดับไม่ได้"));
      return;
    }
    // Safe to read here only because show has just checked that the answer belongs to this board.
    const { kind } = this;
    const { label, what, heads, cells } = rankingCategories[kind];
    const { rows: listed, count, me } = recordOr(state);
    const rows = listOr(listed).map(readRow);
    const header = makeElement("p", "rk-head");
    // The first figure counts the rows that came, the second is the total that the server gives.
    const figures = { what, n: formatAmount(rows.length), total: formatAmount(numberOr(count)) };
    header.append(
      makeElement("b", null, label),
      translate("{what} · แสดง {n} จาก {total} · อัปเดตทุก 30 วินาที", figures),
    );
    const table = makeElement("table");
    table.append(tableRow("th", [translate("อันดับ"), ...heads]));
    for (const row of rows) {
      const line = tableRow("td", [formatAmount(row.place), ...cells(row)]);
      // Only the first three places get a class, top1 to top3; for the others the toggle is forced
      // off.
      line.classList.toggle(`top${row.place}`, row.place >= 1 && row.place <= 3);
      // Rows of the guild board carry guild names, and one that equals the character's name must
      // not be marked as his own.
      line.classList.toggle("me", kind !== guilds && row.name === this.options.me);
      table.append(line);
    }
    const list = makeElement("div", "rk-list");
    // Makes the list reachable by keyboard, so that it can be scrolled without a pointer.
    list.tabIndex = 0;
    list.append(table, rows.length > 0 ? "" : makeElement("p", "rk-note", translate("ยังไม่มีข้อมูล")));
    this.page.replaceChildren(header, list, makeElement("p", "rk-own", ownPlaceText(kind, me)));
  }
}
