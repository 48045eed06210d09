// Runs a move's timeline. The driving page runs every row; the others run those that can be seen.

import { Vector3 } from "three";
import { randomBetween } from "../../../core/random";
import { ownValue } from "../../../core/read";
import { scriptVector3 } from "../../../script/core/values";
import { endEffect } from "../../../world/fx/end-effect";
import { contentPoint } from "../../../world/space";
import { flatDirectionTo, forward, localOffset } from "../../space/directions";
import { replay } from "../clips";
import { seen, setHidden } from "../looks";
import type { MonsterRecord } from "../record";
import { message, specialCalls } from "./calls";
import { curse, drain, heal, pick } from "./heals";
import { entryFor, positionOf, targetPoint } from "./look-ups";
import { type FxRow, type MoveTimeline, readTimeline, type StatusRow, type Timed } from "./move-data";
import { pullMoves, timedMoveHooks } from "./move-tables";
import { partsLanded } from "./parts";
import type { Shots } from "./shots";
import { buffFriends, pullTarget, strike } from "./strikes";
import type { Act, Brains } from "./types";

export type Runner = Brains & { readonly shots: Shots };

const deepestCall = 3;
const shortestChild = 0.05;
const dashSteps = 12;

/** The model's clip for a name: any gait is its run, and what it lacks is standing. */
export function clipFor({ clips, runClip }: MonsterRecord, name: string): string {
  if (clips.has(name)) return name;
  return ((name === "run" || name === "walk" || name === "sprint") && runClip) || "root";
}

/** The index of a list's next row whose time has come, else -1. Each row is given once. */
function due(act: Act, list: string, rows: readonly Timed[], elapsed: number): number {
  const index = rows.length === 0 ? 0 : (act.i[list] ?? 0);
  if (index >= rows.length || rows[index].t > elapsed) return -1;
  act.i[list] = index + 1;
  return index;
}

type RowLists = {
  [List in keyof MoveTimeline as MoveTimeline[List] extends readonly Timed[] ? List : never]: true;
};

/** What to do with the rows of one list. */
type RowRule<List extends keyof RowLists> = (
  brains: Runner,
  monster: MonsterRecord,
  act: Act,
  row: MoveTimeline[List][number],
  index: number,
) => void;

type Step = (brains: Runner, monster: MonsterRecord, act: Act, elapsed: number) => void;

const eachRow =
  <List extends keyof RowLists>(list: List, rule: RowRule<List>): Step =>
  (brains, monster, act, elapsed) => {
    const rows = act.tl[list];
    for (let i = due(act, list, rows, elapsed); i >= 0; i = due(act, list, rows, elapsed))
      rule(brains, monster, act, rows[i], i);
  };

const clips = eachRow("clips", (_, monster, __, { clip, once }) =>
  replay(monster, clipFor(monster, clip), once),
);

function wayOf(brains: Brains, { pos, yaw }: MonsterRecord, act: Act, direction: string): Vector3 {
  if (direction === "0") return new Vector3();
  if (direction === "r" || direction === "l") return localOffset(direction === "r" ? 1 : -1, 0, 0, yaw);
  if (direction === "t") return flatDirectionTo(pos, positionOf(brains, act.target) ?? pos, yaw);
  return forward(direction === "b" ? yaw + Math.PI : yaw);
}

const moves = eachRow("move", (brains, monster, act, { speed, direction }) => {
  if (!monster.brain) return;
  const { x, z } = wayOf(brains, monster, act, direction);
  monster.brain.cc.moveSpeed = speed;
  monster.brain.cc.vMovement = scriptVector3(x, 0, -z);
});

const timeOuts = eachRow("to", (_, { brain }, __, { name, min, max }) =>
  brain?.cc.addTimeOut(name, randomBetween(min, max)),
);

const pulls: Step = (brains, monster, act, elapsed) => {
  const pull = entryFor(pullMoves, monster, act.name);
  while (pull && due(act, "pull", pull.rows, elapsed) >= 0) pullTarget(brains, monster, act, pull);
};

