// Where water meets land: wet sand round it, a line of foam, and colours that tell how deep it is.
import { emptyMesh, type Mesh, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import type { Patch } from "./landscape";
import { type Shape, smooth } from "./plan";

const deep = mix(palette.Water, palette.Pine, 0.12);
const shallow = mix(palette.Water, palette.Sky, 0.55);
const foam = mix(palette.Snow, palette.Sky, 0.12);

/** The colour of a surface so many metres from its bank, for a mesh that is fine enough there. Still water has no foam. */
export const waterAt = (away: number, rim = foam): Colour =>
  mix(mix(rim, shallow, smooth(0.1, 0.5, away)), deep, smooth(0.5, 3.2, away));

/** A bank of wet sand round a water, and its bed. */
export const bankOf = (water: Shape, wide = 1, sand: Colour = palette.Sand): Patch[] => [
  { shape: (x, z) => water(x, z) - wide, colour: mix(sand, palette.Bark, 0.2), play: 0.2 },
  {
    shape: (x, z) => water(x, z) - 0.1,
    colour: mix(mix(sand, palette.Water, 0.5), palette.Pine, 0.2),
    play: 0.2,
  },
];

/**
 * An unseen wall along a line of places, each with the height of the wall there: whoever comes from the line's left is
 * kept out of the deep, whoever got in gets out.
 */
export function edgeOfDeep(line: readonly Vec3[], bed: number): Mesh {
  const wall = emptyMesh();
  for (const [i, [x, z, top]] of line.entries()) {
    wall.positions.push(x, bed, -z, x, top, -z);
    const a = i * 2;
    if (i > 0) wall.indices.push(a - 2, a - 1, a, a - 1, a + 1, a);
  }
  return wall;
}

/** The surface of a pond round its middle, whose bank is so far away in each direction (radians from the north). */
export function pondSurface(bankAt: (angle: number) => number, pieces = 22, rim?: Colour): Mesh {
  const mesh = emptyMesh();
  const add = (x: number, z: number, away: number): void => {
    mesh.positions.push(x, 0, -z);
    mesh.normals.push(0, 1, 0);
    mesh.colours.push(...waterAt(away, rim));
  };
  add(0, 0, Math.min(bankAt(0), bankAt(Math.PI / 2)));
  const steps = [2.2, 0.5, 0];
  for (let i = 0; i < pieces; i++) {
    const angle = (i / pieces) * Math.PI * 2;
    // A bank is never quite even.
    const bank = bankAt(angle) + Math.sin(i * 2.4) * 0.14;
    for (const away of steps) {
      const radius = Math.max(bank - away, bank * (0.75 - away * 0.15));
      add(Math.sin(angle) * radius, Math.cos(angle) * radius, away);
    }
    const [a, b] = [1 + i * 3, 1 + ((i + 1) % pieces) * 3];
    mesh.indices.push(0, b, a);
    for (const k of [0, 1]) mesh.indices.push(a + k, b + k, a + k + 1, a + k + 1, b + k, b + k + 1);
  }
  return mesh;
}
