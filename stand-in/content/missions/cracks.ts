// Cracks in level ground: crooked, thinner and thinner, with branches.
import { seededRandom } from "../../../src/core/random";
import { emptyMesh, type Mesh, merge } from "../kit/mesh";
import type { Colour } from "../kit/palette";
import type { Spot } from "../maps/plan";
import { missionGround } from "./field";

export function crack(
  [fromX, fromZ]: Spot,
  [toX, toZ]: Spot,
  wide: number,
  colour: Colour,
  seed: number,
  branches = 3,
): Mesh {
  const next = seededRandom(seed);
  const long = Math.hypot(toX - fromX, toZ - fromZ);
  const [aheadX, aheadZ] = [(toX - fromX) / long, (toZ - fromZ) / long];
  const count = Math.max(3, Math.round(long / 1.1));
  const mesh = emptyMesh();
  const twigs: Mesh[] = [];
  for (let i = 0; i <= count; i++) {
    const t = i / count;
    // From side to side, as ice breaks.
    const aside = i === 0 ? 0 : (i % 2 ? 1 : -1) * (0.1 + next() * 0.5) * Math.min(1, long / 5);
    const x = fromX + aheadX * t * long + aheadZ * aside;
    const z = fromZ + aheadZ * t * long - aheadX * aside;
    const half = (wide / 2) * (1 - t) * (0.6 + next() * 0.8);
    for (const side of [1, -1]) {
      mesh.positions.push(x + aheadZ * half * side, missionGround + 0.03, -(z - aheadX * half * side));
      mesh.normals.push(0, 1, 0);
      mesh.colours.push(...colour);
    }
    if (i === 0) continue;
    const [a, b, c, d] = [i * 2 - 2, i * 2 - 1, i * 2, i * 2 + 1];
    mesh.indices.push(a, c, b, b, c, d);
    if (twigs.length >= branches || i % 2 === 0 || i === count) continue;
    const angle = Math.sign(aside) * (0.5 + next() * 0.5);
    const reach = long * (1 - t) * (0.35 + next() * 0.3);
    const [sin, cos] = [Math.sin(angle) * reach, Math.cos(angle) * reach];
    const tip: Spot = [x + aheadX * cos + aheadZ * sin, z + aheadZ * cos - aheadX * sin];
    twigs.push(crack([x, z], tip, half * 1.5, colour, seed * 7 + i, branches > 2 ? 1 : 0));
  }
  return merge(mesh, ...twigs);
}
