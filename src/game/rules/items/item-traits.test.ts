import { expect, it } from "vitest";
import { decodeSocket, isQuestItem, itemGrade, itemRarity, setQuestItemCodes } from "./item-traits";

it.each([
  ["o_hog", {}, 3],
  ["w_all1", { name: "Pine Blade" }, 2],
  ["w_all1", { name: "Pine Blade R" }, 3],
  ["b_all1", { lv: 60 }, 3],
  ["p_cat1", { price: -3000 }, 3],
  ["k_gld1", { price: 9000 }, 1],
  ["m_ore1", { price: 500 }, 2],
  ["m_ore1", undefined, 1],
])("rates %s (%j) with %i stars", (code, item, rarity) => {
  expect(itemRarity(code, item)).toBe(rarity);
});

it("reads grades, sockets and quest items", () => {
  expect(["God Blade", "Godly Blade", "G. Cap", "Cap R", "Cap V"].map(itemGrade)).toEqual([
    "God",
    null,
    "G.",
    "R",
    "V",
  ]);
  expect(decodeSocket(1203007)).toEqual({ replica: true, kind: 2, tier: 0, stat: 3, value: 7 });
  setQuestItemCodes(["k_map"]);
  setQuestItemCodes("nothing");
  expect(["k_map", "k_map12", "k_mapx"].map(isQuestItem)).toEqual([true, true, false]);
});
