// Looks for money from nothing in the sample content: trades and crafts whose product sells for more than its parts cost.
import { sum } from "../src/core/numbers";
import { ownValue } from "../src/core/read";
import { RaceCodes } from "../src/game/rules/characters/races";
import { bankMargin, barPrice, goldBarOf } from "../src/game/rules/economy/bank";
import { craftChance, craftYield, luckMoney, mostLuck } from "../src/game/rules/economy/crafting";
import { craftMaterials, tradeMaterials } from "../src/game/rules/economy/materials";
import { sellPrice, shopCost } from "../src/game/rules/economy/shop-prices";
import type { BoxOdds } from "../src/game/rules/items/prize-odds";
import { craftingRules } from "../stand-in/server/game/bag-state";
import { oddsOf } from "../stand-in/server/game/boxes";
import { highestUnit } from "../stand-in/server/operations/bank";
import { loadTables, type Tables } from "../stand-in/server/tables";

/** Codes, or "gil", and how many; of what is left to chance, as many as come on average. */
type Goods = readonly (readonly [code: string, count: number])[];

interface Deal {
  readonly name: string;
  readonly parts: Goods;
  readonly products: Goods;
}

/** A rabbit with every step of it: nobody buys cheaper or sells dearer. */
const bargain = 5;

/** What costs nothing more, and what makes a product as likely as it can be. What lies between is never better than both. */
function lucksFor(kind: number, code: string): Set<number> {
  const chance = (luck: number): number => craftChance(craftingRules, code, luck);
  let luck = luckMoney(kind) === "gil" ? mostLuck : 0;
  while (luck > 0 && chance(luck - 1) === chance(luck)) luck--;
  return new Set([0, luck]);
}

function crafts({ npcLists, recipes }: Tables): Deal[] {
  const { special: _, ...smith } = npcLists.compound;
  const stations = [smith, npcLists.cooking, npcLists.alchemist, npcLists.gadget];
  return stations.flatMap((lists, i) =>
    [...new Set(Object.values(lists).flat())].flatMap((code) => {
      const [least, most] = craftYield(craftingRules, code, i + 1);
      return [...lucksFor(i + 1, code)].map(
        (luck): Deal => ({
          name: `Crafting ${code}${luck > 0 ? ` with ${luck} Gil of luck` : ""}`,
          parts: [...craftMaterials(recipes["compound"], code), ["gil", luck]],
          products: [[code, (craftChance(craftingRules, code, luck) / 100) * ((least + most) / 2)]],
        }),
      );
    }),
  );
}

const trades = ({ recipes: { collector, petTrade } }: Tables): Deal[] =>
  [collector, petTrade].flatMap((table = {}) =>
    Object.keys(table).map((code) => ({
      name: `The trade for ${code}`,
      parts: tradeMaterials(table, code),
      products: [[code, 1]],
    })),
  );

const sales = ({ npcLists, items }: Tables): Deal[] =>
  [...new Set(Object.values(npcLists.shops).flat())].flatMap((code) => {
    const { currency, unit } = shopCost(items[code] ?? {}, bargain, false);
    return currency === "gil" && unit > 0
      ? { name: `Buying ${code}`, parts: [["gil", unit]], products: [[code, 1]] }
      : [];
  });

/** Those that can be taken without end. */
const offers = ({ exchange }: Tables): Deal[] =>
  Object.values(exchange)
    .flatMap((list) => list.offers)
    .filter(({ daily, total }) => !daily && !total)
    .map(({ id, give, get }) => {
      const [parts = [], products = []] = [give, get].map((side) =>
        side.map(({ k, c = k, n }) => [c, n] as const),
      );
      return { name: `Offer ${id}`, parts, products };
    });

/** One line for each of them. */
export function checkTrades(): string[] {
  const tables = loadTables("out/assets", "out/seed", () => {});
  const { items, odds } = tables;

  /** What shops on average pay for what somebody of that race finds in it. */
  const inside = (box: BoxOdds, race: string): number =>
    sum(oddsOf(tables, box, { race }).rows.map(([prize, n, chance]) => (n * worth(prize) * chance) / 10_000));

  /** What shops or the bank pay for it, or for what is in it, whoever opens it. */
  function worth(code: string): number {
    const box = ownValue(odds, code);
    const bar = goldBarOf(code);
    if (bar) return barPrice(bar, highestUnit) - bankMargin;
    return code === "gil"
      ? 1
      : Math.max(
          sellPrice(items[code] ?? {}, bargain) ?? 0,
          ...(box ? RaceCodes.map((race) => inside(box, race)) : []),
        );
  }

  const cost = new Map([["gil", 1]]);
  const costOf = (goods: Goods): number =>
    goods.reduce((sum, [code, count]) => sum + count * (cost.get(code) ?? Number.POSITIVE_INFINITY), 0);
  const deals = [...sales(tables), ...trades(tables), ...crafts(tables), ...offers(tables)];
  // What is made may be a part of something else.
  for (let step = 0; step < 5; step++)
    for (const { parts, products } of deals)
      for (const [code, count] of products.length === 1 ? products : [])
        if (code !== "gil")
          cost.set(code, Math.min(cost.get(code) ?? Number.POSITIVE_INFINITY, costOf(parts) / count));

  // A player's stall proposes an item's own price: nobody shall give a treasure away by it.
  const boxes = Object.keys(odds).map(
    (code): Deal => ({
      name: `A player's ${code}`,
      parts: [["gil", items[code]?.price ?? 0]],
      products: [[code, 1]],
    }),
  );
  return [...deals, ...boxes].flatMap(({ name, parts, products }) => {
    const [price, gain] = [
      costOf(parts),
      products.reduce((sum, [code, count]) => sum + count * worth(code), 0),
    ];
    return gain > price ? `${name} costs ${Math.round(price)} Gil and brings ${Math.round(gain)}` : [];
  });
}
