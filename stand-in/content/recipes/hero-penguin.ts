import { heroRecipe } from "../heroes/files";
import { penguin } from "../heroes/races/penguin";

export const recipe = heroRecipe(penguin);
