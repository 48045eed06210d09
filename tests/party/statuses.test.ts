// Statuses, support and borrowed skills, as two pages see them.
import { expect, test } from "vitest";
import type { MonsterRecord } from "../../src/combat/bodies";
import { type Party, type RigPage, startParty } from "./kit";

/** A wolf and a sheep in the meadow, whose monsters are rooted where they stand. */
async function inMeadow(): Promise<{ party: Party; wolf: RigPage; sheep: RigPage; nr: number }> {
  const party = await startParty();
  const [wolf, sheep] = await party.enterTown(["try1", "mate"]);
  await party.enterMission(101);
  const isReady = ({ run }: RigPage) =>
    !run.gates.is("scriptBusy") && run.monsters?.byActor.size && run.mates.all[0]?.avatar;
  await party.until("the monsters", () => party.pages.every(isReady));
  await party.pass(1);
  const monsters = [...(wolf.run.monsters?.byActor.values() ?? [])];
  wolf.run.buffs.mark(monsters, { root: true, calm: true, time: 600 });
  await party.pass(0.5);
  return { party, wolf, sheep, nr: monsters[0].nr };
}

function monsterOn({ run }: RigPage, nr: number): MonsterRecord {
  const monster = run.monsters?.byActor.get(nr);
  if (!monster) throw new Error(`no monster ${nr}`);
  return monster;
}

/** The effects that something keeps alive. */
const kept = ({ run }: RigPage): string[] =>
  [...run.effects.live]
    .filter(({ persist, t, c }) => persist || (c.life > 60 && t < c.life))
    .map(({ name }) => name)
    .sort();

test("both see a status on a hero and on a monster, a seal and a field; and all of it comes off", async () => {
  const { party, wolf, sheep, nr } = await inMeadow();
  const before = party.pages.map(kept);
  const looksOfWolf = () =>
    [wolf.run.player.avatar.root, sheep.run.mates.all[0]?.avatar?.root].map((root) => {
      const materials: unknown[] = [];
      root?.traverse(
        (node) =>
          "isMesh" in node && "material" in node && !("fx" in node.userData) && materials.push(node.material),
      );
      return { material: materials[0], size: root?.scale.x };
    });
  const plain = looksOfWolf();

  sheep.run.buffs.giveTo(wolf.run.line.myActor, {
    afflict: [["poison", 1, 6]],
    buff: { name: "enlarge", lv: 2, time: 4 },
  });
  wolf.run.statuses.put(monsterOn(wolf, nr), "frost", 1, 6);
  sheep.run.buffs.cast({ code: "shp_1", anim: "seal" }, [], { sLv: 1 }, null);
  sheep.run.buffs.field({ radius: 2, time: 6, fx: { rc: "shp", name: "edenSanctuary" } });
  await party.pass(1);
  for (const [i, page] of party.pages.entries())
    expect(kept(page)).toEqual([...before[i], "edenSanctuary", "frost", "poison", "redSeal"].sort());
  expect(looksOfWolf().map(({ material, size }, i) => [material === plain[i].material, size])).toEqual([
    [false, 1.2],
    [false, 1.2],
  ]);
  expect(monsterOn(sheep, nr).fx.held?.has("frost")).toBe(true);

  await party.pass(6);
  expect(looksOfWolf().map(({ material, size }, i) => [material === plain[i].material, size])).toEqual([
    [true, 1],
    [true, 1],
  ]);
  void sheep.hook.state.leaveMission?.();
  await party.pass(2);
  expect(kept(wolf)).toEqual(before[0]);
});

test("the poison of a player who leaves goes on, once and without score; a refusal leaves no entry", async () => {
  const { party, wolf, sheep, nr } = await inMeadow();
  for (const page of party.pages) Object.assign(monsterOn(page, nr), { hp: 900, maxHp: 900 });
  expect(wolf.run.statuses.put(monsterOn(wolf, nr), "rust", 1, 9)).toBe(false);
  expect(wolf.run.statuses.all()).toEqual([]);

  sheep.run.statuses.addDot(monsterOn(sheep, nr), {
    name: "poison",
    lv: 2,
    time: 10,
    dmg: 10,
    every: 1,
    raw: true,
  });
  await party.pass(3);
  expect([...wolf.run.statuses.levels(monsterOn(wolf, nr))]).toEqual([["poison", 2]]);
  await party.agree();
  const { score } = wolf.run.purse;
  void sheep.hook.state.leaveMission?.();
  await party.pass(9);
  // One tick may fall into the second in which nobody keeps it.
  expect([800, 810]).toContain(monsterOn(wolf, nr).hp);
  expect([wolf.run.purse.score, wolf.run.statuses.all()]).toEqual([score, []]);
});

test("a borrowed skill costs mana once in ten minutes, and is as strong as its lender", async () => {
  const { party, wolf, sheep } = await inMeadow();
  const said: string[] = [];
  sheep.hook.hud.gameMessage = (text) => said.push(text);
  const skill = { code: "sup", anim: "replenishment", name: "Replenishment", race: "Rabbit", fromLv: 70 };
  const { mission, run } = sheep;
  mission.addMana(-mission.mana);
  mission.useSupport(skill);
  mission.addMana(25);
  mission.useSupport(skill);
  run.target.setTarget(run.mates.all[0]);
  wolf.run.me.setHp(1);
  mission.useSupport(skill);
  run.api.resetTimeouts();
  mission.useSupport(skill);
  await party.pass(0.5);
  expect(said).toEqual(["Not enough Mana!", "No target", "Replenishment", "Replenishment is not ready"]);
  expect([mission.mana, mission.supportState(skill).dim]).toEqual([15, true]);
  // Half way between level 25 and the 60 that count.
  expect(wolf.run.me.hp).toBeCloseTo(1 + 0.42 * wolf.run.me.maxHp);
});
