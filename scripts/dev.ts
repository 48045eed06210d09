// Starts the game for whoever works on it: the page comes from its sources and follows every change.
import { buildContent } from "../stand-in/content/build";
import { startServer } from "../stand-in/server/index";
import { attendConsole } from "./console";
import { serveSources } from "./dev-server";
import { readStartOptions } from "./start-options";
import { holdState } from "./state-lock";

const options = readStartOptions(process.argv.slice(2));
if (options.tls) {
  console.error("The development server stays on this machine. For a phone: npm start -- --tls");
  process.exit(1);
}
const tellAddress = holdState(options.game.state);
await buildContent();
const game = await startServer({ ...options.game, port: 0 });
const page = await serveSources(game, { port: options.port });
const addresses = page.resolvedUrls?.local ?? [];
tellAddress(addresses[0] ?? "");
attendConsole(game, addresses, () => page.close());
