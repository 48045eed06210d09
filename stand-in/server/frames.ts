// Events as the server sends them: the payload is always there, also when it says nothing.
import { byteMap, encodeEvent, type WireFields } from "../../src/net/wire";
import type { Frame } from "./places";

export const eventFrame = (code: number, payload: WireFields = {}, top: WireFields = {}): Frame =>
  encodeEvent(code, { ...top, 42: byteMap(payload) });
