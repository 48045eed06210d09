// Recipes of the loading pictures, a few each, so that several can be made at once.
import type { Recipe } from "../recipe";
import { scenes } from "./scenes";

const each = 3;

/** The loading pictures of one of four recipes, from 1. */
export const splashRecipe = (part: number): Recipe => ({
  name: `splash-${part}`,
  async make(out) {
    for (let i = (part - 1) * each; i < part * each; i++) {
      const picture = await scenes[i]?.();
      if (picture) out.write(`assets/ui/loading/splashimage${i + 1}.webp`, picture);
    }
  },
});
