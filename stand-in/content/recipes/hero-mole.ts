import { heroRecipe } from "../heroes/files";
import { mole } from "../heroes/races/mole";

export const recipe = heroRecipe(mole);
