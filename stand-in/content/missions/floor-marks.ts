// Lines and numbers painted on a yard's level ground, to measure a skill's reach by.
import { type Mesh, merge, meshOf } from "../kit/mesh";
import type { Colour } from "../kit/palette";
import type { Spot } from "../maps/plan";
import { pairs } from "../maps/points";
import { missionGround } from "./field";

const paintHeight = missionGround + 0.03;

/** A stroke of paint through points of the plan. */
export function line(points: readonly Spot[], width: number, colour: Colour): Mesh {
  const pieces = points.slice(1).map(([x, z], i) => {
    const [fromX, fromZ] = points[i] ?? [x, z];
    const half = width / 2 / Math.hypot(x - fromX, z - fromZ);
    const [dx, dz] = [(x - fromX) * half, (z - fromZ) * half];
    const corners = [
      [fromX - dx + dz, fromZ - dz - dx],
      [x + dx + dz, z + dz - dx],
      [x + dx - dz, z + dz + dx],
      [fromX - dx - dz, fromZ - dz + dx],
    ];
    return meshOf(
      corners.flatMap(([cx = 0, cz = 0]) => [cx, paintHeight, -cz]),
      [0, 1, 2, 0, 2, 3],
      colour,
    );
  });
  return merge(...pieces);
}

/** Each digit is one stroke in a box 1 wide and 2 high. */
const digitStrokes = [
  "0 0, 1 0, 1 2, 0 2, 0 0",
  "0.2 1.6, 0.6 2, 0.6 0",
  "0 2, 1 2, 1 1, 0 1, 0 0, 1 0",
  "0 2, 1 2, 0.3 1.1, 1 1.1, 1 0, 0 0",
  "0 2, 0 0.9, 1 0.9, 1 2, 1 0",
  "1 2, 0 2, 0 1, 1 1, 1 0, 0 0",
  "1 2, 0 2, 0 0, 1 0, 1 1, 0 1",
  "0 2, 1 2, 0.3 0",
  "0 1, 0 2, 1 2, 1 0, 0 0, 0 1, 1 1",
  "1 1, 0 1, 0 2, 1 2, 1 0, 0 0",
].map(pairs);

/** An arc so many metres north of a spot, with that number at its east end. */
export function distanceMark([x, z]: Spot, metres: number, colour: Colour): Mesh {
  const reach = Math.min(1.1, 3.4 / metres);
  const at = (angle: number): Spot => [x + Math.sin(angle) * metres, z + Math.cos(angle) * metres];
  const arc = [-3, -2, -1, 0, 1, 2, 3].map((step) => at((step / 3) * reach));
  const [left, foot] = at(reach);
  const size = metres < 9 ? 0.28 : 0.55;
  const digits = [...String(metres)].map((digit, i) => {
    const stroke = digitStrokes[Number(digit)] ?? [];
    return line(
      stroke.map(([u, v]) => [left + 0.3 + (i * 1.6 + u) * size, foot + (v - 1) * size]),
      size * 0.3,
      colour,
    );
  });
  return merge(line(arc, 0.09, colour), ...digits);
}
