// Events as the server sends them: the payload is always there, also when it says nothing.
import { keys } from "../../src/net/codes";
import { byteMap, encodeEvent, type WireFields } from "../../src/net/wire";
import type { Frame } from "./game/places";

const { actor, payload } = keys.frame;

/** An event about somebody of the place, or without a number about nobody in particular. */
export const eventFrame = (code: number, fields: WireFields = {}, about?: number): Frame =>
  encodeEvent(code, { ...(about !== undefined && { [actor]: about }), [payload]: byteMap(fields) });
