import { portraitRecipe } from "../pictures/portraits";

export const recipe = portraitRecipe("portraits-3", "mol", "chm", "bat");
