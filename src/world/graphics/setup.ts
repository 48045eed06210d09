// Turns the player's graphics settings and the quality level into what the renderer draws: sharpness, colours,
// shadows, the glow of characters at night, and how many other players are seen.
import { AdditiveBlending, Color, type Material, type Mesh, type MeshLambertMaterial } from "three";
import { pageClock } from "../../core/clock";
import { addOnVisible, onSettingsChange, Settings } from "../../core/settings";
import type { RenderEngine } from "../engine";
import { applyAccessoryVisibility } from "../heroes";
import { isMesh, isSkinned } from "../node-kinds";
import type { PetFollower } from "../pets";
import type { PlayerController } from "../player/controller";
import type { RemotePlayer } from "../remote-player";
import type { RemotePlayers } from "../remotes";
import { colourFilters } from "./colour-filters";
import { DayNight } from "./day-night";
import { autoQualityLevel, onQualityLevel, qualityLevel } from "./quality";
import { installQualityTuner } from "./quality-tuner";

type ShadowMode = "off" | "characters" | "all";

interface Level {
  /** Drawn pixels for each of the display's, along a side, when the page picks the level. */
  readonly scale: number;
  readonly shadows: ShadowMode;
  readonly mapSize: number;
}

const levels: readonly Level[] = [
  { scale: 0.5, shadows: "off", mapSize: 0 },
  { scale: 0.6, shadows: "off", mapSize: 0 },
  { scale: 0.75, shadows: "off", mapSize: 0 },
  { scale: 1, shadows: "characters", mapSize: 1024 },
  { scale: 1.5, shadows: "characters", mapSize: 2048 },
  { scale: 2, shadows: "all", mapSize: 2048 },
];
const noShadows = { shadows: "off", mapSize: 0 } as const;

const lowPowerScale = 0.75;
const lowPowerCrowd = 15;
const sharpest = 2;

/** Shadows reach this far around what the sun lights, in metres. */
const shadowReach = 32;
const nightGlow = 0.85;
const slowBeat = 500;

/** What the set-up needs of the town or the mission that is shown. */
export interface DrawnWorld {
  readonly player: PlayerController;
  readonly remotes: RemotePlayers;
  readonly pet: PetFollower;
}

export class GraphicsSetup {
  readonly daylight: DayNight;
  private shadows: ShadowMode = "off";
  private mapSize = 0;
  /** Meshes that were treated for an older generation are treated again. */
  private generation = 0;
  private readonly treated = new WeakMap<Mesh, number>();
  private beatAt = Number.NEGATIVE_INFINITY;
  private glowsFor = 1;

  constructor(
    private readonly engine: RenderEngine,
    private readonly here: () => DrawnWorld | null,
  ) {
    this.daylight = new DayNight(engine);
    engine.onUpdate(() => this.update());
    onSettingsChange(() => this.applyAll());
    installQualityTuner(engine, () => here() !== null);
    onQualityLevel(() => this.applyAll());
    this.applyAll();
  }

  private applyAll(): void {
    const { renderer, canvas } = this.engine;
    const ratio = Math.min(devicePixelRatio, sharpest) * renderScale();
    if (renderer.getPixelRatio() !== ratio) renderer.setPixelRatio(ratio);
    canvas.style.filter = colourFilters(Settings);
    this.applyShadows();
    this.generation += 1;
  }

  private applyShadows(): void {
    const { shadows, mapSize } = (!Settings.lowPower && levels[qualityLevel()]) || noShadows;
    if (shadows === this.shadows && mapSize === this.mapSize) return;
    this.shadows = shadows;
    this.mapSize = mapSize;
    const { renderer, sun, scene } = this.engine;
    renderer.shadowMap.enabled = sun.castShadow = shadows !== "off";
    if (sun.castShadow) {
      const { shadow } = sun;
      shadow.mapSize.set(mapSize, mapSize);
      shadow.map?.dispose();
      shadow.map = null;
      Object.assign(shadow.camera, {
        left: -shadowReach,
        right: shadowReach,
        top: shadowReach,
        bottom: -shadowReach,
        near: 1,
        far: 220,
      });
      shadow.camera.updateProjectionMatrix();
      shadow.bias = -0.0006;
      shadow.normalBias = 0.04;
    }
    scene.traverse((node) => {
      if (isMesh(node)) for (const material of [node.material].flat()) material.needsUpdate = true;
    });
  }

  private update(): void {
    const world = this.here();
    if (world) {
      const { player, pet } = world;
      this.engine.lightAround(player.pos);
      applyAccessoryVisibility(player.avatar, true);
      if (pet.root) pet.root.visible = addOnVisible("pet", true);
    }
    const now = pageClock.now();
    if (now - this.beatAt < slowBeat) return;
    this.beatAt = now;
    this.treatMeshes();
    if (world) limitCrowd(world);
  }

  private treatMeshes(): void {
    const { day } = this.daylight;
    if (day !== this.glowsFor) this.generation += 1;
    this.glowsFor = day;
    this.engine.scene.traverse((node) => {
      if (!isMesh(node) || this.treated.get(node) === this.generation) return;
      this.treated.set(node, this.generation);
      this.treat(node);
    });
  }

  private treat(mesh: Mesh): void {
    const materials = [mesh.material].flat();
    if (materials.some(isLight)) {
      mesh.castShadow = mesh.receiveShadow = false;
      return;
    }
    const character = isSkinned(mesh);
    mesh.castShadow = this.shadows === "all" || (character && this.shadows === "characters");
    mesh.receiveShadow = !character && this.shadows !== "off";
    if (character) for (const material of materials) this.lightCharacter(material as MeshLambertMaterial);
  }

  /** Characters glow with their own colours at night. */
  private lightCharacter(material: MeshLambertMaterial): void {
    const glow = Settings.sceneLight ? 0 : nightGlow * (1 - this.glowsFor);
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
}

/** The least of what the player wants, what saves power, and what the picked level draws. */
function renderScale(): number {
  const picked = Settings.quality === "auto" ? (levels[autoQualityLevel() ?? -1]?.scale ?? 1) : sharpest;
  return Math.min(Settings.renderScale || 1, Settings.lowPower ? lowPowerScale : sharpest, picked);
}

/** Light and smoke have no shadow. */
const isLight = ({ transparent, blending, depthWrite }: Material): boolean =>
  transparent && (blending === AdditiveBlending || !depthWrite);

/** Shows only the nearest of the other players. */
function limitCrowd({ player, remotes }: DrawnWorld): void {
  const limit = Math.min(Settings.nearby, Settings.lowPower ? lowPowerCrowd : Number.POSITIVE_INFINITY);
  const crowd = [...remotes.byActor.values()].filter(({ avatar }) => avatar);
  const distance = ({ pos }: RemotePlayer): number => pos.distanceToSquared(player.pos);
  if (crowd.length > limit) crowd.sort((a, b) => distance(a) - distance(b));
  crowd.forEach(({ avatar, shown }, place) => {
    const root = avatar?.root;
    const far = place >= limit;
    if (!root || far === (root.userData["farHidden"] ?? false)) return;
    root.userData["farHidden"] = far;
    root.visible = !far && shown !== false;
  });
}
