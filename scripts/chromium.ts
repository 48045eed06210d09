// Finds the Chromium for the browser tests: a setting, then PATH, then where it is usually installed, then the system's
// package.
import { spawnSync } from "node:child_process";
import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";

const chromiumNames = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];
/** On Windows and macOS it is on no PATH. */
const usualPlaces = [
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  ...["ProgramFiles", "ProgramFiles(x86)", "LOCALAPPDATA"].flatMap((name) =>
    ["Google\\Chrome\\Application\\chrome.exe", "Microsoft\\Edge\\Application\\msedge.exe"].map(
      (file) => `${process.env[name]}\\${file}`,
    ),
  ),
];

/** The first of these programs that is installed. */
export function onPath(names: readonly string[]): string | null {
  for (const folder of (process.env["PATH"] ?? "").split(delimiter)) {
    for (const name of names) {
      const file = join(folder, name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {
        // Not here.
      }
    }
  }
  return null;
}

/** The path of a Chromium; installs Debian's package when this user may. */
export function findChromium(): string {
  const set = process.env["CHROMIUM"];
  if (set) return set;
  const found = onPath(chromiumNames) ?? usualPlaces.find((file) => existsSync(file));
  if (found) return found;
  if (process.platform === "linux" && process.getuid?.() === 0) {
    console.log("Installing Chromium...");
    const run = (...args: string[]) => spawnSync("apt-get", args, { stdio: ["ignore", "ignore", "inherit"] });
    run("update", "-qq");
    run("install", "-y", "-qq", "--no-install-recommends", "chromium");
    const installed = onPath(chromiumNames);
    if (installed) return installed;
  }
  throw new Error("The browser tests need Chromium or Chrome: install one, or set CHROMIUM to its path.");
}
