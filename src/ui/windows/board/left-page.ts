// The board's left page: its tabs, the list of missions or rooms, and the player's record in the selected mission.
import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import {
  chapterLevel,
  codesOn,
  labelOf,
  missionCategories,
  roomSizeOf,
  type Shelf,
  titleOf,
} from "../../../game/rules/mission-codes";
import { boardGrades } from "../../../game/rules/mission-result";
import type { MissionEntry } from "../../../game/rules/mission-table";
import { CurrentMissionRoom } from "../../../net/current-room";
import type { MissionRecords, RoomListEntry } from "../../../net/session/session-mission";
import { makeElement, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import { gradeGlyph } from "../shared/digit-glyphs";
import { moved, type Place, placeAt, placedImage, placedText, redraw } from "../shared/placing";
import {
  boardTabSlots,
  categoryTabs,
  chapterTab,
  boardPlaces as places,
  ruleIconStep,
  topTabs,
} from "./geometry";
import { control, markMates } from "./parts";
import type { RoomFinder } from "./room-finder";
import type { Board } from "./types";

const tabTitles = { mission: "ภารกิจ", area: "ห้องในพื้นที่", friend: "ห้องของเพื่อน" } as const;

// biome-ignore format: one rule a line
const ruleIcons: readonly (readonly [flag: keyof MissionEntry, picture: string])[] = [
  ["allowItem",    "item"],
  ["allowMount",   "mount"],
  ["allowChange",  "change"],
  ["allowRespawn", "revive"],
  ["allowCoin",    "coin"],
];

const highestLevel = 80;
const levelSpan = 6;

const gradeOf = (record: MissionRecords | undefined): number | null =>
  record && record.best >= 0 && record.best < boardGrades.length ? record.best : null;

function numerals(text: string): HTMLElement {
  const row = placeAt(makeElement("div", "mw-numerals"), places.levelRange);
  row.setAttribute("role", "img");
  row.setAttribute("aria-label", text);
  row.append(
    ...[...text].map((sign) => makeImage(skinImage(`res/gamegui/number/s${sign === "~" ? "tilda" : sign}`))),
  );
  return row;
}

function drawFacts(mission: MissionEntry, record: MissionRecords | undefined): HTMLElement[] {
  const level = clamp(mission.lv, 1, highestLevel);
  const { wins = 0, losses = 0, withdraws = 0 } = record ?? {};
  const rate = wins > 0 ? `${Math.floor((100 * wins) / (wins + losses + withdraws))}%` : "--";
  const best = gradeOf(record);
  const icons = ruleIcons
    .filter(([flag]) => mission[flag])
    .map(([, picture], i) =>
      placedImage(`missionwindow/allow_${picture}`, moved(places.ruleIcon, i * ruleIconStep, 0)),
    );
  return [
    numerals(`${level}~${Math.min(highestLevel, level + levelSpan)}`),
    placedText([wins, losses, withdraws].map((count) => count || "--").join(" / "), places.record, "mw-fact"),
    placedText(rate, places.winRate, "mw-fact"),
    ...(best === null ? [] : [gradeGlyph(best, ...places.bestGrade)]),
    ...icons,
  ];
}

export class LeftPage {
  readonly root = makeElement("div");
  private readonly layer = makeElement("div");
  /** It stays through every drawing, and so does its scroll position. */
  private readonly list = placeAt(makeElement("div", "mw-list"), places.list);
  private listKey = "";

  constructor(
    private readonly board: Board,
    private readonly finder: RoomFinder,
  ) {
    this.root.append(this.layer, this.list);
  }

  draw(): void {
    const { tab, shelf, sel, records } = this.board.state;
    const { missions } = this.board.options;
    const mission = missions.get(sel ?? 0);
    redraw(this.layer, [
      ...this.drawTopTabs(),
      ...this.drawShelfTabs(),
      ...this.drawHeading(),
      ...(mission ? drawFacts(mission, records.get(sel ?? 0)) : []),
    ]);
    redraw(this.list, tab === "mission" ? this.drawMissions(codesOn(shelf, missions)) : this.drawRooms());
    const listKey = `${tab}/${shelf.extra}/${shelf.chapter}`;
    if (listKey !== this.listKey) this.list.scrollTop = 0;
    this.listKey = listKey;
  }

  /** A room stays in view whatever is looked at beside it. */
  private select(sel: number | null, shelf = this.board.state.shelf): void {
    const view = this.board.state.view === "team" ? "team" : "info";
    this.board.update({ tab: "mission", shelf, sel, view });
  }

  private drawTopTabs(): HTMLElement[] {
    return topTabs.map(({ tab, caption, place }) => {
      const className = tab === this.board.state.tab ? "mw-toptab on" : "mw-toptab";
      const button = control(className, tab, caption, () => this.finder.showTab(tab));
      button.title = translate(tabTitles[tab]);
      return placeAt(button, place);
    });
  }

  private drawShelfTab(
    shelf: Shelf,
    picture: string,
    place: Place,
    title: string,
    isOff = false,
  ): HTMLElement {
    const { state, options } = this.board;
    const isOn = state.shelf.extra === shelf.extra && state.shelf.chapter === shelf.chapter;
    const button = control(isOn ? "mw-chtab on" : "mw-chtab", picture, null, () =>
      this.select(codesOn(shelf, options.missions)[0] ?? null, shelf),
    );
    button.title = title;
    button.disabled = isOff;
    button.append(makeImage(skinImage(`missionwindow/${picture}${isOn ? "_h" : isOff ? "_i" : ""}`)));
    return placeAt(button, place);
  }

  private drawShelfTabs(): HTMLElement[] {
    const { state, options } = this.board;
    const chapters = boardTabSlots.map(([top, height], i) => {
      const ch = i + 1;
      const lv = chapterLevel(ch);
      const isOff = ch > 1 && options.level < lv;
      const title = translate(isOff ? "บทที่ {ch} (ต้องการเลเวล {lv})" : "บทที่ {ch}", { ch, lv });
      const place = [chapterTab.left, top, chapterTab.width, height] as const;
      return this.drawShelfTab({ chapter: ch, extra: null }, `tab_chapt${ch}`, place, title, isOff);
    });
    const categories = categoryTabs.map(({ caption, place }, extra) => {
      const label = missionCategories[extra]?.label;
      const shelf = { chapter: state.shelf.chapter, extra };
      return this.drawShelfTab(shelf, `tab_extra${extra + 1}`, place, label ? translate(label) : caption);
    });
    return [...chapters, ...categories];
  }

  private drawHeading(): HTMLElement[] {
    const { tab, shelf } = this.board.state;
    const hint = CurrentMissionRoom ? null : this.board.options.quest?.hint;
    if (tab !== "mission")
      return [placedText(tab === "area" ? "Room List" : "Friends' Rooms", places.listTitle, "mw-heading")];
    if (hint) return [placedText(hint, places.questHint, "mw-qhint")];
    const label = missionCategories[shelf.extra ?? -1]?.label;
    const chapter = shelf.extra === null ? translate("บทที่ {ch}", { ch: shelf.chapter }) : "PvP";
    return [placedText(label ? translate(label) : chapter, places.listTitle, "mw-heading")];
  }

  private drawMission(code: number): HTMLElement {
    const { state, options } = this.board;
    const mission = options.missions.get(code);
    const row = control("mw-row", `mission${code}`, null, () => this.select(code));
    row.classList.toggle("sel", code === state.sel);
    row.classList.toggle("locked", (mission?.lv ?? 0) > options.level);
    const rooms = this.finder.roomsFor(code);
    const players = rooms.reduce((sum, room) => sum + room.players, 0);
    const second = makeElement("small", null, `[${rooms.length}/${players}] Rank:`);
    const stars = boardGrades.length - (gradeOf(state.records.get(code)) ?? boardGrades.length);
    for (let i = 0; i < stars; i++) second.append(makeImage(skinImage("missionwindow/liststar")));
    row.append(makeElement("span", null, `${labelOf(code)}  ${titleOf(mission, code)}`), second);
    return row;
  }

  private drawMissions(codes: readonly number[]): HTMLElement[] {
    if (codes.length > 0) return codes.map((code) => this.drawMission(code));
    return [makeElement("p", "mw-empty", translate("ยังไม่มีภารกิจในบทนี้"))];
  }

  private drawRoom(room: RoomListEntry): HTMLElement {
    const { id, code, owner, players, mates } = room;
    const mission = this.board.options.missions.get(code);
    const others = mates.filter((name) => name !== owner).join(", ");
    const row = control("mw-row", `room${id}`, null, () => this.finder.pressJoin(room));
    row.append(
      makeElement("span", null, `#${id}  ${titleOf(mission, code)}`),
      makeElement(
        "small",
        null,
        [owner, `${players}/${roomSizeOf(mission)}`, ...(others ? [others] : [])].join("  ·  "),
      ),
    );
    markMates(row, room);
    return row;
  }

  private drawRooms(): HTMLElement[] {
    const rooms = this.finder.tabRooms();
    if (rooms.length > 0) return rooms.map((room) => this.drawRoom(room));
    const isFriends = this.board.state.tab === "friend";
    const text = translate(isFriends ? "ยังไม่มีห้องของเพื่อน (เพื่อนในรายชื่อเพื่อน หรือเพื่อนกิลด์)" : "ยังไม่มีห้องในพื้นที่นี้");
    return [makeElement("p", "mw-empty", text)];
  }
}
