// What each status looks like. Good ones rise and circle in warm light; bad ones sink, drip or hold the body fast.
import { type Mesh, merge, paint, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { lathe } from "../kit/shapes";
import {
  bright,
  cards,
  type Effect,
  type Effects,
  type Part,
  rim,
  ring,
  sparks,
  spiral,
  upright,
} from "./parts";
import { allRound, flame } from "./props";
import {
  around,
  ball,
  gem,
  ghostly,
  halo,
  ice,
  lasting,
  motes,
  orbit,
  phantom,
  shield,
  solid,
  spike,
  star,
  sword,
} from "./status-parts";
import { brokenRing } from "./strokes";
import { aura, burst } from "./templates";

/**
 * Short names keep the table of looks below at one line a row. The colour ice used there isn't
 * from the palette but comes with the status parts.
 */
const { Apricot, Bark, Brick, Cream, Honey, Ink, Leaf, Moss, Night, Plum, Rose, Sand, Snow, Stone, Water } =
  palette;
/**
 * Kept unbrightened, so that smoke and skulls can use it as it is; the broken ring of the curse
 * brightens it on the spot.
 */
const violet = mix(Plum, Rose, 0.25);

/** What he has been given, in pictures that rise beside him. */
const given = (of: Colour, tex: string, size = 0.24, number = 5): Effect =>
  lasting(motes(bright(of), tex, 0.4, size, number));
/** Signs that come and go where they are, each for so long. */
const blinking = (
  of: Colour,
  tex: string,
  size: number,
  seconds: number,
  number = 1,
  box: Vec3 = [0, 0, 0],
): Part =>
  cards(of, {
    tex,
    number,
    time: 1.1 * seconds,
    life: seconds,
    size: [0.8 * size, size],
    box,
    speed: 0,
    repeat: true,
    at: [0, box[1] > 0 ? 0.5 : 1.2, 0],
  });
/** What has a point now hangs head down. */
const upsideDown = (part: Part): Part => ({
  ...part,
  c: { ImageEmitter: { ...(part.c?.["ImageEmitter"] as object), startAngle: -Math.PI / 2 } },
});
/** It spreads round the feet. */
const puddle = (of: Colour): Part =>
  cards(of, {
    tex: "smoke",
    covers: true,
    mode: 1,
    number: 2,
    time: 2,
    life: 2,
    size: [0.7, 1.1],
    box: [0, 0, 0],
    speed: 0,
    strength: 0.7,
    repeat: true,
    at: [0, 0.03, 0],
  });
/**
 * The negative speed makes the pictures go down, where given uses 0.4 to let them rise. The colour
 * is taken as it comes, without brightening, which keeps confetti and flakes dull beside the good
 * statuses.
 */
const sinking = (of: Colour, tex = "drop"): Effect => lasting(motes(of, tex, -0.45));
/**
 * A glowing rim round the whole body. The cosmicRift row repeats the same measures by hand because
 * it adds twinkles, so a change of size here should be made there too.
 */
const sphere = (of: Colour): Effect => lasting(rim(bright(of), 1.35, 0.5, 2, true));
/**
 * Five large puffs that rise at 0.25, slower than the 0.4 of given. The plague wears it.
 */
const mist = (of: Colour): Effect => lasting(motes(of, "smoke", 0.25, 0.45, 5));
/** Cloth of two colours, a floor board and a way in. */
const tent = (): Mesh => {
  // A cone in two slopes, from radius 0.8 at the ground to a point at 1.3. Its ten sides go with
  // the ten stripes painted next.
  const cloth = lathe({
    profile: [
      [0.8, 0],
      [0.45, 0.6],
      [0, 1.3],
    ],
    colour: Moss,
    sides: 10,
    crease: 10,
  });
  // Colours by direction and not by place: x and z come from the second vector the callback gets.
  // Five times the angle over pi, plus a half, changes its rounded value every 36 degrees. At 18
  // degrees it is 1, which is odd and keeps the Moss; at 54 it is 2 and becomes Cream. At -54 it
  // is -1, whose remainder is -1, still counted as true, so the stripes alternate on the negative
  // side as well.
  const striped = paint(cloth, (_at, [x, , z], now) =>
    Math.round((5 * Math.atan2(x, z)) / Math.PI + 0.5) % 2 ? now : Cream,
  );
  // The way in is a dark spike set towards -z. Its distance of 0.7 from the middle is a little
  // less than the cloth's foot radius of 0.8.
  const door = (colour: Colour, wide: number, out: number): Mesh =>
    place(spike(colour, 0.8, wide, 29), { at: [0, 0, -out], scale: [1, 1, 1] });
  // Cloth and door become one mesh, after the stripes are painted, so the door keeps its Ink. The
  // small ball that the tent row adds sits at 1.3, right on the tip.
  return merge(striped, door(Ink, 0.24, 0.7));
};
/**
 * One colour for the flakes, the halo and the puddle of the rust row, so that they read as the
 * same stuff.
 */
const rust = mix(Bark, Apricot, 0.5);
/**
 * Already brightened here, so its row hands it to drops, smoke and puddle without doing it again.
 */
const acid = bright(mix(Honey, Leaf, 0.5));
/**
 * Nearly half Ink, for the dark spikes that stand round a corrupted body.
 */
const thorn = mix(Plum, Ink, 0.45);
/**
 * Three stars at height 1 that take 1.1 for a round. The name is passed through to orbit and has
 * to be the key of the effect; the table hands it in that way. Confusion uses Rose and a stun
 * Honey, so the two can be told apart by colour.
 */
const dizzy = (name: string, of: Colour): Effect =>
  orbit(name, star(of, 0.14), { count: 3, radius: 0.32, high: 1, period: 1.1, shine: true });

/** Tongues of fire all round a body of one metre. Two rounds of unequal length leave no moment without any. */
const burning = (of: Colour, number: number): Effect => {
  // The number counts tongues per second, so it is multiplied by the length of the round and both
  // layers are equally dense: 24 gives 29 for a round of 1.2 and 18 for one of 0.75. Without this
  // the shorter round would burn much thicker. Each tongue shrinks to a fifth of its size while it
  // rises.
  const tongues = (size: number, up: number, time: number): Part =>
    upright(
      cards(of, {
        tex: "flame",
        number: Math.round(number * time),
        time,
        life: 0.45,
        size: [size, 0.2 * size],
        box: [0.5, 0.4, 0.5],
        speed: 0.05,
        rise: [0, 0.5, 0],
        repeat: true,
        at: [0, up, 0],
      }),
    );
  // Large tongues in long rounds, smaller and slightly lower ones in short rounds. The rounds
  // begin together only every 6 seconds, after five of the one and eight of the other. The
  // negative heights fit an effect hung at the middle of the body, as the look for burn asks.
  return lasting(tongues(0.46, -0.12, 1.2), tongues(0.36, -0.16, 0.75));
};

/** By the statuses that wear each. Its effect is named as the first of them. */
// biome-ignore format: one look a line
const worn: Readonly<Record<string, (name: string) => Effect>> = {
  // Stronger
  "valor atkUp overPower furyTrance comboPlus damagePlus lastHope fatalStrike": () => given(mix(Honey, Apricot, 0.5), "sword", 0.36, 6),
  "berserkerRush ashura rapidTrance zephyrLore":    () => lasting(spiral(bright(Honey), { from: 0.45, to: 0.3, wide: 0.12, rise: 1, repeat: true })),
  "fortune lckUp damageRoulette":                   () => given(Snow, "coin"),
  "honor":                                          () => lasting(upright(blinking(bright(Honey), "crown", 0.34, 3))),
  "lunarEclipse":                                   () => given(violet, "crescent"),
  "instantCast massCast focusIntellect astralShift": (name) => orbit(name, gem(violet, 0.045), { radius: 0.36, high: 0.85, period: 1.6 }),
  "runicFlame fireKeep heat":                       () => given(Apricot, "flame"),
  "runicSand":                                      () => lasting(motes(Sand, "confetti", 0.5), halo(Sand)),
  "phoenixSoul jaSoul gadinaSoul buitenSoul gaosSoul": (name) => orbit(name, gem(Apricot, 0.06), { count: 1, high: 0.8 }),
  "holySword":                                      (name) => orbit(name, sword(Cream), { count: 2 }),
  "darkEdge":                                       (name) => orbit(name, sword(Plum), { count: 2 }),
  "holyWolf":                                       (name) => orbit(name, merge(shield(Honey), place(sword(Cream), { at: [0, 0.04, -0.04], scale: 1.3 })), { beside: [halo(bright(Honey))] }),
  "feather wing float":                             () => lasting(motes(Snow, "feather", -0.2, 0.2, 4)),
  "rejuvenate remedy hpRegen boost":                () => given(Leaf, "cross", 0.2, 6),
  "illuminate":                                     () => given(Honey, "glow", 0.2, 7),
  "autoLife":                                       () => lasting(ring(bright(Honey), { from: 0.2, to: 0.2, wide: 0.09, life: 2, repeat: true, up: 1.16 })),
  "sealOfAttack sealOfHeaven":                      () => lasting(halo(bright(Brick))),
  "sealOfDefense sealOfEarth sanctuary":            () => lasting(halo(bright(Water))),
  // Guarded
  "ironShield defUp hardenSkin":                    (name) => orbit(name, shield(Stone)),
  "diamondShield":                                  (name) => orbit(name, gem(Snow)),
  "perfectShield perfectArmor holyArmor worldEncarta": (name) => orbit(name, shield(Honey), { count: 4 }),
  "iceShield":                                      (name) => orbit(name, gem(ice), { count: 5, period: 4 }),
  "bubbleShield seaAegis":                          () => sphere(Water),
  "salvation noDamage repel":                       () => sphere(Honey),
  "reverse immunity":                               () => sphere(Leaf),
  "cosmicRift":                                     () => lasting(rim(violet, 1.35, 0.5, 2, true), motes(Snow, "twinkle", 0)),
  "bunker":                                         () => lasting(...allRound(3, solid(...[0, 40, 80].flatMap((turn) => [place(ball([0.46, 0.22, 0.26], [0, 0.1, 0.62], Sand), { turn: [0, turn, 0] }), place(ball([0.42, 0.2, 0.24], [0, 0.27, 0.58], mix(Sand, Bark, 0.3)), { turn: [0, turn + 20, 0] })])))),
  "tent":                                           () => lasting(solid(tent(), ball(0.12, [0, 1.3, 0], Brick, 0))),
  // Weaker
  "atkDown powerBreak":                             () => lasting(upsideDown(motes(mix(Plum, Night, 0.3), "sword", -0.5, 0.38, 7))),
  "fear":                                           () => lasting(upright(blinking(Snow, "alarm", 0.5, 0.6, 3)), { ...motes(bright(Water), "drop", -0.25, 0.2, 6), at: [0, 1, 0] }),
  "defDown armorBreak amplifyDamage pillage":       () => sinking(Stone, "confetti"),
  "acid":                                           () => lasting(motes(acid, "drop", -0.6, 0.22, 8), motes(acid, "smoke", 0.35, 0.32, 4), puddle(acid)),
  "rust rustyDecay":                                () => lasting(motes(rust, "confetti", -0.6, 0.24, 9), halo(rust), puddle(rust)),
  "bleed maim bloodCarnage":                        () => lasting(motes(mix(Brick, Plum, 0.15), "drop", -0.7, 0.24, 9), puddle(mix(Brick, Plum, 0.25))),
  "wet":                                            () => sinking(Water),
  "ice":                                            () => sinking(Snow, "flake"),
  "curse":                                          () => lasting(brokenRing(bright(violet), 0.4, 1.12), motes(violet, "smoke", 0.2, 0.35, 3)),
  "corruption":                                     () => lasting(ghostly(around(7, 0.42, (i) => spike(thorn, 0.45 + 0.12 * (i % 2), 0.06, -24)))),
  "dissolute":                                      () => lasting({ ...motes(bright(Water), "confetti", -0.7, 0.13, 12) }),
  "phantomBane":                                    (name) => orbit(name, phantom(ice), { count: 2, high: 0.85, period: 2.4, ghosts: true }),
  "netherBane":                                     (name) => orbit(name, phantom(Brick), { count: 2, high: 0.5, period: 3, ghosts: true }),
  "nightmare":                                      () => lasting({ ...motes(Night, "smoke", 0.1, 0.42, 5), at: [0, 1.15, 0] }, { ...motes(violet, "zzz", 0.3, 0.3, 2), at: [0, 1.2, 0] }),
  "doom slayerMark":                                () => lasting({ ...motes(violet, "skull", 0.15, 0.3, 2), at: [0, 1.1, 0] }),
  "blind":                                          () => lasting({ ...motes(Night, "smoke", 0, 0.6, 8), at: [0, 0.8, 0], scale: 0.7 }),
  "confuse drunk drunken":                          (name) => dizzy(name, Rose),
  "stun":                                           (name) => dizzy(name, Honey),
  "charm loveBind":                                 () => lasting(motes(Rose, "heart", 0.4, 0.16, 4)),
  "mindControl blackServant":                       (name) => orbit(name, gem(Plum, 0.045), { count: 6, radius: 0.22, high: 1.1 }),
  "provoke":                                        () => lasting({ ...motes(Brick, "spark", 0.3, 0.22, 3), at: [0, 1, 0] }),
  // The fuse burns round him.
  "ignite":                                         (name) => orbit(name, gem(bright(Honey), 0.07), { count: 1, radius: 0.45, high: 0.7, period: 1.4, shine: true, beside: [motes(bright(Apricot), "spark", 0.5, 0.26)] }),
  // Held
  "paralysis venomShock afterShock":                () => lasting(upright(blinking(bright(Honey), "bolt", 0.5, 0.22, 3, [0.4, 0.45, 0.4]))),
  "frost freeze":                                   () => lasting(solid(around(7, 0.3, (i) => spike(ice, 0.35 + 0.12 * (i % 3), 0.12, 14))), motes(Snow, "flake", -0.3)),
  "lightBind lock":                                 (name) => orbit(name, ball([0.2, 0.07, 0.07], [0, 0, 0], Honey, 0), { count: 11, radius: 0.4, high: 0.4, period: 6 }),
  "needlePrison":                                   () => lasting(solid(around(10, 0.5, () => spike(Bark, 1, 0.03, -10)))),
  "elementalBound":                                 () => lasting(solid(around(5, 0.45, (i) => spike([Brick, Water, Moss, Honey, Plum][i], 0.5, 0.1, -18)))),
  "heavy overPresence":                             (name) => orbit(name, ball(0.2, [0, 0, 0], mix(Ink, Stone, 0.3)), { high: 0.1, period: 9 }),
  "sticky":                                         () => lasting(solid(around(5, 0.2, () => ball([0.4, 0.14, 0.4], [0, 0.02, 0], Rose)))),
  "snowBall":                                       () => lasting(solid(ball(1.25, [0, 0.55, 0], Snow, 2))),
  "snowMan":                                        () => lasting(solid(ball(0.95, [0, 0.35, 0], Snow, 2), ball(0.7, [0, 0.9, 0], Snow, 2), place(spike(Apricot, 0.22, 0.05, -90), { at: [0, 0.9, -0.35] }), ...[-0.12, 0.12].map((x) => ball(0.07, [x, 1.02, -0.3], Ink, 0)))),
};

/** Lies along -z: the ring that is made of it stands it up. */
const stake = (high: number): Effect =>
  lasting(solid(place(spike(mix(Stone, Bark, 0.4), high, 0.28 * high), { turn: [-90, 0, 0] })));

/**
 * The first name in a row stands for the whole row: "ironShield defUp hardenSkin" gives
 * ironShield. A row with a single name gives that name. Moving another name to the front renames
 * the effect, and the looks follow because they use this function too.
 */
const firstOf = (names: string): string => names.split(" ")[0];

/**
 * One effect for each row of the table, under the row's first name, which is also passed to its
 * maker so that orbit gets the same name as the key. The levels of enrage differ in their rate of
 * sparks: from 10 to 13 at level 1, up to 26 to 33 at level 5. For flameOfReggu the control that
 * burning brings is replaced by a life of 2, as it is spread before it.
 */
export const statusEffects: Effects = {
  ...Object.fromEntries(Object.entries(worn).map(([names, make]) => [firstOf(names), make(firstOf(names))])),
  ...Object.fromEntries(
    [1, 2, 3, 4, 5].map((n) => [
      `enrage${n}`,
      lasting(
        sparks(bright(Brick), { tex: "spark", rate: [6 + n * 4, 8 + n * 5], life: 0, box: [0.3, 0.2, 0.3] }),
      ),
    ]),
  ),
  // As many stars over his head as casts.
  ...Object.fromEntries(
    [1, 2].map((more) => {
      // Kept in one place because the key and the name given to orbit must be the same.
      const name = `multiCast${more}`;
      // One star more than the number in the name: multiCast1 shows two and multiCast2 three. At a
      // height of 1.35 they circle above the stars of a dizzy head, which go round at 1.
      return [
        name,
        orbit(name, star(Honey, 0.19), {
          count: more + 1,
          radius: 0.38,
          high: 1.35,
          period: 2.4,
          shine: true,
        }),
      ];
    }),
  ),
  bless: aura(bright(Honey), 2),
  burn: burning(flame, 24),
  flameOfReggu: { ...burning(Brick, 28), control: { life: 2, afterLife: 1 } },
  inferno_hit: burst(bright(Brick), 1.5),
  coma: lasting(motes(violet, "twinkle", 0.1, 0.3)),
  nemesisLarva: lasting(sparks(bright(Leaf), { rate: [10, 14], life: 0, speed: [0, 0.2, 0] })),
  plague: mist(mix(Moss, Plum, 0.4)),
  poison: lasting(
    cards(bright(Leaf), {
      tex: "bubble",
      number: 7,
      time: 1.4,
      life: 1.2,
      size: [0.1, 0.26],
      box: [0.4, 0.3, 0.4],
      rise: [0, 0.7, 0],
      repeat: true,
    }),
  ),
  sleep: lasting(
    upright(
      cards(Snow, {
        tex: "zzz",
        covers: true,
        number: 2,
        time: 2,
        life: 1.8,
        size: [0.2, 0.5],
        box: [0.05, 0.05, 0.05],
        speed: 0.1,
        rise: [0.2, 0.5, 0],
        repeat: true,
      }),
    ),
  ),
  spiritOfWind: lasting(spiral(bright(Leaf), { rise: 1.2, repeat: true })),
  groundStake: stake(0.7),
  giantLock: stake(1.6),
};

/**
 * Makes a look with a single effect of the race "status". The extra fields go into that inner
 * entry, next to fx, and not onto the look; a tint belongs to the look and is therefore added
 * outside, as poison does.
 */
const at = (fx: string, more: object = {}) => ({ fx: [{ race: "status", fx, ...more }] });
/**
 * A formula kept as text, with the body's height and radius as its variables. A height of 1.7 and
 * a radius of 0.5 give 1.8; a small body is held at 0.9 and a huge one at 4.0, so the signs stay
 * readable on both.
 */
const fitted = { scale: "clamp(height + 0.2 * radius, 0.9, 4.0)" };
/**
 * Here all names of a row get an entry, while statusEffects holds one effect for the row: atkUp
 * and overPower both point to the effect valor. To give a status an existing look, it is enough to
 * add its name to a row, after the first. A name that stood in two rows would take the look of the
 * later one.
 */
const wornLooks = Object.fromEntries(
  Object.keys(worn).flatMap((names) => names.split(" ").map((name) => [name, at(firstOf(names), fitted)])),
);
/**
 * Gives an object with one entry, to be spread after wornLooks; the other way round, the plain
 * look would win. The look is copied, so statuses sharing the effect keep their colour:
 * blackServant is darkened while mindControl, with the same gems, is not, and frost gets a tint
 * that freeze doesn't. The name has to be in the table, since otherwise the entry would hold a
 * tint and no effect.
 */
const tinted = (name: string, ...tint: number[]) => ({ [name]: { ...wornLooks[name], tint } });

/** effects/statusfx.json */
export const statusLooks: Readonly<Record<string, object>> = {
  ...wornLooks,
  ...tinted("frost", 0.6, 0.8, 1.1),
  ...tinted("ice", 0.7, 0.85, 1.05),
  ...tinted("blackServant", 0.45, 0.35, 0.55),
  ...tinted("nightmare", 0.6, 0.5, 0.75),
  sleep: at("sleep", { at: "top" }),
  poison: { ...at("poison", { at: "mid" }), tint: [0.5, 0.95, 0.5] },
  burn: at("burn", { at: "mid", scale: "clamp(height, 0.5, 3.0)" }),
  enrage: at("enrage", { lv: true, bone: "Head" }),
  multiCast: at("multiCast", { lv: true, ...fitted }),
  bless: at("bless", { once: true, world: true }),
  // The page takes the body's colour off the stone's. Of a darkened body only the features are left.
  petrify: { stone: true, tint: [0.25, 0.25, 0.25] },
  reduce: {},
  enlarge: { grow: "0.1 * lv", wep: 1.3 },
  titanForm: { grow: "0.3 * lv" },
  groundLock: {
    ring: {
      n: 6,
      step: 60,
      r: "clamp(2 * radius, 0.5, 2.0) + 0.1",
      fx: { race: "status", fx: "groundStake" },
      giant: { codes: [306, 401, 933], race: "status", fx: "giantLock" },
    },
  },
};
