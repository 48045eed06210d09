import { splashRecipe } from "../pictures/splash";

export const recipe = splashRecipe(2);
