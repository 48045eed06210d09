// The pictures of all statuses: a sign on a green, red or sandy ground, with an arrow for more or less of it.
import { box, form, light, poly, put, type Tone } from "./draw";
import type { Picture } from "./gallery";
import { type Sign, signs } from "./signs";

/**
 * In the table below, rows with an upward arrow stand on this ground and rows with a downward one
 * on the next. The ground is still a column of its own, because a row with change 0 has no arrow
 * and may take any of the three.
 */
const good: Tone = "#CFE3A2";
const bad: Tone = "#E9A08C";
/**
 * Used only in rows without an arrow, so the tone is all that sets "wet" (drop, 0) apart in kind
 * from "clear" (drop, 0, good).
 */
const other: Tone = "#F0D9A8";

// [sign, change, ground, statuses]. Statuses that share a sign differ by their ground and by the edge round it.
const rows: readonly (readonly [sign: Sign, change: -1 | 0 | 1, ground: Tone, names: string])[] = [
  ["sword", 1, good, "atkUp damagePlus boost"],
  ["sword", -1, bad, "atkDown powerBreak"],
  ["sword", 0, good, "fatalStrike holySword comboPlus sealOfAttack"],
  ["sword", 0, bad, "cut slayerMark"],
  ["shield", 1, good, "defUp hardenSkin"],
  ["shield", -1, bad, "defDown armorBreak noShield"],
  ["shield", 0, good, "ironShield diamondShield perfectShield shield seaAegis kingdomKnight holyArmor perfectArmor sealOfDefense"],
  ["boot", 1, good, "agiUp speedBoost rapidTrance"],
  ["boot", -1, bad, "agiDown maim"],
  ["heart", 1, good, "vitUp lifeBoost hpRegen rejuvenate"],
  ["heart", -1, bad, "vitDown hpSap hpDrain bleed"],
  ["heart", 0, good, "autoLife revive salvation remedy"],
  ["heart", 0, bad, "loveBind charm"],
  ["star", 1, good, "magUp magicBoost honor valor"],
  ["star", -1, bad, "magDown"],
  ["star", 0, good, "bless sanctuary illuminate multiCast instantCast massCast worldEncarta"],
  ["smile", 1, good, "chaUp"],
  ["smile", -1, bad, "chaDown shame"],
  ["smile", 0, other, "happy"],
  ["gear", 1, good, "talUp astralShift"],
  ["gear", -1, bad, "talDown"],
  ["gear", 0, good, "synchroMole"],
  ["clover", 1, good, "lckUp fortune"],
  ["clover", -1, bad, "lckDown"],
  ["clover", 0, good, "miracleDrop damageRoulette"],
  ["drop", 1, good, "mpRegen"],
  ["drop", -1, bad, "mpSap mpDrain manaBurn"],
  ["drop", 0, other, "wet wash sad"],
  ["drop", 0, good, "clear cleanse"],
  ["bolt", 1, good, "heat awake enrage"],
  ["bolt", -1, bad, "spSap spDrain"],
  ["bolt", 0, bad, "paralysis afterShock"],
  ["bolt", 0, good, "overPower berserkerRush furyTrance"],
  ["flame", 0, bad, "burn ignite inferno provoke"],
  ["flame", 0, good, "runicFlame fireKeep phoenixSoul fireAvatar flameOfReggu lavu"],
  ["snow", 0, bad, "ice frost snowMan snowBall freeze"],
  ["snow", 0, good, "iceShield"],
  ["skull", 0, bad, "death ko doom curse netherBane"],
  ["skull", -1, bad, "koSap koDrain"],
  ["skull", 0, good, "livingDead darkRitual"],
  ["potion", 0, bad, "poison venomShock acid corruption plague dissolute"],
  ["potion", 0, good, "drunken"],
  ["mug", 0, bad, "drunk"],
  ["lock", 0, other, "lock"],
  ["lock", 0, bad, "artCancel disarm"],
  ["chain", 0, bad, "grab groundLock elementalBound lightBind"],
  ["web", 0, bad, "sticky needlePrison"],
  ["rock", 0, bad, "petrify heavy"],
  ["rock", 0, good, "titanForm earthForm runicSand sealOfEarth"],
  ["wall", 0, good, "repel reflect reverse bunker"],
  ["wall", 0, other, "noForce"],
  ["bubble", 0, good, "bubbleShield immunity noDamage noKo"],
  ["eye", 0, good, "awareness insight focusIntellect"],
  ["eye", -1, bad, "blind"],
  ["ghost", 0, good, "hide invisible blend noHate"],
  ["ghost", 0, bad, "fear phantomBane nightmare darkStalker chiroptophobia"],
  ["moon", 0, good, "lunarEclipse guardianOfTheNight darkEdge holyWolf"],
  ["sleep", 0, bad, "sleep coma"],
  ["spiral", 0, bad, "confuse mindControl stun"],
  ["spiral", 0, good, "cosmicRift cosmicFriday dispell"],
  ["flag", 0, other, "redFlag yellowFlag blueFlag whiteFlag"],
  ["tent", 0, good, "tent"],
  ["wind", 0, good, "spiritOfWind zephyrLore float"],
  ["wing", 0, good, "wing sealOfHeaven"],
  ["feather", 0, good, "feather"],
  ["fist", 0, good, "ashura delayQi holdCharge lastHope"],
  ["mask", 0, good, "mimic allMimic transform"],
  ["mask", 0, bad, "blackServant bloodCarnage"],
  ["hand", 0, bad, "swallow pillage"],
  ["hand", 0, good, "gobble gobbleUp"],
  ["crown", 0, good, "overLord"],
  ["crown", 0, bad, "overPresence"],
  ["bug", 0, bad, "nemesisLarva"],
  ["aim", 0, bad, "puncture amplifyDamage"],
  ["hourglass", 0, bad, "rust rustyDecay"],
  ["paw", 0, other, "mount"],
  ["paw", 0, good, "ja jaSoul buiten buitenSoul gadinaSoul gaosSoul"],
  ["plus", 0, good, "enlarge food resilient"],
  ["arrowLeft", 0, good, "reduce"],
]; // biome-ignore format: a table

