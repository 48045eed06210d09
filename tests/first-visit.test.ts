// The road of a new player: from the address to a walk in town, in English, over a slow line, and back after a reload.
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { wholeWords } from "../src/ui/kit/thai-words";
import { cutWords } from "./cut-words";
import type { Hook } from "./hook";
import { logIn, openBrowser, openGame, openPage, recordTexts, serveGame, waitForScreen } from "./kit";
import { shared } from "./shared";

declare const __brm: Hook;

const game = await shared(serveGame());
const browser = await shared(openBrowser());

/** Everything that can be read or heard on the page now. */
const thaiOn = (page: Page) =>
  page.evaluate(() => {
    const found: string[] = [];
    // One Thai character is enough for a text to be noted, and missing attributes and empty texts
    // are passed over.
    const note = (text: string | null | undefined) => {
      if (text && /[\u0e00-\u0e7f]/.test(text)) found.push(text.trim());
    };
    for (const element of document.body.querySelectorAll<HTMLElement>("*:not(script)")) {
      // The language switch is for those who can't read the present language.
      if (!element.checkVisibility() || element.closest(".lglang")) continue;
      // Only an element's own text nodes are read. With textContent the same words would be found
      // again in each element around them.
      for (const node of element.childNodes) if (node.nodeType === Node.TEXT_NODE) note(node.nodeValue);
      for (const name of ["title", "alt", "placeholder", "aria-label"]) note(element.getAttribute(name));
    }
    return found;
  });

