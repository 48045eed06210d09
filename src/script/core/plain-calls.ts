// The calls that missions' scripts and monsters' brains get the same answers to, and how tables of calls are written.
import { clamp, clamp01, lerp } from "../../core/numbers";
import type { Random } from "../../core/random";
import {
  addVectors,
  crossVectors,
  dotVectors,
  lerpVectors,
  normalizeVector,
  scaleVector,
  subVectors,
  tinyLength,
  vectorLength,
} from "./maths";
import {
  add,
  deref,
  fieldOf,
  flag,
  int,
  iterator,
  looselyEqual,
  num,
  type ScriptValue,
  scriptQuaternion,
  scriptVector3,
  setField,
  textOf,
  truthy,
  vectorOf,
} from "./values";

/**
 * One member of a class that scripts were written against. The signature has a letter for each argument. Yes and no
 * are 1 and 0; a member that returns nothing gives the script null.
 */
export type Call<Host = unknown> = (
  args: readonly ScriptValue[],
  self: ScriptValue,
  host: Host,
  signature: string,
) => ScriptValue;

export type Rows<Host = unknown> = readonly (readonly [key: string, call: Call<Host>])[];

/** The members of a type. Several types, or several members, that do the same are named together, with blanks. */
export const rowsFor = <Host = unknown>(
  types: string,
  calls: Readonly<Record<string, Call<Host>>>,
): Rows<Host> =>
  types
    .split(" ")
    .flatMap((type) =>
      Object.entries(calls).flatMap(([names, call]) =>
        names.split(" ").map((name) => [`${type}.${name}`, call] as const),
      ),
    );

/** For what scripts may call, but what has no meaning in this client. */
export const nothing: Call = () => null;

export const first: Call = ([value]) => value;
export const walk: Call = ([value]) => iterator(value);

/** A member whose arguments are all numbers. */
export const ofNumbers =
  (fn: (a: number, b: number, c: number) => number): Call =>
  ([a, b, c]) =>
    fn(num(a), num(b), num(c));

const distance = (a: ScriptValue, b: ScriptValue): number => vectorLength(subVectors(a, b));

const constant =
  (x: number, y: number, z: number): Call =>
  () =>
    scriptVector3(x, y, z);

const vectorCalls = rowsFor("Vector3", {
  op_Addition: ([a, b]) => addVectors(a, b),
  op_Subtraction: ([a, b]) => subVectors(a, b),
  op_Multiply: ([a, b]) => (typeof a === "number" ? scaleVector(b, a) : scaleVector(a, num(b))),
  op_Division: ([v, k]) => scaleVector(v, 1 / num(k)),
  op_UnaryNegation: ([v]) => subVectors(null, v),
  op_Equality: ([a, b]) => flag(distance(a, b) < tinyLength),
  op_Inequality: ([a, b]) => flag(!(distance(a, b) < tinyLength)),
  get_zero: constant(0, 0, 0),
  get_one: constant(1, 1, 1),
  get_up: constant(0, 1, 0),
  get_down: constant(0, -1, 0),
  get_forward: constant(0, 0, 1),
  get_back: constant(0, 0, -1),
  get_right: constant(1, 0, 0),
  get_left: constant(-1, 0, 0),
  Lerp: ([a, b, t]) => lerpVectors(a, b, num(t)),
  MoveTowards([current, target, step]) {
    const gap = distance(target, current);
    if (gap <= num(step) || gap === 0) return scaleVector(target, 1);
    return addVectors(current, scaleVector(subVectors(target, current), num(step) / gap));
  },
  Distance: ([a, b]) => distance(a, b),
  Dot: ([a, b]) => dotVectors(a, b),
  Cross: ([a, b]) => crossVectors(a, b),
  Normalize: ([v], self) => normalizeVector(v ?? self),
  get_normalized: (_, self) => normalizeVector(self),
  get_magnitude: (_, self) => vectorLength(self),
  get_sqrMagnitude: (_, self) => dotVectors(self, self),
  Scale([a, b]) {
    const [p, q] = [vectorOf(a), vectorOf(b)];
    return scriptVector3(p.x * q.x, p.y * q.y, p.z * q.z);
  },
});

