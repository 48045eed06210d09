// Every check in order of its price: texts, types, lint, unit tests, party tests, production build, browser tests.
import { spawnSync } from "node:child_process";
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { buildContent } from "../stand-in/content/build";
import { findChromium } from "./chromium";

/**
 * Vitest writes a group's results here through `tests`, and `summary` reads them back, so both
 * must go by this one path.
 */
const report = (name: string) => `out/tests/${name}.json`;

function run(title: string, ...command: string[]): void {
  const began = performance.now();
  console.log(`\n== ${title}`);
  // On Windows npx is a command script that can't be started without a shell. `--no-install` keeps
  // npx from fetching a tool that isn't there.
  const done = spawnSync("npx", ["--no-install", ...command], {
    stdio: "inherit",
    shell: process.platform === "win32",
  });
  console.log(`   ${((performance.now() - began) / 1000).toFixed(1)} s`);
  // A command that couldn't start or was killed by a signal has the status null, which counts as
  // failed too.
  if (done.status !== 0) {
    summary();
    console.error(`\n${title} failed.`);
    process.exit(1);
  }
}

/** One closing line that people and machines can read. */
function summary(): void {
  let passed = 0;
  let failed = 0;
  for (const name of ["unit", "party", "browser"]) {
    try {
      const result = JSON.parse(readFileSync(report(name), "utf8"));
      passed += result.numPassedTests;
      failed += result.numFailedTests;
    } catch {
      // This group didn't run.
    }
  }
  console.log(`\n${passed} passed, ${failed} failed`);
}

const tests = (project: string) => [
  "vitest",
  "run",
  "--project",
  project,
  "--reporter=default",
  "--reporter=json",
  `--outputFile.json=${report(project)}`,
];

// Set before any `run`, since a child process gets the environment as it is when it starts.
process.env["CHROMIUM"] = findChromium();
// Reports of an earlier run must go first: after an early failure `summary` would count them for
// groups that never ran this time.
rmSync("out/tests", { recursive: true, force: true });
mkdirSync("out/tests", { recursive: true });
run("Types", "tsc", "--noEmit");
run("Lint", "biome", "check", ".");
run("Floors", "tsx", "scripts/check-floors.ts");
run("Texts", "tsx", "scripts/check-texts.ts");
await buildContent();
run("Unit tests", ...tests("unit"));
run("Party tests", ...tests("party"));
run("Production build", "vite", "build");
run("Browser tests", ...tests("browser"));
summary();
