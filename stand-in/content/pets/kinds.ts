// Which item shows which pet. There are fewer coats than items: each gets the one that comes nearest to its picture.
const kinds: Readonly<Record<string, string>> = {
  puppy: "p_all1 p_lcr p_lpp p_lcc p_srp",
  puppy2: "p_lmp p_lct p_lpk",
  kitten: "p_lcs",
  hen: "p_lmc p_skm p_sam p_sim p_skz p_spg",
  hen2: "p_lmn p_lmo p_sfb p_sab p_spf",
  kitebird: "p_skb p_skk p_skg",
  kitebird2: "p_sky p_skr",
  minigear: "p_msb p_mab p_mmb p_mrb",
  minigear2: "p_mcb p_mgb p_mnb",
};

/** The name of the model by the item's code without its number. */
export const petModels: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(kinds).flatMap(([model, codes]) => codes.split(" ").map((code) => [code, model])),
);
