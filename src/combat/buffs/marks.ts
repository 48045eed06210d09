// Applies the marks that players put on monsters. Every client does, in the same order, so all copies agree.
import { pageSeconds } from "../../core/clock";
import { clamp } from "../../core/numbers";
import type { Random } from "../../core/random";
import { playersTeam } from "../../game/rules/sides";
import type { MonsterEffects, MonsterRecord } from "../bodies";
import { lasts } from "../monsters/record";
import type { MonsterWorld } from "../monsters/types";
import { monsterDamageEvent } from "../relay/hits";
import type { Heard } from "../relay/support";
import { reduceByDefence } from "../rules/formulas";
import { type Hold, recomputeHolds } from "../rules/monster-holds";
import {
  positiveStatuses,
  shieldStatuses,
  statusClearSet,
  statusDispelSet,
  systemStatuses,
} from "../rules/status-sets";
import { mpSapAmount } from "../support/helpers";
import type { MonsterStatusPayload } from "./payloads";
import { hasExpiredDown, lowerStats, rebuildStats } from "./stat-downs";
import type { BuffRuntimeOptions } from "./types";

export type MarkOptions = Pick<BuffRuntimeOptions, "line" | "getMonsters" | "getNav" | "dispelled"> & {
  readonly random: Random;
};

/** One mark on its way into one monster. */
interface Marking extends MarkOptions {
  readonly monsters: MonsterWorld;
  readonly monster: MonsterRecord;
  readonly mark: MonsterStatusPayload;
  readonly source: number;
  readonly now: number;
  readonly until: number;
}

const mostWeakening = 0.9;
const charmHate = 100;

/** Takes off those of the monster's own statuses that pass the test and are of the level at most. */
function takeOff(
  { selfStatus }: MonsterRecord,
  test: (name: string) => boolean,
  upTo = Number.POSITIVE_INFINITY,
): void {
  for (const [name, { lv }] of selfStatus) if (lv <= upTo && test(name)) selfStatus.delete(name);
}

function holdOf(
  { lock, root, slow, shell, shellKind, shellLv, lv, force, sleep }: MonsterStatusPayload,
  isKeyed: boolean,
  until: number,
): Hold {
  return {
    // No dispell reaches a hold without a name.
    lv: isKeyed || shell ? (lv ?? shellLv ?? 1) : Number.POSITIVE_INFINITY,
    until,
    lock: !!(lock || shell),
    root: !!root,
    slow: slow === undefined ? null : clamp(slow, 0.1, 1),
    force: force ?? (shell && shellKind !== "snowBall" ? "all" : null),
    sleep: !!sleep,
  };
}

function setTimedValues({ monster, mark, source, until }: Marking): void {
  const { weak, weakTal, ignite, presence, amp, blind, dissolve } = mark;
  const set = (values: MonsterEffects): void => void Object.assign(monster.fx, values);
  if (weak) set({ weak: Math.min(mostWeakening, weak), weakUntil: until });
  if (weakTal) set({ weakTal: Math.min(mostWeakening, weakTal), weakTalUntil: until });
  if (mark.calm) set({ calmUntil: until });
  if (mark.taunt) set({ tauntBy: source, tauntUntil: until });
  if (mark.provoke) set({ provokeUntil: until });
  if (ignite !== undefined) set({ ignite, igniteUntil: until });
  if (mark.sanctuary) set({ sanctuaryUntil: until });
  if (presence) set({ presence: clamp(presence, 0.1, 1), presenceUntil: until });
  if (amp) set({ amp, ampUntil: until });
  if (blind) set({ blind, blindUntil: until });
  if (dissolve) set({ dissolve, dissolveUntil: until });
}

