/*
 * Pins down acceptStatus and petResists through tables of cases. A Trial lists only what is
 * special about a body, makeBody turns it into the StatusBody that the rules query, and the answer
 * is either the status with its level and time or an object with a refusal. Chance is controlled
 * by passing a fixed roll as the random source, so fixed rules and percentage rules can be tested
 * apart. Timers live in a map that is returned beside the body, which lets a test look at them and
 * reset them.
 */
import { describe, expect, it } from "vitest";
import { acceptStatus, petResists, type StatusBody } from "./status-acceptance";

interface Trial {
  race?: string;
  /** The statuses that the body has, with their levels. */
  has?: Record<string, number>;
  /**
   * Skill ids, which makeBody turns into a set.
   */
  skills?: number[];
  command?: string;
  gear?: StatusBody["gear"];
  dead?: boolean;
}

/** A body without luck. Its timers run as long as the test leaves them. */
function makeBody({ race, has = {}, skills = [], command = "none", gear = {}, dead = false }: Trial = {}) {
  // Shared by the body's two timer functions and the caller, so clearing it makes every timer read
  // 0 again.
  const timers = new Map<string, number>();
  const body: StatusBody = {
    race,
    // Level 0 stands for a status that the body does not have.
    lv: (name) => has[name] ?? 0,
    skills: new Set(skills),
    command: () => command,
    // Hands the chance back unchanged, so the percentages expected below are the bare ones, before
    // luck.
    lckAdjust: (chance) => chance,
    gear,
    dead,
    timeout: (name) => timers.get(name) ?? 0,
    // Stores the seconds as given and nothing counts them down, so a timer once set keeps running
    // until the map is cleared.
    setTimeout: (name, seconds) => timers.set(name, seconds),
    safeGuard: () => {},
  };
  return { body, timers };
}

const silent = { refuse: "" };
const immune = { refuse: "IMMUNE" };
const resist = { refuse: "RESIST" };
/**
 * A roll near the top of the range misses the resist chances tested here, the highest of which is
 * 30 per cent. Refusals in the tables that use it therefore come from fixed rules.
 */
const unlucky = (): number => 0.999;