const numberCalls = rowsFor("Mathf", {
  Lerp: ofNumbers(lerp),
  Clamp: ofNumbers(clamp),
  Clamp01: ofNumbers(clamp01),
  Sin: ofNumbers(Math.sin),
  Cos: ofNumbers(Math.cos),
  Atan2: ofNumbers(Math.atan2),
  Sqrt: ofNumbers(Math.sqrt),
  Pow: ofNumbers(Math.pow),
  Abs: ofNumbers(Math.abs),
  Sign: ofNumbers((v) => (v >= 0 ? 1 : -1)),
  "Floor FloorToInt": ofNumbers(Math.floor),
  "Ceil CeilToInt": ofNumbers(Math.ceil),
  RoundToInt: ofNumbers(Math.round),
  MoveTowards: ofNumbers((from, to, step) =>
    Math.abs(to - from) <= step ? to : from + Math.sign(to - from) * step,
  ),
});

/** `diceOf` gives the dice of whoever runs the script. */
export const randomCalls = <Host>(diceOf: (host: Host) => Random): Rows<Host> =>
  rowsFor<Host>("Random", {
    Range([from, to], _self, host, signature) {
      const span = num(to) - num(from);
      const share = diceOf(host)();
      return num(from) + (signature === "ii" ? Math.floor(share * Math.max(0, span)) : share * span);
    },
    get_value: (_args, _self, host) => diceOf(host)(),
  });

function setPlace(iteratorObject: ScriptValue, state: ScriptValue, current: ScriptValue): 1 {
  setField(iteratorObject, "_state", state);
  setField(iteratorObject, "_current", current);
  return 1;
}

const languageCalls: Rows = [
  ...rowsFor("GenericGeneratorEnumerator`1 GenericGenerator`1", {
    ".ctor": (_, self) => void setPlace(self, 0, null),
  }),
  ...rowsFor("GenericGeneratorEnumerator`1", {
    Yield: ([state, value], self) => setPlace(self, state, value),
    YieldDefault: ([state], self) => setPlace(self, state, null),
  }),
  ...rowsFor("MonoBehaviour Object", { ".ctor": nothing }),
  ...rowsFor("RuntimeServices", {
    op_Addition: ([a, b]) => add(a, b),
    ToBool: ([value]) => flag(truthy(value)),
    Coerce: first,
    EqualityOperator: ([a, b]) => flag(looselyEqual(a, b)),
  }),
  ...rowsFor("EngineRuntimeServices", { GetEnumerator: walk, Update: nothing }),
  ...rowsFor("Type", { GetTypeFromHandle: first }),
  ...rowsFor("String", {
    op_Equality: ([a, b]) => flag(textOf(a) === textOf(b)),
    op_Inequality: ([a, b]) => flag(textOf(a) !== textOf(b)),
    Concat: (parts) => parts.map(textOf).join(""),
  }),
  ...rowsFor("Debug", { "Log LogWarning LogError": nothing }),
];

/** A script that calls a list's member on something else has failed. */
export function listOf(self: ScriptValue): ScriptValue[] {
  const list = deref(self);
  if (!Array.isArray(list)) throw new TypeError("the receiver is no list");
  return list;
}

export const lengthOf: Call = (_, self) => num(fieldOf(deref(self), "length"));

export const clear: Call = (_, self) => {
  if (self instanceof Map) self.clear();
  else if (Array.isArray(self)) self.length = 0;
};

export const listMembers: Readonly<Record<string, Call>> = {
  get_Item: ([index], self) => listOf(self)[int(index)],
  set_Item([index, value], self) {
    listOf(self)[int(index)] = value;
  },
  RemoveAt: ([index], self) => void listOf(self).splice(int(index), 1),
  Remove([value], self) {
    const index = listOf(self).indexOf(value);
    if (index >= 0) listOf(self).splice(index, 1);
  },
  Clear: clear,
};

export const plainCalls: Rows = [
  ...vectorCalls,
  ...numberCalls,
  ...languageCalls,
  ...rowsFor("Quaternion", { get_identity: () => scriptQuaternion() }),
  ...rowsFor("Array", { ...listMembers, "get_length get_Length": lengthOf }),
  ...rowsFor("CollectionBase", { Clear: clear }),
  ...rowsFor("IEnumerator", {
    MoveNext(_, self) {
      const moveNext = fieldOf(self, "MoveNext");
      return typeof moveNext === "function" ? moveNext.call(self) : 0;
    },
    get_Current: (_, self) => fieldOf(self, "Current"),
  }),
];
