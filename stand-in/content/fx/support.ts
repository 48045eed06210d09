// The effects of support: what is cast on friends, what is laid on the ground, and the borrowed skills.
import { place } from "../kit/mesh";
import { type Colour, colour, mix, palette } from "../kit/palette";
import { lathe } from "../kit/shapes";
import {
  bright,
  cards,
  type Effect,
  type Effects,
  fountain,
  type Part,
  rim,
  ring,
  sparks,
  spiral,
  streaks,
  upright,
} from "./parts";
import { ball, fireBird, gem, ghostly, lasting, ofLight, orbit, solid } from "./status-parts";
import { hues } from "./templates";

/**
 * Taken as they are, not brightened, because `flourish`, `wideField`, `seal` and `figure` call
 * `bright` themselves, while `gem` and `flask` get the plain colour.
 */
const { Apricot, Bark, Brick, Cream, Honey, Leaf, Moss, Plum, Rose, Sky, Snow, Stone, Water } = palette;
/**
 * Not the violet of structures.ts, which is a brightened Plum. This one is mixed with Rose and is
 * brightened only where a helper does it.
 */
const violet = mix(Plum, Rose, 0.3);
/** Stronger than a rose, since the green of the grass shines through it. */
const gum = colour("#FF4F9A");

/** Pictures that rise round a body; with a reach, a ring runs out as far as the skill does. */
const flourish = (of: Colour, tex: string, reach = 1.1): Effect => ({
  control: { life: 1.3, afterLife: 0.6, followPosition: true },
  tree: {
    name: "flourish",
    k: [
      ring(bright(of), { from: 0.3, to: reach, wide: 0.25 + 0.08 * reach, life: 0.9 }),
      upright(
        cards(bright(of), {
          tex,
          number: 12,
          time: 0.5,
          life: 0.9,
          size: [0.36, 0.2],
          box: [0.6, 0.4, 0.6],
          speed: 0.2,
          rise: [0, 1.3, 0],
          at: [0, 0.6, 0],
        }),
      ),
      streaks(bright(of), { number: 8, time: 0.3, from: 0.2, to: 2, spread: [0.2, 0, 0.2] }),
    ],
  },
});

/** A field's border, where it really is. It is as tall as a kerb, so that uneven ground does not swallow it. */
function border(of: Colour, radius: number): Part {
  // `from` and `to` are equal, so the ring stands still at the radius instead of running outwards:
  // a field of 12 has its border at 12 from beginning to end.
  const made = ring(bright(of), {
    from: radius,
    to: radius,
    wide: 0.3,
    life: 2,
    number: 2,
    repeat: true,
    up: 0.3,
  });
  // Starts from what `ring` has set and replaces some of it, so the spread must come first. The
  // key has to be the one under which `ring` stores its emitter: the cast hides a missing one, and
  // spreading undefined adds nothing and raises no error. Start and end height are the same, which
  // keeps the border equally tall all its life.
  const emitter = {
    ...(made.c?.["RingEmitter"] as object),
    ringTri: 48,
    EmissionPeriod: 1,
    endWidth: 0.3,
    startHeight: 0.3,
    endHeight: 0.3,
    uvTile: 16,
  };
  // `c` is replaced as a whole, so the emitter built above is the only component the part keeps;
  // its other properties come from `ring`.
  return { ...made, name: "border", c: { RingEmitter: emitter } };
}

/**
 * The radius steers three things at once: the border stands at it, a second ring runs out to it
 * from 0.5, and the sparks start in a flat box of 0.9 times its size, so 10.8 for a radius of 12.
 * `border` gets the plain colour because it brightens it itself. This `lasting` comes from
 * status-parts and takes parts only, without the life that its namesake in structures.ts wants
 * first.
 */
