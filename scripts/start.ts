// Starts everything that a player on this machine needs: sample content, game server, page.
import { createServer } from "vite";
import { buildContent } from "../stand-in/content/build";
import { startServer } from "../stand-in/server/index";

await buildContent();
const game = await startServer({ port: 0, walkers: true });
process.env["BRINDLEMOOR_SERVER"] = game.url;
const page = await createServer({ server: { port: 5173, host: "127.0.0.1" }, clearScreen: false });
await page.listen();
const address = page.resolvedUrls?.local[0] ?? "";

console.log(`\nBrindlemoor is ready: ${address}
With characters that are there already (each link works once):
${game
  .links(address)
  .map((link) => `  ${link}`)
  .join("\n")}
(game server ${game.url}; Ctrl-C ends both)`);

let ending = false;
async function end(): Promise<void> {
  if (ending) return;
  ending = true;
  await Promise.allSettled([page.close(), game.close()]);
  process.exit(0);
}
process.on("SIGINT", end);
process.on("SIGTERM", end);
