import { heroRecipe } from "../heroes/files";
import { cat } from "../heroes/races/cat";

export const recipe = heroRecipe(cat);
