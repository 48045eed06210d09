// The texts that the page document comes with, swapped in a real page.
import { expect, it } from "vitest";
import { openBrowser, serveTrialPages } from "./kit";
import { shared } from "./shared";

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const address = pages.address("page-texts");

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
