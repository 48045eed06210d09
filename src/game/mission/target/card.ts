// What the HUD's card shows of the target.
import { Vector3 } from "three";
import {
  type Body,
  isMonster,
  isSelfTarget,
  type Mate,
  type MonsterRecord,
  type PlayerVitals,
  type SelfTarget,
} from "../../../combat/bodies";
import { usualGauge } from "../../../combat/monsters/record";
import type { MonsterWorld } from "../../../combat/monsters/types";
import { pageSeconds } from "../../../core/clock";
import type { HudStatus, HudTarget } from "../../../ui/hud/hud-records";
import { monsterDisplayName } from "../../../world/labels/monster-names";
import { raceCode } from "../../rules/characters/races";
import type { FormView } from "../hero/types";
import type { FoesView, SidesView } from "../views";

/** Of a hero whose model isn't there. */
export const usualHeight = 1.6;

export interface CardOptions {
  readonly player: { readonly pos: Readonly<Vector3> };
  readonly form: Pick<FormView, "character" | "race" | "avatar">;
  readonly me: PlayerVitals;
  readonly sides: Pick<SidesView, "isAlly">;
  readonly foes: Pick<FoesView, "gapToPlayer">;
  monsters(): Pick<MonsterWorld, "brains"> | null;
  ownStatuses(): readonly HudStatus[];
  /** Those that the player has put on it. */
  statusesOn(monster: MonsterRecord): readonly HudStatus[];
}

/** Another player's statuses that still last. */
export function heardStatuses({ statuses = [] }: Mate): HudStatus[] {
  const now = pageSeconds();
  return statuses
    .filter(({ until }) => until > now)
    .map(({ name, lv, until }) => ({ name, lv, left: until - now }));
}

export function makeTargetCard(options: CardOptions): (target: Body) => HudTarget {
  const { player, form, me, sides, foes } = options;
  const ring = new Vector3();
  const middleOf =
    ({ pos }: Body, height: number) =>
    (): Vector3 =>
      ring.copy(pos).setY(pos.y + height / 2);

  function ownCard(self: SelfTarget): HudTarget {
    return {
      name: form.character.name,
      lv: form.character.level,
      icon: form.race,
      player: true,
      self: true,
      hp: me.hp,
      maxHp: me.maxHp,
      ko: me.koGauge,
      maxKo: me.mko,
      dist: 0,
      at: middleOf(self, form.avatar.height),
      statuses: options.ownStatuses(),
    };
  }

  function monsterCard(monster: MonsterRecord): HudTarget {
    const part = monster.parts?.length
      ? options.monsters()?.brains.nearestPart(monster, player.pos).part
      : null;
    return {
      name: monsterDisplayName(monster.name),
      lv: monster.stats.lv,
      icon: monster.icon ?? monster.name,
      ally: monster.ally,
      hp: part?.hp ?? monster.hp,
      maxHp: part?.mhp ?? monster.maxHp,
      ko: part?.ko ?? monster.gauge,
      maxKo: part?.mko ?? monster.stats.mko ?? usualGauge,
      dist: foes.gapToPlayer(monster),
      at: middleOf(monster, Math.max(1, (monster.bar?.position.y ?? 1.8) - 0.2)),
      statuses: options.statusesOn(monster),
    };
  }

  function mateCard(mate: Mate): HudTarget {
    const { vitals } = mate;
    const gauge = vitals?.mko ? vitals : undefined;
    return {
      name: mate.name,
      lv: mate.level,
      icon: raceCode(mate.race),
      player: true,
      foe: !sides.isAlly(mate),
      hp: vitals && (mate.ko ? 0 : vitals.hp),
      maxHp: vitals?.maxHp,
      ko: gauge && (mate.ko ? 0 : gauge.ko),
      maxKo: gauge?.mko,
      dist: foes.gapToPlayer(mate),
      at: middleOf(mate, mate.avatar?.height ?? usualHeight),
      statuses: heardStatuses(mate),
    };
  }

  return (target) =>
    isSelfTarget(target) ? ownCard(target) : isMonster(target) ? monsterCard(target) : mateCard(target);
}
