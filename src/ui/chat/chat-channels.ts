// The six chat channels: what they are called, how their lines look, and the commands that choose one.
import { type TextKey, translate } from "../../core/text";
import { ops } from "../../net/codes";
import type { ChatChannel } from "../../net/session/session-social";
import type { ChatKind } from "../hud/hud-records";

export type HistoryKind = "area" | "guild" | "private";

interface Channel {
  readonly label: TextKey;
  /** How the HUD shows its lines. */
  readonly shown: ChatKind;
  /** Where the chat log files them. */
  readonly kind: HistoryKind;
}

// biome-ignore format: one channel a line
const channels: readonly (readonly [code: ChatChannel, channel: Channel])[] = [
  [ops.chatNearby,  { label: "รอบตัว", shown: "area",    kind: "area" }],
  [ops.chatGuild,   { label: "กิลด์",   shown: "guild",   kind: "guild" }],
  [ops.chatParty,   { label: "ปาร์ตี้",  shown: "party",   kind: "area" }],
  [ops.whisper,     { label: "กระซิบ",  shown: "private", kind: "private" }],
  [ops.chatMission, { label: "ภารกิจ",  shown: "party",   kind: "area" }],
  [ops.chatWorld,   { label: "โลก",    shown: "world",   kind: "area" }],
];

const column = <T>(read: (channel: Channel) => T): ReadonlyMap<ChatChannel, T> =>
  new Map(channels.map(([code, channel]) => [code, read(channel)]));

export const chatChannelNames = column(({ label }) => translate(label));
export const chatShownKinds = column(({ shown }) => shown);
export const chatHistoryKinds = column(({ kind }) => kind);
export const chatChannels: readonly ChatChannel[] = channels.map(([code]) => code);

const chatChannelLetters: ReadonlyMap<string, ChatChannel> = new Map([
  ["/a", ops.chatNearby],
  ["/g", ops.chatGuild],
  ["/t", ops.chatParty],
  ["/p", ops.chatParty],
]);

/** Reads "/w name text"; null when the text is no whisper. */
export function parseWhisper(text: string): { name: string; text: string } | null {
  const match = /^\/(?:w|whisper|กระซิบ)\s+(\S+)\s+(\S.*)$/isu.exec(text.trim());
  return match ? { name: match[1] ?? "", text: match[2] ?? "" } : null;
}

/** Reads "/g text": the channel that the letter names, and what is left to say; null when no letter is named. */
export function parseChannel(text: string): { code: ChatChannel; text: string } | null {
  const match = /^(\/[a-z])\s+(\S.*)$/is.exec(text);
  const code = chatChannelLetters.get((match?.[1] ?? "").toLowerCase());
  return code === undefined ? null : { code, text: (match?.[2] ?? "").trim() };
}
