// Runs race code for one cast, and starts casts that no key has asked for: a skill's follow-up, a servant's choice.

import { bodyById } from "../../../combat/arena/arena";
import { isSelfTarget } from "../../../combat/bodies";
import { createCastContext } from "../../../combat/cast-life";
import type { Foe, SkillFn } from "../../../combat/hero-api";
import { RaceSkills } from "../../../combat/races/registry";
import { fxSkipOf } from "../../../combat/races/tables";
import { isSupportSkill } from "../../../combat/support/keys";
import { clamp } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import { type Flat, wireYaw } from "../../../world/space";
import { castTiming, type SkillTimeline } from "../../../world/timelines/timelines";
import { barred, maskOf } from "../gates";
import { applyDelay, timelineKeyOf } from "../skills/prepare";
import type { ApiNeeds } from "./parts";

// biome-ignore format: a list
type Parts = ApiNeeds<
  | "life" | "data" | "line" | "effects" | "player" | "arena" | "target" | "gates" | "buffs" | "form" | "book" | "cooldowns"
  | "action" | "channel" | "attack" | "sides" | "api"
>;

const gone = maskOf("dead", "finished");
const busy = maskOf("casting", "motion");

export class Casts {
  constructor(private readonly parts: Parts) {}

  /** Call it right after the skill's motion has started: the cast lives as long as that motion. */
  runSkillScript(
    skill: SkillFn,
    sLv: number,
    timeline: SkillTimeline | null,
    target: Foe | null,
    fxLv = sLv,
  ): void {
    const { api, life, gates, player } = this.parts;
    const start = {
      sLv,
      fxLv,
      hits: timeline?.hits,
      target,
      selfLock: isSelfTarget(this.parts.target.current),
    };
    skill(
      createCastContext(api, start, {
        alive: () => !gates.any(barred.alive),
        motion: () => player.motion.run,
        every: (fn) => life.every(fn),
      }),
    );
  }

  /** As if he had cast it, without cost, cooldown or checks. */
  perform(name: string, lv = 1): void {
    const { api, effects, player, form, book, action } = this.parts;
    const { race } = form;
    const timeline = form.timeline(name, { lv, learned: book.learned });
    const target = api.lockedAny();
    action.begin();
    action.send(name, timeline?.clips?.[0]?.[1] ?? null, 0, target ? [target.pos] : [], lv);
    void effects.play(race, name, action.caster, {
      lv,
      target: target?.pos.clone(),
      skip: fxSkipOf(race, name),
    });
    if (timeline) player.playSkill(timeline);
    const skill = RaceSkills.get(race)?.get(name);
    if (skill) this.runSkillScript(skill, lv, timeline, target);
  }

  /** A script acts for the player; `dir` is as the wire has it. With `force` a spell gets its cast bar. False when refused. */
  aiSkill(
    name: string,
    level: number,
    actor: number,
    force = false,
    dir: Readonly<Flat> | null = null,
  ): boolean {
    const { line, player, arena, target, gates, form, attack } = this.parts;
    const isNormal = !force && /^nAttack\d*$/.test(name);
    if (gates.any(gone) || form.body || (!isNormal && gates.any(busy))) return false;
    const aim = actor === line.myActor ? target.selfTarget : bodyById(arena, actor);
    if (aim && aim !== target.current) target.setTarget(aim);
    if (dir && Math.hypot(dir.x, dir.z) > 1e-6) player.turnTo(wireYaw(dir.x, dir.z));
    if (isNormal) {
      attack.dropCombo();
      attack.swing(form.avatar.clips.has(name) || form.timeline(name) ? name : form.attackClips[0]);
    } else this.castForScript(name, clamp(Math.round(level) || 1, 1, 5), force);
    return true;
  }

  private castForScript(name: string, lv: number, withBar: boolean): void {
    const { data, form, cooldowns, channel } = this.parts;
    const key = timelineKeyOf(form.anims, name) ?? name;
    const wait = cooldowns.skillTimeout(name, lv);
    if (wait > 0) cooldowns.set(name, wait);
    const bar = withBar ? castTiming(data.timelines, form.race, key, lv) : null;
    if (bar) channel.cast({ ...bar, spell: name, lv }, () => this.release(name, bar.release ?? key, lv));
    else this.release(name, key, lv);
  }

  private release(anim: string, release: string, lv: number): void {
    const { api, gates, form, book, buffs, sides, target } = this.parts;
    if (gates.any(gone)) return;
    this.perform(release, lv);
    const record = Object.values(form.skills).find((skill) => skill.anim === anim);
    if (!record || !isSupportSkill(record)) return;
    const aim = api.lockedAny();
    const delay = applyDelay(form.timeline(release, { lv }), form.anims?.skills.get(release));
    const friend = aim && (api.ally(aim) || !sides.pvp) ? aim : target.selfTarget;
    buffs.cast(record, ownValue(form.rows, anim) ?? [], book.env(lv), friend, { delay });
  }
}
