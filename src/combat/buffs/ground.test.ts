import { expect, test } from "vitest";
import { buffKit } from "./test-kit";

test.each([
  [{}, 5],
  [{ fall: true }, 6],
])("a field ticks from its first tick to its end: %j", (more, ticks) => {
  const { buffs, addMonster, log, pass, scene } = buffKit();
  addMonster(50, 1);
  addMonster(51, 4);
  buffs.field({ radius: 3, time: 4.95, first: 0.5, dmg: 7, flat: true, ...more });
  pass(7);
  expect(log).toEqual(Array(ticks).fill(["hurt", 50, 7, { rolled: "not" }]));
  expect(scene.children).toEqual([]);
});

test("a single field gives way when its successor begins; slots push the oldest out; a new stage has none", () => {
  const { buffs, pass, scene } = buffKit();
  const single = () => buffs.field({ name: "a", radius: 1, time: 9, first: 1, single: true });
  const [old, next] = [single(), single()];
  pass(0.9);
  expect([old.gone, buffs.fieldOf("a")]).toEqual([false, next]);
  pass(0.1);
  expect(old.gone).toBe(true);
  const slotted = [1, 2, 3].map(() => buffs.field({ name: "b", radius: 1, time: 9, slots: 2 }));
  expect(slotted.map(({ gone }) => gone)).toEqual([true, false, false]);
  buffs.newStage();
  expect(scene.children).toEqual([]);
});

test("three seals make a combo when its skill is learnt, bless those in it, and may become a sanctuary", () => {
  const { buffs, player, skills, pass, names, addMonster } = buffKit();
  const cast = (anim: string, sLv = 1) => buffs.cast({ code: "shp_1", anim }, [], { sLv }, null);
  const lay = (level: number, x: number): void => {
    player.pos.x = x;
    cast("seal", level);
    pass(0.3);
  };
  lay(1, 9);
  lay(2, 0);
  lay(2, 6);
  expect([buffs.sealState().c, cast("edenSanctuary")]).toEqual([null, null]);
  skills.add(343);
  lay(1, 3);
  expect(buffs.sealState()).toEqual({
    s: [
      ["b", 0, 0, 1],
      ["b", 6, 0, 1],
      ["r", 3, 0, 1],
    ],
    c: ["sealOfEarth", 3, 0, 1],
    f: [],
  });
  const monster = addMonster(50, 10);
  cast("edenSanctuary");
  pass(0.5);
  expect(names()).toEqual(["sealOfEarth1", "sanctuary5"]);
  expect(monster.fx.sanctuaryUntil).toBeDefined();
  pass(60);
  expect(buffs.state()).toEqual({ summons: [], seals: [], combo: null, fields: [] });
});
