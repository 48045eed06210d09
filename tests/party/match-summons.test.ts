// In a match a summon fights for its owner's team, on every page.
import { expect, test } from "vitest";
import { duel } from "./duel";
import { startParty } from "./kit";
import { palest } from "./skill-yard";
import { living } from "./story-steps";

test("a Buiten guards its owner and not his foe, who can beat it down", async () => {
  const [party, first, second] = await duel(["try1", "try4"]);
  const { summons } = first.run.buffs;
  void summons.summon({ name: "buiten", model: "Buiten1", passive: true, fixed: true, buiten: 1 });
  await party.until("the guard", () => first.run.buffs.find("buiten"));
  await party.pass(5);
  const [buiten] = summons.all;
  expect(second.run.buffs.find("buiten")).toBeNull();
  const [ghost] = second.run.monsters?.around(buiten.pos, 2) ?? [];
  second.run.hits.hurtMonster(ghost, 30);
  await party.pass(0.5);
  expect(buiten.hp).toBeLessThan(buiten.maxHp);
});

test("a foe's double in the player's view is as solid as the foe", async () => {
  const [party, first, second] = await duel(["try1", "try4"]);
  const { player, options } = first.run;
  const { summons } = second.run.buffs;
  const at = player.pos.clone().lerp(options.engine.camera.position, 0.4).setY(player.pos.y);
  void summons.illusion({ time: 30, at });
  void summons.summon({ model: "Phoenix4", fixed: true, passive: true, at });
  await party.until("their bodies", () => summons.all.length === 2);
  const rootOf = ({ id }: { readonly id: number }) =>
    first.run.buffs.summons.ghostOf(second.run.line.myActor, id)?.root;
  const shown = () => summons.all.map((one) => [one.spec.name ?? one.spec.model, rootOf(one)] as const);
  await party.until("their bodies there", () => shown().every(([, root]) => root));
  await party.pass(1);
  expect(Object.fromEntries(shown().map(([name, root]) => [name, root && palest(root)]))).toEqual({
    illusion: 1,
    Phoenix4: 0.25,
  });
});

test("a tower strikes the other team's summons, and spares those of its own", async () => {
  const party = await startParty();
  party.rate = 15;
  const [first, second] = await party.enterTown(["try1", "try4"]);
  await party.enterMission(983, [first, null, null, null, null, second]);
  await party.until("the monsters", () => living(first).length > 0);
  const { summons } = second.run.buffs;
  void summons.summon({ model: "Phoenix4", fixed: true, passive: true });
  await party.pass(2);
  const [phoenix] = summons.all;
  const wounds: number[] = [];
  for (const team of [2, 1]) {
    const tower = living(second).find((one) => one.name === "GuardTower" && one.team === team);
    phoenix.pos.copy(tower?.pos ?? phoenix.pos).x += 4;
    await party.pass(4);
    wounds.push(phoenix.maxHp - phoenix.hp);
  }
  expect(wounds).toEqual([0, expect.any(Number)]);
  expect(wounds[1]).toBeGreaterThan(0);
});
