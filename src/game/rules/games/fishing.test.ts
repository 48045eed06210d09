import { expect, test } from "vitest";
import { readNpcLists } from "../economy/npc-lists";
import { addFishingGoods, addFishRecords, areaHolds, readFishingCatalog } from "./fishing";

function catalog(more: object) {
  const cat = readFishingCatalog({ items: {}, ...more });
  if (!cat) throw new Error("no catalogue");
  return cat;
}

test("a catalogue needs its items, and nothing else", () => {
  expect([null, "x", { on: true }].map(readFishingCatalog)).toEqual([null, null, null]);
  expect(catalog({})).toMatchObject({ on: false, cast: 4.5, rod: "f_rod1", limit: null, areas: [] });
});

test("fish, recipes and goods join the game's tables, and only once", () => {
  const cat = catalog({
    items: { d_a: { price: 5 } },
    recipes: { d_b: [["d_a", "2"]] },
    shops: { Owl: ["a", "b"], Koala: ["a"] },
    cook: { food: ["a", "b"] },
  });
  const data = { items: { d_a: { name: "N", price: 3 } }, recipes: {} };
  const lists = readNpcLists({ shops: { Owl: ["x"] }, cooking: { food: ["x"] } });
  for (let entry = 0; entry < 2; entry++) {
    addFishRecords(cat, data);
    addFishingGoods(cat, lists);
  }
  expect(data).toEqual({
    items: { d_a: { name: "N", price: 5 } },
    recipes: { compound: { d_b: [["d_a", 2]] } },
  });
  expect([lists.shops, lists.cooking]).toEqual([
    { Owl: ["b", "a", "x"], Koala: ["a"] },
    { food: ["x", "a", "b"] },
  ]);
});

// biome-ignore format: a case a line
test.each([
  ["circle", [0, 20, 5],    3,  24,   true],
  ["circle", [0, 20, 5],    4,  24,   false],
  ["box",    [10, 5, 0, 0], 5,  2,    true],
  ["other",  [10, 5, 0, 0], 10, 0,    true],
  ["box",    [10, 5, 0, 0], 5,  -0.1, false],
])("a %s %j holds (%d, %d): %s", (shape, box, x, y, holds) => {
  const [area] = catalog({ areas: [{ shape, box }] }).areas;
  expect(areaHolds(area, x, y)).toBe(holds);
});
