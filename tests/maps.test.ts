// Walks every town of the sample world with the client's own collisions.
import { statSync } from "node:fs";
import { expect, it } from "vitest";
import { towns } from "../stand-in/content/tables/towns";
import { openBrowser, openPage, serveTrialPages } from "./kit";
import type { MapWalks } from "./pages/map-walk";
import { shared } from "./shared";

declare const walkTown: MapWalks["walkTown"];
declare const strollTown: MapWalks["strollTown"];

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const { page } = await openPage(browser, pages.address("map-walk"));
await page.waitForFunction(() => document.title === "ready");

it.each(Object.entries(towns).map(([id, { map }]) => [map, id]))(
  "in %s a walker reaches everybody and every gate, wades to his knees, and cannot leave",
  async (map, id) => {
    const report = await page.evaluate((town) => walkTown(town), id);
    expect(report.faults).toEqual([]);
    expect(report.triangles).toBeLessThanOrEqual(25_000);
    expect(report.drawCalls).toBeLessThanOrEqual(60);
    expect(statSync(`out/assets/maps/${map}.glb`).size / 1024).toBeLessThanOrEqual(700);
  },
);

it.each([...new Set(Object.values(towns).map(({ map }) => map)), "m100", "m101", "m918"])(
  "in %s nobody gets into walls or under the ground, whatever way he takes",
  async (map) => {
    expect(await page.evaluate((name) => strollTown(name), map)).toEqual([]);
  },
);
