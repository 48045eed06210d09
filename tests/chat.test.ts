// Chat as two players see it: every line is compared on both sides.
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, it } from "vitest";
import type { LocalServer } from "../stand-in/server/index";
import { enterTown, openBrowser, serveGame } from "./kit";

let browser: Browser;
let game: LocalServer;
let tamsin: Page;
let orla: Page;
const errors: string[] = [];

beforeAll(async () => {
  browser = await openBrowser();
  game = await serveGame();
  for (const id of ["main", "mate"]) {
    const watched = await enterTown(browser, game, id);
    errors.push(...watched.errors);
    if (id === "main") tamsin = watched.page;
    else orla = watched.page;
  }
  await Promise.all([tamsin, orla].map(forget));
});
afterAll(async () => {
  await browser?.close();
  await game?.close();
});

const forget = (page: Page) => page.evaluate(() => document.querySelector(".chatlines")?.replaceChildren());
const texts = (page: Page) => page.locator(".cl").allTextContents();

async function say(page: Page, text: string): Promise<void> {
  await page.keyboard.press("Enter");
  await page.keyboard.type(text);
  await page.keyboard.press("Enter");
}

/** Waits for the last line of each side, then gives what both have seen since the last look. */
async function seen(last: string): Promise<[string[], string[]]> {
  for (const page of [tamsin, orla])
    await page.waitForFunction(
      (text) => document.querySelector(".chatlines")?.textContent?.includes(text),
      last,
    );
  const lines: [string[], string[]] = [await texts(tamsin), await texts(orla)];
  await Promise.all([tamsin, orla].map(forget));
  return lines;
}

const both = (...lines: string[]) => [lines, lines];

it("lets both hear the same, with unwanted words masked and Thai letters whole", async () => {
  await say(tamsin, "hello, damn idiots");
  await say(orla, "ไอ้บ้า กลับบ้านกัน");
  await tamsin.keyboard.press("Enter");
  await tamsin.selectOption("#chan", "207");
  await tamsin.keyboard.type("fresh pies, damn");
  await tamsin.keyboard.press("Enter");
  expect(await seen("fresh pies")).toEqual(
    both("[ALL] Tamsin: hello, **** ******", "[ALL] Orla: ไอ้*** กลับบ้านกัน", "Tamsin: fresh pies, ****"),
  );
});

it("shows a whisper to its two ends, and answers it by its name", async () => {
  await say(tamsin, "/w orla  psst ");
  await orla.locator(".cl", { hasText: "psst" }).waitFor();
  await orla.locator(".who", { hasText: "Tamsin" }).click();
  await orla.keyboard.type("what?");
  await orla.keyboard.press("Enter");
  expect(await seen("what?")).toEqual([
    ["[WSP] To Orla: psst", "[WSP] Orla: what?"],
    ["[WSP] Tamsin: psst", "[WSP] To Tamsin: what?"],
  ]);
});

it("keeps a blocked player's lines away, who never learns of it", async () => {
  type Debug = { __brm: { session: { block(sub: number, name: string): Promise<unknown> } } };
  const block = (sub: number) =>
    orla.evaluate((how) => (window as unknown as Debug).__brm.session.block(how, "Tamsin"), sub);
  await block(1);
  await say(tamsin, "/a are you there");
  await say(tamsin, "/w Orla hey");
  await tamsin.locator(".cl", { hasText: "hey" }).waitFor();
  await block(2);
  await say(tamsin, "/a there you are");
  expect(await seen("there you are")).toEqual([
    ["[ALL] Tamsin: are you there", "[WSP] To Orla: hey", "[ALL] Tamsin: there you are"],
    ["[ALL] Tamsin: there you are"],
  ]);
});

it("goes on with one voice after coming into the town again", async () => {
  await tamsin.evaluate(() => {
    const { game, enterTown } = (window as unknown as { __brm: Record<string, never> }).__brm as unknown as {
      game: { ch: unknown };
      enterTown(ch: unknown, town: number): Promise<unknown>;
    };
    return enterTown(game.ch, 30);
  });
  await forget(tamsin);
  await say(tamsin, "/a back again");
  expect(await seen("back again")).toEqual(both("[ALL] Tamsin: back again"));
  expect(errors).toEqual([]);
});
