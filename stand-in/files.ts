// Files that are always whole.
import { mkdirSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

const codeOf = (error: unknown): string => (error as NodeJS.ErrnoException).code ?? "";

/** Milliseconds for which a reader may keep others from replacing a file. */
const patience = 1000;

/** Writes beside the old file and takes its place then, so that nobody ever reads half of it. */
export function replaceFile(path: string, data: string | Uint8Array, mode?: number): void {
  const part = `${path}.part`;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(part, data, { mode });
  for (const began = performance.now(); ; ) {
    try {
      renameSync(part, path);
      return;
    } catch (error) {
      // On Windows a file that somebody reads, such as a virus scanner, can't be replaced.
      if (!["EPERM", "EACCES", "EBUSY"].includes(codeOf(error)) || performance.now() - began > patience)
        throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 20);
    }
  }
}
