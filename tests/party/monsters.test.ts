import { expect, test } from "vitest";
import type { MonsterRecord } from "../../src/combat/bodies";
import { CombatControl } from "../../src/combat/monsters/brains/control";
import type { MonsterWorld } from "../../src/combat/monsters/types";
import { monsterDamageEvent, monsterDeathEvent } from "../../src/combat/relay/hits";
import { randomInt, seededRandom } from "../../src/core/random";
import { type Party, type RigPage, startParty } from "./kit";

const skillYard = 105;

function monstersOf(page: RigPage): MonsterWorld {
  if (!page.run.monsters) throw new Error("No stage");
  return page.run.monsters;
}

/** In the skill yard, where no kill ends the game; its own figures are sent away, and nobody can be hurt. */
async function emptyYard(ids: readonly string[]): Promise<{ party: Party; pages: RigPage[] }> {
  const party = await startParty();
  const pages = await party.enterTown(ids);
  await party.enterMission(skillYard);
  await party.pass(1);
  for (const { run } of pages) run.form.character.god = true;
  for (const nr of monstersOf(pages[0]).byActor.keys()) pages[0].run.line.send(monsterDeathEvent, { nr });
  await party.pass(3);
  return { party, pages };
}

const spawnAhead = (page: RigPage, name: string, aside: number, ahead: number): Promise<void> =>
  monstersOf(page).spawnOne(name, 5, page.run.player.pos.clone().add({ x: aside, y: 0, z: -ahead }), 0);

test("after 500 hits and pushes by three players, all have seen the same deaths and the same survivors", async () => {
  const { party, pages } = await emptyYard(["main", "mate", "elder"]);
  const [master, , slow] = pages;
  const deaths = pages.map((page) => {
    const order: number[] = [];
    const { hooks } = monstersOf(page);
    const { onKill } = hooks;
    hooks.onKill = (monster) => {
      order.push(monster.nr);
      onKill?.(monster);
    };
    return order;
  });
  party.delayFiles(/PebblitKing/, 3, slow);
  for (let i = 0; i < 24; i += 1)
    await party.finish(
      spawnAhead(
        master,
        i % 6 === 0 ? "PebblitKing" : i % 2 ? "Pebblit" : "Thornling",
        (i % 6) - 3,
        6 + i / 3,
      ),
    );
  await party.until("the monsters", () => monstersOf(master).byActor.size === 24);
  const all = [...monstersOf(master).byActor.values()];

  const dice = seededRandom(14);
  let hits = 0;
  await party.pass(9, () => {
    for (let i = 0; i < 2 && hits < 500; i += 1, hits += 1) {
      const { line } = pages[randomInt(0, 2, dice)].run;
      const { nr, hp } = all[randomInt(0, all.length - 1, dice)];
      const push = dice() < 0.3 ? { x: dice() - 0.5, y: dice() * 0.4, z: dice() - 0.5 } : null;
      line.send(monsterDamageEvent, {
        nr,
        attacker: line.myActor,
        damage: randomInt(1, 14, dice),
        ko: randomInt(0, 1, dice),
        push,
      });
      expect(monstersOf(master).byActor.get(nr)?.hp ?? hp).toBe(hp);
    }
  });
  await party.pass(8);

  await party.agree();
  expect(deaths[0].length).toBeGreaterThan(8);
  expect(new Set(deaths[0]).size).toBe(deaths[0].length);
  expect(deaths).toEqual([deaths[0], deaths[0], deaths[0]]);
  for (const monster of all.filter(({ dead }) => !dead))
    for (const copy of pages.map((page) => monstersOf(page).byActor.get(monster.nr))) {
      expect(copy?.gauge).toBe(monster.gauge);
      expect(copy?.pos.distanceTo(monster.pos)).toBeLessThan(1);
    }
});

test("a follower shows every move of the sample's all-rounder, and sends nothing for it", async () => {
  const { party, pages } = await emptyYard(["main", "mate"]);
  const [master, follower] = pages;
  const { brains, hooks } = monstersOf(master);
  const target = { actor: follower.run.line.myActor, destroyed: false };
  await party.finish(spawnAhead(master, "YardBug", 0, 2.5));
  const [bug, copy] = await party.until("the bug", () => {
    const found = pages.flatMap((page) => [...monstersOf(page).byActor.values()]);
    return found.length === 2 ? found : null;
  });
  const cc = Object.assign(new CombatControl(brains, 0), { myAttackTarget: target });
  const brain = { cls: "Test", m: bug, cc, last: null, update() {}, runCoroutines() {}, hated() {} };
  Object.assign(bug, { brain, brainState: "ready" });
  follower.run.line.send(monsterDamageEvent, { nr: bug.nr, attacker: target.actor, damage: 300, ko: 0 });

  const seen: string[] = [];
  hooks.onScript = (message) => seen.push(message);
  monstersOf(follower).hooks.onAttacked = (damage, _, __, statuses) =>
    seen.push(damage > 0 ? "hurt" : statuses[0][0]);
  const { line, effects } = follower.run;
  effects.onSpawn = (key) => key === "mon:YardBug" && seen.push("effect");
  const sentCodes = new Set<number>();
  const send = line.send.bind(line);
  line.send = (kind, record) => {
    sentCodes.add(kind.code);
    send(kind, record);
  };
  const lookOf = ({ hp, hidden, dead, selfStatus, act }: MonsterRecord) => [
    hp,
    hidden,
    dead,
    [...selfStatus.keys()],
    act,
  ];

  const shows: Readonly<Record<string, readonly string[]>> = {
    bite: ["bite", "effect", "hurt"],
    quake: ["quake", "hurt"],
    spit: ["spit", "shots", "hurt"],
    beam: ["effect", "hurt"],
    mend: ["cast"],
    hex: ["effect"],
    leech: ["hurt"],
    dig: ["burrow", "hidden"],
    rise: ["surface"],
    howl: ["cast"],
    call: ["effect", "onYardCall", "hurt"],
    leap: ["unseen"],
    home: ["hidden"],
    leave: ["hidden"],
  };
  const { scene } = follower.run.options.engine;
  for (const [move, expected] of Object.entries(shows)) {
    seen.length = 0;
    const before = bug.pos.clone();
    brains.perform(bug, move, {
      facing: follower.run.player.pos.clone().sub(bug.pos),
      dest: bug.pos.clone().add({ x: 5, y: 0, z: 0 }),
      tid: move === "howl" ? bug.nr : null,
    });
    await party.pass(2.4, () => {
      seen.push(
        copy.current ?? "",
        copy.hidden ? "hidden" : copy.root.getObjectByName("YardBug")?.visible ? "" : "unseen",
      );
      if (scene.children.some(({ children }) => children[0]?.scale.z === 3)) seen.push("shots");
    });
    expect(seen, move).toEqual(expect.arrayContaining([...expected]));
    expect(lookOf(copy), move).toEqual(lookOf(bug));
    expect(copy.pos.distanceTo(bug.pos), move).toBeLessThan(0.1);
    expect(bug.pos.distanceTo(before) > 3, move).toBe(move === "leap" || move === "home");
  }
  expect([...copy.selfStatus.keys()]).toEqual(["reflect", "bubbleShield", "noDamage", "blend"]);
  expect(copy.hp).toBeGreaterThan(660);
  expect([71, 76, 150, 151, 157, 168].filter((code) => sentCodes.has(code))).toEqual([]);
  expect(pages.map((page) => monstersOf(page).byActor.size)).toEqual([0, 0]);
});
