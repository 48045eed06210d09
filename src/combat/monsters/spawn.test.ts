import "./test-mocks";
import { Group, type Object3D, Vector3 } from "three";
import { expect, test } from "vitest";
import { monsterDeathEvent } from "../relay/hits";
import { attackClassOf, readAttackTable } from "./attack-table";
import { readMoveData } from "./brains/move-data";
import { ageMonsterModelCache, loadCachedMonsterModel } from "./models";
import { monstersOfMap, placeFromRoster, placeTargets } from "./placement";
import { prefabInfoOf, statsFor } from "./stats";
import { testField } from "./test-kit";

function node(name: string, userData = {}, ...children: Object3D[]): Object3D {
  const made = Object.assign(new Group(), { name, userData });
  for (const child of children) made.add(child);
  return made;
}
const mapOf = (...nodes: Object3D[]) => ({ root: node("map", {}, ...nodes), animations: [] });

test("stats go by the chapter, the balance and hard mode", () => {
  const own = { lv: 75, mhp: 1, mko: 9, atk: 0, def: 1, lck: 1 };
  expect(statsFor({ chapter: 1 }, own, "Ogre")).toEqual({
    lv: 15,
    mhp: 800,
    mko: 99,
    atk: 23,
    def: 16,
    lck: 13,
  });
  expect(statsFor({ chapter: 1, hard: { hp: 900, atk: 900 } }, own, "Ogre", true)).toEqual(own);
  expect(statsFor({ chapter: 2, hard: { hp: 150, atk: 150 } }, own, "Ogre")).toEqual({ ...own, mhp: 2 });
  expect(statsFor({ chapter: 1, balance: { Ogre: { mhp: 40 } } }, own, "Ogre")).toEqual({ ...own, mhp: 40 });
  expect(["OgreBoss", "Ogre"].map((name) => statsFor({ chapter: 3 }, null, name).mhp)).toEqual([1050, 105]);
  expect(statsFor({ chapter: 3 }, { lv: 5, def: 0 }, "Ogre")).toMatchObject({ mhp: 105, atk: 22, def: 0 });
});

test("a name is shortened until a table knows it", () => {
  const table = readAttackTable({ StingBug: {}, Owl2: {}, Owl: {}, _passive: ["Mupo"], _cooldown: {} });
  const names = ["stingbug2_y", "Owl2", "Owl3", "Mupo1", "_cooldown", "constructor"];
  expect(names.map((name) => attackClassOf(table, name))).toEqual([
    "StingBug",
    "Owl2",
    "Owl",
    "Mupo",
    null,
    null,
  ]);
  const data = readMoveData({ weight: { Bug_g: 7 }, noForce: ["bug_G", "Rock"] });
  expect(prefabInfoOf(data, "Bug2_r")).toMatchObject({ weight: 7, noForce: true });
  expect(prefabInfoOf(data, "Rock").noForce).toBe(false);
});

test("a map's monsters are placed, and its townspeople stay scenery unless they must be protected", () => {
  const stats = { stats: { lv: 1 } };
  const map = mapOf(
    node(
      "Teams",
      {},
      node("Team5", {}, node("Bug", stats), node("Rock"), node("Pal", stats)),
      node("Lone", { ...stats, layer: 13 }),
    ),
    node("Tram1", {}, node("Guard", stats), node("LightGate", stats)),
    node("NPC", {}, node("Owl", stats), node("Lamp2", stats)),
  );
  const placed = (options: object) =>
    monstersOfMap({ map, ...options }).map(({ name, team }) => `${name} ${team}`);
  const objective = { targets: [], goal: 0, protect: ["Lamp*"] };
  expect(placed({ friends: new Set(["Pal"]), objective })).toEqual([
    "Bug 5",
    "Lone 6",
    "LightGate 1",
    "Lamp2 1",
  ]);
  expect(placed({ pvp: true })).toEqual(["Bug 5", "Pal 5", "Lone 6", "Guard 1", "LightGate 1"]);
});

test("a roster fills the spawn points in pairs; a boss or a single target stands at the farthest", () => {
  const ring = placeFromRoster({ map: mapOf(), roster: ["A", "King", "B"], boss: "King" });
  expect(ring.map(({ name }) => name).join("")).toBe("AB".repeat(6));
  expect(ring[0].pos).toMatchObject({ x: 10.75, z: -0.75 });
  const map = mapOf(node("SpawnPoint1").translateX(5), node("SpawnPoint2").translateX(-9));
  const farthest = [{ name: "King", pos: { x: -9 }, fwd: { x: 1, z: 0 } }];
  expect(placeFromRoster({ map, roster: ["King"], boss: "King" })).toMatchObject(farthest);
  const hunt = { map, roster: ["A", "King"], objective: { targets: ["Ki*"], goal: 1, protect: [] } };
  expect(placeTargets(hunt, ring)).toMatchObject(farthest);
  expect(placeTargets(hunt, [{ ...ring[0], name: "King" }])).toEqual([]);
});

