// The motions of skills and attacks: which clips show them, when their last blow falls, and how soon they are ready again.
import { type OwnClip, ownClips } from "../heroes/strikes";
import { raceContent } from "../skills";
import { dash, type MoveRow, type Timeline } from "../skills/race-content";
import { skillAnims } from "./race-skills";

/**
 * Seconds until the last blow, which the motion must outlast; "4+2" is 4 and 2 more for each level. What isn't here has
 * its blow early.
 */
const blows: Readonly<Record<string, string>> = {
  cat: `luckyCard .8, luckyDice .8, grandCasinoArcade 4.4+5.4, flyingDagger 1, forwardLunge .7, reverseThrust .7,
    backflip .8, heartRipper1 1.2, finishingBlow1 2, disarm 1, bleed 1, moonStorm 1, deltaStrike 2.9, pillagePlunge .9`,
  pnd: `roll .8, rollAround 5.5, threeStep 1.3, rushingFalcon .7, qiStrike1 1.2+1, tigerToss .7, risingDragons 2.1,
    ashura .8, drunkenFist .9, waterMonkey .7, waterCrane .9, windCloud 3.2, rainStorm 2.2, lotusPalm 1.4,
    heavenPalm 2.6, fuujinKen 8.6, raijinKen 5.5, climbingCliff 1.5, crumblingMountain 2.2`,
  whl: `sweep 1.4, peninsulaImpale 1.3+1.2, peninsulaRound 1.8+.8, whaleWave .7, malStorm 1.6, megalodon 4,
    bowlingWhale 7, grandTide 2, swallow 1.9`,
  shp: "soulOfArms 9.8",
  chm: "needlePrison .8, massShot 1.2, tormentRain 1.2, leftStride .4+.9, rightStride .4+.9, allSlain 1, tent .9, zeroShot 1, thunderDragon 3.3",
  mol: `mortarShot .3+.4, megaDrill .7, chopper 4.9, sawMachine 1, bazooka 1.5, teslaCoil 2.2, rollerMachine 2.8,
    kingKaiser 4.9`,
};
const usualBlow = 0.6;

const words = (text: string): string[] => text.split(/\s+/).filter(Boolean);

/** Skills with a cast bar before their motion. */
const withBar: Readonly<Record<string, string>> = {
  whl: "heavyWeight hydroBlast megalodon",
  shp: "sleep lightBind overHeal divinitySword divinitySpear divinityAxe worldEncarta",
  chm: "finalEntrapment tent markOfSlayer",
  rab: "mix shake miracleBlend",
  bat: `phantomBane dissolute corruption curse doom blind confusion shame hateTransfer swap dreamDazzle phantasmBlast charm
    paranoia shatteringDream mimic darkStalker mirageOrb shadowIllusion nightmare mindControl`,
  mnk: "fireBall worldIgnition groundLock stoneHammer volcanicEruption",
  pgn: `manaMissile manaBurn frozenBlast iceBlock fallingComets meteora snowMan snowBall absoluteZero arcticWind tornado
    blizzard cosmicFriday`,
};

/** Motions that other skills start, or that serve several. */
const startedByCode: Readonly<Record<string, string>> = {
  cat: "nineLives",
  pnd: "grab qiStrike2 climbingCliff crumblingMountain",
  chm: "slayer_fire allSlayer_fire allSlain",
  mol: "assemble1",
};
/** These are shown by the motions of others. */
export const shownByOthers: ReadonlySet<string> = new Set([
  "barrelBot",
  "autoGyroGun",
  "warCapital",
  "counter",
]);

const moves: Readonly<Record<string, readonly MoveRow[]>> = {
  forwardLunge: dash(12),
  reverseThrust: dash(12, 0.2, 0.5, "b"),
  moonStorm: dash(15, 0.2, 0.8),
  pillagePlunge: dash(12, 0.3, 0.7),
  rollAround: dash(6, 0, 5.4),
  towerRush: dash(14, 0, 0.3),
  rushingFalcon: dash(12),
  bowlingWhale: dash(6, 0.2, 6.9),
};

const hits: Readonly<Record<string, readonly number[]>> = {
  nAttack1: [0.35],
  nAttack2: [0.35],
  nAttack3: [0.35],
  nAttack4: [0.35, 0.6],
};

