// The effects of the bodies that players wear, each as large as what it strikes, and the bodies that are effects.
import { type Mesh, merge, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, tube } from "../kit/shapes";
import type { Step } from "../skills/race-content";
import { type Effect, type Effects, type Part, spiral } from "./parts";
import { block, drum } from "./props";
import {
  beam,
  debris,
  disc,
  dust,
  effect,
  following,
  lane,
  mark,
  motes,
  moved,
  onGround,
  pillar,
  wave,
} from "./strokes";
import { burst, dart, projectile } from "./templates";

const fire = mix(palette.Apricot, palette.Brick, 0.45);
const wind = mix(palette.Sky, palette.Leaf, 0.35);
const ofTheMove = { ...following, followState: true };

const blast = (of: Colour, radius: number): Effect =>
  effect(0.8, [
    wave(of, radius),
    pillar(of, radius, 0.5 * radius, 0.5),
    debris(of, "spark", 18, 8, 0.4),
    dust(0.5 * radius),
  ]);

/** A fist of iron: the ground under whom it strikes gives way. */
const heavyBlow = (size: number): Effect =>
  effect(0.7, [
    burst(palette.Honey, size).tree,
    debris(palette.Honey, "spark", 8, 6, 0.35),
    onGround(wave(palette.Cream, 1.3 * size, { life: 0.4 }), dust(size, 6), mark("crack", 0.7 * size)),
  ]);

const funnel = (of: Colour, radius: number, repeat = false): Part =>
  spiral(of, { arms: 4, from: 0.3 * radius, to: radius, wide: 0.8, rise: 4, repeat });

// biome-ignore format: one effect a line
export const bodyEffects: Readonly<Record<string, Effects>> = {
  "body:GallonBot": {
    nAttack_hit: heavyBlow(2),
    drill: effect(0.6, [lane(palette.Honey, 0, 1, 1, 3, 0.6), beam(palette.Honey, 3.4, 1, 0.6)], following),
    gallonMissile_fire: projectile(palette.Apricot, dart(palette.Stone, 1.6)),
  },
  "body:Annonite": {
    nAttack_fire: projectile(palette.Sky, dart(palette.Honey, 2.4)),
    nAttack_hit: effect(0.6, [burst(palette.Sky, 1.8).tree, debris(palette.Sky, "drop", 14, 6, 0.3)]),
  },
  "body:FireGod_gm": {
    nAttack_hit: effect(0.7, [burst(fire, 2.6).tree, debris(fire, "spark", 12, 7, 0.4), onGround(mark("scorch", 1.6))]),
    phoenixStrike_ring: effect(0.8, [wave(fire, 0.5, { from: 4 }), motes(fire, "spark", 0.6, 2)], following),
    phoenixStrike_fire: effect(1.4, [lane(fire, 2, 4, 4, 29, 1.3), beam(fire, 26, 3.4, 1.3, 1.6)]),
    fireStorm_ring: effect(4.2, [disc(fire, 12, 4.2), funnel(fire, 9, true), motes(fire, "spark", 4, 9)], ofTheMove),
    inferno_ring: effect(1, [wave(fire, 0.4, { from: 3, life: 0.8 }), pillar(fire, 4, 1.4, 1)]),
    fieldOfFire_ring: effect(1.2, [wave(fire, 18, { life: 1.1, height: 2 })]),
    fieldOfFire_hit: blast(fire, 8),
  },
  "body:WindGod_gm": {
    cyclone_ring: effect(1.2, [disc(wind, 8, 1.1), wave(wind, 8, { life: 1, height: 2.4, even: true }), funnel(wind, 5)]),
    windTwister: effect(1, [funnel(wind, 2, true), motes(wind, "spark", 0, 1.4)]),
    windWarp_ring: effect(0.7, [wave(wind, 0.4, { from: 4 }), pillar(wind, 9, 3)]),
    windWarp_hit: effect(1.1, [disc(wind, 5, 1.1), funnel(wind, 4)]),
    spiritOfWind_ring: effect(1.3, [funnel(palette.Leaf, 3), motes(palette.Leaf, "spark", 1.2, 2)], following),
  },
};

