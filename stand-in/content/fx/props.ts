// Solid things that skills show, and the ways in which things move in an effect: along a path, round, in and out.
// As with the strokes, the front is -z and the feet are at 0.
import { type Mesh, merge, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, lathe } from "../kit/shapes";
import { type Control, cards, type Effect, type Part, ring, sparks } from "./parts";
import { debris, disc, effect, following, mark, onGround, turned, turnsThrough, wave } from "./strokes";
import { burst } from "./templates";

// Movements -----------------------------------------------------------------------------------------------

/** Through the places, evenly in so many seconds. */
export const travels = (seconds: number, places: readonly Vec3[], ...parts: Part[]): Part => ({
  name: "travels",
  at: places[0],
  keys: [
    {
      path: "translation",
      times: places.map((_, i) => (seconds * i) / (places.length - 1)),
      values: places.flat(),
    },
  ],
  k: parts,
});

/** Round and round an axis, which is given as 1 or -1 in its place; once in so many seconds. */
export function spins(period: number, [x, y, z]: Vec3, ...parts: Part[]): Part {
  const quarters = [0, 1, 2, 3, 4];
  const turns = quarters.map((quarter): Vec3 => [90 * quarter * x, 90 * quarter * y, 90 * quarter * z]);
  return {
    name: "spins",
    keys: [
      turnsThrough(
        quarters.map((quarter) => (quarter * period) / 4),
        turns,
      ),
    ],
    wrap: 2,
    k: parts,
  };
}

/** Solid things do not fade: they swell out of nothing, and shrink away after so many seconds. */
export const pops = (seconds: number, ...parts: Part[]): Part => ({
  name: "pops",
  keys: [
    {
      path: "scale",
      times: [0, 0.1, seconds - 0.08, seconds],
      values: [0.01, 1, 1, 0.001].flatMap((size) => [size, size, size]),
    },
  ],
  k: parts,
});

/** From that height to the ground in so many seconds, faster and faster. */
export const drops = (height: number, seconds: number, ...parts: Part[]): Part =>
  travels(
    seconds,
    [1, 0.89, 0.56, 0].map((share): Vec3 => [0, share * height, 0]),
    ...parts,
  );

/** Places on a throw's arc from the hand to a point so far ahead. */
export const arcTo = (ahead: number, high: number, from = 1.2): Vec3[] =>
  [0, 0.2, 0.4, 0.6, 0.8, 1].map((share) => [
    0,
    from * (1 - share) + 4 * high * share * (1 - share),
    -ahead * share,
  ]);

/** The rules lay some effects on their back and turn them a quarter. This stands them up again. */
export const stoodUp = (...parts: Part[]): Part => turned([-90, 0, 0], turned([0, 90, 0], ...parts));

// Whole effects -------------------------------------------------------------------------------------------

/** It ends with its caster's motion, however that ends. */
export const whileCasting = (parts: readonly Part[], control: Partial<Control> = following): Effect =>
  effect(600, parts, { afterLife: 0.15, followState: true, ...control });

/** What a rule carries or lays down, and takes away again. */
export const carried = (...parts: Part[]): Effect => effect(600, parts, { afterLife: 0 });

export const impact = (of: Colour, ...parts: Part[]): Effect => effect(0.5, [burst(of, 1.2).tree, ...parts]);

/** The circle on which a caster stands while his bar fills. */
export const castingCircle = (of: Colour, tex: string): Effect =>
  whileCasting([
    disc(of, 1.6, 0),
    ring(of, { from: 1.6, to: 0.5, wide: 0.3, life: 1, repeat: true }),
    sparks(of, { tex, rate: [8, 10], size: [0.25, 0.4], box: [1, 0.1, 1], life: 0 }),
  ]);

// Shapes --------------------------------------------------------------------------------------------------

export const block = (size: Vec3, at: Vec3, colour: Colour, turn?: Vec3): Mesh =>
  place(box({ size, colour, bevel: 0 }), { at, turn });

/** A cylinder, or with another top a cone. */
export const drum = (radius: number, height: number, colour: Colour, top = radius, sides = 8): Mesh =>
  lathe({
    profile: [[0, 0], [radius, 0], [top, height], ...(top > 0 ? [[0, height] as const] : [])],
    colour,
    sides,
    crease: 50,
  });

/** What stood upright now points ahead. */
export const laid = (mesh: Mesh, at: Vec3 = [0, 0, 0]): Mesh => place(mesh, { turn: [-90, 0, 0], at });

export const wheels = (radius: number, half: number, ...along: number[]): Mesh =>
  merge(
    ...along.flatMap((z) =>
      [-1, 1].map((side) =>
        place(drum(radius, 0.3 * radius, palette.Bark), {
          turn: [0, 0, -90 * side],
          at: [side * half, radius, z],
        }),
      ),
    ),
  );

// Fire --------------------------------------------------------------------------------------

export const flame = mix(palette.Apricot, palette.Brick, 0.35);
export const soot = mix(palette.Ink, palette.Stone, 0.45);

/** Puffs that fly apart. Those of a large cloud are smaller than it is, so that it has gaps to look through. */
export const cloud = (of: Colour, size: number, life = 0.6, number = 8, up = 0.3 * size): Part => {
  const puff = Math.min(size, 0.7 + 0.3 * size);
  return cards(of, {
    tex: "smoke",
    covers: true,
    strength: 0.85,
    number,
    time: 0.04,
    life,
    size: [0.5 * puff, puff],
    box: [0.3 * size, 0.15 * size, 0.3 * size],
    speed: 0.5 * size,
    rise: [0, 0.6 * size, 0],
    at: [0, up, 0],
  });
};

/** A ball of fire with its smoke. */
export const fireball = (size: number): Part[] => [
  cloud(soot, size, 0.9, 5),
  cloud(flame, size, 0.55),
  cloud(palette.Honey, 0.7 * size, 0.35, 5, 0.3 * size),
  debris(palette.Honey, "spark", 8, 4 + 1.5 * size, 0.35),
];

/** The same, and a wave that runs as far as it hurts. */
export const blast = (size: number, radius: number): Effect =>
  effect(0.9, [
    ...fireball(size),
    onGround(wave(flame, radius, { life: 0.45 }), mark("scorch", Math.min(radius, 0.9 * size))),
  ]);

/** Flames that stand on a patch of ground for so long; its second measure is along the front. */
export const flames = (
  of: Colour,
  patch: number | readonly [wide: number, long: number],
  life: number,
  rate = 30,
  size = 1,
): Part => {
  const [wide, long] = typeof patch === "number" ? [patch, patch] : patch;
  return sparks(of, {
    tex: "flame",
    rate: [rate, rate],
    energy: [0.35, 0.6],
    size: [0.7 * size, 1.3 * size],
    box: [wide, 0.05, long],
    speed: [0, 1.2 * size, 0],
    grow: -1.2,
    life,
    at: [0, 0.45 * size, 0],
  });
};

/** Copies that are turned evenly round the middle. */
export const allRound = (count: number, part: Part): Part[] =>
  Array.from({ length: count }, (_, i) => turned([0, (360 * i) / count, 0], part));
