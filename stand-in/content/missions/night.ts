// Night in a mission, whose sun always stands at noon: the moon and the lamps are painted into the map's colours.
import type { Colour } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import type { Patch } from "../maps/landscape";
import { circle, type Spot, smooth } from "../maps/plan";

/** How much is left of red, green and blue by moonlight, and what a lamp adds beside it. */
const moon: Colour = [0.25, 0.31, 0.5];
const flame: Colour = [0.85, 0.62, 0.3];

/** A place that shines, and how many metres far. */
export type Lamp = readonly [spot: Spot, reach: number];

export const nightWith =
  (lamps: readonly Lamp[]): NonNullable<MapBuilder["light"]> =>
  (colour, [x, , z]) => {
    const near = lamps.map(([[lampX, lampZ], reach]) =>
      smooth(reach, reach * 0.12, Math.hypot(x - lampX, -z - lampZ)),
    );
    const bright = Math.min(
      1,
      near.reduce((sum, part) => sum + part, 0),
    );
    return colour.map((part, k) => part * (moon[k] + flame[k] * bright)) as unknown as Colour;
  };

/** The ground is painted at its corners only: these patches give it some round a lamp, without a colour of their own. */
export const cornersRound = (lamps: readonly Lamp[], colour: Colour): Patch[] =>
  lamps.map(([spot, reach]) => ({ shape: circle(...spot, reach * 0.45), colour }));
