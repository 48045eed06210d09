// What a fight of 12 players, 60 monsters and 100 effects costs one page in each frame, page elements aside, beside
// what three.js alone needs to animate as many bodies in the plain way. It runs on the party rig.

import type { AnimationClip, Object3D } from "three";
import { clone } from "three/addons/utils/SkeletonUtils.js";
import { endEffect } from "../src/world/fx/end-effect";
import { bundle } from "../tests/party/rig/bundle";
import { Party, type RigPage } from "../tests/party/rig/party";

/**
 * The order counts: the first two become the metered master and follower, and the number of names
 * decides how hate is shared out.
 */
const accounts = "try1 try2 try3 try4 main mate poor plain elder tester warden keeper".split(" ");
const meadow = 101;
const monsters = 60;
const effects = 100;
const seconds = 3;
const kindOf = (i: number): string => (i % 2 ? "Pebblit" : "Thornling");

interface Cost {
  readonly ms: number;
  readonly bytes: number;
}

/**
 * Sorts the given array in place. An even count yields the upper of the two middle values, so 4,
 * 1, 3, 2 gives 3, and an empty list gives 0.
 */
const median = (numbers: number[]): number => numbers.sort((a, b) => a - b)[numbers.length >> 1] ?? 0;

/** Measures each call of a piece of work. Medians, since everything else on the machine has a say. */
function meter<Args extends unknown[]>(work: (...args: Args) => void) {
  let times: number[] = [];
  let garbage: number[] = [];
  return {
    run(...args: Args): void {
      // The heap is read outside the timed stretch, so that reading it doesn't count as work.
      const heap = process.memoryUsage().heapUsed;
      const began = performance.now();
      work(...args);
      times.push(performance.now() - began);
      garbage.push(process.memoryUsage().heapUsed - heap);
    },
    take(): Cost {
      // The heap shrinks when the collector runs during a call, and such a negative difference
      // says nothing about garbage made. Of 5000, -900000 and 7000 bytes, the median is taken from
      // the two positive ones.
      const cost = { ms: median(times), bytes: median(garbage.filter((bytes) => bytes >= 0)) };
      times = [];
      garbage = [];
      return cost;
    },
  };
}

/** All frame callbacks of a page as one, with the HUD switched off. */
function meterUpdates({ hook: { engine, hud }, inside: { three } }: RigPage) {
  const nothing = (): void => {};
  Object.assign(hud, { keepUp: nothing });
  Object.assign(hud.target, { set: nothing });
  Object.assign(hud.character, { setVitals: nothing, setBuffs: nothing });
  Object.assign(hud.score, { set: nothing });
  Object.assign(hud.commands, { renderSlots: nothing });
  // The callbacks are copied before the set is cleared, and then run in their old order as one.
  // Those that join the engine later are not in this list.
  const updates = [...engine.updates];
  engine.updates.clear();
  const measured = meter((dt: number) => {
    for (const update of updates) update(dt);
    // The level-of-detail update below reads world matrices, so these must be fresh. Its LOD class
    // comes from the page's own three, else instanceof could fail.
    engine.scene.updateMatrixWorld();
    // Bodies are posed when the renderer comes to them.
    for (const node of engine.scene.children) if (node instanceof three.LOD) node.update(engine.camera);
  });
  // run uses no this, so it can be handed over bare.
  engine.onUpdate(measured.run);
  return measured;
}

interface Running {
  readonly node: Object3D;
  readonly clip: AnimationClip | undefined;
}

async function runningMonster({ run }: RigPage, name: string): Promise<Running> {
  const model = await run.monsters?.ensure(name);
  if (!model) throw new Error(`The sample has no ${name}`);
  return { node: model.node, clip: model.clips.get("run") };
}

async function runningHero({ inside, run }: RigPage, race: string): Promise<Running> {
  const { assets } = run.options;
  const { folder, armors } = (await inside.loadHeroes(assets))[race];
  const file = (path: string) => inside.loadHeroFile(`${assets}/heroes/${folder}/${path}.glb`);
  // The rig file gives the animations and the suit the body. This works because a mixer finds its
  // bones by name.
  const [rig, suit] = await Promise.all([file(folder), file(`armors/${armors[`a_${race}`].mesh}`)]);
  return { node: suit.scene, clip: rig.animations.find(({ name }) => name === "run") };
}

/** The bodies of the fight, each with a copied skeleton and a mixer. */
async function meterPlainBodies(party: Party, page: RigPage) {
  const { AnimationMixer, Scene } = page.inside.three;
  const bodies = await party.finish(
    Promise.all([
      ...Array.from({ length: monsters }, (_, i) => runningMonster(page, kindOf(i))),
      ...party.pages.map(({ run }) => runningHero(page, run.options.ch.race)),
    ]),
  );
  const scene = new Scene();
  const mixers = bodies.map(({ node, clip }) => {
    if (!clip) throw new Error(`The sample's ${node.name} can't run`);
    // Monsters of a kind share one loaded node. The plain clone of three.js would leave the
    // copies' skins bound to the original's bones, so SkeletonUtils is used.
    const body = clone(node);
    const mixer = new AnimationMixer(body);
    scene.add(body);
    mixer.clipAction(clip).play();
    return mixer;
  });
  return meter(() => {
    // The rate is read at each call, and benchFight has set it to 60 by then.
    for (const mixer of mixers) mixer.update(1 / party.rate);
    scene.updateMatrixWorld();
  });
}

