// The ground of a stage: its map, sky, music and particles, and the point where the player starts.

import { type Object3D, Vector3 } from "three";
import type { RetryOptions } from "../../../core/assets/load-retry";
import { loadOptionalTable } from "../../../core/assets/load-table";
import { listOr, ownValue, recordOr } from "../../../core/read";
import { loadSceneScript } from "../../../script/loading";
import { CollisionWorld } from "../../../world/collision/collision";
import type { RenderEngine } from "../../../world/engine/engine";
import type { Lifetime } from "../../../world/engine/lifetime";
import { attachSceneEffects, type SceneTrackSpec } from "../../../world/fx/scene-effects";
import { applyMapSky, loadMapSky, type MapSky } from "../../../world/graphics/sky";
import { isMesh } from "../../../world/scene/node-kinds";
import { findNode, nodeName } from "../../../world/scene/node-names";
import { type LoadedScene, loadMap } from "../../../world/scene/scene";
import { keepStill } from "../../../world/scene/still-nodes";
import { audioPlayer } from "../../../world/sound/audio";
import { soundDirector } from "../../../world/sound/sound-director";
import { yawOf } from "../../../world/space";
import type { Stage } from "../views";

export type StageNames = Pick<Stage, "index" | "scene" | "mapName">;

export interface StageFiles extends StageNames {
  readonly map: LoadedScene;
  readonly sky: MapSky;
  readonly emitters: readonly SceneTrackSpec[];
}

/** What only a map's makers should see. */
const markerName = /^(StartPoint\d+|SpawnPoint\d+|BorderLine|ColisionCircle)$/;
const noStart = new Vector3(0, 55, 0);

export async function loadStageFiles(
  assets: string,
  names: StageNames,
  options?: RetryOptions,
): Promise<StageFiles> {
  const [map, scenes, sky] = await Promise.all([
    loadMap(assets, names.mapName, options).then(keepStill),
    loadOptionalTable("effects/scenes.json", recordOr, assets),
    loadMapSky(assets, names.mapName),
    // It starts later, and mustn't be late then.
    loadSceneScript(assets, names.scene),
  ]);
  return { ...names, map, sky, emitters: listOr(ownValue(scenes, names.scene)) as SceneTrackSpec[] };
}

export interface StagePlace {
  readonly engine: RenderEngine;
  readonly assets: string;
  readonly life: Lifetime;
  /** The number of the own start point. */
  readonly slot: number;
  /** How many of the party share it with him, and come before him. */
  readonly before: number;
}

export function layStage(files: StageFiles, { engine, assets, life, slot, before }: StagePlace): Stage {
  const { index, scene, mapName, map } = files;
  life.add(() => map.dispose());
  applyMapSky(engine, files.sky);
  audioPlayer.music(mapName);
  soundDirector.setMap(mapName);
  engine.scene.add(map.root);
  const emitters = attachSceneEffects(assets, map.root, engine.camera, files.emitters);
  hideMarkers(map.root);
  const nav = new CollisionWorld(map.root);
  const { start, camYaw } = findStart(map.root, slot);
  start.y = nav.standAt(start.x, start.y, start.z);
  stepAside(nav, start, camYaw, before);
  return { index, scene, mapName, map, nav, emitters, start, camYaw, life };
}

/** Metres between two who arrive together. */
const apart = 1.2;
const steps = 4;

/** Three stand side by side, the next ones behind them; nobody further than the ground and the walls let him. */
function stepAside(nav: CollisionWorld, start: Vector3, camYaw: number, before: number): void {
  const side = [0, apart, -apart][before % 3] ?? 0;
  const back = Math.floor(before / 3) * apart;
  const [sin, cos] = [Math.sin(camYaw), Math.cos(camYaw)];
  const step = new Vector3(side * cos + back * sin, 0, back * cos - side * sin).divideScalar(steps);
  for (let i = 0; i < steps && before > 0; i++) nav.move(start, step);
}

function hideMarkers(root: Object3D): void {
  root.traverse((node) => {
    if (!markerName.test(nodeName(node))) return;
    node.traverse((part) => {
      if (isMesh(part)) part.visible = false;
    });
  });
}

function findStart(root: Object3D, slot: number): { start: Vector3; camYaw: number } {
  const node = findNode(root, `StartPoint${slot}`) ?? findNode(root, "StartPoint1");
  if (!node) return { start: noStart.clone(), camYaw: 0 };
  const start = node.getWorldPosition(new Vector3());
  const eye = findNode(node, "StartCamera1")?.getWorldPosition(new Vector3());
  return { start, camYaw: eye ? yawOf(eye.x - start.x, eye.z - start.z) : 0 };
}
