// Where somebody has walked before.
import { emptyMesh, type Mesh, type Vec3 } from "../kit/mesh";
import type { Colour } from "../kit/palette";
import type { Spot } from "./plan";
import { pairs } from "./points";

/** Pressed into the ground from point to point, left and right by turns; `size` is that of a child's feet. */
export function footprints(
  points: readonly Spot[],
  at: (spot: Spot) => Vec3,
  colour: Colour,
  size = 1,
): Mesh {
  const mesh = emptyMesh();
  const step = 0.55 * size;
  for (const [i, [toX, toZ]] of points.slice(1).entries()) {
    const [x, z] = points[i] ?? [0, 0];
    const long = Math.hypot(toX - x, toZ - z);
    const [dx, dz] = [(toX - x) / long, (toZ - z) / long];
    for (let k = 0; k < long / step; k++) {
      const side = k % 2 ? 0.2 : -0.2;
      const first = mesh.positions.length / 3;
      for (const [aside, ahead] of pairs("-0.07 -0.16, 0.07 -0.16, 0.11 0.06, 0 0.17, -0.11 0.06")) {
        const [u, v] = [(side + aside) * size, k * step + ahead * size];
        mesh.positions.push(...at([x + dx * v + dz * u, z + dz * v - dx * u]));
        mesh.normals.push(0, 1, 0);
        mesh.colours.push(...colour);
      }
      const corners = [0, 1, 2, 0, 2, 4, 4, 2, 3];
      mesh.indices.push(...corners.map((corner) => first + corner));
    }
  }
  return mesh;
}
