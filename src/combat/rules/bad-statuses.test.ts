import { expect, it } from "vitest";
import { eachStat } from "../../game/rules/characters/characters";
import { type Afflicted, debuffEffect } from "./bad-statuses";

const rows = [{ every: 1, dmg: 5 }];

/** A player of 100 HP, MP and SP, and all that was done to him. */
function makePlayer(has: string[] = []) {
  const done: unknown[][] = [];
  const note =
    (what: string) =>
    (...given: unknown[]): void => {
      done.push([what, ...given]);
    };
  const me = {
    hp: 100,
    mp: 100,
    sp: 100,
    ko: false,
    setHp: (hp: number, raw?: boolean) => {
      me.hp = hp;
      note("setHp")(hp, raw);
    },
    setMp: note("setMp"),
    setSp: note("setSp"),
    damage: note("damage"),
    knock: note("knock"),
    nAttackFor: note("nAttackFor"),
  };
  const player: Afflicted = {
    stats: () => ({ atk: 95, def: 95 }),
    me,
    ticks: {
      poison: rows,
      burn: [],
      lightBind: rows,
      nightmare: rows,
      doom: rows,
      bleed: rows,
      nemesisLarva: rows,
    },
    has: (name) => has.includes(name),
    strip: note("strip"),
    unbuff: note("unbuff"),
    pillaged: note("pillaged"),
    say: note("say"),
  };
  return { player, me, done };
}

const everyStat = (value: number) => eachStat(() => value);
const helpless = { noMove: true, noAct: true };
const dot = { dot: { ticks: rows, value: 4 } };

// Each at level 2, for 5 seconds, with a value of 4.
// biome-ignore format: one status a line
it.each<[string, object | null]>([
  ["sleep",         { ...helpless, wakeAt: 6 }],
  ["paralysis",     helpless],
  ["petrify",       { ...helpless, noKo: true, stats: { def: -60 } }],
  ["frost",         { noMove: true }],
  ["groundLock",    { noMove: true }],
  ["lock",          { noMove: true }],
  ["lightBind",     { noMove: true, ...dot }],
  ["nightmare",     { ...helpless, ...dot }],
  ["ice",           { speed: -30 }],
  ["wet",           { bad: false, speed: -30 }],
  ["maim",          { speedCap: 3 }],
  ["drunk",         { reverse: true }],
  ["blind",         { miss: 30 }],
  ["confuse",       { skillFail: 18 }],
  ["fear",          { stats: { atk: -19, tal: -19 } }],
  ["acid",          { stats: { def: -20 } }],
  ["armorBreak",    { stats: { def: -19 } }],
  ["curse",         { stats: everyStat(-9) }],
  ["shame",         { stats: { cha: -20 } }],
  ["amplifyDamage", { hitMul: 0.1 }],
  ["provoke",       { noRegen: true }],
  ["charm",         { side: 4, onStart: expect.any(Function) }],
  ["mindControl",   { side: 4, hands: true, onStart: expect.any(Function) }],
  ["blackServant",  { side: 4, servant: true }],
  ["swallow",       helpless],
  ["snowMan",       { ...helpless, absorb: 4, breakAll: true }],
  ["snowBall",      { ...helpless, absorb: 4, breakAll: true, onBreak: expect.any(Function) }],
  ["coma",          { hpBefore: expect.any(Number), onStart: expect.any(Function), onEnd: expect.any(Function) }],
  ["doom",          { ...dot, burstAtEnd: true }],
  ["poison",        dot],
  ["burn",          {}],
  ["rust",          {}],
  ["bleed",         { ...dot, whileRunning: true }],
  ["corruption",    { corruption: 2 }],
  ["mpSap",         { time: 0.5, onStart: expect.any(Function) }],
  ["hpDrain",       { time: 0.5, onStart: expect.any(Function) }],
  ["heavy",         { weight: 30, runLess: 2 }],
  ["cut",           null],
  ["puncture",      null],
  ["wash",          null],
  ["dissolute",     null],
  ["dispell",       {}],
  ["nemesisLarva",  { ...helpless, ...dot }],
  ["loveBind",      {}],
  ["pillage",       { onStart: expect.any(Function) }],
  ["disarm",        { onStart: expect.any(Function) }],
  ["constructor",   null],
])("%s does %j", (name, effect) =>
  expect(debuffEffect(name, 2, 5, 4, makePlayer().player)).toEqual(
    effect && { name, lv: 2, time: 5, bad: true, ...effect },
  ),
);

