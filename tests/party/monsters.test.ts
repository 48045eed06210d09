import { expect, test } from "vitest";
import type { MonsterRecord } from "../../src/combat/bodies";
import { BareControl } from "../../src/combat/monsters/test-control";
import type { MonsterWorld } from "../../src/combat/monsters/types";
import { monsterAttackEvent, monsterDamageEvent, monsterDeathEvent } from "../../src/combat/relay/hits";
import { randomInt, seededRandom } from "../../src/core/random";
import { type Party, type RigPage, startParty } from "./kit";
import { isPlaying, living } from "./staged-meadow";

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

/** On its master's page the monster makes only the moves that the test orders, against that player. */
function waitForOrders(page: RigPage, monster: MonsterRecord, actor: number): void {
  const myAttackTarget = { actor, destroyed: false };
  const cc = Object.assign(new BareControl(monstersOf(page).brains, 0), { myAttackTarget });
  const brain = { cls: "Test", m: monster, cc, last: null, update() {}, runCoroutines() {}, hated() {} };
  Object.assign(monster, { brain, brainState: "ready" });
}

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
  await party.finish(spawnAhead(master, "YardBug", 0, 2.5));
  const [bug, copy] = await party.until("the bug", () => {
    const found = pages.flatMap((page) => [...monstersOf(page).byActor.values()]);
    return found.length === 2 ? found : null;
  });
  waitForOrders(master, bug, follower.run.line.myActor);
  follower.run.line.send(monsterDamageEvent, {
    nr: bug.nr,
    attacker: follower.run.line.myActor,
    damage: 300,
    ko: 0,
  });

  const seen: string[] = [];
  hooks.onScript = (message) => seen.push(message);
  monstersOf(follower).hooks.onAttacked = (damage, _, blow = {}) =>
    seen.push(damage > 0 ? "hurt" : (blow.statuses?.[0]?.[0] ?? ""));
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

/** Stands on all pages. */
async function place(party: Party, page: RigPage, name: string, ahead: number): Promise<MonsterRecord> {
  const known = new Set(living(page).map(({ nr }) => nr));
  await party.finish(spawnAhead(page, name, 0, ahead));
  const found = await party.until(name, () => living(page).find(({ nr }) => !known.has(nr)));
  await party.until(name, () => party.pages.every((other) => monstersOf(other).byActor.has(found.nr)));
  return found;
}

const copyOn = (page: RigPage, { nr }: MonsterRecord): MonsterRecord => {
  const copy = living(page).find((monster) => monster.nr === nr);
  if (!copy) throw new Error(`${page.id} has no ${nr}`);
  return copy;
};

test("who loads his page again finds broken parts, marks and wrecks, and nobody who has left", async () => {
  const { party, pages } = await emptyYard(["main", "mate"]);
  const [master, follower] = pages;
  const { hits, buffs, line } = master.run;
  await place(party, master, "GenesisSeed", 20);
  const gate = await place(party, master, "LightGate", 12);
  const bug = await place(party, master, "SkyBug", 9);
  hits.hurtMonster(gate, 999_999, { rolled: "not" });
  line.send(monsterDamageEvent, { nr: bug.nr, attacker: line.myActor, damage: 9999, ko: 0, part: 0 });
  buffs.mark([bug], { amp: 10, time: 120 });
  await party.until("the seed's end", () => living(master).length === 1, 60);
  await party.pass(3);
  const story = (page: RigPage) => ({
    bug: copyOn(page, bug).parts?.map(({ hp }) => hp),
    living: living(page).length,
    wrecks: monstersOf(page).structures.ruins.map(({ name }) => name),
  });
  const before = story(master);
  expect(before).toEqual({ bug: [0, 800, 800], living: 1, wrecks: ["LightGate"] });

  follower.reload();
  await party.until("the way back", () => isPlaying(follower));
  await party.pass(4);
  expect(story(follower)).toEqual(before);
  follower.run.hits.hurtMonster(copyOn(follower, bug), 100, { rolled: "not" });
  await party.pass(0.5);
  expect(pages.map((page) => copyOn(page, bug).hp)).toEqual([1450, 1450]);

  // Alone he has only what his own page has saved.
  master.close();
  await party.pass(5);
  const left = story(follower);
  follower.reload();
  await party.until("the way back", () => isPlaying(follower));
  await party.pass(4);
  expect(story(follower)).toEqual(left);
});

