// What was said since the page was loaded: it outlives the chat of a town or a mission.
import type { ChatChannel } from "../../net/session/session-social";
import type { ChatKind } from "../hud/hud-records";
import type { HistoryKind } from "./chat-channels";

interface SpokenEntry {
  readonly kind: HistoryKind;
  readonly code: ChatChannel;
  readonly shown: ChatKind;
  /** The channel's label. */
  readonly channel: string;
  readonly who: string;
  readonly text: string;
}

interface SystemEntry {
  readonly kind: "system";
  readonly text: string;
  readonly sys: true;
}

export type ChatHistoryEntry = SpokenEntry | SystemEntry;

const mostEntries = 1000;
const mostSent = 30;

/** Oldest first. */
export const chatHistory: ChatHistoryEntry[] = [];
/** What the player typed last, for the arrow keys; oldest first. */
export const sentChatLines: string[] = [];

export function trimChatHistory(): void {
  if (chatHistory.length > mostEntries) chatHistory.splice(0, chatHistory.length - mostEntries);
}

export function keepSentLine(text: string): void {
  sentChatLines.push(text);
  if (sentChatLines.length > mostSent) sentChatLines.shift();
}

export function clearChatHistory(): void {
  chatHistory.length = sentChatLines.length = 0;
}