function stripOwnStatuses({ monster, mark: { strip, wash, cut, pillage, dissolve } }: Marking): void {
  if (strip) takeOff(monster, (name) => strip.includes(name) || shieldStatuses.has(name));
  if (wash) takeOff(monster, (name) => statusClearSet.has(name) && positiveStatuses.has(name), wash);
  if (cut) takeOff(monster, (name) => shieldStatuses.has(name) && statusDispelSet.has(name), cut);
  if (pillage) takeOff(monster, (name) => shieldStatuses.has(name) && name !== "perfectArmor");
  if (dissolve) takeOff(monster, (name) => positiveStatuses.has(name) && !systemStatuses.has(name), dissolve);
}

function dispell({ monster, now, dispelled }: Marking, upTo: number): void {
  const { fx } = monster;
  const goes = (name: string, lv: number): boolean => statusDispelSet.has(name) && lv <= upTo;
  takeOff(monster, (name) => statusDispelSet.has(name), upTo);
  if (fx.shell && goes(fx.shell.kind, fx.shell.lv)) fx.shell = null;
  recomputeHolds(fx, now, (key, hold) => goes(key, hold.lv));
  dispelled(monster, goes);
}

/** Hate is a time: until when the monster is after somebody. */
function lessenHate(
  { monster: { hate }, now }: Marking,
  actor: number,
  amountOf: (left: number) => number,
): number {
  const deadline = hate.get(actor);
  if (deadline === undefined) return 0;
  const amount = amountOf(deadline - now);
  if (deadline - amount <= Math.ceil(now)) hate.delete(actor);
  else hate.set(actor, deadline - amount);
  return amount;
}

function changeHate(marking: Marking): void {
  const { monsters, monster, mark, source } = marking;
  const { hate = 0, hateCut } = mark;
  if (hate > 0) monsters.addHate(monster, mark.by ?? source, hate);
  if (mark.unhate) monster.hate.delete(source);
  if (hateCut) lessenHate(marking, Number(mark.of), (left) => Math.floor(hateCut * left));
}

function moveHate(marking: Marking, { min = 0, to }: NonNullable<MonsterStatusPayload["hateMove"]>): void {
  const { monsters, monster, source, now } = marking;
  if (!lasts(monster.hate.get(source), now)) return;
  const moved = lessenHate(marking, source, (left) => Math.max(min, Math.floor(left)));
  if (to !== monster.nr && moved > 0) monsters.addHate(monster, to, moved);
}

function reachIntoBrain({ monsters, monster, mark, source, line, random }: Marking): void {
  const cc = monster.brain?.cc;
  if (!cc) return;
  const { manaBurn = 0, disarm, drainMp, drainSp, sap } = mark;
  if (manaBurn > 0) {
    cc.mp = clamp(cc.mp - manaBurn, 0, cc.mmp);
    const missing = cc.mmp > 0 ? Math.floor(((cc.mmp - cc.mp) * 100) / cc.mmp) : 0;
    // After a change of master two pages have a brain for it, and only one may deal the damage.
    if (missing > 0 && monsters.brains.drivenHere(monster)) {
      const damage = reduceByDefence(missing, monster.stats.def, monster.stats.lck, random);
      line.send(monsterDamageEvent, { nr: monster.nr, damage, attacker: source || line.myActor, ko: 0 });
    }
  }
  if (disarm) cc.addTimeOut("nAttack", disarm);
  if (drainMp) cc.mp = Math.max(0, cc.mp - drainMp);
  if (drainSp) cc.sp = Math.max(0, cc.sp - drainSp);
  if (sap?.sp) cc.sp = Math.max(0, cc.sp - sap.sp);
  if (sap?.mpPct) cc.mp = mpSapAmount(cc.mp, cc.mmp, sap.mpPct);
}

function lowerItsStats({ monster, mark: { pillage, defDown, down }, now, until }: Marking): void {
  const { stats, fx } = monster;
  if (pillage) {
    stats.def = Math.max(1, stats.def - 2 * pillage);
    fx.pillaged = (fx.pillaged ?? 0) + 2 * pillage;
    if (fx.base8?.def !== undefined) fx.base8.def = Math.max(1, fx.base8.def - 2 * pillage);
  }
  if (defDown) lowerStats(monster, "defDown", { def: defDown }, until, now);
  if (!down) return;
  const { key = "down", ...by } = down;
  lowerStats(monster, key, by, until, now);
}

