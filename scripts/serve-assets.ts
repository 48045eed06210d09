// Lets the page's development server hand out the sample content, so that a page can be tried without a game server.
import { createReadStream, statSync } from "node:fs";
import { extname, join, normalize } from "node:path";
import type { Plugin } from "vite";

const types: Record<string, string> = {
  ".flac": "audio/flac",
  ".glb": "model/gltf-binary",
  ".js": "text/javascript",
  ".json": "application/json",
  ".md": "text/markdown; charset=utf-8",
  ".png": "image/png",
  ".webp": "image/webp",
};

export const serveAssets = (): Plugin => ({
  name: "sample-content",
  configureServer(server) {
    server.middlewares.use("/assets", (request, response) => {
      const path = normalize(decodeURIComponent((request.url ?? "/").split("?")[0] ?? "/"));
      const file = join("out/assets", path);
      const found = statSync(file, { throwIfNoEntry: false });
      if (!found?.isFile()) {
        response.writeHead(404).end();
        return;
      }
      response.writeHead(200, {
        "Content-Type": types[extname(file)] ?? "application/octet-stream",
        "Content-Length": found.size,
        "Last-Modified": found.mtime.toUTCString(),
      });
      createReadStream(file).pipe(response);
    });
  },
});
