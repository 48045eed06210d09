import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { realClock } from "../../src/core/clock";
import { FishFight, FishFightLog } from "../../src/game/rules/games/fish-fight";
import { FishingRefusal } from "../../src/game/rules/games/fishing";
import { bagFrom } from "../../src/game/rules/items/items";
import { startTrial, TrialPlayer } from "./test-kit";

const { noRod, notHere, doneForToday, bagFull, snapped, offTheHook, notLanded, gone, tooEarly, tooLate } =
  FishingRefusal;

/** The trial's players enter at (0, -30). */
async function atThePond() {
  const seed = mkdtempSync(join(tmpdir(), "fishing-"));
  const areas = [{ town: 30, shape: "circle", box: [0, -30, 5], water: 46 }];
  writeFileSync(
    join(seed, "fishing.json"),
    JSON.stringify({ on: true, limit: 1, areas, items: { f_rod1: {}, w_wlf1: {} } }),
  );
  let skipped = 0;
  let today = Date.UTC(2030, 0, 1, 16, 59);
  const clock = { ...realClock, now: () => skipped };
  const server = await startTrial({ seed, clock, wallTime: () => today });
  onTestFinished(async () => {
    await server.close();
    rmSync(seed, { recursive: true });
  });
  const player = await TrialPlayer.join(server, "Angler");
  await player.enter();
  const { session } = player;
  async function wait(ms: number): Promise<void> {
    skipped += ms;
    player.beat();
    await player.settled();
  }
  /** A small fish on the hook, and a fight that lands it. */
  async function hook() {
    server.command("fish 0");
    const { id, biteIn } = await session.fishingCast();
    await wait(biteIn);
    const { seed, params } = await session.fishingPull(id);
    const [sim, log] = [new FishFight(seed, params), new FishFightLog()];
    while (sim.result === 0)
      log.advance(
        sim,
        0.05,
        () => sim.surge === 0 && sim.T < 550,
        () => {},
      );
    return { id, won: log.toggles, ms: sim.tick * 50 };
  }
  return {
    server,
    player,
    session,
    wait,
    hook,
    cast: async () => (await session.fishingCast()).ret,
    nextMinute() {
      today += 60_000;
    },
  };
}

test("only a fight that replays as won, and took its time, gives a fish, and only once", async () => {
  const { server, session, wait, hook, cast, nextMinute } = await atThePond();
  server.command("give Angler f_rod1");
  const cheats = [
    [[], offTheHook],
    [[0], snapped],
    [[3, 3], notLanded],
    [[-1], notLanded],
    [[900], notLanded],
  ] as const;
  for (const [toggles, refusal] of cheats) {
    const { id, won } = await hook();
    await wait(45_000);
    expect((await session.fishingReport(id, toggles, 1)).ret).toBe(refusal);
    expect((await session.fishingReport(id, won, 1)).ret).toBe(gone);
  }
  const hasty = await hook();
  await wait(hasty.ms - 400);
  expect((await session.fishingReport(hasty.id, hasty.won, 1)).ret).toBe(notLanded);

  const { id, won, ms } = await hook();
  expect((await session.fishingPull(id)).ret).toBe(gone);
  await wait(ms);
  const caught = await session.fishingReport(id, won, 1);
  expect(caught).toMatchObject({ ret: 1, code: "d_fsh1", tier: 0, left: 0 });
  expect((await session.fishingReport(id, won, 1)).ret).toBe(gone);
  const { table, blob } = await session.bag();
  expect(bagFrom(table, blob).filter(({ code }) => code === "d_fsh1")).toMatchObject([{ qty: caught.count }]);

  expect([await cast(), (await session.fishingCatalog())?.left]).toEqual([doneForToday, 0]);
  nextMinute();
  expect(await cast()).toBe(1);
});

test("a cast needs rod, shore and room, and a pull the right moment", async () => {
  const { server, player, session, wait, cast } = await atThePond();
  const walkTo = (x: number): void => session.move({ x, y: 48, z: -30 }, 0, 0, 1);
  expect(await cast()).toBe(noRod);
  server.command("give Angler f_rod1");
  for (const [delay, refusal] of [
    [-200, tooEarly],
    [4600, tooLate],
  ] as const) {
    const { id, biteIn } = await session.fishingCast();
    await wait(biteIn + delay);
    expect((await session.fishingPull(id)).ret).toBe(refusal);
  }
  for (const giveUp of [() => walkTo(1.2), () => session.fishingCancel(), cast, () => player.enter()]) {
    const { id, biteIn } = await session.fishingCast();
    await giveUp();
    await wait(biteIn);
    expect((await session.fishingPull(id)).ret).toBe(gone);
  }
  walkTo(6.2);
  expect(await cast()).toBe(notHere);
  walkTo(5.8);
  expect(await cast()).toBe(1);
  for (let slot = 0; slot < 200; slot++) server.command("give Angler w_wlf1");
  expect(await cast()).toBe(bagFull);
});
