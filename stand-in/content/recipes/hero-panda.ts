import { heroRecipe } from "../heroes/files";
import { panda } from "../heroes/races/panda";

export const recipe = heroRecipe(panda);
