/*
 * Pins the fishing fight to exact numbers, because a recorded fight must come out the same when it
 * is replayed elsewhere. The first group steps a FishFight directly and checks its random draws,
 * its single steps and its end. The second drives one through FishFightLog with uneven frames and
 * feeds the logged toggles to replayFishFight. A `result` of 0 means the fight goes on; 1 is an
 * exhausted fish, 2 a snapped line, and 3 too much slack or too many steps.
 */
import { describe, expect, it, vi } from "vitest";
import { seededRandom } from "../../../core/random";
import { FishFight, FishFightLog, replayFishFight } from "./fish-fight";

const hard = [26, 100, 18, 420, 730, 1000, 300, 18, -16, 4, 9, 80, 45, 4200];
/**
 * These values are positions in the parameter list, not settings: `power` is entry 2 of `hard`,
 * which is 18.
 */
const place = { tire: 0, every: 1, power: 2, lo: 3, hi: 4, max: 5, t0: 6, up: 7, down: 8, ease0: 9 };
const later = { grace: 10, slackT: 11, slackTicks: 12, stamina: 13 };
const places = { ...place, ...later };

/** The parameters above without surges, and with some others. */
function withParams(changes: Partial<Record<keyof typeof places, number>>): number[] {
  // A copy, since `hard` is shared by the tests.
  const params = [...hard];
  // `every: 0` stands before the spread, so a case can turn surges back on with its own `every`.
  for (const [name, value] of Object.entries({ every: 0, ...changes }))
    params[places[name as keyof typeof places]] = value;
  return params;
}

describe("the fight", () => {
  it.each([
    ["no press", [], 3, 63],
    ["a press from the start", [0], 2, 57],
  ])("ends after %s as on every other machine", (_, toggles, result, steps) =>
    expect(replayFishFight(1, hard, toggles)).toMatchObject({ result, tick: steps }),
  );

  // The number and order of draws matter as much as their values: one draw more or less would
  // shift all later ones and part a replay from its fight.
  it("draws once to begin, twice for a surge and once for its end", () => {
    const fight = new FishFight(-1, withParams({ every: 10, max: 100, slackTicks: 200, stamina: 1e6 }));
    // The spy is set after the constructor has run, so the opening draw is not counted here; the
    // last line of the test checks it through `a`.
    const rnd = vi.spyOn(fight, "rnd");
    let before = 0;
    let surges = 0;
    while (fight.step(false) === 0) {
      const starts = before === 0 && fight.surge > 0;
      const ends = before > 0 && fight.surge === 0;
      if (starts) surges++;
      expect(rnd).toHaveBeenCalledTimes(starts ? 2 : ends ? 1 : 0);
      // Cleared after each step, so that the count above is that of a single step.
      rnd.mockClear();
      before = fight.surge;
    }
    // Without this the loop could pass without having met a surge.
    expect(surges).toBeGreaterThan(1);
    // Seed -1 is 0xffffffff as an unsigned number. One draw adds 0x6d2b79f5, and `>>> 0` wraps the
    // sum to 32 bits.
    expect(new FishFight(-1, withParams({ every: 10 })).a).toBe((0xffffffff + 0x6d2b79f5) >>> 0);
  });

  it("draws nothing for a fish that never surges", () => {
    for (const every of [0, -5]) {
      const fight = new FishFight(7, withParams({ every }));
      expect(fight.next).toBe(2147483648);
      while (fight.step(fight.T < 500) === 0) expect(fight.surge).toBe(0);
      // `a` still equals the seed, which shows that neither the start nor a step has drawn.
      expect([fight.a, fight.result]).toEqual([7, 1]);
    }
  });

  // biome-ignore format: one case a line
  it.each([
    ["the speed is cut off towards 0",    { down: -30 },               { v: 17 },                       false, { v: 6 }],
    ["no easing",                         { ease0: 0 },                {},                              true,  { v: 18, T: 318 }],
    ["a line at the ceiling",             { ease0: 1 },                { T: 990 },                      true,  { v: 0, T: 1000, strain: 1, result: 0 }],
    ["a line that snaps at once",         { ease0: 1, grace: 1, stamina: 1 }, { T: 990 },               true,  { result: 2, S: 1 }],
    ["a line at the floor",               { ease0: 1 },                { T: 10 },                       false, { v: 0, T: 0, slack: 1 }],
    ["reeling in the green zone",         {},                          { T: 500 },                      true,  { S: 4174 }],
    ["waiting in the green zone",         {},                          { T: 500 },                      false, { S: 4192 }],
    ["reeling above it",                  {},                          { T: 800 },                      true,  { S: 4187 }],
    ["reeling above it during a surge",   { tire: 27 },                { T: 800, surge: 1, left: 9 },   true,  { S: 4194 }],
    ["a loose line lets the fish rest",   {},                          { S: 100 },                      false, { S: 101 }],
    ["but no more than fully",            { tire: 100 },               { S: 4198 },                     false, { S: 4200 }],
    ["a loose line while reeling",        {},                          { S: 100 },                      true,  { S: 100 }],
    ["no stamina at all",                 { stamina: 0 },              {},                              true,  { result: 1 }],
    ["one step at most",                  { max: 1 },                  {},                              true,  { result: 3 }],
    ["no slack at all",                   { slackTicks: 0 },           {},                              true,  { result: 3 }],
    ["exhausted in the last step",        { max: 1 },                  { T: 500, S: 5 },                true,  { result: 1, S: 0 }],
  ])("goes on by one step: %s", (_, params, state, holding, expected) => {
    // The state overwrites fields of a fresh fight, and only the listed fields are compared. In
    // the first case a quarter of the way from 17 to -30 is -11.75, cut to -11, which gives 6;
    // rounding down would give 5. In the green zone, reeling takes the 26 of `tire` from 4200,
    // leaving 4174.
    const fight = Object.assign(new FishFight(1, withParams(params)), state);
    fight.step(holding);
    expect(fight).toMatchObject(expected);
  });

  it("is over when it is over", () => {
    const fight = replayFishFight(1, hard, []);
    // A copy of the fields, as the next step would otherwise be compared with itself.
    const end = { ...fight };
    expect(fight.step(true)).toBe(3);
    expect({ ...fight }).toEqual(end);
  });
});

