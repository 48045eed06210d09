// What statuses do as time passes: regeneration, damage over time, and what the end of one brings.
import { pageSeconds } from "../../core/clock";
import { bodySizeOf } from "../rules/body-sizes";
import { reduceByDefence } from "../rules/formulas";
import type { Regeneration } from "../rules/status-record";
import { nextTickTime, stepStatusTicks } from "../rules/tick-grid";
import { tickDamage, tickRowOf } from "../rules/tick-rows";
import { raised } from "../space/directions";
import type { BuffCore } from "./core";
import { burstBubble } from "./incoming";
import { levelOf } from "./list";
import { restoreFrom } from "./sending";
import type { BuffRecord } from "./types";

function tickUpTo(core: BuffCore, status: BuffRecord, time: number): void {
  const { dot } = status;
  if (!dot) return;
  status.call ??= nextTickTime(pageSeconds());
  const row = tickRowOf(dot.ticks, levelOf(status));
  if (!row?.every) return;
  const { me, random } = core;
  stepStatusTicks(status, Math.min(time, status.until), row.every, row.k ?? 0, () => {
    if (me.ko || me.hp <= 0 || (status.whileRunning && !core.player.moving)) return;
    const { cha, def, lck } = core.stats();
    const damage = tickDamage(row, { sLv: levelOf(status), value: dot.value, cha }, random);
    me.damage(row.def ? reduceByDefence(damage, def, lck, random) : damage);
  });
}

export function runOut(core: BuffCore, status: BuffRecord): void {
  tickUpTo(core, status, status.until);
  if ((status.bubble ?? 0) > 0 && !status.popped) burstBubble(core, status, 0.5, 8);
  status.onEnd?.();
  if (!status.burstAtEnd) return;
  const sLv = levelOf(status);
  const rows = status.dot?.ticks ?? [];
  const row = rows.find(({ lv }) => lv === sLv) ?? rows.at(0);
  core.me.damage(tickDamage(row, { sLv, value: status.dot?.value }, core.random));
}

function regenerate(
  core: BuffCore,
  { hp = 0, hpPct = 0, mp, sp, fx }: Regeneration,
  source: number | null,
): void {
  const { me } = core;
  // Only what can be seen draws hate to its giver.
  restoreFrom(core, fx ? source : null, () => {
    const gain = hp + Math.floor((me.maxHp * hpPct) / 100);
    if (gain !== 0) me.setHp(Math.max(1, me.hp + gain));
    if (sp) me.setSp(me.sp + sp);
    if (mp) me.setMp(me.mp + mp);
  });
  if (fx) void core.effects?.spawn(...fx, raised(core.player.pos, bodySizeOf(core.getRace())?.centre ?? 1));
}

export function tickStatuses(core: BuffCore, now: number): void {
  const live = core.list.live();
  for (let i = 0; i < live.length; i += 1) {
    const status = live[i];
    if (!status.regen || now < status.next || core.me.ko || core.out.noRegen()) continue;
    status.next = now + (status.regen.every ?? 1);
    regenerate(core, status.regen, status.src);
  }
  for (let i = 0; i < live.length; i += 1)
    if (live[i].dot && (live[i].call ?? now) <= now) tickUpTo(core, live[i], now);
}