// These tests are one journey on one page: each starts on the screen where the one before it
// stopped, so they can't be reordered or run singly.
describe("a new player", () => {
  let page: Page;
  let errors: string[];
  beforeAll(async () => {
    // The brackets around the assignment are needed, since a statement that opens with a brace
    // would be read as a block.
    ({ page, errors } = await openGame(browser, game, { stored: { "brm.lang": "th" } }));
  });
  afterAll(() => expect(errors).toEqual([]));

  it("plays as a guest and makes a wolf, in the language of his choice", async () => {
    await waitForScreen(page, "login");
    expect(await thaiOn(page)).toContain("ไอดี");
    // The function is sent to the page as source text, so it can use nothing from its own module.
    // It runs while the page is still in Thai.
    expect(await page.evaluate(cutWords, [...wholeWords])).toEqual([]);
    await page.click(".lglang");
    // The English placeholder shows that the switch is done; looking for Thai letters earlier
    // could still find the old texts.
    await page.locator("#loginform [placeholder=Password]").waitFor();
    expect(await thaiOn(page)).toEqual([]);
    await page.click("#guestbtn");
    await waitForScreen(page, "chars");
    expect(await thaiOn(page)).toEqual([]);
    await page.click("#newchar");
    await page.click("#cr-pick");
    const radar = () => page.locator("#cr-radar").innerHTML();
    // The drawing is kept as markup. A rolled set of values must change it, and the first
    // ready-made build must bring back exactly what the screen opened with.
    const before = await radar();
    await page.locator("#rolled button:enabled").first().click();
    expect(await radar()).not.toBe(before);
    await page.locator("#cr-builds button").first().click();
    expect(await radar()).toBe(before);
    // This name is refused first, which must leave the form open, as the second name goes into the
    // same field.
    await page.fill("#cname", "Orla");
    await page.click("#createbtn");
    await page.locator("#createerr", { hasText: "taken" }).waitFor();
    expect(await thaiOn(page)).toEqual([]);
    await page.fill("#cname", "Barley");
    await page.click("#createbtn");
    await waitForScreen(page, "chars");
    expect(await page.locator("#slots .sel").innerText()).toContain("Barley");
  });

  it("isn't asked about the tutorial any more where it can't begin, among the races", async () => {
    const question = page.locator(".askbar", { hasText: "tutorial" });
    // The question has to be seen once, or the count of 0 below could just mean that it hadn't
    // come yet.
    await question.waitFor();
    await page.click("#newchar");
    await waitForScreen(page, "create");
    expect(await question.count()).toBe(0);
    await page.click("#cancelcreate");
  });

  it("walks into town by START", async () => {
    await page.click("#play");
    await waitForScreen(page, "hud");
    expect(await thaiOn(page)).toEqual([]);
    const x = await page.evaluate(() => __brm.state.town?.player.pos.x ?? 0);
    await page.keyboard.down("KeyD");
    // The key stays down until the hero has moved by more than 1 either way, so a slow machine
    // only makes the test longer. Without a town the distance counts as 0.
    await page.waitForFunction((from) => Math.abs((__brm.state.town?.player.pos.x ?? from) - from) > 1, x);
    await page.keyboard.up("KeyD");
  });

  it("walks out through an exit, and comes back in by the same one", async () => {
    const walkTo = async (town: number) => {
      await waitForScreen(page, "hud");
      await page.evaluate(
        (to) =>
          new Promise<void>((done) => {
            // Exits let out only whom they have seen outside of them.
            let frames = 0;
            // The first update does nothing and the second sets the hero on the exit, after taking
            // the listener off so that it happens once. If no exit leads to the wanted town the
            // promise still ends, and the wait for the town's id below fails instead.
            const stop = __brm.engine.onUpdate(() => {
              frames += 1;
              if (frames < 2) return;
              stop();
              const { player, interact } = __brm.state.town ?? {};
              const exit = interact?.exits.find((one) => one.town === to);
              if (exit) player?.pos.copy(exit.at);
              done();
            });
          }),
        town,
      );
      await page.waitForFunction((to) => __brm.state.town?.id === to, town);
    };
    await walkTo(52);
    await walkTo(30);
    // Back in town 30, the hero must stand less than 12 from the exit that leads to 52, measured
    // on the ground without height.
    const away = await page.evaluate(() => {
      const { player, interact } = __brm.state.town ?? {};
      const { x, z } = interact?.exits.find((one) => one.town === 52)?.at ?? { x: 0, z: 0 };
      return Math.hypot((player?.pos.x ?? 0) - x, (player?.pos.z ?? 0) - z);
    });
    expect(away).toBeLessThan(12);
  });

  it("comes back to the same spot after a reload, without a word", async () => {
    const spot = () =>
      page.evaluate(
        () => [__brm.state.town?.player.pos.x ?? 0, __brm.state.town?.player.pos.z ?? 0] as const,
      );
    const [x, z] = await spot();
    await page.reload();
    // No click comes between the reload and the town, so the page has to find its own way past
    // log-in and character choice.
    await waitForScreen(page, "hud");
    const [newX, newZ] = await spot();
    expect(Math.hypot(newX - x, newZ - z)).toBeLessThan(1);
  });

  it("finds the guest account again another day, and its password nowhere in the clear", async () => {
    const stored = await page.evaluate(() => JSON.parse(localStorage.getItem("brm.guest") ?? "{}"));
    // The exact list of keys also guards against a further field that would hold the password as
    // it is.
    expect(Object.keys(stored)).toEqual(["name", "sealed"]);
    const context = page.context();
    await page.close();
    // A new page in the same context shares the local storage of the closed one, which is how the
    // guest is known again.
    const next = await context.newPage();
    await next.goto(game.url);
    await next.locator("#guestbtn", { hasText: "Continue" }).click();
    await waitForScreen(next, "chars");
    expect(await next.locator("#slots .sel").innerText()).toContain("Barley");
    await next.click("#logout");
    await waitForScreen(next, "login");
    await context.close();
  });
});

