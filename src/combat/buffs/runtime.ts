// The local player's combat state in one mission: puts its parts together and runs their frame.

import { pageSeconds } from "../../core/clock";
import { random as pageRandom } from "../../core/random";
import { eachStat, type Stats } from "../../game/rules/characters/characters";
import { markEvent, supportEvent } from "../relay/support";
import { cast } from "../support/cast";
import { addStatus } from "./adding";
import { afflict } from "./afflict";
import type { BuffCore } from "./core";
import { Fields } from "./fields";
import { overhear } from "./hidden-mates";
import { autoLife, incoming } from "./incoming";
import { levelOf, StatusList } from "./list";
import { Marks } from "./marks";
import { addStats, composeStats, createOutgoing } from "./outgoing";
import { receive } from "./receive";
import { loadBuffs, saveBuffs } from "./saving";
import { Seals } from "./seals";
import { giveAllies, giveTo, mark } from "./sending";
import { runOut, tickStatuses } from "./ticking";
import type { BuffRecord, BuffRow, BuffRuntime, BuffRuntimeOptions, BuffState } from "./types";

function rowOf(status: BuffRecord, now: number): BuffRow {
  const { name, until, left, side } = status;
  const row = {
    name,
    lv: levelOf(status),
    left: Math.max(0, until - now),
    shield: Math.max(0, Math.round(left)),
  };
  return side ? { ...row, side } : row;
}

function stateOf({ summons, seals, fields }: BuffCore): BuffState {
  const now = pageSeconds();
  return {
    summons: summons().all.map(({ spec: { name = "", model = null, owned = false }, hp, pos }) => ({
      name,
      model,
      owned,
      hp,
      pos,
    })),
    seals: seals.positions,
    combo: seals.centre,
    fields: fields.all
      .filter(({ until, spec }) => until > now || spec.fall)
      .map(({ spec: { name = "" }, pos }) => ({ name, pos })),
  };
}

export function createBuffRuntime(options: BuffRuntimeOptions): BuffRuntime {
  const { life, line, player, random = pageRandom } = options;
  const list = new StatusList({ onExpired: (status) => runOut(core, status), onChange: options.onBuffs });
  const hitByMe = new Set<number>();
  const out = createOutgoing(list, hitByMe);
  const fields = new Fields({ ...options, out });
  const seals = new Seals({ ...options, fields });
  const marks = new Marks({ ...options, random });
  const composed = eachStat(() => 0);

  function stats(): Readonly<Stats> {
    composeStats(composed, options.baseStats(), list);
    const { all } = summons;
    for (let i = 0; i < all.length; i += 1) {
      const { aura } = all[i].spec;
      if (aura && (!aura.radius || all[i].pos.distanceTo(player.pos) < aura.radius))
        addStats(composed, aura.stats);
    }
    fields.addStatsTo(composed);
    return composed;
  }

  const lastIncoming = { koStays: false, reversed: false };
  const core: BuffCore = {
    ...options,
    random,
    list,
    out,
    fields,
    seals,
    coming: life.child(),
    hitByMe,
    lastIncoming,
    stats,
    timers: new Map(),
    summons: () => summons,
  };

  function clearGround(): void {
    core.coming.dispose();
    core.coming = life.child();
    fields.clear();
    seals.clear();
  }

  const runtime: BuffRuntime = {
    out,
    get summons() {
      return summons;
    },
    get changes() {
      return list.changes;
    },
    get groundChanges() {
      return fields.changes + seals.changes;
    },

    stats,
    find: (name) => list.find(name),
    live: () => list.live(),
    list: () => list.live().map((status) => rowOf(status, pageSeconds())),
    weight: () => list.sum("weight"),
    maxHpSet: () => list.largest("maxHp"),
    state: () => stateOf(core),

    buffSelf: (status) => addStatus(core, status, null),
    afflict: (afflictions, source) => afflict(core, afflictions, source),
    receive: (payload, source) => receive(core, payload, source),
    unbuff: (name) => list.unbuff(name),
    cleanse: () => list.drop(({ bad }) => bad),
    clearAll: () => list.drop(() => true),
    moved() {
      if (list.endAll("breakOnMove")) list.changed();
    },

    incoming: (damage, attacker, how) => incoming(core, damage, attacker, how),
    lastIncoming: () => lastIncoming,
    autoLife: () => autoLife(core),

    cast: (skill, rows, level, target, { delay = 0 } = {}) =>
      cast(core, { skill, rows, level, target, delay }),
    giveTo: (actor, payload) => giveTo(core, actor, payload),
    giveAllies: (range, payload) => giveAllies(core, range, payload),
    mark: (monsters, payload) => mark(core, monsters, payload),

    field: (spec) => fields.place(spec),
    fieldOf: (name) => fields.all.findLast(({ spec }) => spec.name === name) ?? null,
    endField: (field) => fields.remove(field),
    sealState: () => ({ ...seals.shown(), f: fields.shown() }),

    update(dt) {
      const now = pageSeconds();
      summons.stepGhosts(dt);
      fields.update(now);
      summons.stepOwn(dt);
      seals.update(now);
      tickStatuses(core, now);
      marks.update(now);
      player.setPace(out.speedMul(), out.runAdd(), out.runLimits(), out.reverse());
    },
    newStage() {
      clearGround();
      summons.newStage();
    },
    leave() {
      clearGround();
      summons.clear();
    },
    saveBuffs: () => saveBuffs(core),
    loadBuffs: (saved) => loadBuffs(core, saved),
  };
  const summons = options.makeSummons(runtime, options);

  line.on(markEvent, (heard) => marks.apply(heard), life);
  line.on(
    supportEvent,
    ({ to, from, payload }) => {
      const mate = options.remotes.get(to);
      if (to === line.myActor) receive(core, payload, from);
      else if (mate) overhear(mate, payload, life);
    },
    life,
  );
  life.add(() => {
    clearGround();
    player.setPace(1, 0, null, false);
  });
  return runtime;
}
