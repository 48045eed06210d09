// The code that the page starts with runs only after the texts have come, but it is fetched at once, and in one piece.
import type { Plugin } from "vite";

const startUp = /game.flow.start-up\.ts$/;
const entry = /src.main\.ts$/;

interface Modules {
  getModuleInfo(id: string): { readonly importers: readonly string[] } | null;
}

function isImportedBy(root: RegExp, id: string, modules: Modules, seen = new Set<string>()): boolean {
  if (seen.has(id)) return false;
  seen.add(id);
  const importers = modules.getModuleInfo(id)?.importers ?? [];
  return root.test(id) || importers.some((importer) => isImportedBy(root, importer, modules, seen));
}

/** Null for what is loaded on demand. */
export function startChunkOf(id: string, modules: Modules): string | null {
  if (isImportedBy(entry, id, modules)) return null;
  return isImportedBy(startUp, id, modules) ? "start" : null;
}

export function preloadStart(): Plugin {
  let base = "/";
  return {
    name: "preload-start",
    configResolved(config) {
      base = config.base;
    },
    transformIndexHtml: {
      order: "post",
      handler: (_html, { bundle = {} }) =>
        Object.keys(bundle)
          .filter((file) => /\/start-[^/]*\.(js|css)$/.test(file))
          .map((file) => ({
            tag: "link",
            attrs: {
              rel: file.endsWith(".css") ? "stylesheet" : "modulepreload",
              crossorigin: true,
              href: base + file,
            },
            injectTo: "head",
          })),
    },
  };
}
