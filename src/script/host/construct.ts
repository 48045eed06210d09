// What `new` gives a script, for every type that isn't one of its own classes.
import {
  fieldOf,
  isRecord,
  num,
  numOr,
  type ScriptRecord,
  type ScriptValue,
  scriptColor,
  scriptQuaternion,
  scriptRect,
  scriptVector2,
  scriptVector3,
  scriptVector4,
  textOf,
  waitRecord,
} from "../core/values";
import type { ScriptHost } from "./host";

type Constructor = (args: readonly ScriptValue[], host: ScriptHost) => ScriptValue;

/** How a control looks while it rests, is pointed at or is pressed. */
export const styleState = (source?: ScriptValue): ScriptRecord => ({
  __t: "GUIStyleState",
  textColor: fieldOf(source, "textColor") ?? scriptColor(),
  background: fieldOf(source, "background") ?? null,
});

function newList(args: readonly ScriptValue[]): ScriptValue[] {
  const [only] = args;
  if (args.length === 1 && typeof only === "number") return Array.from({ length: only }, () => null);
  return args.length === 1 && Array.isArray(only) ? [...only] : [...args];
}

const constructors: ReadonlyMap<string, Constructor> = new Map(
  Object.entries<Constructor>({
    Vector3: ([x, y, z]) => scriptVector3(num(x), num(y), num(z)),
    Vector2: ([x, y]) => scriptVector2(num(x), num(y)),
    Vector4: ([x, y, z, w]) => scriptVector4(num(x), num(y), num(z), num(w)),
    Quaternion: ([x, y, z, w]) => scriptQuaternion(num(x), num(y), num(z), numOr(w, 1)),
    Color: ([r, g, b, a]) => scriptColor(num(r), num(g), num(b), numOr(a, 1)),
    Rect: ([x, y, width, height]) => scriptRect(num(x), num(y), num(width), num(height)),
    WaitForSeconds: ([seconds]) => waitRecord(num(seconds)),
    WaitForFixedUpdate: () => waitRecord(0),
    WaitForEndOfFrame: () => waitRecord(0),
    Hashtable: () => new Map(),
    Array: newList,
    ArrayList: () => [],
    "List`1": () => [],
    GUIStyle: ([source]) => ({
      ...(isRecord(source) ? source : {}),
      __t: "GUIStyle",
      normal: styleState(fieldOf(source, "normal")),
      hover: styleState(fieldOf(source, "hover")),
      active: styleState(fieldOf(source, "active")),
    }),
    Object: () => ({}),
    GameObject: ([name], host) => host.spawner.spawnNode(textOf(name ?? "New Game Object")),
    InventoryClass: () => ({ __t: "InventoryClass", name: "none", num: 0, slot: -1 }),
  }),
);

export function construct(host: ScriptHost, type: string, args: readonly ScriptValue[]): ScriptValue {
  const builtIn = constructors.get(type);
  if (builtIn) return builtIn(args, host);
  if (!host.classes.has(type)) {
    host.warn(`new ${type}`);
    return { __t: type };
  }
  const object = host.classes.newObject(type);
  host.callCompiled(type, ".ctor", object, args);
  return object;
}
