// The animation names for which each race has code. They stand apart from that code, so that the town can ask for them
// without loading any of it.

// biome-ignore format: a race a paragraph
export const skillKeys = {
  wlf: [
    "crusader", "powerBreak", "armorBreak", "crossBreak", "grandCross", "bladeFang", "bladeSong", "provoke", "artCancel",
    "artBreaker", "feralStrike", "thirdRend", "mirrorBlade", "dualBrand", "feralAssault", "twinResonance",
  ],
  bsn: [
    "instantRush", "slam", "trample", "knockDown", "farStun", "powerCleave", "warcry", "earthRupture", "earthSmasher",
    "onslaught", "prideCrusher", "magmaClutter", "calamityHammer",
  ],
} as const;

export type CodedRace = keyof typeof skillKeys;
export type SkillKey<Race extends CodedRace> = (typeof skillKeys)[Race][number];
