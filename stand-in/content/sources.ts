// Tells by one hash whether what a recipe is made from has changed: its file, its local imports, its packages.
import { createHash } from "node:crypto";
import { existsSync, readFileSync, statSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join, resolve } from "node:path";

// Types leave no trace in the output, so `import type` doesn't count. Files that are read do, when they are named by
// resolve("package/file") or new URL("./file", import.meta.url).
const importLine =
  /(?:^|[\n;])\s*(?:import|export)\s+(?!type\s)(?:[^"';]*?\bfrom\s*)?["']([^"']+)["']|\b(?:import|resolve|new URL)\(\s*["']([^"']+)["']/g;
const endings = ["", ".ts", ".json", "/index.ts"];

/** Remembers what it has read, since recipes share most of their sources. */
export class Sources {
  private readonly files = new Map<string, { digest: string; imports: string[] }>();
  private readonly versions = new Map<string, string>();

  /** One hash over everything that the file is made from. */
  hash(file: string): string {
    const seen = new Set<string>();
    const parts: string[] = [];
    const visit = (path: string): void => {
      if (seen.has(path)) return;
      seen.add(path);
      const { digest, imports } = this.read(path);
      parts.push(digest);
      for (const name of imports) {
        if (name.startsWith(".")) {
          const found = findLocal(dirname(path), name);
          if (found) visit(found);
        } else if (!name.startsWith("node:")) {
          parts.push(this.version(name, path));
        }
      }
    };
    visit(resolve(file));
    return createHash("sha256").update(parts.join("\n")).digest("hex").slice(0, 32);
  }

  private read(path: string): { digest: string; imports: string[] } {
    let known = this.files.get(path);
    if (!known) {
      const text = readFileSync(path, "utf8");
      const digest = createHash("sha256").update(text).digest("hex");
      const imports = path.endsWith(".ts")
        ? [...text.matchAll(importLine)].map((match) => match[1] ?? match[2] ?? "")
        : [];
      known = { digest, imports };
      this.files.set(path, known);
    }
    return known;
  }

  private version(name: string, from: string): string {
    const parts = name.split("/");
    const owner = name.startsWith("@") ? parts.slice(0, 2).join("/") : (parts[0] ?? "");
    let version = this.versions.get(owner);
    if (version === undefined) {
      version = `${owner} ${installedVersion(owner, from)}`;
      this.versions.set(owner, version);
    }
    return version;
  }
}

function findLocal(folder: string, name: string): string | undefined {
  return endings
    .map((ending) => join(folder, name + ending))
    .find((path) => existsSync(path) && statSync(path).isFile());
}

/** Looks in the folders themselves, because many packages don't let their package.json be imported. */
function installedVersion(owner: string, from: string): string {
  for (const folder of createRequire(from).resolve.paths(owner) ?? []) {
    const file = join(folder, owner, "package.json");
    if (existsSync(file)) return String(JSON.parse(readFileSync(file, "utf8")).version);
  }
  return "none";
}