// Many rows come in pairs around a level limit. Immunity 3 stops poison at level 3 but not at 4,
// dissolute 1 stops boost at 3 but not at 4, and float 2 stops heavy at 4 but not at 5. Change a
// limit and one row of its pair fails.
describe("a body takes a status or refuses it", () => {
  // The default time equals the 5 seconds offered, so a row names a time only where skills change
  // it.
  const taken = (lv: number, time = 5) => ({ lv, time });

  // The status, its level, the body, the answer. The status would last 5 seconds.
  // biome-ignore format: one case a line
  it.each<[string, number, Trial, object]>([
    ["poison",        1, {},                                              taken(1)],
    ["ironShield",    1, { race: "bsn" },                                 taken(1)],
    ["ironShield",    1, { race: "cat" },                                 silent],
    ["massCast",      1, {},                                              silent],
    ["holySword",     1, { race: "wlf", has: { holyWolf: 1 } },           silent],
    ["sleep",         9, { has: { awake: 1 } },                           silent],
    ["livingDead",    1, {},                                              silent],
    ["hpRegen",       1, { has: { nemesisLarva: 1 } },                    immune],
    ["poison",        3, { has: { immunity: 3 } },                        immune],
    ["poison",        4, { has: { immunity: 3 } },                        taken(4)],
    ["hpRegen",       1, { has: { immunity: 3 } },                        taken(1)],
    ["death",         1, { has: { immunity: 3 } },                        taken(1)],
    ["remedy",        1, { has: { immunity: 3 } },                        taken(1)],
    ["immunity",      1, { has: { immunity: 3 } },                        taken(1)],
    ["bless",         2, { has: { dispell: 2 } },                         resist],
    ["bless",         3, { has: { dispell: 2 } },                         taken(3)],
    ["atkUp",         1, { has: { clear: 2 } },                           taken(1)],
    ["atkDown",       1, { has: { clear: 2 } },                           resist],
    ["curse",         1, { has: { clear: 2 } },                           taken(1)],
    ["curse",         1, { has: { cleanse: 2 } },                         resist],
    ["bless",         1, { has: { cleanse: 2 } },                         taken(1)],
    ["dissolute",     1, { has: { cleanse: 2, dispell: 2 } },             taken(1)],
    ["repel",         1, { has: { pillage: 1 } },                         resist],
    ["boost",         3, { has: { dissolute: 1 } },                       resist],
    ["boost",         4, { has: { dissolute: 1 } },                       taken(4)],
    ["revive",        1, { has: { dissolute: 1 } },                       taken(1)],
    ["heavy",         4, { has: { float: 2 } },                           resist],
    ["heavy",         5, { has: { float: 2 } },                           taken(5)],
    ["ice",           1, { has: { float: 2 } },                           taken(1)],
    ["ice",           4, { has: { wing: 2 } },                            silent],
    ["ice",           5, { has: { wing: 2 } },                            taken(5)],
    ["sleep",         2, { has: { berserkerRush: 2 } },                   resist],
    ["sleep",         3, { has: { berserkerRush: 2 } },                   taken(3)],
    ["bless",         1, { race: "pnd", command: "rollAround" },          immune],
    ["bless",         1, { race: "cat", command: "rollAround" },          taken(1)],
    ["bless",         1, { dead: true },                                  silent],
    ["revive",        1, { dead: true },                                  taken(1)],
    ["blackServant",  1, { dead: true },                                  taken(1)],
    ["bless",         1, { race: "wlf", skills: [121] },                  taken(1, 6)],
    ["bless",         1, { race: "wlf", skills: [121, 122] },             taken(1, 7)],
    ["sleep",         1, { race: "wlf", skills: [122, 421] },             taken(1, 4)],
    ["sleep",         1, { race: "cat", skills: [122, 421] },             taken(1)],
  ])("%s at level %d on %j", (name, lv, trial, answer) => {
    // Rows for a taken status leave out its name, which is added here; a refusal is compared as it
    // stands.
    const expected = "refuse" in answer ? answer : { name, ...answer };
    expect(acceptStatus({ name, lv, time: 5 }, makeBody(trial).body, unlucky)).toEqual(expected);
  });

  // Whole times stay whole, while fractional ones keep their fraction. Bless lasts 1.5 times as
  // long: 7.5 becomes 11.25, and in the table above 5 gives 7, rounded down from 7.5. Sleep is cut
  // to three quarters: 7.5 becomes 5.625, but 7 gives 6, rounded up from 5.25.
  it.each([
    ["bless", 10, 15],
    ["bless", 7.5, 11.25],
    ["sleep", 7, 6],
    ["sleep", 7.5, 5.625],
  ])("a wolf keeps %s of %d s for %d s", (name, time, kept) => {
    const { body } = makeBody({ race: "wlf", skills: [122, 421] });
    expect(acceptStatus({ name, time }, body, unlucky)).toEqual({ name, lv: 1, time: kept });
  });

  it("refuses what would not last, but lets a status without a time pass", () => {
    const { body } = makeBody();
    // NaN needs its own case because each comparison with it is false, so a plain test for time <=
    // 0 would let it through.
    for (const time of [0, -1, Number.NaN])
      expect(acceptStatus({ name: "bless", time }, body)).toEqual(silent);
    // A missing time is not the same as 0: the status is accepted. toEqual ignores undefined
    // properties, so the answer may carry an undefined time or none.
    expect(acceptStatus({ name: "bless" }, body)).toEqual({ name: "bless", lv: 1 });
  });

  // Rolls just under and just at the chance in per cent.
  // biome-ignore format: one case a line
  it.each<[string, Trial, number]>([
    ["maim",       { has: { wing: 3 } },                                                                    30],
    ["poison",     { race: "pnd", skills: [131] },                                                           8],
    ["poison",     { race: "pnd", skills: [131, 132, 133, 134] },                                           20],
    ["poison",     { gear: { weapon: "w_cat47" } },                                                          6],
    ["poison",     { gear: { weapon: "w_cat47", armor: "a_all48", accessory: "c_all48" } },                 16],
    ["poison",     { gear: { accessory: "c_all19" } },                                                       3],
    ["corruption", { gear: { accessory: "c_all27" } },                                                       6],
    ["corruption", { gear: { accessory: "c_all28" } },                                                      12],
    ["plague",     { gear: { trinket: "t_fem46" } },                                                        24],
    ["manaBurn",   { gear: { trinket: "t_mal56" } },                                                        24],
    ["hpDrain",    { gear: { weapon: "w_cat47", trinket: "t_mal66" } },                                     24],
  ])("%s is resisted with luck by %j", (name, trial, chance) => {
    // Builds a fresh body for each roll, so the first answer cannot affect the second. The roll is
    // given in per cent: for a chance of 30 the source returns 0.295, then 0.305.
    const answer = (roll: number) =>
      acceptStatus({ name, time: 5 }, makeBody(trial).body, () => roll / 100);
    expect(answer(chance - 0.5)).toEqual(resist);
    // Only rules out a resist; what the answer is instead is left open.
    expect(answer(chance + 0.5)).not.toEqual(resist);
  });

  // biome-ignore format: one case a line
  it.each<[string, Trial]>([
    ["petrify", { race: "pnd", skills: [134] }],
    ["cut",     { gear: { weapon: "w_cat47" } }],
    ["lock",    { gear: { weapon: "w_cat47" } }],
    ["bless",   { gear: { weapon: "w_cat47" } }],
    ["poison",  { gear: { weapon: "w_cat147", accessory: "t_mal46", trinket: "c_all26" } }],
  ])("%s is never resisted by %j", (name, trial) =>
    expect(acceptStatus({ name, time: 5 }, makeBody(trial).body, () => 0)).toMatchObject({ name }),
  );

  it("lets a trained panda brush off one bad status in three minutes", () => {
    // One body serves the whole test, because the timer set by the first refusal has to be seen by
    // the later hits.
    const { body, timers } = makeBody({ race: "pnd", skills: [431] });
    const hit = () => acceptStatus({ name: "poison", time: 5 }, body, unlucky);
    expect(acceptStatus({ name: "bless", time: 5 }, body)).toMatchObject({ name: "bless" });
    // The bless before this was taken without using up the guard, so the first bad status is still
    // brushed off.
    expect(hit()).toEqual(silent);
    expect(timers.get("safeGuard")).toBe(180);
    // The timer still reads 180, so the same poison now gets through.
    expect(hit()).toMatchObject({ name: "poison" });
    // Stands in for the three minutes passing.
    timers.clear();
    expect(hit()).toEqual(silent);
  });

  // The two sleep rolls enclose a chance of 6 per cent. A roll of 0 would pass any chance above
  // zero, so the ice row shows that this pet has none against it. The name "constructor" is
  // inherited by ordinary objects, so that row guards against a lookup that finds more than the
  // table's own entries.
  it.each([
    ["p_lcr3", "sleep", 0.0599, true],
    ["p_lcr3", "sleep", 0.0601, false],
    ["p_lcr3", "ice", 0, false],
    ["p_ldk1", "nightmare", 0.059, true],
    ["", "sleep", 0, false],
    ["p_lcr3", "constructor", 0, false],
  ])("the pet %s against %s, roll %d: %s", (pet, name, roll, resists) =>
    expect(petResists(pet, name, 0, () => roll)).toBe(resists),
  );
});
