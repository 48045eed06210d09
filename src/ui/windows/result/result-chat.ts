// The small chat beside the loot.
import { translate } from "../../../core/text";
import { ops } from "../../../net/codes";
import { maskChat } from "../../chat/chat-filter";
import { makeElement } from "../../kit/elements";
import { makeChatInput } from "../shared/chat-input";
import { placeAt, placedImage } from "../shared/placing";
import { skinButton } from "../shared/skin-button";
import { resultPlaces as places } from "./geometry";
import type { ResultWindowOptions } from "./types";

const mostLines = 12;
const longestText = 50;

const channelClasses = new Map<number, string>([
  [ops.chatGuild, "guild"],
  [ops.whisper, "wsp"],
]);

export class ResultChat {
  readonly root = makeElement("div", "rw-chat");
  private readonly lines = placeAt(makeElement("div", "rw-lines"), places.chatLines);

  constructor(private readonly options: Pick<ResultWindowOptions, "player" | "inGuild" | "onChat">) {
    const { input, send } = makeChatInput("rw-input", longestText, (text) => this.say(text));
    input.placeholder = input.ariaLabel = translate("แชทพื้นที่");
    this.root.append(
      placedImage("complete/chat_bar", places.chatFrame),
      this.lines,
      placeAt(input, places.chatInput),
      skinButton("complete/button_chat", places.chatSend, translate("ส่ง"), send),
    );
  }

  /** Without a class it is a line of the system. */
  show(text: string, className?: string): void {
    const { lines } = this;
    lines.append(makeElement("div", className, text));
    while (lines.childElementCount > mostLines) lines.firstElementChild?.remove();
    lines.scrollTop = lines.scrollHeight;
  }

  /** Lines such as "Pip took ..." name their speaker by themselves. */
  hear(name: string, text: string, channel: number): void {
    const isNamed = name !== "" && name !== "none";
    const line = isNamed && !text.startsWith(`${name} `) ? `${name} : ${text}` : text;
    this.show(line, channelClasses.get(channel) ?? (isNamed ? "chat" : undefined));
  }

  private say(said: string): void {
    const { player, inGuild, onChat } = this.options;
    const [word = ""] = said.split(/\s/, 1);
    const text = word === "/g" || word === "/a" ? said.slice(word.length).trim() : said;
    if (word === "/w" || text === "") return;
    if (word !== "/g") {
      onChat?.(text, ops.chatNearby);
      this.show(`${player.name} : ${maskChat(text)}`, "chat");
    } else if (inGuild) onChat?.(text, ops.chatGuild);
  }
}
