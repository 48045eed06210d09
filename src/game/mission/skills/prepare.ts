// Works out what one use of a skill plays: its level, its clips, its timeline and its cast bar.
import { codeStem } from "../../../combat/actions/skill-checks";
import { RapidReplacements, RapidSkills, raceEntry } from "../../../combat/races/tables";
import { ownValue } from "../../../core/read";
import {
  castTiming,
  type RaceTimelines,
  type SkillTimeline,
  singleClipTimeline,
} from "../../../world/timelines/timelines";
import type { SkillRecord, SkillTable } from "../../rules/static-data";
import { counterStanceTime } from "../fight/counter";
import type { Needs } from "../hero/parts";
import {
  assembledMachines,
  selfAimedSkills,
  sharedSkillClips,
  specialSkillClips,
  usualAssembleTime,
} from "./tables";
import type { ChannelSpec, SkillEnv } from "./types";

export interface PreparedSkill {
  readonly record: SkillRecord;
  readonly anim: string;
  /** The code without its digits. */
  readonly stem: string;
  readonly level: number;
  readonly effectLevel: number;
  readonly env: SkillEnv;
  readonly special: string | null;
  readonly rapid: boolean;
  readonly clip: string;
  readonly timelineKey: string | null;
  readonly cast: ChannelSpec | null;
  /** What plays when it is fired, and the name of its effects and its code: the release clip, else the clip. */
  readonly fired: string;
  /** The animation data's entry of the release clip. */
  readonly entry: SkillTimeline | null;
  readonly timeline: SkillTimeline | null;
  readonly counterStance: boolean;
  /** It turns the player to his target. */
  readonly aims: boolean;
}

export function skillLevelOf(skills: SkillTable, id: number): number {
  const record = ownValue(skills, id);
  if (!record) return 1;
  let level = 1;
  while (ownValue(skills, id - level) && ownValue(skills, id - level)?.anim === record.anim) level += 1;
  // The ranks of some skills lie apart in the table.
  const digit = Number(/\d$/.exec(record.code)?.[0] ?? 0);
  if (digit <= level || digit >= 5) return level;
  const codes = Object.values(skills).flatMap(({ anim, code }) => (anim === record.anim ? [code] : []));
  for (let rank = 1; rank < digit; rank++)
    if (!codes.includes(`${record.code.slice(0, -1)}${rank}`)) return level;
  return digit;
}

/** The name under which the animation data knows a clip, which the skill table may spell otherwise. */
export function timelineKeyOf(anims: RaceTimelines | undefined, clip: string): string | null {
  const forms = [
    clip,
    clip.replace(/&([a-z])/gi, (_, letter: string) => letter.toUpperCase()),
    codeStem(clip),
    `${clip}1`,
    clip.replace(/^\d+(?:st|nd|rd|th)(.)/, (_, letter: string) => letter.toLowerCase()),
    clip.replace(/s$/, ""),
  ];
  return forms.find((form) => anims?.skills.has(form) || anims?.casts.has(form)) ?? null;
}

/** Seconds from the start of a motion to the moment at which its support takes hold. */
export const applyDelay = (timeline: SkillTimeline | null, entry?: SkillTimeline | null): number =>
  timeline?.apply ?? entry?.apply ?? entry?.da?.apply ?? timeline?.hits?.[0] ?? entry?.da?.hits?.[0] ?? 0;

type Parts = Needs<"data" | "buffs" | "form" | "book">;

function castOf({ data, form }: Parts, key: string | null, anim: string, level: number): ChannelSpec | null {
  if (form.race !== "mol" || key !== "assemble1")
    return castTiming(data.timelines, form.race, key ?? anim, level);
  const secs = ownValue(assembledMachines, anim)?.(level) ?? usualAssembleTime;
  return { secs, lead: 0.6, own: true, method: key, tl: form.timeline(key) };
}

export function prepareSkill(parts: Parts, record: SkillRecord, level: number): PreparedSkill {
  const { form, book, buffs } = parts;
  const { race, anims } = form;
  const { anim = "" } = record;
  const stem = codeStem(record.code);
  const special = ownValue(specialSkillClips, stem) ?? null;
  const rapid = buffs.out.rapid() && !!ownValue(RapidSkills, race)?.has(anim);
  const replaced = rapid ? raceEntry(RapidReplacements, race, anim) : undefined;
  const clip = special ?? replaced ?? raceEntry(sharedSkillClips, race, anim) ?? anim;
  const assembled = race === "mol" && Object.hasOwn(assembledMachines, anim);
  const timelineKey = timelineKeyOf(anims, clip) ?? (assembled ? "assemble1" : null);
  const cast = castOf(parts, timelineKey, anim, level);
  const release = cast ? cast.release : timelineKey;
  const entry = (release && anims?.skills.get(release)) || null;
  const counterStance = race === "wlf" && release === "counter1" && entry !== null;
  const timeline = counterStance
    ? { ...entry, next: undefined, dur: counterStanceTime }
    : ((release ? form.timeline(release, { lv: level, learned: book.learned }) : null) ??
      singleClipTimeline(form.avatar, anim, 0.8));
  const ranked = timelineKey !== anim && timelineKey === codeStem(anim);
  return {
    record,
    anim,
    stem,
    level,
    effectLevel: ranked ? Number(anim.slice(timelineKey.length)) : level,
    env: book.env(level),
    special,
    rapid,
    clip,
    timelineKey,
    cast,
    fired: release ?? clip,
    entry,
    timeline,
    counterStance,
    aims: !ownValue(selfAimedSkills, race)?.has(anim),
  };
}
