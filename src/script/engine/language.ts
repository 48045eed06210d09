// The scripts' language: coroutines, operations on values of any kind, texts and collections.
import { fillArray } from "../core/arrays";
import { clear, first, lengthOf, listMembers, listOf, walk } from "../core/plain-calls";
import {
  add,
  deref,
  fieldOf,
  flag,
  int,
  looselyEqual,
  num,
  type ScriptValue,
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

/** Characters are numbers, and are compared with texts of one letter. */
const letterOf = (value: ScriptValue): string =>
  typeof value === "number" ? String.fromCharCode(value) : textOf(value);

const runtimeCalls: CallRows = [
  ...members("Component", { ".ctor": nothing }),
  ...members("MonoBehaviour", {
    "StartCoroutine StartCoroutine_Auto": ([it], _, host) => host.start(it),
    StopAllCoroutines: (_args, _self, host) => host.stopCoroutines(),
    "Invoke InvokeRepeating CancelInvoke": nothing,
  }),
  ...members("RuntimeServices", {
    "UnboxInt32 UnboxInt16": ([value]) => int(value),
    UnboxSingle: ([value]) => num(value),
    UnboxBoolean: ([value]) => flag(truthy(value)),
    GetProperty: ([object, name], _, { rt }) => rt.ldfld(object, textOf(name)),
    SetProperty: ([object, name, value], _, { rt }) => rt.stfld(object, textOf(name), value),
    InvokeBinaryOperator: ([name, a, b]) => operators.get(name)?.(a, b),
    GetEnumerable: walk,
    AddArrays: ([, a, b]) => [a, b].flatMap((part) => (Array.isArray(part) ? part : [])),
  }),
  ...members("RuntimeHelpers", { InitializeArray: ([array, blob]) => fillArray(array, blob) }),
  ...members("String", {
    get_Chars: ([index], self) => textOf(self).charAt(int(index)),
    get_Length: (_, self) => textOf(self).length,
  }),
  ...members("Extensions", {
    get_length: ([value]) => num(fieldOf(value, "length")),
    op_Equality: ([a, b]) => flag(letterOf(a) === letterOf(b)),
    op_Inequality: ([a, b]) => flag(letterOf(a) !== letterOf(b)),
  }),
  ...members("Object Int32 Single", { ToString: (_, self) => textOf(self) }),
  ...members("PlayerPrefs", {
    "GetInt GetFloat": ([, fallback]) => fallback ?? 0,
    GetString: ([, fallback]) => fallback ?? "",
  }),
];

const append: EngineCall = ([value], self) => listOf(self).push(value);

/** A key that came as a text also finds the number. */
const entryOf: EngineCall = ([key], self) =>
  self instanceof Map ? self.get(self.has(key) ? key : Number(textOf(key))) : fieldOf(self, textOf(key));

const collectionCalls: CallRows = [
  ...members("Array ArrayList", {
    Add: append,
    Contains: ([value], self) => flag(listOf(self).includes(value)),
  }),
  ...members("Array", {
    op_Implicit: first,
    Push: append,
    clear,
    Pop: (_, self) => listOf(self).pop(),
    Shift: (_, self) => listOf(self).shift(),
    Unshift: ([value], self) => listOf(self).unshift(...(Array.isArray(value) ? value : [value])),
  }),
  ...members("ArrayList", { ...listMembers, get_Count: lengthOf }),
  ...members("CollectionBase", {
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
  ...members("IDisposable", { Dispose: nothing }),
];

export const languageCalls: CallRows = [...runtimeCalls, ...collectionCalls];
