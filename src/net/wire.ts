// Bytes to values and back: the typed values, maps and frames that the client and its game server exchange.

import { FrameReader, FrameWriter, refuse } from "./bytes";

export { FrameReader, FrameWriter, intList, textBytes } from "./bytes";

/** The code byte in front of every value. */
const WireType = {
  Null: 42,
  Bool: 111,
  Byte: 98,
  Short: 107,
  Int: 105,
  Long: 108,
  Float: 102,
  Double: 100,
  String: 115,
  ByteArray: 120,
  /** Many values of one type. Read only: the writer has no use for it. */
  Array: 121,
  StringArray: 97,
  IntArray: 110,
  Hashtable: 104,
  ObjectArray: 122,
} as const;

/** A value as it comes off the wire. Only a Long gives a bigint. */
export type WireValue =
  null | boolean | number | bigint | string | Uint8Array | Int32Array | WireValue[] | WireMap;
type WireMap = Map<WireValue, WireValue>;
/** What a request, a response or an event carries: one-byte keys, decoded values. */
export type WireParams = Map<number, WireValue>;

/** A value that can be written. Plain numbers go out as Int or Float; `typed` gives the other widths. */
export type WireInput =
  | undefined
  | null
  | boolean
  | number
  | bigint
  | string
  | Uint8Array
  | Int32Array
  | TypedValue
  | EncodedValue
  | ByteMap
  | readonly WireInput[]
  | ReadonlyMap<WireInput, WireInput>
  | { readonly [name: string]: WireInput };
/** One-byte keys and values to write. A record goes out in rising key order, a map in its own. */
export type WireFields = { readonly [key: number]: WireInput } | ReadonlyMap<number, WireInput>;

type NumberCode = (typeof WireType)["Byte" | "Short" | "Int" | "Long" | "Float" | "Double"];

/** A number that goes out in a width of its own. Made by `typed` only. */
class TypedValue {
  constructor(
    readonly code: NumberCode,
    readonly value: number | bigint,
  ) {}
}

export type { TypedValue };

export const typed = {
  byte: (value: number): TypedValue => new TypedValue(WireType.Byte, value),
  short: (value: number): TypedValue => new TypedValue(WireType.Short, value),
  int: (value: number): TypedValue => new TypedValue(WireType.Int, value),
  long: (value: number | bigint): TypedValue => new TypedValue(WireType.Long, BigInt(value)),
  float: (value: number): TypedValue => new TypedValue(WireType.Float, value),
  double: (value: number): TypedValue => new TypedValue(WireType.Double, value),
};

/** A value that is already in bytes, code byte included: it goes on exactly as it came. */
export class EncodedValue {
  constructor(readonly bytes: Uint8Array) {}
}

/** A nested map with one-byte keys, as in-game actions, relays and event payloads carry them. */
export class ByteMap {
  constructor(readonly fields: WireFields) {}
}
export const byteMap = (fields: WireFields): ByteMap => new ByteMap(fields);

/** Writes one value with its code byte. */
export function writeValue(writer: FrameWriter, value: WireInput): void {
  switch (typeof value) {
    case "number":
      if (Number.isInteger(value)) {
        writer.u8(WireType.Int);
        writer.i32(value);
      } else {
        writer.u8(WireType.Float);
        writer.f32(value);
      }
      return;
    case "string":
      writer.u8(WireType.String);
      writer.str(value);
      return;
    case "boolean":
      writer.u8(WireType.Bool);
      writer.u8(value ? 1 : 0);
      return;
    case "bigint":
      writer.u8(WireType.Long);
      writer.i64(value);
      return;
    case "undefined":
      writer.u8(WireType.Null);
      return;
  }
  if (value === null) writer.u8(WireType.Null);
  else if (value instanceof TypedValue) writeTyped(writer, value);
  else if (value instanceof Map) {
    writer.u8(WireType.Hashtable);
    writer.count(value.size);
    value.forEach(writePair, writer);
  } else if (value instanceof Uint8Array) {
    writer.u8(WireType.ByteArray);
    writer.i32(value.length);
    writer.bytes(value);
  } else if (value instanceof Int32Array) {
    writer.u8(WireType.IntArray);
    writer.i32(value.length);
    for (const item of value) writer.i32(item);
  } else if (Array.isArray(value)) writeList(writer, value);
  else if (value instanceof ByteMap) {
    writer.u8(WireType.Hashtable);
    writeFields(writer, value.fields, true);
  } else if (value instanceof EncodedValue) writer.bytes(value.bytes);
  else {
    const names = Object.keys(value);
    writer.u8(WireType.Hashtable);
    writer.count(names.length);
    for (const name of names) {
      writer.u8(WireType.String);
      writer.str(name);
      writeValue(writer, (value as Record<string, WireInput>)[name]);
    }
  }
}

