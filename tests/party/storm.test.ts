// Three players fight while the dice cut their lines, load their pages again, make the server slow and change what
// lies on monsters and heroes. Afterwards all see the same.
// More storms, at most thirty to a process: STORMS=1-30 npx vitest run --project party tests/party/storm.test.ts
import { test } from "vitest";
import { monsterDamageEvent } from "../../src/combat/relay/hits";
import { type Random, randomInt, seededRandom } from "../../src/core/random";
import { type Party, type RigPage, startParty } from "./kit";
import { expectSameView } from "./same-view";
import { isPlaying, kill, living, meadow, stagedAssets } from "./staged-meadow";

const [from, to = from] = process.env["STORMS"]?.split("-").map(Number) ?? [];
const asked = from ? Array.from({ length: to - from + 1 }, (_, i) => from + i) : null;
/** In these two the stage changes while somebody is on his way back. */
const meadowSeeds = asked ?? [114, 172];
const yardSeeds = asked ?? [8, 26];

async function calmDown(party: Party, pages: RigPage[]): Promise<void> {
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
  await expectSameView(party, pages);
}

test.each(meadowSeeds)("after storm %i there is one master, and all agree", async (seed) => {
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
      else for (const monster of living(page)) page.run.hits.hurtMonster(monster, 1, { rolled: "not" });
    }
    await party.pass(dice() < 0.4 ? 0.1 : 4 * dice());
  }
  await calmDown(party, pages);
  await party.until("a stage with monsters", () => living(pages[0]).length > 0, 1);
});

const figures = [
  "Pebblit",
  "SkyBug",
  "StingDune",
  "StingNest",
  "GuardTower",
  "LightGate",
  "GenesisSeed",
  "KingColumn",
] as const;
const marks = [
  { amp: 10, time: 40 },
  { weak: 0.3, time: 40 },
  { defDown: 3, time: 40 },
  { sanctuary: true, time: 30 },
  { shell: 60, shellKind: "snowBall", shellLv: 2, time: 30 },
  { ignite: 3, time: 30 },
  { charm: { team: 1, lv: 2 }, time: 30 },
  { root: true, of: "lock", lv: 2, time: 20 },
  { pillage: 1 },
] as const;

const oneOf = <T>(list: readonly T[], dice: Random): T => list[randomInt(0, list.length - 1, dice)];

/** What befalls a player's line or page. */
const mishaps: readonly ((party: Party, page: RigPage, dice: Random) => void)[] = [
  (party, page) => party.server.command(`drop ${page.id}`),
  (_, page) => page.reload(),
  (party, _, dice) => party.server.command(`lag ${randomInt(0, 2, dice) * 300}`),
  (party, page, dice) => {
    party.server.command(`next ${oneOf([51, 52, 61, 105], dice)} ${oneOf(["drop", "delay 7000"], dice)}`);
    party.server.command(`drop ${page.id}`);
  },
];

/** What a player does. */
const deeds: readonly ((page: RigPage, dice: Random) => void)[] = [
  ({ run }, dice) => {
    const at = run.player.pos.clone().add({ x: randomInt(-9, 9, dice), y: 0, z: -randomInt(6, 25, dice) });
    void run.monsters?.spawnOne(oneOf(figures, dice), 5, at, 0);
  },
  ({ run }) => void run.body.transformBody("GallonBot", 30),
  ({ run }) => run.options.bagCount("o_all1") > 0 && run.options.mount(run.ride.code ? "" : "o_all1"),
  ({ run }) => {
    const { cid } = run.form.character;
    const other = run.options.altar?.slots().find((slot) => !slot.empty && slot.cid !== cid);
    if (other) void run.changeCharacter(other);
  },
  ...Array.from({ length: 3 }, () => (page: RigPage, dice: Random) => {
    page.run.buffs.mark([oneOf(living(page), dice)], oneOf(marks, dice));
  }),
  ...Array.from({ length: 3 }, () => (page: RigPage, dice: Random) => {
    const { line } = page.run;
    for (const { nr, parts } of living(page).slice(0, 12)) {
      const part = parts ? randomInt(0, parts.length - 1, dice) : null;
      const [damage, ko] = [randomInt(1, 30, dice), randomInt(0, 2, dice)];
      line.send(monsterDamageEvent, { nr, attacker: line.myActor, damage, ko, part });
    }
  }),
];

test.each(yardSeeds)(
  "after storm %i all see monsters, parts, structures and each other alike",
  async (seed) => {
    const party = await startParty({ dice: seed });
    party.rate = 10;
    const dice = seededRandom(seed);
    const pages = await party.enterTown(["main", "mate", "elder"]);
    if (dice() < 0.5)
      party.delayFiles(/maps.m105|missionMonsters|missionBalance/, 12, oneOf(pages.slice(1), dice));
    party.server.command("game 105 main mate elder");
    await party.until("the master", () => isPlaying(pages[0]) && living(pages[0]).length > 5, 40);
    /** Whoever loses his line before he was in has lost his place. */
    const been = new Set<string>();
    for (let gust = 0; gust < 24; gust++) {
      for (const { id } of pages.filter(isPlaying)) been.add(id);
      const page = oneOf(pages, dice);
      if (been.size === pages.length && dice() < 0.3) oneOf(mishaps, dice)(party, page, dice);
      else if (isPlaying(page) && living(page).length > 0) oneOf(deeds, dice)(page, dice);
      await party.pass(dice() < 0.4 ? 0.1 : 4 * dice());
    }
    await calmDown(party, pages);
  },
);
