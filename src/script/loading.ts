// Finds and loads what a scene or a quest is scripted with: its modules and its camera rig.
import type { Quaternion, Vector3 } from "three";
import { loadOptionalTable, loadTableIfThere } from "../core/assets/load-table";
import { config } from "../core/config";
import { isSafeName, numberOr, type Outside, recordOr, textOr } from "../core/read";
import { type LoadedScene, loadSceneFile } from "../world/scene/scene";
import type { ScriptModule } from "./core/classes";
import { loadScript } from "./core/loader";
import {
  type InteractionItem,
  loadPrefabs,
  loadSceneItems,
  type PrefabDefinition,
  readRotation,
  readVector,
} from "./items";

/** Animated nodes for the shots of cut scenes. */
export interface CameraRig {
  /** Where the camera starts: under a node of the rig, in that node's space. */
  readonly camera: {
    readonly parent: string;
    readonly pos: Vector3;
    readonly rot: Quaternion;
    readonly fov: number;
  } | null;
  readonly s: LoadedScene;
}

const warnOf = (kind: string, name: string) => (error: unknown) => console.warn(kind, name, error);

const readIndex = (file: Outside) => new Map(Object.entries(recordOr(file)));

/** Stages of one mission begin with the same letters, and may share one script. */
const missionPrefixLength = 5;

/** The file that an index names for a scene; empty for none. */
export function missionFileOf(index: ReadonlyMap<string, unknown>, scene: string): string {
  if (index.has(scene)) return textOr(index.get(scene));
  const keys = [...index.keys()];
  const alike = keys.filter((key) => key.startsWith(scene.slice(0, missionPrefixLength)));
  const key =
    keys.find((one) => one.toLowerCase() === scene.toLowerCase()) ??
    (alike.length === 1 ? alike[0] : undefined);
  return key === undefined ? "" : textOr(index.get(key));
}

export async function loadMissionScript(base: string, scene: string): Promise<ScriptModule | null> {
  if (!scene) return null;
  const file = missionFileOf(await loadTableIfThere("scripts/missions/index.json", readIndex, base), scene);
  return file
    ? loadScript(base, "missions", file.replace(/\.js$/, ""), warnOf("mission script", scene))
    : null;
}

const loadComponentScript = (base: string, className: string): Promise<ScriptModule | null> =>
  loadScript(base, "components", className, warnOf("component", className));

export const loadQuestScript = (className: string): Promise<ScriptModule | null> =>
  loadScript(config.assetBase, "quests", className, warnOf("quest script", className));

/** The modules of a scene's behaviours, and of those of the prefabs that the main object's fields name. */
async function loadSceneComponents(
  base: string,
  items: readonly InteractionItem[],
  prefabs: ReadonlyMap<string, PrefabDefinition>,
): Promise<Map<string, ScriptModule>> {
  const ownFields = JSON.stringify(items.find(({ kind }) => kind === "self")?.fields ?? {});
  const named = [...ownFields.matchAll(/"prefab":"([^"]+)"/g)].map(([, name]) => prefabs.get(name));
  const behaviours = [
    ...items.filter(({ kind }) => kind === "script"),
    ...named.flatMap((prefab) => prefab?.behaviours ?? []),
  ];
  const modules = new Map<string, ScriptModule>();
  await Promise.all(
    behaviours.map(async ({ cls }) => {
      const module = await loadComponentScript(base, cls);
      if (module) modules.set(cls, module);
    }),
  );
  return modules;
}

export interface SceneScript {
  readonly module: ScriptModule;
  readonly items: readonly InteractionItem[];
  readonly prefabs: ReadonlyMap<string, PrefabDefinition>;
  readonly components: ReadonlyMap<string, ScriptModule>;
}

/** Null when the scene has no script. Its files are kept, so whoever asks again has them at once. */
export async function loadSceneScript(base: string, scene: string): Promise<SceneScript | null> {
  const module = await loadMissionScript(base, scene);
  if (!module) return null;
  const [items, prefabs] = await Promise.all([loadSceneItems(base, scene), loadPrefabs(base)]);
  return { module, items, prefabs, components: await loadSceneComponents(base, items, prefabs) };
}

/** Each call loads a rig of its own, which whoever gets it disposes. */
export async function loadCameraRig(base: string, scene: string): Promise<CameraRig | null> {
  const entry = (await loadOptionalTable("cameras/index.json", readIndex, base)).get(scene);
  if (!entry || !isSafeName(scene)) return null;
  const s = await loadSceneFile(base, `cameras/${scene}.glb`).catch(() => null);
  const { camera } = recordOr(entry);
  const { parent, pos, rot, fov } = recordOr(camera);
  const start = { parent: textOr(parent), pos: readVector(pos), rot: readRotation(rot), fov: numberOr(fov) };
  return s && { s, camera: camera ? start : null };
}
