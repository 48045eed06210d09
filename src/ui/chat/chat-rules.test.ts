import { expect, test } from "vitest";
import { wrapBubbleText } from "./chat-bubbles";
import { parseChannel, parseWhisper } from "./chat-channels";

test.each([
  ["/w Tom  see you ", { name: "Tom", text: "see you" }],
  ["/WHISPER Tom /w x", { name: "Tom", text: "/w x" }],
  ["/กระซิบ ต้นกล้า ไปกันไหม", { name: "ต้นกล้า", text: "ไปกันไหม" }],
  ["/w Tom ", null],
  ["/wave Tom hello", null],
  ["say /w Tom hello", null],
])("%s whispers %o", (said, whisper) => {
  expect(parseWhisper(said)).toEqual(whisper);
});

test.each([
  ["/G  hello all ", { code: 203, text: "hello all" }],
  ["/p hi", { code: 204, text: "hi" }],
  ["/t hi", { code: 204, text: "hi" }],
  ["/a hi", { code: 202, text: "hi" }],
  ["/g", null],
  ["/x hi", null],
  ["/gm hi", null],
])("%s goes to %o", (said, channel) => {
  expect(parseChannel(said)).toEqual(channel);
});

/** Every letter is one wide; Thai vowels and tones take no room of their own. */
const ruler = {
  measureText: (text: string) => ({ width: text.replace(/\p{M}/gu, "").length }) as TextMetrics,
};

test.each([
  ["short", ["short"]],
  ["one two three", ["one two", "three"]],
  ["one two three four five", ["one two", "three fou…"]],
  ["abcdefghijklmno", ["abcdefghij", "klmno"]],
  ["ที่นี่ที่นี่ที่นี่ที่นี่ที่นี่ที่นี่", ["ที่นี่ที่นี่ที่นี่ที่นี่ที่นี่", "ที่นี่"]],
  ["ใครขาดเพื่อนไปทำภารกิจ", ["ใครขาดเพื่อน", "ไปทำภารกิจ"]],
])("the bubble breaks %s into %j", (text, lines) => {
  expect(wrapBubbleText(ruler, text, 10)).toEqual(lines);
});
