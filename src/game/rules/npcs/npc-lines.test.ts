import { describe, expect, it } from "vitest";
import { npcVoiceLines } from "./npc-lines";

/** Always draws the first or the last of what there is. */
const first = () => 0;
const last = () => 0.999;

describe("the lines of a keeper", () => {
  it.each([
    ["ShopGui", 5, "Akola", [601, "Sound/Voice/shop601"], [614, "Sound/Voice/shop614"]],
    ["ShopGui", 9, undefined, [1001, "Sound/Voice/shop1001"], [1011, "Sound/Voice/shop1011"]],
    ["QuestGui", 0, "Mimi", [101, "Sound/Voice/quest101"], [106, "Sound/Voice/quest106"]],
    ["TransportGui", 0, "Gaza", [101, "Sound/Voice/transport101"], [305, null]],
    ["CompoundGui", 0, "Razan", [101, "Sound/Voice/compound100"], [115, "Sound/Voice/compound110"]],
    ["CompoundGui", 1, "Jamon", [201, "Sound/Voice/compound201"], [215, "Sound/Voice/compound215"]],
    ["CompoundGui", 2, undefined, [302, "Sound/Voice/compound300"], [313, "Sound/Voice/compound310"]],
    ["TutorialGui", 1, "Kuru", [201, null], [225, "Sound/Voice/tutorial200"]],
    ["BankGui", 0, "Dwukphu", [101, null], [205, null]],
  ])("in %s %i are %s's own", (gui, type, name, greet, bye) => {
    const learnt = (skill: number) => skill === 231 || skill === 432;
    expect(npcVoiceLines(gui, type, learnt, first)).toMatchObject({ greet, ...(name && { name }) });
    expect(npcVoiceLines(gui, type, learnt, last)?.bye).toEqual(bye);
    expect(npcVoiceLines(gui, type)?.name).toBe(name);
  });

  it("tell the result of making something by its own voice", () => {
    expect(npcVoiceLines("CompoundGui", 3)).toMatchObject({
      ok: "Sound/Voice/compound420",
      fail: "Sound/Voice/compound430",
    });
  });

  it("are missing for a window without a keeper", () => {
    expect(npcVoiceLines("BoardGui")).toBeNull();
  });
});
