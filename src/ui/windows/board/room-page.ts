// The board's right page while the player is in a room: its slots by team, the host's menu for each, the buttons.
import { translate } from "../../../core/text";
import { raceLabels } from "../../../game/rules/characters/races";
import { roomSizeOf, teamCountOf } from "../../../game/rules/mission-codes";
import { CurrentMissionRoom, type MissionRoom } from "../../../net/current-room";
import type { RoomSlot } from "../../../net/session/room-records";
import { makeElement, makeImage } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { skinImage } from "../../kit/skin";
import { placeAt, placedImage, placedText, redraw } from "../shared/placing";
import { nameImage } from "../shared/signs";
import type { Countdown } from "./countdown";
import { boardPlaces as places, slotMenu, teamList } from "./geometry";
import { drawPicture, drawTitle } from "./mission-page";
import { bagLine, btn, buttonRow, check, control } from "./parts";
import type { RoomActions } from "./room-actions";
import { badgeNames } from "./signs";
import { SlotDrag } from "./slot-drag";
import { type TeamLayout, teamLayout } from "./team-layout";
import type { Board } from "./types";

export interface RoomPageOptions {
  readonly board: Board;
  readonly actions: RoomActions;
  readonly countdown: Countdown;
  /** Closes the board; the room stays. */
  minimize(): void;
}

function badgeOf(slot: RoomSlot): HTMLElement {
  const word = !("name" in slot) ? "wait" : slot.slot === 0 ? "leader" : slot.ready ? "ready" : "wait";
  const badge = makeImage(skinImage(`missionwindow/other_${word}`), "mw-badge");
  return nameImage(badge, translate("name" in slot ? badgeNames[word] : "ช่องว่าง"));
}

function levelOf({ races }: MissionRoom, slot: RoomSlot): string {
  if (!("name" in slot)) return "non lv.0";
  const race = races.get(slot.uid) ?? "";
  return `${raceLabels[race] ?? race} lv.${slot.lv}`;
}

export class RoomPage {
  readonly root = makeElement("div");
  readonly drag: SlotDrag;
  private readonly layer = makeElement("div");
  /** It stays through every drawing, and so does its scroll position. */
  private readonly list = makeElement("div", "mw-team");
  private readonly board: Board;
  private shownRoom: MissionRoom | null = null;
  /** How far the list was scrolled when the open menu was placed. */
  private menuScroll = 0;

  constructor(private readonly options: RoomPageOptions) {
    const { board, actions } = options;
    this.board = board;
    this.drag = new SlotDrag(board, (onto, from) => {
      if (onto !== 0 && from !== 0) guiSound("click");
      if (CurrentMissionRoom) void actions.swap(CurrentMissionRoom, onto, from);
    });
    this.list.addEventListener("scroll", () => {
      const hasMoved = Math.abs(this.list.scrollTop - this.menuScroll) >= 1;
      if (hasMoved && board.state.slotMenu !== null) board.update({ slotMenu: null });
    });
    // The second button drags too.
    this.list.addEventListener("contextmenu", (event) => event.preventDefault());
    this.root.append(this.list, this.layer);
  }

  draw(): void {
    const { state, options } = this.board;
    const room = state.view === "team" ? CurrentMissionRoom : null;
    this.list.hidden = !room;
    if (!room) {
      this.drag.stop();
      for (const part of [this.list, this.layer]) redraw(part, []);
      return;
    }
    if (!this.mayManage(room)) state.slotMenu = state.moveFrom = null;
    const mission = options.missions.get(room.code);
    const layout = teamLayout(roomSizeOf(mission), teamCountOf(mission));
    placeAt(this.list, [teamList.left, layout.top, teamList.width, teamList.bottom - layout.top]);
    redraw(this.list, this.drawTeams(room, layout));
    if (room !== this.shownRoom) this.list.scrollTop = 0;
    this.shownRoom = room;
    // Over a long list the title moves up, out of its way.
    this.layer.classList.toggle("mw-high", !layout.showsPicture);
    redraw(this.layer, [
      ...drawTitle(mission, room.code),
      ...(layout.showsPicture ? [drawPicture(room.code)] : []),
      ...(layout.teams.length === 1 ? [placedImage("missionwindow/title_team0", places.teamHead)] : []),
      ...this.drawFoot(room),
      ...bagLine(this.board, true),
      ...(state.slotMenu === null ? [] : this.drawMenu(room, state.slotMenu, layout)),
    ]);
  }

  private isHost({ slots }: MissionRoom): boolean {
    return slots[0]?.uid === this.board.options.session.uid;
  }

  private mayManage(room: MissionRoom): boolean {
    return this.isHost(room) && !this.options.countdown.counts(room);
  }