const wideField = (of: Colour, tex: string, radius: number, ...more: Part[]): Effect =>
  lasting(
    border(of, radius),
    ring(bright(of), { from: 0.5, to: radius, wide: 0.7, life: 2, number: 1, repeat: true, up: 0.15 }),
    sparks(bright(of), {
      tex,
      rate: [22, 26],
      energy: [1.2, 1.8],
      size: [0.3, 0.5],
      life: 0,
      box: [0.9 * radius, 0.1, 0.9 * radius],
      speed: [0, 0.8, 0],
    }),
    ...more,
  );

/**
 * With a count of 1 and a radius of 0 the gem stays on the axis instead of circling. The ring
 * begins at 0.35, well outside the gem of 0.14, so the two do not run into each other.
 */
const seal = (name: string, of: Colour): Effect =>
  orbit(name, gem(of, 0.14), {
    count: 1,
    radius: 0,
    high: 0.6,
    beside: [ring(bright(of), { from: 0.35, to: 0.6, wide: 0.2, life: 1.2, repeat: true })],
  });

/** Stands in the middle of its three seals. */
const figure = (name: string, main: Colour, second: Colour): Effect =>
  orbit(name, gem(main, 0.18), {
    radius: 0.6,
    high: 1.9,
    beside: [
      spiral(bright(second), { arms: 3, from: 1.2, to: 0.4, wide: 0.2, rise: 2, repeat: true }),
      ring(bright(main), { from: 0.5, to: 3, wide: 0.4, life: 1.8, repeat: true }),
    ],
  });

/**
 * The profile goes from the foot to the top as pairs of radius and height: widest at 0.3, a neck
 * of 0.09 at height 0.5, then a lip of 0.1 at 0.7. It begins and ends at radius 0, which closes
 * the body below and above.
 */
const flask = (of: Colour): Part =>
  solid(
    lathe({
      profile: [
        [0, 0],
        [0.28, 0.04],
        [0.3, 0.3],
        [0.09, 0.5],
        [0.1, 0.7],
        [0, 0.7],
      ],
      colour: of,
      sides: 7,
    }),
  );

/**
 * These are the arguments of `flourish` in their order, since a cast is spread straight into the
 * call; change both together. Without a reach the default of 1.1 holds and the ring is 0.338 wide,
 * while braveSpirit with 15 gets a ring 1.45 wide.
 */
type Cast = readonly [colour: Colour, picture: string, reach?: number];

/** Support skills that show at the caster. */
// biome-ignore format: one race a line
const atCaster: Readonly<Record<string, Readonly<Record<string, Cast>>>> = {
  rab: { rapidTrance: [Honey, "bolt"] },
  wlf: {
    braveSpirit: [Brick, "spark", 15], secondWind: [Leaf, "cross"], massResurrection: [Snow, "feather", 20],
    lunarEclipse: [violet, "crescent"], holySword: [Cream, "spark"], holyArmor: [Honey, "twinkle"],
  },
  mnk: { fireAvatar: [Apricot, "spark", 3], earthForm: [Bark, "confetti", 3] },
  pgn: {
    doubleCast: [violet, "twinkle"], tripleCast: [violet, "spark", 1.8], dispell: [Snow, "twinkle", 5],
    focusIntellect: [Sky, "spark"], cosmicRift: [Plum, "twinkle", 2], novaFlare: [Sky, "spark", 16],
  },
  shp: { quickHeal: [Leaf, "cross", 5], allFeather: [Snow, "feather", 12] },
  chm: { perfectBlend: [Moss, "leaf"], massInvisibility: [Moss, "leaf", 12], bloodBurn: [Brick, "drop"] },
  bat: { shadowSacrifice: [violet, "heart"] },
  bsn: { enrage: [Brick, "spark"], overPower: [Apricot, "bolt"], ironShield: [Stone, "confetti"], diamondShield: [Snow, "twinkle"], titanForm: [Bark, "smoke", 4] },
};

