// A process of the generator: makes the recipes that it is told to, one after another, and writes their outputs.
import { existsSync, readFileSync } from "node:fs";
import { join, posix } from "node:path";
import { pathToFileURL } from "node:url";
import { replaceFile } from "../files";
import type { Output, Recipe } from "./recipe";

export interface Order {
  readonly file: string;
  readonly out: string;
}

export type Done = { readonly outputs: string[]; readonly ms: number } | { readonly error: string };

async function run({ file, out }: Order): Promise<Done> {
  const began = performance.now();
  const { recipe } = (await import(pathToFileURL(file).href)) as { recipe?: Recipe };
  if (!recipe) throw new Error("exports no `recipe`");
  const made = new Map<string, Uint8Array>();
  const output: Output = {
    write(path, data) {
      if (posix.normalize(path) !== path || !/^(assets|seed)\//.test(path) || path.includes(".."))
        throw new Error(`${path} is no path below assets/ or seed/`);
      if (made.has(path)) throw new Error(`${path} is written twice`);
      made.set(path, typeof data === "string" ? Buffer.from(data) : data);
    },
    json(path, value) {
      this.write(path, `${JSON.stringify(value)}\n`);
    },
  };
  await recipe.make(output);
  for (const [path, data] of made) writeChanged(join(out, path), data);
  return { outputs: [...made.keys()].sort(), ms: Math.round(performance.now() - began) };
}

/** Unchanged files keep their time, so that browsers keep their copies. */
function writeChanged(path: string, data: Uint8Array): void {
  if (!existsSync(path) || !readFileSync(path).equals(data)) replaceFile(path, data);
}

// Whoever ended the build wants no more files from it.
process.on("disconnect", () => process.exit());
process.on("message", (order: Order) => {
  run(order)
    .catch(
      (error: unknown): Done => ({ error: error instanceof Error ? (error.stack ?? "") : String(error) }),
    )
    // The build may have ended a moment ago; without a callback that would be an error to read.
    .then((done) => process.send?.(done, undefined, undefined, () => {}));
});
