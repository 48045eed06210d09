// Files that are always whole, and that no two programs write at once.
import { mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from "node:fs";
import { uptime } from "node:os";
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

/** Makes the file, with this process's number in it. False while another process that lives has it. */
export function takeLock(file: string): boolean {
  mkdirSync(dirname(file), { recursive: true });
  for (;;) {
    try {
      writeFileSync(file, String(process.pid), { flag: "wx" });
      return true;
    } catch (error) {
      if (codeOf(error) !== "EEXIST") throw error;
    }
    if (isHeld(file)) return false;
    rmSync(file, { force: true });
  }
}

function isHeld(file: string): boolean {
  try {
    const { mtimeMs } = statSync(file);
    // Numbers are given anew when the machine starts.
    if (mtimeMs < Date.now() - uptime() * 1000) return false;
    const id = Number.parseInt(readFileSync(file, "utf8"), 10);
    // An empty file belongs to a process that is about to write its number, unless it died just then.
    if (Number.isNaN(id)) return Date.now() - mtimeMs < 1000;
    // A container that starts again gives its numbers anew as well.
    return id !== process.pid && process.kill(id, 0);
  } catch (error) {
    return codeOf(error) === "EPERM";
  }
}
