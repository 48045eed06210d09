// Starts everything that a player needs: sample content, the built page, and the game server, which serves both.
import { statSync } from "node:fs";
import { createServer } from "node:net";
import { networkInterfaces } from "node:os";
import { globSync } from "tinyglobby";
import { buildContent } from "../stand-in/content/build";
import { startServer } from "../stand-in/server/index";
import { attendConsole } from "./console";
import { readStartOptions } from "./start-options";
import { holdState } from "./state-lock";

// The page holds the public half of the key that the sample scripts are signed with.
const pageSources = [
  "out/script-key.pem",
  "src/**",
  "lang/**",
  "index.html",
  "vite.config.ts",
  "package-lock.json",
  ".env*",
];
/** Maps that a newcomer doesn't reach in his first minutes: they are made while he plays. */
const distant = /^(town(31|5[1-46])|camp|lairs|sieges|arenas|trials|m10[4-6]|m201)/;

const triedPorts = 100;

const changedAt = (file: string): number => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

async function buildPageIfOld(): Promise<void> {
  const built = changedAt("dist/index.html");
  if (globSync(pageSources, { dot: true }).every((file) => changedAt(file) < built)) return;
  console.log("Building the page...");
  const { build } = await import("vite");
  await build({ logLevel: "warn" });
}

const isFree = (port: number, host: string): Promise<boolean> =>
  new Promise((done) => {
    const probe = createServer().once("error", () => done(false));
    probe.listen(port, host, () => probe.close(() => done(true)));
  });

/** Made once and signed by nobody: a browser asks whether to trust it. */
async function ownCertificate(): Promise<string> {
  const { getCertificate } = await import("@vitejs/plugin-basic-ssl");
  return getCertificate("node_modules/.cache/certificate");
}

const networkAddresses = (port: number): string[] =>
  Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal }) => family === "IPv4" && !internal)
    .map(({ address }) => `https://${address}:${port}/`);

async function start(): Promise<void> {
  const { tls, game: options, port: wanted } = readStartOptions(process.argv.slice(2));
  const tellAddress = holdState(options.state);
  await Promise.all([buildContent({ only: (name) => !distant.test(name) }), buildPageIfOld()]);
  const host = tls ? "0.0.0.0" : "127.0.0.1";
  let port = wanted;
  while (port < wanted + triedPorts && !(await isFree(port, host))) port++;
  // Then the server says why it can't have the one that was asked for.
  if (port === wanted + triedPorts) port = wanted;
  const certificate = tls ? await ownCertificate() : undefined;
  const maps = buildContent({ what: "the maps of distant places" });
  maps.catch((error: unknown) => console.error(error));
  const game = await startServer({ ...options, port, host, certificate, page: "dist", maps });
  tellAddress(`${game.url}/`);
  attendConsole(game, [`${game.url}/`, ...(tls ? networkAddresses(game.port) : [])]);
}

start().catch((error: unknown) => {
  // What the machine refuses, such as a full disk, needs no stack.
  console.error(error instanceof Error && "code" in error ? error.message : error);
  process.exit(1);
});
