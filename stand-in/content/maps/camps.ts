// What the camps share that the airship flies to.
import type { GlbMaterial } from "../kit/glb";
import { type Colour, palette } from "../kit/palette";
import { townGround } from "../tables/towns";
import type { MapBuilder } from "./builder";
import { airship } from "./monuments";
import { rolling, type Shape, type Spot, smooth } from "./plan";
import { pairs } from "./points";
import { barrel, crate } from "./things";

/** What every camp has: the airship beside its pilot, and somebody's luggage. */
export function moor(builder: MapBuilder, glow: GlbMaterial, cloth: Colour, ship: Spot = [15.5, 15.5]): void {
  builder.stand(airship(cloth, glow), ship, { turn: 50 });
  for (const [i, spot] of pairs("8.6 10.4, 9.6 9.2, -9.4 3.2").entries())
    builder.stand(i === 1 ? barrel(i) : crate(i, i ? undefined : palette.Apricot), spot, { turn: i * 40 });
}

/** Hills round a floor that is level where people walk, and as far as the light of their lamps falls. */
export const basin = (level: Shape, seed: number, high: number) => (x: number, z: number) => {
  const away = Math.hypot(x, z);
  const flat = smooth(2, 14, level(x, z));
  return (
    townGround +
    rolling(x, z, seed) * 0.6 * flat +
    smooth(24, 90, away) * (high + rolling(x, z, seed + 3) * high * 0.5)
  );
};
