/*
 * Measures each built mesh by its signed volume, so one number tells of both its size and the way
 * its faces look. A second check builds and writes a small model twice and compares the bytes.
 */
import { describe, expect, it } from "vitest";
import { writeGlb } from "./glb";
import { type Mesh, merge, paintLight, place } from "./mesh";
import { palette } from "./palette";
import { blob, box, lathe, slab, tube } from "./shapes";

/**
 * Round shapes are measured as the polygons they are: the tube's 16-sided cut has area 0.765,
 * times length 2 gives 1.53, where a true cylinder would have 1.57. Flat ends keep that length at
 * 2.
 */
const shapes: Record<string, [Mesh, volume: number]> = {
  "plain box": [box({ size: [1, 2, 3], bevel: 0 }), 6],
  "soft box": [box({ size: [1, 2, 3], bevel: 0.1 }), 5.87],
  blob: [blob({ size: [2, 2, 2], detail: 3 }), 4.05],
  lathe: [lathe({ profile: [[0, 0], [1, 0], [1, 1], [0, 1]], sides: 32 }), 3.12], // biome-ignore format: a profile reads as one row
  tube: [tube({ path: [[0, 0, 0], [0, 0, 2]], radius: 0.5, sides: 16, round: false }), 1.53], // biome-ignore format: a path reads as one row
  slab: [slab({ outline: [[0, 0], [1, 0], [1, 1], [0, 1]], depth: 0.5 }), 0.5], // biome-ignore format: an outline reads as one row
  mirrored: [place(box({ size: [1, 1, 1], bevel: 0 }), { scale: [-1, 1, 1] }), 1],
};

/** Positive only when the faces look outward. */
function volume({ positions, indices }: Mesh): number {
  const at = (i: number) => positions.slice(indices[i] * 3, indices[i] * 3 + 3);
  // Each triangle adds a · (b × c), six times the signed volume of its tetrahedron with the
  // origin; the plain box sums to 36, hence 6.
  let six = 0;
  for (let i = 0; i < indices.length; i += 3) {
    const [[ax, ay, az], [bx, by, bz], [cx, cy, cz]] = [at(i), at(i + 1), at(i + 2)];
    six += ax * (by * cz - bz * cy) + ay * (bz * cx - bx * cz) + az * (bx * cy - by * cx);
  }
  return six / 6;
}

describe("shapes", () => {
  it.each(Object.entries(shapes))("%s is closed, looks outward and has its size", (_, [mesh, expected]) => {
    // One digit allows a difference below 0.05, enough to tell the soft box's 5.87 from a plain 6.
    expect(volume(mesh)).toBeCloseTo(expected, 1);
  });

  it("gives the same file every time", async () => {
    // Builds everything anew on each call, so randomness in the shapes would show too, not just in
    // the writer.
    const make = () =>
      writeGlb({
        nodes: [
          {
            name: "Stone",
            mesh: paintLight(
              merge(blob({ size: [1, 1, 1], lumps: 0.2 }), box({ size: [1, 1, 1], colour: palette.Stone })),
            ),
            extras: { solid: true },
          },
        ],
        clips: [
          {
            name: "Stone|idle",
            tracks: [{ node: "Stone", path: "translation", times: [0, 1], values: [0, 0, 0, 0, 1, 0] }],
            extras: { wrapMode: 2 },
          },
        ],
      });
    expect(Buffer.from(await make()).equals(Buffer.from(await make()))).toBe(true);
  });
});
