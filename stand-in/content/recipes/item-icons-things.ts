// Icons of all items that nobody wears or rides.
import { saveIcons } from "../pictures/item-files";
import { drawThing } from "../pictures/thing-icons";
import type { Recipe } from "../recipe";
import { fishCodes } from "../tables/fishing";
import { items } from "../tables/items";

/** Their records come with the server's fishing catalogue and its shops. */
const unlisted = [...fishCodes, "m_star1"];

export const recipe: Recipe = {
  name: "item-icons-things",
  make: (out) => saveIcons(out, [...Object.keys(items), ...unlisted], drawThing),
};
