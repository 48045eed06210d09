// What becomes of a player when a part of the game's code doesn't come.
import { expect, it } from "vitest";
import type { Hook } from "./hook";
import { enterTown, openBrowser, recordTexts, serveGame, waitForScreen } from "./kit";
import { shared } from "./shared";

declare const __brm: Hook;

const game = await shared(serveGame());
const browser = await shared(openBrowser());

it("lets him stay, and offers a new page that brings him back", async () => {
  const { page, errors } = await enterTown(browser, game, "main");
  const isGone = /\/(mission-build|players)-[^/]*\.js/;
  await page.route(isGone, (route) => route.fulfill({ status: 404 }));
  /** Tells whether its code was there. */
  const open = (name: string) =>
    page.evaluate(async (it) => (await __brm.client.flow.openWindow(it, { npc: "RedPanda" })) !== null, name);
  expect(await open("rankings")).toBe(false);
  expect(await open("missionBoard")).toBe(true);
  await page.getByText("Room List").waitFor();

  const loaded = page.waitForEvent("load");
  await page.evaluate(async () => {
    // A mission hides the notice of a newer version, so that one doesn't do instead.
    document.querySelector(".pagewatch")?.classList.add("newer");
    await __brm.client.flow.openWindow("rankings", {});
    // At once, since the offer goes by itself.
    const offer = document.querySelector<HTMLElement>(".pagewatch:not(.newer)");
    setTimeout(() => offer?.click());
  });
  await loaded;
  await page.unroute(isGone);
  await waitForScreen(page, "hud");
  expect(await open("rankings")).toBe(true);
  expect(errors).toEqual([]);
});

it("offers none while it is the network that is gone", async () => {
  const { page, errors } = await enterTown(browser, game, "mate");
  /** Tells whether its code has come. The waits between the tries are short here. */
  const open = () =>
    page.evaluate(async () => {
      const { setTimeout } = window;
      Object.assign(window, { setTimeout: (fn: () => void, ms = 0) => setTimeout(fn, ms / 50) });
      const opened = await __brm.client.flow.openWindow("rankings", {});
      Object.assign(window, { setTimeout });
      return opened !== null;
    });
  const toasts = await recordTexts(page, ".acc-toast");
  await page.route("**/*", (route) => route.abort());
  expect(await open()).toBe(false);
  expect([await toasts(), await page.locator(".pagewatch").count()]).toEqual([
    [expect.stringContaining("did not load")],
    0,
  ]);
  await page.unroute("**/*");
  expect(await open()).toBe(true);
  expect(errors).toEqual([]);
});
