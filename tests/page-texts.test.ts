// The texts that the page document comes with, swapped in a real page.
import type { Browser } from "playwright-core";
import type { ViteDevServer } from "vite";
import { afterAll, beforeAll, expect, it } from "vitest";
import { openBrowser, serveTrialPages } from "./kit";

let browser: Browser;
let server: ViteDevServer;
let address: string;

beforeAll(async () => {
  browser = await openBrowser();
  const pages = await serveTrialPages();
  server = pages.server;
  address = pages.address("page-texts");
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

it.each([
  ["th", [" ปิด ", "  โจมตี  ", "ไม่มีในตาราง", "โจมตี ก", "โชค"]],
  ["en", ["Close", "  Attack  ", "ไม่มีในตาราง", "โจมตี ก", "Luck"]],
])("shows the page in %s", async (lang, expected) => {
  const page = await browser.newPage();
  await page.addInitScript((choice) => localStorage.setItem("brm.lang", choice), lang);
  await page.goto(address);
  await page.waitForFunction(() => document.body.dataset["ready"]);
  const shown = await page.evaluate(() => {
    const [first, second] = document.querySelectorAll<HTMLElement>("p, button");
    const field = document.querySelector("input");
    return [first?.title, first?.textContent, second?.ariaLabel, second?.textContent, field?.placeholder];
  });
  expect(shown).toEqual(expected);
  expect(await page.evaluate(() => document.documentElement.lang)).toBe(lang);
  await page.close();
});
