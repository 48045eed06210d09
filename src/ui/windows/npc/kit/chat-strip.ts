// The town's chat at the foot of a keeper's window, which hides the HUD: three lines, and one to type into.
import { withOwnKey } from "../../../../core/input-names";
import { translate } from "../../../../core/text";
import { ops } from "../../../../net/codes";
import { type ChatHistoryEntry, chatHistory } from "../../../chat/chat-history";
import { makeElement } from "../../../kit/elements";
import { type Place, placeAt } from "../../shared/placing";
import type { NpcWindowContext } from "./context";

const shownLines = 3;

const lineOf = (entry: ChatHistoryEntry): HTMLElement =>
  makeElement(
    "div",
    entry.kind,
    "sys" in entry ? entry.text : `[${entry.channel}] ${entry.who} : ${entry.text}`,
  );

export class ChatStrip {
  readonly lines: HTMLElement;
  readonly input: HTMLInputElement;
  /** The history's length says nothing once it is full. */
  private newest: ChatHistoryEntry | undefined;

  constructor([x, y, width = 0]: Place, chat: NpcWindowContext["chat"]) {
    this.lines = placeAt(makeElement("div", "ng-chat"), [x, y - 92, width, 88]);
    const input = placeAt(makeElement("input", "ng-say"), [x + 8, y + 3, width - 16, 30]);
    this.input = input;
    input.maxLength = 100;
    input.placeholder = input.ariaLabel = withOwnKey(translate("พิมพ์คุย (Enter)"), "say");
    input.dataset["enterfocus"] = "";
    input.addEventListener("keydown", (event) => {
      event.stopPropagation();
      if (event.key === "Escape") input.blur();
      const text = input.value.trim();
      if (event.key !== "Enter" || text === "") return;
      chat?.say(ops.chatNearby, text);
      input.value = "";
    });
    this.refresh();
  }

  refresh(): void {
    if (chatHistory.at(-1) === this.newest) return;
    this.newest = chatHistory.at(-1);
    this.lines.replaceChildren(...chatHistory.slice(-shownLines).map(lineOf));
  }
}