test("a player's shadow is as strong on all pages, also when he has since left the body that he wore", async () => {
  const { party, pages } = await emptyYard(["main", "mate"]);
  const [master, follower] = pages;
  await party.finish(master.run.body.transformBody("GallonBot", 60));
  await party.pass(2);
  const shadow = await place(party, master, "ShadowCopy", 6);
  const { hp } = shadow;
  expect(hp).toBe(master.run.me.maxHp);
  expect(copyOn(follower, shadow).hp).toBe(hp);
  master.run.body.endBody();
  follower.reload();
  await party.until("the way back", () => isPlaying(follower));
  await party.pass(4);
  expect(copyOn(follower, shadow).hp).toBe(hp);
});

test("under a new master nests don't answer old blows again, the old one strikes no more, and who is at 0 dies", async () => {
  const { party, pages } = await emptyYard(["main", "mate", "elder"]);
  const [old, next, third] = pages;
  const structures = [await place(party, old, "StingDune", 20), await place(party, old, "StingNest", 30)];
  for (const structure of structures) old.run.hits.hurtMonster(structure, 100, { rolled: "not" });
  await party.pass(4);
  const brood = () => living(next).filter(({ name }) => /^Sting(?:Bug|Queen)/.test(name));
  const sent = brood().length;
  expect(sent).toBeGreaterThan(3);
  for (const { nr } of brood()) next.run.line.send(monsterDeathEvent, { nr });

  const bug = await place(party, old, "YardBug", 3);
  waitForOrders(old, bug, next.run.line.myActor);
  monstersOf(old).brains.perform(bug, "quake");
  await party.pass(0.2);
  party.server.command("closed 5");
  party.server.command("drop main");
  await party.until("the way back", () => next.mission.master && isPlaying(old), 30);
  let strikes = 0;
  const send = old.run.line.send.bind(old.run.line);
  old.run.line.send = (kind, record) => {
    if (kind.code === monsterAttackEvent.code) strikes++;
    send(kind, record);
  };
  for (const structure of structures)
    next.run.hits.hurtMonster(copyOn(next, structure), 1, { rolled: "not" });
  await party.pass(4);
  expect([strikes, brood().length]).toEqual([0, 0]);

  // His own blow is lost with his line, so he can't report the death.
  third.run.hits.hurtMonster(copyOn(third, bug), 99_999, { rolled: "not" });
  third.close();
  await party.until("its death", () => !living(next).some(({ nr }) => nr === bug.nr), 5);
  await party.pass(3);
  await party.agree();
});

test("the shield that a move gave while somebody was on his way back is not there once more on his page", async () => {
  const { party, pages } = await emptyYard(["main", "mate"]);
  const [master, other] = pages;
  const bug = await place(party, master, "YardBug", 3);
  const friend = await place(party, master, "TallPost", 6);
  waitForOrders(master, bug, master.run.line.myActor);
  party.server.command("next 105 delay 1500");
  party.server.command("drop mate");
  await party.pass(0.5);
  monstersOf(master).brains.perform(bug, "howl");
  await party.pass(0.6);
  master.run.hits.hurtMonster(friend, 70, { rolled: "not" });
  expect(isPlaying(other)).toBe(false);
  await party.until("the way back", () => isPlaying(other));
  await party.pass(1);
  master.run.hits.hurtMonster(friend, 70, { rolled: "not" });
  await party.pass(4);
  expect(friend.maxHp - friend.hp).toBe(100);
  await party.agree();
});
