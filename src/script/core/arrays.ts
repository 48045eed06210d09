// The scripts' typed arrays: made with an element type, and filled from packed data.
import { fieldOf, type ScriptValue, scriptVector3 } from "./values";

type Reader = readonly [width: number, read: (bytes: DataView, at: number) => number];

const int32: Reader = [4, (bytes, at) => bytes.getInt32(at, true)];
const byte: Reader = [1, (bytes, at) => bytes.getUint8(at)];

const numberTypes: ReadonlyMap<string, Reader> = new Map<string, Reader>([
  ["Int32", int32],
  ["Single", [4, (bytes, at) => bytes.getFloat32(at, true)]],
  ["Int16", [2, (bytes, at) => bytes.getInt16(at, true)]],
  ["Byte", byte],
  ["Boolean", byte],
  ["Double", [8, (bytes, at) => bytes.getFloat64(at, true)]],
]);

const elementTypes = new WeakMap<object, string>();

export function newArray(length: number, type: string): ScriptValue[] {
  const array = Array.from({ length }, () =>
    numberTypes.has(type) ? 0 : type === "Vector3" ? scriptVector3() : null,
  );
  elementTypes.set(array, type);
  return array;
}

/** Reads a blob's pairs of hexadecimal digits into an array, as far as both reach. */
export function fillArray(array: ScriptValue, blob: ScriptValue): void {
  const digits = fieldOf(blob, "__blob");
  if (!Array.isArray(array) || typeof digits !== "string") return;
  const pairs = digits.match(/../gs) ?? [];
  const bytes = Uint8Array.from(pairs, (pair) =>
    /^[\da-f]{2}$/i.test(pair) ? Number.parseInt(pair, 16) : 0,
  );
  const [width, read] = numberTypes.get(elementTypes.get(array) ?? "") ?? int32;
  const view = new DataView(bytes.buffer);
  const count = Math.min(array.length, Math.floor(bytes.length / width));
  for (let i = 0; i < count; i += 1) array[i] = read(view, i * width);
}
