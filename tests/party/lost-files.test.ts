// The network keeps files back for a while, and nothing that a player needs stays away for good.
import { expect, test } from "vitest";
import { type RigPage, startParty } from "./kit";
import { isPlaying, living } from "./staged-meadow";

const mostMonsters = 6;

test("each file fails for a second on the way into a town, a mission and back, and none is missing", async () => {
  const party = await startParty();
  let missing = party.loseFiles(/^.assets/, 1);
  const expectAll = async (): Promise<void> => {
    await party.pass(5);
    // Numbers on the screen change, and ask for new digits.
    await party.until("the last files", () => missing.size === 0).catch(() => {});
    expect([...missing]).toEqual([]);
  };
  const pages = await party.enterTown(["main", "mate"]);
  await expectAll();

  await party.enterMission(101);
  await party.until("monsters", () => pages.every((page) => living(page).length === mostMonsters));
  await expectAll();

  missing = party.loseFiles(/^.assets/, 1);
  pages[0].reload();
  await party.until("the way back", () => isPlaying(pages[0]) && living(pages[0]).length === mostMonsters);
  await expectAll();
});

/** How many nodes a player's body has, with all that he wears. */
function sizeOf(body: RigPage["run"]["player"]["avatar"] | null | undefined): number {
  let nodes = 0;
  body?.root.traverse(() => void nodes++);
  return nodes;
}

test("after a longer silence the sky, faces, swords, mates and monsters come, too, and the way back is offered again", async () => {
  const party = await startParty();
  const [first, second] = ["main", "mate"].map((id) => party.open(id));
  const missing = party.loseFiles(/skies|_face|wolf.weapons|sheep.armors|monsters/, 14, first);
  await party.until("the characters", () => party.pages.every((page) => page.shows("chars")));
  for (const page of party.pages) page.click("#play");
  await party.until("the town", () => party.pages.every((page) => page.shows("hud")));
  const bodies = (page: RigPage) => {
    const { player, remotes } = page.hook.state.town ?? {};
    return [player?.avatar, [...(remotes?.byActor.values() ?? [])][0]?.avatar].map(sizeOf);
  };
  await party.until("the sword and the mate", () => `${bodies(first)}` === `${bodies(second).reverse()}`);

  await party.until("the sky and the faces", () => missing.size === 0, 60);

  await party.enterMission(101);
  await party.until("monsters", () => party.pages.every((page) => living(page).length === mostMonsters));

  party.loseFiles(/missions\.json/, 14, first);
  first.reload();
  await party.until("the offer", () => first.all(".rsm button").length > 0);
  expect(first.text("#charerr")).toContain("did not load");
  first.click(".rsm button");
  await party.until("the way back", () => isPlaying(first));
  first.takeErrors(/Failed to fetch/);
});

test("a mission whose tables are kept back for long isn't fought by other rules", async () => {
  const party = await startParty({ asPlayed: true });
  const [page] = await party.enterTown(["main"]);
  party.loseFiles(/json$/, 20);
  party.server.command("game 101 main");
  await party.until(
    "the way back",
    () => page.text(".chatlines").includes("Could not enter the mission"),
    60,
  );
  await party.enterMission(101);
  await party.until("monsters", () => living(page).length === mostMonsters);
  expect(Math.max(...living(page).map(({ maxHp }) => maxHp))).toBeLessThan(20);
  page.takeErrors(/Failed to fetch/);
});
