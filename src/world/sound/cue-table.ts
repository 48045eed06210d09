// The cue table of the sound director, audio/sounds.json, and how a body finds its part of it.
import { type Outside, ownValue, recordOr } from "../../core/read";

type Table<T> = Readonly<Record<string, T>>;

/** A sound, a list to pick from, or "@" and a name of the prefab's own table. */
export type SoundSpec = string | readonly string[];
/** "me", "mission" and "voice" say who hears it; anything else is for all. */
type Cue = readonly [at: number, sound: SoundSpec, volume: number, flag?: string];
/** Full volume up to the first distance, silence from the second on. */
export type SoundRange = readonly [min: number, max: number];
type EffectCue = readonly [
  sound: string,
  volume: number,
  delay?: number,
  loop?: boolean,
  min?: number,
  max?: number,
];

export interface Prefab {
  readonly d?: SoundRange;
  readonly v?: number;
  readonly cls?: string;
  readonly f?: Table<SoundSpec>;
}

export interface CueTable {
  /** Class, clip, cues. */
  readonly classes: Table<Table<readonly Cue[]>>;
  readonly prefabs: Table<Prefab>;
  /** Prefab, clip, times at which a cue of the class plays. */
  readonly events: Table<Table<readonly (readonly [at: number, cue: string])[]>>;
  readonly effects: Table<Table<readonly EffectCue[]>>;
  /** Class, clips that also shake the camera. */
  readonly shake: Table<readonly string[]>;
  readonly own: Table<readonly [sound: string, volume: number, unused: unknown, min?: number, max?: number]>;
}

export function readCues(file: Outside): CueTable {
  const { classes, prefabs, events, effects, shake, own } = recordOr(file);
  return {
    classes: recordOr(classes) as CueTable["classes"],
    prefabs: recordOr(prefabs) as CueTable["prefabs"],
    events: recordOr(events) as CueTable["events"],
    effects: recordOr(effects) as CueTable["effects"],
    shake: recordOr(shake) as CueTable["shake"],
    own: recordOr(own) as CueTable["own"],
  };
}

const shortestPrefix = 4;

/** The prefab of a body's name: its own, that of a longer or shorter form of the name, or one of its class. */
export function prefabOf(
  name: string,
  { prefabs }: CueTable,
  cls: string | null = null,
): (Prefab & { readonly key: string }) | null {
  const found = (key: string | undefined) => {
    const prefab = key === undefined ? undefined : ownValue(prefabs, key);
    return prefab && key !== undefined ? { ...prefab, key } : null;
  };
  const longest = (fits: (key: string) => boolean): string | undefined =>
    Object.keys(prefabs)
      .filter(fits)
      .sort((a, b) => b.length - a.length)[0];
  return (
    found(name) ??
    found(longest((key) => key.length >= shortestPrefix && name.startsWith(key))) ??
    found(shorterForms(name).find((form) => Object.hasOwn(prefabs, form))) ??
    found(cls === null ? undefined : longest((key) => prefabs[key].cls === cls))
  );
}

/** The name without its last "_" and what follows, or without trailing digits, again and again. */
function shorterForms(name: string): string[] {
  const shorter = name.includes("_") ? name.slice(0, name.lastIndexOf("_")) : name.replace(/\d+$/, "");
  return shorter === name ? [] : [shorter, ...shorterForms(shorter)];
}
