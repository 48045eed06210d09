/*
 * Checks the order in which acceptMonsterStatus decides: the monster's own refusals and immunities
 * come first, and only a status that passes them reaches the rules for all bodies. Some rows build
 * their immunity set with immunitiesOf, so the class table is tested along with the decision.
 */
import { describe, expect, it } from "vitest";
import { acceptMonsterStatus, immunitiesOf } from "./monster-immunities";
import type { StatusBody } from "./status-acceptance";

const silent = { refuse: "" };
/**
 * Comes from the part, robot and class checks, whereas a refuse set that holds "status" gives the
 * silent answer before any of them.
 */
const immune = { refuse: "IMMUNE" };

// A null in the last column means that the status is taken at level 1 for the full 5 seconds.
// Ranger bug type 3 picks the fourth set, which has snowMan; type 7 is past the end of the list
// and gives no immunities; a missing type counts as 0, whose set has burn.
describe("a monster takes a status or ignores it", () => {
  // A body with no statuses, skills or gear, so that it adds no resistance of its own to the
  // monster's. The darkEdge row is still refused, because that answer comes from acceptStatus.
  const h: StatusBody = {
    lv: () => 0,
    skills: new Set(),
    command: () => "none",
    lckAdjust: (chance) => chance,
    gear: {},
    dead: false,
    timeout: () => 0,
    setTimeout: () => {},
    safeGuard: () => {},
  };

  // biome-ignore format: one case a line
  it.each([
    ["poison",       { refuse: new Set(["status"]) },                              silent],
    ["poison",       { refuse: new Set(["target"]) },                              null],
    ["coma",         { child: true },                                              immune],
    ["burn",         { child: true },                                              null],
    ["rust",         {},                                                           immune],
    ["rust",         { robot: true },                                              null],
    ["sleep",        { robot: true },                                              immune],
    ["sleep",        {},                                                           null],
    ["darkEdge",     {},                                                           silent],
    ["snowMan",      { immune: immunitiesOf("RangerBug", { rangerBugType: 3 }) },  immune],
    ["snowMan",      { immune: immunitiesOf("RangerBug", { rangerBugType: 7 }) },  null],
    ["burn",         { immune: immunitiesOf("RangerBug") },                        immune],
    ["coma",         { immune: immunitiesOf("ShadowGod") },                        immune],
    ["nemesisLarva", { immune: immunitiesOf("NemesisBug2") },                      immune],
    ["frost",        { immune: immunitiesOf("XunWu") },                            immune],
    ["frost",        { immune: immunitiesOf("constructor") },                      null],
  ])("%s on %o", (name, monster, refusal) =>
    expect(acceptMonsterStatus({ name, time: 5 }, { ...monster, h })).toEqual(
      refusal ?? { name, lv: 1, time: 5 },
    ),
  );
});
