// Writes the description of a model file again without what goes without saying: clips and skeletons have much of that.

/** Keys that are left out with these values. What a buffer is for, every reader sees by its use. */
const usual: Readonly<Record<string, readonly unknown[]>> = {
  byteOffset: [0],
  interpolation: ["LINEAR"],
  mode: [4],
  target: [34962, 34963],
};

/** The fewest digits that are the same number to a reader of 32 bits. */
function briefly(value: number): number {
  for (let digits = 1; digits < 9; digits++) {
    const brief = Number(value.toPrecision(digits));
    if (Math.fround(brief) === value) return brief;
  }
  return value;
}

function shorter(key: string, value: unknown): unknown {
  if (Object.hasOwn(usual, key) && usual[key].includes(value)) return undefined;
  if (!Array.isArray(value)) return value;
  if (key === "min" || key === "max") return value.map(briefly);
  if (key === "translation" || key === "rotation" || key === "scale")
    return value.map((part: number) => Math.round(part * 1e5) / 1e5);
  return value;
}

export function shortened(file: Uint8Array): Uint8Array {
  const old = Buffer.from(file);
  const end = 20 + old.readUInt32LE(12);
  const text = Buffer.from(JSON.stringify(JSON.parse(old.toString("utf8", 20, end), shorter)));
  const padded = Buffer.alloc(Math.ceil(text.length / 4) * 4, " ");
  text.copy(padded);
  const out = Buffer.concat([old.subarray(0, 20), padded, old.subarray(end)]);
  out.writeUInt32LE(out.length, 8);
  out.writeUInt32LE(padded.length, 12);
  return out;
}
