import { describe, expect, test } from "vitest";
import { type Random, randomInt, seededRandom } from "../core/random";
import {
  byteMap,
  decodeParams,
  decodeRequest,
  encodedParam,
  encodeEvent,
  encodeParams,
  encodeRequest,
  encodeResponse,
  FrameReader,
  FrameWriter,
  intList,
  readValue,
  textBytes,
  typed,
  type WireInput,
  type WireValue,
  writeValue,
} from "./wire";

const hex = (bytes: Uint8Array): string => Buffer.from(bytes).toString("hex");
const bytes = (text: string): Uint8Array => new Uint8Array(Buffer.from(text.replaceAll(" ", ""), "hex"));

function written(value: WireInput): Uint8Array {
  const writer = new FrameWriter();
  writeValue(writer, value);
  return writer.done();
}

function read(data: Uint8Array): WireValue {
  const reader = new FrameReader(data);
  const value = readValue(reader, reader.u8());
  expect(reader.position).toBe(data.length);
  return value;
}

describe("frames, byte by byte", () => {
  const { short, byte } = typed;
  const move = {
    122: short(50),
    123: short(0),
    124: short(-100),
    125: short(0),
    126: short(0),
    128: short(0),
  };
  test.each<[string, Uint8Array, string]>([
    ["payload without entries", encodeParams(24, {}), "18 00 0000"],
    ["payload", encodeParams(151, { 22: "a", 21: 2 }), "97 00 0002 15 69 00000002 16 73 0001 61"],
    [
      "a map keeps its order",
      encodeParams(
        1,
        new Map([
          [22, true],
          [21, false],
        ]),
      ),
      "01 00 0002 16 6f01 15 6f00",
    ],
    ["request 24", encodeRequest(1, 24, {}), "02 0001 18 00 0000"],
    [
      "request 151",
      encodeRequest(2, 151, { 21: 0, 22: "", 23: "", 24: "" }),
      "02 0002 97 00 0004 15 69 00000000 16 73 0000 17 73 0000 18 73 0000",
    ],
    [
      "its response",
      encodeResponse(2, 151, { 31: 1, 41: 1 }),
      "03 0002 0003 3c 69 00000097 1f 69 00000001 29 69 00000001",
    ],
    [
      "event 62",
      encodeEvent(62, { 9: 7, 42: byteMap({}) }),
      "04 0000 0003 3c 69 0000003e 09 69 00000007 2a 68 0000",
    ],
    [
      "a move",
      encodeRequest(3, 253, { 244: byte(71), 245: byteMap(move) }),
      "02 0003 fd 00 0002 f4 62 47 f5 68 0006 62 7a 6b 0032 62 7b 6b 0000 62 7c 6b ff9c 62 7d 6b 0000 62 7e 6b 0000 62 80 6b 0000",
    ],
  ])("%s", (_, frame, expected) => {
    expect(hex(frame)).toBe(expected.replaceAll(" ", ""));
  });
});

describe("values", () => {
  test.each<[string, WireInput, string, WireValue]>([
    ["whole number", 3, "69 00000003", 3],
    ["fraction", 3.5, "66 40600000", 3.5],
    ["no number", Number.NaN, "66 7fc00000", Number.NaN],
    ["true", true, "6f 01", true],
    ["null", null, "2a", null],
    ["nothing", undefined, "2a", null],
    ["64-bit integer", -2n, "6c fffffffffffffffe", -2n],
    ["byte of -1", typed.byte(-1), "62 ff", 255],
    ["short", typed.short(-2), "6b fffe", -2],
    ["long of a number", typed.long(2 ** 40), "6c 0000010000000000", 2n ** 40n],
    ["double", typed.double(0.1), "64 3fb999999999999a", 0.1],
    ["Thai text", "กา", "73 0006 e0b881 e0b8b2", "กา"],
    ["empty list", [], "7a 0000", []],
    ["list of texts", ["a", "b"], "61 0002 0001 61 0001 62", ["a", "b"]],
    ["mixed list", ["a", 1], "7a 0002 73 0001 61 69 00000001", ["a", 1]],
    ["integer list", Int32Array.of(1, -1), "6e 00000002 00000001 ffffffff", Int32Array.of(1, -1)],
    ["bytes", Uint8Array.of(7, 8), "78 00000002 07 08", Uint8Array.of(7, 8)],
    ["record", { a: 1 }, "68 0001 73 0001 61 69 00000001", new Map([["a", 1]])],
    ["map", new Map([[typed.byte(9), null]]), "68 0001 62 09 2a", new Map([[9, null]])],
  ])("%s", (_, value, expected, back) => {
    const data = written(value);
    expect(hex(data)).toBe(expected.replaceAll(" ", ""));
    expect(read(data)).toEqual(back);
  });

  test("an array of one type can be read", () => {
    expect(read(bytes("79 0003 6b 0001 0002 ffff"))).toEqual([1, 2, -1]);
  });

  test("bytes are copied out of the frame", () => {
    const frame = Buffer.from(bytes("78 00000001 07"));
    const value = read(frame);
    frame.fill(0);
    expect(value).toEqual(Uint8Array.of(7));
  });

  test.each(
    [
      [
        "",
        "plain",
        "ก",
        "a\u0000b",
        "\ufeffmark",
        "🐺 and กุ้ง",
        "x".repeat(39),
        "é".repeat(41),
        "ก".repeat(10_922),
      ],
    ].flat(),
  )("the text %j comes back", (text) => {
    const data = written(text);
    expect(read(data)).toBe(text);
    expect(data.length).toBe(3 + textBytes(text));
  });

  test.each(["ff", "e0b8", "e0808041", "eda08041", "c080", "61 f09f"])(
    "malformed text %s is mended",
    (data) => {
      const text = bytes(data);
      const frame = Uint8Array.of(115, 0, text.length, ...text);
      expect(read(frame)).toBe(new TextDecoder().decode(text));
    },
  );
});

