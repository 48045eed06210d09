// The page's one audio graph: interface sounds, loops and music by name.

export interface PlaySoundOptions {
  readonly volume?: number;
  /** The same sound doesn't start twice within this many seconds. */
  readonly gap?: number;
  /** -1 is left, 1 is right. */
  readonly pan?: number;
}

export interface SoundLoop {
  readonly volume: number;
  readonly pan: number;
  set(volume: number, pan?: number): void;
  stop(): void;
}

export interface SoundIndex {
  readonly files: Readonly<Record<string, string>>;
  readonly paths: Readonly<Record<string, string>>;
  readonly bgm: Readonly<Record<string, string>>;
  readonly flat: readonly string[];
  readonly ambience: Readonly<Record<string, readonly AmbienceRow[]>>;
}

/** Sound, place in content space, volume, nearest and farthest distance. */
export type AmbienceRow = readonly [string, number, number, number, number, number, number];

export declare const audioPlayer: {
  play(names: string | readonly string[], options?: PlaySoundOptions): void;
  flat(name: string): Promise<boolean>;
  index(): Promise<SoundIndex>;
  loop(name: string): SoundLoop;
  music(name: string, options?: { readonly loop?: boolean; readonly restart?: boolean }): void;
  musicLevel(level: number): void;
};
