// Script classes that belong to an object of the stage, and the values that the scene's author gave their fields.

import type { Object3D } from "three";
import { textOr } from "../../core/read";
import { nearestNode } from "../../world/scene/node-names";
import type { ScriptModule } from "../core/classes";
import { isRecord, type ScriptRecord, type ScriptValue, setField, tagOf, truthy } from "../core/values";
import type { BehaviourItem, SerialisedFields } from "../items";
import { behaviourOfClass, component } from "./components";
import type { ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";
import { namedNode } from "./objects";

export class Behaviour {
  started = false;
  /** The objects that are in its volume now. */
  readonly inside = new Set<ScriptGameObject>();
  /** How often each of its methods has failed. */
  readonly failures = new Map<string, number>();

  constructor(
    /** The script's own object. */
    readonly object: ScriptRecord,
    readonly go: ScriptGameObject,
    readonly item: BehaviourItem,
  ) {}

  get enabled(): boolean {
    return truthy(this.object["enabled"]);
  }
}

/** The behaviour that a script's object is, if it is one. */
export const behaviourOf = (host: ScriptHost, value: ScriptValue): Behaviour | undefined =>
  host.objects.goOf(value)?.behaviours.find(({ object }) => object === value);

const nodeReach = 1;

function nodeFor({ ctx }: ScriptHost, { name, pos }: BehaviourItem): Object3D {
  const node = nearestNode(ctx.map?.root, name, pos, nodeReach);
  if (node) return node;
  const placeholder = namedNode(name);
  placeholder.position.copy(pos);
  return placeholder;
}

export function addBehaviour(
  host: ScriptHost,
  item: BehaviourItem,
  module: ScriptModule,
  node?: Object3D,
): Behaviour {
  host.classes.merge(module);
  const go = item.camera ? host.camera.go : host.objects.nodeGO(node ?? nodeFor(host, item));
  const object = host.classes.newObject(item.cls);
  host.initFields(object);
  setFields(host, item.fields, object);
  const behaviour = new Behaviour(
    Object.assign(object, { __go: go, enabled: item.enabled !== false }),
    go,
    item,
  );
  go.behaviours.push(behaviour);
  host.behaviours.push(behaviour);
  return behaviour;
}

/** The scene's values replace what the constructor has set. */
export function setFields(host: ScriptHost, fields: SerialisedFields, object = host.self): void {
  for (const [name, value] of Object.entries(fields)) setField(object, name, field(host, value));
}

function reference(host: ScriptHost, path: string, type: string): ScriptValue {
  const go = host.objects.find(path);
  if (!go || type === "GameObject") return go;
  return type === "Transform" ? go.transform : (behaviourOfClass(go, type) ?? component(host, go, type));
}

function field(host: ScriptHost, value: unknown): ScriptValue {
  if (Array.isArray(value)) return value.map((element) => field(host, element));
  if (!isRecord(value)) return value;
  const { go, t, prefab, clip, asset, path, sky } = value;
  if (tagOf(value) === undefined) {
    if (typeof go === "string") return reference(host, go, textOr(t));
    if (typeof prefab === "string")
      return { __t: "Prefab", name: prefab, def: host.ctx.prefabs?.get(prefab) ?? null };
    if (typeof clip === "string") return { __t: "AudioClip", name: clip };
    if (typeof asset === "string") return { __t: textOr(t, "Object"), name: asset, path, sky };
  }
  // The file is kept for the next stage, and the script may write into what it gets.
  return structuredClone(value);
}
