// The board's right page while the player is in no room: what a mission is about, or the rooms that wait for it.
import { englishOn, translate } from "../../../core/text";
import { labelOf, roomSizeOf, titleOf } from "../../../game/rules/mission-codes";
import type { MissionEntry } from "../../../game/rules/mission-table";
import type { RoomListEntry } from "../../../net/session/session-mission";
import { makeElement } from "../../kit/elements";
import { placeAt, placedImage, placedText, redraw } from "../shared/placing";
import { boardPlaces as places } from "./geometry";
import { bagLine, btn, buttonRow, control, markMates, privateBox } from "./parts";
import type { RoomFinder } from "./room-finder";
import type { Board } from "./types";

const inOwnLanguage = (thai: string, english: string): string =>
  englishOn ? english || thai : thai || english;

export const drawTitle = (mission: MissionEntry | undefined, code: number): HTMLElement[] => [
  placedText(labelOf(code), places.number, "mw-number"),
  placedText(titleOf(mission, code), places.title, "mw-title"),
];

export const drawPicture = (code: number): HTMLElement =>
  placedImage(`mission/${code}`, places.picture, "mw-picture");

function columns<T extends HTMLElement>(row: T, ...texts: string[]): T {
  row.append(...texts.map((text) => makeElement("span", null, text)));
  return row;
}

export class MissionPage {
  readonly root = makeElement("div");
  private readonly layer = makeElement("div");
  private readonly list = placeAt(makeElement("div", "mw-rooms"), places.rooms);

  constructor(
    private readonly board: Board,
    private readonly finder: RoomFinder,
  ) {
    this.root.append(this.list, this.layer);
  }

  draw(): void {
    const { state, options } = this.board;
    const code = state.sel ?? 0;
    const mission = state.view === "team" ? undefined : options.missions.get(code);
    const isList = mission !== undefined && state.view === "rooms";
    this.list.hidden = !isList;
    redraw(this.list, isList ? this.drawRooms(mission, code) : []);
    if (!mission) {
      redraw(this.layer, []);
      return;
    }
    const view = isList ? this.drawListFrame(mission, code) : this.drawInfo(mission, code);
    redraw(this.layer, [
      ...drawTitle(mission, code),
      ...view,
      privateBox(this.board),
      ...bagLine(this.board),
    ]);
  }

  private drawInfo(mission: MissionEntry, code: number): HTMLElement[] {
    const { board, finder } = this;
    const isLocked = mission.lv > board.options.level;
    const showRooms = (): void => {
      board.update({ view: "rooms", pick: null });
      void finder.loadRooms();
    };
    return [
      drawPicture(code),
      placedImage("missionwindow/title_summary", places.summaryHead),
      placedText(inOwnLanguage(mission.des, mission.des_en), places.summary, "mw-text"),
      placedImage("missionwindow/title_objective", places.objectiveHead),
      placedText(inOwnLanguage(mission.obj, mission.obj_en), places.objective, "mw-text"),
      ...(isLocked
        ? [placedText(translate("ต้องการเลเวล {lv}", { lv: mission.lv }), places.levelNote, "mw-need")]
        : []),
      buttonRow(
        btn("Room List", "", showRooms),
        btn("Quick Join", "ok", () => finder.pressQuickJoin(code), isLocked),
      ),
    ];
  }

  private drawListFrame(mission: MissionEntry, code: number): HTMLElement[] {
    const { board, finder } = this;
    const rooms = finder.roomsFor(code);
    const marked = rooms.find(({ id }) => id === board.state.pick);
    return [
      placedText(`Room List (${rooms.length} rooms)`, places.roomsHead, "mw-heading"),
      placeAt(
        btn("Refresh", "", () => void finder.loadRooms()),
        places.refresh,
      ),
      columns(placeAt(makeElement("div", "mw-columns"), places.roomColumns), "No.", "Host", "Players"),
      buttonRow(
        btn("Create", "ok", () => finder.pressCreate(code), mission.lv > board.options.level),
        btn("Join", "", () => marked && finder.pressJoin(marked), !marked),
        btn("Back", "", () => board.update({ view: "info" })),
      ),
    ];
  }

  private drawRoom(room: RoomListEntry, position: number, size: number): HTMLElement {
    const { id, owner, mates, players } = room;
    const row = control("mw-room", `listed${id}`, null, () => this.board.update({ pick: id }));
    row.classList.toggle("sel", id === this.board.state.pick);
    row.addEventListener("dblclick", () => this.finder.pressJoin(room));
    markMates(row, room);
    const host = mates.some((name) => name !== owner) ? `${owner} (${mates.join(", ")})` : owner;
    return columns(row, `${position}.`, host, `[${players}/${size}]`);
  }

  private drawRooms(mission: MissionEntry, code: number): HTMLElement[] {
    const rooms = this.finder.roomsFor(code);
    if (rooms.length > 0) return rooms.map((room, i) => this.drawRoom(room, i + 1, roomSizeOf(mission)));
    return [translate("ยังไม่มีห้องของภารกิจนี้"), translate("กด Create แล้วผู้เล่นคนอื่นจะเข้าร่วมกับคุณได้")].map((text) =>
      makeElement("p", "mw-empty", text),
    );
  }
}
