// What the hero's interface and his things may name in their options: the hero's own parts, and what is built after them.
import type { Arena } from "../../../combat/arena/arena";
import type { AutoHunter } from "../../../combat/auto/hunter";
import type { HeroApi } from "../../../combat/hero-api";
import type { ScreenOverlay } from "../../../world/graphics/screen-overlay";
import type { HeroParts } from "../hero/parts";
import type { SkillUse } from "../skills/types";

export interface ApiParts extends HeroParts {
  readonly arena: Arena;
  readonly screen: ScreenOverlay;
  readonly skills: SkillUse;
  readonly api: HeroApi;
  readonly auto: AutoHunter | null;
}

export type ApiNeeds<Names extends keyof ApiParts> = Pick<ApiParts, Names>;
