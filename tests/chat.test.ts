// Chat as two players see it: every line is compared on both sides.
import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import type { Hook } from "./hook";
import { enterTown, openBrowser, serveGame } from "./kit";
import { shared } from "./shared";

/**
 * The name stands for a global of the game's page. It exists only inside functions handed to
 * evaluate or waitForFunction, not in the test process itself.
 */
declare const __brm: Hook;

const game = await shared(serveGame());
const browser = await shared(openBrowser());
let tamsin: Page;
let orla: Page;
const errors: string[] = [];

// The players enter one after the other, and both lists are emptied at the end, so that the first
// test doesn't find the lines of their arrival. The tests below share these two pages, and each
// leaves the lists as empty as it found them.
beforeAll(async () => {
  for (const id of ["main", "mate"]) {
    const watched = await enterTown(browser, game, id);
    errors.push(...watched.errors);
    if (id === "main") tamsin = watched.page;
    else orla = watched.page;
  }
  await Promise.all([tamsin, orla].map(forget));
});

const forget = (page: Page) => page.evaluate(() => document.querySelector(".chatlines")?.replaceChildren());
/** What the game tells by itself, after a minute and the like, may come between any two lines. */
const news = /^(Daily quest done|Online reward)/;
const texts = (page: Page) => page.locator(".cl", { hasNotText: news }).allTextContents();

/**
 * The first Enter opens the line for writing and the last one sends it, so the line must be closed
 * beforehand. Nothing here waits for the text to arrive; callers use hears or seen for that.
 */
async function say(page: Page, text: string): Promise<void> {
  await page.keyboard.press("Enter");
  await page.keyboard.type(text);
  await page.keyboard.press("Enter");
}

/** Waits for the last line of each side, then gives what both have seen since the last look. */
async function seen(last: string): Promise<[string[], string[]]> {
  // The text is looked for in the whole list, so it must not occur in an earlier line since the
  // last look, or the wait ends too soon.
  for (const page of [tamsin, orla])
    await page.waitForFunction(
      (text) => document.querySelector(".chatlines")?.textContent?.includes(text),
      last,
    );
  // The lists are read before they are emptied, Tamsin's first and Orla's second, which is the
  // order that the expected pairs follow.
  const lines: [string[], string[]] = [await texts(tamsin), await texts(orla)];
  await Promise.all([tamsin, orla].map(forget));
  return lines;
}

/** One's own line is shown at once, so whoever answers must have heard the other first. */
const hears = (page: Page, text: string) => page.locator(".cl", { hasText: text }).waitFor();

const both = (...lines: string[]) => [lines, lines];

it("lets both hear the same, with unwanted words masked and Thai letters whole", async () => {
  await say(tamsin, "hello, damn idiots");
  await hears(orla, "hello");
  await say(orla, "ไอ้บ้า กลับบ้านกัน");
  await hears(tamsin, "กลับบ้านกัน");
  // The channel is chosen between opening the line and typing, so say can't be used here.
  await tamsin.keyboard.press("Enter");
  await tamsin.selectOption("#chan", "207");
  await tamsin.keyboard.type("fresh pies, damn");
  await tamsin.keyboard.press("Enter");
  // Each masked letter leaves one star: "damn" gives four, "idiots" six. The Thai word loses its
  // last three characters, a consonant, a tone mark and a vowel. The same three begin a longer,
  // harmless word in the second half of the line, which must stay whole.
  expect(await seen("fresh pies")).toEqual(
    both("[ALL] Tamsin: hello, **** ******", "[ALL] Orla: ไอ้*** กลับบ้านกัน", "Tamsin: fresh pies, ****"),
  );
});

it("shows a whisper to its two ends, and answers it by its name", async () => {
  // The name is in small letters, with two spaces after it and one after the text. The expected
  // line has the name as its owner writes it and the text without the spare spaces.
  await say(tamsin, "/w orla  psst ");
  await hears(orla, "psst");
  // A click on the name takes the place of "/w Tamsin", so the answer is typed without any
  // command.
  await orla.locator(".who", { hasText: "Tamsin" }).click();
  await orla.keyboard.type("what?");
  await orla.keyboard.press("Enter");
  expect(await seen("what?")).toEqual([
    ["[WSP] To Orla: psst", "[WSP] Orla: what?"],
    ["[WSP] Tamsin: psst", "[WSP] To Tamsin: what?"],
  ]);
});