// biome-ignore format: one effect a line
export const kaiserEffects: Effects = {
  kaiserBeam: effect(1.7, [lane(palette.Brick, 0, 4, 4, 32, 1.6), beam(palette.Brick, 32, 6, 1.6, 2.6), beam(palette.Cream, 32, 2.4, 1.6, 2.6)], following),
  kaiserBeam_charge: effect(600, [moved([0, 1.6, -2], motes(palette.Honey, "spark", 0, 1.2)), funnel(palette.Brick, 3, true)], ofTheMove),
  nAttack_hit: heavyBlow(3.2),
  kaiserMissile: burst(palette.Apricot, 2),
  kaiserMissile_hit: blast(palette.Apricot, 5),
  kaiser_box: effect(2, [pillar(palette.Honey, 7, 4, 2), dust(3, 16)]),
};

/** Its holder keeps it for as long as he needs it. */
const standing = (mesh: Mesh, ...more: Part[]): Effect => effect(0.5, [{ name: "body", mesh }, ...more]);

const bottle = (of: Colour, at: Vec3): Mesh =>
  place(merge(drum(0.13, 0.24, of, 0.09, 6), drum(0.05, 0.38, palette.Cream, 0.05, 6)), { at });

/** What lies on the rug, to both sides of whoever sits there. */
const goods = merge(
  ...[-1, 1].flatMap((side) => [
    bottle(side > 0 ? palette.Sky : palette.Rose, [0.75 * side, 0, -1.15]),
    bottle(palette.Honey, [0.45 * side, 0, -1.2]),
    block([0.4, 0.24, 0.3], [0.75 * side, 0, -0.45], palette.Bark, [0, 15 * side, 0]),
    block([0.42, 0.06, 0.32], [0.75 * side, 0.24, -0.45], palette.Honey, [0, 15 * side, 0]),
  ]),
  ...[palette.Brick, palette.Water, palette.Cream].map((of, i) =>
    block([0.36, 0.07, 0.26], [0, 0.07 * i, -1.15], of, [0, 14 * i, 0]),
  ),
);

const rug = (colour: Colour): Effect =>
  standing(
    merge(
      block([2.2, 0.04, 2.1], [0, 0, -0.4], mix(colour, palette.Cream, 0.7)),
      block([2.2, 0.05, 1.8], [0, 0, -0.4], colour),
      ...[-1, 1].map((end) => block([2.2, 0.06, 0.14], [0, 0, 0.6 * end - 0.4], palette.Honey)),
    ),
    { name: "goods", at: [0, 0.05, 0], mesh: goods },
  );

/** Eight tubes, whose mouths are where the missiles leave. */
// biome-ignore format: one piece a line
const launcher = merge(
  box({ size: [2.4, 0.5, 2], colour: palette.Stone, bevel: 0.12 }),
  place(box({ size: [1, 1.5, 1], colour: palette.Bark, bevel: 0.15 }), { at: [0, 0.4, 0] }),
  place(box({ size: [1.9, 1.15, 1], colour: palette.Moss, bevel: 0.15 }), { at: [0, 1.85, 0] }),
  ...[2.2, 2.7].flatMap((y) => [-0.6, -0.2, 0.2, 0.6].map((x) => tube({ path: [[x, y, -0.4], [x, y, -0.7]], radius: 0.15, colour: palette.Brick }))),
);

/** By race. */
export const standingEffects: Readonly<Record<string, Effects>> = {
  rab: Object.fromEntries(
    [palette.Brick, palette.Moss, palette.Water, palette.Plum, palette.Apricot].map((of, i) => [
      `mall${i + 1}`,
      rug(of),
    ]),
  ),
  mol: { warCapital: standing(launcher) },
  mnk: {
    lavu: standing(
      blob({ size: [1.2, 1.2, 1.2], colour: fire, lumps: 0.12 }),
      motes(palette.Honey, "spark", 0, 0.5),
    ),
  },
};

/** By race: the casts that must not show the thing that they call. */
export const callingLists: Readonly<Record<string, Readonly<Record<string, readonly Step[]>>>> = {
  mol: {
    warCapital: [{ t: 0, fx: "dig_dust", at: "self", off: [0, 0, 2] }],
    kingKaiser_create: [{ t: 0, fx: "kingKaiser_create", at: "self" }],
  },
};
