/*
 * Casts support skills in a simulated fight and compares what was logged with what each rule
 * should give, mark or summon. The casting helper sets up caster, allies and monster, makes the
 * first cast and lets one second pass, so delayed steps have run before a test looks. The tables
 * then filter the shared log by kind, while the later tests cast again on the same kit to check
 * refusals, combinations and spent effects. Expected numbers follow from skill level 2 and the
 * fixed stats, so a change to either shifts many rows at once.
 */
import { Vector3 } from "three";
import { describe, expect, test } from "vitest";
import { relays } from "../../net/codes";
import { buffKit } from "../buffs/test-kit";
import { descriptionNumbers, mpSapAmount } from "./helpers";
import { isSupportSkill } from "./keys";
import { SupportSkillTable } from "./table";

// The caster (1) is of level 60 with 50 of every stat but luck, so a talent doubles and a charm gives 1.75 times. He
// casts at skill level 2. One ally (2) stands at 6 m and is his target, another (3) at 13 m, a monster (50) at 4 m.
function casting(
  key: string,
  passives: readonly number[] = [],
  prepare?: (kit: ReturnType<typeof buffKit>) => void,
) {
  // The key has the same "race:animation" form that supportKey builds.
  const [race = "", anim] = key.split(":");
  // The command stays the key's animation for the life of the kit, even when a test later casts a
  // skill of another name.
  const kit = buffKit({ getRace: () => race, command: () => anim });
  // The stats are set before prepare runs, so a test can still override them there.
  Object.assign(kit.base, { atk: 50, mag: 50, cha: 50, tal: 50 });
  for (const id of passives) kit.skills.add(id);
  const target = kit.addMate(2, 6);
  kit.addMate(3, 13);
  kit.addMonster(50, 4);
  // Tests call this again for a second cast on the same kit, with the first one's effects still in
  // place. The cost of 21 and the 7 mana are the figures behind the expected skill points and mana
  // further down.
  const cast = (name = anim) =>
    kit.buffs.cast({ code: `${race}_1`, anim: name, cost: 21, mp: 7 }, [], { sLv: 2 }, target);
  // Extra state has to be in place before the first cast, because that cast happens inside this
  // helper.
  prepare?.(kit);
  // Emptying the array in place drops entries made during the setup and keeps the reference that
  // the kit writes to.
  kit.log.length = 0;
  const result = cast();
  // Rules put off steps by fractions of a second, such as 0.2 for the damage roulette. Without
  // this second their effects would be absent from the log.
  kit.pass(1);
  return { ...kit, result, cast };
}

/**
 * A log entry starts with its kind, and for relayed messages the second item is the record with
 * receiver and payload. The order of sending is kept, which the tables rely on.
 */
const sent = (log: unknown[][], code: number) =>
  log.filter(([kind]) => kind === code).map(([, record]) => record as { to: number; payload: object });
/**
 * Builds the expected payload of a given status; the last argument holds the fields that only some
 * statuses carry.
 */
const buff = (name: string, lv: number, time: number, more: object = {}) => ({
  buff: { name, lv, time, ...more },
});

test("all 96 support skills have a rule, and a passive of such a name is none", () => {
  // 96 is also the sum of the twelve lists in supportAnims, so a new skill has to be added there,
  // to the table and to this number.
  expect(SupportSkillTable.size).toBe(96);
  expect(isSupportSkill({ code: "pgn_dis2", anim: "dispell", mode: 1 })).toBe(true);
  // Code and animation are the same as in the line before; the mode alone turns the answer.
  expect(isSupportSkill({ code: "pgn_dis2", anim: "dispell", mode: 0 })).toBe(false);
});