test("what happens to a monster while its model loads counts afterwards", async () => {
  const kills: string[] = [];
  const field = testField({ pages: [{ hooks: { onKill: ({ name }) => kills.push(name) } }] });
  let resolve = (): void => {};
  const after = new Promise<void>((done) => {
    resolve = done;
  });
  const coming = Promise.all(["Hurt", "Slain", "Taken"].map((name) => field.spawn(name, { after })));
  field.hit({ nr: 101 }, 300);
  field.master.line.send(monsterDeathEvent, { nr: 102 });
  field.deliver();
  field.master.remove(103);
  resolve();
  await coming;
  expect([...field.master.byActor.values()].map(({ name, hp }) => [name, hp])).toEqual([["Hurt", 700]]);
  expect(kills).toEqual(["Slain"]);
  expect(field.master.options.engine.scene.children).toHaveLength(1);
});

test("a giant borrows its kin's model, an unsafe name loads nothing, and models outlast six stages", async () => {
  const { master, spawn } = testField({ pages: [{}] });
  const [small] = await spawn("Bug");
  const event = { team: null, copyUid: null, pos: small.pos, yaw: 0 };
  await Promise.all(
    [7, 7, 8].map((nr) => master.spawn({ ...event, nr, name: nr === 7 ? "Bug_p" : "../Bug" })),
  );
  expect([...master.byActor.values()].map((one) => master.bodyHeight(one))).toEqual([1, expect.closeTo(1.8)]);

  const afterStages = (count: number) => {
    for (let i = 0; i < count; i += 1) ageMonsterModelCache();
    return loadCachedMonsterModel("", "Bug");
  };
  const first = afterStages(0);
  expect(afterStages(6)).toBe(first);
  expect(afterStages(7)).not.toBe(first);
});

test("a snapshot sets the monsters that there are, waits for those to come, and takes ghosts away", async () => {
  const field = testField({ pages: [{}] });
  const { master } = field;
  const [[kept], [ghost]] = [await field.spawn("Bug"), await field.spawn("Bug")];
  await field.pass(6);
  const [newcomer] = await field.spawn("Bug");
  master.restoreNow([[101, 5000, null, 0, 0, 1, 7]], true);
  expect([kept.hp, kept.yaw, kept.gauge, ghost.dead, newcomer.dead]).toEqual([1000, 1, 7, true, false]);
  master.restoreNow([[104, 500, 1.5, 0, -3.25, 0.785, 7]]);
  await field.spawn("Bug");
  expect(master.state().at(-1)).toEqual([104, 500, 1.5, 0, -3.25, 0.785, 7]);
});

test("a snapshot also takes away the ghosts whose models still load", async () => {
  const { master, spawn } = testField({ pages: [{}] });
  const coming = Promise.all([spawn("Ghost"), spawn("Bug"), spawn("Newcomer")]);
  master.restoreNow([[102, 500, 0, 0, 0, 0, 7]], true);
  await coming;
  expect([...master.byActor.values()].map(({ name }) => name).sort()).toEqual(["Bug", "Newcomer"]);
});

test("shapes find monsters by their edges", async () => {
  const { master, spawn } = testField({ pages: [{}] });
  const places = { Ahead: [0, 3], Behind: [0, -0.5], Aside: [1.4, 2], Far: [0, 40] };
  for (const [name, [x, z]] of Object.entries(places)) await spawn(name, { x, z });
  await spawn("Friend", { z: 1, team: 1 });
  const origin = { x: 0, y: 0, z: 0 };
  const names = (found: { name: string }[]) => found.map(({ name }) => name).join();
  expect(names(master.inFront(origin, 0, 3))).toBe("Behind,Aside");
  expect(names(master.around(origin))).toBe("Behind,Aside,Ahead");
  expect(names(master.rect(origin, 0, 0.5, 0.5, 2.6, 2))).toBe("Ahead,Behind");
  expect(names(master.rect({ x: 0, y: 0, z: 2 }, Math.PI / 2, 0.2, 0.2, 1, 2))).toBe("Aside");
  expect([0.1, -0.1].map((z) => master.blocks(new Vector3(0, 0, 2.3), { x: 0, z }))).toEqual([true, false]);
});