describe("what the format can't carry is refused", () => {
  test.each<[string, () => unknown]>([
    ["a whole number beyond 32 bits", () => written(2 ** 31)],
    ["a short beyond 16 bits", () => written(typed.short(32_768))],
    ["a short that is no number", () => written(typed.short(Number.NaN))],
    ["a long beyond 64 bits", () => written(2n ** 63n)],
    ["a text of too many bytes", () => written("ก".repeat(10_923))],
    ["a long text", () => written("a".repeat(32_768))],
    ["a long list", () => written(new Array(32_768).fill(1))],
    ["a key beyond a byte", () => encodeParams(1, { 256: 1 })],
    ["a key that is no number", () => encodeParams(1, { a: 1 } as Record<string, number>)],
    ["an integer list's number", () => intList([2 ** 31], 8)],
  ])("%s", (_, write) => {
    expect(write).toThrow(RangeError);
    // The next frame is written as if nothing had been.
    expect(hex(encodeParams(24, {}))).toBe("18000000");
  });
});

const letters = [..."aZ%,0กุ้é🐺"];

/** Any value that the writer takes, with what comes back for it. */
function anyValue(random: Random, depth = 0): [value: WireInput, back: WireValue] {
  const int = (low: number, high: number) => randomInt(low, high, random);
  const text = Array.from({ length: int(0, 60) }, () => letters[int(0, letters.length - 1)]).join("");
  const list = () => Array.from({ length: int(0, 5) }, () => anyValue(random, depth + 1));
  const short = int(-32_768, 32_767);
  const real = random();
  const kinds: (() => [WireInput, WireValue])[] = [
    () => [null, null],
    () => [true, true],
    () => [short * 65_536, short * 65_536],
    () => [typed.short(short), short],
    () => [real, Math.fround(real)],
    () => [typed.double(real), real],
    () => [BigInt(short), BigInt(short)],
    () => [Int32Array.of(short, 7), Int32Array.of(short, 7)],
    () => [text, text],
    () => {
      const items = list();
      return [items.map(([value]) => value), items.map(([, back]) => back)];
    },
    () => {
      const items = list();
      const fields = new Map(items.map(([value], i) => [i * 50, value]));
      return [byteMap(fields), new Map(items.map(([, back], i) => [i * 50, back]))];
    },
  ];
  // The last two kinds hold others.
  return kinds[int(0, kinds.length - (depth > 3 ? 3 : 1))]?.() ?? [null, null];
}

test("random messages survive the way there and back, and no cut one is taken", () => {
  const random = seededRandom(7);
  for (let round = 0; round < 300; round++) {
    const entries = Array.from(
      { length: randomInt(1, 6, random) },
      (_, i) => [i * 40, ...anyValue(random)] as const,
    );
    const fields = new Map(entries.map(([key, value]) => [key, value]));
    const frame = encodeRequest(round, 92, fields);
    expect(decodeRequest(frame)).toEqual({
      id: round,
      code: 92,
      params: new Map(entries.map(([key, , back]) => [key, back])),
    });
    for (const end of [0, 2, 6, randomInt(7, frame.length - 1, random), frame.length - 1])
      expect(() => decodeRequest(frame.subarray(0, end))).toThrow();
  }
});

test("an unknown type fails by name", () => {
  expect(() => decodeParams(bytes("0001 01 3f"))).toThrow("WireType 0x3f not supported");
});

test("a frame of a few bytes can't ask for endless lists", () => {
  const many = `79 7fff 79 ${"7fff2a".repeat(32_767)}`;
  expect(() => read(bytes(many))).toThrow("no such list");
});

test("one value can be passed on in the bytes it came in", () => {
  const payload = byteMap({ 150: typed.short(3), 151: typed.double(0.25) });
  const request = encodeRequest(5, 92, { 42: payload, 60: typed.byte(150) });
  const same = encodedParam(request, 42);
  expect(hex(encodeEvent(150, { 42: same }))).toBe(hex(encodeEvent(150, { 42: payload })));
  expect(encodedParam(request, 43)).toBeNull();
});
