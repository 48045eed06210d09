// Walks every town of the sample world with the client's own collisions.
import { statSync } from "node:fs";
import type { Browser, Page } from "playwright-core";
import type { ViteDevServer } from "vite";
import { afterAll, beforeAll, expect, it } from "vitest";
import { towns } from "../stand-in/content/tables/towns";
import { openBrowser, openPage, serveTrialPages } from "./kit";
import type { MapWalks } from "./pages/map-walk";

declare const walkTown: MapWalks["walkTown"];
declare const strollTown: MapWalks["strollTown"];

let browser: Browser;
let server: ViteDevServer;
let page: Page;
beforeAll(async () => {
  const pages = await serveTrialPages();
  server = pages.server;
  browser = await openBrowser();
  ({ page } = await openPage(browser, pages.address("map-walk")));
  await page.waitForFunction(() => document.title === "ready");
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

it.each(Object.entries(towns).map(([id, { map }]) => [map, id]))(
  "in %s a walker reaches everybody and every gate, and cannot leave",
  async (map, id) => {
    const report = await page.evaluate((town) => walkTown(town), id);
    expect(report.faults).toEqual([]);
    expect(report.triangles).toBeLessThanOrEqual(25_000);
    expect(report.drawCalls).toBeLessThanOrEqual(60);
    expect(statSync(`out/assets/maps/${map}.glb`).size / 1024).toBeLessThanOrEqual(700);
  },
);

it.each([...new Set(Object.values(towns).map(({ map }) => map))])(
  "in %s nobody gets into walls or under the ground, whatever way he takes",
  async (map) => {
    expect(await page.evaluate((name) => strollTown(name), map)).toEqual([]);
  },
);
