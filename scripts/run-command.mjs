// Installs what is missing, then runs scripts/<command>.ts.
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { constants } from "node:os";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { waitForLock } from "../stand-in/lock.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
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
const run = (program, words, { onError, ...options } = {}) =>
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
    child.stderr?.on("data", onError);
    child.on("error", (error) => end(error.message));
    child.on("close", (code, signal) => {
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

/** False when a package is missing, or was cut off: a disk that is full for a moment is only a warning to npm. */
async function installAll(out, ...more) {
  // Whatever npm is told to leave out elsewhere: the game is built here.
  const all = ["--include=dev", "--include=optional", "--ignore-scripts"];
  const quiet = ["--no-audit", "--no-fund", "--no-update-notifier", "--loglevel=warn"];
  // Without a network nobody waits for minutes.
  const patience = ["--fetch-retry-mintimeout=1000", "--fetch-retry-maxtimeout=5000"];
  let said = "";
  const code = await run("npm", ["ci", ...all, ...quiet, ...patience, ...more], {
    shell: process.platform === "win32",
    stdio: ["inherit", out, "pipe"],
    onError(words) {
      said += words;
      if (out === "inherit") process.stderr.write(words);
    },
  });
  // What npm itself has taken away again, such as a package for another system, isn't there any more.
  return code === 0 && !/TAR_ENTRY_ERROR (?!ENOENT)/.test(said);
}

async function install() {
  console.log("Installing the packages...");
  let done = await installAll("ignore");
  if (!done && !stopped) {
    console.log("Trying again...");
    // One that was cut off leaves folders behind, over which the next one may fall; and npm's own folder may be somebody else's.
    done = await installAll("inherit", "--cache=out/npm");
  }
  if (stopped) process.exit(1);
  if (!done) end("The packages couldn't be installed.");
  writeFileSync(stamp, installed());
}

async function installIfMissing() {
  if (textOf(stamp) === installed()) return;
  // Two at once would delete each other's packages.
  const release = await waitForLock(join(root, "out", "install.lock"), console.log);
  if (textOf(stamp) !== installed()) await install();
  release();
}

// What the machine refuses, such as a full disk, needs no stack.
await installIfMissing().catch((error) => end(error.code ? error.message : error));
const [command, ...rest] = process.argv.slice(2);
process.exit(
  await run(process.execPath, ["--import", "tsx", join(root, "scripts", `${command}.ts`), ...rest]),
);
