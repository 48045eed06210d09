// The pets and the table that says which item shows which of them.
import { hen } from "../pets/hen";
import { petModels } from "../pets/kinds";
import { kitebird } from "../pets/kitebird";
import { kitten } from "../pets/kitten";
import { minigear } from "../pets/minigear";
import { petFiles } from "../pets/pet";
import { puppy } from "../pets/puppy";
import type { Recipe } from "../recipe";

export const recipe: Recipe = {
  name: "pets",
  async make(out) {
    out.json("assets/data/pets.json", petModels);
    for (const pet of [puppy, kitten, hen, kitebird, minigear])
      for (const [name, file] of await petFiles(pet)) out.write(`assets/pets/${name}.glb`, file);
  },
};
