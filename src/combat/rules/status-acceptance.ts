// Whether a body takes a status that is about to land on it, and for how long.
import { type Random, random } from "../../core/random";
import type { RaceCode } from "../../game/rules/characters/races";
import { petCodeLevel, petKind } from "../../game/rules/items/pet-codes";
import { passives as panda } from "../races/panda/passives";
import { passives as wolf } from "../races/wolf/passives";
import { luckAdjustedChance, rollPercent, type WornGear } from "./formulas";
import {
  berserkerRushResists,
  floatResists,
  negativeStatuses,
  positiveStatuses,
  type StatusName,
  type StatusSet,
  shieldStatuses,
  statusClearSet,
  statusDispelSet,
  statusSet,
  systemStatuses,
  unresistableStatuses,
  wingResists,
} from "./status-sets";

export interface IncomingStatus {
  name: string;
  /** 1 when absent. */
  lv?: number;
  time?: number;
}

/** The word that floats over the body; an empty one refuses in silence. */
type RefusalWord = "" | "IMMUNE" | "RESIST";
export interface Refusal {
  refuse: RefusalWord;
}
export interface Acceptance {
  name: string;
  lv: number;
  time?: number;
}

/** What the rules ask about the receiving body. */
export interface StatusBody {
  /** None for a monster. */
  readonly race?: string | null;
  /** The level of a status that the body has, else 0. */
  lv(name: string): number;
  readonly skills: Pick<ReadonlySet<number>, "has">;
  /** The action that the body is performing, or "none". */
  command(): string;
  /** A chance in per cent with the body's luck. */
  lckAdjust(chance: number): number;
  readonly gear: WornGear;
  readonly dead: boolean;
  /** Seconds left on a named timer. */
  timeout(name: string): number;
  /** Starts a named timer; a scaled one is shortened by the body's agility. */
  setTimeout(name: string, seconds: number, scaled: boolean): void;
  /** Shows that the body guarded itself. */
  safeGuard(): void;
}

// What a body has refuses ---------------------------------------------------------------------------------

type Rows<Value> = readonly (readonly [names: readonly StatusName[], value: Value])[];
const byName = <Value>(rows: Rows<Value>): ReadonlyMap<string, Value> =>
  new Map(rows.flatMap(([names, value]) => names.map((name) => [name, value] as const)));

/** A status is refused while the body has one of those beside it. */
// biome-ignore format: one rule a line
const statusBlockers = byName<readonly StatusName[]>([
  [["darkEdge", "lunarEclipse", "holySword", "holyArmor"], ["holyWolf"]],
  [["enrage", "enlarge"],                                  ["titanForm"]],
  [["ironShield", "diamondShield"],                        ["perfectShield", "perfectArmor"]],
  [["perfectShield"],                                      ["perfectArmor"]],
  [["blend"],                                              ["cosmicRift", "cosmicFriday"]],
  [["paralysis"],                                          ["sleep", "snowMan", "snowBall", "petrify", "nightmare"]],
  [["poison"],                                             ["venomShock"]],
  [["invisible"],                                          ["fireAvatar", "earthForm", "cosmicRift", "cosmicFriday"]],
  [["rust"],                                               ["rustyDecay"]],
  [["petrify"],                                            ["earthForm"]],
  [["burn"],                                               ["fireAvatar"]],
  [["sleep"],                                              ["awake", "tent", "snowMan", "snowBall", "petrify", "nightmare"]],
  [["feather", "float"],                                   ["wing"]],
  [["ice", "frost"],                                       ["snowMan", "snowBall"]],
  [["snowMan", "snowBall"],                                ["petrify", "fireAvatar"]],
  [["cosmicRift"],                                         ["cosmicFriday"]],
  [["cosmicFriday"],                                       ["cosmicRift"]],
  [["charm"],                                              ["mindControl", "nightmare", "snowMan", "snowBall"]],
  [["mindControl"],                                        ["petrify", "snowMan", "snowBall", "mindControl", "nightmare"]],
  [["nightmare"],                                          ["snowMan", "snowBall", "petrify", "nightmare"]],
  [["coma"],                                               ["coma"]],
  [["inferno", "ignite", "doom"],                          ["inferno"]],
]);

