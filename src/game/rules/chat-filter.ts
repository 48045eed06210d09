// Masks unwanted words in chat lines: the server for everybody who hears a line, the page for the speaker's own copy.
import { listOr, recordOr, textOr } from "../../core/read";

export interface ChatFilterRules {
  /** Masked wherever they occur, also inside longer words: Thai is written without blanks. Lower case. */
  readonly anywhere: readonly string[];
  /** Letters of these are safe from a hit that lies wholly inside them. Lower case. */
  readonly allowed: readonly string[];
  /** Words that stand alone, or null when there are none. */
  readonly latin: RegExp | null;
}

const words = (list: unknown): string[] =>
  listOr(list)
    .map((word) => textOr(word).toLowerCase())
    .filter(Boolean);

const escaped = (word: string): string => word.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");

/** Reads {anywhere: [word], allowed: [word], latin: [[word, whether letters may follow]]}; null when it can't be read. */
export function readChatFilter(json: string): ChatFilterRules | null {
  try {
    const lists = recordOr(JSON.parse(json || "{}"));
    const latin = listOr(lists["latin"])
      .map(listOr)
      .filter(([word]) => textOr(word) !== "")
      .map(([word, longer]) => escaped(textOr(word)) + (longer ? "\\p{L}*" : ""));
    return {
      anywhere: words(lists["anywhere"]),
      allowed: words(lists["allowed"]),
      latin: latin.length > 0 ? new RegExp(`(?<!\\p{L})(?:${latin.join("|")})(?!\\p{L})`, "giu") : null,
    };
  } catch {
    return null;
  }
}

function* occurrences(text: string, list: readonly string[]): Generator<[start: number, length: number]> {
  for (const word of list)
    for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) yield [at, word.length];
}

/** The text with the letters of unwanted words replaced by "*"; blanks stay. */
export function maskWords(rules: ChatFilterRules | null, text: string): string {
  const lower = text.toLowerCase();
  // Positions in the lower-case text only count while both texts are equally long.
  if (!rules || text === "" || lower.length !== text.length) return text;
  const hits = [...occurrences(lower, rules.anywhere)];
  if (rules.latin) for (const match of text.matchAll(rules.latin)) hits.push([match.index, match[0].length]);
  if (hits.length === 0) return text;

  const safe = new Uint8Array(text.length);
  for (const [start, length] of occurrences(lower, rules.allowed)) safe.fill(1, start, start + length);
  const masked = new Uint8Array(text.length);
  for (const [start, length] of hits)
    if (safe.subarray(start, start + length).includes(0)) masked.fill(1, start, start + length);
  if (!masked.includes(1)) return text;
  return Array.from({ length: text.length }, (_, i) =>
    masked[i] && !/\s/.test(text.charAt(i)) ? "*" : text.charAt(i),
  ).join("");
}
