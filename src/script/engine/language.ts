// The scripts' language: coroutines, operations on values of any kind, texts and collections.
import { fillArray } from "../core/arrays";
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
  setField,
  textOf,
  truthy,
} from "../core/values";
import { ActorNrMap } from "../host/statics";
import { type CallRows, type EngineCall, members, nothing } from "./table";

type Operator = (a: ScriptValue, b: ScriptValue) => ScriptValue;

const operators: ReadonlyMap<unknown, Operator> = new Map(
  Object.entries<Operator>({
    op_Addition: add,
    op_Subtraction: (a, b) => num(a) - num(b),
    op_Multiply: (a, b) => num(a) * num(b),
    op_Division: (a, b) => num(a) / num(b),
    op_Modulus: (a, b) => num(a) % num(b),
    op_GreaterThan: (a, b) => flag(num(a) > num(b)),
    op_LessThan: (a, b) => flag(num(a) < num(b)),
    op_GreaterThanOrEqual: (a, b) => flag(num(a) >= num(b)),
    op_LessThanOrEqual: (a, b) => flag(num(a) <= num(b)),
    op_Equality: (a, b) => flag(looselyEqual(a, b)),
  }),
);

function setPlace(iteratorObject: ScriptValue, state: ScriptValue, current: ScriptValue): 1 {
  setField(iteratorObject, "_state", state);
  setField(iteratorObject, "_current", current);
  return 1;
}

/** Characters are numbers, and are compared with texts of one letter. */
const letterOf = (value: ScriptValue): string =>
  typeof value === "number" ? String.fromCharCode(value) : textOf(value);

const first: EngineCall = ([value]) => value;
const walk: EngineCall = ([value]) => iterator(value);

const runtimeCalls: CallRows = [
  ...members("GenericGeneratorEnumerator`1 GenericGenerator`1", {
    ".ctor": (_, self) => void setPlace(self, 0, null),
  }),
  ...members("GenericGeneratorEnumerator`1", {
    Yield: ([state, value], self) => setPlace(self, state, value),
    YieldDefault: ([state], self) => setPlace(self, state, null),
  }),
  ...members("MonoBehaviour Object Component", { ".ctor": nothing }),
  ...members("MonoBehaviour", {
    "StartCoroutine StartCoroutine_Auto": ([it], _, host) => host.start(it),
    StopAllCoroutines: (_args, _self, host) => host.stopCoroutines(),
    "Invoke InvokeRepeating CancelInvoke": nothing,
  }),
  ...members("RuntimeServices", {
    op_Addition: ([a, b]) => add(a, b),
    "UnboxInt32 UnboxInt16": ([value]) => int(value),
    UnboxSingle: ([value]) => num(value),
    "UnboxBoolean ToBool": ([value]) => flag(truthy(value)),
    Coerce: first,
    EqualityOperator: ([a, b]) => flag(looselyEqual(a, b)),
    GetProperty: ([object, name], _, { rt }) => rt.ldfld(object, textOf(name)),
    SetProperty: ([object, name, value], _, { rt }) => rt.stfld(object, textOf(name), value),
    InvokeBinaryOperator: ([name, a, b]) => operators.get(name)?.(a, b),
    GetEnumerable: walk,
    AddArrays: ([, a, b]) => [a, b].flatMap((part) => (Array.isArray(part) ? part : [])),
  }),
  ...members("EngineRuntimeServices", { GetEnumerator: walk, Update: nothing }),
  ...members("RuntimeHelpers", { InitializeArray: ([array, blob]) => fillArray(array, blob) }),
  ...members("Type", { GetTypeFromHandle: first }),
  ...members("String", {
    op_Equality: ([a, b]) => flag(textOf(a) === textOf(b)),
    op_Inequality: ([a, b]) => flag(textOf(a) !== textOf(b)),
    get_Chars: ([index], self) => textOf(self).charAt(int(index)),
    get_Length: (_, self) => textOf(self).length,
    Concat: (parts) => parts.map(textOf).join(""),
  }),
  ...members("Extensions", {
    get_length: ([value]) => num(fieldOf(value, "length")),
    op_Equality: ([a, b]) => flag(letterOf(a) === letterOf(b)),
    op_Inequality: ([a, b]) => flag(letterOf(a) !== letterOf(b)),
  }),
  ...members("Object Int32 Single", { ToString: (_, self) => textOf(self) }),
  ...members("Debug", { "Log LogWarning LogError": nothing }),
  ...members("PlayerPrefs", {
    "GetInt GetFloat": ([, fallback]) => fallback ?? 0,
    GetString: ([, fallback]) => fallback ?? "",
  }),
];

/** A script that calls a list's member on something else has failed. */
function listOf(self: ScriptValue): ScriptValue[] {
  const list = deref(self);
  if (!Array.isArray(list)) throw new TypeError("the receiver is no list");
  return list;
}

const lengthOf: EngineCall = (_, self) => num(fieldOf(deref(self), "length"));
const append: EngineCall = ([value], self) => listOf(self).push(value);

const clear: EngineCall = (_, self) => {
  if (self instanceof Map) self.clear();
  else if (Array.isArray(self)) self.length = 0;
};

/** A key that came as a text also finds the number. */
const entryOf: EngineCall = ([key], self) =>
  self instanceof Map ? self.get(self.has(key) ? key : Number(textOf(key))) : fieldOf(self, textOf(key));

const collectionCalls: CallRows = [
  ...members("Array ArrayList", {
    Add: append,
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
    Contains: ([value], self) => flag(listOf(self).includes(value)),
  }),
  ...members("Array", {
    op_Implicit: first,
    Push: append,
    "get_length get_Length": lengthOf,
    clear,
    Pop: (_, self) => listOf(self).pop(),
    Shift: (_, self) => listOf(self).shift(),
    Unshift: ([value], self) => listOf(self).unshift(...(Array.isArray(value) ? value : [value])),
  }),
  ...members("ArrayList", { get_Count: lengthOf }),
  ...members("CollectionBase", {
    Clear: clear,
    RemoveAt([index], self) {
      const list = deref(self);
      if (Array.isArray(list)) list.splice(int(index), 1);
    },
  }),
  ...members("Hashtable", {
    Clear: clear,
    get_Keys: (_, self) =>
      self instanceof ActorNrMap ? self.players() : self instanceof Map ? [...self.keys()] : [],
    get_Item: entryOf,
    "set_Item Add"([key, value], self) {
      if (self instanceof Map) self.set(key, value);
    },
    "ContainsKey Contains": ([key], self) => flag(self instanceof Map && self.has(key)),
  }),
  ...members("Dictionary`2", { get_Item: entryOf }),
  ...members("IEnumerator", {
    MoveNext(_, self) {
      const moveNext = fieldOf(self, "MoveNext");
      return typeof moveNext === "function" ? moveNext.call(self) : 0;
    },
    get_Current: (_, self) => fieldOf(self, "Current"),
  }),
  ...members("IDisposable", { Dispose: nothing }),
];

export const languageCalls: CallRows = [...runtimeCalls, ...collectionCalls];
