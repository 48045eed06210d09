// How fast messages become bytes and values again, beside JSON in the same run.
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { byteMap, decodeParams, encodeParams, typed, type WireInput } from "../src/net/wire";

type Fields = Readonly<Record<number, string | number | Readonly<Record<string, number>>>>;
interface Message {
  readonly top: Fields;
  /** The nested map under key 42. */
  readonly payload?: Fields;
}

const woods = Array.from({ length: 60 }, (_, i) => i);
const messages: Readonly<Record<string, Message>> = {
  "a move": {
    top: { 60: 71, 9: 17 },
    payload: { 122: 1250, 123: 0, 124: -310, 125: 4120, 126: -707, 128: 707 },
  },
  "a player": {
    top: { 60: 66, 9: 17 },
    payload: {
      ...{ 9: 17, 81: 12, 72: "ทามซิน", 82: "Tamsin99", 76: 55, 73: "wlf", 74: 103, 101: 820 },
      ...{ 122: 1250, 123: 0, 124: -310, 126: -141, 128: 141, 166: "a_all33", 83: "Lantern Row%312%2" },
      ...{ 116: "w_wlf15,a_wlf,c_all19,b_all07,t_mal46", 160: "p_dog3", 161: "", 174: 0, 175: 0 },
    },
  },
  "a bag of 60": {
    top: {
      60: 224,
      48: 60_000,
      117: Object.fromEntries(woods.map((i) => [`m_wood${i}`, i + 1])),
      152: woods.map((i) => `m_wood${i}%n${i + 1}%s${i}${i % 3 ? "" : "%a5%r3%e1"}`).join(),
    },
  },
  "a mission snapshot": {
    top: { 60: 183, 9: 3 },
    payload: {
      9: 3,
      151: 5,
      150: JSON.stringify(woods.slice(20).map((i) => [i, 820 + i, 12.25 + i, 0, -31.5, 1.57, 0])),
    },
  },
};

const isPlace = (key: number): boolean => key >= 122 && key <= 128;

/** What the game's busy senders hand over: maps, with places as short integers. */
function ownForm({ top, payload }: Message): ReadonlyMap<number, WireInput> {
  const own = (key: number, value: Fields[number]): WireInput => {
    if (typeof value === "object") return new Map(Object.entries(value));
    return typeof value === "number" && isPlace(key) ? typed.short(value) : value;
  };
  const mapOf = (fields: Fields): Map<number, WireInput> =>
    new Map(Object.entries(fields).map(([key, value]) => [Number(key), own(Number(key), value ?? 0)]));
  const fields = mapOf(top);
  return payload ? fields.set(42, byteMap(mapOf(payload))) : fields;
}

let sink: unknown;
const rounds = 15;
const calls = 4000;

/** The best nanoseconds a call of each, taken in turns so that a busy machine troubles both alike. */
function race(...runners: (() => unknown)[]): number[] {
  const best = runners.map(() => Number.POSITIVE_INFINITY);
  for (let round = 0; round < rounds; round++) {
    runners.forEach((run, i) => {
      const start = performance.now();
      for (let call = 0; call < calls; call++) sink = run();
      best[i] = Math.min(best[i] ?? 0, ((performance.now() - start) / calls) * 1e6);
    });
  }
  return best;
}

setFlagsFromString("--expose-gc");
const collect = runInNewContext("gc") as () => void;

/** Bytes of memory that a call takes and its result doesn't keep. */
function leftOver(run: () => unknown): number {
  const kept = new Array<unknown>(calls).fill(null);
  const used = (): number => process.memoryUsage().heapUsed;
  collect();
  const before = used();
  for (let i = 0; i < calls; i++) kept[i] = run();
  const taken = used() - before;
  collect();
  const held = used() - before;
  sink = kept;
  return Math.max(0, (taken - held) / calls);
}

export default function benchWire(): void {
  console.log("Nanoseconds a message (times faster than JSON), and bytes of memory left over.");
  console.log("A map that grows leaves its smaller tables: that much belongs to the values.");
  const rows = Object.entries(messages).map(([name, message]) => {
    const fields = ownForm(message);
    const plain = message.payload ? { ...message.top, 42: message.payload } : message.top;
    const frame = encodeParams(0, fields).slice(2);
    const writeJson = (): Buffer => Buffer.from(JSON.stringify(plain));
    const json = writeJson();
    const write = (): unknown => encodeParams(0, fields);
    const read = (): unknown => decodeParams(frame);
    const [write1 = 0, write2 = 0] = race(write, writeJson);
    const [read1 = 0, read2 = 0] = race(read, () => JSON.parse(json.toString()));
    const times = (own: number, other: number): string => `${own.toFixed(0)} (${(other / own).toFixed(1)}x)`;
    return {
      message: name,
      bytes: frame.length,
      write: times(write1, write2),
      read: times(read1, read2),
      "left by write": leftOver(write).toFixed(0),
      "left by read": leftOver(read).toFixed(0),
    };
  });
  console.table(Object.fromEntries(rows.map(({ message, ...row }) => [message, row])));
  if (sink === undefined) throw new Error("Nothing was measured");
}
