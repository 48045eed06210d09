import { expect, test } from "vitest";
import { type RigPage, startParty } from "./kit";

const others = (page: RigPage) => [...(page.hook.state.town?.remotes.byActor.values() ?? [])];
const place = (page: RigPage) => page.hook.state.town?.player.pos.clone() ?? new page.inside.three.Vector3();

test("two players meet in a town; one loses his line, and later reloads, and stands where he stood", async () => {
  const party = await startParty();
  const [walker, watcher] = await party.enterTown(["main", "mate"]);
  await party.until("each other", () => others(walker).length === 1 && others(watcher).length === 1);
  const [start, stand] = [place(walker), place(watcher)];
  walker.key("keydown", "KeyW");
  await party.pass(2);
  walker.key("keyup", "KeyW");
  await party.pass(3);
  const goal = place(walker);
  expect(goal.distanceTo(start)).toBeGreaterThan(5);
  expect(place(watcher).distanceTo(stand)).toBeLessThan(0.01);
  const before = walker.census();

  for (const cut of [() => party.server.command("drop main"), () => walker.reload()]) {
    const { town } = walker.hook.state;
    cut();
    await party.until("the way back", () => walker.shows("hud") && walker.hook.state.town !== town, 60);
    await party.pass(3);
    expect(place(walker).distanceTo(goal)).toBeLessThan(0.1);
    expect(others(watcher).map(({ avatar }) => avatar?.root.position.distanceTo(goal))).toEqual([
      expect.closeTo(0, 0),
    ]);
    expect(walker.census()).toEqual({ ...before, timers: expect.any(Number) });
  }
});
