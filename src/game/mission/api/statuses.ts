// How skills put, read and end statuses: on monsters, on other players and on the hero. Hate and swallowing are marks too.
import { controlRefusal } from "../../../combat/actions/possession/refusal";
import { isMate, isMonster, type MonsterRecord } from "../../../combat/bodies";
import type { MonsterStatusPayload } from "../../../combat/buffs/payloads";
import type { Foe, StatusApi, StatusLine } from "../../../combat/hero-api";
import { lasts } from "../../../combat/monsters/record";
import { makeStatus } from "../../../combat/rules/status-record";
import { movementBlockers, rootStatuses } from "../../../combat/rules/status-sets";
import { pageSeconds } from "../../../core/clock";
import { ownValue } from "../../../core/read";
import { raceRow } from "../../rules/characters/races";
import { breakStripLists } from "../limits";
import type { ApiNeeds } from "./parts";

// biome-ignore format: a list
type Parts = ApiNeeds<
  | "data" | "line" | "mates" | "monsters" | "buffs" | "statuses" | "form" | "book" | "me" | "marks" | "hits" | "intake"
  | "possession" | "longRuns" | "sides"
>;

const noStatuses: ReadonlyMap<string, number> = new Map();

/** What a break or fear takes from a monster's stats. */
function weakening({ stats }: MonsterRecord, name: string, points: number): MonsterStatusPayload | null {
  const share = (stat: number): number => Math.min(0.9, points / Math.max(1, stat));
  if (points <= 0) return null;
  if (name === "powerBreak") return { weak: share(stats.atk) };
  if (name === "fear") return { weak: share(stats.atk), weakTal: share(stats.mag ?? stats.atk) };
  return name === "armorBreak" ? { defDown: points } : null;
}

const lineOf = (
  name: string,
  status: { readonly lv?: number; readonly until: number; readonly value?: number },
): StatusLine => ({
  name,
  lv: status.lv ?? 1,
  time: status.until - pageSeconds(),
  value: status.value ?? 0,
});

function takeOverTarget(body: Foe, { monsters }: Parts) {
  if (isMate(body))
    return {
      type: raceRow(body.race).name,
      heroLv: body.level,
      dead: !!body.ko || !!body.deadAt,
      summon: false,
      body: !!body.hero,
    };
  const { name, stats, dead, hp, summon } = body;
  const type = monsters?.brains.classOf(name) ?? name;
  return { type, heroLv: stats.lv, dead: dead || hp <= 0, summon: !!summon, body: false };
}

