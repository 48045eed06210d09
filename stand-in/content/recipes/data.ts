// The data tables that the client reads: items, towns, shops, recipes, quests, lines and the guide.

import { readFileSync } from "node:fs";
import type { Recipe } from "../recipe";
import { bags } from "../tables/bags";
import { events } from "../tables/events";
import { exchange } from "../tables/exchange";
import { fishing } from "../tables/fishing";
import { skillFormulas } from "../tables/formulas";
import { items } from "../tables/items";
import { announcements, guiLines } from "../tables/lines";
import { gifts, mall } from "../tables/mall";
import { market } from "../tables/market";
import { odds } from "../tables/odds";
import { quests, questTalk } from "../tables/quests";
import { skills } from "../tables/skills";
import { townRecord, towns } from "../tables/towns";
import { itemSources, npcLists, recipes, shopPrices } from "../tables/trade";

export const recipe: Recipe = {
  name: "data",
  make(out) {
    const table = (name: string, value: unknown) => out.json(`assets/data/${name}.json`, value);
    table("items", items);
    table("shops", {});
    table(
      "towns",
      Object.fromEntries(Object.entries(towns).map(([id, plan]) => [id, townRecord(Number(id), plan)])),
    );
    table("recipes", recipes);
    table("quests", quests);
    table("skills", skills);
    table("skillFormulas", skillFormulas);
    table("questTalk", questTalk);
    table("npcLists", npcLists);
    table("shopPrices", shopPrices());
    table("itemSources", itemSources());
    table("guiLines", guiLines);
    table("announcements", announcements);
    out.json("seed/bags.json", bags());
    out.json("seed/odds.json", odds);
    out.json("seed/events.json", events);
    out.json("seed/fishing.json", fishing);
    out.json("seed/mall.json", mall);
    out.json("seed/market.json", market);
    out.json("seed/gifts.json", gifts);
    out.json("seed/exchange.json", exchange);
    // The page asks for the game's community pages; there are none of this world.
    out.json("assets/app.json", { links: {} });
    out.write("assets/data/guide.md", readFileSync(new URL("../texts/guide.md", import.meta.url)));
    out.write("assets/data/guide.en.md", readFileSync(new URL("../texts/guide.en.md", import.meta.url)));
  },
};
