// What the team panel lists, and what a press on one of its rows does.
import type { Camera } from "three";
import { isMonster, type Mate, type MonsterRecord } from "../../../combat/bodies";
import type { MonsterWorld } from "../../../combat/monsters/types";
import type { HudStatus } from "../../../ui/hud/hud-records";
import type { NearFoe, RosterSource, TeamMate } from "../../../ui/hud/team-panel";
import { monsterDisplayName } from "../../../world/labels/monster-names";
import { raceCode } from "../../rules/characters/races";
import { targetRange } from "../limits";
import type { FoesView, MatesView, Say, SidesView } from "../views";
import { heardStatuses, usualHeight } from "./card";
import { isOnScreen } from "./pick";
import type { Enemy, Targeting } from "./target";

const pickRange = 35;

export interface PanelOptions {
  readonly camera: Camera;
  readonly mates: Pick<MatesView, "all">;
  readonly sides: Pick<SidesView, "isAlly">;
  readonly foes: Pick<FoesView, "gapToPlayer">;
  readonly target: Pick<Targeting, "current" | "enemies" | "setTarget">;
  readonly say: Say;
  monsters(): Pick<MonsterWorld, "byActor"> | null;
  statusesOn(monster: MonsterRecord): readonly HudStatus[];
  inspect(actor: number): void;
}

function mateRow(mate: Mate): TeamMate {
  const { vitals, ko: dead = false } = mate;
  return {
    key: mate.actor,
    name: mate.name,
    lv: mate.level,
    race: raceCode(mate.race),
    skin: mate.avatar?.skin ?? 100,
    hp: vitals && (dead ? 0 : vitals.hp),
    mhp: vitals?.maxHp ?? 0,
    mp: vitals?.mp,
    mmp: vitals?.maxMp,
    sp: vitals?.sp,
    ko: dead ? 0 : vitals?.ko,
    mko: vitals?.mko ?? 0,
    dead,
    statuses: heardStatuses(mate),
    ref: mate,
  };
}

export function teamPanelFeed(options: PanelOptions): RosterSource {
  const { camera, mates, sides, foes, target, say } = options;
  const known = (ref: unknown): Mate | undefined => mates.all.find((mate) => mate === ref);
  const isSeen = (body: Enemy): boolean =>
    isOnScreen(camera, body.pos, isMonster(body) ? 1 : (body.avatar?.height ?? usualHeight) / 2);

  function foeRow(foe: Enemy): NearFoe {
    const row = { locked: target.current === foe, ref: foe };
    if (isMonster(foe)) {
      const { nr, name, stats, icon = name, hp, maxHp: mhp } = foe;
      const statuses = options.statusesOn(foe);
      return { ...row, key: `n${nr}`, name: monsterDisplayName(name), lv: stats.lv, icon, hp, mhp, statuses };
    }
    const { actor, name, level: lv, race, vitals } = foe;
    const life = { hp: vitals?.hp ?? 1, mhp: vitals?.maxHp ?? 1, statuses: heardStatuses(foe) };
    return { ...row, ...life, key: `p${actor}`, name, lv, icon: raceCode(race), player: true };
  }

  return {
    mates: () =>
      mates.all
        .filter((mate) => mate.avatar && !mate.gmHidden && !mate.benched && sides.isAlly(mate))
        .map(mateRow),
    foes: () => target.enemies(targetRange).filter(isSeen).map(foeRow),
    pick(ref) {
      const mate = known(ref);
      if (!mate) return;
      if (!isSeen(mate)) say("Target is off screen");
      else if (foes.gapToPlayer(mate) >= pickRange) say("Target is too far");
      else target.setTarget(mate);
    },
    pickFoe(ref) {
      const monsters = [...(options.monsters()?.byActor.values() ?? [])];
      const foe = known(ref) ?? monsters.find((monster) => monster === ref && !monster.dead);
      if (foe) target.setTarget(foe);
    },
    inspect(ref) {
      const mate = known(ref);
      if (mate) options.inspect(mate.actor);
    },
  };
}
