// One triangle of no area, bound to the first joint: for skins that must exist but that nobody may see.
import type { SkinBinding } from "./glb";
import type { Mesh } from "./mesh";

export const emptyTriangle: Mesh = {
  positions: new Array(9).fill(0),
  normals: [0, 1, 0, 0, 1, 0, 0, 1, 0],
  colours: [],
  uvs: [],
  indices: [0, 1, 2],
};

export const emptyBinding: SkinBinding = {
  joints: new Array(12).fill(0),
  weights: [1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0],
};