const edges: readonly Tone[] = [
  "Ink",
  "Bark",
  "Pine",
  "Plum",
  "#4A5C94",
  "#9A6A1C",
  "#2F7A86",
  "#87405F",
  "#6B6470",
];
/**
 * Keyed by the status name exactly as the table spells it, capitals included. redFlag has no
 * entry, so the lookup gives undefined for it and signs.flag is called without a tone.
 */
const flags: Readonly<Record<string, Tone>> = { yellowFlag: "Honey", blueFlag: "Water", whiteFlag: "Snow" };

/**
 * The outline is centred on 0,0 and reaches 9 units each way, so half a turn makes the down arrow
 * without moving it. Placed at 51,51 it covers 42 to 60, the lower right corner of the 64-unit
 * tile.
 */
const arrow = (up: boolean): string =>
  put(form(poly(0, -9, 9, 1, 4, 1, 4, 9, -4, 9, -4, 1, -9, 1), up ? "Leaf" : "Brick", { line: 2.6 }), {
    x: 51,
    y: 51,
    turn: up ? 0 : 180,
  });

/** One status has no picture: the client then writes its name. */
export const statusWithoutPicture = "chiroptophobia";

/**
 * Each name in a row becomes one picture, and its place i in that row picks the shade and the
 * edge. Putting a name in the middle therefore recolours those after it. The filter runs before
 * the count, so the skipped status uses up no edge. As i starts again at 0 in each row, two rows
 * with the same sign, change and ground would give equal pictures.
 */
export const statusPictures: readonly Picture[] = rows.flatMap(([sign, change, ground, names]) =>
  names
    .split(" ")
    .filter((name) => name !== statusWithoutPicture)
    .map((name, i): Picture => {
      // Odd places get the lighter ground. The longest row has nine names, as many as there are
      // edges. A tenth would fall back to Ink on the light ground, but an eleventh (i = 10) would
      // look just like the first.
      const tile = form(box(2.5, 2.5, 59, 59, 14), i % 2 ? light(ground, 0.35) : ground, {
        line: 5,
        depth: 0.5,
        ink: edges[i] ?? "Ink",
      });
      // A sign drawn on 64 units shrinks to 44, and the offset of 10 centres it: 10 + 44 + 10 =
      // 64. Only the flag takes a tone from the status name, so it is called apart from the
      // others.
      const mark = put(sign === "flag" ? signs.flag(flags[name]) : signs[sign](), {
        x: 10,
        y: 10,
        scale: 44 / 64,
      });
      // Later parts cover earlier ones: the arrow starts at 42 and the sign's space ends at 54, so
      // the arrow has to come last.
      const body = tile + mark + (change === 0 ? "" : arrow(change > 0));
      // Everything above is drawn on 64 units, and the half scale brings it to the 32 by 32
      // picture. Only the path is in lower case ("atkUp" gives status/atkup), so two names that
      // differ just in capitals would share one path.
      return [`status/${name.toLowerCase()}`, 32, 32, put(body, { scale: 0.5 })];
    }),
);
