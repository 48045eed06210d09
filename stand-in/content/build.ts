// Makes the sample content: runs the recipes whose sources have changed and removes what no recipe makes any more.
import { fork } from "node:child_process";
import { existsSync, readdirSync, readFileSync, rmdirSync, rmSync } from "node:fs";
import { createRequire } from "node:module";
import { availableParallelism } from "node:os";
import { basename, join, relative, resolve, sep } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { replaceFile } from "../files";
import { waitForLock } from "../lock.mjs";
import type { Done, Order } from "./run-recipe";
import { signScripts } from "./sign-scripts";
import { Sources } from "./sources";

export interface BuildOptions {
  /** The folder of the recipes. */
  readonly recipes?: string;
  /** The folder that holds assets/ and seed/. */
  readonly out?: string;
  /** Says which recipes to look at. The others stay as they are. */
  readonly only?: (name: string) => boolean;
  /** What the log calls it. */
  readonly what?: string;
  readonly log?: (line: string) => void;
}

interface Entry {
  readonly hash: string;
  readonly outputs: readonly string[];
  readonly ms: number;
}
type Manifest = Record<string, Entry>;

const here = fileURLToPath(new URL(".", import.meta.url));
const loader = pathToFileURL(createRequire(import.meta.url).resolve("tsx")).href;
const processes = Math.min(8, availableParallelism());
/** How the names begin of those that take longest, which begin first even when nothing is known of this machine. */
const longest = "monsters mounts m106 lairs splash sieges m104 hero- arenas trials town".split(" ");

function guessTime(name: string): number {
  const place = longest.findIndex((start) => name.startsWith(start));
  return place < 0 ? 1000 : 3000 * (longest.length - place);
}

/** Brings the sample content up to date. Fails after all other recipes are done when one of them fails. */
export async function buildContent(options: BuildOptions = {}): Promise<void> {
  const recipes = resolve(options.recipes ?? join(here, "recipes"));
  const out = resolve(options.out ?? join(here, "../../out"));
  // Two builds at once would delete each other's files, so the second one waits.
  const release = await waitForLock(join(out, "content.lock"), options.log ?? console.log);
  try {
    await build(recipes, out, options);
  } finally {
    release();
  }
}

async function build(
  recipes: string,
  out: string,
  { only = () => true, what = "the sample content", log = console.log }: BuildOptions,
): Promise<void> {
  const began = performance.now();
  const manifestFile = join(out, "content.json");
  const old = readManifest(manifestFile);
  const sources = new Sources();
  const manifest: Manifest = {};
  const stale: { name: string; file: string; hash: string; ms: number }[] = [];
  for (const name of recipeNames(recipes)) {
    const file = join(recipes, `${name}.ts`);
    const hash = sources.hash(file);
    const known = old[name];
    if (known) manifest[name] = known;
    const current = known?.hash === hash && known.outputs.every((path) => existsSync(join(out, path)));
    if (!current && only(name)) stale.push({ name, file, hash, ms: known?.ms ?? guessTime(name) });
  }

  const failed: string[] = [];
  if (stale.length > 0) {
    const names = stale.map(({ name }) => name).join(", ");
    log(`Making ${what}${stale.length > 9 ? ", which takes a minute" : `: ${names}`}`);
    stale.sort((a, b) => b.ms - a.ms);
    await Promise.all(
      Array.from({ length: Math.min(processes, stale.length) }, () =>
        work(async (make) => {
          for (let next = stale.shift(); next; next = stale.shift()) {
            const { name, file, hash } = next;
            const done = await make({ file, out });
            if ("error" in done) {
              failed.push(name);
              log(`${name}: ${done.error}`);
            } else {
              manifest[name] = { hash, ...done };
              writeManifest(manifestFile, manifest);
            }
          }
        }),
      ),
    );
  }

  const doubled = findDoubled(manifest);
  const made = Object.values(manifest).flatMap(({ outputs }) => outputs);
  removeOthers(out, new Set([...made, ...signScripts(out, made)]));
  if (JSON.stringify(manifest) !== JSON.stringify(old)) writeManifest(manifestFile, manifest);
  if (doubled) throw new Error(`Two recipes write ${doubled}`);
  if (failed.length > 0) throw new Error(`These recipes of the sample content failed: ${failed.join(", ")}`);
  const seconds = (performance.now() - began) / 1000;
  if (seconds > 1) log(`Made ${what} in ${seconds.toFixed(1)} s.`);
}

const recipeNames = (folder: string): string[] =>
  readdirSync(folder)
    .filter((file) => file.endsWith(".ts") && !file.endsWith(".test.ts"))
    .map((file) => basename(file, ".ts"))
    .sort();

function readManifest(file: string): Manifest {
  try {
    return JSON.parse(readFileSync(file, "utf8")) as Manifest;
  } catch {
    return {};
  }
}

const writeManifest = (file: string, manifest: Manifest): void => replaceFile(file, JSON.stringify(manifest));

/** Runs a job that may hand orders to a process of its own; to a new one when that has ended. */
async function work(job: (make: (order: Order) => Promise<Done>) => Promise<void>): Promise<void> {
  const start = () =>
    fork(join(here, "run-recipe.ts"), {
      // Much is made and thrown away.
      execArgv: ["--max-semi-space-size=32", "--import", loader],
      stdio: ["ignore", "inherit", "inherit", "ipc"],
    });
  let child = start();
  const make = (order: Order) =>
    new Promise<Done>((settle) => {
      if (!child.connected) child = start();
      const ended = (code: number | null, signal: string | null) =>
        settle({ error: `its process ended with ${signal ?? `code ${code}`}` });
      child.once("exit", ended);
      child.once("message", (done) => {
        child.off("exit", ended);
        settle(done as Done);
      });
      child.send(order);
    });
  try {
    await job(make);
  } finally {
    child.kill();
  }
}

function findDoubled(manifest: Manifest): string | undefined {
  const seen = new Set<string>();
  for (const { outputs } of Object.values(manifest)) {
    for (const path of outputs) {
      if (seen.has(path)) return path;
      seen.add(path);
    }
  }
  return undefined;
}

function removeOthers(out: string, wanted: ReadonlySet<string>): void {
  const visit = (folder: string): void => {
    let left = 0;
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      const path = join(folder, entry.name);
      if (entry.isDirectory()) visit(path);
      else if (!wanted.has(relative(out, path).split(sep).join("/"))) rmSync(path);
      if (existsSync(path)) left++;
    }
    if (left === 0) rmdirSync(folder);
  };
  for (const name of ["assets", "seed"]) {
    const folder = join(out, name);
    if (existsSync(folder)) visit(folder);
  }
}
