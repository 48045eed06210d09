// The project's own local game server, as a function: `npm start` and the browser tests run it in their own process.
import type { LocalServer, ServerOptions } from "./options";

export type { LocalServer, ServerOptions } from "./options";

export async function startServer(_options: ServerOptions = {}): Promise<LocalServer> {
  throw new Error("The local game server can't run yet");
}
