import { expect, test } from "vitest";
import { type CatalogFilter, countActiveFilters, defaultCatalogFilter, filterCatalog } from "./item-catalog";

const items = {
  w_rab1: { name: "Popgun", lv: 5, price: 400 },
  a_rab1: { name: "Rabbit Suit", lv: 3, price: -50 },
  a_wlf1: { name: "Wolf Suit R", lv: 3, price: 600 },
  a_fem1: { name: "Skirt", lv: 9 },
  a_mal1: { name: "Trousers", lv: 8 },
  a_all1: { name: "Cloak", lv: 60 },
  d_pie1: { name: "Pie", price: 5, des_en: "Warm and sweet" },
  f_box1: { name: "Box", price: 0 },
  f_hpp1: { name: "Potion", price: 20 },
  // For rank 30.
  k_map1: { name: "Old map", price: 10, lv: -30 },
  m_none: { price: 3 },
};
const context = {
  race: "rab",
  mallCodes: new Set(["a_all1"]),
  owned: new Set(["d_pie1", "w_rab1"]),
  sources: {
    d_pie1: { s: ["Owl1"] },
    k_map1: { m: [102] },
    f_hpp1: { s: ["Owl1"], m: [101] },
    w_rab1: { s: [] },
  },
};
const found = (filter: Partial<CatalogFilter>, told: object = context) =>
  filterCatalog(items, { ...defaultCatalogFilter(), sort: "kind", ...filter }, told)
    .map(([code]) => code)
    .join(" ");

const gear = "a_all1 a_fem1 a_mal1 a_rab1 a_wlf1";
const rest = "d_pie1 f_box1 f_hpp1 k_map1";

test.each<[Partial<CatalogFilter>, string]>([
  [{}, `${gear} ${rest} w_rab1`],
  [{ kind: "a", cls: "fem" }, "a_all1 a_fem1 a_rab1"],
  [{ kind: "a", cls: "mal" }, "a_all1 a_mal1 a_wlf1"],
  [{ kind: "a", cls: "wlf" }, "a_all1 a_mal1 a_wlf1"],
  [{ cls: "mine" }, `a_all1 a_fem1 a_rab1 ${rest} w_rab1`],
  [{ cls: "all" }, "a_all1"],
  [{ kind: "f" }, "f_hpp1"],
  [{ kind: "box" }, "f_box1"],
  [{ lvMin: "8", lvMax: "9" }, "a_fem1 a_mal1"],
  [{ lvMin: "x", kind: "w" }, "w_rab1"],
  [{ tier: 3 }, "a_all1 a_wlf1"],
  [{ grade: "R" }, "a_wlf1"],
  [{ trade: "quest" }, "k_map1"],
  [{ trade: "trade", kind: "f" }, "f_hpp1"],
  [{ mall: true }, "a_all1"],
  [{ owned: true }, "d_pie1 w_rab1"],
  [{ src: "shop" }, "d_pie1 f_hpp1"],
  [{ src: "drop" }, "f_hpp1 k_map1"],
  [{ src: "got" }, "d_pie1 f_hpp1 k_map1"],
  [{ q: "WARM d_" }, "d_pie1"],
  [{ kind: "a", sort: "lvup" }, "a_rab1 a_wlf1 a_mal1 a_fem1 a_all1"],
  [{ src: "got", sort: "lvup" }, "d_pie1 f_hpp1 k_map1"],
  [{ kind: "a", sort: "tier" }, "a_all1 a_wlf1 a_fem1 a_mal1 a_rab1"],
  [{ cls: "rab", sort: "priceup" }, "d_pie1 k_map1 f_hpp1 w_rab1 a_rab1 a_all1 a_fem1 f_box1"],
  [{ cls: "rab", sort: "pricedown" }, "a_rab1 w_rab1 f_hpp1 k_map1 d_pie1 a_all1 a_fem1 f_box1"],
])("%j finds %s", (filter, codes) => {
  expect(found(filter)).toBe(codes);
});

test("without a context nobody owns or sells anything", () => {
  expect([found({ owned: true }, {}), found({ mall: true }, {}), found({ src: "got" }, {})]).toEqual([
    "",
    "",
    "",
  ]);
});

test("search text and order are no filters", () => {
  expect(countActiveFilters({ ...defaultCatalogFilter(), q: "pie", sort: "name" })).toBe(0);
  expect(countActiveFilters({ ...defaultCatalogFilter(), tier: 2, lvMax: "9", owned: true })).toBe(3);
});
