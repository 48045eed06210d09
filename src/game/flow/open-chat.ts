// The chat of a town or a mission, also for the system's lines about the entry itself.
import type { Scope } from "../../core/scope";
import { type ChatContext, ChatPanel } from "../../ui/chat/chat-panel";
import type { CharacterSlot } from "../rules/characters/characters";
import type { Client } from "./client";
import { pageElement, pageInput } from "./page/page-elements";

export function openChat(client: Client, scope: Scope, ch: CharacterSlot, place: ChatContext): ChatPanel {
  const { session, hud, game } = client;
  const chat = new ChatPanel({
    session,
    hud,
    form: pageElement("chatform", HTMLFormElement),
    input: pageInput("msg"),
    channels: pageElement("chan", HTMLSelectElement),
    ctx: { ...place, guild: () => game.guild && true },
  });
  chat.me = ch.name;
  client.chat = chat;
  scope.add(() => {
    chat.dispose();
    client.chat = null;
  });
  return chat;
}
