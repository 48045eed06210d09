// What a script module holds, and the classes that one host runs: copies, so that a cached module stays as it came.
import type { ScriptRuntime } from "./runtime";
import { type ScriptRecord, type ScriptValue, setField, tagOf, valueTypeDefaults } from "./values";

/** Gets the runtime, then the receiver unless it is static, then its arguments. */
export type CompiledMethod = (rt: ScriptRuntime, ...rest: ScriptValue[]) => ScriptValue;

/** The default export of every content script. */
export interface ScriptModule {
  /** The main class. */
  readonly name?: string;
  readonly types: Readonly<Record<string, Readonly<Record<string, CompiledMethod>>>>;
  /** The declared fields of each class, with the names of their types. */
  readonly structs?: Readonly<Record<string, Readonly<Record<string, string>>>>;
  /** A mission that places its monsters itself. */
  readonly spawns?: boolean;
}

export class ScriptClasses {
  private readonly methods = new Map<string, Map<string, CompiledMethod>>();
  private readonly fields = new Map<string, [name: string, type: string][]>();

  /** Fields of a type that `defaults` doesn't list start as null. */
  constructor(
    module: ScriptModule,
    private readonly defaults = valueTypeDefaults,
  ) {
    this.merge(module);
  }

  /** Methods replace those of the same name, one by one; a class's fields are replaced as a whole. */
  merge({ types, structs = {} }: ScriptModule): void {
    for (const [type, methods] of Object.entries(types)) {
      const table = this.methods.get(type) ?? new Map<string, CompiledMethod>();
      this.methods.set(type, table);
      for (const [name, method] of Object.entries(methods))
        if (typeof method === "function") table.set(name, method);
    }
    for (const [type, fields] of Object.entries(structs)) this.fields.set(type, Object.entries(fields));
  }

  names(): string[] {
    return [...this.methods.keys()];
  }

  has(type: string): boolean {
    return this.methods.has(type);
  }

  method(type: string | undefined, name: string): CompiledMethod | undefined {
    return type === undefined ? undefined : this.methods.get(type)?.get(name);
  }

  /** Whether a value is what a coroutine method returns. */
  isIterator(value: ScriptValue): value is ScriptRecord {
    return this.method(tagOf(value), "MoveNext") !== undefined;
  }

  /** An object with its fields at their defaults. Its constructor has yet to run. */
  newObject(type: string): ScriptRecord {
    const object: ScriptRecord = { __t: type, _state: 0, _current: null };
    for (const [name, kind] of this.fields.get(type) ?? [])
      setField(object, name, this.defaults.get(kind)?.() ?? null);
    return object;
  }
}

/** A receiver of null calls the method as a static one. */
export const runMethod = (
  method: CompiledMethod,
  rt: ScriptRuntime,
  receiver: ScriptValue,
  args: readonly ScriptValue[],
): ScriptValue =>
  receiver === null || receiver === undefined ? method(rt, ...args) : method(rt, receiver, ...args);

export interface MemberName {
  readonly type: string;
  readonly member: string;
}

const splitNames = new Map<string, MemberName>();

/** "Type.Member" in its two parts. Scripts call the same few names in every frame, so the answers are kept. */
export function splitMemberName(name: string): MemberName {
  let parts = splitNames.get(name);
  if (!parts) {
    const dot = name.endsWith("..ctor") ? name.length - "..ctor".length : name.lastIndexOf(".");
    parts = { type: name.slice(0, Math.max(0, dot)), member: name.slice(dot + 1) };
    splitNames.set(name, parts);
  }
  return parts;
}
