// The chat at the foot of the board, with the room or with the area. It is made once, so no drawing disturbs typing.
import { isTouchUi } from "../../../core/device";
import { translate } from "../../../core/text";
import { ops } from "../../../net/codes";
import { CurrentMissionRoom } from "../../../net/current-room";
import { chatChannels } from "../../chat/chat-channels";
import { maskChat } from "../../chat/chat-filter";
import { type ChatHistoryEntry, chatHistory } from "../../chat/chat-history";
import { makeButton, makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { showIf } from "../../kit/show";
import { makeChatInput } from "../shared/chat-input";
import { placeAt } from "../shared/placing";
import { skinButton } from "../shared/skin-button";
import type { Countdown } from "./countdown";
import { boardPlaces as places, touchInputWidth } from "./geometry";
import type { Board } from "./types";

const chatChannelTags = new Map<number, string>([
  [ops.chatNearby, "Area"],
  [ops.chatGuild, "Gld"],
  [ops.chatParty, "Party"],
  [ops.whisper, "Wsp"],
  [ops.chatMission, "Mission"],
  [ops.chatWorld, "World"],
]);

const mostLines = 100;
const longestText = 120;
/** Pixels from the end of the log within which it follows new lines. */
const pinReach = 6;
const areaHint = "แชทพื้นที่ (/g กิลด์, /w ชื่อ กระซิบ)";

function isShown(entry: ChatHistoryEntry, inRoomMode: boolean): boolean {
  const code = entry.kind === "system" ? 0 : entry.code;
  if (inRoomMode) return code === ops.chatMission || code === ops.chatWorld;
  return code !== ops.chatMission && code !== ops.chatParty;
}

const textOf = (entry: ChatHistoryEntry): string =>
  entry.kind === "system"
    ? entry.text
    : `[${chatChannelTags.get(entry.code) ?? entry.channel}] ${entry.who} : ${entry.text}`;

export class BoardChat {
  readonly root = makeElement("div", "mw-chat");
  private readonly log = placeAt(makeElement("div", "mw-log"), places.chatLog);
  private readonly input: HTMLInputElement;
  private readonly sendButton = placeAt(makeButton("mw-send", translate("ส่ง")), places.chatSend);
  private readonly toArea: HTMLButtonElement;
  private readonly toRoom: HTMLButtonElement;
  private inRoomMode = false;
  /** The room that the mode was chosen for; 0 for none. */
  private roomId = 0;
  private isPinned = true;
  /** What the log showed last: a full history keeps its length, so its newest entry tells of a change. */
  private seen: readonly unknown[] = [];

  constructor(
    private readonly board: Board,
    private readonly countdown: Pick<Countdown, "lines">,
  ) {
    const { log, sendButton } = this;
    const { input, send } = makeChatInput("mw-input", longestText, (text) => this.say(text));
    this.input = placeAt(input, places.chatInput);
    this.toArea = skinButton("missionwindow/chatareabutton", places.chatArea, translate(areaHint), () =>
      this.switchTo(false),
    );
    this.toRoom = skinButton("missionwindow/chatmissionbutton", places.chatRoom, "", () =>
      this.switchTo(true),
    );
    log.addEventListener("scroll", () => {
      this.isPinned = log.scrollHeight - log.scrollTop - log.clientHeight <= pinReach;
    });
    // The press leaves the focus in the field, so that the keyboard of a phone stays open.
    for (const press of ["pointerdown", "mousedown"])
      sendButton.addEventListener(press, (event) => event.preventDefault());
    sendButton.addEventListener("click", () => {
      send();
      input.focus();
    });
    // The town's chat listens since before the board opened, so a line is in the history by now.
    for (const code of chatChannels) board.life.add(board.options.session.on(code, () => this.draw()));
    this.root.append(log, this.toArea, this.toRoom, input, sendButton);
  }

  draw(): void {
    const roomId = CurrentMissionRoom?.id ?? 0;
    if (roomId !== this.roomId) {
      this.roomId = roomId;
      this.inRoomMode = roomId > 0;
      this.isPinned = true;
    }
    const { input, toArea, toRoom, inRoomMode } = this;
    toArea.classList.toggle("on", !inRoomMode);
    toRoom.classList.toggle("on", inRoomMode);
    toRoom.disabled = roomId === 0;
    toRoom.title = translate(roomId > 0 ? "แชทในห้องภารกิจ" : "แชทในห้อง (ต้องอยู่ในห้องภารกิจก่อน)");
    input.placeholder = translate(inRoomMode ? "แชทในห้อง" : areaHint);
    input.style.width = `${isTouchUi() ? touchInputWidth : places.chatInput[2]}px`;
    showIf(isTouchUi(), this.sendButton);
    this.drawLog();
  }

  private drawLog(): void {
    const { log, inRoomMode, countdown } = this;
    const shown = [chatHistory.at(-1), inRoomMode, countdown.lines.join()];
    if (shown.some((value, i) => value !== this.seen[i])) {
      const entries = chatHistory.filter((entry) => isShown(entry, inRoomMode)).slice(-mostLines);
      log.replaceChildren(
        ...entries.map((entry) => makeElement("div", entry.kind, textOf(entry))),
        ...countdown.lines.map((line) => makeElement("div", "system", line)),
      );
      if (log.childElementCount === 0)
        log.append(makeElement("div", "hint", translate(inRoomMode ? "แชทในห้อง: คุยกับทีมในห้องนี้" : "แชทพื้นที่")));
    }
    this.seen = shown;
    if (this.isPinned) log.scrollTop = log.scrollHeight;
  }

  private switchTo(inRoomMode: boolean): void {
    guiSound("toggle", 0.6);
    this.inRoomMode = inRoomMode;
    this.isPinned = true;
    this.draw();
  }

  private say(text: string): void {
    const { session, chat } = this.board.options;
    if (this.inRoomMode) {
      session.chat(ops.chatMission, text, this.roomId);
      chat?.line(ops.chatMission, chat.me, maskChat(text));
    } else if (/^\/g /i.test(text) && chat?.ctx.guild?.() === false) {
      chat.system(translate("ยังไม่มีกิลด์ ส่งแชทกิลด์ไม่ได้"));
    } else chat?.say(ops.chatNearby, text);
    this.isPinned = true;
    this.draw();
  }
}
