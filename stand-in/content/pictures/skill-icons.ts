// Icons of skills: what the skill does in front of the colours of its kind, with its level in the corner.
import { box, circle, flat, inside, light, put, stroke, type Tone } from "./draw";
import { weapons } from "./gear-icons";
import { makeOf } from "./item-makes";
import { letters } from "./letters";
import { type Sign, signs } from "./signs";

/** Grounds: fire, ice, water, earth, wind, light, dark, life, machines, mind, steel. */
const grounds = {
  fire: "#E9824F", ice: "#9CC9E6", water: "#5AA7C6", earth: "#B98A5E", wind: "#A9D2C8", light: "#F3CE6B",
  dark: "#7A669A", life: "#9CC26A", gear: "#A6A0B0", mind: "#C79AD0", steel: "#D08A76",
} as const satisfies Record<string, Tone>; // biome-ignore format: a table
type Ground = keyof typeof grounds;

// The first row that fits a skill's name gives its sign and ground; a second one that fits adds a small sign.
const rows: readonly (readonly [words: RegExp, sign: Sign, ground: Ground])[] = [
  [/lore|mastery|encarta|study/i, "book", "mind"],
  [/training/i, "fist", "life"],
  [/chainAttack/i, "chain", "steel"],
  [/chargedAttack|powder|detonate/i, "bolt", "light"],
  [/lightBreath|windCloud|arcticWind|tornado|zephyr|vortex|storm|downwash/i, "wind", "wind"],
  [/clearMind|awareness|insight|scan|gaze|farReach/i, "eye", "mind"],
  [/quickHand|quickFire|reload|pillage|disarm|swap|switch/i, "hand", "wind"],
  [/fire|flame|blaze|burn|lava|lavu|magma|ignition|inferno|napalm|phoenix|heat|crimson|volcan|buiten|runicFlame/i, "flame", "fire"],
  [/ice|frozen|snow|blizzard|arctic|zero|frost|gorgon/i, "snow", "ice"],
  [/thunder|raijin|tesla|bolt|shock|missile|ray/i, "bolt", "light"],
  [/heal|life|revive|resurrection|revital|rejuven|remedy|breathe|secondWind/i, "heart", "life"],
  [/shield|armor|protect|barrier|immun|guard|bunker|repel|seal/i, "shield", "steel"],
  [/wall|reverse|reflect|mirror/i, "wall", "steel"],
  [/water|wave|hydro|bubble|tide|sea|manaV|mpT|drain|wash|whale|megalodon|malStorm|swallow/i, "drop", "water"],
  [/bubble/i, "bubble", "water"],
  [/earth|stone|rock|ground|planet|gaos|slam|trample|titan|sand|gadina|smash|rupture/i, "rock", "earth"],
  [/star|comet|meteor|heaven|holy|light|divin|grand|bless|illumin|eden|psalm|brave|crusader|lawBringer/i, "star", "light"],
  [/moon|lunar|night|dark|shadow|eclipse|feral/i, "moon", "dark"],
  [/curse|doom|death|soul|corrupt|phantasm|slayer|torment|nefarious/i, "skull", "dark"],
  [/invisib|blend|phantom|mirage|illusion|assassin/i, "ghost", "dark"],
  [/poison|venom|acid|mix|shake|miracleBlend|rust/i, "potion", "life"],
  [/sleep|lullaby|dream/i, "sleep", "mind"],
  [/confus|charm|mind|paranoia|hate|dazzle|cosmic|shift|dissolute/i, "spiral", "mind"],
  [/card|shuffle|pair|fate|copycat|mimic|seduce/i, "mask", "mind"],
  [/dice|doubleDown/i, "dice", "light"],
  [/gamble|casino|luck|gil|million|extravagance|mall|trading|contract/i, "coin", "light"],
  [/drill|machine|gyro|turret|kaiser|factory|repair|capital|synchro|bot|chopper|saw|roller/i, "gear", "gear"],
  [/mine|tnt|grenade|bomb|mortar|nuke|cart|cannon|bazooka|barrage/i, "aim", "gear"],
  [/shot|volley|aim|prison|entrapment|cross/i, "aim", "steel"],
  [/roll|step|stride|rush|lunge|backflip|bounce|blink|leap|jump|pace|dash|assault/i, "boot", "wind"],
  [/fist|punch|palm|strike|pummel|kenn?$|blow|ashura|instinct|brute/i, "fist", "steel"],
  [/provoke|warcry|call|callToArm|honor|song/i, "horn", "fire"],
  [/tent|camp/i, "tent", "earth"],
  [/feather|wing|falcon|crane|dragon|sky/i, "wing", "wind"],
  [/summon|spirit|unsummon|wild|monkey|tiger|backpack/i, "paw", "life"],
  [/mana|cast|intellect|channel|focus/i, "drop", "mind"],
  [/time|stasis/i, "hourglass", "mind"],
  [/needle|sticky|web|gum|bind/i, "web", "earth"],
  [/knight|king|emperor/i, "crown", "light"],
  [/clear|cleanse|pacify|tear/i, "plus", "life"],
  [/enrage|overPower|rage/i, "bolt", "fire"],
  [/chain|lock|grab/i, "chain", "steel"],
  [/drunken/i, "mug", "earth"],
]; // biome-ignore format: a table

