// Stacks dragged with a real mouse land where the eye puts them, however the side panel is scaled.
import { afterAll, expect, it } from "vitest";
import type { DebugHook } from "../src/game/flow/debug-hook";
import { enterTown, openBrowser, recordTexts, serveGame } from "./kit";
import { shared } from "./shared";

declare const __brm: DebugHook;

const game = await shared(serveGame());
const browser = await shared(openBrowser());
const { page, errors } = await enterTown(browser, game, "main");
afterAll(() => expect(errors).toEqual([]));

const cell = (i: number) => `.bcell >> nth=${i}`;
const stackAt = (slot: number) =>
  page.evaluate((at) => __brm.game.bag.find((entry) => entry.slot === at), slot);

async function pointAt(selector: string): Promise<void> {
  let box = null;
  // The server's answer draws the bag anew, and a cell that is replaced just then has no box.
  while (!box) box = await page.locator(`${selector} >> visible=true`).boundingBox();
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2, { steps: 2 });
}

async function drag(from: string, to: string): Promise<void> {
  await pointAt(from);
  await page.mouse.down();
  // The page tabs only come when the stack has left its cell.
  await pointAt(".sort");
  await pointAt(to);
  await page.mouse.up();
}

it.each([0.5, 1, 1.4])("hits cell, padlock, hotbar, trash and page tab at a scale of %d", async (scale) => {
  await page.setViewportSize({ width: Math.round(1600 * scale), height: Math.round(1024 * scale) });
  if (await page.isHidden("#sidepanel")) await page.keyboard.press("F1");
  // From then on no key does anything in the game.
  await page.evaluate(() => Object.assign(__brm.engine, { hold: true }));
  await expect
    .poll(async () => (await page.locator("#sidepanel").boundingBox())?.width)
    .toBeCloseTo(450 * scale, 0);
  // A stack that has rested on a tab has turned the page.
  while (!(await page.textContent(".bagpage"))?.startsWith("1/")) await page.click(".bagpage");
  game.command("give main f_spp1 8 27");
  await page.waitForSelector(`${cell(27)} >> .qty`);

  await drag(cell(27), cell(28));
  await page.waitForSelector(`${cell(28)} >> .qty`);
  await drag(cell(28), ".cslot >> nth=2");
  await expect.poll(() => page.textContent(".cslot >> nth=2 >> .qty")).toBe("8");
  for (const state of ["visible", "detached"] as const) {
    await drag(cell(28), ".padlock");
    await page.waitForSelector(`${cell(28)} >> .lk`, { state });
  }
  await drag(cell(28), ".trash");
  await page.click(".askbar .ghost");
  await drag(cell(28), ".pagetabs > span >> nth=1");
  await expect.poll(() => stackAt(28)).toBeUndefined();
  expect(
    await page.evaluate(() => __brm.game.bag.filter(({ code, slot }) => code === "f_spp1" && slot < 30)),
  ).toEqual([]);
  const lines = await recordTexts(page, ".cl, .gamemsg");
  await page.click(".cslot >> nth=2");
  await expect.poll(lines).toContainEqual(expect.stringContaining("There is no item in this slot any more"));
});
