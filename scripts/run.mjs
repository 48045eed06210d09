// The way into every command: installs what is missing, then runs scripts/<command>.ts.
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { constants } from "node:os";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const [major, minor] = process.versions.node.split(".").map(Number);
if (major < 20 || (major === 20 && minor < 19))
  end(`Brindlemoor needs Node 20.19 or newer; this is ${process.versions.node}.`);
// The page's bundler takes them for the end of a path.
if (/[#?]/.test(root)) end(`Brindlemoor can't be built in a folder with "#" or "?" in its path: ${root}`);

function end(why) {
  console.error(why);
  process.exit(1);
}

let stopped = false;

/** Runs a program to its end, and gives its exit code. A signal for this process is one for that program. */
const run = (program, words, options) =>
  new Promise((done) => {
    const child = spawn(program, words, { cwd: root, stdio: "inherit", ...options });
    const pass = (signal) => {
      stopped = true;
      child.kill(signal);
    };
    const signals = ["SIGINT", "SIGTERM", "SIGHUP"];
    for (const signal of signals) process.on(signal, pass);
    // A signal for npm ends the shell between it and this process, which tells nobody.
    const { ppid, env } = process;
    const watch =
      env["npm_lifecycle_event"] && setInterval(() => process.ppid === ppid || pass("SIGTERM"), 300);
    child.on("error", (error) => end(error.message));
    child.on("exit", (code, signal) => {
      clearInterval(watch);
      for (const one of signals) process.off(one, pass);
      done(code ?? 128 + constants.signals[signal]);
    });
  });

const stamp = join(root, "node_modules", ".installed");
const lock = createHash("sha256")
  .update(readFileSync(join(root, "package-lock.json")))
  .digest("hex");
if (!existsSync(stamp) || readFileSync(stamp, "utf8") !== lock) {
  console.log("Installing the packages...");
  // Whatever npm is told to leave out elsewhere: the game is built here.
  const words = ["ci", "--include=dev", "--include=optional", "--no-audit", "--no-fund", "--ignore-scripts"];
  const install = () => run("npm", words, { shell: process.platform === "win32" });
  // One that was cut off leaves folders behind, over which the next one may fall.
  const code = (await install()) && !stopped ? await install() : 0;
  if (stopped) process.exit(1);
  if (code !== 0)
    end(
      "The packages couldn't be installed. Where npm may not write to its own folder, this helps: npm_config_cache=out/npm npm start",
    );
  writeFileSync(stamp, lock);
}

const [command, ...rest] = process.argv.slice(2);
process.exit(
  await run(process.execPath, ["--import", "tsx", join(root, "scripts", `${command}.ts`), ...rest]),
);