export function statusApi(parts: Parts): StatusApi {
  const { buffs, marks } = parts;
  const mark = (monster: MonsterRecord, payload: MonsterStatusPayload): void =>
    buffs.mark([monster], payload);
  const mine: StatusApi["mine"] = (name) => {
    const status = buffs.find(name);
    return status ? (status.lv ?? 1) : 0;
  };

  function takeOff(names: Iterable<string>, upTo: number): void {
    for (const name of names) if (buffs.find(name) && mine(name) <= upTo) buffs.unbuff(name);
  }

  const status: StatusApi["status"] = (target, name, lv, time, value = 0) => {
    if (isMate(target)) parts.hits.sendPlayerStatuses(target, [[name, lv, time, value]]);
    if (!isMonster(target)) return !!target;
    if (!parts.statuses.applyStatus(target, { status: name, lv, time, value }, parts.book.env(lv)))
      return false;
    const weaker = weakening(target, name, lv * value);
    if (weaker) mark(target, { ...weaker, time });
    const strip = ownValue(breakStripLists, name);
    if (strip) mark(target, { strip, time: 0.1 });
    return true;
  };

  const undot: StatusApi["undot"] = (target, name) => {
    if (isMonster(target)) parts.statuses.remove(target, name);
  };

  return {
    status,
    afflict(target, name, lv, time, value = 0) {
      if (isMonster(target) && Object.hasOwn(parts.data.statusTicks, name))
        parts.statuses.applyDot(target, { status: name, lv, time, value }, parts.book.env(lv));
      else status(target, name, lv, time, value);
    },
    afflictSelf: (list) => buffs.afflict(list, parts.line.myActor),
    dot(target, name, lv, time, { dmg = 0, ko = 0, every = 1, raw = false } = {}) {
      const { statuses } = parts;
      if (!isMonster(target)) return false;
      // A time too short to matter is how skills cut their own status off: that must not be refused.
      if (time >= 0.1 && !(statuses.recentGate(target, name) ?? statuses.gate(target, name, lv, time)))
        return false;
      statuses.addDot(target, { name, lv, time, dmg, ko, every, raw });
      return true;
    },
    undot,
    endStatus: undot,
    markFoes(bodies, payload) {
      buffs.mark(bodies.filter(isMonster), payload);
      const { sap } = payload;
      if (sap)
        for (const body of bodies)
          if (isMate(body) && !parts.sides.isAlly(body)) buffs.giveTo(body.actor, { sap });
    },
    moveBody(body, { x, y, z }) {
      if (isMonster(body)) mark(body, { moveTo: [x, y, z], time: 0 });
      else buffs.giveTo(body.actor, { moveTo: [x, y, z] });
    },

    nightmare: (target, copies = []) => parts.longRuns.nightmare(target, copies),
    holdMind: (target, copies, took) => parts.possession.holdMind(target, copies, took),
    takeMimic: (...args) => parts.possession.takeMimic(...args),
    refuseTake: (body, word, sLv = 1) =>
      controlRefusal({ lv: parts.form.level, sLv, word, ...takeOverTarget(body, parts) }),

    buffSelf({ status: name, lv = 1, time = 1, value = 0 }) {
      if (name === "berserkerRush") takeOff(movementBlockers, lv);
      buffs.buffSelf(makeStatus(name, lv, time, value));
    },
    unbuff: (name) => buffs.unbuff(name),
    unlock: (lv) => takeOff(rootStatuses, lv),
    mine,
    mineBuff: (name) => buffs.find(name),
    toAllies: (range, payload) => buffs.giveAllies(range, payload),
    giveAlly: ({ actor }, payload) => buffs.giveTo(actor, payload),
    announce: (payload) => buffs.giveTo(parts.line.myActor, payload),
    field: (spec) => buffs.field(spec),

    statusLv: (target, name) => (isMonster(target) ? parts.statuses.levelOf(target, name) : 0),
    statusOn(target, name, since = 0) {
      if (isMate(target)) return parts.mates.heardLevel(target, name, since);
      return target ? (parts.statuses.levels(target).get(name) ?? 0) : 0;
    },
    statusesOn: (target) => (isMonster(target) ? parts.statuses.levels(target) : noStatuses),
    statusesOf(target) {
      if (isMate(target)) return [];
      const put = (target ? parts.statuses.entriesOf(target) : buffs.live()).map((one) =>
        lineOf(one.name, one),
      );
      const own = [...(target?.selfStatus ?? [])].map(([name, one]) => lineOf(name, one));
      return [...put, ...own].filter(({ time }) => time > 0);
    },
    held: (name) =>
      parts.statuses.all().filter((one) => one.name === name && !one.m.dead && one.until > pageSeconds()),
    asleep: (body) =>
      isMonster(body) ? lasts(body.fx.sleepUntil, pageSeconds()) : parts.mates.hasStatus(body, "sleep"),
    vitals(body) {
      if (!body || isMate(body)) return body?.vitals ?? null;
      const { hp, maxHp } = isMonster(body) ? body : parts.me;
      return { hp, maxHp, at: Number.POSITIVE_INFINITY };
    },
    noForce: (body) => isMonster(body) && !!parts.monsters?.prefabOf(body).noForce,

    addHate(monster, amount) {
      if (isMonster(monster) && amount > 0) mark(monster, { hate: Math.floor(amount), time: 0.1 });
    },
    hateOf: (monster) =>
      isMonster(monster)
        ? Math.max(0, Math.floor((monster.hate.get(parts.line.myActor) ?? 0) - pageSeconds()))
        : 0,
    spendHate: () => parts.intake.spendGrudge(),
    swallow(monster, secs) {
      marks.mem.swallow = monster;
      marks.swallowUntil = pageSeconds() + secs;
      parts.monsters?.swallow(monster, parts.line.myActor, marks.swallowUntil);
      mark(monster, { swallow: true, time: secs });
    },
    spit() {
      const monster = marks.mem.swallow;
      marks.mem.swallow = null;
      marks.swallowUntil = 0;
      if (!monster || parts.monsters?.byActor.get(monster.nr) !== monster) return;
      parts.monsters.swallow(monster, null, 0);
      mark(monster, { unswallow: true, time: 0 });
    },
    swallowed() {
      const monster = marks.mem.swallow;
      return monster && !monster.dead && marks.swallowUntil > pageSeconds() ? monster : null;
    },
  };
}
