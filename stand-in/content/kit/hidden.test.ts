/*
 * Counts how many triangles of small crates pass each of two visibility checks. The first case
 * puts its crates into one search tree, so they can hide each other; the second weighs a
 * triangle's facing alone. Bevel 0 keeps a crate at twelve triangles, two to a side, and the
 * expected counts rest on that.
 */
import { Vector3 } from "three";
import { expect, test } from "vitest";
import { facesRoom, sightAmong } from "./hidden";
import { type Mesh, place } from "./mesh";
import { box } from "./shapes";

test("what stands inside, close behind or under something is hidden; everything else is seen", () => {
  const crate = (wide: number, at: readonly [number, number, number]) =>
    place(box({ size: [wide, wide, wide], bevel: 0 }), { at });
  const house = crate(1.2, [0, 0, 0]);
  const inside = crate(0.5, [0, 0.3, 0]);
  const beside = crate(0.5, [3, 0, 0]);
  // Spans y -1 to -0.5, so its sample points are refused as underground before a ray is cast.
  const buried = crate(0.5, [-3, -1, 0]);
  const isSeen = sightAmong([house, inside, beside, buried], ({ y }) => y < 0);
  const seen = (mesh: Mesh) => {
    let count = 0;
    for (let i = 0; i < mesh.indices.length; i += 3)
      count += Number(
        isSeen(mesh.indices.slice(i, i + 3).map((v) => new Vector3().fromArray(mesh.positions, v * 3))),
      );
    return count;
  };
  // Of twelve triangles two lie on the ground.
  expect([house, inside, beside, buried].map(seen)).toEqual([10, 0, 10, 0]);
});

test("what turns its back on everybody is not seen, whether it stands far away or above them", () => {
  // With the crate at y 8, the top's normal is 4 long: 4 * 5 = 20 is not above 4 * 10 = 40, so it
  // fails.
  const room = { radius: 10, low: 0, high: 5 };
  const crate = (at: readonly [number, number, number]) => place(box({ size: [2, 2, 2], bevel: 0 }), { at });
  const seen = ({ positions, indices }: Mesh) => {
    let count = 0;
    for (let i = 0; i < indices.length; i += 3)
      count += Number(
        facesRoom(
          room,
          indices.slice(i, i + 3).map((v) => new Vector3().fromArray(positions, v * 3)),
        ),
      );
    return count;
  };
  // Each side has two triangles. From a far one the back is out of sight, and what hangs high shows no top.
  expect([crate([0, 1, 0]), crate([30, 1, 0]), crate([0, 8, 0])].map(seen)).toEqual([12, 10, 10]);
});
