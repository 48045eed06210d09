// Two pages meet in a town: what one player does is what the other one sees.
import { expect, test } from "vitest";
import { startParty } from "./kit";

test("a walk on one page is the same walk on the other", async () => {
  const party = await startParty();
  const [walker, watcher] = await party.enterTown(["main", "mate"]);
  party.rate = 60;
  const { player } = await party.until("the walker's town", () => walker.hook.state.town);
  const { remotes } = await party.until("the watcher's town", () => watcher.hook.state.town);
  const copy = await party.until("the walker", () => [...remotes.byActor.values()].find((one) => one.avatar));
  let moves = 0;
  watcher.hook.session.on(71, () => {
    moves += 1;
  });
  const gap = () => Math.hypot(copy.pos.x - player.pos.x, copy.pos.z - player.pos.z);
  const clip = () => copy.avatar?.action?.getClip().name;

  let walked = 0;
  for (const [key, seconds] of [
    ["KeyW", 2],
    ["KeyD", 1.2],
    ["KeyS", 0.9],
  ] as const) {
    walker.key("keydown", key);
    await party.pass(seconds, () => expect(gap()).toBeLessThan(1));
    expect([copy.moving, clip()]).toEqual([true, player.anim]);
    walker.key("keyup", key);
    walked += seconds;
    await party.pass(1, () => expect(gap()).toBeLessThan(1));
    await party.pass(0.5, () => {
      expect(gap()).toBeLessThan(0.15);
      expect(clip()).toBe("root");
      expect(Math.cos((copy.avatar?.root.rotation.y ?? Number.NaN) - player.yaw)).toBeGreaterThan(0.99);
    });
  }
  expect(moves).toBeGreaterThan(20);
  // At most ten a second, and a stop for each of the three ways.
  expect(moves).toBeLessThanOrEqual(10 * walked + 6);
});