/** The first that fits shows a skill that has no clip of its own. */
const looks: readonly (readonly [test: RegExp, clip: string])[] = [
  [
    /Shot|Fire$|Dagger|Card|Dice|Arrow|javelin|Shield$|Grenade|Cluster|missile|Volley|needle|Ball|snow/i,
    "throw",
  ],
  [/slam|Smash|Hammer|Storm$|Stun|Dragon|falling|meteora|leap|Tide|Break/i, "leap"],
  [/spin|tornado|roll|Round|song|Wave|Saw|chopper|sweep|Wind/i, "spin"],
  [/Lunge|Thrust|Impale|Fang|Drill|Strike|Palm|Bite|Punch|Plunge|Blow/i, "thrust"],
  [/mine|tnt|tent|trap|campFire|bunker|hide|Blend|dig/i, "crouch"],
];

/** The motion around the last blow; a long one repeats its clip. */
function motion(clip: string, blow: number, more: Partial<Timeline> = {}): Timeline {
  const dur = Math.round(Math.max(0.8, blow + 0.25) * 100) / 100;
  return { dur, clips: [[0, clip, 0.1, dur > 1.6 ? 2 : 1, 1]], ...more };
}

function blowsOf(race: string, name: string): (level: number) => number {
  const found = (blows[race] ?? "").split(",").find((row) => row.trim().startsWith(`${name} `));
  const [first = usualBlow, more = 0] = found ? (words(found)[1] ?? "").split("+").map(Number) : [];
  return (level) => first + more * level;
}

function skillMotion(race: string, name: string, own: ReadonlySet<string>, helps: boolean): Timeline {
  const look = looks.find(([test]) => test.test(name))?.[1] ?? "swing";
  const clip = own.has(name) ? name : helps ? "raise" : look;
  const move = moves[name];
  const more = { ...(move && { move }) };
  const blow = blowsOf(race, name);
  const at = (level: number) => motion(clip, blow(level), { ...more, ...(helps && { apply: 0.4 }) });
  if (blow(1) === blow(2)) return at(1);
  return { ...at(1), lv: Object.fromEntries([2, 3, 4, 5].map((level) => [level, at(level)])) };
}

/** A blow of the normal attack, or another move that has a clip of its own. */
const ownMotion = (race: string, { name, length }: OwnClip): Timeline => ({
  dur: length,
  clips: [[0, name, 0.1, 1, 1]],
  ...(race === "wlf" && hits[name] && { hits: hits[name] }),
  ...(name.startsWith("nAttack") && { cd: Math.round((length + 0.2) * 100) / 100 }),
});

const castTimes = [3, 3, 2, 2, 1];
const cooldown = [6, 6, 5, 5, 4];

/** Everything that effects/anims.json holds of a race. */
export function raceTimelines(race: string): Record<string, unknown> {
  const clips = ownClips(race);
  const own = new Set(clips.map(({ name }) => name));
  const bars = new Set(words(withBar[race] ?? ""));
  const helpful = new Set(skillAnims(race, "support"));
  const skills = skillAnims(race).filter((name) => !shownByOthers.has(name));
  const table: Record<string, unknown> = {};
  const casts: Record<string, unknown> = {};
  const cooldowns: Record<string, unknown> = {};
  // Some clips are only parts of a motion.
  for (const clip of clips)
    if (!/layer\d|quickFire/.test(clip.name)) table[clip.name] = ownMotion(race, clip);
  for (const name of [...skills, ...words(startedByCode[race] ?? "")]) {
    const made = skillMotion(race, name, own, helpful.has(name));
    if (!bars.has(name)) {
      table[name] = made;
      continue;
    }
    const release = `${name}_cast`;
    const waiting = {
      dur: 1,
      clips: [
        [0, "cast1", 0.2, 1, 1],
        [0.7, "cast2", 0.1, 2, 1],
      ],
    };
    const long = made.dur > 1.6;
    table[release] = long ? made : { ...made, clips: [[0, "cast3", 0.1, 1, 1]] };
    casts[name] = { release, lead: 0.7, time: castTimes, tl: waiting, cd: cooldown };
  }
  // The bar is wait enough for those who cast all the time.
  for (const name of skillAnims(race))
    if (!bars.has(name) || (race !== "mnk" && race !== "pgn")) cooldowns[name] = { s: cooldown, agi: true };
  return { ...table, ...raceContent[race]?.motions, _cast: casts, _cd: cooldowns, _cdStart: {} };
}
