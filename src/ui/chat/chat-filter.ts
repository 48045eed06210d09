// Masks the player's own lines as the server masks them for everybody else.
import { type ChatFilterRules, maskWords, readChatFilter } from "../../game/rules/chat-filter";
import type { GameSession } from "../../net/session/session";

let rules: ChatFilterRules | null = null;

/** Takes the server's list of words; one that can't be read turns the filter off. */
function setChatFilter(json: string): void {
  rules = readChatFilter(json);
}

export async function loadChatFilter(session: Pick<GameSession, "chatFilter">): Promise<void> {
  setChatFilter(await session.chatFilter());
}

export const maskChat = (text: string): string => maskWords(rules, text);
