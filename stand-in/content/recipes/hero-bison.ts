import { heroRecipe } from "../heroes/files";
import { bison } from "../heroes/races/bison";

export const recipe = heroRecipe(bison);
