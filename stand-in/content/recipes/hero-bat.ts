import { heroRecipe } from "../heroes/files";
import { bat } from "../heroes/races/bat";

export const recipe = heroRecipe(bat);
