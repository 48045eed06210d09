import { heroRecipe } from "../heroes/files";
import { whale } from "../heroes/races/whale";

export const recipe = heroRecipe(whale);
