// Puts the hero's interface together from its concerns.
import { directionApi, shapeApi } from "../../../combat/arena/aiming";
import { missileApi } from "../../../combat/arena/missiles";
import { rayApi } from "../../../combat/arena/rays";
import type { HeroApi } from "../../../combat/hero-api";
import { scalingApi } from "../../../combat/hero-scaling";
import { random } from "../../../core/random";
import { serverApi } from "../party/settled-action";
import { damageApi } from "./damage";
import { effectApi } from "./effects";
import { inputApi } from "./input";
import { motionApi, screenApi, summonApi, timerApi } from "./motion";
import { ownBodyApi } from "./own-body";
import type { ApiParts } from "./parts";
import { heroValues, queryApi } from "./queries";
import { statusApi } from "./statuses";

export function createHeroApi(parts: ApiParts): HeroApi {
  const { arena, form, action } = parts;
  const effects = effectApi(parts);
  // The values are getters, which a spread would freeze: everything else is put onto them.
  return Object.assign(heroValues(parts), {
    ...scalingApi(() => form.stats(), random),
    ...queryApi(parts),
    ...damageApi(parts),
    ...ownBodyApi(parts),
    ...statusApi(parts),
    ...directionApi(arena),
    ...shapeApi(arena),
    ...rayApi(arena),
    ...inputApi(parts),
    ...missileApi(arena, { race: () => form.race, caster: action.caster, tell: effects.tell }),
    ...effects,
    ...motionApi(parts),
    ...screenApi(parts),
    ...timerApi(parts),
    ...summonApi(parts),
    ...serverApi(parts),
  });
}
