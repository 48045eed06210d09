// Hands a skill that goes off to whoever knows what it does: its support rule, its race's code, a run of its own, or
// the plain hits of its data.
import { isMate } from "../../../combat/bodies";
import { RaceChannels, RaceSkills } from "../../../combat/races/registry";
import { isSupportSkill } from "../../../combat/support/keys";
import { ownValue } from "../../../core/read";
import { type CounterParts, wolfCounterWatch } from "../fight/counter";
import { hitPoints } from "../hero/action";
import type { Needs } from "../hero/parts";
import { type FireParts, fireSkill, foeTarget, type SkillCast } from "./fire";
import { type PlainHitParts, plainHits } from "./plain-hits";
import { applyDelay } from "./prepare";
import { casinoZoom, holyChannel, type SpecialRunParts, soulOfArmsRun } from "./special-runs";

export type ResolveParts = FireParts &
  PlainHitParts &
  SpecialRunParts &
  CounterParts &
  Needs<"things" | "longRuns">;

/** By race and animation: the skills that go on after their fire step. */
const longRuns = new Map<string, "flameTurret" | "kingKaiser" | "stall">([
  ["mol flameTurret", "flameTurret"],
  ["mol kingKaiser", "kingKaiser"],
  ["rab mall", "stall"],
]);

/** It aims at whom the player had selected when he asked for it, whomever he has selected since. */
export function resolveSkill(parts: ResolveParts, cast: SkillCast): void {
  parts.target.pinned(cast.target, () => resolve(parts, cast));
}

function resolve(parts: ResolveParts, cast: SkillCast): void {
  const { form, target, buffs } = parts;
  const name = `${form.race} ${cast.anim}`;
  const longRun = longRuns.get(name);
  if (longRun) {
    if (longRun === "flameTurret") target.autoAim();
    fireSkill(parts, cast);
    parts.longRuns[longRun](cast.env);
  } else if (isSupportSkill(cast.record) && !cast.special) castSupport(parts, cast);
  else if (!buffs.out.noAttack()) {
    if (cast.aims) target.autoAim();
    const channel = RaceChannels.get(form.race)?.get(cast.anim);
    if (name === "shp soulOfArms") soulOfArmsRun(parts, cast);
    else if (channel) holyChannel(parts, cast, channel);
    else strike(parts, cast, name);
  }
}

function strike(parts: ResolveParts, cast: SkillCast, name: string): void {
  fireSkill(parts, cast);
  if (name === "cat grandCasinoArcade") casinoZoom(parts, cast.level);
  const skills = RaceSkills.get(parts.form.race);
  const code = skills?.get(cast.fired) ?? skills?.get(cast.clip);
  if (name === "mol detonate") parts.things.nukes.detonate();
  else if (cast.counterStance) wolfCounterWatch(parts, cast.level);
  else if (code)
    parts.casts.runSkillScript(code, cast.level, cast.timeline, foeTarget(parts), cast.effectLevel);
  else plainHits(parts, cast);
}

function castSupport(parts: ResolveParts, cast: SkillCast): void {
  const { buffs, form, effects, life, phase, action, player } = parts;
  const { anim, fired, clip } = cast;
  const delay = applyDelay(cast.timeline, cast.entry);
  const result = buffs.cast(cast.record, ownValue(form.rows, anim) ?? [], cast.env, cast.target, { delay });
  // A rule that refuses has said why.
  if (!result) return;
  fireSkill(parts, cast, result === true ? null : result.arg);
  const lists = ownValue(effects.table ?? {}, form.race) ?? {};
  if ((Object.hasOwn(lists, fired) && clip === anim) || !Object.hasOwn(lists, `${anim}_hit`)) return;
  const receiver = isMate(cast.target) ? cast.target : player;
  life.later(delay, () => phase.finished || action.showHits(anim, null, hitPoints([receiver])));
}
