// The development server: the page from its sources, in front of a local game server. For this machine only.
import { createServer, type ServerOptions, type ViteDevServer } from "vite";
import type { LocalServer } from "../stand-in/server/index";

export async function serveSources(game: LocalServer, options: ServerOptions): Promise<ViteDevServer> {
  const target = game.url;
  const server = await createServer({
    clearScreen: false,
    logLevel: "warn",
    // Bundled libraries would lie in one cache, which servers that start side by side replace under each other's pages.
    optimizeDeps: { noDiscovery: true },
    server: {
      ...options,
      host: "127.0.0.1",
      watch: { ignored: ["**/out/**", "**/stand-in/**"] },
      proxy: { "/socket": { target, ws: true }, "/assets": { target }, "/site": { target } },
    },
  });
  return server.listen();
}
