import { expect, test } from "vitest";
import { readMissionTable } from "../mission-table";
import type { StaticData } from "../static-data";
import { buildQuestGuide, type QuestGuideData } from "./quest-guide";
import { recommendQuest } from "./quest-records";

const npc = (name: string, more = {}) => ({ kind: "npc", name, pos: [0, 0, 0], handler: "Talk", ...more });
const data = {
  items: {},
  towns: {
    1: {
      scene: "T1",
      interact: [npc("Bear", { gui: "QuestGui", handler: "" }), npc("Owl", { shop: "Herbs", handler: "" })],
    },
    2: { scene: "T2", interact: [npc("Guide1_npc"), npc("Guide2_npc"), npc("Elder")] },
  },
  quests: {
    1: { completeState: 203 },
    2: { request: "herb%3,bone%0", request2: "bone" },
    3: { completeState: 2, img: "Elder", requester: "Grandfather" },
    4: { request: "none" },
  },
  questTalk: {
    kills: {
      1: [
        [["Slime2"], 3, 1, "Eliminate Slime: big"],
        [["Drum"], 2, 100, "Beat drums"],
      ],
    },
    talk: { M103_Mill1: { Talk: [[3, []]] }, T2: { Talk: [[3, [2, 0]]] } },
  },
} as unknown as StaticData;
const guideData: QuestGuideData = {
  sources: new Map([["herb", { m: [102, 101], s: ["Nobody", "Herbs"] }]]),
  rosters: new Map([
    ...["100", "101", "102", "103", "990"].map((code): [string, string[]] => [code, ["Slime2_red"]]),
    ["601", ["Drum"]],
  ]),
  missions: readMissionTable({ 101: { type: 4 }, 103: { type: 4, obj_en: "Beat the S lime" } }),
};
const bagOf = (counts: Record<string, number>) =>
  Object.entries(counts).map(([code, qty], slot) => ({ code, qty, slot, meta: null }));
const guide = (id: number, state = 0, bag = {}) =>
  buildQuestGuide(data, guideData, { id, state }, bagOf(bag));

test("a hunt goes where the objective names the monster, and never where nobody can hunt", () => {
  expect(guide(1, 102)).toMatchObject({
    steps: [{ missions: [103, 102, 101], huntName: "Slime" }],
    lines: [expect.stringMatching(/2\/3$/), "Beat drums 1/2"],
  });
});

test("what has been hunted enough is no step any more", () => {
  const hunted = (state: number) => guide(1, state)?.steps.map(({ huntName }) => huntName);
  expect([hunted(102), hunted(3)]).toEqual([["Slime"], []]);
});

test.each([
  [0, 0, {}, ["take Bear"]],
  [1, 203, {}, ["hand Bear"]],
  [2, 0, { herb: 2 }, ["mission 102", "shop Owl"]],
  [2, 0, { herb: 3 }, []],
  [2, 0, { herb: 9, bone: 1 }, ["hand Bear"]],
  [-2, 0, { bone: 1 }, ["hand Bear"]],
  [3, 0, {}, ["talk Elder", "mission 103", "talk Guide2_npc"]],
  [3, 1, {}, ["mission 103", "talk Guide2_npc", "talk Elder, heard"]],
  [4, 0, {}, ["hand Bear"]],
  [9, 0, {}, undefined],
])("quest %i in state %i with %o", (id, state, bag, steps) => {
  const told = guide(id, state, bag)?.steps.map(
    (step) => `${step.kind} ${step.mission ?? step.places?.[0].name}${step.heard ? ", heard" : ""}`,
  );
  expect(told).toEqual(steps);
});

test("whoever has left his reward at the board is sent back for it, and then for a quest", () => {
  const stepOf = (owed: unknown[]) =>
    buildQuestGuide(data, guideData, { id: 0, state: 0, owed }, [])?.steps[0];
  expect([stepOf([{}])?.label, stepOf([])?.label]).toEqual(["รับของรางวัลจาก Bear", "รับเควสที่ Bear"]);
});

test("what the bag can finish is recommended, then first rounds", () => {
  const best = (bag: Record<string, number>) => recommendQuest([-2, 9, 4, 3], data.quests, bagOf(bag));
  expect([best({}), best({ bone: 1 })]).toEqual([3, -2]);
});
