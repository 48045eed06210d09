// One small mesh for each shader program that most effects are drawn with. They are never drawn: linking them behind a
// loading screen spares the first blow its stall, and as they are never freed, neither are their programs.
import {
  BufferAttribute,
  BufferGeometry,
  Mesh,
  type MeshBasicMaterial,
  type Object3D,
  Sprite,
  SpriteMaterial,
  Texture,
} from "three";
import { effectMaterial } from "./materials";

/** A shader's name, whether it has a picture, and whether its vertices have colours. */
// biome-ignore format: one program a line
const kinds = [
  ["Particle Add",       true,  true],
  ["Particle Add",       true,  false],
  ["Particle Add",       false, true],
  ["Particle Add",       false, false],
  ["Particle AddSmooth", true,  true],
] as const;

let swatches: Object3D[] | null = null;

export function effectSwatches(): Object3D[] {
  if (swatches) return swatches;
  const picture = new Texture();
  const geometry = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(new Float32Array(9), 3))
    .setAttribute("color", new BufferAttribute(new Float32Array(12), 4));
  // Models have normals, and the particles' strips have colours.
  const model = geometry.clone().setAttribute("normal", geometry.getAttribute("position"));
  swatches = kinds.map(([shader, pictured, coloured]) => {
    const material = effectMaterial("", { shader }, coloured) as MeshBasicMaterial;
    material.map = pictured ? picture : null;
    return new Mesh(coloured ? geometry : model, material);
  });
  swatches.push(new Sprite(new SpriteMaterial({ map: picture })));
  return swatches;
}
