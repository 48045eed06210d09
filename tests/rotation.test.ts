// A phone held upright, its page turned sideways: taps, readings and style sheets, in a real browser.
import type { BrowserContextOptions, Page } from "playwright-core";
import { beforeEach, describe, expect, it } from "vitest";
import { fingersOn } from "./fingers";
import { openBrowser, openPage, serveGame, serveTrialPages } from "./kit";
import { shared } from "./shared";

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const address = pages.address("rotation");

async function open(options: BrowserContextOptions): Promise<Page> {
  const { page } = await openPage(browser, address, options);
  await page.waitForFunction(() => window.__rotate);
  return page;
}

const turn = (page: Page, choice: string) => page.evaluate((to) => window.__rotate?.set(to), choice);

/** Every rule as it reads now. */
const rules = (page: Page) =>
  page.evaluate(() =>
    Array.from(document.styleSheets, (sheet) => Array.from(sheet.cssRules, (r) => r.cssText)),
  );

describe("on a phone held upright", () => {
  let page: Page;
  beforeEach(async () => {
    page = await open(phone);
    return () => page.context().close();
  });

  it.each(["off", "right", "left"])("taps hit the buttons with %s", async (choice) => {
    await turn(page, choice);
    for (const id of ["nw", "ne", "sw", "se", "mid"]) {
      // The page tells what was tapped, and whether the point it reads lies in that button.
      const tapped = page.evaluate(
        () =>
          new Promise((done) => {
            const listen = (event: MouseEvent) => {
              const target = event.target as Element;
              const box = target.getBoundingClientRect();
              const { clientX: x, clientY: y } = event;
              const inside = x > box.left && x < box.right && y > box.top && y < box.bottom;
              done([target.id, inside, document.elementFromPoint(x, y)?.id]);
            };
            addEventListener("click", listen, { once: true });
          }),
      );
      await page.locator(`#${id}`).tap();
      expect(await tapped).toEqual([id, true, id]);
    }
  });

  it.each([
    ["off", [300, 100], [390, 844]],
    ["right", [100, 90], [844, 390]],
    ["left", [744, 300], [844, 390]],
  ])("reads points and sizes with %s as the player sees them", async (choice, point, size) => {
    await turn(page, choice);
    const touched = page.evaluate(
      () =>
        new Promise((done) => {
          const listen = ({ touches: [touch] }: TouchEvent) => done([touch?.clientX, touch?.clientY]);
          addEventListener("touchstart", listen, { once: true });
        }),
    );
    await page.touchscreen.tap(300, 100);
    expect(await touched).toEqual(point);
    expect(await page.evaluate(() => [innerWidth, innerHeight])).toEqual(size);
  });

  it.each(["off", "right", "left"])("a finger scrolls a list with %s", async (choice) => {
    await turn(page, choice);
    const fingers = await fingersOn(page);
    const { x, y } = await fingers.down(1, "#list");
    await fingers.move(1, { x, y: y - 50 });
    await fingers.up(1);
    await expect.poll(() => page.$eval("#list", ({ scrollTop }) => scrollTop)).toBeGreaterThan(20);
  });

  it("leaves the events of other code alone", async () => {
    await turn(page, "right");
    const read = await page.evaluate(() => {
      const { clientX, clientY } = new MouseEvent("click", { clientX: 700, clientY: 30 });
      return [clientX, clientY];
    });
    expect(read).toEqual([700, 30]);
  });

  it("measures the style sheets sideways, and puts every rule back", async () => {
    const before = await rules(page);
    const look = () =>
      page.evaluate(() => {
        const wide = document.getElementById("wide") as HTMLElement;
        const { display, order, width, height, paddingLeft, color } = getComputedStyle(wide);
        return { display, order, width, height, paddingLeft, color };
      });
    expect((await look()).display).toBe("none");

    for (const choice of ["right", "left"]) {
      await turn(page, choice);
      expect(await look()).toEqual({
        display: "block",
        order: "7",
        width: "844px",
        height: "195px",
        paddingLeft: "16.88px",
        color: "rgb(255, 255, 255)",
      });
      expect(
        await page.evaluate(() => [
          matchMedia("(orientation: landscape) and (min-width: 800px)").matches,
          matchMedia("(max-aspect-ratio: 1/1)").matches,
        ]),
      ).toEqual([true, false]);
    }

    const late = "#mid { width: 50vw; }";
    const widthOfLate = await page.evaluate(async (text) => {
      const style = document.createElement("style");
      style.textContent = text;
      document.head.append(style);
      await Promise.resolve();
      return document.getElementById("mid")?.offsetWidth;
    }, late);
    expect(widthOfLate).toBe(422);

    await turn(page, "off");
    expect(await rules(page)).toEqual([...before, [late]]);
    expect(
      await page.evaluate(() => [document.body.style.length, document.documentElement.className]),
    ).toEqual([0, ""]);
  });

  it("turns only while the phone is upright, and stays turned under the keyboard", async () => {
    const state = () => page.evaluate(() => window.__rotate?.state);
    await turn(page, "right");
    await page.setViewportSize({ width: 844, height: 390 });
    await expect.poll(state).toMatchObject({ deg: 0 });
    await page.setViewportSize({ width: 390, height: 844 });
    await expect.poll(state).toEqual({ deg: 90, W: 390, H: 844 });

    // On some phones the keyboard shrinks the whole window, here to less height than width.
    await page.locator("input").tap();
    await page.setViewportSize({ width: 390, height: 360 });
    await expect.poll(state).toEqual({ deg: 90, W: 390, H: 360 });
    // It goes later than the focus does.
    await page.evaluate(() => {
      document.querySelector("input")?.blur();
      window.__rotate?.apply();
    });
    expect(await state()).toEqual({ deg: 90, W: 390, H: 360 });
    await page.setViewportSize({ width: 390, height: 844 });
    await expect.poll(state).toEqual({ deg: 90, W: 390, H: 844 });

    // On others only the view on it.
    await page.evaluate(() => {
      const view = { width: 390.2, height: 500, scale: 1, offsetTop: 0, offsetLeft: 0 };
      Object.defineProperty(window, "visualViewport", { value: view, configurable: true });
      document.querySelector("input")?.blur();
      document.querySelector("input")?.focus();
    });
    await expect.poll(state).toEqual({ deg: 90, W: 390, H: 500 });
    await page.evaluate(() => document.querySelector("input")?.blur());
    await expect.poll(state).toEqual({ deg: 90, W: 390, H: 844 });
  });

  it("remembers the choice on this device", async () => {
    await turn(page, "left");
    await page.reload();
    await page.waitForFunction(() => window.__rotate?.state.deg === -90);
    await turn(page, "upside down");
    expect(await page.evaluate(() => window.__rotate?.get())).toBe("off");
  });
});

it("never turns the page of a computer", async () => {
  const page = await open({ viewport: { width: 390, height: 844 } });
  await turn(page, "right");
  expect(await page.evaluate(() => [window.__rotate?.state.deg, innerWidth])).toEqual([0, 390]);
});

it("runs in the built game before anything listens to the page", async () => {
  const game = await serveGame();
  const context = await browser.newContext(phone);
  await context.addInitScript(() => {
    const early: string[] = [];
    const { addEventListener: listen } = EventTarget.prototype;
    EventTarget.prototype.addEventListener = function (this: EventTarget, ...parameters) {
      if (!window.__rotate) early.push(parameters[0]);
      listen.apply(this, parameters);
    };
    Object.assign(window, { early });
  });
  const page = await context.newPage();
  await page.goto(game.url);
  await page.locator("#login").waitFor();
  // That a file didn't come happens at no place of the screen.
  expect(await page.evaluate("early")).toEqual(["error"]);
  await context.close();
  await game.close();
});