it("lets a guild, a party and a mission room hear what their members say", async () => {
  await say(tamsin, "/t anybody?");
  await say(tamsin, "/g anybody?");
  // The guild's refusal answers the second line, so once it shows, the team's has come before it.
  // Only then does an empty list on Orla's side mean something.
  await hears(tamsin, "You are not in a guild");
  expect(await texts(orla)).toEqual([]);
  expect(await texts(tamsin)).toEqual([
    expect.stringContaining("You have no team"),
    "You are not in a guild",
  ]);

  await tamsin.evaluate(async () => {
    await __brm.session.createGuild("Pie Makers", 101);
    await __brm.session.inviteGuild("Orla");
  });
  await orla.locator(".askbar button", { hasText: "Join" }).click();
  await hears(orla, "Pie Makers");
  for (const page of [tamsin, orla]) {
    // With void the page returns nothing, so evaluate neither waits for the window's result nor
    // tries to carry it over.
    await page.evaluate(() => void __brm.client.flow.openWindow("missionBoard", { npc: "RedPanda" }));
    // A nearly full bag is asked about once.
    await page.getByText("Quick Join").dblclick();
    // The window is only put away. The room itself is needed further down, where missionRooms is
    // asked for it.
    await page.getByText("Minimize").click();
  }
  // Both must have their guild and see a tag of it on someone in town before they talk. The 101 in
  // the tag is the number handed to createGuild.
  for (const page of [tamsin, orla])
    await page.waitForFunction(() => {
      const { game, state } = __brm;
      const tags = [...(state.town?.remotes.byActor.values() ?? [])].map(({ guildTag }) => guildTag);
      return game.guild && tags.some((tag) => tag.startsWith("Pie Makers%101%"));
    });
  await Promise.all([tamsin, orla].map(forget));

  await say(tamsin, "/t who brings apples?");
  await say(tamsin, "/g the oven is hot");
  // Tamsin's second line is awaited before Orla speaks, which fixes the order of all four lines on
  // both sides.
  await hears(orla, "oven");
  await say(orla, "/p I do");
  await say(orla, "/g mind your damn paws");
  expect(await seen("paws")).toEqual(
    both(
      "[TEAM] Tamsin: who brings apples?",
      "[GLD] Tamsin: the oven is hot",
      "[TEAM] Orla: I do",
      "[GLD] Orla: mind your **** paws",
    ),
  );

  // The room's own lines are shown to their speaker by the window that he writes them in.
  const sayInRoom = (page: Page, text: string) =>
    page.evaluate(async (text) => {
      const [room] = await __brm.session.missionRooms();
      __brm.session.chat(206, text, room?.id);
    }, text);
  await sayInRoom(tamsin, "ready?");
  await sayInRoom(orla, "ready!");
  await hears(orla, "ready?");
  await hears(tamsin, "ready!");
  // The function seen would wait here without end, as it wants the same last line on both sides,
  // while each side gets just the other's line.
  expect([await texts(tamsin), await texts(orla)]).toEqual([
    ["[TEAM] Orla: ready!"],
    ["[TEAM] Tamsin: ready?"],
  ]);
  await Promise.all([tamsin, orla].map(forget));
});

it("keeps a blocked player's lines away, who never learns of it", async () => {
  const block = (sub: number) => orla.evaluate((how) => __brm.session.block(how, "Tamsin"), sub);
  await block(1);
  await say(tamsin, "/a are you there");
  await say(tamsin, "/w Orla hey");
  await hears(tamsin, "hey");
  await block(2);
  await say(tamsin, "/a there you are");
  // Orla has only the line sent after the block was lifted, and the two before it don't come
  // later. Tamsin's list shows all three as if they had been delivered.
  expect(await seen("there you are")).toEqual([
    ["[ALL] Tamsin: are you there", "[WSP] To Orla: hey", "[ALL] Tamsin: there you are"],
    ["[ALL] Tamsin: there you are"],
  ]);
});

it("goes on with one voice after coming into the town again", async () => {
  await tamsin.evaluate(() => __brm.enterTown(__brm.game.ch, 30));
  await forget(tamsin);
  await say(tamsin, "/a back again");
  // The text must stand there exactly once on each side. If the chat of the first visit were still
  // listening, the line would come twice.
  expect(await seen("back again")).toEqual(both("[ALL] Tamsin: back again"));
  expect(errors).toEqual([]);
});
