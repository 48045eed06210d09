import { expect, test } from "vitest";
import { type Party, type RigPage, startParty } from "./kit";

async function backInTown(party: Party, pages: readonly RigPage[]): Promise<void> {
  for (const page of pages) void page.hook.state.leaveMission?.();
  await party.until("the town", () => pages.every((page) => page.shows("hud") && page.hook.state.town));
}

test("two players stand on a mission's map, see each other move, and come back", async () => {
  const party = await startParty();
  const pages = await party.enterTown(["main", "mate"]);
  const [first, second] = pages;
  const town = first.hook.state.town?.id;
  await party.enterMission(101);
  expect(pages.map((page) => page.mission.master)).toEqual([true, false]);
  second.key("keydown", "KeyA");
  await party.pass(1);
  second.key("keyup", "KeyA");
  await party.pass(2);
  expect(second.mission.player.pos.distanceTo(first.mission.player.pos)).toBeGreaterThan(2);
  expect(first.run.mates.all[0]?.pos.distanceTo(second.mission.player.pos)).toBeLessThan(0.3);
  await party.agree();

  await backInTown(party, [first]);
  await party.until("the new master", () => second.mission.master, 4);
  await backInTown(party, [second]);
  expect(pages.map((page) => page.hook.state.town?.id)).toEqual([town, town]);
});
