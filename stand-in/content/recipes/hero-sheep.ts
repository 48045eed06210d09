import { heroRecipe } from "../heroes/files";
import { sheep } from "../heroes/races/sheep";

export const recipe = heroRecipe(sheep);
