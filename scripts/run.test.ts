// The way into every command, in a folder of its own and with an npm that only notes what it was asked.
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join, resolve } from "node:path";
import { text } from "node:stream/consumers";
import { transformSync } from "esbuild";
import { afterEach, beforeEach, expect, test } from "vitest";

let folder = "";
const path = (name: string): string => join(folder, name);

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "run-"));
  for (const name of ["scripts", "stand-in", "bin", "out"]) mkdirSync(path(name));
  for (const name of ["scripts/run.mjs", "scripts/run-command.mjs", "stand-in/lock.mjs"])
    copyFileSync(name, path(name));
  writeFileSync(path("scripts/greet.ts"), `console.log("hello")`);
  writeFileSync(path("scripts/play.ts"), `console.log("plays"); setInterval(() => {}, 1000)`);
  const npm = `#!/bin/sh
echo "$1" >> asked
sleep 0.3
mkdir -p node_modules
ln -sfn "${resolve("node_modules/tsx")}" node_modules/tsx
[ -e full ] && rm full && echo "npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device, write" >&2
echo whole > node_modules/.package-lock.json`;
  writeFileSync(path("bin/npm"), npm, { mode: 0o755 });
});
afterEach(() => rmSync(folder, { recursive: true, force: true, maxRetries: 9 }));

function start(program: string, ...words: string[]): ChildProcess & { stdout: NodeJS.ReadableStream } {
  const PATH = `${path("bin")}${delimiter}${process.env["PATH"]}`;
  return spawn(program, words, {
    cwd: folder,
    env: { ...process.env, PATH, npm_lifecycle_event: "start" },
    stdio: ["ignore", "pipe", "inherit"],
  }) as ChildProcess & { stdout: NodeJS.ReadableStream };
}
const greet = (): Promise<string> => text(start(process.execPath, "scripts/run.mjs", "greet").stdout);
const timesAsked = (): number => readFileSync(path("asked"), "utf8").split("\n").length - 1;

test.skipIf(process.platform === "win32")(
  "packages are installed once for two starts, and again when npm has taken some away",
  async () => {
    for (const said of await Promise.all([greet(), greet()])) expect(said).toContain("hello");
    expect(timesAsked()).toBe(1);
    writeFileSync(path("node_modules/.package-lock.json"), "less");
    expect(await greet()).toContain("hello");
    expect(await greet()).toBe("hello\n");
    expect(timesAsked()).toBe(2);
  },
);

test.skipIf(process.platform === "win32")(
  "packages that a full disk has cut off are installed once more",
  async () => {
    writeFileSync(path("full"), "");
    expect(await greet()).toContain("hello");
    expect(timesAsked()).toBe(2);
  },
);

test("an old Node can read the file that tells it so", () => {
  const code = readFileSync("scripts/run.mjs", "utf8");
  const supported = { "dynamic-import": true };
  const [old, latest] = ["node12", "esnext"].map((target) => transformSync(code, { target, supported }).code);
  expect(old).toBe(latest);
  // What another file says is read before anything runs.
  expect(code).not.toMatch(/^import [^(]/m);
});

test.skipIf(process.platform === "win32")(
  "no game is left behind when the shell above it ends while it waits for the packages",
  async () => {
    const lock = path("out/install.lock");
    writeFileSync(lock, `${process.pid}`);
    const shell = start("sh", "-c", "node scripts/run.mjs play; true");
    const [said] = await once(shell.stdout, "data");
    expect(String(said)).toContain(`Waiting for process ${process.pid}`);
    shell.kill("SIGKILL");
    rmSync(lock);
    // Whoever still ran would hold it open.
    await once(shell.stdout, "close");
  },
);