/** Words count where a word of the name begins, or dice would be made of ice. */
function fits(words: RegExp, name: string): boolean {
  const here = new RegExp(words.source, "iy");
  return [...name.matchAll(/^|[A-Z]|(?<=\d)[a-z]/g)].some(({ index }) => {
    here.lastIndex = index;
    return here.test(name);
  });
}

const tile = box(1.5, 1.5, 61, 61, 12);

/** A number from a name, so that skills of one kind still differ. */
const numberOf = (name: string): number =>
  [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7);

const patterns: readonly ((tone: Tone) => string)[] = [
  (tone) => Array.from({ length: 9 }, (_, i) => put(flat("M0 0L-5 -50H5Z", tone, 0.5), { x: 32, y: 34, turn: i * 40 })).join(""),
  (tone) => flat(circle(32, 32, 25), tone, 0.55),
  (tone) => [-2, 0, 2, 4, 6].map((i) => flat(`M${i * 12 - 8} 64L${i * 12 + 24} 0H${i * 12 + 36}L${i * 12 + 4} 64Z`, tone, 0.45)).join(""),
  (tone) => flat("M0 40Q16 28 32 40T64 40V64H0Z", tone, 0.55),
  (tone) => flat("M32 2L62 32L32 62L2 32Z", tone, 0.5),
]; // biome-ignore format: drawings

/** How the sign stands: alone, leaning, twice, or in a row of three. */
const stands: readonly ((sign: string) => string)[] = [
  (sign) => put(sign, { x: 8, y: 7, scale: 0.75 }),
  (sign) => put(put(sign, { x: -32, y: -32 }), { x: 32, y: 31, turn: -16, scale: 0.78 }),
  (sign) => put(sign, { x: 26, y: 3, scale: 0.54 }) + put(sign, { x: 4, y: 18, scale: 0.62 }),
  (sign) => [[2, 22], [32, 22], [15, 2]].map(([x = 0, y = 0]) => put(sign, { x, y, scale: 0.48 })).join(""),
]; // biome-ignore format: drawings

/** The icon of a skill by its name in the code, such as "skyDrill"; the race's own weapon stands in for what no row knows. */
export function skillIcon(race: string, name: string, { step = "", passive = false, number = 0 }): string {
  const found = rows.filter(([words]) => fits(words, name));
  const [first, second] = found;
  const tone = grounds[first?.[2] ?? "steel"];
  const chance = numberOf(name);
  const pattern = passive ? patterns[1] : patterns[chance % patterns.length];
  const ground = flat(tile, tone) + inside(tile, pattern?.(light(tone, 0.5)) ?? "");
  const weapon = () => (weapons[race] ?? weapons["all"])?.(makeOf("w", 1 + (chance % 10))) ?? "";
  const stand = stands[number > 0 ? 0 : Math.floor(chance / 5) % stands.length];
  const main = stand?.(first ? signs[first[1]]() : weapon()) ?? "";
  const extra =
    second && second[1] !== first?.[1] ? put(signs[second[1]](), { x: 2, y: 37, scale: 0.38 }) : "";
  const word = (text: string, x: number, y: number, anchor: "start" | "end") =>
    letters(text, x, y, { size: 17, tone: "Cream", edge: "Ink", edgeWidth: 2.6, anchor });
  return (
    ground +
    main +
    extra +
    (number > 0 ? word(String(number), 5, 19, "start") : "") +
    (step ? word(step, 60, 59, "end") : "") +
    stroke(tile, "Ink", 3)
  );
}
