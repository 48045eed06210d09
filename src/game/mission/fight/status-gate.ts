// Whether a monster takes a status from the local player: the monster as the rules of statuses see it.
import type { Vector3 } from "three";
import type { MonsterRecord } from "../../../combat/bodies";
import { lasts } from "../../../combat/monsters/record";
import type { MonsterWorld } from "../../../combat/monsters/types";
import { luckAdjustedChance } from "../../../combat/rules/formulas";
import { immunitiesOf, type MonsterBody } from "../../../combat/rules/monster-immunities";
import { pageSeconds } from "../../../core/clock";
import { numberOr } from "../../../core/read";

/** The level of a status that the monster has by itself, or that its marks tell. */
function ownLevel({ selfStatus, fx }: MonsterRecord, name: string): number {
  const now = pageSeconds();
  const own = selfStatus.get(name);
  return Math.max(
    own && own.until > now ? own.lv : 0,
    name === "sleep" && lasts(fx.sleepUntil, now) ? (fx.sleepLv ?? 1) : 0,
    name === "awake" && lasts(fx.awakeUntil, now) ? 1 : 0,
    fx.shell?.kind === name && fx.shell.until > now ? fx.shell.lv : 0,
  );
}

/** `from` is where the player stands, which decides the part that he reaches; `levelOf` knows what he has put on it. */
export function statusTargetOf(
  monsters: MonsterWorld,
  monster: MonsterRecord,
  from: Readonly<Vector3>,
  levelOf: (name: string) => number,
): MonsterBody {
  const { brains } = monsters;
  const { refuse, robot } = monsters.prefabOf(monster);
  const child = (brains.partAt(monster, from) ?? -1) >= 0;
  const cls = monster.moveCls ?? monster.cls ?? monster.name;
  const rangerBugType = numberOr(brains.fieldsOf(monster.name, cls)["rangerBugType"]);
  return {
    refuse: child ? null : refuse,
    child,
    robot,
    immune: immunitiesOf(cls, { rangerBugType }),
    h: {
      lv: (name) => Math.max(levelOf(name), ownLevel(monster, name)),
      skills: new Set(),
      gear: {},
      dead: monster.dead,
      lckAdjust: (chance) => luckAdjustedChance(chance, monster.stats.lck),
      command: () => monster.act?.name ?? "none",
      timeout: () => 0,
      setTimeout() {},
      safeGuard() {},
    },
  };
}
