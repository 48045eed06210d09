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
  Needs<"things" | "partners">;

/** It aims at whom the player had selected when he asked for it, whomever he has selected since. */
export function resolveSkill(parts: ResolveParts, cast: SkillCast): void {
  parts.target.pinned(cast.target, () => resolve(parts, cast));
}

function resolve(parts: ResolveParts, cast: SkillCast): void {
  const { form, target, buffs, partners, things, casts } = parts;
  const { race } = form;
  const name = `${race} ${cast.anim}`;
  if (name === "mol flameTurret") {
    target.autoAim();
    fireSkill(parts, cast);
    return partners.longRuns?.flameTurret(cast.env);
  }
  if (name === "mol kingKaiser" || name === "rab mall") {
    fireSkill(parts, cast);
    return race === "mol" ? partners.longRuns?.kingKaiser() : partners.longRuns?.stall();
  }
  if (isSupportSkill(cast.record) && !cast.special) return castSupport(parts, cast);
  if (buffs.out.noAttack()) return;
  if (cast.aims) target.autoAim();

  if (name === "shp soulOfArms") return soulOfArmsRun(parts, cast);
  const channel = RaceChannels.get(race)?.get(cast.anim);
  if (channel) return holyChannel(parts, cast, channel);
  if (name === "cat grandCasinoArcade") casinoZoom(parts, cast.level);
  fireSkill(parts, cast);
  if (name === "mol detonate") return things.nukes.detonate();
  if (cast.counterStance) return wolfCounterWatch(parts, cast.level);
  const code = RaceSkills.get(race)?.get(cast.fired) ?? RaceSkills.get(race)?.get(cast.clip);
  if (code) casts.runSkillScript(code, cast.level, cast.timeline, foeTarget(parts), cast.effectLevel);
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
