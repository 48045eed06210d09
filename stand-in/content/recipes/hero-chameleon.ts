import { heroRecipe } from "../heroes/files";
import { chameleon } from "../heroes/races/chameleon";

export const recipe = heroRecipe(chameleon);
