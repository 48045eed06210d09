import { portraitRecipe } from "../pictures/portraits";

export const recipe = portraitRecipe("portraits-4", "pnd", "bsn", "whl");