/** The only race that may receive each of these. */
// biome-ignore format: one race a line
const raceOnlyBuffs = byName<RaceCode>([
  [["darkEdge", "lunarEclipse", "holySword", "holyArmor", "holyWolf"], "wlf"],
  [["holdCharge", "overPower", "ironShield", "diamondShield", "perfectShield", "titanForm", "perfectArmor"], "bsn"],
  [["delayQi", "ashura"], "pnd"],
  [["shield", "noShield", "kingdomKnight", "gobbleUp", "lastHope"], "whl"],
  [["blend", "fatalStrike", "tent"], "chm"],
  [["rapidTrance"], "rab"],
  [["synchroMole"], "mol"],
  [["instantCast", "runicFlame", "runicSand", "fireKeep", "fireAvatar", "earthForm"], "mnk"],
  [["multiCast", "focusIntellect"], "pgn"],
  [["massCast", "guardianOfTheNight"], "bat"],
]);

const alwaysLanding: StatusSet = statusSet("immunity", "remedy", "death");

function bodyRefuses(name: string, lv: number, body: StatusBody, source: Random): RefusalWord | null {
  const race = raceOnlyBuffs.get(name);
  if (race && race !== body.race) return "";
  if (statusBlockers.get(name)?.some((blocker) => body.lv(blocker) > 0)) return "";
  if (name === "livingDead") return "";
  if (body.lv("nemesisLarva") > 0) return "IMMUNE";

  /** The body has the status, and its level, times or plus something, reaches the new one's. */
  const guards = (status: StatusName, times = 1, plus = 0): boolean => {
    const own = body.lv(status);
    return own > 0 && times * own + plus >= lv;
  };
  const bad = negativeStatuses.has(name);
  const cleared = statusClearSet.has(name);
  const dispelled = statusDispelSet.has(name);
  if (!alwaysLanding.has(name) && !systemStatuses.has(name) && guards("immunity")) return "IMMUNE";
  if (name !== "dissolute") {
    if (dispelled && guards("dispell")) return "RESIST";
    if (cleared && bad && guards("clear")) return "RESIST";
    if ((cleared || dispelled) && bad && guards("cleanse")) return "RESIST";
  }
  if (shieldStatuses.has(name) && guards("pillage")) return "RESIST";
  if (positiveStatuses.has(name) && !unresistableStatuses.has(name) && guards("dissolute", 1, 2))
    return "RESIST";
  if (floatResists.has(name) && guards("float", 2)) return "RESIST";
  if (wingResists.has(name) && guards("wing", 2))
    return rollPercent(body.lckAdjust(30), source) ? "RESIST" : "";
  if (berserkerRushResists.has(name) && guards("berserkerRush")) return "RESIST";
  return null;
}

// What a race has learnt ----------------------------------------------------------------------------------

/** Wolves keep good statuses longer and bad ones shorter. Whole seconds stay whole. */
function wolfTime(name: string, time: number, { skills }: StatusBody): number {
  let result = time;
  const [long, longest] = wolf.longBlessing;
  if (positiveStatuses.has(name) && (skills.has(longest) || skills.has(long))) {
    const longer = result * (skills.has(longest) ? 1.5 : 1.3);
    result = Number.isInteger(result) ? Math.floor(longer) : longer;
  }
  if (negativeStatuses.has(name) && skills.has(wolf.ironWill)) {
    const shorter = result * 0.75;
    result = Number.isInteger(result) ? Math.ceil(shorter) : shorter;
  }
  return result;
}

const guardTimer = "safeGuard";
const guardSeconds = 180;

function pandaRefuses(name: string, body: StatusBody, source: Random): RefusalWord | null {
  if (body.command() === "rollAround") return "IMMUNE";
  if (!negativeStatuses.has(name)) return null;
  if (body.skills.has(panda.safeGuard) && body.timeout(guardTimer) <= 0) {
    body.setTimeout(guardTimer, guardSeconds, true);
    body.safeGuard();
    return "";
  }
  const level = panda.steadyMind.findLastIndex((id) => body.skills.has(id)) + 1;
  if (level === 0 || unresistableStatuses.has(name)) return null;
  return rollPercent(body.lckAdjust(4 * level + 4), source) ? "RESIST" : null;
}

// What gear and pets keep off -----------------------------------------------------------------------------

type GearResist = readonly [
  statuses: StatusSet,
  piece: "accessory" | "trinket",
  /** One of these must be worn. */
  codes: readonly string[],
  /** In per cent. */
  chance: number,
];