// biome-ignore format: one cast a line
test.each<[key: string, passives: number[], to: number[], payload: object]>([
  ["rab:rapidTrance",      [],         [1],       buff("rapidTrance", 2, 21, { rapid: true })],
  ["wlf:braveSpirit",      [],         [1, 2, 3], buff("valor", 2, 15, { dmg: 6, run: 0.2 })],
  ["wlf:massResurrection", [],         [1, 2, 3], { revive: 50, healPct: 50, after: 5 }],
  ["wlf:darkEdge",         [],         [1],       buff("darkEdge", 2, 4, { effectDmg: true })],
  ["wlf:lunarEclipse",     [],         [1],       buff("lunarEclipse", 2, 12, { speed: 40, range: 40 })],
  ["wlf:holySword",        [],         [1],       buff("holySword", 2, 42, { stats: { atk: 7 } })],
  ["wlf:holyArmor",        [],         [1],       buff("holyArmor", 2, 42, { stats: { def: 9 } })],
  ["cat:awareness",        [421],      [1],       buff("insight", 1, 5)],
  ["cat:fateDraw",         [412],      [1, 2, 3], buff("fortune", 3, 52, { stats: { lck: 30 } })],
  ["cat:damageRoulette",   [],         [1],       buff("damageRoulette", 2, 21)],
  ["mnk:instantCast",      [],         [1],       buff("instantCast", 2, 21)],
  ["mnk:runicFlame",       [],         [1],       buff("runicFlame", 1, 5)],
  ["mnk:lavu",             [],         [1],       buff("lavu", 2, 105)],
  ["mnk:earthForm",        [],         [1],       buff("earthForm", 5, 210, { stats: { atk: 100, def: 100 } })],
  ["pgn:tripleCast",       [],         [1],       buff("multiCast", 2, 21)],
  ["pgn:dispell",          [422],      [1],       { dispell: 5 }],
  ["pgn:mpTransfer",       [432],      [2],       { mp: 110 }],
  ["pgn:iceShield",        [423],      [2],       buff("iceShield", 2, 52, { absorb: 160 })],
  ["pgn:cosmicRift",       [],         [1],       buff("cosmicRift", 5, 21, { block: true, noAttack: true })],
  ["shp:heal",             [262, 122], [2],       { heal: 104, hate: -32 }],
  ["shp:bless",            [412],      [2],       buff("bless", 3, 52)],
  ["shp:quickHeal",        [],         [1],       { heal: 40, ko: 0, hate: 0 }],
  ["shp:quickHeal",        [422],      [1, 2],    { heal: 40, ko: 2 }],
  ["shp:allHeal",          [422],      [1, 2, 3], { heal: 80, ko: 20 }],
  ["shp:clear",            [442],      [2],       buff("clear", 5, 6)],
  ["shp:allCleanse",       [],         [1, 2, 3], buff("cleanse", 4, 1)],
  ["shp:revive",           [],         [2],       { revive: 100, heal: 200 }],
  ["shp:revert",           [],         [2],       { healPct: 100, mpPct: 100, koPct: 100 }],
  ["shp:illuminate",       [413],      [2],       buff("illuminate", 4, 21)],
  ["shp:allFeather",       [423],      [1, 2],    buff("wing", 2, 26)],
  ["shp:repel",            [],         [2],       buff("repel", 2, 10, { flat: 100 })],
  ["shp:reverse",          [],         [2],       buff("reverse", 2, 5)],
  ["mol:bunker",           [],         [1],       buff("bunker", 2, 600, { reduce: 50, noKo: true, root: true, breakOnMove: true })],
  ["chm:immunity",         [421],      [1],       buff("immunity", 5, 21)],
  ["chm:perfectBlend",     [412],      [1],       buff("blend", 2, 14, { hide: true, breakOnAttack: true })],
  ["chm:trueInvisibility", [412],      [2],       buff("invisible", 2, 28, { value: 40, hide: true })],
  ["chm:massInvisibility", [],         [1, 2, 3], buff("invisible", 2, 21, { value: 80 })],
  ["chm:fatalStrike",      [403],      [1],       buff("fatalStrike", 3, 21, { value: 10 })],
  ["bat:massCast",         [],         [1],       buff("massCast", 2, 15)],
  ["pnd:spTransfer",       [443],      [2],       { sp: 45 }],
  ["pnd:comboLink",        [],         [1],       buff("atkUp", 5, 10, { stats: { atk: 12 } })],
  ["bsn:enrage",           [402],      [1],       buff("enrage", 3, 42, { dmg: 16 })],
  ["bsn:overPower",        [],         [1],       buff("overPower", 2, 15, { stats: { atk: 50 } })],
  ["bsn:ironShield",       [433],      [1],       buff("ironShield", 2, 12)],
  ["whl:honor",            [],         [1, 2, 3], buff("honor", 2, 21, { stats: { cha: 20 } })],
  ["whl:bubbleShield",     [403],      [2],       buff("bubbleShield", 3, 21, { bubble: 120 })],
  ["whl:rejuvenate",       [],         [2],       buff("rejuvenate", 2, 31, { regen: { hp: 18, hpPct: 0.8, every: 4, first: 0.5 } })],
  ["whl:revitalize",       [],         [1, 2, 3], buff("rejuvenate", 3, 31, { regen: { hp: 24, hpPct: 1.2 } })],
  ["whl:salvation",        [],         [2, 3],    buff("salvation", 2, 10, { block: true })],
  ["whl:bubbleBurst",      [],         [1, 2, 3], { burstBubble: 1 }],
  ["rab:healingField",     [],         [1, 2],    { heal: 70 }],
])("%s with %j gives to %j", (key, passives, to, payload) => {
  // The list must match in length and order, so an extra receiver fails, while payload fields left
  // out of a row are ignored. For "shp:heal" with two tiers of both passives, 80 grows by 30% to
  // 104, and the hate is 0.15 * 104 * 2 = 31.2, rounded up to 32 and made negative. Times lose
  // their fraction: "bat:massCast" has 9 * 1.75 = 15.75 and gives 15.
  expect(sent(casting(key, passives).log, relays.support)).toMatchObject(to.map((actor) => ({ to: actor, payload })));
});

