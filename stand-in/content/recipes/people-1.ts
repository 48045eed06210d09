import { peopleRecipe } from "../pictures/people";

export const recipe = peopleRecipe(1, 2);
