import { heroRecipe } from "../heroes/files";
import { rabbit } from "../heroes/races/rabbit";

export const recipe = heroRecipe(rabbit);
