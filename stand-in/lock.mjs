// @ts-check
// A file that one process at a time has. In plain JavaScript, since the packages' installation needs it as well.
import { mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from "node:fs";
import { constants, uptime } from "node:os";
import { dirname } from "node:path";

const codeOf = (/** @type {unknown} */ error) => /** @type {NodeJS.ErrnoException} */ (error).code;

/** After this time somebody who waits is told for whom. */
const silence = 5000;

const signals = /** @type {const} */ (["SIGINT", "SIGTERM", "SIGHUP"]);
let held = 0;

/**
 * A signal that nobody hears ends a process without its "exit" event, and its locks would stay.
 * @param {(typeof signals)[number]} signal
 */
function endOrderly(signal) {
  if (process.listenerCount(signal) === 1) process.exit(128 + constants.signals[signal]);
}

/**
 * Makes the file, with this process's number in it, until the answer is called or the process ends. Null while another
 * process that lives has it.
 * @param {string} file
 * @returns {(() => void) | null}
 */
export function takeLock(file) {
  if (!take(file)) return null;
  const release = () => {
    process.off("exit", release);
    if (--held === 0) for (const signal of signals) process.off(signal, endOrderly);
    rmSync(file, { force: true });
  };
  process.on("exit", release);
  if (held++ === 0) for (const signal of signals) process.on(signal, endOrderly);
  return release;
}

/**
 * The same, as soon as nobody else has it.
 * @param {string} file
 * @param {(line: string) => void} log
 * @returns {Promise<() => void>}
 */
export async function waitForLock(file, log) {
  let told = false;
  for (const began = performance.now(); ; ) {
    const release = takeLock(file);
    if (release) return release;
    if (!told && performance.now() - began > silence) {
      told = true;
      log(`Waiting for process ${holderOf(file)} to finish. If that isn't the game, delete ${file}`);
    }
    await new Promise((done) => setTimeout(done, 100));
  }
}

/**
 * The number of the process that has the file; an empty text while that is about to write it.
 * @param {string} file
 */
function holderOf(file) {
  try {
    return readFileSync(file, "utf8").split("\n")[0];
  } catch {
    return "";
  }
}

/**
 * @param {string} file
 * @returns {boolean}
 */
function take(file) {
  mkdirSync(dirname(file), { recursive: true });
  for (;;) {
    try {
      writeFileSync(file, String(process.pid), { flag: "wx" });
      return true;
    } catch (error) {
      if (codeOf(error) !== "EEXIST") throw error;
    }
    if (stateOf(file) === "held") return false;
    // Only who has this one may replace a dead process's file, or a second one would replace the first one's.
    const next = `${file}.next`;
    if (!take(next)) return false;
    const state = stateOf(file);
    if (state === "dead") {
      renameSync(next, file);
      return true;
    }
    rmSync(next, { force: true });
    if (state === "held") return false;
  }
}

/**
 * @param {string} file
 * @returns {"free" | "held" | "dead"}
 */
function stateOf(file) {
  try {
    const { mtimeMs } = statSync(file);
    // Numbers are given anew when the machine starts.
    if (mtimeMs < Date.now() - uptime() * 1000) return "dead";
    const id = Number.parseInt(readFileSync(file, "utf8"), 10);
    // An empty file belongs to a process that is about to write its number, unless it died just then.
    if (Number.isNaN(id)) return Date.now() - mtimeMs < 1000 ? "held" : "dead";
    // A container that starts again gives its numbers anew as well.
    if (id === process.pid) return "dead";
    process.kill(id, 0);
    return "held";
  } catch (error) {
    const code = codeOf(error);
    return code === "ESRCH" ? "dead" : code === "ENOENT" ? "free" : "held";
  }
}
