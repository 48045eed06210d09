// The object that every compiled method gets first, and through which it does all that it cannot do by itself.
import { newArray } from "./arrays";
import {
  add,
  type Cell,
  deref,
  fieldOf,
  int,
  isCell,
  isMissing,
  isRecord,
  NullObject,
  num,
  type ScriptValue,
  setField,
  tagOf,
  textOf,
  truthy,
  valueTypeDefaults,
} from "./values";

/** Where the runtime of missions and that of monsters' brains differ. */
export interface RuntimeDialect {
  /** How a failure names who failed. */
  readonly speaker: string;
  /** Records of these types are copied whenever they are stored. */
  readonly valueTypes: ReadonlySet<string>;
  /** `initobj` stores a zero for these types, and null for the others. */
  readonly zeroedTypes: ReadonlySet<string>;
  /** Whether a field access on null is worth a warning. */
  readonly warnsOfNull: boolean;
  /** Whether 0, false and the empty text pass a type test, as other values without a type do. */
  readonly falsyPassesTests: boolean;
}

/** What only the one who runs the scripts knows. */
export interface RuntimeOwner {
  warn(text: string): void;
  /** A field of something that is there. */
  field(object: ScriptValue, name: string): ScriptValue;
  sget(type: string, field: string): ScriptValue;
  sset(type: string, field: string, value: ScriptValue): void;
  construct(type: string, signature: string, args: readonly ScriptValue[]): ScriptValue;
  invoke(name: string, signature: string, receiver: ScriptValue, args: readonly ScriptValue[]): ScriptValue;
}

export type ScriptRuntime = ReturnType<typeof makeRuntime>;

const noArguments: readonly ScriptValue[] = [];

const ref = (get: Cell["get"], set: Cell["set"]): Cell => ({ __ref: true, get, set });

export function makeRuntime(dialect: RuntimeDialect, owner: RuntimeOwner) {
  const cp = (value: ScriptValue): ScriptValue =>
    isRecord(value) && dialect.valueTypes.has(value.__t ?? "") ? { ...value } : value;

  function ldfld(object: ScriptValue, name: string): ScriptValue {
    const found = deref(object);
    if (!isMissing(found)) return owner.field(found, name);
    if (dialect.warnsOfNull) owner.warn(`ldfld on null: ${name}`);
    return null;
  }

  function stfld(object: ScriptValue, name: string, value: ScriptValue): void {
    const found = deref(object);
    if (!isMissing(found)) setField(found, name, cp(value));
    else if (dialect.warnsOfNull) owner.warn(`stfld on null: ${name}`);
  }

  function store(cell: ScriptValue, value: ScriptValue): void {
    if (isCell(cell)) cell.set(value);
  }

  return {
    ref,
    fref(object: ScriptValue, name: string): Cell {
      const found = deref(object);
      return ref(
        () => ldfld(found, name),
        (value) => stfld(found, name, value),
      );
    },
    eref: (array: ScriptValue[], index: number): Cell =>
      ref(
        () => array[index],
        (value) => {
          array[index] = value;
        },
      ),
    deref,
    stobj: (cell: ScriptValue, value: ScriptValue): void => store(cell, cp(value)),
    initobj: (cell: ScriptValue, type: string): void =>
      store(cell, dialect.zeroedTypes.has(type) ? valueTypeDefaults.get(type)?.() : null),
    cp,
    truthy,
    eq: (a: ScriptValue, b: ScriptValue): boolean => a === b || deref(a) === deref(b),
    int,
    num,
    idiv: (a: ScriptValue, b: ScriptValue): number => (num(b) === 0 ? 0 : int(num(a) / num(b))),
    div: (a: ScriptValue, b: ScriptValue): number => num(a) / num(b),
    add,
    unbox: (value: ScriptValue): ScriptValue => value ?? 0,
    isinst(value: ScriptValue, type: string): ScriptValue {
      if (isMissing(value) || value === NullObject || !(value || dialect.falsyPassesTests)) return null;
      return (tagOf(value) ?? type) === type ? value : null;
    },
    newarr: (length: ScriptValue, type: string): ScriptValue[] => newArray(int(length), type),
    throw(exception: ScriptValue): never {
      throw new Error(`${dialect.speaker} threw ${textOf(fieldOf(exception, "message") ?? exception)}`);
    },
    lost(place: ScriptValue): never {
      throw new Error(`${dialect.speaker} lost at ${textOf(place)}`);
    },
    unknown(description: ScriptValue): ScriptValue {
      owner.warn(`unknown ${textOf(description)}`);
      return NullObject;
    },
    ldfld,
    stfld,
    sget: (type: string, field: string): ScriptValue => owner.sget(type, field),
    sset: (type: string, field: string, value: ScriptValue): void => owner.sset(type, field, cp(value)),
    newobj: (type: string, signature = "", args = noArguments): ScriptValue =>
      owner.construct(type, signature, args),
    call: (name: string, signature = "", receiver: ScriptValue = null, args = noArguments): ScriptValue =>
      owner.invoke(name, signature, receiver, args),
  };
}

const mathConstants: ReadonlyMap<string, number> = new Map([
  ["PI", Math.PI],
  ["Deg2Rad", Math.PI / 180],
  ["Rad2Deg", 180 / Math.PI],
  ["Infinity", Number.POSITIVE_INFINITY],
]);

/** The static fields that nobody has to set. */
export function builtInStatic(type: string, field: string): ScriptValue {
  if (type === "Mathf") return mathConstants.get(field) ?? 0;
  return type === "String" && field === "Empty" ? "" : null;
}