// The entries of a map are written by functions whose `this` is the writer: so they need no memory of their own.
function writePair(this: FrameWriter, value: WireInput, key: WireInput): void {
  writeValue(this, key);
  writeValue(this, value);
}

function writeTyped(writer: FrameWriter, { code, value }: TypedValue): void {
  writer.u8(code);
  if (typeof value === "bigint") writer.i64(value);
  else if (code === WireType.Short) writer.i16(value);
  else if (code === WireType.Byte) writer.u8(value);
  else if (code === WireType.Int) writer.i32(value);
  else if (code === WireType.Float) writer.f32(value);
  else writer.f64(value);
}

function writeList(writer: FrameWriter, list: readonly WireInput[]): void {
  const texts = list.length > 0 && list.every((item) => typeof item === "string");
  writer.u8(texts ? WireType.StringArray : WireType.ObjectArray);
  writer.count(list.length);
  for (const item of list) {
    if (texts) writer.str(item as string);
    else writeValue(writer, item);
  }
}

/** Reads the body of a value whose code byte has been read. */
export function readValue(reader: FrameReader, code: number): WireValue {
  switch (code) {
    case WireType.Null:
      return null;
    case WireType.Bool:
      return reader.u8() !== 0;
    case WireType.Byte:
      return reader.u8();
    case WireType.Short:
      return reader.i16();
    case WireType.Int:
      return reader.i32();
    case WireType.Long:
      return reader.i64();
    case WireType.Float:
      return reader.f32();
    case WireType.Double:
      return reader.f64();
    case WireType.String:
      return reader.str();
    case WireType.ByteArray:
      return reader.bytes(reader.i32());
    case WireType.IntArray:
      return reader.ints(reader.i32());
    case WireType.StringArray: {
      const list: string[] = [];
      for (let left = reader.count(); left > 0; left--) list.push(reader.str());
      return list;
    }
    case WireType.ObjectArray: {
      const list: WireValue[] = [];
      for (let left = reader.count(); left > 0; left--) list.push(readValue(reader, reader.u8()));
      return list;
    }
    case WireType.Array: {
      const list: WireValue[] = [];
      let left = reader.count();
      const itemCode = reader.u8();
      for (; left > 0; left--) list.push(readValue(reader, itemCode));
      return list;
    }
    case WireType.Hashtable: {
      const map: WireMap = new Map();
      for (let left = reader.count(); left > 0; left--) {
        const key = readValue(reader, reader.u8());
        map.set(key, readValue(reader, reader.u8()));
      }
      return map;
    }
  }
  throw new Error(`WireType 0x${code.toString(16)} not supported`);
}

/**
 * Writes the entry count and the entries. A key is one bare byte; inside a value it has its code byte too.
 * A response or an event begins with its operation's or its own code, under key 60.
 */
