// Statuses and emotes.
import { emotePictures } from "../pictures/emotes";
import { hang } from "../pictures/gallery";
import { statusPictures } from "../pictures/statuses";
import type { Recipe } from "../recipe";

export const recipe: Recipe = {
  name: "pictures-signs",
  // Both lists go through one call; their drawings are made where the lists are defined.
  make: (out) => hang(out, [...statusPictures, ...emotePictures]),
};
