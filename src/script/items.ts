// What a scene's author has put beside its script: things to talk to and to walk into, behaviours, and prefabs.
import { Quaternion, Vector3 } from "three";
import { loadTableIfThere } from "../core/assets/load-table";
import { listOr, numberOr, numbersOr, type Outside, recordOr, textOr } from "../core/read";
import type { Point } from "../world/space";

/** All places and rotations of this file are in scene space. */
export interface ItemBox {
  readonly c: Vector3;
  /** Half its sizes. */
  readonly h: Vector3;
  readonly q: Quaternion;
}

export interface ItemSphere {
  readonly c: Vector3;
  readonly r: number;
}

export interface ItemVolume {
  readonly box?: ItemBox;
  readonly sphere?: ItemSphere;
}

/** Values for a script object's fields, as the file has them. */
export type SerialisedFields = Readonly<Record<string, unknown>>;

/** A script class that belongs to a node. */
export interface BehaviourItem extends ItemVolume {
  readonly cls: string;
  readonly name: string;
  readonly pos: Vector3;
  readonly fields: SerialisedFields;
  /** It belongs to the camera instead. */
  readonly camera?: boolean;
  readonly enabled?: boolean;
  /** Its node moves, and touches other behaviours with a sphere of this radius and with its parts. */
  readonly mover?: boolean;
  readonly radius?: number;
  readonly parts?: readonly { readonly name: string; readonly c: Vector3; readonly h: Vector3 }[];
}

export interface InteractionItem extends BehaviourItem {
  /** "npc", "icon", "enter", "exit", "trigger", "script", or "self" for the main object's fields. */
  readonly kind: string;
  /** A wall that nobody sees. */
  readonly solid?: ItemBox;
  /** Methods of the main class; empty for none. */
  readonly command: string;
  readonly exitCommand: string;
  readonly arg: unknown;
  readonly once: boolean;
  readonly exitOnce: boolean;
  /** Empty for none. */
  readonly label: string;
  readonly range: number;
  /** The first of these nodes that the map has hides the item with itself. */
  readonly parent: readonly string[];
  readonly voice: string;
}

export interface PrefabDefinition {
  readonly zone: boolean;
  readonly glb: string;
  readonly effect: boolean;
  /** A monster's name. */
  readonly model: string;
  readonly behaviours: readonly BehaviourItem[];
  readonly sphere: number;
  readonly items: readonly InteractionItem[];
  /** Where it was authored. */
  readonly pos: Vector3;
  readonly rot: Quaternion;
  readonly solid: boolean;
}

const usualRange = 3;

export function readVector(value: Outside): Vector3 {
  const [x = 0, y = 0, z = 0] = numbersOr(value);
  return new Vector3(x, y, z);
}

export function readRotation(value: Outside): Quaternion {
  const [x = 0, y = 0, z = 0, w = 1] = numbersOr(value);
  return new Quaternion(x, y, z, w).normalize();
}

function readBox(value: Outside): ItemBox | undefined {
  const { c, h, q } = recordOr(value);
  return value ? { c: readVector(c), h: readVector(h), q: readRotation(q) } : undefined;
}

export function readItem(value: Outside): InteractionItem {
  const item = recordOr(value);
  const sphere = recordOr(item["sphere"]);
  const label = textOr(item["label"]);
  return {
    kind: textOr(item["kind"]),
    name: textOr(item["name"]),
    pos: readVector(item["pos"]),
    box: readBox(item["box"]),
    sphere: item["sphere"] ? { c: readVector(sphere["c"]), r: numberOr(sphere["r"]) } : undefined,
    solid: readBox(item["solid"]),
    command: textOr(item["command"]),
    exitCommand: textOr(item["exitCommand"]),
    arg: item["arg"] ?? 0,
    once: Boolean(item["once"]),
    exitOnce: Boolean(item["exitOnce"]),
    label: label === "none" ? "" : label,
    range: numberOr(item["range"]) || usualRange,
    parent: listOr(item["parent"]).map((name) => textOr(name)),
    voice: textOr(item["voice"]),
    cls: textOr(item["cls"]),
    fields: recordOr(item["fields"]),
    camera: Boolean(item["camera"]),
    enabled: item["enabled"] !== false,
    mover: Boolean(item["mover"]),
    radius: numberOr(item["radius"]) || undefined,
    parts: listOr(item["parts"])
      .map(recordOr)
      .map(({ name, c, h }) => ({ name: textOr(name), c: readVector(c), h: readVector(h) })),
  };
}

function readPrefab(value: Outside): PrefabDefinition {
  const prefab = recordOr(value);
  return {
    zone: Boolean(prefab["zone"]),
    glb: textOr(prefab["glb"]),
    effect: Boolean(prefab["effect"]),
    model: textOr(prefab["model"]),
    behaviours: listOr(prefab["behaviours"]).map(readItem),
    sphere: numberOr(prefab["sphere"], 1),
    items: listOr(prefab["items"]).map(readItem),
    pos: readVector(prefab["pos"]),
    rot: readRotation(prefab["rot"]),
    solid: Boolean(prefab["solid"]),
  };
}

const readScenes = (file: Outside) => new Map(Object.entries(recordOr(file)));

/** Every call gives items of its own. */
export async function loadSceneItems(base: string, scene: string): Promise<InteractionItem[]> {
  const scenes = await loadTableIfThere("data/missionInteract.json", readScenes, base);
  return listOr(scenes.get(scene)).map(readItem);
}

const readPrefabs = (file: Outside): ReadonlyMap<string, PrefabDefinition> =>
  new Map(Object.entries(recordOr(file)).map(([name, prefab]) => [name, readPrefab(prefab)]));

export const loadPrefabs = (base: string) => loadTableIfThere("data/prefabs.json", readPrefabs, base);

/** A character counts as a ball of this radius, whose middle is as high above his feet. */
export const colliderLift = 0.9;
const triggerMargin = 0.4;

const local = new Vector3();
const unturn = new Quaternion();

/** A point as a box sees it, from its middle. The vector is valid until the next call. */
export const inBoxFrame = (box: ItemBox, point: Readonly<Point>): Vector3 =>
  local.copy(point).sub(box.c).applyQuaternion(unturn.copy(box.q).invert());

const middle = new Vector3();

/** Whether a character whose feet are at the point stands in an item's volume. */
export function insideTrigger({ box, sphere }: ItemVolume, feet: Readonly<Point>): boolean {
  middle.set(feet.x, feet.y + colliderLift, feet.z);
  if (!box) return sphere !== undefined && middle.distanceTo(sphere.c) <= sphere.r + triggerMargin;
  const { x, y, z } = inBoxFrame(box, middle);
  return (
    Math.abs(x) <= box.h.x + triggerMargin &&
    Math.abs(y) <= box.h.y + colliderLift &&
    Math.abs(z) <= box.h.z + triggerMargin
  );
}
