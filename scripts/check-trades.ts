// Looks for money from nothing in the sample content: trades and crafts whose product sells for more than its parts cost.
import { ownValue } from "../src/core/read";
import { craftChance, craftYield } from "../src/game/rules/economy/crafting";
import { sellPrice, shopCost } from "../src/game/rules/economy/shop-prices";
import { craftingRules } from "../stand-in/server/game/bag-state";
import { oddsOf } from "../stand-in/server/game/boxes";
import { loadTables, type Tables } from "../stand-in/server/tables";

/** Codes, or "gil", and how many; of what is left to chance, as many as come on average. */
type Goods = readonly (readonly [code: string, count: number])[];

interface Deal {
  readonly name: string;
  readonly parts: Goods;
  readonly products: Goods;
}

function crafts({ npcLists, recipes }: Tables): Deal[] {
  const { special: _, ...smith } = npcLists.compound;
  const stations = [smith, npcLists.cooking, npcLists.alchemist, npcLists.gadget];
  return stations.flatMap((lists, i) =>
    [...new Set(Object.values(lists).flat())].map((code) => {
      const [least, most] = craftYield(craftingRules, code, i + 1);
      const count = (craftChance(craftingRules, code, 0) / 100) * ((least + most) / 2);
      return {
        name: `Crafting ${code}`,
        parts: recipes["compound"]?.[code] ?? [],
        products: [[code, count]],
      };
    }),
  );
}

const trades = ({ recipes: { collector, petTrade } }: Tables): Deal[] =>
  Object.entries({ ...collector, ...petTrade }).map(([code, parts]) => ({
    name: `The trade for ${code}`,
    parts,
    products: [[code, 1]],
  }));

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
  const { items, odds, npcLists } = tables;

  /** What shops pay for it, or on average for what is in it. */
  function worth(code: string): number {
    const box = ownValue(odds, code);
    const rows = box ? oddsOf(tables, box, { race: "wlf" }).rows : [];
    const inside = rows.reduce(
      (sum, [prize, count, chance]) => sum + (count * worth(prize) * chance) / 10_000,
      0,
    );
    return code === "gil" ? 1 : Math.max(sellPrice(items[code] ?? {}, 0) ?? 0, inside);
  }

  const cost = new Map([["gil", 1]]);
  const costOf = (goods: Goods): number =>
    goods.reduce((sum, [code, count]) => sum + count * (cost.get(code) ?? Number.POSITIVE_INFINITY), 0);
  for (const code of Object.values(npcLists.shops).flat()) {
    const { currency, unit } = shopCost(items[code] ?? {}, 0, false);
    if (currency === "gil" && unit > 0) cost.set(code, unit);
  }
  const deals = [...trades(tables), ...crafts(tables), ...offers(tables)];
  // What is made may be a part of something else.
  for (let step = 0; step < 5; step++)
    for (const { parts, products } of deals)
      for (const [code, count] of products.length === 1 ? products : [])
        if (code !== "gil")
          cost.set(code, Math.min(cost.get(code) ?? Number.POSITIVE_INFINITY, costOf(parts) / count));

  return deals.flatMap(({ name, parts, products }) => {
    const [price, gain] = [
      costOf(parts),
      products.reduce((sum, [code, count]) => sum + count * worth(code), 0),
    ];
    return gain > price ? `${name} costs ${Math.round(price)} Gil and brings ${Math.round(gain)}` : [];
  });
}