// biome-ignore format: one cast a line
test.each<[key: string, passives: number[], mark: object]>([
  ["rab:acidicField",   [442], { defDown: 30, time: 3 }],
  ["cat:awareness",     [],    { reveal: true, time: 1 }],
  ["pgn:dispell",       [],    { dispell: 4, time: 1 }],
  ["shp:pacify",        [],    { hateCut: 0.35, of: 2, time: 0.1 }],
  ["shp:purifyingTear", [],    { unhate: true, time: 0.1 }],
  ["whl:honor",         [412], { hate: 605 }],
])("%s with %j marks the monster", (key, passives, payload) => {
  // Unlike the table above, this compares whole payloads, and it demands exactly one mark, on the
  // monster alone.
  expect(sent(casting(key, passives).log, relays.mark)).toEqual([{ to: 50, payload }]);
});

const forEver = Number.POSITIVE_INFINITY;
// biome-ignore format: one cast a line
test.each<[key: string, passives: number[], spec: object]>([
  ["mnk:phoenix",            [],         { model: "Phoenix2", owned: true, mind: true, time: forEver }],
  ["mnk:ja",                 [],         { model: "Ja2", aura: { stats: { tal: 10 } }, burst: 400 }],
  ["mnk:summonGaos",         [],         { model: "Gaos", ahead: 9, owned: true }],
  ["mol:barrelBot",          [423],      { model: "BarrelBot2", keep: 2, skipMoves: ["cannon"] }],
  ["mol:autoGyroGun",        [],         { hp: 100, stats: { atk: 20, agi: 20 }, range: 16, hide: false }],
  ["mol:autoGyroGun",        [403, 362], { hp: 300, stats: { atk: 30, agi: 15, mhp: 300 }, hide: true }],
  ["bat:guardianOfTheNight", [],         { time: 105, guardian: { dmg: 165, lv: 2 } }],
  ["whl:12thKingdomKnight",  [],         { fx: ["whl", "kingdomKnight2"], count: 6, time: 105 }],
])("%s with %j summons", (key, passives, spec) => {
  // One cast must log one summon, also for the barrel bot whose limit is 2. The plain gyro gun has
  // 50 * 2 = 100 hit points; with its passives it has 0.125 * 2 * 60 = 15 in the lesser stats, and
  // 10 * 15 doubled by two hull tiers makes 300.
  expect(casting(key, passives).log.filter(([kind]) => kind === "summon")).toMatchObject([["summon", spec]]);
});