describe("a slow line", () => {
  it("opens the town in spite of late answers and failing downloads, and says what it waits for", async () => {
    game.command("lag 500");
    const { page } = await logIn(browser, game, "main");
    // The failures are ordered once the log-in is over, just before START needs the maps.
    game.command("fail /assets/maps 2 503");
    const messages = await recordTexts(page, "#loadmsg");
    await page.click("#play");
    await waitForScreen(page, "hud");
    // Two failures make the page count up to (2/3), and the third try succeeds. The s flag lets
    // the dots run across line breaks within the messages.
    expect((await messages()).join()).toMatch(/\(1\/3\).*\(2\/3\)/s);
    // The server is shared by the whole file, so a lag left on would slow the tests that follow.
    game.command("lag 0");
    await page.context().close();
  });

  it("fetches the town's code by a new page when this one couldn't, and goes on into the town", async () => {
    game.command("fail /assets/town-build 2 503");
    const { page } = await logIn(browser, game, "main");
    await page.click("#play");
    // The page object outlives a reload, so this wait holds on through the change to the new page.
    await waitForScreen(page, "hud");
    await page.context().close();
  });

  it("gets its typefaces although none has come at first", async () => {
    game.command("fail /assets/mali 4 503");
    const { page } = await openGame(browser, game);
    await page.waitForFunction(() => [...document.fonts].some(({ status }) => status === "loaded"));
    await page.context().close();
  });
});

it("opens a new character when its code has come, unless the player has turned to something else", async () => {
  // The empty function is there for the type checker, which can't tell that the promise below
  // replaces it at once.
  let letCome = (): void => {};
  const held = new Promise<void>((done) => {
    letCome = done;
  });
  const { page } = await openPage(browser, `${game.url}/${game.command("link plain")}`, {
    stored: { "brm.lang": "en", "brm.settings": JSON.stringify({ quality: 0, fps: 10 }) },
    // The route has to be laid before the page loads, which is why openPage is called here with a
    // step of its own. The script for a new character then waits until letCome is called.
    async prepare(opened) {
      await opened.route(/create-screen-.*js$/, async (route) => {
        await held;
        await route.continue();
      });
    },
  });
  await waitForScreen(page, "chars");
  await page.click("#newchar");
  await page.locator("#newchar", { hasText: "Loading" }).waitFor();
  await page.click("#accountbtn");
  const account = page.locator(".win", { hasText: "Display Name" });
  await account.waitFor();
  letCome();
  // The button's usual label says that the code has arrived. Checked before that, the hidden
  // create screen would prove nothing.
  await page.locator("#newchar", { hasText: "Create Hero" }).waitFor();
  expect(await account.isVisible()).toBe(true);
  expect(await page.isVisible("#create")).toBe(false);
  // With the account window closed, a second click opens the screen, so the late code was kept and
  // merely not shown.
  await page.keyboard.press("Escape");
  await page.click("#newchar");
  await waitForScreen(page, "create");
  await page.context().close();
});

it("offers a new page when the code for a new character doesn't come", async () => {
  game.command("fail /assets/create-screen 9 503");
  const { page } = await logIn(browser, game, "plain");
  await page.click("#newchar");
  await page.locator(".pagewatch", { hasText: "Tap to reload" }).waitFor();
  await page.context().close();
});

it("says of a log-in link why it doesn't work", async () => {
  const open = async (hash: string, text: string) => {
    const { page } = await openGame(browser, game, { hash });
    await page.locator("#loginerr", { hasText: text }).waitFor();
    await page.context().close();
  };
  // This page stays open until the end, because the first link is refused only while its account
  // is in the game.
  const { page } = await logIn(browser, game, "mate");
  await open(game.command("link mate"), "playing");
  await open("#ticket=spent&id=mate", "expired");
  await page.context().close();
});

it("tells a browser that can't draw the game what it lacks", async () => {
  const context = await browser.newContext();
  // The script runs before any of the page's own, so the game meets a canvas without any drawing
  // context from the start. English is set because the message is looked for in that language.
  await context.addInitScript(() => {
    localStorage.setItem("brm.lang", "en");
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  const page = await context.newPage();
  await page.goto(game.url);
  await page.getByText("cannot show 3D graphics").waitFor();
  await context.close();
});