/** Monsters that hate the players and outlast the bench. */
async function addMonsters(party: Party, wanted: number): Promise<void> {
  const { monsters: director, player } = party.pages[0].run;
  if (!director) throw new Error("No stage");
  // Only the missing ones are added: going from 15 to 60 adds 45. As the wait below asks for
  // exactly the wanted number, later calls must never ask for fewer.
  const count = wanted - director.byActor.size;
  for (let i = 0; i < count; i++) {
    // Rows of ten, two units apart and slanting away: monster 23 stands at x -3 and z -10.6 from
    // the player. The clone keeps the player's own place unchanged.
    const place = player.pos.clone().add({ x: (i % 10) * 2 - 9, y: 0, z: -6 - i / 5 });
    void director.spawnOne(kindOf(i), 5, place, 0);
  }
  await party.until("the monsters", () =>
    party.pages.every(({ run }) => run.monsters?.byActor.size === wanted),
  );
  // Each page keeps its own list of monsters, so the health is raised in all of them.
  for (const { run } of party.pages)
    for (const monster of run.monsters?.byActor.values() ?? [])
      Object.assign(monster, { hp: 1e7, maxHp: 1e7 });
  // The remainder spreads the hate over the twelve players: a monster with nr 25 goes for the
  // second page's actor.
  for (const monster of director.byActor.values())
    director.addHate(monster, party.pages[monster.nr % accounts.length].run.line.myActor, 1000);
}

export default async function benchFight(): Promise<void> {
  const party = await Party.start();
  // The two metered pages enter one by one, each with code from its own bundle call; the other ten
  // enter together without it.
  for (const id of accounts.slice(0, 2)) await party.enterTown([id], { code: await bundle() });
  await party.enterTown(accounts.slice(2));
  const { pages } = party;
  const [master, follower] = pages;
  await party.enterMission(meadow);
  await party.pass(1);
  party.rate = 60;
  for (const { run } of pages) run.form.character.god = true;

  const names = [...((await party.finish(master.run.effects.load("wlf")))?.byName.keys() ?? [])];
  const plain = await meterPlainBodies(party, master);
  // measure gives its costs in this order, and the destructuring further down depends on it.
  const meters = [meterUpdates(master), meterUpdates(follower), plain];
  let spawned = 0;
  let alive: number[] = [];
  /** Twelve who strike into a crowd without a pause make more sparks than a hundred; the oldest give way. */
  function fight(mostEffects: number): void {
    // The plain bodies run in the same pass as the game, so that both meet the machine in the same
    // state.
    plain.run();
    for (const { mission } of pages) mission.attack();
    alive.push(master.run.effects.live.size);
    for (const { run } of [master, follower]) {
      // With 130 alive and a limit of 100, the first 30 are ended; with fewer than the limit, or
      // with infinity, the slice is empty. The copy lets effects leave the live set during the
      // loop.
      for (const effect of [...run.effects.live].slice(0, -mostEffects)) endEffect(effect);
      // Spawning isn't awaited, so the loop counts for itself: 92 alive means eight spawns.
      for (let live = run.effects.live.size; live < effects; live++)
        void run.effects.spawn("wlf", names[spawned++ % names.length], run.player.pos);
    }
  }
  async function measure(count: number, mostEffects = effects): Promise<Cost[]> {
    await addMonsters(party, count);
    await party.pass(seconds, () => fight(mostEffects));
    // The first pass only lets the fight settle; its figures are thrown away, and the second pass
    // is the one that counts.
    for (const one of meters) one.take();
    alive = [];
    await party.pass(seconds, () => fight(mostEffects));
    return meters.map((one) => one.take());
  }

  // The small crowd comes first because addMonsters can only add.
  const [few] = await measure(monsters / 4);
  const [own, other, library] = await measure(monsters);
  const [crowded] = await measure(monsters, Number.POSITIVE_INFINITY);
  const row = (name: string, { ms, bytes }: Cost): void =>
    console.log(`${name.padEnd(32)} ${ms.toFixed(2)} ms, ${(bytes / 1024).toFixed(1)} kB of garbage a frame`);
  row(`master, ${monsters / 4} monsters`, few);
  row(`master, ${monsters} monsters`, own);
  // alive is emptied in each measure, so here it holds the counts of the last one, where no effect
  // was ended early.
  row(`master, all ${median(alive)} effects`, crowded);
  row(`follower, ${monsters} monsters`, other);
  row(`${monsters + accounts.length} bodies of three.js`, library);
  console.log(
    `ratios ${(own.ms / library.ms).toFixed(2)} and ${(other.ms / library.ms).toFixed(2)} (aim 1; under 50 kB)`,
  );
  // Cost in step with the number of monsters would give 4, and cost in step with its square 16.
  console.log(`four times the monsters cost ${(own.ms / few.ms).toFixed(2)} times as much (at most 4.5)`);
  await party.close();
}
