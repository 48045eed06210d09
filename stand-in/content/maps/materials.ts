// The few materials that maps share beside plain paint: water, light and thin leaves.
import sharp from "sharp";
import type { GlbMaterial, GlbTexture } from "../kit/glb";
import { emptyMesh, type Mesh, type Vec3 } from "../kit/mesh";
import { palette } from "../kit/palette";
import { brushRepeats } from "./landscape";
import { brushTile } from "./tiles";

export const water: GlbMaterial = {
  name: "Water",
  alpha: "BLEND",
  opacity: 0.72,
  extras: { shader: "Water" },
};

/** Hills, woods and roads that nobody gets near. */
export const distance: GlbMaterial = { name: "Woods" };

/** Painted ground under the strokes of a brush. */
export const makeGround = async (): Promise<GlbMaterial> => ({
  name: "Ground",
  texture: { ...(await brushTile()), steps: true, repeats: brushRepeats },
});

/** Nobody bumps into a mesh of this name. */
export const grass: GlbMaterial = { name: "Grass" };

/** Thin and bright from both sides: its meshes have their triangles twice. */
export const paper: GlbMaterial = { name: "Paper" };

/** Painted on both sides: leaves, washing on a line. */
export const leaves: GlbMaterial = { name: "Leaves", doubleSided: true };

/** Light that brightens what is dark and leaves alone what is bright: by day one hardly sees it. */
export async function makeGlow(): Promise<GlbMaterial> {
  const size = 64;
  const pixels = Buffer.alloc(size * size * 4);
  for (let j = 0; j < size; j++) {
    for (let i = 0; i < size; i++) {
      const [u, v] = [((i + 0.5) / size) * 2 - 1, ((j + 0.5) / size) * 2 - 1];
      const light = Math.max(0, 1 - Math.hypot(u, v)) ** 1.7;
      pixels.set([255, 196, 110, Math.round(light * 150)], (j * size + i) * 4);
    }
  }
  const image = await sharp(pixels, { raw: { width: size, height: size, channels: 4 } })
    .webp({ quality: 90 })
    .toBuffer();
  const texture: GlbTexture = { name: "glow", image };
  return {
    name: "Glow",
    texture,
    alpha: "BLEND",
    doubleSided: true,
    extras: { shader: "Particle AddSmooth" },
  };
}

/** A flat card with the whole picture on it: middle, and half its width and height as directions. */
export function card(
  at: Vec3,
  right: Vec3,
  up: Vec3,
  uv: readonly [number, number, number, number] = [0, 0, 1, 1],
): Mesh {
  const mesh = emptyMesh();
  const corner = (a: number, b: number) => {
    mesh.positions.push(...[0, 1, 2].map((k) => (at[k] ?? 0) + (right[k] ?? 0) * a + (up[k] ?? 0) * b));
    mesh.normals.push(0, 1, 0);
    mesh.colours.push(...palette.Snow.map(() => 1));
    mesh.uvs.push(a < 0 ? uv[0] : uv[2], b < 0 ? uv[3] : uv[1]);
  };
  corner(-1, -1);
  corner(1, -1);
  corner(1, 1);
  corner(-1, 1);
  mesh.indices.push(0, 1, 2, 0, 2, 3);
  return mesh;
}