// biome-ignore format: one rule a line
const gearStatusResists: readonly GearResist[] = [
  [statusSet("ice"),                           "accessory", ["c_all21", "c_all22"], 12],
  [statusSet("snowMan"),                       "accessory", ["c_all29"],            12],
  [statusSet("sleep"),                         "accessory", ["c_mal37", "c_fem37"], 12],
  [statusSet("corruption"),                    "accessory", ["c_all27"],             6],
  [statusSet("corruption"),                    "accessory", ["c_all28"],            12],
  [statusSet("disarm"),                        "accessory", ["c_all16"],            12],
  [statusSet("bleed"),                         "accessory", ["c_all26"],            12],
  [statusSet("poison", "plague"),              "trinket",   ["t_mal46", "t_fem46"], 24],
  [statusSet("mpSap", "mpDrain", "manaBurn"),  "trinket",   ["t_mal56", "t_fem56"], 24],
  [statusSet("hpSap", "hpDrain"),              "trinket",   ["t_mal66", "t_fem66"], 24],
];

/** The number that an item's code ends in, or 0. */
const codeNumber = (code: string | null | undefined): number => Number(code?.match(/\d+$/)?.[0] ?? 0);

/** The chance in per cent that worn pieces of certain series keep any bad status off. */
function gearGuard({ weapon, armor, accessory }: WornGear): number {
  const isGuarding = (code: string | null | undefined): boolean => [47, 48].includes(codeNumber(code));
  return (
    (isGuarding(weapon) ? 6 : 0) +
    (isGuarding(armor) ? 6 : 0) +
    (isGuarding(accessory) ? 4 : 0) +
    (codeNumber(accessory) === 19 ? 3 : 0)
  );
}

function gearRefuses(name: string, body: StatusBody, source: Random): RefusalWord | null {
  const resists = (chance: number): boolean => rollPercent(body.lckAdjust(chance), source);
  const guard = gearGuard(body.gear);
  const concerned =
    negativeStatuses.has(name) && !unresistableStatuses.has(name) && !systemStatuses.has(name);
  if (guard > 0 && concerned && resists(guard)) return "RESIST";
  for (const [statuses, piece, codes, chance] of gearStatusResists) {
    const worn = body.gear[piece];
    if (worn && statuses.has(name) && codes.includes(worn) && resists(chance)) return "RESIST";
  }
  return null;
}

/** Which kind of pet may keep a status off its owner, and the chance in per cent without the pet's level. */
// biome-ignore format: one status a line
const petStatusProcs = byName<readonly [kind: string, chance: number]>([
  [["sleep"],      ["p_lcr", 3]],
  [["maim"],       ["p_lmp", 3]],
  [["ice"],        ["p_lpp", 3]],
  [["poison"],     ["p_lct", 3]],
  [["burn"],       ["p_lcc", 3]],
  [["curse"],      ["p_lpk", 3]],
  [["cut"],        ["p_lml", 3]],
  [["lightBind"],  ["p_ldc", 5]],
  [["paralysis"],  ["p_ldm", 5]],
  [["petrify"],    ["p_ldp", 5]],
  [["groundLock"], ["p_ldt", 5]],
  [["provoke"],    ["p_ldn", 5]],
  [["nightmare"],  ["p_ldk", 5]],
]);

export function petResists(
  pet: string | null | undefined,
  name: string,
  luck: number,
  source: Random = random,
): boolean {
  const [kind, chance] = petStatusProcs.get(name) ?? [null, 0];
  return (
    kind !== null &&
    petKind(pet) === kind &&
    source() * 100 < luckAdjustedChance(chance + petCodeLevel(pet), luck)
  );
}

// ---------------------------------------------------------------------------------------------------------

/** The status as the body takes it, or why it refuses it. */
export function acceptStatus(
  { name, lv = 1, time }: IncomingStatus,
  body: StatusBody,
  source: Random = random,
): Acceptance | Refusal {
  const refuse =
    bodyRefuses(name, lv, body, source) ??
    (body.race === "pnd" ? pandaRefuses(name, body, source) : null) ??
    gearRefuses(name, body, source) ??
    (body.dead && name !== "revive" && name !== "blackServant" ? "" : null);
  if (refuse !== null) return { refuse };
  if (time === undefined) return { name, lv };
  if (!(time > 0)) return { refuse: "" };
  return { name, lv, time: body.race === "wlf" ? wolfTime(name, time, body) : time };
}
