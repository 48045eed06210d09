// Three players fight while the dice cut their lines, load their pages again and make the server slow.
// More storms, at most thirty to a process: STORMS=1-30 npx vitest run --project party tests/party/storm.test.ts
import { test } from "vitest";
import { randomInt, seededRandom } from "../../src/core/random";
import { startParty } from "./kit";
import { isPlaying, kill, living, meadow, stagedAssets } from "./staged-meadow";

/** In these two the stage changes while somebody is on his way back. */
const usualSeeds = [114, 172];
const [from, to = from] = process.env["STORMS"]?.split("-").map(Number) ?? [];
const seeds = from ? Array.from({ length: to - from + 1 }, (_, i) => from + i) : usualSeeds;

test.each(seeds)("after storm %i there is one master, and all agree", async (seed) => {
  const party = await startParty({ dice: seed, assets: stagedAssets() });
  party.rate = 10;
  const pages = await party.enterTown(["main", "mate", "elder"]);
  await party.enterMission(meadow);
  await party.until("monsters", () => pages.every((page) => living(page).length > 0));
  const dice = seededRandom(seed);
  let killings = 0;
  for (let gust = 0; gust < 10; gust++) {
    const page = pages[randomInt(0, 2, dice)];
    const what = randomInt(0, 6, dice);
    if (what < 2) party.server.command(`drop ${page.id}`);
    else if (what === 2) page.reload();
    else if (what === 3) party.server.command(`lag ${randomInt(0, 3, dice) * 400}`);
    else if (isPlaying(page)) {
      // The sixth kill would end the mission.
      if (what === 4 && killings++ < 2) kill(page, 2);
      else for (const monster of living(page)) page.run.hits.hurtMonster(monster, 1, 0, "raw");
    }
    await party.pass(dice() < 0.4 ? 0.1 : 4 * dice());
  }
  party.server.command("lag 0");
  await party.pass(3);
  // A line that breaks while a reloaded page spends its ticket costs the log-in. The offer leads back from there.
  for (const [i, page] of pages.entries()) {
    if (!page.shows("login")) continue;
    page.close();
    const again = party.open(page.id);
    pages[i] = again;
    again.click(await party.until("the offer", () => again.all(".rsm button")[0]));
  }
  await party.until("everybody", () => pages.every(isPlaying), 90);
  await party.pass(16);
  await party.agree();
  await party.until("a stage with monsters", () => living(pages[0]).length > 0, 1);
});
