// The stone look: a material's twin that draws a stone picture, less the colour that the body would have had.
import { type Material, MeshLambertMaterial, NormalBlending, type Texture } from "three";
import { effectTexture } from "../../world/fx/materials";

export const stoneTexture = (assets: string): Texture | null => effectTexture(assets, "petrify_texture");

// The difference is taken between the colours as a screen shows them.
const stoneColour = `
vec3 litColour = pow(clamp(gl_FragColor.rgb, 0.0, 1.0), vec3(1.0 / 2.2));
vec3 stoneColour = pow(texture2D(stoneMap, vMapUv).rgb, vec3(1.0 / 2.2));
gl_FragColor.rgb = pow(clamp(stoneColour - litColour, 0.0, 1.0), vec3(2.2));`;

function canTurnToStone(material: Material): material is MeshLambertMaterial {
  if (!(material instanceof MeshLambertMaterial)) return false;
  const shader: unknown = material.userData["shader"] ?? "Normal-Diffuse";
  return (
    !material.transparent &&
    material.blending === NormalBlending &&
    !!material.map &&
    shader === "Normal-Diffuse"
  );
}

const twins = new WeakMap<Material, MeshLambertMaterial>();

function makeTwin(source: MeshLambertMaterial, stone: Texture | null): MeshLambertMaterial {
  const { map, side, alphaTest, fog, vertexColors } = source;
  const twin = new MeshLambertMaterial({ map, side, alphaTest, fog, vertexColors });
  // Shared, so that a tint and the flash of a hit show through.
  twin.color = source.color;
  twin.emissive = source.emissive;
  twin.userData["statusLook"] = true;
  twin.customProgramCacheKey = () => "fx-petrify";
  twin.onBeforeCompile = (shader) => {
    shader.uniforms["stoneMap"] = { value: stone };
    shader.fragmentShader = shader.fragmentShader
      .replace("#include <map_pars_fragment>", "#include <map_pars_fragment>\nuniform sampler2D stoneMap;")
      .replace("#include <opaque_fragment>", `#include <opaque_fragment>\n${stoneColour}`);
  };
  source.addEventListener("dispose", () => twin.dispose());
  twins.set(source, twin);
  return twin;
}

/** The stone twin of a plain, painted material; any other is given back as it is. */
export const petrifyMaterial = (material: Material, stone: Texture | null): Material =>
  canTurnToStone(material) ? (twins.get(material) ?? makeTwin(material, stone)) : material;
