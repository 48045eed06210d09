import { describe, expect, it } from "vitest";
import { craftRefusal, isProp, npcPortraitKey, npcSay } from "./npc-talk";

describe("the alchemist's lab", () => {
  const lab = {
    name: "AlchemistLab",
    gui: "CompoundGui",
    type: 2,
    say: [
      ["เฉพาะกระต่าย", "Rabbits only."],
      ["เรียนสกิลก่อน", "Learn the skill first."],
    ] as [string, string][],
  };

  it.each([
    ["another race", "wlf", [231], "เฉพาะกระต่าย"],
    ["a rabbit without the craft", "rab", [322], "เรียนสกิลก่อน"],
    ["a rabbit that has learnt it", "rab", [322, 231], null],
  ])("answers %s", (_who, race, skills, answer) => {
    expect(craftRefusal(lab, race, skills)).toBe(answer);
  });

  it("tells nobody by chance that he may not use it", () => {
    expect(npcSay(lab)).toBeNull();
  });
});

it("draws one of an NPC's own lines, and a usual one for those without", () => {
  const say: [string, string][] = [
    ["หนึ่ง", "one"],
    ["สอง", "two"],
  ];
  expect(npcSay({ name: "Milo", say }, () => 0.99)).toBe("สอง");
  expect(npcSay({ name: "RedPanda", gui: "MissionGui" })).toContain("กิลด์");
  expect(npcSay({ name: "Owl1", gui: "ShopGui" })).toBeNull();
});

it.each([
  ["Owl2_npc", "ShopGui", "owl2"],
  ["Turtle12", "TutorialGui", "turtle"],
  ["Bear1", "QuestGui", "bear"],
  ["RedPanda", "MissionGui", "redpandasit"],
])("shows %s of %s as %s", (name, gui, key) => {
  expect(npcPortraitKey(name, gui)).toBe(key);
});

it("shows no face of things", () => {
  const things = ["SignPost1", "EngineerLab", "Mailbox", "Labrador", "Milo"].filter((name) =>
    isProp({ name }),
  );
  expect(things).toEqual(["SignPost1", "EngineerLab", "Mailbox"]);
});
