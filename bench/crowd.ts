// What a full town channel of 120 players costs in each frame, beside a crowd made with three.js alone.
import { chromium } from "playwright-core";
import { findChromium } from "../scripts/chromium";
import { serveTrialPages } from "../tests/kit";
import type { CrowdFigures } from "../tests/pages/crowd";

type Kind = "own" | "plain";

const players = 120;
const browserArguments = [
  "--use-angle=swiftshader",
  "--enable-unsafe-swiftshader",
  "--ignore-gpu-blocklist",
  "--enable-precise-memory-info",
  // Room for many frames' garbage, so that none is collected while it is being counted.
  "--js-flags=--min-semi-space-size=64 --max-semi-space-size=128",
];

export default async function benchCrowd(): Promise<void> {
  const pages = await serveTrialPages();
  const browser = await chromium.launch({ executablePath: findChromium(), args: browserArguments });
  try {
    const page = await browser.newPage();
    // Errors thrown inside the page would not otherwise show up in this console.
    page.on("pageerror", (error) => console.error(error));
    await page.goto(pages.address("crowd"));
    await page.waitForFunction("globalThis.measureCrowd !== undefined");
    // Both functions are globals of the page, so the call is sent as text, such as
    // makeCrowd("own", 30).then(measureCrowd). Playwright waits for the promise and hands back its
    // value, whose shape the cast merely asserts.
    const measure = (kind: Kind, count: number) =>
      page.evaluate(`makeCrowd("${kind}", ${count}).then(measureCrowd)`) as Promise<CrowdFigures>;
    // The figures of this small crowd are dropped: it warms up the page, so that first-time
    // loading and compiling weigh less on the runs that count.
    await measure("own", 12);
    const few = await measure("own", players / 4);
    const plain = await measure("plain", players);
    const own = await measure("own", players);
    const row = (name: string, { ms, bytes }: CrowdFigures) =>
      console.log(
        `${name.padEnd(32)} ${ms.toFixed(2)} ms, ${(bytes / 1024).toFixed(1)} kB of garbage a frame`,
      );
    row(`${players / 4} heroes`, few);
    row(`${players} heroes`, own);
    row(`${players} bodies of three.js`, plain);
    // For example, 2 ms against 5 ms gives 0.40.
    console.log(`ratio ${(own.ms / plain.ms).toFixed(2)} (at most 0.5)`);
  } finally {
    // This also runs when a measurement throws, so that neither the browser nor the server
    // outlives the bench.
    await browser.close();
    await pages.close();
  }
}
