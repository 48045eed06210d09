// The moment at which a skill goes off: the party is told, it is paid for, and its effects and its motion start.
import type { Vector3 } from "three";
import { isMate, isSelfTarget, type Target } from "../../../combat/bodies";
import { RaceSkills } from "../../../combat/races/registry";
import { fxSkipOf, raceEntry } from "../../../combat/races/tables";
import { passives as wolf } from "../../../combat/races/wolf/passives";
import { forward } from "../../../combat/space/directions";
import { isSupportSkill } from "../../../combat/support/keys";
import { supportOwnFx } from "../../../combat/support/table";
import { hitRing } from "../../../combat/view/hit-ring";
import { pageSeconds } from "../../../core/clock";
import { ownValue } from "../../../core/read";
import type { MotionPlayer, MotionRun } from "../../../world/player/skill-motion";
import type { SkillTimeline } from "../../../world/timelines/timelines";
import type { Needs } from "../hero/parts";
import { type DoubleArtParts, doubleArt, doubleArtSkills } from "./double-art";
import type { PreparedSkill } from "./prepare";
import { campItems, gilCost, heldMotions } from "./tables";

/** A use that has been accepted. */
export interface SkillCast extends PreparedSkill {
  /** Whom the player had selected when he asked for it. */
  readonly target: Target;
  /** Each of the two does its work at the first call only. */
  pay(): void;
  startCooldown(): void;
}

export type FireParts = DoubleArtParts &
  Needs<"options" | "sides" | "player" | "target" | "monsters" | "buffs" | "cooldowns" | "marks">;

/** Metres in which a skill without a target looks for one in front. */
export const singleReach = 9;
const nukeMarkTime = 60.3;
const ringColour = 0xffb35a;

/** Such a timeline can't say how long the effects that follow their owner last. */
export const showsNoMotion = (timeline: SkillTimeline | null): boolean =>
  !timeline || !!timeline["state"] || !((timeline.dur ?? 0) > 0.05);

/** Whether that run plays, or has come to its end by itself. */
export const stillPlays = (motion: MotionPlayer | null | undefined, run: MotionRun | null): boolean =>
  !!motion && (motion.run ?? motion.finished) === run;

export function fireSkill(parts: FireParts, cast: SkillCast, arg: number | null = null): void {
  const { action, player, form, options } = parts;
  const { fired, effectLevel } = cast;
  const held = raceEntry(heldMotions, form.race, cast.anim);
  const timeline = cast.timeline && held?.open ? { ...cast.timeline, open: true } : cast.timeline;
  action.begin(showsNoMotion(timeline));
  const point = aimPoint(parts, cast)?.clone() ?? null;
  action.send(fired, timeline?.clips?.[0]?.[1] ?? null, 0, point ? [point] : [], effectLevel, arg);
  noteNukeMark(parts, cast.stem);
  spendBelongings(parts, cast);
  if (timeline) player.playSkill(timeline, { hold: held?.hold });
  playEffects(parts, cast, timeline, point);
  cast.pay();
  settleCooldown(parts, cast);
  options.onSlots();
}

function aimPoint(
  { marks, sides, player, target, monsters }: FireParts,
  cast: SkillCast,
): Readonly<Vector3> | undefined {
  if (cast.stem === "wlf_grandCross" && marks.grand) return marks.grand;
  if (isSupportSkill(cast.record))
    return isMate(cast.target) && sides.isAlly(cast.target) ? cast.target.pos : player.pos;
  return (target.valid ?? monsters?.inFront(player.pos, player.yaw, singleReach)[0])?.pos;
}

function noteNukeMark({ marks, player }: FireParts, stem: string): void {
  if (stem === "mol_detonate") marks.nuke = null;
  if (stem === "mol_timeNuke")
    marks.nuke = Object.assign(forward(player.yaw).add(player.pos), { until: pageSeconds() + nukeMarkTime });
}

function spendBelongings({ options, book }: FireParts, { stem, level, record }: SkillCast): void {
  const price = gilCost(stem, level, options.gil(), (id) => book.has(id));
  if (price > 0) options.payGil(price, record.code);
  const item = ownValue(campItems, stem);
  if (item) options.takeItem(item);
}

function playEffects(
  parts: FireParts,
  cast: SkillCast,
  timeline: SkillTimeline | null,
  target: Vector3 | null,
): void {
  const { action, player, form, effects, options, phase } = parts;
  const { record, fired } = cast;
  const { race } = form;
  const { number } = action;
  const { run } = player.motion;
  const skip = [...(supportOwnFx(record) ?? []), ...(fxSkipOf(race, fired) ?? [])];
  const on = (): boolean => action.number === number && stillPlays(player.motion, run);
  const hold = timeline?.open ? { after: timeline.dur ?? 0, on } : null;
  const here = player.pos.clone();
  void effects
    .play(race, fired, action.caster, { lv: cast.effectLevel, target, skip, hold })
    .then((played) => {
      const hasLooks =
        cast.timelineKey || cast.cast || isSupportSkill(record) || RaceSkills.get(race)?.has(fired);
      if (!played && !hasLooks && !phase.hasLeft)
        hitRing(options.engine, here, ringColour, record.mode === 3 ? 7 : 4);
    });
}

function settleCooldown(parts: FireParts, cast: SkillCast): void {
  const greater = doubleArtSkills.has(cast.clip);
  const doubled = (!!cast.entry?.da || greater) && doubleArt(parts);
  const free =
    cast.rapid ||
    parts.buffs.out.consume("instant") ||
    (doubled && (!greater || parts.book.has(wolf.trueDoubleArt)));
  if (free) parts.cooldowns.reset([cast.anim]);
  else cast.startCooldown();
}

/** The target that a skill's code gets: somebody else who still can be one. */
export function foeTarget({ target }: Needs<"target">) {
  const { valid } = target;
  return isSelfTarget(valid) ? null : valid;
}
