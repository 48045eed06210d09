// One mesh without size for each shader program that may be wanted at any moment, in a town or in a mission. Linking
// them behind a loading screen spares play its stalls; and as they are never freed, neither are their programs.
import {
  Bone,
  BufferAttribute,
  BufferGeometry,
  Line,
  LineBasicMaterial,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshDepthMaterial,
  MeshLambertMaterial,
  type MeshLambertMaterialParameters,
  type Object3D,
  Skeleton,
  SkinnedMesh,
  Sprite,
  SpriteMaterial,
  Texture,
} from "three";
import { Settings } from "../../core/settings";
import { effectMaterial } from "../fx/materials";
import { colourPassMaterial } from "./colour-pass";

const numbers = (size: number): BufferAttribute => new BufferAttribute(new Float32Array(3 * size), size);

// Models have normals, and the particles' strips have colours that fade.
const bare = new BufferGeometry().setAttribute("position", numbers(3));
const strip = bare.clone().setAttribute("color", numbers(4));
const model = bare.clone().setAttribute("normal", numbers(3)).setAttribute("color", numbers(3));
const skin = model.clone().setAttribute("skinIndex", numbers(4)).setAttribute("skinWeight", numbers(4));
const skeleton = new Skeleton([new Bone()]);

export const anyPicture = new Texture();

function withShadow(mesh: Mesh): Mesh {
  // The renderer's own material for shadows goes on with the program of the mesh before, unless that can't be done.
  if (!(mesh.material as Material).transparent) mesh.customDepthMaterial = new MeshDepthMaterial();
  mesh.castShadow = mesh.customDepthMaterial !== undefined;
  return mesh;
}

export const modelSwatch = (material: Material): Mesh => withShadow(new Mesh(model, material));

export const litSwatch = (look: MeshLambertMaterialParameters): Mesh =>
  modelSwatch(new MeshLambertMaterial(look));

/** The material of a body with bones. */
export const bodyMaterial = (look: MeshLambertMaterialParameters): MeshLambertMaterial =>
  new MeshLambertMaterial({ ...look, fog: Settings.charFog });

export function bodySwatch(material: Material): Mesh {
  const mesh = new SkinnedMesh(skin, material);
  mesh.bind(skeleton, mesh.matrixWorld);
  return withShadow(mesh);
}

/** Only the shader's name decides about the program, not how its colours are mixed with what lies behind. */
export function effectSwatch(
  shader: string,
  shape: "strip" | "model",
  pictured: boolean,
  coloured = true,
): Mesh {
  const material = effectMaterial("", { shader }, coloured) as MeshBasicMaterial;
  material.map = pictured ? anyPicture : null;
  return new Mesh(shape === "strip" ? strip : model, material);
}

/** Other players with their gear, pets and mounts, the effects of items, and anglers. */
export const townSwatches = (): Object3D[] => [
  bodySwatch(bodyMaterial({ map: anyPicture })),
  litSwatch({ vertexColors: true }),
  litSwatch({}),
  effectSwatch("Particle Add", "strip", true),
  effectSwatch("Particle AddSmooth", "strip", true),
  effectSwatch("Particle Add", "model", true, false),
  modelSwatch(new MeshBasicMaterial({ transparent: true })),
  new Sprite(new SpriteMaterial({ map: anyPicture })),
  new Line(bare, new LineBasicMaterial({ transparent: true })),
  new Mesh(bare, colourPassMaterial()),
];
