// Whether a monster takes a status: what its kind and its class ignore comes before the rules for all bodies.
import { type Random, random } from "../../core/random";
import {
  type Acceptance,
  acceptStatus,
  type IncomingStatus,
  type Refusal,
  type StatusBody,
} from "./status-acceptance";
import { type StatusName, type StatusSet, statusSet } from "./status-sets";

/** What the rules ask about a monster. */
export interface MonsterBody {
  /** What the monster's data refuses; absent when the status lands on a part. */
  readonly refuse?: ReadonlySet<string> | null;
  /** The status lands on a part of a monster of several. */
  readonly child?: boolean;
  readonly robot?: boolean;
  /** From immunitiesOf. */
  readonly immune?: StatusSet | null;
  readonly h: StatusBody;
}

// biome-ignore format: beside the lists below
const childImmunities = statusSet(
  "artCancel", "paralysis", "swallow", "drunk", "frost", "needlePrison", "invisible", "sticky", "petrify",
  "snowMan", "snowBall", "sleep", "charm", "mindControl", "nemesisLarva", "coma",
);

// biome-ignore format: beside the list above
const robotImmunities = statusSet(
  "paralysis", "immunity", "poison", "boost", "heat", "autoLife", "sleep", "charm", "mindControl",
  "nightmare", "plague",
);

// biome-ignore format: beside the lists below
const control: readonly StatusName[] = [
  "artCancel", "swallow", "paralysis", "needlePrison", "invisible", "petrify", "snowMan", "snowBall", "sleep",
  "charm", "mindControl",
];
const ice: readonly StatusName[] = ["ice", "frost", "snowMan", "snowBall"];

// biome-ignore format: one rule for each group of classes
const classRules: readonly (readonly [classes: readonly string[], statuses: readonly StatusName[]])[] = [
  [["AncientBug", "MokBug", "ReefBug", "EarthAvatar", "FakeShadowGod", "ShadowGod"], [...control, "coma"]],
  [["NemesisBug", "NemesisBug2"], [...control, "nemesisLarva", "coma"]],
  [["DarkFalcon"], [...control, "nightmare"]],
  [["GoldenKingBug"], ["artCancel", "swallow", "sleep", "charm", "mindControl", "coma"]],
  [["KingRodinia"], [
    "swallow", "paralysis", "needlePrison", "invisible", "petrify", "snowMan", "snowBall", "charm", "mindControl",
    "coma",
  ]],
  [["Mhaou"], [
    "sticky", "swallow", "paralysis", "needlePrison", "invisible", "petrify", "snowMan", "snowBall", "charm",
    "mindControl", "coma",
  ]],
  [["Menalisa"], ["sticky", "petrify", "charm", "mindControl", "coma"]],
  [["SilverBug", "SilverQueenBug"], [...ice, "petrify", "lightBind", "sleep"]],
  [["IceDemon", "IceGuardian", "IceGod", "SnowMupo"], ice],
  [["XunWu"], ["burn", ...ice]],
  [["FirstWhale"], ["needlePrison", "sticky", "groundLock", "ice", "frost", "lightBind"]],
  [["RangerRobot", "RangerRobotMount"], [
    "powerBreak", "armorBreak", "burn", "paralysis", "needlePrison", "sticky", "petrify", "groundLock", "ice",
    "frost", "snowMan", "lightBind", "sleep", "blind", "confuse", "mindControl",
  ]],
  [["FoulElement"], ["poison", "acid"]],
  [["FireGod_gm"], ["burn", "ignite", "dissolute", "inferno"]],
  [["WindGod_gm"], ["sleep", "sticky", "acid", "poison", "dissolute", "petrify"]],
  [["Gaos"], ["burn", "ignite", "groundLock", "petrify"]],
  [["Phoenix"], ["burn"]],
  [["Buiten", "Gadina", "Lavu"], ["petrify"]],
  [["Shade1", "Shade2", "Shade3", "Shade4", "Shade5"], ["phantomBane"]],
];

const monsterImmunities: ReadonlyMap<string, StatusSet> = new Map(
  classRules.flatMap(([classes, statuses]) => {
    const immunities = statusSet(...statuses);
    return classes.map((name) => [name, immunities] as const);
  }),
);

/** Ranger bugs come in five types. */
const rangerBugImmunities: readonly StatusSet[] = [
  statusSet("powerBreak", "armorBreak", "burn"),
  statusSet("lightBind", "sleep", "paralysis"),
  statusSet("charm", "confuse", "mindControl"),
  statusSet("ice", "frost", "snowMan"),
  statusSet("needlePrison", "groundLock", "sticky", "petrify"),
];

/** What monsters of a class ignore, or null. */
export function immunitiesOf(
  monsterClass: string,
  fields?: { readonly rangerBugType?: number } | null,
): StatusSet | null {
  if (monsterClass === "RangerBug") return rangerBugImmunities[fields?.rangerBugType ?? 0] ?? null;
  return monsterImmunities.get(monsterClass) ?? null;
}

export function acceptMonsterStatus(
  status: IncomingStatus,
  monster: MonsterBody,
  source: Random = random,
): Acceptance | Refusal {
  const { name } = status;
  if (monster.refuse?.has("status")) return { refuse: "" };
  const isImmune =
    (monster.child && childImmunities.has(name)) ||
    (monster.robot ? robotImmunities.has(name) : name === "rust") ||
    monster.immune?.has(name);
  return isImmune ? { refuse: "IMMUNE" } : acceptStatus(status, monster.h, source);
}
