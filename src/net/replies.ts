// Readers for what the server answers and tells: each gives the value, or the default when it is missing or of another kind.
import { hearServerSecond } from "../core/clock";
import { listOr, numberOr, recordOr, textOr } from "../core/read";
import { keys } from "./codes";
import type { WireParams } from "./wire";

/** How long to wait for an operation that moves money or items. */
export const moneyOpTimeout = 12_000;

/**
 * Nobody knows whether the server carried the request out: it was silent for too long, or the line went first. After an
 * operation that moves money or items, read the state again: the silence is no refusal, and asking twice may pay twice.
 */
export class NoAnswer extends Error {}

export const isConnectionError = (error: unknown): boolean => error instanceof NoAnswer;

/** A number, also one that came as text; else null. */
export function numberIn(reply: WireParams, key: number): number | null {
  const value = reply.get(key);
  const number =
    typeof value === "bigint" || (typeof value === "string" && value !== "") ? Number(value) : value;
  return typeof number === "number" && Number.isFinite(number) ? number : null;
}

export const textIn = (reply: WireParams, key: number): string | null => {
  const value = reply.get(key);
  return typeof value === "string" ? value : null;
};

/** True for any value but 0, false, none and the empty text. */
export const isSet = (reply: WireParams, key: number): boolean => Boolean(reply.get(key));

/** The result of most operations: 1 done, else why not. */
export const retOf = (reply: WireParams): number => numberIn(reply, keys.reply.ret) ?? 0;
export const isDone = (reply: WireParams): boolean => retOf(reply) === 1;

/** A JSON text's value; null for anything else. */
export function jsonOf(text: unknown): unknown {
  if (typeof text !== "string") return null;
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
export const jsonIn = (reply: WireParams, key: number): unknown => jsonOf(reply.get(key));

/** For a state that tells the server's time. */
export function hearTimeIn(state: unknown): void {
  const { now } = recordOr(state);
  if (typeof now === "number") hearServerSecond(now);
}

/** What an event tells, or null when it brought nothing. */
export function payloadOf(event: ReadonlyMap<number, unknown>): WireParams | null {
  const payload = event.get(keys.frame.payload);
  return payload instanceof Map ? payload : null;
}

/** The answer of an operation whose state is read by the window that shows it. */
export interface JsonReply {
  readonly ret: number | null;
  /** The state, as JSON text. */
  readonly json: string | null;
}
export const jsonReply = (reply: WireParams): JsonReply => ({
  ret: numberIn(reply, keys.reply.ret),
  json: textIn(reply, keys.reply.state),
});

/** The entries of a list text. "0" and the empty text stand for an empty list. */
export function entriesIn(reply: WireParams, key: number, separator = ","): string[] {
  const text = textOr(reply.get(key));
  return text === "" || text === "0" ? [] : text.split(separator);
}

/** A number in a text; the fallback when there is none. */
export const numberOf = (text: string | undefined, fallback = 0): number =>
  text === undefined || text.trim() === "" ? fallback : numberOr(Number(text), fallback);

/** A list of pairs of numbers, such as channels with their players. */
export const pairsOf = (list: unknown): (readonly [number, number])[] =>
  listOr(list).map((pair) => {
    const [first, second] = listOr(pair);
    return [numberOr(first), numberOr(second)] as const;
  });
