// For tests of skills: a hero of any race beside an ally in the Skill Yard.
import type { Object3D } from "three";
import type { MonsterRecord } from "../../src/combat/bodies";
import { sum } from "../../src/core/numbers";
import type { RaceCode } from "../../src/game/rules/characters/races";
import { isMesh } from "../../src/world/scene/node-kinds";
import { materialsOf } from "../../src/world/scene/scene";
import { type Party, type RigPage, startParty } from "./kit";

// biome-ignore format: an account a line
const trialHeroes: Readonly<Record<RaceCode, readonly [account: string, hero: string]>> = {
  wlf: ["try1", "Bracken"], rab: ["try1", "Clover"], cat: ["try1", "Saffron"],
  bat: ["try2", "Dusk"],    whl: ["try2", "Humber"], mol: ["try2", "Delver"],
  pnd: ["try3", "Bamboo"],  chm: ["try3", "Moss"],   mnk: ["try3", "Tango"],
  bsn: ["try4", "Bramble"], pgn: ["try4", "Pebble"], shp: ["try4", "Woolly"],
};

export interface Yard {
  readonly party: Party;
  readonly hero: RigPage;
  /** A sheep, who is the master. */
  readonly ally: RigPage;
}

export async function enterTownAs(
  party: Party,
  race: RaceCode,
  options?: Parameters<Party["open"]>[1],
): Promise<RigPage> {
  const [account, name] = trialHeroes[race];
  const hero = party.open(account, options);
  await party.until("the characters", () => hero.shows("chars"));
  hero.click(".slot", name);
  hero.click("#play");
  await party.until("the town", () => hero.shows("hud"));
  return hero;
}

export async function enterYard(race: RaceCode): Promise<Yard> {
  const party = await startParty();
  const hero = await enterTownAs(party, race);
  const [ally] = await party.enterTown(["mate"]);
  await party.enterMission(105, [ally, hero]);
  const count = ({ run }: RigPage): number => run.monsters?.byActor.size ?? 0;
  await party.until(
    "the posts",
    () => count(ally) > 20 && count(hero) === count(ally) && !hero.run.gates.is("scriptBusy"),
  );
  return { party, hero, ally };
}

export function figure({ run }: RigPage, name: string): MonsterRecord {
  const found = [...(run.monsters?.byActor.values() ?? [])].find(
    (monster) => monster.name === name && !monster.dead,
  );
  if (!found) throw new Error(`No ${name} stands in the yard`);
  return found;
}

/** Puts the hero so many metres from a figure, facing it and locked onto it. At 0 degrees he is on the side of the start. */
export function standBefore(page: RigPage, name: string, metres = 2, degrees = 0): MonsterRecord {
  const { controls, api, target } = page.run;
  const monster = figure(page, name);
  const { x, y, z } = monster.pos;
  const side = (degrees * Math.PI) / 180;
  controls.standAt(monster.pos.clone().set(x + metres * Math.sin(side), y, z + metres * Math.cos(side)));
  api.face(monster);
  target.setTarget(monster);
  controls.sendMove();
  return monster;
}

/** Collects the names of the effects that a page shows from now on. One that is asked for and missing is a fault. */
export function watchEffects({ run: { effects } }: RigPage): { shown: Set<string>; missing: Set<string> } {
  const seen = { shown: new Set<string>(), missing: new Set<string>() };
  const resolve = effects.resolve.bind(effects);
  effects.resolve = async (key, name) => {
    const found = await resolve(key, name);
    (found ? seen.shown : seen.missing).add(`${key} ${name}`);
    return found;
  };
  return seen;
}

/** The hit points of everybody who stands in the yard, summons aside. */
export const foesHp = ({ run }: RigPage): number =>
  sum([...(run.monsters?.byActor.values() ?? [])].map(({ extern, hp }) => (extern ? 0 : hp)));

/** The opacity of the palest part of a body. */
export function palest(root: Object3D): number {
  const shown: number[] = [];
  root.traverse((node) => {
    if (isMesh(node)) for (const { opacity } of materialsOf(node)) shown.push(opacity);
  });
  return Math.min(...shown);
}
