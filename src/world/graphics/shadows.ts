// The sun's shadows: who casts them, and how finely they are drawn, by the graphics quality.
import { type OrthographicCamera, type Scene, ShaderChunk, Vector3 } from "three";
import { Settings } from "../../core/settings";
import type { RenderEngine } from "../engine/engine";
import { isMesh } from "../scene/node-kinds";
import { materialsOf } from "../scene/scene";
import { qualityLevel } from "./quality";

export type ShadowMode = "off" | "Characters" | "All";

const shadowModeByLevel: readonly ShadowMode[] = ["off", "off", "off", "Characters", "Characters", "All"];
const shadowMapSizeByLevel = [0, 0, 0, 1024, 2048, 2048] as const;

/** Shadows reach this far around what the sun lights, in metres. */
const reach = 32;
const nearest = 1;
const farthest = 220;

// Shadows fade towards the edges of their map: walking on, one would see them start and end otherwise.
const wholeShadow = "return mix( 1.0, shadow, shadowIntensity );";
const fadingShadow = `
  vec2 toEdge = abs( shadowCoord.xy - 0.5 );
  return mix( 1.0, shadow, shadowIntensity * smoothstep( 0.5, 0.4, max( toEdge.x, toEdge.y ) ) );`;
if (!ShaderChunk.shadowmap_pars_fragment.includes(wholeShadow))
  throw new Error("the shadow shader has changed");
ShaderChunk.shadowmap_pars_fragment = ShaderChunk.shadowmap_pars_fragment.replace(wholeShadow, fadingShadow);

export class Shadows {
  mode: ShadowMode = "off";
  private mapSize = 0;

  constructor(private readonly engine: RenderEngine) {}

  /** Takes what the settings say. */
  apply(): void {
    const mode = wantedShadows();
    const mapSize = mode === "off" ? 0 : (shadowMapSizeByLevel[qualityLevel()] ?? 0);
    if (mode === this.mode && mapSize === this.mapSize) return;
    this.mode = mode;
    this.mapSize = mapSize;
    const { renderer, sun, scene } = this.engine;
    renderer.shadowMap.enabled = sun.castShadow = mode !== "off";
    const { shadow } = sun;
    shadow.map?.dispose();
    shadow.map = null;
    if (sun.castShadow) {
      shadow.mapSize.set(mapSize, mapSize);
      shadow.camera.near = nearest;
      shadow.camera.far = farthest;
      layBox(shadow.camera, 0, 0);
      shadow.bias = -0.0006;
      shadow.normalBias = 0.04;
    }
    compileAnew(scene);
  }

  /** Keeps the shadows around a point that moves, such as the player. */
  follow(point: Vector3): void {
    if (this.mode === "off") return;
    this.engine.lightAround(point);
    // The map moves by whole points only: edges of shadows would flicker along the way otherwise.
    const { shadow, position } = this.engine.sun;
    toSun.subVectors(position, point).normalize();
    right.crossVectors(upward, toSun).normalize();
    up.crossVectors(toSun, right);
    const step = (2 * reach) / this.mapSize;
    layBox(shadow.camera, toWhole(point.dot(right), step), toWhole(point.dot(up), step));
  }
}

const upward = new Vector3(0, 1, 0);
const toSun = new Vector3();
const right = new Vector3();
const up = new Vector3();

/** What is missing to the nearest whole number of steps. */
const toWhole = (way: number, step: number): number => Math.round(way / step) * step - way;

const wantedShadows = (): ShadowMode =>
  Settings.lowPower ? "off" : (shadowModeByLevel[qualityLevel()] ?? "off");

/** What the shadow map covers, moved a little to the right and up. */
function layBox(camera: OrthographicCamera, right: number, up: number): void {
  camera.left = right - reach;
  camera.right = right + reach;
  camera.bottom = up - reach;
  camera.top = up + reach;
  camera.updateProjectionMatrix();
}

/** Whether there are shadows is part of every material's program. */
function compileAnew(scene: Scene): void {
  scene.traverse((node) => {
    if (isMesh(node)) for (const material of materialsOf(node)) material.needsUpdate = true;
  });
}
