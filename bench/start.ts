// How soon a player can log in and walk, beside a bare page that shows an empty scene of three.js.
import { mkdirSync, writeFileSync } from "node:fs";
import type { Browser, Page } from "playwright-core";
import { build } from "vite";
import { type LocalServer, startServer } from "../stand-in/server/index";
import { openBrowser } from "../tests/kit";

const work = "out/bench";
const barePage = `<!doctype html><meta charset="utf-8"><title>Bare</title><body><script type="module">
  import { PerspectiveCamera, Scene, WebGLRenderer } from "three";
  const renderer = new WebGLRenderer({ antialias: true });
  renderer.setSize(innerWidth, innerHeight);
  document.body.append(renderer.domElement);
  renderer.setAnimationLoop(() => {
    renderer.render(new Scene(), new PerspectiveCamera());
    document.body.dataset.ready = "1";
  });
</script>`;

/** Of a phone in the country: 1.6 Mbit a second, 150 ms there and back. */
const slowLine = { offline: false, downloadThroughput: 200_000, uploadThroughput: 90_000, latency: 150 };

interface Visit {
  readonly page: Page;
  /** Milliseconds since the address was opened. */
  readonly clock: () => number;
  /** Bytes of code and style that came over the line. */
  readonly codeSize: () => number;
}

async function visit(browser: Browser, address: string, slow = false): Promise<Visit> {
  const context = await browser.newContext({ viewport: { width: 960, height: 540 } });
  const page = await context.newPage();
  const line = await context.newCDPSession(page);
  await line.send("Network.enable");
  if (slow) await line.send("Network.emulateNetworkConditions", slowLine);
  const code = new Set<string>();
  let size = 0;
  line.on("Network.responseReceived", ({ requestId, type }) => {
    if (type === "Script" || type === "Stylesheet" || type === "Document") code.add(requestId);
  });
  line.on("Network.loadingFinished", ({ requestId, encodedDataLength }) => {
    if (code.has(requestId)) size += encodedDataLength;
  });
  const began = performance.now();
  await page.goto(address, { waitUntil: "commit" });
  return { page, clock: () => performance.now() - began, codeSize: () => size };
}

const screen = (page: Page, id: string) =>
  page.waitForFunction((name) => document.getElementById(name)?.hidden === false, id, { timeout: 60_000 });

const row = (what: string, value: number, unit: string, aim = ""): void =>
  console.log(
    `${what.padEnd(44)} ${value.toFixed(unit === "s" ? 2 : 0).padStart(7)} ${unit.padEnd(3)} ${aim}`,
  );

/** The middle one of three, as everything else on the machine has a say in it. */
async function usualTime(measure: () => Promise<number>): Promise<number> {
  const times = [await measure(), await measure(), await measure()];
  return times.sort((a, b) => a - b)[1] ?? 0;
}

async function logInTimes(browser: Browser, game: LocalServer, slow: boolean, aim: string): Promise<void> {
  const line = slow ? "on 1.6 Mbit/s, 150 ms" : "on this machine";
  const bare = await usualTime(async () => {
    const { page, clock } = await visit(browser, `${game.url}/bare/`, slow);
    await page.waitForFunction(() => document.body?.dataset["ready"]);
    const time = clock();
    await page.context().close();
    return time;
  });
  row(`An empty scene of the library ${line}`, bare / 1000, "s");
  let size = 0;
  const full = await usualTime(async () => {
    const { page, clock, codeSize } = await visit(browser, game.url, slow);
    await screen(page, "login");
    await page.fill("#user", "main");
    const time = clock();
    size = codeSize();
    await page.context().close();
    return time;
  });
  row(`A log-in screen to type into ${line}`, full / 1000, "s", aim);
  if (!slow) row("Code and style before it", size / 1000, "kB", "aim 320");
}

async function townTimes(browser: Browser, game: LocalServer): Promise<void> {
  const { page } = await visit(browser, `${game.url}/${game.command("link main")}`);
  await screen(page, "chars");
  // The click itself waits until the characters stand still.
  await page.evaluate(`document.getElementById("play").addEventListener("click", () => {
    window.began = performance.now();
  })`);
  await page.click("#play");
  await screen(page, "hud");
  const spot = () => page.evaluate("__brm.state.town.player.pos.z") as Promise<number>;
  const from = await spot();
  await page.keyboard.down("KeyW");
  await page.waitForFunction(`__brm.state.town.player.pos.z !== ${from}`);
  await page.keyboard.up("KeyW");
  const time = (await page.evaluate("performance.now() - began")) as number;
  row("From START to the first step in town", time / 1000, "s", "aim 4");
  await page.context().close();
}

export default async function start(): Promise<void> {
  mkdirSync(`${work}/bare`, { recursive: true });
  writeFileSync(`${work}/bare/index.html`, barePage);
  await build({ logLevel: "error", build: { outDir: `${work}/page` } });
  await build({
    root: `${work}/bare`,
    base: "./",
    configFile: false,
    logLevel: "error",
    build: { outDir: "../page/bare" },
  });
  const game = await startServer({ port: 0, state: null, page: `${work}/page`, log: () => {} });
  const browser = await openBrowser();
  try {
    await logInTimes(browser, game, false, "aim 1.5");
    await logInTimes(browser, game, true, "aim 5");
    await townTimes(browser, game);
  } finally {
    await browser.close();
    await game.close();
  }
}
