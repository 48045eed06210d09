// Starts everything that a player on this machine needs: sample content, game server, page.
import { createInterface } from "node:readline";
import basicSsl from "@vitejs/plugin-basic-ssl";
import { createServer } from "vite";
import { buildContent } from "../stand-in/content/build";
import { startServer } from "../stand-in/server/index";
import { readStartOptions } from "./start-options";

const options = readStartOptions(process.argv.slice(2));
await buildContent();
const game = await startServer(options.game);
process.env["BRINDLEMOOR_SERVER"] = game.url;
const page = await createServer({
  server: { port: options.port, host: options.tls ? "0.0.0.0" : "127.0.0.1" },
  plugins: options.tls ? [basicSsl()] : [],
  clearScreen: false,
});
await page.listen();
const { local = [], network = [] } = page.resolvedUrls ?? {};
const address = local[0] ?? network[0] ?? "";

console.log(`\nBrindlemoor is ready: ${[address, ...network].join("  ")}
With characters that are there already (each link works once):
${game
  .links(address)
  .map((link) => `  ${link}`)
  .join("\n")}
(game server ${game.url}; "help" lists what can be typed here; Ctrl-C ends it all)`);

function obey(line: string): void {
  if (!line.trim()) return;
  const answer = game.command(line);
  console.log(answer.startsWith("#") ? address + answer : answer);
}
// Only a person's console is read: the page's server ends with its input, and a script's may end at once.
if (process.stdin.isTTY) createInterface({ input: process.stdin }).on("line", obey);

let ending = false;
async function end(): Promise<void> {
  if (ending) return;
  ending = true;
  await Promise.allSettled([page.close(), game.close()]);
  process.exit(0);
}
process.on("SIGINT", end);
process.on("SIGTERM", end);
