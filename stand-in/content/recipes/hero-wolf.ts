import { heroRecipe } from "../heroes/files";
import { wolf } from "../heroes/races/wolf";

export const recipe = heroRecipe(wolf);
