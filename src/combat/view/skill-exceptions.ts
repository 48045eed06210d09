// Skills whose effects don't go by the lists of their files.
import type { SkillExceptions } from "../../world/fx/manager";

export const skillExceptions: SkillExceptions = {
  bareHits: new Set(["mol:timeNuke_explosion", "mol:detonate"]),
  cutoffs: { "mol:kingKaiser": 4.9 },
  unchained: new Set(["wlf:counter1", "chm:slayer", "chm:allSlayer", "rab:cast1"]),
};
