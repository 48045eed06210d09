import { expect, it } from "vitest";
import { setHp } from "../../src/combat/monsters/hit-points";
import { handsEvent } from "../../src/combat/relay/hands";
import { cast, enterAs, hearMessages, mateOf, standAt } from "./action-yard";
import type { Party, RigPage } from "./kit";
import { enterYard, figure, palest, standBefore } from "./skill-yard";

const theBat = "try2 Dusk";
const theWolf = "try1 Bracken";

async function holdKey(party: Party, page: RigPage, code: string, seconds: number): Promise<void> {
  page.key("keydown", code);
  await party.pass(seconds);
  page.key("keyup", code);
}

/** Metres that a point moves while the key is held. */
async function walked(
  party: Party,
  page: RigPage,
  pos: RigPage["run"]["player"]["pos"],
  key = "KeyW",
): Promise<number> {
  const from = pos.clone();
  await holdKey(party, page, key, 1);
  await party.pass(0.6);
  return pos.distanceTo(from);
}

/** The bat steers the wolf for longer than the skill's own time, which is too short for all that is tried here. */
async function takeOver(party: Party, bat: RigPage, wolf: RigPage): Promise<void> {
  standAt(bat, 0, -34);
  standAt(wolf, 3, -32);
  await party.pass(1);
  bat.run.player.playSkill({ dur: 0 }, { hold: 1000 });
  bat.run.api.status(mateOf(bat, wolf), "mindControl", 1, 60, 1);
  bat.run.api.holdMind(mateOf(bat, wolf), [], true, 1);
  await party.pass(2);
}

it("lets a bat steer another player, and nobody else", async () => {
  const [party, third, bat, wolf] = await enterAs(["mate Orla", theBat, theWolf]);
  const victim = wolf.run;
  bat.inside.Settings.keys["attack"] = ["KeyJ"];
  victim.book.relearn([101, 111, 112, 113]);
  const said = hearMessages(bat);
  await takeOver(party, bat, wolf);
  expect(mateOf(third, bat).batNightmare).toBeTruthy();
  expect(await walked(party, wolf, victim.player.pos)).toBe(0);
  expect(await walked(party, bat, victim.player.pos)).toBeGreaterThan(2);

  const before = victim.player.pos.clone();
  const to = victim.line.myActor;
  await party.pass(1, () => third.run.line.send(handsEvent, { to, message: { k: "m", x: 1, z: 0, s: 0 } }));
  third.run.line.send(handsEvent, { to, message: { k: "e" } });
  await party.pass(0.3);
  expect([victim.player.pos.distanceTo(before), victim.possession.handsOn]).toEqual([0, true]);

  const swings = victim.action.number;
  wolf.press("Space");
  bat.press("KeyJ");
  await party.pass(1.5);
  expect(victim.action.number).toBe(swings + 1);

  // The hold breaks in the middle of a charge.
  bat.key("keydown", "KeyJ");
  await party.pass(1);
  expect(victim.charge.active).toBe(true);
  standAt(bat, victim.player.pos.x + 41, victim.player.pos.z);
  await party.pass(0.5);
  bat.key("keyup", "KeyJ");
  expect(said).toContain("Target too far to controlled");
  expect([victim.charge.active, victim.possession.handsOn, bat.run.player.motion.active]).toEqual([
    false,
    false,
    false,
  ]);
  expect(mateOf(third, bat).batNightmare).toBeNull();
  expect(await walked(party, wolf, victim.player.pos)).toBeGreaterThan(2);
  bat.press("KeyJ");
  await party.pass(0.1);
  expect(bat.run.player.motion.active).toBe(true);
});

it("raises a dead player, who hunts, and falls when his time is up", async () => {
  const [party, bat, wolf] = await enterAs([theBat, theWolf]);
  const said = hearMessages(bat);
  const dead = wolf.run;
  standAt(wolf, 0, -17);
  standAt(bat, 1, -17);
  // He goes for the nearest foe, which would otherwise be whoever has wandered by. The bat is nearer, but no foe.
  const all = [...(bat.run.monsters?.byActor.values() ?? [])];
  const prey = all.find(({ name }) => name === "Thornling");
  for (const { run } of party.pages) for (const { nr } of all) if (nr !== prey?.nr) run.monsters?.remove(nr);
  prey?.pos.copy(prey.home.copy(dead.player.pos).add({ x: 0, y: 0, z: -4 }));
  dead.intake.takeDamage(1e6);
  await party.pass(1);
  bat.run.api.status(mateOf(bat, wolf), "blackServant", 5, 30, 0);
  await party.pass(1);
  expect(dead.fall.dead).toBe(true);

  bat.run.target.setTarget(mateOf(bat, wolf));
  cast(bat, "blackServant");
  await party.until("the servant", () => dead.possession.servantView?.state === "hunt");
  expect(dead.possession.servantView?.target).toBe(prey?.nr);
  expect(dead.me.hp).toBe(Math.floor(dead.me.maxHp / 2));
  await party.until("a kill", () => bat.run.objective.kills > 0);
  expect(said.filter((text) => text.includes("zombie"))).toEqual(["Bracken have turned into a zombie!"]);
  dead.buffs.unbuff("blackServant");
  await party.pass(1);
  expect([dead.fall.dead, dead.possession.handsOn, !!mateOf(bat, wolf).deadAt]).toEqual([true, false, true]);
  await party.agree();
});

