// The whole game once, with real clicks and keys. Only the walks and the fights are cut short.
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type { DebugHook } from "../src/game/flow/debug-hook";
import { openBrowser, openGame, serveGame, waitForScreen } from "./kit";
import { shared } from "./shared";

declare const __brm: DebugHook;

const game = await shared(serveGame());
const browser = await shared(openBrowser());

async function talkTo(page: Page, name: string, prompt: RegExp): Promise<void> {
  await page.waitForFunction(() => !__brm.client.flow.isTalkBusy());
  await page.evaluate((wanted) => {
    const { interact, player } = __brm.state.town ?? {};
    const npc = interact?.npcs.find((one) => one.name === wanted);
    if (npc && player) player.pos.copy(npc.at).z += 1.5;
  }, name);
  await page.locator("#prompt", { hasText: prompt }).click();
}

/** Leaves only the last blow to be struck. False when no monster is left. */
const stepUpToAMonster = (page: Page) =>
  page.evaluate(() => {
    const run = __brm.state.mission?.modules;
    const monster = [...(run?.monsters?.byActor.values() ?? [])].find(({ hp }) => hp > 0);
    if (!run || !monster) return false;
    run.vitals.put({ hp: run.me.maxHp });
    if (monster.hp === monster.maxHp) run.hits.hurtMonster(monster, monster.hp - 1, { rolled: "not" });
    run.player.pos.copy(monster.pos).z += 1.2;
    run.player.turnTo(Math.PI);
    return true;
  });

const belongings = (page: Page) =>
  page.evaluate(() => {
    const { gil, bag, ch, quest } = __brm.game;
    return {
      gil,
      bag: bag.map(({ code, qty }) => `${code} ${qty}`),
      exp: ch?.exp,
      level: ch?.level,
      quests: quest?.total,
    };
  });

test("a guest makes a hero, takes a quest, wins its mission, sells the loot, is paid, and keeps it all", async () => {
  const { page, errors } = await openGame(browser, game);
  await page.setViewportSize({ width: 640, height: 360 });
  await page.click("#guestbtn");
  await page.click("#newchar");
  await page.click("#cr-pick");
  await page.fill("#cname", "Barley");
  await page.click("#createbtn");
  await waitForScreen(page, "chars");
  await page.click("#play");
  await waitForScreen(page, "hud");
  const atFirst = await belongings(page);

  await talkTo(page, "Bear1", /quest/i);
  await page.click("[title=Accept]");
  await page.waitForFunction(() => __brm.game.quest?.id === 1);

  await talkTo(page, "RedPanda", /mission/i);
  for (const button of ["Quick Join", "Start"]) await page.locator(".mw-btn", { hasText: button }).click();
  await page.waitForFunction(() => __brm.state.mission?.modules.monsters?.byActor.size === 6);
  await waitForScreen(page, "hud");
  while (await stepUpToAMonster(page)) await page.mouse.click(320, 150, { delay: 100 });

  await page.locator(".rw-cell").first().click();
  await page.locator(".rw-cell.mine").waitFor();
  await page.click('[title="Mission Camp"]');
  await page.waitForFunction(() => __brm.state.town);
  await waitForScreen(page, "hud");
  const afterTheWin = await belongings(page);
  const [loot] = afterTheWin.bag.filter((stack) => !atFirst.bag.includes(stack));

  await page.evaluate(() => __brm.hud.onQuick?.("xinfu"));
  await page.click(`.ng-cell.pick[data-code=${loot.split(" ")[0]}]`);
  await page.click("[title=Sell]");
  await page.waitForFunction((gil) => __brm.game.gil > gil, afterTheWin.gil);
  await page.keyboard.press("Escape");

  await talkTo(page, "Bear1", /quest/i);
  await page.click('[title="Get Reward"]');
  await page.click('[title="Get All"]');
  await page.waitForFunction(
    () => __brm.game.quest?.total === 1 && __brm.game.bag.some(({ code }) => code === "d_pie1"),
  );
  await page.evaluate(() => __brm.session.serverStatus());
  const atLast = await belongings(page);
  expect(atLast.gil).toBeGreaterThan(atFirst.gil + 120 + 50);

  await page.reload();
  await waitForScreen(page, "hud");
  expect(await belongings(page)).toEqual(atLast);
  expect(errors).toEqual([]);
});
