// The words that no name may hold and that nobody hears in the chat. The client gets the same list.
import { maskWords, readChatFilter } from "../../src/game/rules/chat-filter";

export const wordList = JSON.stringify({
  anywhere: ["งี่เง่า", "บ้า"],
  allowed: ["บ้าน", "บ้าง"],
  latin: [
    ["damn", 1],
    ["crap", 0],
    ["idiot", 1],
  ],
});

const rules = readChatFilter(wordList);

export const masked = (text: string): string => maskWords(rules, text);
export const isRude = (text: string): boolean => masked(text) !== text;