describe("rules that may refuse", () => {
  test.each([
    [250, null, 250],
    [249, true, 749],
  ])("a second wind at %i hit points", (hp, result, after) => {
    // The two rows sit on either side of the limit: 250 is already refused and leaves the hit
    // points alone, while 249 gains 500. A refused cast returns null, not false.
    const cast = casting("wlf:secondWind", [], ({ me }) => me.setHp(hp));
    expect([cast.result, cast.me.hp]).toEqual([result, after]);
  });

  test("a command without a summon fails, and costs what a use would", () => {
    const { result, me } = casting("mnk:unsummon", [404, 414]);
    // The two passives cut the price to floor(21 / 2) = 10 skill points and ceil(0.8 * 7) = 6
    // mana, which leaves 40 of 50 and 94 of 100.
    expect([result, me.sp, me.mp]).toEqual([null, 40, 94]);
  });

  test("a summon's soul is given once, at level 4 at most", () => {
    // The 7 in the model's name lies above the limit, so the expected level of 4 shows the cap at
    // work and not the cast's own level of 2.
    const summon = {
      spec: { owned: true, model: "Phoenix7" },
      nr: -1,
      id: 1,
      yaw: 0,
      pos: new Vector3(),
      hp: 1,
      maxHp: 1,
    };
    // The summon must be among the caster's own before casting makes the first cast, hence the
    // prepare step.
    const { log, cast, pass } = casting("mnk:summonSoul", [], ({ own }) => own.push(summon));
    // This is the second cast with the same summon; the first was made inside casting.
    cast();
    pass(1);
    // The whole log is compared, so the second cast may add the message and nothing else. The log
    // was last emptied before the first cast, so it covers both.
    expect(log).toEqual([
      [relays.support, { to: 2, payload: buff("phoenixSoul", 4, 240, { stats: { atk: 40 } }) }],
      ["say", "SummonSoul has already been used"],
    ]);
  });

  test("a nova spends what the vortex has gathered, and the vortex", () => {
    const { cast, log } = casting("pgn:manaVortex");
    // The casts run from left to right, and the second nova meets what the first has left. No time
    // passes between them, so the refusal cannot come from a vortex that ran out by itself.
    expect([cast("novaFlare"), cast("novaFlare")]).toEqual([true, null]);
    expect(log.filter(([kind]) => kind === "hurt").map(([, , damage]) => damage)).toEqual([36, 208]);
  });

  test("a call to arms lands two metres short of the weakest ally", () => {
    const vitals = { hp: 5, maxHp: 9, mp: 0, maxMp: 0, sp: 0, ko: 0, mko: 0, at: 0 };
    // The new ally has 5 of 9 hit points and stands at -20, away from the two that casting places,
    // so the landing spot shows which ally was chosen.
    const { player } = casting("whl:callToArm", [], ({ addMate }) => addMate(4, -20, { vitals }));
    // He comes from the origin and stops two metres before the ally: -20 + 2 = -18.
    expect([player.pos.x, player.yaw]).toEqual([-18, -Math.PI / 2]);
  });
});

test("a heal splashes round its target, and a free cast gives the mana first", () => {
  const { log, me } = casting("shp:heal", [402, 131, 431]);
  // The target comes first with the full 80, then the caster and the other ally with 40% of it, 32
  // each.
  expect(sent(log, relays.support)).toMatchObject(
    [2, 1, 3].map((to) => ({ to, payload: { heal: to === 2 ? 80 : 32 } })),
  );
  // The returned mana is floor(1.25 * 7) = 8 on top of 100. The effect being the first entry shows
  // that the roll comes before any heal is sent.
  expect([me.mp, log[0]]).toEqual([108, ["fx", "returnCast"]]);
});

test("the bison's second shield makes a perfect one", () => {
  // The first shield must still be running when the second is cast, since shieldUpgrade asks for
  // the time left on the other one.
  const { cast, names } = casting("bsn:diamondShield");
  cast("ironShield");
  // A single name means that the better shield has replaced the first one and the plain second one
  // never appears. The 2 at its end is the level.
  expect(names()).toEqual(["perfectShield2"]);
});

test("giving waits for the skill's moment, and takes its numbers from the skill's data", () => {
  const { buffs, names, pass } = buffKit();
  // Only 10.5 and 8 count as numbers here: "Lv.2" and the quoted 'Moon 3' are removed first, and
  // the minus sign is not part of the matched number.
  const skill = { code: "wlf_1", anim: "lunarEclipse", des_en: "Lv.2 'Moon 3' gives -10.5% for 8 s" };
  buffs.cast(skill, [{ status: "lunarEclipse", time: ["*", 2, "sLv"] }], { sLv: 3 }, null, { delay: 0.4 });
  // Nothing may be given before the delay is over.
  expect(names()).toEqual([]);
  pass(0.4);
  // The time comes from the formula in the status list, 2 * 3 = 6, and not from the 8 seconds in
  // the text. The speed is the text's first number.
  expect(buffs.find("lunarEclipse")).toMatchObject({ lv: 3, time: 6, speed: 10.5 });
  expect(descriptionNumbers(skill.des_en)).toEqual([10.5, 8]);
});

test("sapped mana is counted in single precision", () => {
  // In double precision 0.07 * 100 is slightly above 7, so 14 minus it would be cut down to 6.
  // Rounded to single precision the product is exactly 7, and 7 is left.
  expect(mpSapAmount(14, 100, 0.07)).toBe(7);
});