  private drawTeams(room: MissionRoom, { teams, rows }: TeamLayout): HTMLElement[] {
    return teams.flatMap((slots, team) => {
      const lines = slots.map((slot) =>
        this.drawSlot(room, room.slots[slot] ?? { uid: 0, state: "close", slot }),
      );
      if (teams.length === 1) return lines;
      const spacer = makeElement("div");
      // A gap after the last team would only make the list scroll.
      if (team < teams.length - 1)
        spacer.style.height = `${teamList.gap + teamList.row * (rows - slots.length)}px`;
      const head = makeImage(skinImage(`missionwindow/title_team${team + 1}`), "mw-teamhead");
      return [nameImage(head, translate("ทีม {n}", { n: team + 1 })), ...lines, spacer];
    });
  }

  private drawSlot(room: MissionRoom, slot: RoomSlot): HTMLElement {
    const { state, options } = this.board;
    const { actions, countdown } = this.options;
    const index = slot.slot;
    const label = "name" in slot ? slot.name : slot.state;
    const name = control("mw-name", `slot${index}`, label, () => this.slotClicked(room, index));
    name.dataset["slot"] = String(index);
    name.disabled = !this.mayManage(room);
    name.classList.toggle("pick", !name.disabled);
    name.classList.toggle("open", state.slotMenu === index);
    name.classList.toggle("moving", state.moveFrom === index);
    if (!name.disabled) name.addEventListener("pointerdown", (event) => this.drag.start(event, index, label));
    const isOwn = slot.uid === options.session.uid;
    const mayPressReady = isOwn && "name" in slot && index > 0 && !slot.ready && !countdown.counts(room);
    const row = makeElement("div", "name" in slot ? "mw-slot" : "mw-slot empty");
    row.append(
      name,
      makeElement("span", "mw-level", levelOf(room, slot)),
      mayPressReady ? btn("Ready", "ok mw-ready", () => void actions.ready(room, index)) : badgeOf(slot),
    );
    return row;
  }

  private slotClicked(room: MissionRoom, slot: number): void {
    const { board } = this;
    const { moveFrom, slotMenu: open } = board.state;
    if (this.drag.hasDropped) return;
    if (moveFrom === null) {
      board.update({ slotMenu: open === slot ? null : slot });
      return;
    }
    board.update({ moveFrom: null, msg: "" });
    if (slot !== moveFrom) void this.options.actions.swap(room, slot, moveFrom);
  }

  private drawFoot(room: MissionRoom): HTMLElement[] {
    const { actions, countdown, minimize } = this.options;
    if (countdown.counts(room)) return [placedText("Starting mission", places.buttons, "mw-starting")];
    const isHost = this.isHost(room);
    const buttons = buttonRow(
      btn("Minimize", "", minimize),
      btn("Start", "ok", () => countdown.start(room), !isHost),
      btn("Cancel", "danger", () => void actions.leave(room)),
    );
    if (isHost) {
      const title = translate("ของรางวัลแต่ละอย่างตกให้สมาชิกคนเดียวแบบสุ่ม");
      return [
        buttons,
        check("random loot", room.randomLoot ?? false, title, (on) => actions.setLoot(room, on)),
      ];
    }
    const isReady = room.members.some(({ uid, ready }) => ready && uid === this.board.options.session.uid);
    const note = translate(isReady ? "รอหัวหน้าห้องกดเริ่ม" : "กด Ready เมื่อพร้อมออกภารกิจ");
    return [buttons, placedText(note, places.option, "mw-note")];
  }

  private menuOptions(room: MissionRoom, slot: number): HTMLElement[] {
    const { board } = this;
    const { actions } = this.options;
    const option = (word: string, onClick: () => unknown) => control("mw-option", word, word, onClick);
    if (slot === 0) return [option("host", () => board.update({ slotMenu: null }))];
    const move = option("move", () =>
      board.update({
        slotMenu: null,
        moveFrom: slot,
        msg: translate("เลือกช่องที่จะสลับด้วย (แตะช่องเดิมเพื่อยกเลิก)"),
      }),
    );
    move.title = translate("สลับช่องนี้กับช่องอื่น (หรือลากชื่อไปวางบนอีกช่อง)");
    return [
      ...(["public", "private", "close"] as const).map((state) =>
        option(state, () => actions.setSlot(room, slot, state)),
      ),
      move,
      ...(room.slots[slot]?.uid ? [option("kick", () => actions.kick(room, slot))] : []),
    ];
  }

  private drawMenu(room: MissionRoom, slot: number, layout: TeamLayout): HTMLElement[] {
    const backdrop = makeElement("div", "mw-backdrop");
    backdrop.addEventListener("click", () => this.board.update({ slotMenu: null }));
    const options = this.menuOptions(room, slot);
    this.menuScroll = this.list.scrollTop;
    const top = layout.slotTop(slot) - this.menuScroll + slotMenu.below;
    const height = slotMenu.padding * 2 + slotMenu.option * options.length;
    const menu = placeAt(makeElement("div", "mw-menu"), [slotMenu.left, top, slotMenu.width, height]);
    menu.append(...options);
    return [backdrop, menu];
  }
}
