// Skill timelines: which clips a body plays, how it moves and when its hits land, from effects/anims.json.

export type ClipRow = [at: number, clip: string, fade?: number, loop?: number, timeScale?: number];
export type MoveDirection = "f" | "b" | "r" | "l" | "t";
export type MoveRow = [
  at: number,
  speed: number | string,
  direction?: string,
  ease?: number,
  perMod?: string,
];

/** Other keys of the file are carried along, and callers may add their own. */
export interface SkillTimeline {
  dur?: number;
  clips?: ClipRow[];
  move?: MoveRow[];
  hits?: number[];
  next?: [offset: number, name: string];
  lv?: Record<string, SkillTimeline>;
  da?: SkillTimeline;
  sk?: Record<string, SkillTimeline>;
  open?: boolean;
  cd?: number;
  apply?: number;
  [other: string]: unknown;
}

export interface CastRecord {
  release?: string;
  lead?: number;
  time?: number[];
  tl?: SkillTimeline;
  own?: boolean;
  method?: string;
  [other: string]: unknown;
}

export interface RaceTimelines {
  _cast?: Record<string, CastRecord>;
  [name: string]: SkillTimeline | Record<string, CastRecord> | undefined;
}

export type TimelineTable = Record<string, RaceTimelines>;
