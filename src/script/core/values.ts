// The values that content scripts work with, and how anything that a script hands over is read.
import type { Point } from "../../world/space";

/** Scripts may hand over anything, so every value is read through the functions below. */
export type ScriptValue = unknown;

/** An object of a script's class, or a record that stands for something of the host. `__t` names its type. */
export interface ScriptRecord {
  __t?: string;
  [field: string]: ScriptValue;
}

export interface ScriptVector3 extends Point {
  readonly __t: "Vector3";
}

export interface ScriptVector2 {
  readonly __t: "Vector2";
  x: number;
  y: number;
}

export interface Turn extends Point {
  w: number;
}

export interface ScriptQuaternion extends Turn {
  readonly __t: "Quaternion";
}

export interface Tint {
  r: number;
  g: number;
  b: number;
  a: number;
}

export interface ScriptColor extends Tint {
  readonly __t: "Color";
}

export interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A variable, a field or an element of a list that is passed by reference. */
export interface Cell {
  readonly __ref: true;
  get(): ScriptValue;
  set(value: ScriptValue): void;
}

export const scriptVector3 = (x = 0, y = 0, z = 0): ScriptVector3 => ({ __t: "Vector3", x, y, z });
export const scriptVector2 = (x = 0, y = 0): ScriptVector2 => ({ __t: "Vector2", x, y });
export const scriptVector4 = (x = 0, y = 0, z = 0, w = 0) => ({ __t: "Vector4", x, y, z, w });
export const scriptColor = (r = 0, g = 0, b = 0, a = 1): ScriptColor => ({ __t: "Color", r, g, b, a });
export const scriptRect = (x = 0, y = 0, width = 0, height = 0) => ({ __t: "Rect", x, y, width, height });
export const scriptQuaternion = (x = 0, y = 0, z = 0, w = 1): ScriptQuaternion => ({
  __t: "Quaternion",
  x,
  y,
  z,
  w,
});

/** What a coroutine yields to rest for a while. */
export const waitRecord = (seconds: number) => ({ __t: "Wait", seconds });

/** What a declared field starts with, by its type. A rotation starts as all zeros, which is no rotation at all. */
export const valueTypeDefaults: ReadonlyMap<string, () => ScriptValue> = new Map<string, () => ScriptValue>([
  ["num", () => 0],
  ["Vector3", () => scriptVector3()],
  ["Vector2", () => scriptVector2()],
  ["Vector4", () => scriptVector4()],
  ["Quaternion", () => scriptQuaternion(0, 0, 0, 0)],
  ["Color", () => scriptColor(0, 0, 0, 0)],
  ["Rect", () => scriptRect()],
]);

/** Answers whatever is not emulated: each of its members and calls is itself, and it counts as 0 and as false. */
export const NullObject: ScriptValue = new Proxy(() => {}, {
  get(_target, member): ScriptValue {
    if (member === "__null") return true;
    if (member === Symbol.toPrimitive) return (hint: string) => (hint === "string" ? "0" : 0);
    return typeof member === "symbol" ? undefined : NullObject;
  },
  set: () => true,
  apply: (): ScriptValue => NullObject,
});

export const isMissing = (value: ScriptValue): value is null | undefined =>
  value === null || value === undefined;

/** Anything with fields of its own: no number, text or NullObject. */
export const isRecord = (value: ScriptValue): value is ScriptRecord =>
  typeof value === "object" && value !== null;

export const tagOf = (value: ScriptValue): string | undefined =>
  isRecord(value) && typeof value.__t === "string" ? value.__t : undefined;

export const isCell = (value: ScriptValue): value is Cell => isRecord(value) && value["__ref"] === true;

export const deref = (value: ScriptValue): ScriptValue => (isCell(value) ? value.get() : value);

/** What every object inherits ("constructor", "toString") is none of its fields. */
export const hasField = (record: object, name: string): boolean =>
  name in Object.prototype ? Object.hasOwn(record, name) : name in record;

export function fieldOf(value: ScriptValue, name: string): ScriptValue {
  if (value === NullObject) return (value as ScriptRecord)[name];
  if (typeof value === "string") return name === "length" ? value.length : undefined;
  return isRecord(value) && hasField(value, name) ? value[name] : undefined;
}

