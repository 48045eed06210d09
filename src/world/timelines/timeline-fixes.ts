// What the client corrects in the timelines of effects/anims.json, one entry a row, in this order.
import type { MoveRow, RaceTimelines, SkillTimeline, TimelineTable } from "./timelines";

type Skills = Map<string, SkillTimeline>;
/** Gives the entry's new timeline; may add other entries. */
type Fix = (entry: SkillTimeline, race: RaceTimelines, name: string) => SkillTimeline;

/** The body while a long cast bar runs. */
const bigCastTimeline: SkillTimeline = {
  dur: 1,
  clips: [
    [0, "bigCast1", 0.2, 1, 1],
    [1, "bigCast2", 0, 2, 1],
  ],
};

const closed = ({ open: _, ...rest }: SkillTimeline): SkillTimeline => rest;
const addMissing = (skills: Skills, name: string, timeline: SkillTimeline): void => {
  if (!skills.has(name)) skills.set(name, timeline);
};

/** Never moves: the body stands until its owner ends the skill. */
const standing = (): SkillTimeline => ({ dur: 0.2, clips: [[0, "root", 0.2, 2, 1]] });

/** Another move for each skill level; levels beyond the last one use the first. */
const movesByLevel =
  (levels: number, move: (level: number) => MoveRow[]): Fix =>
  (entry) => {
    const higher: Record<string, SkillTimeline> = {};
    for (let level = 2; level <= levels; level += 1) higher[level] = { ...entry, move: move(level) };
    return { ...entry, move: move(1), lv: higher };
  };

const bigCast =
  (time: number[], dur: number): Fix =>
  (entry, race, name) => {
    const release = `${name}_cast`;
    race.casts.set(name, { release, lead: 1, time, tl: bigCastTimeline, own: true, method: name });
    race.skills.set(release, { dur, clips: [[0, "bigCast3", 0.2, 1, 1]] });
    return entry;
  };

const strideTo =
  (direction: string): Fix =>
  (entry) => {
    const move: MoveRow[] = [[0, "run+1", direction]];
    const lv = entry.lv && mapValues(entry.lv, (variant) => ({ ...variant, move }));
    return { ...entry, move, ...(lv && { lv }) };
  };

/** The speed of the leap doesn't follow the speed multiplier. */
function steadyLeap(entry: SkillTimeline): SkillTimeline {
  const steady = (timeline: SkillTimeline): SkillTimeline => ({
    ...timeline,
    ...(timeline.move && {
      move: timeline.move.map(
        (row): MoveRow => (row[0] === 0.9 && row[1] === 14 ? [0.9, 14, row[2], row[3] ?? 0, "perMod"] : row),
      ),
    }),
  });
  return {
    ...steady(entry),
    ...(entry.da && { da: steady(entry.da) }),
    ...(entry.sk && { sk: mapValues(entry.sk, steady) }),
  };
}

/** The rattle of shots lasts longer at higher levels. */
function quickFire(length: number): SkillTimeline {
  const shots = (by: number): SkillTimeline => ({
    dur: 1.1 + 0.1 * by,
    clips: [
      [0, "quickFire1", 0, 1, 1],
      [0.6, "quickFire2", 0, 2, 1],
      [0.7 + 0.1 * by, "quickFire3", 0, 1, 1],
      [0.9 + 0.1 * by, "root", 0.2, 1, 1],
    ],
  });
  const lv = { 2: shots(2 * length), 3: shots(3 * length), 4: shots(4 * length), 5: shots(5 * length) };
  return { ...shots(length), lv };
}

function quickMedicalShot(entry: SkillTimeline, { skills }: RaceTimelines): SkillTimeline {
  if (skills.has("medicalShotRapid")) return entry;
  const { dur, clips, move } = entry;
  skills.set("medicalShotRapid", { dur, clips, move });
  return {
    dur: 1.7,
    clips: [[0, "medicalShot", 0.2, 1, 1]],
    move: [
      [0, 0, "f"],
      [1.4, -1, "f"],
      [1.6, 0, "f"],
    ],
  };
}

const unlessMoving =
  (fix: Fix): Fix =>
  (entry, ...rest) =>
    entry.move ? entry : fix(entry, ...rest);
const unlessLevelled =
  (fix: Fix): Fix =>
  (entry, ...rest) =>
    entry.lv ? entry : fix(entry, ...rest);

