// What the server hands out beside the socket: the sample content, the site's pages and the built page.
import { readFileSync, type Stats, statSync } from "node:fs";
import type { IncomingMessage, ServerResponse } from "node:http";
import { extname, join, resolve, sep } from "node:path";
import { gzipSync } from "node:zlib";

const types: Readonly<Record<string, string>> = {
  ".css": "text/css; charset=utf-8",
  ".flac": "audio/flac",
  ".glb": "model/gltf-binary",
  ".html": "text/html; charset=utf-8",
  ".ico": "image/x-icon",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".md": "text/markdown; charset=utf-8",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".webp": "image/webp",
  ".woff2": "font/woff2",
};

/** What gets much smaller when it is packed on the way. */
const packable = new Set([".css", ".glb", ".html", ".js", ".json", ".md", ".svg"]);

export interface Folder {
  /** Where its files appear: "/" or "/assets/". */
  readonly at: string;
  readonly folder: string;
}

/** Makes the next requests below a path fail, to see what a page makes of it. */
export interface Failure {
  readonly path: string;
  left: number;
  /** A status, or 0 to drop the connection. */
  readonly status: number;
}

const pathOf = (request: IncomingMessage): string | null => {
  try {
    return decodeURIComponent((request.url ?? "/").split("?", 1)[0] ?? "/");
  } catch {
    return null;
  }
};

/** The file of a request path; null when it would lead out of the folder or there is none. */
function findFile({ at, folder }: Folder, path: string): { file: string; stats: Stats } | null {
  if (!path.startsWith(at) || path.includes("\0")) return null;
  const root = resolve(folder);
  const file = join(root, path.endsWith("/") ? `${path.slice(at.length)}index.html` : path.slice(at.length));
  if (!file.startsWith(root + sep)) return null;
  try {
    const stats = statSync(file);
    return stats.isFile() ? { file, stats } : null;
  } catch {
    // No such file, a file taken for a folder, or a name too long for the disk.
    return null;
  }
}

export class Files {
  readonly failures: Failure[] = [];
  private readonly gzipped = new Map<string, { changed: number; bytes: Buffer }>();
  private mapsCome = false;

  /** Until `maps` settles, more of them may come. */
  constructor(
    private readonly folders: readonly Folder[],
    maps?: Promise<unknown>,
  ) {
    if (!maps) return;
    this.mapsCome = true;
    const end = (): void => {
      this.mapsCome = false;
    };
    maps.then(end, end);
  }

  /** Answers a GET or HEAD request; one for a map that is still in the making when that is there. */
  answer(request: IncomingMessage, response: ServerResponse): void {
    const mayCome = this.mapsCome && request.url?.startsWith("/assets/maps/");
    if (response.destroyed || this.serve(request, response)) return;
    if (mayCome) setTimeout(() => this.answer(request, response), 200);
    else response.writeHead(404, { "Access-Control-Allow-Origin": "*" }).end();
  }

  /** False when no folder has such a file. */
  private serve(request: IncomingMessage, response: ServerResponse): boolean {
    const path = pathOf(request);
    if (path === null) return false;
    const failure = this.failures.find((entry) => entry.left > 0 && path.startsWith(entry.path));
    if (failure) {
      failure.left--;
      if (failure.status === 0) request.destroy();
      else response.writeHead(failure.status, { "Access-Control-Allow-Origin": "*" }).end();
      return true;
    }
    for (const folder of this.folders) {
      const found = findFile(folder, path);
      if (found) {
        this.send(request, response, found.file, found.stats);
        return true;
      }
    }
    return false;
  }

  private send(request: IncomingMessage, response: ServerResponse, file: string, stats: Stats): void {
    const changed = stats.mtime.toUTCString();
    response.setHeader("Access-Control-Allow-Origin", "*");
    response.setHeader("Access-Control-Expose-Headers", "Last-Modified, X-File-Size");
    response.setHeader("Last-Modified", changed);
    // Files change when the content is made anew, so the browser asks each time whether its copy still holds.
    response.setHeader("Cache-Control", "no-cache");
    if (request.headers["if-modified-since"] === changed) {
      response.writeHead(304).end();
      return;
    }
    const extension = extname(file);
    response.setHeader("Content-Type", types[extension] ?? "application/octet-stream");
    // The loading screen counts unpacked bytes, and its loader takes their number from this header first.
    response.setHeader("X-File-Size", stats.size);
    const zip = packable.has(extension) && /\bgzip\b/.test(String(request.headers["accept-encoding"]));
    if (zip) response.setHeader("Content-Encoding", "gzip");
    if (request.method === "HEAD" && !zip) {
      response.writeHead(200, { "Content-Length": stats.size }).end();
      return;
    }
    const bytes = zip ? this.zipped(file, stats.mtimeMs) : readFileSync(file);
    response.writeHead(200, { "Content-Length": bytes.length });
    response.end(request.method === "HEAD" ? undefined : bytes);
  }

  private zipped(file: string, changed: number): Buffer {
    const kept = this.gzipped.get(file);
    if (kept?.changed === changed) return kept.bytes;
    const bytes = gzipSync(readFileSync(file));
    this.gzipped.set(file, { changed, bytes });
    return bytes;
  }
}
