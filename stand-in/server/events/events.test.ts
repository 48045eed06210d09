import { expect, onTestFinished, test } from "vitest";
import { seededRandom } from "../../../src/core/random";
import { dealCards, whackSchedule } from "../../../src/game/rules/games/mini-games";
import { events as seed } from "../../content/tables/events";
import { newCharacter } from "../accounts/records";
import { Realm } from "../realm";
import { addBoost, boosted, boostStateOf } from "./boosts";
import { drawSlice } from "./daily-rewards";
import { duelRanking, rateDuel } from "./duel-ratings";
import { replayCards, replayWhack } from "./replay";
import { multipliersOf, timesOf } from "./schedule";

/** A moment in June 2026 by the clocks of Thailand; the 10th is a Wednesday. */
const june = (day: number, hour: number, minute = 0): number => Date.UTC(2026, 5, day, hour - 7, minute);

function realmAt(time: number): Realm {
  const realm = new Realm({ state: null, assets: "none", seed: "none", wallTime: () => time }, () => {});
  Object.assign(realm.tables, { events: structuredClone(seed) });
  onTestFinished(() => realm.store.close(false));
  return realm;
}

test("the wheel's slices come as often as their odds say", () => {
  const { slices } = seed.wheel;
  const random = seededRandom(7);
  const counts = slices.map(() => 0);
  for (let i = 0; i < 100_000; i++) counts[drawSlice(slices, random)]++;
  for (const [i, [, pct]] of slices.entries()) expect(counts[i] / 1000).toBeCloseTo(pct, 0);
});

const allPairs = [...dealCards(1).entries()]
  .sort((a, b) => a[1] - b[1])
  .map(([card]) => card)
  .join();

test.each([
  ["all pairs at once", allPairs, 20_000, 3],
  ["the same, but slowly", allPairs, 45_001, 2],
  ["after thirteen wrong pairs", "0,1,".repeat(13) + allPairs, 20_000, 1],
  ["an odd last card", "4,5,0", 60_000, 0],
  ["wrong pairs faster than they turn back", "0,1,".repeat(13) + allPairs, 8000, undefined],
  ["a matched card again", "4,5,4", 9000, undefined],
  ["one card as a pair", "4,4", 9000, undefined],
  ["a card that isn't there", "16,17", 9000, undefined],
])("cards: %s", (_, record, played, stars) => {
  expect(replayCards(seed.cards, 1, record, played)?.score).toBe(stars);
});

const pops = whackSchedule(1, 30);
const hit = (index: number, late = 100): string => `${index}@${pops[index].at + late}`;
const bomb = pops.findIndex((pop) => pop.bomb);
const plain = pops.findIndex((pop, i) => i > bomb && !pop.bomb && !pop.gold);

test.each([
  ["everything but the bombs", pops.flatMap((pop, i) => (pop.bomb ? [] : hit(i))), 30_300, 50],
  ["a bomb takes nothing from nothing", [hit(bomb), hit(plain)], 30_300, 1],
  ["one Mupo twice", [hit(plain), hit(plain, 200)], 30_300, 1],
  ["a Mupo that is gone, and one that never was", [hit(plain, pops[plain].up + 121), "99@29000"], 30_300, 0],
  ["hits that lie in the future", [hit(46)], 5000, undefined],
  ["time running backwards", [hit(46), hit(plain)], 30_300, undefined],
])("whack: %s", (_, hits, played, score) => {
  expect(replayWhack(seed.whack, 1, hits.join(), played)?.score).toBe(score);
});

test("an event runs past midnight, and waits over the days that are not its own", () => {
  const event = { name: "Late", kind: "exp", pct: 200, days: "Fri-Mon", start: "23:00", minutes: 120 };
  const at = (now: number) => Object.values(timesOf(event, now)).map((seconds) => seconds * 1000);
  expect(at(june(9, 0, 30))).toEqual([june(9, 1), june(12, 23)]);
  expect(at(june(9, 1))).toEqual([0, june(12, 23)]);
  expect(at(june(12, 23))).toEqual([june(13, 1), june(13, 23)]);
});

test("events multiply up to the cap; a hero's boosts come on top, the highest first", () => {
  const realm = realmAt(june(10, 19));
  realm.tables.events.schedule.events.push({
    name: "More",
    kind: "golden",
    pct: 250,
    days: "Daily",
    start: "19:00",
    minutes: 10,
  });
  expect(multipliersOf(realm)).toEqual({ exp: 300, gil: 250, drop: 100, gp: 100 });
  const hero = newCharacter({ cid: 11, name: "Ash", race: "wlf", skin: 101, base: [] });
  for (const code of ["f_bexp1", "f_bexp2", "f_bexp1"]) addBoost(realm, hero, code);
  expect(boostStateOf(realm, hero).boosts).toEqual([
    { kind: "exp", pct: 200, left: 3600, queue: [{ pct: 150, left: 7200 }] },
  ]);
  const pay = [0, 1, 3].map((hours) => {
    realm.switches.timeShift = hours * 3_600_000;
    return boosted(realm, hero, "exp", 100);
  });
  expect(pay).toEqual([600, 225, 100]);
});

test("a pair is rated three times a day, and a season is paid once, to those who fought enough", () => {
  const realm = realmAt(june(30, 12));
  realm.tables.events.duel.minMatches = 2;
  const [a, b, c] = ["a", "b", "c"].map((name) => ({ name, account: realm.store.add({ id: name }) }));
  for (let i = 0; i < 5; i++) rateDuel(realm, [a, b], a.account);
  rateDuel(realm, [c, b], null);
  expect(duelRanking(realm).map(([, { name, rating, wins }]) => [name, rating, wins])).toEqual([
    ["a", 1054, 3],
    ["c", 997, 0],
    ["b", 949, 0],
  ]);
  realm.switches.timeShift = 12 * 3_600_000;
  expect([duelRanking(realm), duelRanking(realm)]).toEqual([[], []]);
  expect(
    [a, b, c].map(({ account }) => [account.jil, account.letters.length, account.lastSeason?.place]),
  ).toEqual([
    [300, 1, 1],
    [150, 1, 2],
    [0, 0, 0],
  ]);
});
