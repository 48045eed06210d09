// Answers the calls that no script defines: one table of all the engine's and the game's members, and a way out for
// the rest.
import { splitMemberName } from "../core/classes";
import { plainCalls } from "../core/plain-calls";
import { hasField, isRecord, NullObject, type ScriptValue, setField, textOf } from "../core/values";
import type { ScriptHost } from "../host/host";
import { storyCall } from "../host/messages";
import { characterCalls } from "./characters";
import { gameCalls } from "./game";
import { guiCalls } from "./gui";
import { languageCalls } from "./language";
import { mathsCalls } from "./maths";
import { sceneCalls } from "./scene";
import type { EngineCall } from "./table";
import { transformCalls } from "./transform";
import { viewCalls } from "./view";

const engineCalls: ReadonlyMap<string, EngineCall> = new Map([
  ...plainCalls,
  ...languageCalls,
  ...mathsCalls,
  ...sceneCalls,
  ...transformCalls,
  ...viewCalls,
  ...guiCalls,
  ...gameCalls,
  ...characterCalls,
]);

const accessorLength = "get_".length;

export function extern(
  host: ScriptHost,
  name: string,
  signature: string,
  self: ScriptValue,
  args: readonly ScriptValue[],
): ScriptValue {
  const call = engineCalls.get(name);
  if (call) return call(args, self, host, signature) ?? null;
  if (isRecord(self) && !(self instanceof Map)) {
    const { member } = splitMemberName(name);
    const field = member.slice(accessorLength);
    if (self.__t === "StoryGui") return storyCall(host, member, args);
    if (self.__t === "GameGui" && member === "newGameMessage") {
      host.ctx.notice(textOf(args[0]));
      return null;
    }
    // Properties that the table doesn't know are plain fields.
    if (member.startsWith("get_") && hasField(self, field)) return self[field];
    if (member.startsWith("set_")) {
      setField(self, field, host.rt.cp(args[0]));
      return null;
    }
  }
  host.warn(`extern ${name}(${signature})`);
  return NullObject;
}
