// The pets and the table that says which item shows which of them.
import { hen } from "../pets/hen";
import { kitebird } from "../pets/kitebird";
import { kitten } from "../pets/kitten";
import { minigear } from "../pets/minigear";
import { petFiles } from "../pets/pet";
import { puppy } from "../pets/puppy";
import type { Recipe } from "../recipe";

/** Neighbouring kinds wear different coats. */
const kinds: Record<string, string> = {
  puppy: "p_all1 p_lcr p_lmp p_lpp p_lct p_lcc p_lpk p_srp",
  kitten: "p_lcs",
  hen: "p_lmc p_lmn p_lmo p_skm p_sfb p_sam p_spg p_sim p_sab p_skz p_spf",
  kitebird: "p_skr p_skg p_sky p_skb p_skk",
  minigear: "p_msb p_mcb p_mab p_mrb p_mmb p_mgb p_mnb",
};

const table = Object.fromEntries(
  Object.entries(kinds).flatMap(([model, codes]) =>
    codes.split(" ").map((code, i) => [code, i % 2 === 0 ? model : `${model}2`]),
  ),
);

export const recipe: Recipe = {
  name: "pets",
  async make(out) {
    out.json("assets/data/pets.json", table);
    for (const pet of [puppy, kitten, hen, kitebird, minigear])
      for (const [name, file] of await petFiles(pet)) out.write(`assets/pets/${name}.glb`, file);
  },
};
