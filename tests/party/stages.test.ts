import { expect, test } from "vitest";
import { cast } from "./action-yard";
import { type Party, type RigPage, startParty } from "./kit";
import { enterTownAs } from "./skill-yard";
import { isPlaying, kill, living, meadow, stagedAssets } from "./staged-meadow";

async function staged(): Promise<[Party, RigPage, RigPage]> {
  const party = await startParty({ assets: stagedAssets() });
  const [master, other] = await party.enterTown(["main", "mate"]);
  await party.enterMission(meadow);
  await standOn(party, 0);
  return [party, master, other];
}

async function standOn(party: Party, stage: number, pages = party.pages): Promise<void> {
  const isThere = (page: RigPage) => page.mission.stage === stage && !page.run.stages.behind;
  await party.until(
    `stage ${stage}`,
    () => pages.every((page) => isThere(page) && living(page).length === 6),
    40,
  );
}

test("kills move the party on; a slow page skips no monster and no hit, and a failed map is tried again", async () => {
  const [party, master, slow] = await staged();
  const census = slow.census();
  party.delayFiles(/m101_2/, 6, slow);
  kill(master, 2);
  await standOn(party, 1, [master]);
  master.run.hits.hurtMonster(living(master)[5], 9, { rolled: "not" });
  await party.pass(1);
  expect(slow.mission.stage).toBe(0);
  await standOn(party, 1);
  await party.agree();
  // Who arrives where somebody stands is a step beside him.
  expect(slow.mission.player.pos.distanceTo(master.mission.player.pos)).toBeCloseTo(1.2);
  expect(slow.hook.state.missionInfo?.objective).toMatch(/Stage 2\/3\n2\/6 defeated · \d:\d\d left/);

  const { fetch } = slow.window;
  slow.window.fetch = (input, options) =>
    /m101_3/.test(input instanceof Request ? input.url : String(input))
      ? Promise.resolve(new Response(null, { status: 404 }))
      : fetch(input, options);
  kill(master, 2);
  await party.pass(3);
  expect([slow.takeErrors(/\[stage]/), slow.mission.stage]).toEqual([1, 1]);
  slow.window.fetch = fetch;
  await standOn(party, 2);
  await party.agree();
  expect(slow.census()).toMatchObject({
    serverListeners: census.serverListeners,
    frameCallbacks: census.frameCallbacks,
  });
});

test("a way back that is heard while another stage loads is followed, and so is one missed without a line", async () => {
  const [party, master, slow] = await staged();
  party.delayFiles(/m101_3/, 4, slow);
  master.run.stages.announce(2, false);
  await party.pass(1);
  master.run.stages.announce(1, true);
  await standOn(party, 1);
  await party.agree();

  party.server.command("next 115 delay 4000");
  party.server.command("drop mate");
  await party.pass(1);
  master.run.stages.announce(0, true);
  await standOn(party, 0, [master]);
  master.run.hits.hurtMonster(living(master)[0], 9, { rolled: "not" });
  await party.until("the way back", () => isPlaying(slow));
  await standOn(party, 0);
  await party.pass(1);
  await party.agree();
});

test.each([
  ["cat", "grandCasinoArcade"],
  ["cat", "supportFire"],
  ["shp", "soulOfArms"],
] as const)(
  "a %s takes nothing of %s to the next stage, where nobody is struck by it",
  async (race, anim) => {
    const party = await startParty({ assets: stagedAssets() });
    const hero = await enterTownAs(party, race);
    const [ally] = await party.enterTown(["mate"]);
    await party.enterMission(meadow, [ally, hero]);
    await standOn(party, 0);
    const { player, target, monsters } = hero.run;
    const { distance } = player.camera;
    target.setTarget([...(monsters?.byActor.values() ?? [])][0]);
    cast(hero, anim);
    await party.pass(1);
    const shown = (page: RigPage) =>
      [...page.run.effects.live].filter(({ rc }) => rc === race).map(({ name }) => name);
    expect(party.pages.map((page) => shown(page).length > 0)).toEqual([true, true]);

    ally.run.stages.announce(1, false);
    await standOn(party, 1);
    await party.pass(0.5);
    expect([player.motion.active, ally.run.mates.all[0].motion?.active]).toEqual([false, false]);
    const late = new Set<string>();
    await party.pass(12, () => party.pages.flatMap(shown).forEach((name) => void late.add(name)));
    expect([...late]).toEqual([]);
    expect(living(ally).map(({ hp, maxHp }) => hp === maxHp)).toEqual(Array(6).fill(true));
    expect(player.camera.distance).toBeCloseTo(distance);
  },
);

test("a trap that a slow page still lays behind the others' backs isn't left on their new stage", async () => {
  const party = await startParty({ assets: stagedAssets() });
  const mole = await enterTownAs(party, "mol");
  const [ally] = await party.enterTown(["mate"]);
  await party.enterMission(meadow, [ally, mole]);
  await standOn(party, 0);
  const traps = () => [...ally.run.effects.live].filter(({ name }) => name === "flameCarnival").length;
  party.delayFiles(/m101_2/, 4, mole);
  cast(mole, "flameCarnival");
  await party.pass(0.1);
  ally.run.stages.announce(1, false);
  await standOn(party, 1, [ally]);
  await party.until("the trap", () => traps() === 1);
  expect(mole.mission.stage).toBe(0);
  await standOn(party, 1);
  await party.pass(0.5);
  expect(traps()).toBe(0);
});
