import { peopleRecipe } from "../pictures/people";

export const recipe = peopleRecipe(2, 2);
