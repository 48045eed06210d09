// How the families of engine calls are written down.
import type { ScriptValue } from "../core/values";
import type { ScriptHost } from "../host/host";

/**
 * One member of a class that scripts were written against. The signature has a letter for each argument. Yes and no
 * are 1 and 0; a member that returns nothing gives the script null.
 */
export type EngineCall = (
  args: readonly ScriptValue[],
  self: ScriptValue,
  host: ScriptHost,
  signature: string,
) => ScriptValue;

export type CallRows = readonly (readonly [key: string, call: EngineCall])[];

/** The members of a type. Several types, or several members, that do the same are named together, with blanks. */
export const members = (types: string, calls: Readonly<Record<string, EngineCall>>): CallRows =>
  types
    .split(" ")
    .flatMap((type) =>
      Object.entries(calls).flatMap(([names, call]) =>
        names.split(" ").map((name) => [`${type}.${name}`, call] as const),
      ),
    );

/** For what scripts may call, but what has no meaning in this client. */
export const nothing: EngineCall = () => null;
