// Turns the materials of map and model files into the game's own, by the shader names that the files carry.
import {
  AdditiveBlending,
  Color,
  CustomBlending,
  DoubleSide,
  type Material,
  type Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  type MeshStandardMaterial,
  NoColorSpace,
  OneFactor,
  OneMinusSrcColorFactor,
  RepeatWrapping,
  SRGBColorSpace,
  type Texture,
} from "three";
import { RetryableError } from "../../core/assets/load-retry";
import { listOr, numberOr, recordOr, textOr } from "../../core/read";
import { Settings } from "../../core/settings";
import { isSkinned } from "./node-kinds";

/** Source material to converted one, so that meshes that shared a material go on sharing it. */
export type MaterialCache = Map<Material, Material>;

export function convertSceneMaterial(material: Material, cache: MaterialCache): Material;
export function convertSceneMaterial(material: null | undefined, cache: MaterialCache): null;
export function convertSceneMaterial(
  material: Material | null | undefined,
  cache: MaterialCache,
): Material | null {
  if (!material) return null;
  let converted = cache.get(material);
  if (!converted) {
    converted = convert(material as MeshStandardMaterial);
    cache.set(material, converted);
  }
  return converted;
}

/** Gives a mesh the game's own materials in place of its file's. */
export function convertMesh(mesh: Mesh, cache: MaterialCache): void {
  const own = (material: Material): Material => forMesh(mesh, convertSceneMaterial(material, cache), cache);
  mesh.material = Array.isArray(mesh.material) ? mesh.material.map(own) : own(mesh.material);
}

/**
 * Characters have a fog of their own, so a mesh with bones gets a twin of the material that plain meshes may share.
 * Drawn with the others' fog at first, it would need a program for those frames.
 */
export function forMesh(mesh: Mesh, material: Material, twins: MaterialCache): Material {
  if (!isSkinned(mesh) || !(material instanceof MeshLambertMaterial) || material.transparent) return material;
  const twin = twins.get(material) ?? Object.assign(material.clone(), { fog: Settings.charFog });
  twins.set(material, twin);
  return twin;
}

function convert(source: MeshStandardMaterial): Material {
  const shader = textOr(source.userData["shader"]);
  if (shader.startsWith("Particle")) return particleMaterial(source, shader);
  const { name, map, color, transparent, opacity, alphaTest, side, depthWrite, vertexColors } = source;
  const material = new MeshLambertMaterial({
    name,
    map,
    color,
    transparent,
    opacity,
    alphaTest,
    side,
    depthWrite,
    vertexColors,
  });
  if (shader.startsWith("AlphaTest-")) {
    material.alphaTest = 0.5;
  } else if (shader === "TreeSoftOcclusionLeaves" || shader === "Flower") {
    material.alphaTest = 0.3;
    material.side = DoubleSide;
  } else if (shader.startsWith("Additive")) {
    material.transparent = true;
    material.depthWrite = false;
    material.blending = AdditiveBlending;
  } else if (
    shader.startsWith("Alpha-") ||
    shader.startsWith("Transparent") ||
    shader.includes("Water") ||
    shader === "Ocean" ||
    shader === "Phoenix"
  ) {
    material.transparent = true;
    material.depthWrite = false;
  }
  return material;
}

function particleMaterial({ name, map, userData }: MeshStandardMaterial, shader: string): Material {
  const material = new MeshBasicMaterial({
    name,
    map,
    transparent: true,
    depthWrite: false,
    fog: false,
    side: DoubleSide,
    // Light adds up in any order; backs drawn before fronts would cost a second pass.
    forceSinglePass: true,
  });
  if (shader === "Particle AddSmooth") {
    material.premultipliedAlpha = true;
    material.blending = CustomBlending;
    material.blendSrc = OneFactor;
    material.blendDst = OneMinusSrcColorFactor;
    return material;
  }
  const tint = listOr(userData["tint"]);
  const [r, g, b, a] = [0, 1, 2, 3].map((part) => 2 * numberOr(tint[part], 0.5));
  material.color = new Color(r, g, b);
  material.opacity = Math.min(1, a);
  material.blending = AdditiveBlending;
  return material;
}

/** What the terrain material needs of a file's parser. */
export interface TextureSource {
  getDependency(kind: "texture", index: number): Promise<Texture | null>;
}

const layerCount = 4;
/** Keeps the ground sharp far away, where it is seen at a low angle. */
export const groundAnisotropy = 8;

/** The ground of a terrain: up to four textures in tiles, weighed by the channels of an alphamap over the whole. */
export async function terrainSplatMaterial(parser: TextureSource, terrain: unknown): Promise<Material> {
  const { layers, alphamaps, size } = recordOr(terrain);
  const rows = listOr(layers).slice(0, layerCount).map(recordOr);
  const load = async (index: unknown): Promise<Texture> => {
    const texture = await parser.getDependency("texture", numberOr(index));
    // The parser says nothing of a picture that it couldn't read. Worded so, the map is loaded again.
    if (!texture) throw new RetryableError(`image of terrain texture ${index} missing`);
    return texture;
  };
  const [weights, ...textures] = await Promise.all([
    load(listOr(alphamaps)[0]),
    ...rows.map((layer) => load(layer["texture"])),
  ]);
  weights.colorSpace = NoColorSpace;
  for (const texture of textures) {
    texture.colorSpace = SRGBColorSpace;
    texture.wrapS = texture.wrapT = RepeatWrapping;
    texture.anisotropy = groundAnisotropy;
  }
  const width = numberOr(listOr(size)[0], 1);
  const repeats = Array.from({ length: layerCount }, (_, i) => {
    const tile = listOr((rows[i] ?? rows[0])?.["tile"])[0];
    return width / (numberOr(tile, 1) || 1);
  });
  const layerMaps = Array.from({ length: layerCount }, (_, i) => textures[i] ?? textures[0]);

  const material = new MeshLambertMaterial({ map: weights });
  material.userData["textures"] = textures;
  material.onBeforeCompile = (shader) => {
    layerMaps.forEach((texture, i) => {
      shader.uniforms[`layer${i}`] = { value: texture };
    });
    shader.uniforms["repeats"] = { value: repeats };
    shader.fragmentShader = shader.fragmentShader
      .replace("#include <map_pars_fragment>", `#include <map_pars_fragment>\n${splatUniforms}`)
      .replace("#include <map_fragment>", splatColour);
  };
  return material;
}

const splatUniforms = `
uniform sampler2D layer0, layer1, layer2, layer3;
uniform float repeats[4];

// Most places show one layer, and looking up the others as well would take a third of the time of a frame where the
// processor draws.
vec3 layerColour(sampler2D layer, vec2 at, float weight) {
  vec3 colour = vec3(0.0);
  if (weight > 0.004) colour = texture2D(layer, at).rgb * weight;
  return colour;
}`;

const splatColour = `
vec4 weights = texture2D(map, vMapUv);
diffuseColor.rgb *=
  layerColour(layer0, vMapUv * repeats[0], weights.r) +
  layerColour(layer1, vMapUv * repeats[1], weights.g) +
  layerColour(layer2, vMapUv * repeats[2], weights.b) +
  layerColour(layer3, vMapUv * repeats[3], weights.a);`;
