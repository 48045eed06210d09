import { Object3D, Vector3 } from "three";
import { expect, test } from "vitest";
import { newMonsterRecord } from "../../monsters/record";
import { PetAbilityDriver } from "./driver";

/** A pet at its owner's feet, with a monster at each of the distances. Every roll is `roll`. */
function keep(code: string, distances: readonly number[] = [], roll = 0) {
  const stats = { lv: 1, mhp: 100, atk: 0, def: 0, lck: 0 };
  const monsters = distances.map((x, i) =>
    newMonsterRecord({ nr: i + 1, name: "", root: new Object3D(), pos: new Vector3(x), stats }),
  );
  const byActor = new Map(monsters.map((monster) => [monster.nr, monster]));
  const log: string[] = [];
  const me = { hp: 100, maxHp: 100 };
  const pet = { code, pos: new Vector3(), root: {} };
  const driver = new PetAbilityDriver({
    pet,
    me,
    owner: pet,
    effects: { spawn: async () => null },
    support: { buffSelf: ({ name }) => log.push(name) > 0, cleanse() {}, mark() {} },
    chat: { system() {} },
    random: () => roll,
    getMonsters: () => ({
      byActor,
      around: (point, radius = 0) => monsters.filter(({ pos }) => pos.distanceTo(point) < radius),
    }),
    hit: ({ nr }, damage, ko) => log.push(`${nr}:${damage}/${ko}`),
    lck: () => 0,
    addMana() {},
    allies: () => [{ pos: pet.pos, hurt: (damage) => log.push(`ally:${damage}`) }],
  });
  function pass(seconds: number, active = true): string {
    for (let time = 0; time < seconds; time += 0.125) driver.update(0.125, active);
    return log.splice(0).join(" ");
  }
  return { driver, pet, me, byActor, pass };
}

// biome-ignore format: a case a line
test.each([
  ["p_lmc3", [2.1],             6,  "ally:43"],
  ["p_lmc3", [1, 1.5],          6,  "1:43/0"],
  ["p_mgb2", [1, 2, 3, 4, 5],   19, "1:24/2 2:28/2 3:32/2 4:36/2"],
  ["p_mrb1", [17, 22, 24],      60, "1:60/0 2:60/0"],
  ["p_mnb1", [5],               70, Array(8).fill("1:20/0").join(" ")],
])("%s among monsters at %j", (code, distances, seconds, hits) => {
  expect(keep(code, distances).pass(seconds)).toBe(hits);
});

test("a ray doesn't follow the party to the next stage", () => {
  const { pass, byActor } = keep("p_mnb1", [5]);
  expect(pass(59.125)).toBe("1:20/0");
  byActor.clear();
  expect(pass(5)).toBe("");
});

test("the timer stands while the owner is dead, and starts again for another pet", () => {
  const { pass, pet, me } = keep("p_spg1");
  me.hp = 12;
  expect(pass(60)).toBe("");
  me.hp = 11;
  expect([pass(59), pass(9, false), pass(1), pass(59)]).toEqual(["", "", "iceShield", ""]);
  pet.code = "p_spg2";
  expect([pass(59), pass(1)]).toEqual(["", "iceShield"]);
});

test("a pet guards only as its family does, and revives nobody at once", () => {
  expect([0, 1, 30, 31].map((damage) => keep("p_skz1").driver.guard(damage))).toEqual([0, 0, 0, 31]);
  expect([keep("p_skz1", [], 0.31).driver.guard(5), keep("p_spf1").driver.guard(5)]).toEqual([5, 5]);
  expect([keep("p_spf1").driver.noKo(), keep("p_skz1").driver.noKo()]).toEqual([true, false]);
  expect(keep("p_sab1").driver.revive()).toBe(0);
});
