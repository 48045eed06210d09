// What opens over the game: who closes first, what the keys do, and what happens when the graphics are lost.
import type { Page } from "playwright-core";
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openBrowser, openPage, type PageOptions, serveTrialPages, stopClock } from "./kit";
import type { Trial } from "./pages/overlays";
import { shared } from "./shared";

declare const trial: Trial;

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());

async function openTrial(options: PageOptions = {}): Promise<Page> {
  const stored = { "brm.lang": "en" };
  const { page } = await openPage(browser, pages.address("overlays"), { stored, ...options });
  await page.waitForFunction("window.trial");
  return page;
}

describe("over the game", () => {
  let page: Page;
  beforeAll(async () => {
    page = await openTrial();
  });
  beforeEach(() => page.evaluate(() => trial.log.splice(0)));
  const log = () => page.evaluate(() => trial.log);

  it("closes exactly the topmost thing with Escape, in whatever order they came", async () => {
    const open = () =>
      page.evaluate(() =>
        [".win", "#chatform", ".chpop", ".itemcard", ".gdroot"].filter(
          (selector) => document.querySelector(selector)?.getClientRects().length,
        ),
      );
    const make = {
      ".win": () => page.evaluate(() => void new trial.GameWindow("Trial")),
      "#chatform": () => page.evaluate(() => trial.chat.show()),
      ".chpop": () => page.evaluate(() => trial.channels.open()),
      ".itemcard": () => page.evaluate(() => void trial.showItemCard({ lines: ["Pie"] })),
      ".gdroot": () => page.evaluate(() => trial.guide.show()),
    };
    const order = [".win", "#chatform", ".chpop", ".itemcard", ".gdroot"] as const;
    for (const coming of [order, order.toReversed()]) {
      for (const name of coming) await make[name]();
      await page.evaluate(() => document.getElementById("msg")?.blur());
      for (let left = order.length - 1; left >= 0; left--) {
        await page.keyboard.press("Escape");
        expect(await open()).toEqual(order.slice(0, left));
      }
    }
    // Whoever types in the chat means the chat.
    for (const name of [".chpop", "#chatform"] as const) await make[name]();
    for (const left of [[".chpop"], []]) {
      await page.keyboard.press("Escape");
      expect(await open()).toEqual(left);
    }
  });

  it("opens the chat with Enter unless somebody types elsewhere", async () => {
    const focused = () => page.evaluate(() => document.activeElement?.id);
    await page.evaluate(() => {
      const field = document.createElement("input");
      field.id = "field";
      document.body.append(field);
    });
    await page.focus("#field");
    await page.keyboard.press("Enter");
    expect(await page.locator("#chatform").isVisible()).toBe(false);
    await page.evaluate(() => document.getElementById("field")?.blur());
    await page.keyboard.press("Enter");
    expect(await focused()).toBe("msg");
    await page.keyboard.press("Escape");
    await page.evaluate(() => document.getElementById("field")?.setAttribute("data-enterfocus", ""));
    await page.keyboard.press("Enter");
    expect(await focused()).toBe("field");
    await page.evaluate(() => document.getElementById("field")?.remove());
  });

  it("recalls what was typed, also what had nobody to go to", async () => {
    for (const text of ["one", "/p two"]) {
      await page.keyboard.press("Enter");
      await page.keyboard.type(text);
      await page.keyboard.press("Enter");
    }
    expect(await log()).toEqual([
      [202, "one"],
      ["area", "", "one"],
      ["system", "", expect.stringContaining("no team")],
    ]);
    await page.keyboard.press("Enter");
    const recalled: string[] = [];
    for (const key of ["ArrowUp", "ArrowUp", "ArrowUp", "ArrowDown", "ArrowDown"]) {
      await page.keyboard.press(key);
      recalled.push(await page.inputValue("#msg"));
    }
    expect(recalled).toEqual(["/p two", "one", "one", "/p two", ""]);
    await page.keyboard.press("Escape");
  });

  it("gives every channel its look, and takes the lists that the server sends along", async () => {
    const heard = await page.evaluate(() => {
      for (const code of [202, 203, 204, 205, 206, 207])
        trial.hear(code, [
          [21, "Ann"],
          [22, "hi"],
        ]);
      trial.hear(202, [
        [22, "You won (100 Gil)"],
        [150, 1],
      ]);
      trial.hear(202, [
        [22, "Locked"],
        [151, "w_all1,,f_box1"],
      ]);
      trial.hear(202, [
        [22, "Blocked"],
        [152, "Tom"],
      ]);
      return [...trial.log, ...trial.lists()];
    });
    expect(heard).toEqual([
      ...["area", "guild", "party", "private", "party", "world"].map((kind) => [kind, "Ann", "hi"]),
      ["system", "", "You won (100 Gil)"],
      "You won",
      ["system", "", "Locked"],
      ["system", "", "Blocked"],
      ["w_all1", "f_box1"],
      ["Tom"],
    ]);
  });

  it("walks through the channels with the arrow keys, past the full and the own one", async () => {
    const rows = page.locator(".chrow");
    const focused = () => page.evaluate(() => (document.activeElement as HTMLElement).dataset["channel"]);
    await page.click(".chbtn");
    await rows.first().waitFor();
    expect(await rows.evaluateAll((all) => all.map((row) => (row as HTMLButtonElement).disabled))).toEqual(
      Array.from({ length: 10 }, (_, channel) => channel === 2 || channel === 3),
    );
    const way: unknown[] = [];
    for (const key of ["ArrowUp", "ArrowDown", "ArrowDown", "ArrowDown"]) {
      await page.keyboard.press(key);
      way.push(await focused());
    }
    expect(way).toEqual(["9", "0", "1", "4"]);
    await page.keyboard.press("Enter");
    expect([await log(), await page.locator(".chpop").isVisible()]).toEqual([[4], false]);
  });

  it("says so when every channel is full", async () => {
    await page.evaluate(() => {
      trial.reply.rows = Array.from({ length: 10 }, (_, channel) => [channel, 130]);
      return trial.channels.open();
    });
    expect(await page.locator(".chrow:disabled").count()).toBe(10);
    expect(await page.locator(".chnote.bad").innerText()).toContain("full");
    await page.keyboard.press("Escape");
  });

  it("keeps the item card on the screen, and closes it before its action runs", async () => {
    const places = await page.evaluate(() => {
      const at = (clientX: number, clientY: number, lines = 1) => {
        const texts = Array.from({ length: lines }, (_, i) => `Line ${i}`);
        const { left, right, top, bottom } = trial
          .showItemCard({ lines: texts, at: { clientX, clientY } })
          .getBoundingClientRect();
        return [left - clientX, right - clientX, top, innerHeight - bottom].map(Math.round);
      };
      // The cards grow into their place.
      document.body.insertAdjacentHTML("beforeend", "<style>.ptip { animation: none !important }</style>");
      return [at(100, 100), at(innerWidth - 20, 100), at(100, 100, 60)];
    });
    expect(places[0]?.[0]).toBe(16);
    expect(places[1]?.[1]).toBe(-16);
    expect(places[2]?.slice(2)).toEqual([8, 8]);

    await page.evaluate(() => {
      const actions = [true, false].map((off) => ({
        label: off ? "Sell" : "Wear",
        off,
        fn: () => trial.log.push([off, document.querySelectorAll(".itemcard").length]),
      }));
      trial.showItemCard({ lines: ["Hat"], actions });
    });
    await page.click(".ptbtn:disabled", { force: true });
    await page.click(".ptbtn:enabled");
    expect(await log()).toEqual([[false, 0]]);
  });
});

it("loads the page again when the graphics stay away, but not twice in a row", async () => {
  const page = await openTrial({ prepare: stopClock });
  const notice = page.locator(".pagewatch");
  const lose = async () => {
    await page.waitForFunction("window.trial");
    await page.evaluate(() => {
      const canvas = document.getElementById("canvas") as HTMLCanvasElement;
      const graphics = canvas.getContext("webgl2")?.getExtension("WEBGL_lose_context");
      Object.assign(window, { graphics });
      graphics?.loseContext();
    });
    await notice.waitFor();
  };

  await lose();
  await page.clock.fastForward(5000);
  await page.evaluate("graphics.restoreContext()");
  await notice.waitFor({ state: "detached" });

  await lose();
  const loaded = page.waitForEvent("load");
  await page.clock.fastForward(8100);
  await loaded;

  await lose();
  await page.clock.fastForward(8100);
  expect(await notice.getAttribute("data-state")).toBe("tap");
  const again = page.waitForEvent("load");
  await page.mouse.click(5, 5);
  await again;

  await lose();
  const later = page.waitForEvent("load");
  await page.clock.fastForward(120_000);
  await later;
});
