// The monkey: a caster of fire and earth, who commands beasts of both and may wear either as his armour.
import type { RaceSet } from "../../hero-api";
import type { SkillKey } from "../skill-keys";
import { monkeyAttacks } from "./attacks";
import { planetBreaker, skyCrimson } from "./beasts";
import { earthPulse, groundLock, stoneHammer, volcanicEruption } from "./earth";
import { blazingArrow, fireBall, flashFire, keptFireBall, worldIgnition } from "./fire";
import { monkeyHooks } from "./hooks";

export const MonkeySkillSet: RaceSet<SkillKey<"mnk">> = {
  skills: {
    fireBall_cast: fireBall,
    fireKeep_cast: keptFireBall,
    flashFire,
    blazingArrow,
    skyCrimson,
    planetBreaker,
    worldIgnition_cast: worldIgnition,
    groundLock_cast: groundLock,
    stoneHammer_cast: stoneHammer,
    earthPulse,
    volcanicEruption_cast: volcanicEruption,
  },
  attacks: monkeyAttacks,
  hooks: monkeyHooks,
};