it.each([
  [0, 0, 1, 3],
  [undefined, undefined, 1, 3],
  [2.5, 0.2, 3, 0.5],
  [1, Number.NaN, 1, 3],
])("level %s for %s s counts as level %d for %d s", (level, seconds, lv, time) =>
  expect(debuffEffect("loveBind", level, seconds, 0, makePlayer().player)).toMatchObject({ lv, time }),
);

it("wakes at a touch from a light sleep only", () => {
  const { player } = makePlayer();
  expect([1, 3].map((lv) => debuffEffect("sleep", lv, 5, 0, player)?.wakeAt)).toEqual([0, 12]);
});

// biome-ignore format: one case a line
it.each<[string, string, object | null]>([
  ["sleep",        "awake",     null],
  ["charm",        "nightmare", null],
  ["mindControl",  "petrify",   null],
  ["swallow",      "snowMan",   null],
  ["charm",        "",          helpless],
  ["mindControl",  "",          helpless],
  ["blackServant", "",          null],
  ["snowMan",      "",          { ...helpless, absorb: 60, breakAll: true }],
  ["snowBall",     "",          { ...helpless, absorb: 300, breakAll: true, onBreak: expect.any(Function) }],
])("%s without a value, on a player with '%s'", (name, has, effect) =>
  expect(debuffEffect(name, 2, 5, undefined, makePlayer([has]).player)).toEqual(
    effect && { name, lv: 2, time: 5, bad: true, ...effect },
  ),
);

// What happens when the status lands and when it starts.
// biome-ignore format: one case a line
it.each<[string, number, unknown[][]]>([
  ["cut",          0,  [["strip", "magic", undefined]]],
  ["puncture",     0,  [["strip", "shield", undefined]]],
  ["wash",         0,  [["strip", "physical", 2]]],
  ["dissolute",    0,  [["strip", "buffs", undefined]]],
  ["dispell",      0,  [["strip", "dispell", 2]]],
  ["nemesisLarva", 0,  [["strip", "all"]]],
  ["armorBreak",   0,  [["strip", "shield"]]],
  ["charm",        1,  [["say", "You have been charmed"]]],
  ["mindControl",  1,  [["unbuff", "paralysis"], ["unbuff", "sleep"], ["unbuff", "charm"], ["say", "Your mind has been stolen!"]]],
  ["mpSap",        0,  [["setMp", 80]]],
  ["mpSap",        7,  [["setMp", 93]]],
  ["hpDrain",      0,  [["damage", 20]]],
  ["hpDrain",      7,  [["damage", 7]]],
  ["disarm",       7,  [["nAttackFor", 5], ["setMp", 93], ["setSp", 93]]],
])("%s with %d does to the player: %j", (name, value, expected) => {
  const { player, done } = makePlayer();
  debuffEffect(name, 2, 5, value, player)?.onStart?.();
  expect(done).toEqual(expected);
});

it("pillages eight kinds of protection", () => {
  const { player, done } = makePlayer();
  debuffEffect("pillage", 1, 5, 0, player)?.onStart?.();
  expect(done.filter(([what]) => what === "unbuff")).toHaveLength(8);
  expect(done.at(-1)).toEqual(["pillaged"]);
});

it("hurts whoever breaks out of a snowball", () => {
  const { player, done } = makePlayer();
  debuffEffect("snowBall", 2, 5, 0, player)?.onBreak?.();
  expect(done).toEqual([
    ["damage", 300],
    ["knock", 30],
  ]);
});

it("gives the HP back after a coma, unless the player fell or has more", () => {
  for (const [during, ko, after] of [
    [13, false, 100],
    [150, false, 150],
    [0, true, 0],
  ] as const) {
    const { player, me } = makePlayer();
    const coma = debuffEffect("coma", 1, 5, 0, player);
    coma?.onStart?.();
    expect(me.hp).toBe(13);
    Object.assign(me, { hp: during, ko });
    coma?.onEnd?.();
    expect(me.hp).toBe(after);
  }
});
