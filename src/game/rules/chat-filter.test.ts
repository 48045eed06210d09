import { expect, test } from "vitest";
import { maskWords, readChatFilter } from "./chat-filter";

const rules = readChatFilter(
  JSON.stringify({
    anywhere: ["bad", "so rude", "", 4],
    allowed: ["badge"],
    latin: [["dam"], ["heck", 1], ["a.b"], ["x-/y"]],
  }),
);

test.each([
  ["bad", "***"],
  ["my badge is BADly made", "my badge is ***ly made"],
  ["that is So Rude!", "that is ** ****!"],
  ["dam the damage", "*** the damage"],
  ["Heckling", "********"],
  ["axb a.b", "axb ***"],
  ["it is x-/y", "it is ****"],
  ["nothing here", "nothing here"],
  ["İ bad", "İ bad"],
])("%s is heard as %s", (said, heard) => {
  expect(maskWords(rules, said)).toBe(heard);
});

test("a filter that can't be read is off, an empty one masks nothing", () => {
  expect(readChatFilter("{broken")).toBeNull();
  expect(maskWords(null, "bad")).toBe("bad");
  expect(maskWords(readChatFilter(""), "bad")).toBe("bad");
});
