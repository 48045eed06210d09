import { expect, test } from "vitest";
import { simplify } from "./simplify";

test("a thinned net has no cracks, even where triangles had no area", () => {
  const count = 24;
  const positions: number[] = [];
  const indices: number[] = [];
  for (let j = 0; j <= count; j++)
    for (let i = 0; i <= count; i++) {
      // Every fourth row is pulled onto the next one, as points are pulled onto the border of a path.
      positions.push(i, 0, j % 4 === 1 && i > 4 && i < 18 ? j + 1 : j);
      if (i === count || j === count) continue;
      const a = j * (count + 1) + i;
      const c = a + count + 1;
      indices.push(a, c, a + 1, a + 1, c, c + 1);
    }
  const thin = simplify(
    { positions, indices },
    { triangles: 200, labels: indices.slice(0, indices.length / 3).map((_, i) => Number(i % 96 > 48)) },
  );
  expect(thin.indices.length / 3).toBeLessThanOrEqual(200);

  const sides = new Map<string, number>();
  const corner = (v = 0) =>
    thin.positions
      .slice(v * 3, v * 3 + 3)
      .map((value) => value.toFixed(4))
      .join();
  for (let i = 0; i < thin.indices.length; i += 3)
    for (let k = 0; k < 3; k++) {
      const edge = [corner(thin.indices[i + k]), corner(thin.indices[i + ((k + 1) % 3)])].sort().join(" ");
      sides.set(edge, (sides.get(edge) ?? 0) + 1);
    }
  const onRim = (edge: string) => {
    const [ax, , az, bx, , bz] = edge.split(/[ ,]/).map(Number);
    return [0, count].some((rim) => (near(ax, rim) && near(bx, rim)) || (near(az, rim) && near(bz, rim)));
  };
  const near = (a = 0, b = 0) => Math.abs(a - b) < 0.01;
  expect([...sides].filter(([edge, times]) => times !== 2 && !onRim(edge))).toEqual([]);
});
