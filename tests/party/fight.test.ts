// The local player in a fight, as both pages see it. Most of it plays in an arena, where nothing else strikes.
import { expect, test } from "vitest";
import { type Party, type RigPage, startParty } from "./kit";

/** Two players of different teams, the first facing the second from two metres. */
async function duel(code = 108, ids = ["try1", "mate"]): Promise<[Party, RigPage, RigPage]> {
  const party = await startParty();
  const [first, second] = await party.enterTown(ids);
  if (!first || !second) throw new Error("two pages are needed");
  await party.enterMission(code);
  await party.until("the controls", () => party.pages.every(({ run }) => !run.gates.is("scriptBusy")));
  const { player, controls } = first.run;
  controls.standAt(second.run.player.pos.clone().setX(second.run.player.pos.x - 2));
  player.yaw = Math.PI / 2;
  controls.sendMove();
  await party.pass(1.5);
  return [party, first, second];
}

const seen = (page: RigPage) => page.run.mates.all[0];

test("a chain of swings is replayed, lands when its relay comes, and both pages show the same numbers", async () => {
  const [party, wolf, sheep] = await duel();
  const clips = new Set<string | undefined>();
  const losses: number[] = [];
  let { hp } = sheep.run.me;
  const watch = (): void => {
    clips.add(seen(sheep)?.motion?.run?.tl.clips?.[0]?.[1]);
    if (sheep.run.me.hp < hp) losses.push(hp - sheep.run.me.hp);
    hp = sheep.run.me.hp;
  };
  const { sp } = wolf.run.me;
  wolf.mission.attack();
  await party.pass(0.2, watch);
  // Too early for the chain, and no second swing either.
  wolf.mission.attack();
  expect(losses).toEqual([]);
  await party.pass(0.3, watch);
  wolf.mission.attack();
  await party.pass(1.4, watch);
  expect([...clips].filter(Boolean)).toEqual(["nAttack1", "nAttack2"]);
  expect(losses).toHaveLength(2);
  expect(wolf.run.me.sp).toBe(sp + 2);
  expect(sheep.run.me.koGauge).toBe(sheep.run.me.mko - 2);
  expect(sheep.run.player.pos.x - wolf.run.player.pos.x).toBeGreaterThan(2.2);
  expect(seen(wolf)?.vitals?.hp).toBe(hp);
  expect(sheep.hook.hud.vitals?.hp).toBe(hp);
});

test("each kind of hit passes its own guards", async () => {
  const [party, chameleon] = await duel(108, ["warden", "mate"]);
  const { intake, me, buffs, player, vitals, form } = chameleon.run;
  const lost = (...hit: Parameters<typeof intake.onAttacked>): number => {
    vitals.put({ hp: me.maxHp });
    intake.onAttacked(...hit);
    return me.maxHp - me.hp;
  };
  expect(lost(100, null)).toBeLessThan(90);
  expect([lost(100, null, 0, [], null, 1), lost(100, null, 0, [], null, 2)]).toEqual([100, 100]);
  expect([lost(0, null), lost(0, null, 0, [], null, 1), lost(-81, null)]).toEqual([1, 0, 0]);
  expect(lost(0, null, 0, [["blind", 1, 5, 0]], { x: 1, y: 0, z: 0 })).toBe(0);
  expect([buffs.find("blind")?.lv, player.force.x]).toEqual([1, 1]);

  buffs.buffSelf({ name: "nemesisLarva", time: 7 });
  expect([lost(10, null, 0, [], null, 1), buffs.list().at(-1)?.left]).toEqual([0, expect.closeTo(4)]);
  expect([lost(14, null, 0, [], null, 1), buffs.find("nemesisLarva")]).toEqual([0, null]);

  buffs.buffSelf({ name: "tent", time: 9 });
  buffs.buffSelf({ name: "autoLife", time: 9, autoLife: 50 });
  expect([lost(5, null, 0, [], null, 2), lost(5, null), me.ko]).toEqual([5, me.maxHp - 50, false]);

  form.character.god = true;
  expect(lost(100, null)).toBe(0);
  await party.pass(0.2);
});

test("a knock-down takes four seconds on both pages, and a death within it ends its timers", async () => {
  const [party, wolf, sheep] = await duel();
  const { me, player, fall } = sheep.run;
  const knock = () =>
    wolf.run.hits.sendPlayerHit({ actor: sheep.run.line.myActor }, 1, null, null, { ko: 99 });
  knock();
  await party.pass(2);
  knock();
  sheep.mission.attack();
  expect([fall.down, player.enabled, player.motion.active, seen(wolf)?.ko]).toEqual([
    true,
    false,
    false,
    true,
  ]);
  await party.pass(2.3);
  expect([fall.down, player.enabled, me.koGauge, seen(wolf)?.ko]).toEqual([false, true, me.mko, false]);

  knock();
  await party.pass(1);
  me.damage(9999);
  await party.pass(4);
  expect([me.ko, player.enabled, seen(wolf)?.ko]).toEqual([true, false, true]);
});

test("who falls in a match picks a character and comes back at his start", async () => {
  const [party, wolf, sheep] = await duel(918);
  wolf.run.hits.sendPlayerHit({ actor: sheep.run.line.myActor }, 9999);
  const [button] = await party.until(
    "the picker",
    () => sheep.all(".respawnmenu button")[0] && sheep.all(".respawnmenu button"),
  );
  if (!button) throw new Error("no button");
  expect(button.title).toBe("Orla  Lv.25");
  button.click();
  await party.pass(3);
  expect(sheep.run.me.ko).toBe(true);
  await party.until("a ready slot", () => button.getAttribute("aria-disabled") === "false");
  sheep.click(button);
  await party.until("his return", () => seen(wolf)?.ko === false);
  expect(sheep.run.me.hp).toBe(sheep.run.me.maxHp);
  expect(sheep.all(".respawnmenu:not(.leaving)")).toEqual([]);
});

test("a fallen player is offered his release until a mate revives him", async () => {
  const party = await startParty();
  const [wolf, sheep] = await party.enterTown(["try1", "mate"]);
  await party.enterMission(101);
  sheep.run.me.damage(9999);
  await party.until("the menu", () => sheep.all(".deadmenu")[0]);
  wolf.run.buffs.giveTo(sheep.run.line.myActor, { revive: 100 });
  await party.until("the revival", () => !sheep.run.me.ko && seen(wolf)?.ko === false, 5);
  expect([sheep.all(".deadmenu"), sheep.run.player.enabled]).toEqual([[], true]);

  sheep.run.me.damage(9999);
  await party.until("the menu", () => sheep.all(".deadmenu")[0]);
  sheep.click(".deadmenu .yes");
  await party.until("the town", () => sheep.shows("hud") && sheep.hook.state.town);
  expect(sheep.all(".castbar, .deadmenu")).toEqual([]);
});