/** Those that show at whoever receives them. */
// biome-ignore format: one race a line
const atTarget: typeof atCaster = {
  mnk: { summonSoul: [Apricot, "twinkle"] },
  pgn: { mpTransfer: [Water, "drop"], iceShield: [Snow, "flake"] },
  shp: {
    heal: [Leaf, "cross"], bless: [Honey, "twinkle"], pacify: [Rose, "note", 3], clear: [Sky, "bubble"], cleanse: [Snow, "bubble"],
    feather: [Snow, "feather"], repel: [Honey, "spark"], reverse: [Leaf, "twinkle"],
  },
  chm: { trueInvisibility: [Moss, "leaf"] },
  whl: { bubbleShield: [Water, "bubble"], rejuvenate: [Leaf, "drop"] },
};

/** The rings of the borrowed skills, in the lender's set. */
// biome-ignore format: one race a line
const borrowed: typeof atCaster = {
  bsn: { stunningGround_ring: [Bark, "confetti", 6] },
  pnd: { psalmOfEnergy_ring: [Honey, "note", 12] },
  whl: { seaAegis_ring: [Water, "bubble", 2] },
  chm: { zephyrLore_ring: [Leaf, "leaf", 2] },
  mol: { mineWalker_ring: [Apricot, "smoke", 4] },
  rab: { replenishment_ring: [Rose, "heart", 2] },
  mnk: { elementalBound_ring: [Moss, "confetti", 12] },
  shp: { divineChannel_ring: [Honey, "cross", 12] },
  pgn: { astralShift_ring: [violet, "twinkle", 2] },
  bat: { bloodCarnage_ring: [Brick, "drop", 2] },
};

/**
 * Effects that `flourish` cannot make. They are merged last, so an entry here replaces one of the
 * same name from the tables above. In stickyGum the scale keys hold x, y and z for each time: x
 * and z grow from 0.1 to 1 within 0.35 while y stays 1, so the gum spreads flat. Its glints and
 * bubbles are siblings of that part and do not grow with it. Their emission time is 1.4 times
 * their life, so 12 bubbles of 1.1 are spread over 1.54.
 */
const byHand: Readonly<Record<string, Effects>> = {
  rab: {
    acidicField: wideField(mix(Honey, Moss, 0.4), "bubble", 12, flask(Moss)),
    healingField: wideField(Rose, "cross", 12, flask(Rose)),
    // One metre in radius; the page scales it.
    stickyGum: lasting(
      {
        name: "spreads",
        keys: [{ path: "scale", times: [0, 0.35], values: [0.1, 1, 0.1, 1, 1, 1] }],
        k: [
          ghostly(
            lathe({
              profile: [
                [0.9, 0.08],
                [0.6, 0.11],
                [0, 0.12],
              ],
              colour: gum,
              sides: 20,
            }),
            // Its rim is thicker.
            lathe({
              profile: [
                [1, 0.01],
                [0.96, 0.1],
                [0.9, 0.08],
              ],
              colour: mix(gum, Plum, 0.3),
              sides: 20,
            }),
          ),
        ],
      },
      // It glistens, and bubbles swell in it and burst.
      ...(
        [
          ["glow", 4, 2.2, 0.3],
          ["bubble", 12, 1.1, 0.2],
        ] as const
      ).map(([tex, number, life, size]) =>
        cards(Snow, {
          tex,
          mode: 1,
          number,
          time: 1.4 * life,
          life,
          size: [0.2 * size, size],
          box: [0.75, 0, 0.75],
          speed: 0,
          repeat: true,
          at: [0, 0.15, 0],
        }),
      ),
    ),
  },
  mnk: {
    phoenixArmor: lasting(
      ofLight(fireBird()),
      fountain(Apricot, {
        loop: true,
        rate: 20,
        burst: 0,
        speed: [0.6, 1.4],
        gravity: -0.1,
        size: 0.4,
        angle: 50,
        at: [0, 0.7, 0],
      }),
    ),
    gadinaArmor: orbit(
      "gadinaArmor",
      place(ball([0.4, 0.55, 0.25], [0, 0, 0], mix(Stone, Bark, 0.4), 0), { turn: [-12, 0, 0] }),
      { count: 5, radius: 0.7, high: 0.65, period: 5 },
    ),
  },
  pgn: {
    // As wide as the field of the third level, at which the page shows it unscaled.
    ManaVortex: wideField(
      Sky,
      "twinkle",
      24,
      spiral(bright(Water), { arms: 3, from: 0.6, to: 3, wide: 0.8, rise: 2.5, length: 60, repeat: true }),
    ),
  },
  shp: {
    redSeal: seal("redSeal", Brick),
    blueSeal: seal("blueSeal", Water),
    sealOfAttack: figure("sealOfAttack", Brick, Brick),
    sealOfDefense: figure("sealOfDefense", Water, Water),
    sealOfEarth: figure("sealOfEarth", Moss, Water),
    sealOfHeaven: figure("sealOfHeaven", Honey, Brick),
    edenSanctuary: wideField(Honey, "petal", 18),
  },
  whl: {
    bubbleBurst: {
      control: { life: 0.9, afterLife: 0.4 },
      tree: {
        name: "burst",
        k: [
          rim(bright(Water), 2.6, 0, 0.25),
          ring(bright(Water), { to: 8, wide: 0.8, life: 0.6, up: -0.8 }),
          cards(bright(Sky), {
            tex: "bubble",
            covers: true,
            number: 24,
            time: 0,
            life: 0.8,
            size: [0.5, 0.2],
            speed: 6,
          }),
        ],
      },
    },
  },
};

