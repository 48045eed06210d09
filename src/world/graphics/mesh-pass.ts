// Looks over the meshes of the scene now and then: who casts and takes shadows, and how characters stand out from the
// fog and the night. Only new meshes are touched, and all of them after a change of settings or of the light.
import {
  AdditiveBlending,
  Color,
  type Material,
  type Mesh,
  type MeshLambertMaterial,
  type Scene,
} from "three";
import { Settings } from "../../core/settings";
import { isMesh, isSkinned } from "../node-kinds";
import { materialsOf } from "../scene";
import type { ShadowMode } from "./shadows";

const nightGlow = 0.85;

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
  if (materials.some(isLight)) {
    mesh.castShadow = mesh.receiveShadow = false;
    return;
  }
  const isCharacter = isSkinned(mesh);
  mesh.castShadow = shadows === "All" || (isCharacter && shadows === "Characters");
  mesh.receiveShadow = !isCharacter && shadows !== "off";
  if (isCharacter) for (const material of materials) lightCharacter(material as MeshLambertMaterial, glow);
}

/** Characters glow with their own colours at night. */
function lightCharacter(material: MeshLambertMaterial, glow: number): void {
  const { emissive, map } = material;
  if (emissive instanceof Color && map) {
    if (glow > 0 && material.emissiveMap !== map) {
      material.emissiveMap = map;
      material.needsUpdate = true;
    }
    emissive.setScalar(glow);
  }
  if (material.fog === Settings.charFog) return;
  material.fog = Settings.charFog;
  material.needsUpdate = true;
}
