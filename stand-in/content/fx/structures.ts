// What towers, gates and seeds show. Each effect is named like the field that the page asks its class for.
import { place } from "../kit/mesh";
import { type Colour, palette } from "../kit/palette";
import { blob } from "../kit/shapes";
import { bolt, bright, type Effect, type Effects, type Part, ring, sparks, streaks } from "./parts";
import { aura, burst, groundRing, projectile } from "./templates";

/**
 * The names are matched to the colours by position, so both lists must keep the same order. The
 * hues leave here already bright, and the helpers below use them as they come.
 */
const [gold, red, blue, ice, violet] = [
  palette.Honey,
  palette.Brick,
  palette.Water,
  palette.Sky,
  palette.Plum,
].map(bright);

/**
 * The 0.6 added here matters to the hammer: its keys run to 1.7, which is its life of 1.1 plus
 * this 0.6.
 */
const lasting = (life: number, ...k: Part[]): Effect => ({
  control: { life, afterLife: 0.6 },
  tree: { name: "show", k },
});

/**
 * Takes only the tree of the burst, so these shorter times hold and not the burst's own.
 */
const lightning = (hue: Colour, strands: number): Effect => ({
  control: { life: 0.35, afterLife: 0.1 },
  tree: { name: "lightning", k: [bolt(hue, strands), burst(hue, 2).tree] },
});

/**
 * `at` stands after the spread so that this height wins over one set by the ring. A radius of 2.8
 * gives a band from 2.5 to 2.8.
 */
const circle = (hue: Colour, radius: number, at = 0): Part => ({
  ...ring(hue, { from: radius - 0.3, to: radius, wide: 0.3, life: 1.5, number: 3, repeat: true }),
  at: [0, at, 0],
});

/**
 * The box is flat, so the sparks start in a thin layer and climb from there.
 */
const rising = (hue: Colour, radius: number, speed = 1.5): Part =>
  sparks(hue, {
    rate: [14, 18],
    life: 0,
    size: [0.2, 0.4],
    box: [radius, 0.1, radius],
    speed: [0, speed, 0],
  });

/** The light that tells a tower's team hangs 1.5 m up. */
const teamLight = (hue: Colour): Effect => ({
  tree: { name: "light", k: [circle(hue, 2.8, -1.4), rising(hue, 2)] },
});

/**
 * `at` moves the two rings but not the sparks: with -1.5 the rings lie at -1.4 and 1.
 */
const spell = (hue: Colour, seconds: number, at = 0): Effect =>
  lasting(seconds, circle(hue, 3.6, at + 0.1), circle(hue, 2.6, at + 2.5), rising(hue, 2.4, 3));

/**
 * The ring takes the full radius, but the burst stops growing at 8. For a radius of 60 the ring is
 * 10 wide, while the burst's sparks are 4 in size instead of 30.
 */
const blast = (hue: Colour, radius: number): Effect =>
  lasting(
    1,
    ring(hue, { from: 0.5, to: radius, wide: radius / 6, life: 0.6, number: 2 }),
    burst(hue, Math.min(radius, 8)).tree,
  );

/** A ring warns for a second; then the stone is down. */
const hammer = lasting(1.1, circle(red, 3, 0.1), {
  name: "stone",
  mesh: place(blob({ size: [2.6, 2, 2.6], colour: palette.Stone, detail: 1, lumps: 0.12 }), {}),
  keys: [
    {
      path: "translation",
      times: [0, 0.6, 0.85, 1, 1.7],
      values: [0, 14, 0, 0, 11, 0, 0, 6, 0, 0, 0, 0, 0, -2.2, 0],
    },
  ],
});

// biome-ignore format: one effect a line
export const structureEffects: Effects = {
  towerLight1: teamLight(red),
  towerLight2: teamLight(blue),
  towerStrike: lightning(gold, 2),
  towerPowerStrike: lightning(red, 4),
  towerPower_ring: spell(red, 15),
  towerBreak_ring: blast(gold, 4),
  towerBarrier_ring: spell(gold, 16, -1.5),
  towerFreeze_ring: spell(ice, 15),
  frostStrike_fire: projectile(ice, undefined, 18, 5),
  frostStrike_hit: burst(ice, 2),
  victoryStrike_fire: lightning(gold, 6),
  victoryStrike_hit: blast(gold, 6),
  auraOfLight: aura(gold, 3.2),
  explode_ring: blast(red, 60),
  destroyEffect: burst(violet, 3),
  stoneHammer: hammer,
  gunBurst: lasting(0.4, burst(gold, 1.5).tree, streaks(gold, { number: 10, time: 0.2, life: 0.3, direction: [0, 0, 1], spread: [0.01, 0.01, 0], from: 1, to: 40, long: [3, 3] })),
  // Where a boss's next blow will fall.
  warning_ring: lasting(0.9, circle(red, 4, 0.1)),
  slam_ring: blast(bright(palette.Sand), 4),
  create_ring: groundRing(violet, 2.5),
};