/**
 * The keys of `hues` decide which races get an entry in both exports. A race that stands in the
 * tables above but not in `hues` would drop out without an error.
 */
const races = Object.keys(hues);
/**
 * Keeps the names and replaces each cast by what `make` returns. A race without a table gives
 * undefined, which counts as empty, so callers can look up any race without asking first.
 */
const eachCast = <T>(
  casts: Readonly<Record<string, Cast>> | undefined,
  make: (name: string, cast: Cast) => T,
): Record<string, T> =>
  Object.fromEntries(Object.entries(casts ?? {}).map(([name, cast]) => [name, make(name, cast)]));

/**
 * The three tables are merged before `flourish` runs, so a name found in two of them would take
 * the later one's cast. Where the effect appears plays no part here; that is the business of
 * `supportLists`. A race found in no table, such as cat, gets an empty object.
 */
export const supportEffects: Readonly<Record<string, Effects>> = Object.fromEntries(
  races.map((race) => [
    race,
    {
      ...eachCast({ ...atCaster[race], ...atTarget[race], ...borrowed[race] }, (_, cast) =>
        flourish(...cast),
      ),
      ...byHand[race],
    },
  ]),
);

/**
 * Gives an object with one key, the effect's name, so that several can be spread into one race's
 * lists. The offset puts the effect 2 along z from the caster instead of under him.
 */
const pouredAhead = (fx: string) => ({ [fx]: [{ t: 0, fx, at: "self", off: [0, 0, 2] }] });

/** The lists that differ from showing the skill's own effect at the caster. What a rule lays down, it shows itself. */
const otherLists: Readonly<Record<string, Record<string, object[]>>> = {
  rab: { ...pouredAhead("stickyGum"), ...pouredAhead("acidicField"), ...pouredAhead("healingField") },
  shp: { edenSanctuary: [{ t: 0, fx: "bless", at: "self" }] },
  whl: { bubbleBurst: [{ t: 0, fx: "bubbleShield", at: "self" }] },
  chm: { campFire: [] },
};

/**
 * Only skills from `atTarget` get a list by rule, starting at 0.2 on the target; those from
 * `atCaster` and `borrowed` have none here. `otherLists` comes last and wins. An empty list, as
 * for campFire, is still an entry and differs from a missing one: it plays nothing.
 */
export const supportLists: Readonly<Record<string, Record<string, object[]>>> = Object.fromEntries(
  races.map((race) => [
    race,
    { ...eachCast(atTarget[race], (fx) => [{ t: 0.2, fx, at: "target" }]), ...otherLists[race] },
  ]),
);
