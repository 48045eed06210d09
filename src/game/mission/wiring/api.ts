// Gives the run what race code acts through, and the things that it leaves in the stage.
import { ScreenOverlay } from "../../../world/graphics/screen-overlay";
import { missionArena } from "../api/arena";
import { Casts } from "../api/casts";
import { createHeroApi } from "../api/hero-api";
import { envelopeOf } from "../api/motion";
import { gearTicks } from "../hero/gear-ticks";
import type { Run } from "../run";
import { Things } from "../things/things";

export function wireApi(run: Run): void {
  const { options, life, effects, player } = run;
  const screen = new ScreenOverlay(options.engine);
  life.add(() => screen.dispose());
  effects.onRamp = ({ ramp = "", mask, v = [0, 0, 0, 0] }) => screen.add(ramp, mask, envelopeOf(v));
  player.onBlur = (...args) => screen.blur(...args);
  run.screen = screen;
  run.arena = missionArena(run);
  run.things = new Things(run);
  run.casts = new Casts(run);
  run.api = createHeroApi(run);
  run.tickGear = gearTicks(run);
}
