import { expect, it } from "vitest";
import type { GameRecord } from "../client";
import { emoteList } from "./emote-list";

it("lists the emotes by number, without the keys of a keyboard", () => {
  const emotion = {
    501: { code: "emo_wave", name: "Wave", des_th: "โบกมือ (Alt-W)" },
    10: { code: "emo_sit", name: "Sit" },
    581: { code: "emo_other", name: "Other" },
  };
  const game = { data: { skills: { _emotion: emotion } }, ch: { race: "wlf" } } as unknown as GameRecord;
  const list = emoteList({ game });
  expect(list.map(({ slot, name }) => [slot, name])).toEqual([
    [10, "Sit"],
    [501, "Wave"],
    [581, "เก็บอาวุธ"],
  ]);
  expect(list[1]?.des).toBe("โบกมือ");
  expect(list[1]?.icon).toMatch(/icons\/skills\/emotion\/wave\.png$/);
});