it("lets a bat steer a monster, and be one until its copy dies", async () => {
  const [party, master, bat] = await enterAs(["mate Orla", theBat]);
  const { run } = bat;
  const said = hearMessages(bat);
  bat.inside.Settings.keys["attack"] = ["KeyJ"];
  standAt(master, 0, -50);
  standBefore(bat, "Bat", 4);
  cast(bat, "mimic");
  await party.until("the refusal", () => said.includes("Cannot mimic that target"));
  await party.pass(2);

  const bug = standBefore(bat, "YardBug", -4);
  run.form.character.god = true;
  cast(bat, "mindControl");
  await party.until("the hold", () => run.possession.piloting);
  expect(await walked(party, bat, figure(master, "YardBug").pos)).toBeGreaterThan(0.5);
  bat.press("KeyJ");
  await party.until("its blow", () => bug.act, 1);
  await party.until("the end of the hold", () => !run.possession.mindTarget);
  await party.pass(0.5);
  expect([bug.pilot, bug.mind, figure(master, "YardBug").mind, run.player.motion.active]).toEqual([
    null,
    null,
    null,
    false,
  ]);

  cast(bat, "mimic");
  await party.until("the mimic", () => run.possession.piloting);
  const body = run.possession.mimicBody;
  if (!body) throw new Error("no body");
  run.form.character.god = false;
  // He may stand between the yard's edge and a bug.
  const ways = [];
  for (const key of ["KeyA", "KeyS", "KeyD", "KeyW"])
    ways.push(await walked(party, bat, run.player.pos, key));
  expect(Math.max(...ways)).toBeGreaterThan(1);
  expect([run.player.avatar.root.visible, mateOf(master, bat).avatar?.root.visible]).toEqual([false, false]);
  setHp(body, body.maxHp / 4);
  await party.frame();
  expect(run.me.hp).toBe(Math.floor(run.me.maxHp / 4));
  setHp(body, 0);
  await party.pass(0.5);
  expect([run.fall.dead, run.player.avatar.root.visible, mateOf(master, bat).avatar?.root.visible]).toEqual([
    true,
    true,
    true,
  ]);
  expect([run.possession.piloting, run.buffs.summons.all.length]).toEqual([false, 0]);
});

it("shows a bat whole in the tall body that he has taken, and lets him walk in it", async () => {
  const { party, hero } = await enterYard("bat");
  standBefore(hero, "TallPost", 4);
  cast(hero, "mimic");
  const body = await party.until("the body", () => hero.run.possession.mimicBody);
  await party.pass(0.5);
  expect(palest(body.root)).toBe(1);
  expect(await walked(party, hero, body.pos)).toBeGreaterThan(2);
});

it("makes a bat another player's double, with his own share of health", async () => {
  const [party, wolf, bat] = await enterAs([theWolf, theBat]);
  const { run } = bat;
  const own = { avatar: run.player.avatar, maxHp: run.me.maxHp };
  const mimic = async (): Promise<void> => {
    run.target.setTarget(mateOf(bat, wolf));
    cast(bat, "mimic");
    await party.until("the double", () => mateOf(wolf, bat).race === "wlf");
    await party.pass(1);
  };
  run.vitals.put({ hp: own.maxHp / 2 });
  await mimic();
  expect([run.form.race, run.me.maxHp, run.me.hp]).toEqual([
    "wlf",
    wolf.run.me.maxHp,
    Math.ceil(wolf.run.me.maxHp / 2),
  ]);
  // A skill learnt meanwhile is the bat's.
  bat.mission.relearn();
  expect(Math.max(...run.book.learned)).toBeLessThan(200);
  wolf.reload();
  await party.until(
    "the double on a new page",
    () => wolf.hook.state.mission?.modules.mates.all[0]?.race === "wlf",
  );
  party.server.command("drop try2");
  await party.pass(1);
  await party.until("the way back", () => bat.shows("hud") && !bat.mission.held);
  await party.pass(3);
  expect(mateOf(wolf, bat).race).toBe("wlf");
  run.intake.takeDamage(1e6);
  await party.pass(1);
  expect([run.fall.dead, run.me.hp, run.me.maxHp, mateOf(wolf, bat).race]).toEqual([
    true,
    0,
    own.maxHp,
    "bat",
  ]);
  expect(run.player.avatar).toBe(own.avatar);

  // A body ends it, and after the body both pages show the bat.
  run.me.revive(own.maxHp);
  await mimic();
  await party.finish(run.body.transformBody("GallonBot", 2));
  expect([run.possession.mimicHero, run.form.body?.type]).toEqual([false, "GallonBot"]);
  await party.pass(3);
  expect([run.player.avatar, run.me.maxHp]).toEqual([own.avatar, own.maxHp]);
  expect(mateOf(wolf, bat).avatar?.race).toBe("bat");

  // A change of character ends it, and its end brings no bat back.
  await mimic();
  const whale = run.options.altar?.slots().find(({ race }) => race === "whl");
  expect(whale && (await party.finish(run.changeCharacter(whale)))).toBe(true);
  await party.pass(2);
  expect([
    run.form.race,
    run.player.avatar.race,
    mateOf(wolf, bat).avatar?.race,
    run.possession.mimicHero,
  ]).toEqual(["whl", "whl", "whl", false]);
});

it("frees whom a bat holds when either has lost his line, and when the bat leaves", async () => {
  const [party, , bat, wolf] = await enterAs(["mate Orla", theBat, theWolf]);
  const isBack = (page: RigPage) => page.shows("hud") && page.hook.state.mission?.held === false;
  const partings: readonly (() => unknown)[] = [
    () => party.server.command("drop try2"),
    () => party.server.command("drop try1"),
    () => wolf.reload(),
    () => bat.mission.leave(),
  ];
  for (const part of partings) {
    await takeOver(party, bat, wolf);
    expect(wolf.run.possession.handsOn).toBe(true);
    part();
    await party.pass(1);
    await party.until("the way back", () => party.pages.every(isBack));
    await party.pass(3);
    expect([wolf.run.possession.handsOn, bat.run.possession.mindTarget]).toEqual([false, null]);
  }
});