function changeSide({ monsters, monster, mark, source, until, line }: Marking): void {
  const { charm, mind, dispell: dispellLevel = 0 } = mark;
  if (charm) {
    monsters.charm(monster, charm.team ?? playersTeam, charm.lv ?? 1, until);
    monsters.addHate(monster, charm.by ?? source, charmHate);
  }
  if (monster.charm && dispellLevel > 0 && monster.charm.lv <= dispellLevel) monsters.uncharm(monster);
  if (mind) {
    const { by = source, team = playersTeam, lv = 1 } = mind;
    monsters.mindControl(monster, { by, team, lv, until, mine: by === line.myActor });
  }
  if (monster.mind && (mark.unmind || (dispellLevel > 0 && monster.mind.lv <= dispellLevel)))
    monsters.unMindControl(monster);
}

function moveBody({ monsters, monster, mark, source, until, getNav }: Marking): void {
  if (mark.swallow) monsters.swallow(monster, source, until);
  if (mark.unswallow) monsters.swallow(monster, null, 0);
  if (mark.reveal) monsters.brains.reveal(monster);
  if (!mark.moveTo) return;
  const [x, y, z] = mark.moveTo;
  monster.pos.set(x, getNav().standAt(x, y + 1, z), z);
  // A page that only follows the monster would ease it back to where it was told last.
  monster.target.copy(monster.pos);
  monster.root.position.copy(monster.pos);
}

export class Marks {
  private anonymousHolds = 0;
  private now = 0;

  constructor(private readonly options: MarkOptions) {}

  apply({ to, from: source, payload: mark }: Heard<MonsterStatusPayload>): void {
    const monsters = this.options.getMonsters();
    const until = pageSeconds() + (mark.time ?? 0);
    monsters?.whenSpawned(to, (monster) =>
      this.put({ ...this.options, monsters, monster, mark, source, until, now: pageSeconds() }),
    );
  }

  private put(marking: Marking): void {
    const { monsters, monster, mark, source, now, until } = marking;
    if (mark.clear) {
      // The lowered stats would else stay so, with nobody left to raise them.
      rebuildStats(monster, Number.POSITIVE_INFINITY);
      monster.fx = {};
    }
    const { fx } = monster;
    if (mark.sleep) {
      if (lasts(fx.awakeUntil, now)) return;
      fx.sleepLv = mark.sleep;
    }
    const holds = mark.lock || mark.root || mark.slow !== undefined || mark.shell;
    if (holds) {
      const key = mark.shell ? mark.shellKind : mark.of;
      fx.held ??= new Map();
      fx.held.set(String(key ?? `#${++this.anonymousHolds}`), holdOf(mark, key !== undefined, until));
    }
    setTimedValues(marking);
    changeHate(marking);
    if (mark.cancel) monsters.brains.cancel(monster);
    stripOwnStatuses(marking);
    if (mark.dispell) dispell(marking, mark.dispell);
    if (mark.shell)
      fx.shell = { kind: mark.shellKind ?? "", lv: mark.shellLv ?? 1, value: mark.shell, until, by: source };
    if (holds) recomputeHolds(fx, now);
    reachIntoBrain(marking);
    lowerItsStats(marking);
    changeSide(marking);
    moveBody(marking);
    if (mark.hateMove) moveHate(marking, mark.hateMove);
  }

  /** Lets the stat-downs and holds go whose time is over. */
  update(now: number): void {
    this.now = now;
    this.options.getMonsters()?.byActor.forEach(this.release);
  }

  private readonly release = (monster: MonsterRecord): void => {
    const { fx } = monster;
    if (hasExpiredDown(monster, this.now)) rebuildStats(monster, this.now);
    if (fx.reholdAt !== undefined && fx.reholdAt <= this.now) recomputeHolds(fx, this.now);
  };
}