const shapes = eachRow("shapes", strike);
const hits = eachRow("hits", (brains, monster, act, _, index) => strike(brains, monster, act, null, index));
const messages = eachRow("msg", (brains, monster, _, row, index) => message(brains, monster, row, index));
const heals = eachRow("heal", heal);
const curses = eachRow("curse", curse);

const teleports = eachRow("pos", (_, monster, __, { point }) => {
  if (!point) return;
  contentPoint(...point, monster.pos);
  monster.teleported = true;
});

const warp: Step = ({ monsters }, monster, act, elapsed) => {
  const { dest, tl } = act;
  if (!dest || act.warped || !reached(tl.warp, elapsed)) return;
  act.warped = true;
  monster.pos.set(dest.x, monsters.nav.standAt(dest.x, dest.y + 1, dest.z), dest.z);
  monster.teleported = true;
};

const dashes = eachRow("dash", ({ monsters }, monster, _, { metres }) => {
  const step = forward(monster.yaw).multiplyScalar(metres / dashSteps);
  for (let i = 0; i < dashSteps; i += 1) monsters.nav.move(monster.pos, step);
  monster.teleported = true;
});

const doesSomething = (tl: MoveTimeline): boolean =>
  [tl.shapes, tl.hits, tl.heal, tl.self, tl.msg, tl.calls, tl.fx].some(({ length }) => length > 0);

const calls = eachRow("calls", (brains, monster, act, { name }) => {
  const projectile = brains.data?.projectiles.get(monster.moveCls ?? "")?.get(name);
  const special = entryFor(specialCalls, monster, name);
  const tl = special || /_hit\d*$/.test(name) ? null : brains.timeline(monster, name);
  if (projectile) brains.shots.fire(monster, act, name, projectile);
  else if (tl && doesSomething(tl)) {
    const { mine, target, tid, reach } = act;
    const at = positionOf(brains, target)?.clone() ?? null;
    const depth = act.depth + 1;
    monster.subs.push({
      name: act.name,
      sub: name,
      tl,
      t0: brains.now,
      i: {},
      mine,
      target,
      tid,
      reach,
      at,
      depth,
    });
  } else (special ?? ownValue(specialCalls, name))?.(brains, monster, act);
});

async function layRow(brains: Brains, monster: MonsterRecord, act: Act, row: FxRow): Promise<void> {
  const base = act.sub && /_fire\d*$/.test(act.sub) ? act.at : null;
  const options = { target: targetPoint(brains, act), base, bone: row.bone };
  const effect = await brains.layFx(monster, row.name, row.anchor, row.offset, options);
  if (!effect || act.depth > 0 || effect.c.life <= act.tl.dur + 2) return;
  if (monster.act === act) act.long = [...(act.long ?? []), effect];
  else endEffect(effect);
}

const effects = eachRow("fx", (brains, monster, act, row) => void layRow(brains, monster, act, row));

function giveStatus(brains: Brains, to: MonsterRecord | undefined, act: Act, row: StatusRow): void {
  if (to && !to.dead && row.statuses.length > 0)
    brains.addSelf(to, pick(act, row.statuses), row.lv, row.seconds, row.value);
}

const selfStatuses = eachRow("self", giveStatus);
const friends = eachRow("fshapes", buffFriends);
const gifts = eachRow("give", (brains, _, act, row) =>
  giveStatus(brains, brains.monsters.byActor.get(act.tid ?? Number.NaN), act, row),
);

const timedHook: Step = ({ monsters }, monster, act, elapsed) => {
  if (act.everyDone) return;
  const time = entryFor(timedMoveHooks, monster, act.name) ?? null;
  act.everyDone = time === null || elapsed >= time;
  if (reached(time, elapsed)) monsters.hooks.onScan?.(monster, act.target);
};

const reached = (time: number | null | undefined, elapsed: number): boolean =>
  typeof time === "number" && elapsed >= time;

function hideAndShow(monster: MonsterRecord, act: Act, elapsed: number): void {
  const { hide, show, unseen } = act.tl;
  if (!act.hid && reached(hide, elapsed)) {
    act.hid = true;
    setHidden(monster, true);
  }
  if (act.hid && !act.shown && reached(show, elapsed)) {
    act.shown = true;
    setHidden(monster, false);
  }
  if (!act.unseen && reached(unseen?.[0], elapsed)) {
    act.unseen = "now";
    seen(monster, false);
  }
  if (act.unseen === "now" && reached(unseen?.[1], elapsed)) {
    act.unseen = "over";
    seen(monster, true);
  }
}

