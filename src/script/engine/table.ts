// How the families of engine calls are written down.
import { type Call, type Rows, rowsFor } from "../core/plain-calls";
import type { ScriptHost } from "../host/host";

export { nothing } from "../core/plain-calls";

export type EngineCall = Call<ScriptHost>;
export type CallRows = Rows<ScriptHost>;
export const members = rowsFor<ScriptHost>;
