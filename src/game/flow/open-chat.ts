// The chat of a town or a mission, also for the system's lines about the entry itself.
import type { Scope } from "../../core/scope";
import { installChatBubbles } from "../../ui/chat/chat-bubbles";
import { type ChatContext, ChatPanel } from "../../ui/chat/chat-panel";
import type { CharacterSlot } from "../rules/characters/characters";
import type { Client } from "./client";
import { pageElement, pageInput } from "./page/page-elements";

export function openChat(client: Client, scope: Scope, ch: CharacterSlot, place: ChatContext): ChatPanel {
  const { session, hud, game, state } = client;
  const chat = new ChatPanel({
    session,
    hud,
    form: pageElement("chatform", HTMLFormElement),
    input: pageInput("msg"),
    channels: pageElement("chan", HTMLSelectElement),
    ctx: { ...place, guild: () => game.guild && true },
  });
  chat.me = ch.name;
  installChatBubbles({ here: () => state.mission ?? state.town, me: () => game.ch?.name });
  client.chat = chat;
  scope.add(() => {
    chat.dispose();
    client.chat = null;
  });
  return chat;
}
