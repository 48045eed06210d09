// A rope from post to post, as round a field where people watch.
import { merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { box, lathe, tube } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import { pairs } from "../maps/points";
import { timber } from "./works";

/** One of several pieces along x: two posts, the first at its end, and the rope to the next piece. */
export function ropedPosts(long: number, i: number): Thing {
  const posts = [-0.5, 0].map((share, k) => {
    const tall = 1.1 + ((i + k) % 3) * 0.12;
    const colour = mix(timber, palette.Sand, ((i + k) % 4) * 0.1);
    const profile = pairs(`0.19 0, 0.16 ${tall}, 0 ${tall + 0.14}`);
    return place(lathe({ profile, colour, sides: 5, crease: 120 }), { at: [share * long, 0, 0] });
  });
  const rope = [-0.5, 0].map((from) => {
    const path: Vec3[] = [0, 0.25, 0.5].map((t, k) => [(from + t) * long, k % 2 ? 0.62 : 0.85, 0]);
    return tube({ path, radius: 0.06, colour: palette.Cream, sides: 3, round: false });
  });
  return {
    mesh: paintLight(merge(...posts, ...rope), { shade: 0.4 }),
    solid: box({ size: [long, 0.9, 0.7], bevel: 0 }),
  };
}
