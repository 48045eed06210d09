// Bundles the page's code once, as a function whose arguments are the browser's globals.

import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { runInNewContext } from "node:vm";
import { build, type Plugin } from "esbuild";
import { Window } from "happy-dom";
import { sampleScriptKey } from "../../../stand-in/content/sign-scripts";

export type PageCode = (globals: Record<string, unknown>) => Promise<void>;

/** What Node has of its own, and pages share. */
const shared = new Set([
  ...Object.getOwnPropertyNames(runInNewContext("globalThis")),
  ...["Blob", "URL", "URLSearchParams", "TextDecoder", "TextEncoder", "Request", "Response", "Headers"],
  ...["AbortController", "AbortSignal", "ReadableStream", "TransformStream", "Buffer"],
]);

const classes = Object.keys(new Window()).filter((name) => /^[A-Z]\w+$/.test(name) && !shared.has(name));

/** What each page has for itself. */
export const pageGlobals: readonly string[] = [
  ...new Set([
    ...classes,
    ...["window", "self", "globalThis", "document", "location", "history", "navigator", "screen", "console"],
    ...["localStorage", "sessionStorage", "addEventListener", "removeEventListener", "dispatchEvent"],
    ...["matchMedia", "getComputedStyle", "getSelection", "devicePixelRatio", "innerWidth", "innerHeight"],
    ...["requestAnimationFrame", "cancelAnimationFrame", "performance", "crypto", "createImageBitmap"],
    ...["setTimeout", "clearTimeout", "setInterval", "clearInterval", "fetch", "WebSocket", "Worker"],
    ...["AudioContext", "PerformanceObserver", "Path2D", "__random", "__wallTime", "__import"],
  ]),
];

const blindThree = resolve("tests/party/rig/blind-three.ts");

const withoutPicture: Plugin = {
  name: "without-picture",
  setup(bundler) {
    bundler.onResolve({ filter: /^three$/ }, ({ importer }) =>
      importer === blindThree ? null : { path: blindThree },
    );
    bundler.onResolve({ filter: /\.css$/ }, ({ path }) => ({ path, namespace: "css" }));
    bundler.onLoad({ filter: /./, namespace: "css" }, () => ({ contents: "" }));
  },
};

/**
 * A copy for one page alone. Pages that share their code also share what the engine has learnt of it, and each has
 * classes of its own: that makes them several times slower than in a browser, which matters to a bench.
 */
export async function bundle(): Promise<PageCode> {
  const folder = mkdtempSync(join(tmpdir(), "party-rig-"));
  const outfile = join(folder, "page.cjs");
  const { outputFiles } = await build({
    entryPoints: ["tests/party/rig/entry.ts"],
    outfile,
    bundle: true,
    write: false,
    format: "esm",
    target: "es2022",
    logLevel: "error",
    sourcemap: "inline",
    sourcesContent: false,
    define: {
      "Math.random": "__random",
      "Date.now": "__wallTime",
      "import.meta.env": JSON.stringify({ VITE_SCRIPT_KEY: sampleScriptKey() }),
    },
    banner: { js: `"use strict"; module.exports = async function ({ ${pageGlobals.join(", ")} }) {` },
    footer: { js: "}" },
    plugins: [withoutPicture],
  });
  // The page's own imports are inlined by now; those that are left load content scripts.
  writeFileSync(outfile, outputFiles[0].text.replace(/(?<![\w.])import\(/g, "__import("));
  process.setSourceMapsEnabled(true);
  const code: PageCode = createRequire(import.meta.url)(outfile);
  rmSync(folder, { recursive: true });
  return code;
}

let bundled: Promise<PageCode> | null = null;

export function pageCode(): Promise<PageCode> {
  bundled ??= bundle();
  return bundled;
}