const fixes: [race: string, name: string, fix: Fix][] = [
  ["wlf", "feralAssault", steadyLeap],
  ["bat", "nefariousWhip", bigCast([7, 7, 7, 7, 7], 1.3)],
  ["bat", "blackServant", bigCast([7, 7, 7, 7, 7], 1.3)],
  ["bat", "guardianOfTheNight", bigCast([10, 13, 16, 19, 22], 2)],
  ["chm", "slayer_fire", (entry) => ({ ...entry, dur: 0.7, hits: [0.1] })],
  ["chm", "quickFire", (entry) => ({ ...entry, ...quickFire(2), sk: { 402: quickFire(4) } })],
  ["chm", "slayer", () => ({ dur: 1, clips: [[0, "slayer1", 0.2, 1, 1]] })],
  ["chm", "allSlayer", () => ({ dur: 0.7, clips: [[0, "allSlayer1", 0, 1, 1]] })],
  ["chm", "leftStride", unlessMoving(strideTo("l"))],
  ["chm", "rightStride", unlessMoving(strideTo("r"))],
  ["mol", "kingKaiser", (entry) => ({ ...closed(entry), dur: 4.9 })],
  ["pgn", "tornado_cast", (entry) => ({ ...closed(entry), dur: 0.4 })],
  ["mol", "assemble1", closed],
  [
    "mol",
    "advanceRepair",
    (entry, { skills }) => {
      addMissing(skills, "advanceRepair0", standing());
      return { ...closed(entry), dur: 600 };
    },
  ],
  [
    "pnd",
    "roll",
    unlessMoving(
      movesByLevel(2, (g) => [
        [0, 6 + 4 * g, "f"],
        [0.1, 4 + 3 * g, "f"],
        [0.8, 0, "f"],
      ]),
    ),
  ],
  [
    "whl",
    "shieldRush",
    unlessMoving(
      movesByLevel(2, (g) => [
        [0, 0, "f"],
        [0.2, 6 * g, "f"],
        [0.4, 0, "f"],
      ]),
    ),
  ],
  [
    "cat",
    "backflip",
    unlessLevelled(
      movesByLevel(2, (g) => [
        [0, 0, "f"],
        [0.15, 4, "f"],
        [0.4, 6 + 4 * g, "f"],
        [0.8, 0, "f"],
      ]),
    ),
  ],
  [
    "cat",
    "supportFire",
    (entry, { skills }) => {
      addMissing(skills, "supportFire0", standing());
      return { ...entry, dur: 600 };
    },
  ],
  ["rab", "medicalShot", quickMedicalShot],
  ["rab", "millionaire", (entry) => ({ ...entry, dur: 4.05, hits: [1, 1.7, 2.2, 2.9, 3.4, 4] })],
  [
    "rab",
    "truceTrading2",
    (entry, { skills }) => {
      skills.set("truceTradingFail", { dur: 2, clips: [[0, "cry", 0.2, 2, 1]] });
      return entry;
    },
  ],
  [
    "rab",
    "contract",
    (entry, { skills }) => {
      skills.set("contractBow", { dur: 1.2, clips: [[0, "bow", 0.2, 1, 1]] });
      return { dur: 1, clips: [[0, "truceTrading", 0.2, 2, 1]], open: true, cd: entry.cd };
    },
  ],
  [
    "mol",
    "chopper",
    unlessLevelled(
      movesByLevel(3, (g) => [
        [0, 0, "f"],
        [0.7, 3, "f"],
        [1.3, 5 + g, "f"],
        [5.3, 0, "f"],
      ]),
    ),
  ],
];

/** Entries that the file lacks. */
const additions: [race: string, name: string, make: () => SkillTimeline][] = [
  ["whl", "grandTide0", () => ({ dur: 0.8, clips: [[0, "grandTide0", 0, 1, 1]], move: [[0, 2, "f"]] })],
  ["mnk", "phoenixArmor_nAttack", () => ({ dur: 0.8, clips: [[0, "root", 0.2, 1, 1]], hits: [0.4], cd: 1 })],
];

export function correctTimelines(table: TimelineTable): void {
  for (const [race, name, fix] of fixes) {
    const timelines = table.get(race);
    const entry = timelines?.skills.get(name);
    if (timelines && entry) timelines.skills.set(name, fix(entry, timelines, name));
  }
  for (const [race, name, make] of additions) {
    const skills = table.get(race)?.skills;
    if (skills) addMissing(skills, name, make());
  }
}

const mapValues = <T>(record: Record<string, T>, change: (value: T) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]));
