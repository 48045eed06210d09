import { portraitRecipe } from "../pictures/portraits";

export const recipe = portraitRecipe("portraits-1", "rab", "wlf", "cat");
