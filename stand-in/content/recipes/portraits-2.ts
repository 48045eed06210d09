import { portraitRecipe } from "../pictures/portraits";

export const recipe = portraitRecipe("portraits-2", "mnk", "pgn", "shp");
