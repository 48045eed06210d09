// Two pages meet in a town on the local server: what one player does is what the other one sees.
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { startServer } from "../stand-in/server/index";
import { openBrowser, openPage, serveTrialPages } from "./kit";
import type { TownPage } from "./pages/town";
import { shared } from "./shared";

declare const town: TownPage;

/** One frame of a body: when, where, which way, and how it moves. */
type Seen = [at: number, x: number, z: number, yaw: number, clip: string];
declare global {
  interface Window {
    seen: Seen[];
    moves: number;
  }
}

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const server = await shared(
  startServer({ port: 0, state: null, seed: "none", perAddress: 0, log: () => {} }),
);

async function enter(race: string, beside: number): Promise<Page> {
  const address = `${pages.address("town")}?race=${race}&beside=${beside}&server=${server.socketUrl}`;
  const { page } = await openPage(browser, address, { viewport: { width: 320, height: 180 } });
  await page.waitForFunction("window.ready");
  // Nobody looks, so the frames may come as fast as on a real machine.
  await page.evaluate(() => {
    town.engine.render = () => {};
  });
  return page;
}

it("a walk on one page is the same walk on the other", async () => {
  const walker = await enter("wlf", 0);
  const watcher = await enter("rab", 3);
  // The other player may be listed before its avatar is there, so this waits for the avatar
  // itself.
  await watcher.waitForFunction(() => [...town.remotes.byActor.values()].some(({ avatar }) => avatar));

  await walker.evaluate(() => {
    window.seen = [];
    const { player, engine } = town;
    engine.onUpdate(() => {
      // Each page's performance.now() counts from its own start; adding timeOrigin puts both
      // recordings on one clock, so their frames can be paired.
      const at = performance.timeOrigin + performance.now();
      const clip = player.moving ? "run" : "root";
      window.seen.push([at, player.pos.x, player.pos.z, player.yaw, clip]);
    });
  });
  await watcher.evaluate(() => {
    window.seen = [];
    window.moves = 0;
    const [copy] = town.remotes.byActor.values();
    town.session.on(71, () => {
      window.moves += 1;
    });
    town.engine.onUpdate(() => {
      const { avatar, pos } = copy ?? {};
      if (!avatar || !pos) return;
      const at = performance.timeOrigin + performance.now();
      const clip = avatar.action?.getClip().name ?? "";
      window.seen.push([at, pos.x, pos.z, avatar.root.rotation.y, clip]);
    });
  });

  const walk: [key: string, ms: number][] = [
    ["w", 2000],
    ["d", 1200],
    ["s", 900],
  ];
  for (const [key, ms] of walk) {
    await walker.keyboard.down(key);
    await walker.waitForTimeout(ms);
    await walker.keyboard.up(key);
    // This pause must outlast the 1000 ms of settling asked for below: roughly its last 500 ms
    // give the resting frames that are compared.
    await walker.waitForTimeout(1500);
  }
  const real = await walker.evaluate(() => window.seen);
  const [drawn, moves] = await watcher.evaluate(() => [window.seen, window.moves] as const);

  let farthest = 0;
  let next = 0;
  let rests = 0;
  let stoodSince = real[0]?.[0] ?? 0;
  let before = stoodSince;
  let walked = 0;
  for (const [at, x, z, yaw, clip] of real) {
    if (clip !== "root") {
      stoodSince = at;
      // Adds up the time between moving frames. The keys are held for 4.1 s in all, which puts the
      // last limit near 10 * 4.1 + 6 = 47 moves.
      walked += (at - before) / 1000;
    }
    before = at;
    // Both lists are in time order, so next only goes forward, to the first watcher frame not
    // earlier than this one. Past the end the time counts as infinite, which stops the search.
    while ((drawn[next]?.[0] ?? Number.POSITIVE_INFINITY) < at) next += 1;
    const copy = drawn[next];
    if (!copy) break;
    const gap = Math.hypot(copy[1] - x, copy[2] - z);
    // Taken before the settling check, so frames in motion count too, under the looser limit of 1.
    farthest = Math.max(farthest, gap);
    if (at - stoodSince < 1000) continue;
    rests += 1;
    expect(gap).toBeLessThan(0.15);
    expect(copy[4]).toBe("root");
    // The cosine ignores full turns: 3.1 and -3.1 differ by 6.2, yet give about 0.997 and pass.
    // The limit allows some 8 degrees.
    expect(Math.cos(copy[3] - yaw)).toBeGreaterThan(0.99);
  }
  // The loop can skip or break before comparing anything, so this keeps an empty comparison from
  // passing.
  expect(rests).toBeGreaterThan(30);
  expect(farthest).toBeLessThan(1);
  expect(drawn.some(([, , , , clip]) => clip === "run")).toBe(true);
  expect(moves).toBeGreaterThan(20);
  // At most ten a second, and a stop for each of the three ways.
  expect(moves).toBeLessThanOrEqual(10 * walked + 6);
});