function writeFields(writer: FrameWriter, fields: WireFields, nested = false, code?: number): void {
  const extra = code === undefined ? 0 : 1;
  const write = nested ? writeNestedField : writeField;
  if (fields instanceof Map) {
    writer.count(fields.size + extra);
    if (code !== undefined) writeField.call(writer, code, 60);
    fields.forEach(write, writer);
    return;
  }
  const keys = Object.keys(fields);
  writer.count(keys.length + extra);
  if (code !== undefined) writeField.call(writer, code, 60);
  for (const key of keys) write.call(writer, (fields as Record<string, WireInput>)[key], Number(key));
}

function writeField(this: FrameWriter, value: WireInput, key: number): void {
  if (!(key >= 0 && key <= 255)) refuse("this key", key);
  this.u8(key);
  writeValue(this, value);
}

function writeNestedField(this: FrameWriter, value: WireInput, key: number): void {
  this.u8(WireType.Byte);
  writeField.call(this, value, key);
}

function readFields(reader: FrameReader): WireParams {
  const params: WireParams = new Map();
  for (let left = reader.count(); left > 0; left--) {
    const key = reader.u8();
    params.set(key, readValue(reader, reader.u8()));
  }
  return params;
}

// One writer and one reader serve every frame: neither ever waits.
const shared = new FrameWriter();
const sharedReader = new FrameReader(new Uint8Array(0));

function writeRequest(code: number, fields: WireFields): void {
  shared.u8(code);
  shared.u8(0);
  writeFields(shared, fields);
}

/** The payload of a request. */
export function encodeParams(code: number, fields: WireFields): Uint8Array<ArrayBuffer> {
  shared.reset();
  writeRequest(code, fields);
  return shared.done();
}

/** Reads the payload of a response or an event, which begins at the given byte. */
export const decodeParams = (payload: Uint8Array, start = 0): WireParams =>
  readFields(sharedReader.reset(payload, start));

/** The first byte of a frame. */
export const FrameKind = { request: 2, response: 3, event: 4, heartbeat: 240 } as const;

function startFrame(kind: number, id: number): void {
  shared.reset();
  shared.u8(kind);
  shared.u8(id >> 8);
  shared.u8(id);
}

export function encodeRequest(id: number, code: number, fields: WireFields): Uint8Array<ArrayBuffer> {
  startFrame(FrameKind.request, id);
  writeRequest(code, fields);
  return shared.done();
}

// The server's side of the same frames.

export interface WireRequest {
  readonly id: number;
  readonly code: number;
  readonly params: WireParams;
}

const requestStart = 5;

/** Reads a request frame; fails on any other and on one that ends too early. */
export function decodeRequest(frame: Uint8Array): WireRequest {
  const reader = sharedReader.reset(frame);
  if (reader.u8() !== FrameKind.request) throw new Error("Not a request");
  const id = (reader.u8() << 8) | reader.u8();
  const code = reader.u8();
  reader.position = requestStart;
  return { id, code, params: readFields(reader) };
}

/** One value of a request in the bytes it came in, to be passed on unchanged. */
export function encodedParam(frame: Uint8Array, wanted: number): EncodedValue | null {
  const reader = sharedReader.reset(frame, requestStart);
  for (let left = reader.count(); left > 0; left--) {
    const key = reader.u8();
    const start = reader.position;
    readValue(reader, reader.u8());
    if (key === wanted) return new EncodedValue(new Uint8Array(frame.subarray(start, reader.position)));
  }
  return null;
}

/** A response frame: the operation's code, then the reply. */
export function encodeResponse(id: number, code: number, reply: WireFields): Uint8Array<ArrayBuffer> {
  startFrame(FrameKind.response, id);
  writeFields(shared, reply, false, code);
  return shared.done();
}

/** An event frame: its code, then 9 (the actor), 42 (the payload, a byte map) and what else the event carries. */
export function encodeEvent(code: number, fields: WireFields): Uint8Array<ArrayBuffer> {
  startFrame(FrameKind.event, 0);
  writeFields(shared, fields, false, code);
  return shared.done();
}
