// A fight goes on while somebody loses his line or loads his page again, and he comes back into it.
import { expect, test } from "vitest";
import { type Party, type RigPage, startParty } from "./kit";
import { isPlaying, living } from "./staged-meadow";

async function meadow(ids: readonly string[]): Promise<[Party, ...RigPage[]]> {
  const party = await startParty();
  const pages = await party.enterTown(ids);
  await party.enterMission(101);
  await party.until("monsters", () => pages.every((page) => living(page).length >= 3));
  await party.pass(1);
  return [party, ...pages];
}

/** Keeps a page from connecting again until the result is called. */
function cutOff(party: Party, page: RigPage): () => void {
  const { document } = page.window;
  Object.defineProperty(document, "hidden", { value: true, configurable: true });
  party.server.command(`drop ${page.id}`);
  return () => {
    Object.defineProperty(document, "hidden", { value: false, configurable: true });
    document.dispatchEvent(new page.window.Event("visibilitychange"));
  };
}

test("the master drops: another drives on, and he comes back as a follower to what has happened meanwhile", async () => {
  const [party, first, second] = await meadow(["main", "mate"]);
  const run = first.mission;
  first.run.cooldowns.start("slash", 20);
  const comeBack = cutOff(party, first);
  await party.until("the new master", () => second.mission.master, 4);
  expect([run.held, first.shows("loading")]).toEqual([true, true]);
  const [killed, hurt] = living(second);
  second.run.hits.hurtMonster(killed, 99_999, 0, "raw");
  second.run.hits.hurtMonster(hurt, 7, 0, "raw");
  await party.pass(60);

  comeBack();
  await party.until("the way back", () => isPlaying(first));
  expect(first.mission).toBe(run);
  expect(first.run.cooldowns.left("slash")).toBeCloseTo(20, 0);
  await party.pass(7);
  expect([first.mission.master, first.mission.kills]).toEqual([false, 1]);
  expect(second.run.mates.all.map(({ vitals }) => vitals?.maxHp)).toEqual([first.run.me.maxHp]);
  await party.agree();

  // Each of them has now been away once, and still only one runs the monsters.
  cutOff(party, second)();
  await party.until("the way back", () => first.mission.master && isPlaying(second));
  await party.pass(7);
  await party.agree();
});

test("a player alone loads his page again, and finds his place, numbers, statuses and the monsters as they were", async () => {
  const [party, page] = await meadow(["main"]);
  page.key("keydown", "KeyA");
  await party.pass(1);
  page.key("keyup", "KeyA");
  page.run.hits.hurtMonster(living(page)[0], 7, 0, "raw");
  page.run.vitals.put({ hp: 33 });
  page.run.cooldowns.start("slash", 20);
  page.run.buffs.buffSelf({ name: "atkUp", lv: 2, time: 60, stats: { atk: 5 } });
  await party.pass(1);
  const story = () => ({
    hp: page.run.me.hp,
    atk: page.run.form.stats().atk,
    monsters: living(page)
      .map(({ nr, hp }) => [nr, hp])
      .sort(),
  });
  const before = story();
  const place = page.run.player.pos.clone();

  page.reload();
  await party.until("the way back", () => isPlaying(page) && living(page).length === before.monsters.length);
  expect(story()).toEqual(before);
  expect(page.run.player.pos.distanceTo(place)).toBeLessThan(0.02);
  expect(page.run.cooldowns.left("slash")).toBeCloseTo(19, 0);
  await party.pass(12);
  expect([page.mission.master, living(page).length]).toEqual([true, before.monsters.length]);
});

test("the offer on another device leads back into the run, dead as he was; a mission that has ended leads to town", async () => {
  const [party, first, second] = await meadow(["main", "mate"]);
  second.run.intake.takeDamage(99_999);
  await party.pass(1);
  second.close();
  await party.pass(5);
  const again = party.open("mate");
  await party.until("the offer", () => again.all(".rsm button").length > 0);
  again.click(".rsm button");
  await party.until("the way back", () => isPlaying(again));
  await party.pass(4);
  expect([again.run.me.ko, first.run.mates.all[0]?.ko, again.all(".deadmenu").length]).toEqual([
    true,
    true,
    1,
  ]);
  await party.agree();

  const comeBack = cutOff(party, again);
  await party.pass(1);
  party.server.command("end win");
  await party.pass(3);
  comeBack();
  await party.until("the town", () => again.shows("hud") && again.hook.state.town);
  await party.pass(4);
  expect(again.text("#gui")).toContain("is over");
  expect([
    again.hook.engine.hold,
    again.window.localStorage.getItem(`brm.resume.${again.hook.session.uid}`),
  ]).toEqual([false, null]);
});

test("the first member never comes: the next one asks for the monsters, once", async () => {
  const party = await startParty();
  const [first, second] = await party.enterTown(["main", "mate"]);
  party.delayFiles(/m101/, 1000, first);
  party.server.command("game 101 main mate");
  await party.until("the mission", () => second.hook.state.mission && second.shows("hud"));
  expect([second.mission.master, living(second)]).toEqual([false, []]);
  first.close();
  await party.until("monsters", () => living(second).length > 0, 8);
  await party.pass(1);
  const count = living(second).length;
  await party.pass(15);
  expect([second.mission.master, living(second).length]).toEqual([true, count]);
});
