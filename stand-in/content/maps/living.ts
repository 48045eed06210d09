// Makes a character of a painted figure. The page gives a shadow, and a glow at night, only to what has a skeleton and a texture.
import type { GlbMaterial, GlbNode } from "../kit/glb";
import type { Mesh } from "../kit/mesh";
import { packed } from "./builder";

/** The figure's body, all on one bone. */
export function livingBody(name: string, mesh: Mesh, material: GlbMaterial): GlbNode {
  const vertices = Array.from({ length: mesh.positions.length / 3 });
  const bone = `${name}_bone`;
  return {
    name: `${name}_body`,
    ...packed(mesh),
    material,
    skin: { joints: [bone] },
    binding: {
      joints: vertices.flatMap(() => [0, 0, 0, 0]),
      weights: vertices.flatMap(() => [1, 0, 0, 0]),
    },
    children: [{ name: bone }],
  };
}
