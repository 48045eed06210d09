// Puts bad statuses on the player, and takes his good ones off for those that do so.

import { pageSeconds } from "../../core/clock";
import { clamp } from "../../core/numbers";
import { numberOr } from "../../core/read";
import { translate } from "../../core/text";
import { type Afflicted, debuffEffect, type StripKind } from "../rules/bad-statuses";
import { reduceByDefence } from "../rules/formulas";
import { petResists } from "../rules/status-acceptance";
import {
  positiveStatuses,
  shieldStatuses,
  statusClearSet,
  statusDispelSet,
  statusSet,
} from "../rules/status-sets";
import { nextTickTime } from "../rules/tick-grid";
import { accept, buffExclusions, putOn } from "./adding";
import type { BuffCore } from "./core";
import { incoming } from "./incoming";
import { levelOf } from "./list";
import type { Affliction } from "./payloads";
import type { BuffRecord } from "./types";

const isMagic = ({ absorb, bubble }: BuffRecord): unknown => absorb || bubble;
const isShield = (status: BuffRecord): unknown =>
  isMagic(status) ||
  status.reflect ||
  status.reverse ||
  status.block ||
  status.blockWithin ||
  status.blockBeyond ||
  shieldStatuses.has(status.name);

// biome-ignore format: one kind a line
const stripTests: Readonly<Record<StripKind, (status: BuffRecord, upTo: number) => unknown>> = {
  all:      () => true,
  dispell:  (status, upTo) => statusDispelSet.has(status.name) && levelOf(status) <= upTo,
  buffs:    (status) => !status.bad,
  shield:   (status) => !status.bad && isShield(status),
  magic:    (status) => !status.bad && isMagic(status),
  physical: (status, upTo) =>
    !status.bad && statusClearSet.has(status.name) && positiveStatuses.has(status.name) && levelOf(status) <= upTo,
};

export function strip({ list }: BuffCore, kind: StripKind, upTo = 0): void {
  list.drop((status) => stripTests[kind](status, upTo));
}

const afflicted = (core: BuffCore): Afflicted => ({
  stats: core.stats,
  me: core.me,
  ticks: core.statusTicks(),
  has: (name) => core.list.find(name) !== null,
  strip: (kind, level) => strip(core, kind, level),
  unbuff: (name) => core.list.unbuff(name),
  pillaged: core.onPillaged,
  say: core.gameMessage,
});

/** The less mana is left, the more it hurts. */
function burnMana(core: BuffCore, amount: number): void {
  const { me } = core;
  me.setMp(me.mp - Math.max(0, Math.floor(amount)));
  const missing = me.maxMp > 0 ? clamp(Math.floor(((me.maxMp - me.mp) * 100) / me.maxMp), 0, 100) : 100;
  const { def, lck } = core.stats();
  const damage = incoming(core, reduceByDefence(missing, def, lck, core.random), null, { flat: false });
  if (damage > 0) me.damage(damage);
}

/** Two givers do not raise the level of these. */
const drains = statusSet("hpDrain", "mpDrain", "spDrain");

function afflictOne(core: BuffCore, [name, level, time, value]: Affliction, source: number | null): void {
  const { list } = core;
  if (name === "awareness") {
    list.drop((status) => buffExclusions.get(name)?.includes(status.name));
    return;
  }
  const accepted = accept(core, { name, lv: level ?? 1, time: time ?? undefined });
  if (!accepted) return;
  if (name === "manaBurn") {
    burnMana(core, numberOr(value));
    return;
  }
  if (name === "snowBall") list.unbuff("snowMan");
  const old = list.find(name);
  const stacks = old && levelOf(old) === accepted.lv && old.src !== source && !drains.has(name);
  if (petResists(core.petCode(), name, core.stats().lck, core.random)) {
    core.showDamage(core.player.pos, "RESIST");
    core.systemLine(translate("สัตว์เลี้ยงป้องกัน {name}", { name }));
    return;
  }
  const status = debuffEffect(name, accepted.lv + (stacks ? 1 : 0), accepted.time, value, afflicted(core));
  const record = status && putOn(core, status, source);
  if (!record) return;
  record.onStart?.();
  if (record.dot) record.call = nextTickTime(pageSeconds());
}

export function afflict(
  core: BuffCore,
  afflictions: readonly Affliction[],
  source: number | null = null,
): void {
  for (const affliction of afflictions) {
    if (core.me.ko) return;
    afflictOne(core, affliction, source);
  }
}
