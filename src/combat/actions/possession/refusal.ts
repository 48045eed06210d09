// Whom a bat may not steer or copy, and what he is told then.
import { Races } from "../../../game/rules/characters/races";

const uncontrollableTypes = new Set([
  "Bat",
  "SmashBall",
  "LightPanther",
  "LightLeopard",
  "LightGolem",
  "SkyBug",
]);
const playableTypeNames = new Set(Object.values(Races).map(({ name }) => name));

export interface TakeOver {
  /** The bat's level, and that of his skill. */
  readonly lv: number;
  readonly sLv: number;
  readonly word: "control" | "mimic";
  // The target
  readonly type: string;
  readonly heroLv: number;
  readonly dead: boolean;
  readonly summon: boolean;
  readonly body: boolean;
}

export function controlRefusal({ lv, sLv, word, type, heroLv, dead, summon, body }: TakeOver): string | null {
  if (summon || body) return `Cannot ${word} that target`;
  if (dead) return `Cannot ${word} dead target`;
  if (uncontrollableTypes.has(type)) return `Cannot ${word} that target`;
  return heroLv > (playableTypeNames.has(type) ? lv : 15 * sLv + 20) ? "Target's level is too high" : null;
}
