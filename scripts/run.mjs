// The way into every command: installs what is missing, then runs scripts/<command>.ts.
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { constants } from "node:os";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { waitForLock } from "../stand-in/lock.mjs";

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

/** Taken at once, since it may end while this one waits for another that installs the packages. */
const parent = process.ppid;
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
    const watch =
      process.env["npm_lifecycle_event"] &&
      setInterval(() => process.ppid === parent || pass("SIGTERM"), 300);
    child.on("error", (error) => end(error.message));
    child.on("exit", (code, signal) => {
      clearInterval(watch);
      for (const one of signals) process.off(one, pass);
      done(code ?? 128 + constants.signals[signal]);
    });
  });

const modules = join(root, "node_modules");
const stamp = join(modules, ".installed");
const textOf = (file) => (existsSync(file) ? readFileSync(file, "utf8") : "");

/** What should be there, and what npm has put there last, whoever called it. Some packages are made for one system. */
const installed = () =>
  createHash("sha256")
    .update(`${process.platform} ${process.arch}`)
    .update(textOf(join(root, "package-lock.json")))
    .update(textOf(join(modules, ".package-lock.json")))
    .digest("hex");

async function install() {
  console.log("Installing the packages...");
  // Whatever npm is told to leave out elsewhere: the game is built here.
  const quiet = ["--no-audit", "--no-fund", "--no-update-notifier"];
  const words = ["ci", "--include=dev", "--include=optional", "--ignore-scripts", ...quiet];
  const npm = (...more) => run("npm", [...words, ...more], { shell: process.platform === "win32" });
  // One that was cut off leaves folders behind, over which the next one may fall; and npm's own folder may be somebody else's.
  const code = (await npm("--loglevel=silent")) && !stopped ? await npm("--cache=out/npm") : 0;
  if (stopped) process.exit(1);
  if (code !== 0) end("The packages couldn't be installed.");
  writeFileSync(stamp, installed());
}

if (textOf(stamp) !== installed()) {
  // Two at once would delete each other's packages.
  const release = await waitForLock(join(root, "out", "install.lock"), console.log);
  if (textOf(stamp) !== installed()) await install();
  release();
}

const [command, ...rest] = process.argv.slice(2);
process.exit(
  await run(process.execPath, ["--import", "tsx", join(root, "scripts", `${command}.ts`), ...rest]),
);
