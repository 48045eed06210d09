// What becomes of a player when a part of the game's code doesn't come.
import { expect, it } from "vitest";
import type { Hook } from "./hook";
import { enterTown, openBrowser, serveGame, waitForScreen } from "./kit";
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
    await __brm.client.flow.openWindow("rankings", {});
    // At once, since the offer goes by itself.
    const offer = document.querySelector<HTMLElement>(".pagewatch");
    setTimeout(() => offer?.click());
  });
  await loaded;
  await page.unroute(isGone);
  await waitForScreen(page, "hud");
  expect(await open("rankings")).toBe(true);
  expect(errors).toEqual([]);
});