/** A store that the object refuses is ignored. */
export function setField(object: ScriptValue, name: string, value: ScriptValue): void {
  if (isRecord(object) && name !== "__proto__") Reflect.set(object, name, value);
}

/** A destroyed game object and the NullObject count as false. */
export const truthy = (value: ScriptValue): boolean =>
  Boolean(value) && value !== NullObject && !(isRecord(value) && value["destroyed"] === true);

/** Scripts know no truth values. */
export const flag = (on: unknown): 0 | 1 => (on ? 1 : 0);

export function num(value: ScriptValue): number {
  if (typeof value === "number") return value || 0;
  return typeof value === "string" || typeof value === "boolean" ? Number(value) || 0 : 0;
}

export const int = (value: ScriptValue): number => Math.trunc(num(value)) || 0;

/** The number, or the fallback for an argument that was left out. */
export const numOr = (value: ScriptValue, fallback: number): number =>
  isMissing(value) ? fallback : num(value);

/** A missing value is the empty text; a game object is its name. */
export function textOf(value: ScriptValue): string {
  if (isMissing(value)) return "";
  if (!isRecord(value)) return String(value);
  if (isCell(value)) return textOf(value.get());
  if (value.__t === "Vector3") return `(${num(value["x"])}, ${num(value["y"])}, ${num(value["z"])})`;
  return typeof value["name"] === "string" ? value["name"] : (tagOf(value) ?? "");
}

/** Joins when either side is a text, else adds. */
export const add = (a: ScriptValue, b: ScriptValue): string | number =>
  typeof a === "string" || typeof b === "string" ? textOf(a) + textOf(b) : num(a) + num(b);

/** A number equals its text and a truth value its number; null equals what is absent. */
export function looselyEqual(a: ScriptValue, b: ScriptValue): boolean {
  if (a === b || (isMissing(a) && isMissing(b))) return true;
  if (isMissing(a) || isMissing(b) || isRecord(a) || isRecord(b) || typeof a === typeof b) return false;
  return Number(a) === Number(b);
}

const origin: Readonly<Point> = Object.freeze({ x: 0, y: 0, z: 0 });

/** A vector, also out of a cell. What is missing of it is 0. Not to be changed: it may be the script's own. */
export function vectorOf(value: ScriptValue): Readonly<Point> {
  const found = deref(value);
  if (!isRecord(found)) return origin;
  const { x, y, z } = found;
  if (typeof x === "number" && typeof y === "number" && typeof z === "number")
    return found as unknown as Point;
  return { x: num(x), y: num(y), z: num(z) };
}

/** A vector or a rotation, as against nothing or a number. */
export const hasPlace = (value: ScriptValue): boolean => typeof fieldOf(deref(value), "x") === "number";

/** A rotation, also out of a cell; a missing one turns nothing. */
export function turnOf(value: ScriptValue): Turn {
  const found = deref(value);
  if (!isRecord(found)) return { x: 0, y: 0, z: 0, w: 1 };
  return { x: num(found["x"]), y: num(found["y"]), z: num(found["z"]), w: numOr(found["w"], 1) };
}

/** A colour; what is missing of it is white and opaque. */
export function tintOf(value: ScriptValue): Tint {
  const found = deref(value);
  const { r, g, b, a }: ScriptRecord = isRecord(found) ? found : {};
  return { r: numOr(r, 1), g: numOr(g, 1), b: numOr(b, 1), a: numOr(a, 1) };
}

export function areaOf(value: ScriptValue): Area {
  const found = deref(value);
  const { x, y, width, height }: ScriptRecord = isRecord(found) ? found : {};
  return { x: num(x), y: num(y), width: num(width), height: num(height) };
}

/** What a for-each walks over: a copy, taken now, of a list, of a map's values or of a single value. */
export function iterator(value: ScriptValue): ScriptRecord {
  const items = Array.isArray(value)
    ? [...value]
    : value instanceof Map
      ? [...value.values()]
      : value
        ? [value]
        : [];
  let next = 0;
  const walker: ScriptRecord = {
    __t: "IEnumerator",
    Current: undefined,
    MoveNext() {
      if (next >= items.length) return 0;
      walker["Current"] = items[next++];
      return 1;
    },
  };
  return walker;
}
