// Looks that belong to things: the sparkle of a trinket.
import { palette } from "../kit/palette";
import { bright, sparks } from "./parts";

/** The halo loses a little light all the time. */
export function trinketTracks(): object {
  const { c, m } = sparks(bright(palette.Honey), {
    tex: "twinkle",
    rate: [5, 8],
    energy: [0.6, 1.1],
    size: [0.05, 0.1],
    box: [0.16, 0.03, 0.16],
    speed: [0, -0.15, 0],
    life: 0,
  });
  return { "trinkets/halo": [{ n: "charm", c, m }] };
}
