// Looks over the meshes of the scene now and then: who casts and takes shadows, how sharp the ground is, and how
// characters stand out from the fog and the night. Only new meshes are touched, and all of them after a change of
// settings or of the light.
import {
  AdditiveBlending,
  Color,
  type Material,
  type Mesh,
  type MeshLambertMaterial,
  type Scene,
  type Texture,
} from "three";
import { Settings } from "../../core/settings";
import { isMesh, isSkinned } from "../scene/node-kinds";
import { materialsOf } from "../scene/scene";
import { groundAnisotropy } from "../scene/scene-materials";
import { qualityLevel } from "./quality";
import type { ShadowMode } from "./shadows";

const nightGlow = 0.85;
/** At the lowest quality. Where the processor draws, a sharp ground takes a quarter of the time of a frame. */
const cheapAnisotropy = 2;

/** Light and smoke have no shadow. */
const isLight = ({ transparent, blending, depthWrite }: Material): boolean =>
  transparent && (blending === AdditiveBlending || !depthWrite);

export class MeshPass {
  private generation = 0;
  private readonly treated = new WeakMap<Mesh, number>();

  /** Has every mesh treated again. */
  renew(): void {
    this.generation += 1;
  }

  run(scene: Scene, shadows: ShadowMode, day: number): void {
    const glow = Settings.sceneLight ? 0 : nightGlow * (1 - day);
    scene.traverse((node) => {
      if (!isMesh(node) || this.treated.get(node) === this.generation) return;
      this.treated.set(node, this.generation);
      treat(node, shadows, glow);
    });
  }
}

function treat(mesh: Mesh, shadows: ShadowMode, glow: number): void {
  const materials = materialsOf(mesh);
  for (const { userData } of materials) if (userData["textures"]) sharpenGround(userData["textures"]);
  if (materials.some(isLight)) {
    mesh.castShadow = mesh.receiveShadow = false;
    return;
  }
  const isCharacter = isSkinned(mesh);
  mesh.castShadow = shadows === "All" || (isCharacter && shadows === "Characters");
  mesh.receiveShadow = !isCharacter && shadows !== "off";
  if (isCharacter) for (const material of materials) lightCharacter(material as MeshLambertMaterial, glow);
}

function sharpenGround(layers: readonly Texture[]): void {
  const anisotropy = qualityLevel() === 0 ? cheapAnisotropy : groundAnisotropy;
  for (const layer of layers) {
    if (layer.anisotropy === anisotropy) continue;
    layer.anisotropy = anisotropy;
    layer.needsUpdate = true;
  }
}

/** Characters glow with their own colours at night. */
function lightCharacter(material: MeshLambertMaterial, glow: number): void {
  const { emissive, map } = material;
  if (emissive instanceof Color && map) {
    // By day it goes again, or each look of a status would need a second program.
    const glowing = glow > 0 ? map : null;
    if (material.emissiveMap !== glowing) {
      material.emissiveMap = glowing;
      material.needsUpdate = true;
    }
    if (!material.userData["keepsGlow"]) emissive.setScalar(glow);
  }
  if (material.fog === Settings.charFog) return;
  material.fog = Settings.charFog;
  material.needsUpdate = true;
}
