// An asset server that has a few files of its own, and the sample's for the rest.
import {
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { onTestFinished } from "vitest";
import { signScripts } from "../../stand-in/content/sign-scripts";

const source = resolve("out/assets");

export const sampleFile = (path: string): Buffer => readFileSync(join(source, path));

/** Gives the folder, which goes with the running test. Scripts are signed like the sample's. */
export function assetsWith(own: Readonly<Record<string, string | Buffer>>): string {
  const out = mkdtempSync(join(tmpdir(), "assets-"));
  onTestFinished(() => rmSync(out, { recursive: true }));
  const folder = join(out, "assets");
  const paths = Object.keys(own);

  function fill(path: string): void {
    mkdirSync(join(folder, path));
    for (const name of readdirSync(join(source, path))) {
      const file = path ? `${path}/${name}` : name;
      const [from, to] = [join(source, file), join(folder, file)];
      if (paths.includes(file)) continue;
      if (paths.some((one) => one.startsWith(`${file}/`))) fill(file);
      // On Windows only folders can be linked by everybody.
      else if (statSync(from).isDirectory()) symlinkSync(from, to, "junction");
      else copyFileSync(from, to);
    }
  }

  fill("");
  for (const path of paths) writeFileSync(join(folder, path), own[path]);
  if (!paths.some((path) => path.startsWith("scripts/"))) return folder;
  copyFileSync(resolve("out/script-key.pem"), join(out, "script-key.pem"));
  const signed = Object.keys(JSON.parse(sampleFile("scripts/manifest.json").toString()));
  signScripts(
    out,
    [...new Set([...signed, ...paths])].map((path) => `assets/${path}`),
  );
  return folder;
}
