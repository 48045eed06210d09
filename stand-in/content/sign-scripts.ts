// Signs the sample's scripts. The key is made on this machine at the first need and lies beside the content, where it is
// neither served nor committed. The page is built with its public half.
import {
  createHash,
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  sign,
  verify,
} from "node:crypto";
import { existsSync, linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { replaceFile } from "../files.ts";

const manifestPath = "assets/scripts/manifest.json";
const signaturePath = "assets/scripts/manifest.sig";

function privateKey(out: string) {
  const file = join(out, "script-key.pem");
  if (!existsSync(file)) {
    const pair = generateKeyPairSync("ec", { namedCurve: "P-256" });
    const part = `${file}.${process.pid}.pem`;
    const key = pair.privateKey.export({ type: "pkcs8", format: "pem" });
    mkdirSync(out, { recursive: true });
    writeFileSync(part, key, { mode: 0o600 });
    try {
      // Of the page's build and the content's, whichever comes first makes the key for both.
      linkSync(part, file);
    } catch {
      // It is there by now, or this drive has no links.
      if (!existsSync(file)) writeFileSync(file, key, { mode: 0o600, flag: "wx" });
    } finally {
      rmSync(part);
    }
  }
  return createPrivateKey(readFileSync(file));
}

/** What the page needs as VITE_SCRIPT_KEY to run the scripts in `out`. */
export const sampleScriptKey = (out = "out"): string =>
  createPublicKey(privateKey(out)).export({ type: "spki", format: "der" }).toString("base64");

/** Lists and signs the scripts among the recipes' outputs. Gives the paths of the files that it keeps. */
export function signScripts(out: string, outputs: readonly string[]): string[] {
  const scripts = outputs
    .filter((path) => /^assets\/scripts\/.*\.js$/.test(path) && existsSync(join(out, path)))
    .sort();
  if (scripts.length === 0) return [];
  const hashes = scripts.map((path) => [
    path.slice("assets/".length),
    createHash("sha256")
      .update(readFileSync(join(out, path)))
      .digest("base64"),
  ]);
  const manifest = Buffer.from(`${JSON.stringify(Object.fromEntries(hashes))}\n`);
  const key = { key: privateKey(out), dsaEncoding: "ieee-p1363" } as const;
  const read = (path: string) =>
    existsSync(join(out, path)) ? readFileSync(join(out, path)) : Buffer.alloc(0);
  const write = (path: string, data: Buffer | string): void => replaceFile(join(out, path), data);
  if (!read(manifestPath).equals(manifest)) write(manifestPath, manifest);
  // No two signatures are alike, so one that still holds stays.
  if (!verify("sha256", manifest, key, Buffer.from(read(signaturePath).toString(), "base64")))
    write(signaturePath, sign("sha256", manifest, key).toString("base64"));
  return [manifestPath, signaturePath];
}