// The order in which the lists of one frame run.
const drivenFirst = [moves, timeOuts, shapes, pulls, hits, messages, teleports, heals, curses];
const drivenLast = [warp, dashes];
const everywhere = [calls, effects, selfStatuses, friends, timedHook, gifts];
const drivenInChild = [shapes, hits, messages, heals];

function run(
  steps: readonly Step[],
  brains: Runner,
  monster: MonsterRecord,
  act: Act,
  elapsed: number,
): void {
  for (let i = 0; i < steps.length; i += 1) steps[i](brains, monster, act, elapsed);
}

/** A master who has lost his line in the middle of a move comes back to a monster that another drives. */
const drives = (brains: Brains, monster: MonsterRecord, act: Act): boolean =>
  act.mine && brains.drivenHere(monster);

export function runAct(brains: Runner, monster: MonsterRecord, now: number): void {
  const { act } = monster;
  if (!act) return;
  const { tl } = act;
  const elapsed = now - act.t0;
  clips(brains, monster, act, elapsed);
  if (drives(brains, monster, act) && monster.brain) {
    run(drivenFirst, brains, monster, act, elapsed);
    if (tl.drain && !drain(brains, monster, act, tl.drain, elapsed)) return;
    run(drivenLast, brains, monster, act, elapsed);
  }
  run(everywhere, brains, monster, act, elapsed);
  if (reached(tl.gone, elapsed)) brains.vanish(monster);
  if (monster.act !== act) return;
  hideAndShow(monster, act, elapsed);
  if (elapsed >= tl.dur) endAct(brains, monster, false);
}

/** The timelines that its moves have called. Those called now begin in the next frame. */
export function runChildren(brains: Runner, monster: MonsterRecord, now: number): void {
  const { subs } = monster;
  if (subs.length === 0) return;
  for (const act of [...subs]) {
    const elapsed = now - act.t0;
    if (drives(brains, monster, act)) run(drivenInChild, brains, monster, act, elapsed);
    if (act.depth < deepestCall) calls(brains, monster, act, elapsed);
    effects(brains, monster, act, elapsed);
    if (reached(act.tl.gone, elapsed)) brains.vanish(monster);
    if (monster.dead) return;
    selfStatuses(brains, monster, act, elapsed);
    if (elapsed >= Math.max(act.tl.dur, shortestChild)) subs.splice(subs.indexOf(act), 1);
  }
}

export function endAct(brains: Brains, monster: MonsterRecord, interrupted: boolean): void {
  const { act, brain } = monster;
  if (!act) return;
  const state = interrupted ? null : act.tl.state;
  monster.act = null;
  act.long?.forEach(endEffect);
  if (act.name === monster.partRule?.hold) partsLanded(brains, monster);
  if (act.hid && !act.shown && state === null) setHidden(monster, false);
  if (act.unseen === "now") seen(monster, true);
  if (state === "burrow") {
    monster.burrowed = true;
    setHidden(monster, true);
  }
  // What the old master's last move leaves behind, a new one's script has to know.
  if (brain && (act.mine || (state !== null && brains.drivenHere(monster)))) {
    brain.cc.moveSpeed = 0;
    brain.cc.setAction(state ?? "standby", "none");
  }
  if (state === null) monster.current = null;
}

export type ActStart = Pick<Act, "target" | "tid" | "reach" | "dest" | "mine">;

export function begin(brains: Brains, monster: MonsterRecord, name: string, start: ActStart): void {
  endAct(brains, monster, true);
  if (monster.burrowed) {
    monster.burrowed = false;
    setHidden(monster, false);
  }
  const tl = brains.timeline(monster, name) ?? readTimeline({ dur: 1, clips: [[0, name, 0.2, 1, 1]] });
  monster.act = { name, tl, t0: brains.now, i: {}, depth: 0, ...start };
}
