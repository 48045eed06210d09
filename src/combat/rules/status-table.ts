// What each status changes on the body that has it, by level, value and time. Those that foes and monsters put on the
// player are in `bad-statuses`.
import { eachStat, StatKeys } from "../../game/rules/characters/characters";
import type { StatusModifiers } from "./status-record";
import type { StatusName } from "./status-sets";

type StatusRule = (lv: number, value: number, time?: number) => StatusModifiers;

/** The times are counted back from the end, which is the last one. */
const illuminate: StatusRule = (lv, _, time = 0) => ({
  regen: { hp: 4 * lv, mp: lv, sp: lv, every: 3, first: time % 3, fx: ["shp", "illuminate_hit"] },
});

// biome-ignore format: one status a line
const rules: Partial<Record<StatusName, StatusRule>> = {
  enrage:        (lv) =>        ({ dmg: 4 + 4 * lv, range: 10, force: 10 }),
  berserkerRush: () =>          ({ speed: 10 }),
  furyTrance:    (lv) =>        ({ stats: { atk: 20 * lv } }),
  overPower:     (_, value) =>  ({ stats: { atk: value } }),
  titanForm:     (lv) =>        ({ stats: { def: 30 * lv + 20, vit: 30 * lv + 20 }, range: 30 * lv, weight: 15 * lv }),
  overLord:      (_, value) =>  ({ stats: { def: value } }),
  ashura:        (lv) =>        ({ regen: { sp: 5 * lv, every: 0.5 } }),
  drunken:       () =>          ({ dmg: -10 }),
  comboPlus:     (_, value) =>  ({ stats: { atk: value } }),
  hardenSkin:    (_, value) =>  ({ stats: { def: value } }),
  lastHope:      (lv) =>        ({ stats: { atk: 15 * lv, def: 15 * lv } }),
  noShield:      (_, value) =>  ({ stats: { def: -value } }),
  gobble:        (_, value) =>  ({ weight: value }),
  fortune:       (lv) =>        ({ stats: { lck: 10 * lv } }),
  noDamage:      () =>          ({ block: true }),
  bless:         (lv) =>        ({ stats: eachStat(() => 4 * lv + 4), say: "You have been bless" }),
  feather:       (lv) =>        ({ weight: -5 * lv, run: 0.25 * lv }),
  wing:          (lv) =>        ({ weight: -5 * lv, run: 0.25 * lv + 0.25 }),
  worldEncarta:  (_, value) =>  ({ stats: { def: Math.floor(0.2 * value) } }),
  repel:         (lv) =>        ({ flat: 50 * lv }),
  reverse:       (lv) =>        ({ reverseHeal: lv }),
  sanctuary:     () =>          ({ halve: true }),
  sealOfAttack:  () =>          ({ dmg: 10 }),
  sealOfDefense: () =>          ({ reduce: 10 }),
  sealOfEarth:   () =>          ({ dmg: 5, reduce: 15 }),
  sealOfHeaven:  () =>          ({ dmg: 15, reduce: 5 }),
  illuminate,
  hide:          () =>          ({ hide: true, evade: true }),
  boost:         (lv) =>        ({ stats: { vit: 10 * lv } }),
  heat:          (lv) =>        ({ stats: { tal: 10 * lv } }),
  autoLife:      (lv) =>        ({ autoLife: 1 + 100 * lv }),
  reduce:        (lv) =>        ({ dmg: 5 * lv, hitMul: 0.05 * lv, range: -10 * lv }),
  enlarge:       (lv) =>        ({ dmg: -5 * lv, hitMul: -0.05 * lv, range: 10 * lv }),
  miracleDrop:   (lv) =>        ({ dmg: 10 * lv + 10, hitMul: 0.1 * lv + 0.1 }),
  invisible:     () =>          ({ hide: true }),
  cosmicRift:    () =>          ({ block: true, noAttack: true }),
  cosmicFriday:  () =>          ({ block: true, noAttack: true }),
};

const statChanges = StatKeys.flatMap((key): [string, StatusRule][] => [
  [`${key}Up`, (_, value) => ({ stats: { [key]: value } })],
  [`${key}Down`, (_, value) => ({ stats: { [key]: -value } })],
]);

/** By status name. A status without a rule here changes nothing by itself. */
export const statusModifiers: ReadonlyMap<string, StatusRule> = new Map([
  ...Object.entries(rules),
  ...statChanges,
]);
