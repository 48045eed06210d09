import { expect, test } from "vitest";
import type { ItemRecord } from "../../game/rules/static-data";
import { itemCooldown } from "./item-cooldowns";
import { parseItemStatus } from "./item-payloads";
import type { ItemUseState } from "./types";
import { decideItemUse } from "./use-rules";

const inMission: ItemUseState = {
  busy: false,
  place: "mission",
  gameCode: 101,
  y: 0,
  race: "wlf",
  has: () => false,
  canUseItem: true,
  specialForm: false,
  transformed: false,
  timeLeft: () => 0,
  target: null,
  sp: 50,
  maxHp: 1000,
  maxMp: 300,
};
const town = { place: "town", gameCode: 30, emptySlots: 1 } as const;
const park = { ...town, gameCode: 54 };
const cooling = { timeLeft: () => 1 };
const fallen = (deadFor: number) => ({ target: { actor: 2, ally: true, dead: true, deadFor } });

type Case = [code: string, item: ItemRecord, state: Partial<ItemUseState>, wanted: object];

// biome-ignore format: a case a line
const cases: Case[] = [
  ["d_pie1", { cType: "food" }, town, { refuse: "Cannot use item in this mission", notice: true }],
  ["d_pie1", { cType: "food", lv: 90 }, {}, { fx: 24, cooldown: 120 }],
  ["f_hpp1", { cType: "potion", lv: -3 }, { rank: 2 }, { refuse: "Not enough rank to use this item" }],
  ["f_hpp1", { cType: "potion" }, town, { refuse: "Cannot use this item here", notice: true }],
  ["f_hpp1", { cType: "potion" }, cooling, { refuse: "", quiet: true }],
  ["f_gld1", { cType: "special" }, {}, { refuse: "Cannot use this item here" }],
  ["f_exl1", { cType: "elixir" }, cooling, { refuse: "No target selected" }],
  ["f_exl1", { cType: "elixir" }, { ...cooling, target: { self: true } }, { refuse: "Time out!" }],
  ["f_ton1", { cType: "tonic" }, { target: { actor: 2 } }, { refuse: "Can only be used on player's team" }],
  ["f_ton2", { cType: "tonic" }, fallen(9), { refuse: "Cannot use item on dead player" }],
  ["f_exl3", { cType: "elixir" }, { target: { self: true } }, { refuse: "Can only use item on dead player" }],
  ["f_exl3", { cType: "elixir" }, fallen(4.9), { refuse: "Target must be dead for 5 seconds." }],
  ["f_exl3", { cType: "elixir" }, fallen(5), { onTarget: { actor: 2, fx: 23, payload: { healPct: 50 } } }],
  ["f_dem3", { cType: "elixir" }, {}, { cooldown: 150, team: { dead: true, fx: 19 } }],
  ["f_key3", { cType: "key" }, town, { refuse: "Silver key is required" }],
  ["f_key3", { cType: "key" }, { ...town, keys: 2 }, { here: true }],
  ["f_key3", { cType: "key" }, { ...town, keys: 3 }, { refuse: "You already have this inventory key" }],
  ["f_ktg2", { cType: "krathong" }, { ...park, y: 46.5 }, { refuse: "Need to be inside water area", sound: true }],
  ["f_ktg2", { cType: "krathong" }, { ...park, y: 46 }, { here: true, fx: 1102 }],
  ["f_skl1", { cType: "firework" }, { ...town, gameCode: 52 }, { refuse: "Cannot use this in town" }],
  ["f_fwk7", { cType: "firework" }, town, { keep: true, fx: 1111, cooldown: 30 }],
  ["f_bmb3", { cType: "bomb" }, {}, { useItem: 93 }],
  ["f_cam1", { cType: "camera" }, cooling, { here: true, keep: true }],
  ["f_box1", { cType: "prize" }, { ...town, emptySlots: 0 }, { refuse: "Need one empty inventory slot" }],
  ["f_hpb2", { cType: "drug" }, {}, { fx: 11, self: { heal: 400 } }],
];

test.each(cases)("%s (case %#)", (code, item, state, wanted) => {
  expect(decideItemUse(code, item, { ...inMission, ...state })).toMatchObject(wanted);
});

test("a whale with its three skills makes more of a meal, and of nothing else", () => {
  const whale = { ...inMission, race: "whl", has: (id: number) => [121, 122, 421].includes(id) };
  expect(decideItemUse("d_pie1", { cType: "food", hp: 200, stats: { atk: 3 } }, whale)).toMatchObject({
    cooldown: 60,
    self: { heal: 500, mp: 40, buffs: [{ name: "atkUp", time: 240, value: 6 }] },
  });
  expect(decideItemUse("f_hpp1", { cType: "potion", hp: 200 }, whale)).toMatchObject({ self: { heal: 200 } });
});

test("SP is only topped up, and the last raffle ticket has no effect", () => {
  expect(decideItemUse("f_spb2", { cType: "drug" }, inMission)).toHaveProperty("self", {});
  const ticket = decideItemUse("f_rfl5", { cType: "prize" }, { ...inMission, ...town });
  expect(ticket).toEqual({ kind: "prize", cooldown: 3, here: true });
});

test("status texts and cooldowns", () => {
  expect(parseItemStatus("hpRegen%0%x%20", true)).toEqual(["hpRegen", 1, 60, 20]);
  expect(parseItemStatus("speedBoost2%45", false)).toEqual(["speedBoost", 2, 45, 0]);
  expect(parseItemStatus("speedBoost%45", false)).toBeNull();
  expect([1, 4, 5, 9].map((n) => itemCooldown("key", `f_key${n}`, "wlf", () => true))).toEqual([3, 4, 5, 3]);
  expect(["rab", "wlf"].map((race) => itemCooldown("drug", "f_hpb1", race, () => true))).toEqual([75, 150]);
});
