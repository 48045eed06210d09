// What becomes of a player whose line breaks: on the log-in screen, among the characters and in the town.
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import type { Hook } from "./hook";
import {
  enterTown,
  openBrowser,
  openGame,
  recordTexts,
  type ScreenName,
  serveGame,
  waitForScreen,
} from "./kit";
import { shared } from "./shared";

const game = await shared(serveGame());
const browser = await shared(openBrowser());

interface Case {
  readonly what: string;
  /** Breaks the line of an account, and whatever else belongs to the case. */
  readonly trouble: (id: string, page: Page) => Promise<unknown> | unknown;
  /** What the log-in screen says; without it the player ends where he was. */
  readonly text?: string;
  readonly toast?: boolean;
}

const cases: readonly Case[] = [
  {
    what: "a short break",
    trouble(id) {
      game.command("closed 2");
      game.command(`drop ${id}`);
    },
  },
  {
    what: "a second break on the way back",
    async trouble(id, page) {
      // Long enough for a busy page to show that it is logging in again.
      game.command("next 24 delay 4000");
      game.command(`drop ${id}`);
      await page.waitForFunction(
        () => document.getElementById("loadmsg")?.textContent?.startsWith("Logging in"),
        null,
        { polling: 50 },
      );
      game.command(`drop ${id}`);
    },
  },
  {
    what: "many failures and the button",
    async trouble(id, page) {
      game.command("closed 1000");
      game.command(`drop ${id}`);
      // Being back on the network ends each wait between the tries.
      await page.waitForFunction(
        () => !document.getElementById("down")?.hidden || !dispatchEvent(new Event("online")),
        null,
        { polling: 50 },
      );
      game.command("closed 0");
      await page.click("#down button");
    },
  },
  {
    what: "a refused log-in",
    trouble(id) {
      game.command(`password ${id}`);
      game.command(`drop ${id}`);
    },
    text: "Could not log in again: Wrong name or password",
  },
  {
    what: "a deletion that waits",
    trouble(id) {
      game.command(`pending ${id}`);
      game.command(`drop ${id}`);
    },
    text: "waiting to be deleted",
    toast: true,
  },
  {
    what: "a log-out by the server",
    trouble: (id) => game.command(`away ${id}`),
    text: "playing somewhere else",
    toast: true,
  },
  {
    what: "a kick",
    trouble: (id) => game.command(`kick ${id} Mind your manners`),
    text: "Mind your manners",
  },
];

declare const __brm: Hook;

const spotOf = (page: Page) =>
  page.evaluate(() => {
    const { x = 0, z = 0 } = __brm.state.town?.player.pos ?? {};
    return { x, z, channel: __brm.session.channel };
  });

/** What runs every frame or waits for the server. A place that is left running would add its own. */
const runningIn = (page: Page) =>
  page.evaluate(() => {
    const { engine, session } = __brm;
    return [engine.updates.size, [...session.net.listeners.values()].flat().length];
  });

/** Remembers the page's present connection, so that it can be told from the next. */
const noteLine = (page: Page) =>
  page.evaluate(() => Object.assign(window, { lineBefore: __brm.session.net.ws }));
const waitForNewLine = (page: Page, screen: ScreenName, { hurried = false } = {}) =>
  page.waitForFunction(
    ([name, hurried]) => {
      // Being back on the network ends the wait between two tries.
      if (hurried) dispatchEvent(new Event("online"));
      const renewed = __brm.session.net.ws !== (window as unknown as { lineBefore: unknown }).lineBefore;
      return renewed && document.getElementById(name)?.hidden === false;
    },
    [screen, hurried] as const,
  );

/** Logs in, unless the page is past that, and goes on to the screen. */
async function arrive(page: Page, id: string, screen: ScreenName): Promise<void> {
  if (await page.locator("#login").isVisible()) {
    const password = /\S+$/.exec(game.command(`password ${id}`))?.[0] ?? "";
    await page.fill("#user", id);
    await page.fill("#pass", password);
    await page.click("#loginbtn");
    await waitForScreen(page, "chars");
  }
  if (screen === "hud" && (await page.locator("#chars").isVisible())) await page.click("#play");
  await waitForScreen(page, screen);
}

describe.each([
  ["among the characters", "chars", "try1"],
  ["in the town", "hud", "try2"],
] as const)("%s", (_, screen, id) => {
  let page: Page;
  let errors: string[];
  beforeAll(async () => {
    ({ page, errors } = await openGame(browser, game));
  });
  afterAll(() => page.context().close());

  it.each(cases)("$what", async ({ trouble, text, toast = false }) => {
    await arrive(page, id, screen);
    const before = await spotOf(page);
    const running = await runningIn(page);
    const toasts = await recordTexts(page, ".acc-toast");
    await noteLine(page);
    await trouble(id, page);
    if (text) {
      await waitForScreen(page, "login");
      expect(await page.locator("#loginerr").innerText()).toContain(text);
      expect((await toasts()).filter((notice) => notice.includes(text))).toHaveLength(toast ? 1 : 0);
    } else {
      await waitForNewLine(page, screen);
      const after = await spotOf(page);
      expect(after.channel).toBe(before.channel);
      expect(Math.hypot(after.x - before.x, after.z - before.z)).toBeLessThan(1);
      await expect.poll(() => runningIn(page)).toEqual(running);
    }
    expect(errors).toEqual([]);
  });
});

it("the word that the line is lost lies over whatever is open", async () => {
  const { page } = await enterTown(browser, game, "try4");
  await page.keyboard.press("Escape");
  await page.locator(".sysmenu").waitFor();
  game.command("next 24 delay 4000");
  game.command("drop try4");
  await waitForScreen(page, "loading");
  const onTop = () => document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest(".screen")?.id;
  expect(await page.evaluate(onTop)).toBe("loading");
  await page.context().close();
});

describe("on the log-in screen", () => {
  it("connects again without a word, and loads the page again after many failures", async () => {
    const { page } = await openGame(browser, game);
    await waitForScreen(page, "login");
    await page.waitForFunction(() => __brm.session.net.ws);
    await noteLine(page);
    game.command("drop all");
    await waitForNewLine(page, "login");
    expect(await page.locator("#loginerr").innerText()).toBe("");

    await cases[2]?.trouble("all", page);
    await page.waitForFunction(() => "__brm" in window && __brm.session.net.ws);
    await waitForScreen(page, "login");
    await page.context().close();
  });

  it("lets a player in who is faster than the next try, and brings him back the next time", async () => {
    const { page } = await openGame(browser, game);
    await waitForScreen(page, "login");
    await page.waitForFunction(() => __brm.session.net.ws);
    game.command("closed 1000");
    game.command("drop all");
    // After some failures the page waits so long that a player can log in meanwhile.
    await page.evaluate(() => {
      const { setTimeout } = window;
      const noting = (fn: () => void, ms?: number) => {
        if (ms === 4000) Object.assign(window, { waitsLong: true });
        return setTimeout(fn, ms);
      };
      Object.assign(window, { setTimeout: noting });
    });
    await page.waitForFunction(() => "waitsLong" in window || !dispatchEvent(new Event("online")));
    game.command("closed 0");
    await arrive(page, "try3", "hud");
    await noteLine(page);
    game.command("drop try3");
    await waitForNewLine(page, "hud", { hurried: true });
    await page.waitForFunction(() => __brm.state.town);
    await page.context().close();
  });
});
