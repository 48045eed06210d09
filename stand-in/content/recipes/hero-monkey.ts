import { heroRecipe } from "../heroes/files";
import { monkey } from "../heroes/races/monkey";

export const recipe = heroRecipe(monkey);
