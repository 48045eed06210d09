import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, relative, resolve } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";

let folder = "";
let started: ChildProcess[] = [];
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "lock-"));
  started = [];
  writeFileSync(
    join(folder, "game.ts"),
    `import { writeFileSync } from "node:fs";
    import { holdState } from ${JSON.stringify(resolve("scripts/state-lock"))};
    holdState(${JSON.stringify(join(folder, "state.json"))})("http://here/");
    process.on("SIGTERM", () => {
      writeFileSync(${JSON.stringify(join(folder, "saved"))}, "");
      process.exit(3);
    });
    setInterval(() => {}, 1000);
    console.log("plays");`,
  );
});
afterEach(async () => {
  for (const game of started) {
    if (game.exitCode !== null || game.signalCode !== null) continue;
    // It passes the signal on, and so leaves nothing running.
    game.kill("SIGTERM");
    await once(game, "exit");
  }
  // Below a shell the last one may still be about to take its lock away.
  rmSync(folder, { recursive: true, force: true, maxRetries: 9 });
});

/** Starts the game as `npm start` does, and waits for its first word. */
async function start(): Promise<[ChildProcess, string]> {
  const command = relative("scripts", join(folder, "game"));
  const game = spawn(process.execPath, ["scripts/run.mjs", command]);
  started.push(game);
  const said = await Promise.race([once(game.stdout, "data"), once(game.stderr, "data")]);
  return [game, String(said)];
}

test("a second game isn't let at the accounts, and a signal lets the first one save them", async () => {
  const [first] = await start();
  const [second, why] = await start();
  expect(why).toContain("runs already: http://here/");
  if (second.exitCode === null) await once(second, "exit");
  expect(second.exitCode).toBe(1);

  first.kill("SIGTERM");
  expect(await once(first, "exit")).toEqual([3, null]);
  expect(existsSync(join(folder, "saved"))).toBe(true);
  expect(existsSync(join(folder, "state.json.lock"))).toBe(false);
});

test.skipIf(process.platform === "win32")("whoever is ended before he plays leaves no lock", async () => {
  const maker = join(folder, "maker.ts");
  writeFileSync(
    maker,
    `import { takeLock } from ${JSON.stringify(resolve("stand-in/lock.mjs"))};
    for (const name of ["content", "state"]) takeLock(${JSON.stringify(folder)} + "/" + name);
    setInterval(() => {}, 1000);
    console.log("makes");`,
  );
  const child = spawn(process.execPath, ["--import", "tsx", maker]);
  started.push(child);
  await once(child.stdout, "data");
  child.kill("SIGINT");
  expect(await once(child, "exit")).toEqual([130, null]);
  expect(["content", "state"].filter((name) => existsSync(join(folder, name)))).toEqual([]);
});

test("who was killed keeps nobody out", async () => {
  const lock = join(folder, "state.json.lock");
  const dead = spawn(process.execPath, ["-e", ""]);
  await once(dead, "exit");
  writeFileSync(lock, `${dead.pid}\nhttp://gone/`);
  const [, said] = await start();
  expect(said).toContain("plays");
  expect(readFileSync(lock, "utf8")).toContain("http://here/");
});

test.skipIf(process.platform === "win32")("the game ends when only the shell above it is ended", async () => {
  const line = `node scripts/run.mjs ${relative("scripts", join(folder, "game"))}; true`;
  const shell = spawn("sh", ["-c", line], { env: { ...process.env, npm_lifecycle_event: "start" } });
  started.push(shell);
  await once(shell.stdout, "data");
  shell.kill("SIGTERM");
  await expect.poll(() => existsSync(join(folder, "saved"))).toBe(true);
});
