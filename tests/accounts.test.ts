// What belongs to an account: signing up, its display name, remembered ids, and the end of a character.
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { openBrowser, openGame, recordTexts, serveGame, waitForScreen } from "./kit";
import { shared } from "./shared";

const game = await shared(serveGame());
const browser = await shared(openBrowser());

// The tests build on one another and share one page: the account signed up first is the one that
// logs in, gets a character, loses it and is forgotten. They can't run alone or in another order.
describe("a new account", () => {
  const id = "Barnaby";
  const password = "honey and bread";
  const code = "193756";
  let page: Page;
  let errors: string[];
  beforeAll(async () => {
    ({ page, errors } = await openGame(browser, game));
  });
  // Checked once at the end, so an error on the page during any of the steps fails here.
  afterAll(() => expect(errors).toEqual([]));

  // Fills the matching fields from the first on and replaces what they held. Fields beyond the
  // given values keep their text.
  const fillIn = async (selector: string, values: readonly string[]) => {
    for (const [i, value] of values.entries()) await page.locator(selector).nth(i).fill(value);
  };

  it("is signed up for, once everything is in order", async () => {
    await waitForScreen(page, "login");
    await page.click("#reglink");
    const message = page.locator(".sumsg");
    // Each row mends what the one before was refused for. "BARNABY" has 7 characters, one short of
    // the 8 asked for; 987654 is a plain countdown; 193765 swaps the last two digits of the code.
    // The last row is in order, which leaves the box to tick.
    for (const [values, refusal] of [
      [["Guest7", password, password, code, code], "reserved"],
      [[id, id.toUpperCase(), id.toUpperCase(), code, code], "8-72"],
      [[id, password, password, "987654", "987654"], "too easy"],
      [[id, password, password, code, "193765"], "do not match"],
      [[id, password, password, code, code], "accept"],
    ] as const) {
      await fillIn(".suin", values);
      await page.keyboard.press("Enter");
      await message.filter({ hasText: refusal }).waitFor();
    }
    await page.check(".suagree input");
    await page.click(".suwin [type=submit]");
    await page.locator("#loginerr", { hasText: "Sign-up complete" }).waitFor();
    expect(await page.inputValue("#user")).toBe(id);
  });

  it("chooses its display name before anything else", async () => {
    await page.locator(".remember").click();
    await page.fill("#pass", password);
    await page.keyboard.press("Enter");
    const name = page.locator(".dnin");
    await name.fill("GM_Barnaby");
    await name.press("Escape");
    // Also shows that Escape didn't close the window: the field is still there to take the Enter.
    await name.press("Enter");
    await page.locator(".dnerr", { hasText: "staff" }).waitFor();
    // The other account took this one first.
    await name.fill("Meadow");
    await name.press("Enter");
    // A name that passes the first check has to be confirmed, and "taken" comes after that; the
    // GM_ name was turned down without this step.
    await page.click(".dnwin .ok");
    await page.locator(".dnerr", { hasText: "taken" }).waitFor();
    expect(await name.inputValue()).toBe("Meadow");
    await name.fill("Hedgerow");
    await name.press("Enter");
    await page.click(".dnwin .ok");
    await page.locator("#lobbyacct", { hasText: "Hedgerow" }).waitFor();
    expect(await page.locator(".dnroot").count()).toBe(0);
  });

  it("gets its character although the answer is lost on the way", async () => {
    // Set before the click, so that it meets the request that creates the character: 25 is that
    // request's code. The character must show up in the list even so.
    game.command("next 25 drop");
    await page.click("#newchar");
    await page.click("#cr-pick");
    await page.fill("#cname", "Thistle");
    await page.click("#createbtn");
    await page.locator("#slots .sel", { hasText: "Thistle" }).waitFor();
    await page.locator(".askbar .ghost").click();
  });

  it("deletes a character only with its name and the right code", async () => {
    await page.click("#delchar");
    const message = page.locator(".delwin .gmmsg");
    // The name must match in upper and lower case, but spaces around it don't matter: " Thistle "
    // gets as far as the check of the code. The last code is wrong by one digit.
    for (const [values, refusal] of [
      [["thistle", code], "name does not match"],
      [["Thistle", "12345"], "6 digits"],
      [[" Thistle ", "193757"], "Wrong delete code"],
    ] as const) {
      await fillIn(".delwin input", values);
      await page.click(".delwin .danger");
      await message.filter({ hasText: refusal }).waitFor();
    }
    // A wrong code is cleared while the name stays, so the code alone is typed again below.
    expect(await page.locator(".delwin input").nth(1).inputValue()).toBe("");
    // The character is gone even if nobody tells so.
    game.command("next 26 drop");
    await page.locator(".delwin input").nth(1).fill(code);
    // Recording starts before the Enter, so a toast that soon fades is still caught.
    const toasts = await recordTexts(page, ".acc-toast");
    await page.keyboard.press("Enter");
    await expect.poll(toasts).toEqual([expect.stringContaining("Thistle")]);
    expect(await page.textContent("#charcount")).toBe("0 / 3");
  });

  it("finds its id again under the log-in field, until it is thrown away", async () => {
    await page.click("#logout");
    await page.locator("#loginform").waitFor();
    const user = page.locator("#user");
    expect(await user.inputValue()).toBe(id);
    // Three letters in another case are enough to find "Barnaby" in the list.
    await user.fill("BAR");
    await user.press("ArrowDown");
    await user.press("Enter");
    expect(await user.inputValue()).toBe(id);
    await user.click();
    await page.click(".idx");
    // Throwing the id away also empties the field that held it, and with no id left the list is
    // hidden.
    expect(await user.inputValue()).toBe("");
    expect(await page.locator(".idlist").isVisible()).toBe(false);
  });
});
