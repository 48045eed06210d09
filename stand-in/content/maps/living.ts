// Makes a character of a painted figure. The page gives a shadow, and a glow at night, only to what has a skeleton and a texture.
import sharp from "sharp";
import type { GlbMaterial, GlbNode } from "../kit/glb";
import type { Mesh } from "../kit/mesh";
import { packed } from "./builder";

/** Steps of red, green and blue in the chart of all colours that the figures share. */
const steps = 32;
const wide = 256;
const high = steps ** 3 / wide;

function paintChart(): Promise<Uint8Array> {
  const pixels = Uint8Array.from({ length: steps ** 3 * 3 }, (_, i) => {
    const step = Math.floor(Math.floor(i / 3) / steps ** (i % 3)) % steps;
    return Math.round((step / (steps - 1)) * 255);
  });
  return sharp(pixels, { raw: { width: wide, height: high, channels: 3 } })
    .webp({ lossless: true })
    .toBuffer();
}

const charted: GlbMaterial = { name: "People", texture: { name: "colours", image: await paintChart() } };

/** Where the chart has a colour. */
function placeOnChart(colour: readonly number[]): number[] {
  const texel = colour.reduce((sum, part, k) => sum + Math.round(part * (steps - 1)) * steps ** k, 0);
  return [((texel % wide) + 0.5) / wide, (Math.floor(texel / wide) + 0.5) / high];
}

/** The figure's body, all on one bone. Each of its triangles must be of one colour. */
export function livingBody(name: string, mesh: Mesh): GlbNode {
  const colours = Array.from({ length: mesh.colours.length / 3 }, (_, i) =>
    mesh.colours.slice(i * 3, i * 3 + 3),
  );
  const bone = `${name}_bone`;
  return {
    name: `${name}_body`,
    ...packed({ ...mesh, colours: [], uvs: colours.flatMap(placeOnChart) }),
    material: charted,
    skin: { joints: [bone] },
    binding: { joints: colours.flatMap(() => [0, 0, 0, 0]), weights: colours.flatMap(() => [1, 0, 0, 0]) },
    children: [{ name: bone }],
  };
}