describe("the record of a fight", () => {
  it("lets the server replay whatever the player did at whatever frame rate", () => {
    const results = new Set<number>();
    for (let seed = 1; seed <= 300; seed++) {
      const random = seededRandom(seed);
      const fight = new FishFight(seed, hard);
      const log = new FishFightLog();
      // Each seed gets its own tension limit between 300 and 800, and the 5 % of chance lapses
      // below add irregular releases, so careful and reckless play both occur.
      const bound = 300 + 500 * random();
      while (fight.result === 0)
        log.advance(
          fight,
          random() * 0.1,
          () => fight.T < bound && random() < 0.95,
          () => {},
        );
      // Compares the whole state, not just the result, though the replay knows only seed,
      // parameters and toggles.
      expect(replayFishFight(seed, hard, log.toggles)).toEqual(fight);
      results.add(fight.result);
    }
    expect(results).toContain(1);
    // At least one other ending must occur too, so that lost fights are replayed as well.
    expect(results.size).toBeGreaterThan(1);
  });

  it("takes five steps of a long frame, and clicks at every third step of reeling", () => {
    const fight = new FishFight(1, hard);
    const log = new FishFightLog();
    const click = vi.fn();
    log.advance(fight, 1, () => true, click);
    // A frame of a whole second yields five steps, and the time beyond them is dropped, or the
    // next short frame would step too.
    expect([fight.tick, log.toggles, log.clicks]).toEqual([5, [0], 5]);
    log.advance(fight, 0.049, () => false, click);
    expect(fight.tick).toBe(5);
    log.advance(fight, 0.051, () => true, click);
    // 0.049 and 0.051 seconds add up to two steps. The release fell in a frame without a step, so
    // it left no toggle.
    expect([fight.tick, log.toggles]).toEqual([7, [0]]);
    expect(click).toHaveBeenCalledTimes(2);
  });
});
