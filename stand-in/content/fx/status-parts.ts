// What the looks of statuses are made of. All are drawn for a body of one metre, and scaled to the real one's height.
import { clamp01 } from "../../../src/core/numbers";
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paint, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab } from "../kit/shapes";
import { bud } from "../maps/plants";
import { pairs } from "../maps/points";
import { cards, type Effect, type Part, ring, upright } from "./parts";

/** Without an end of its own, but it still ends softly. Solid things go at once. */
export const lasting = (...parts: Part[]): Effect => ({
  control: { life: 600, afterLife: parts.some(({ mesh }) => mesh) ? 0.05 : 0.6 },
  tree: { name: "look", k: parts },
});

/** Small pictures all round the body, which drift up or down. */
export function motes(of: Colour, tex: string, drift: number, size = 0.2, number = 7): Part {
  const pictures = cards(of, {
    tex,
    number,
    time: 1.2,
    life: 1.2,
    size: [size, 0.7 * size],
    box: [0.35, 0.25, 0.35],
    speed: 0.08,
    rise: [0, drift, 0],
    repeat: true,
    at: [0, 0.55 - 0.3 * drift, 0],
  });
  // Chips and flakes tumble.
  return tex === "confetti" ? pictures : upright(pictures);
}

/** A ring that keeps spreading from the feet. */
export const halo = (of: Colour): Part =>
  ring(of, { from: 0.3, to: 0.55, wide: 0.16, life: 1.2, repeat: true, up: 0.03 });

export function solid(...meshes: Mesh[]): Part {
  const mesh = merge(...meshes);
  // The shade starts at its lowest point: below the ground that is given it would run into other colours.
  const ground = mesh.positions.reduce((low, value, i) => (i % 3 === 1 ? Math.min(low, value) : low), 0);
  return { name: "body", mesh: paintLight(mesh, { shade: 0.3, ground }) };
}

/** Neither the sun nor the shade of the world is on it: pale where it looks up, deeper below. */
const shining = (...meshes: Mesh[]): Mesh =>
  paint(merge(...meshes), (_at, [x, y, z], now) => {
    const light = 0.5 + 0.35 * y + 0.12 * x + 0.12 * z;
    return light > 0.5
      ? mix(now, palette.Snow, 0.9 * (light - 0.5))
      : mix(now, palette.Plum, 0.5 * (0.5 - light));
  });

const lightMaterial: GlbMaterial = { name: "Light", unlit: true };
export const ghostMaterial: GlbMaterial = { name: "Ghost", unlit: true, alpha: "BLEND", opacity: 0.62 };

/** A solid thing that is made of light. */
export const ofLight = (...meshes: Mesh[]): Part => ({
  name: "light",
  mesh: shining(...meshes),
  material: lightMaterial,
});

/** The same, in just the colours that it is painted in. */
export const glowingPaint = (...meshes: Mesh[]): Part => ({
  name: "light",
  mesh: merge(...meshes),
  material: lightMaterial,
});

/** One through which the fight can be seen: ghosts, shadows, ice. */
export const ghostly = (...meshes: Mesh[]): Part => ({
  name: "ghost",
  mesh: shining(...meshes),
  material: ghostMaterial,
});

/** Each face of clear ice has a blue of its own, or it would look like paper. */
export const iced = (...meshes: Mesh[]): Mesh =>
  paint(merge(...meshes), (_at, [x, y, z]) => {
    const light = 0.22 + 0.5 * y + 0.35 * x + 0.2 * z;
    return mix(deepIce, palette.Snow, clamp01(light));
  });

/** Copies of a mesh in a circle, each facing outward. */
export const around = (count: number, radius: number, meshOf: (i: number) => Mesh): Mesh =>
  merge(
    ...Array.from({ length: count }, (_, i) =>
      place(place(meshOf(i), { at: [0, 0, radius] }), { turn: [0, (360 * i) / count, 0] }),
    ),
  );

interface OrbitOptions {
  readonly count?: number;
  readonly radius?: number;
  readonly high?: number;
  /** Seconds of one round. */
  readonly period?: number;
  readonly beside?: readonly Part[];
  readonly ghosts?: boolean;
  /** The world's light and shade don't reach them. */
  readonly shine?: boolean;
}

/** Things that circle the body. The effect must go by the name that is given here. */
export function orbit(
  name: string,
  mesh: Mesh,
  { count = 3, radius = 0.48, high = 0.5, period = 3, beside = [], ghosts, shine }: OrbitOptions = {},
): Effect {
  const quarters = [0, 1, 2, 3, 4];
  const clip = `${name}|circle`;
  return {
    ...lasting(
      {
        ...(ghosts ? ghostly : shine ? ofLight : solid)(around(count, radius, () => mesh)),
        name: "wheel",
        at: [0, high, 0],
        plays: clip,
        wrap: 2,
      },
      ...beside,
    ),
    clips: [
      {
        name: clip,
        tracks: [
          {
            node: `${name}_wheel`,
            path: "rotation",
            times: quarters.map((quarter) => (quarter * period) / 4),
            values: quarters.flatMap((quarter) => [
              0,
              Math.sin((quarter * Math.PI) / 4),
              0,
              Math.cos((quarter * Math.PI) / 4),
            ]),
          },
        ],
      },
    ],
  };
}

const flat = (outline: string, colour: Colour, depth = 0.03): Mesh =>
  slab({ outline: pairs(outline), depth, colour });

export const shield = (of: Colour): Mesh =>
  merge(
    flat("-0.11 0.12, -0.11 -0.03, 0 -0.16, 0.11 -0.03, 0.11 0.12", of),
    bud([0.08, 0.08, 0.07], palette.Cream),
  );

export const sword = (of: Colour): Mesh =>
  merge(
    flat("-0.03 -0.08, 0.03 -0.08, 0.03 0.16, 0 0.22, -0.03 0.16", of),
    place(box({ size: [0.15, 0.03, 0.04], colour: palette.Honey, bevel: 0 }), { at: [0, -0.11, 0] }),
    place(box({ size: [0.035, 0.08, 0.035], colour: palette.Bark, bevel: 0 }), { at: [0, -0.19, 0] }),
  );

export const gem = (of: Colour, size = 0.07): Mesh =>
  lathe({
    profile: [
      [0, -1.6 * size],
      [size, 0],
      [0, 1.6 * size],
    ],
    colour: of,
    sides: 4,
    crease: 10,
  });

export function star(of: Colour, size = 0.075): Mesh {
  const outline = Array.from({ length: 10 }, (_, i): [number, number] => {
    const reach = i % 2 ? 0.45 * size : size;
    return [-Math.sin((i * Math.PI) / 5) * reach, Math.cos((i * Math.PI) / 5) * reach];
  });
  return slab({ outline, depth: 0.4 * size, colour: of });
}

export const spike = (of: Colour, high: number, wide: number, lean = 0): Mesh =>
  place(
    lathe({
      profile: [
        [wide, -0.05],
        [0.75 * wide, 0.5 * high],
        [0, high],
      ],
      colour: of,
      sides: 5,
      crease: 10,
    }),
    { turn: [lean, 0, 0] },
  );

export const ball = (size: number | Vec3, at: Vec3, colour: Colour, detail = 1): Mesh =>
  place(blob({ size: typeof size === "number" ? [size, size, size] : size, colour, detail }), { at });

export const ice = mix(palette.Sky, palette.Snow, 0.4);
const deepIce = mix(palette.Sky, palette.Water, 0.55);

/** A little ghost that looks outward. */
export const phantom = (of: Colour): Mesh =>
  merge(
    lathe({
      profile: [
        [0.1, -0.2],
        [0.11, 0],
        [0.08, 0.1],
        [0, 0.13],
      ],
      colour: of,
      sides: 6,
    }),
    ...[-0.045, 0.045].map((x) =>
      place(box({ size: [0.035, 0.05, 0.02], colour: palette.Ink, bevel: 0 }), { at: [x, 0, 0.1] }),
    ),
  );

/** It looks to -z: a snout with nostrils, two horns, a beard and dark eyes. */
export const dragonHead = (of: Colour): Mesh =>
  merge(
    ball([0.58, 0.52, 0.74], [0, 0, 0.14], of),
    ball([0.38, 0.26, 0.98], [0, -0.06, -0.55], of),
    ball([0.3, 0.12, 0.8], [0, -0.27, -0.42], palette.Brick),
    ...[-1, 1].flatMap((side) => [
      place(spike(palette.Snow, 0.66, 0.08, 55), { at: [0.2 * side, 0.2, 0.1], turn: [0, 18 * side, 0] }),
      ball([0.14, 0.18, 0.1], [0.2 * side, 0.14, -0.2], palette.Ink, 0),
      ball(0.09, [0.1 * side, 0.05, -0.96], palette.Brick, 0),
      place(spike(of, 0.6, 0.05, 100), { at: [0.17 * side, -0.1, -0.75], turn: [0, 25 * side, 0] }),
    ]),
  );

/** A bird of flames, in place of the body. Its wings are spread and its beak looks to -z. */
export function fireBird(): Mesh {
  const wing = (side: number, colour: Colour, scale: number): Mesh =>
    place(
      slab({
        outline: pairs("0 -0.2, 0.45 -0.15, 0.5 0.05, 0.75 0.05, 0.72 0.25, 1 0.4, 0.6 0.55, 0 0.2"),
        depth: 0.1 - 0.05 * scale,
        colour,
      }),
      {
        at: [0.15 * side, 0.9, 0.05],
        turn: [0, side > 0 ? -20 : 200, 0],
        scale: [scale, scale, 1],
      },
    );
  return merge(
    ball([0.55, 0.8, 0.55], [0, 0.8, 0], palette.Apricot),
    ball(0.42, [0, 1.33, -0.08], palette.Honey),
    place(spike(palette.Brick, 0.25, 0.07, -90), { at: [0, 1.3, -0.27] }),
    ...[-1, 1].flatMap((side) => [
      wing(side, palette.Brick, 1),
      wing(side, palette.Honey, 0.6),
      ball(0.06, [0.11 * side, 1.39, -0.25], palette.Ink, 0),
    ]),
    ...[0, 25, 50].map((lean) => place(spike(palette.Brick, 0.35, 0.06, lean), { at: [0, 1.5, -0.05] })),
    ...[-0.12, 0, 0.12].map((x) =>
      place(spike(x ? palette.Brick : palette.Honey, 0.6, 0.09, 140), { at: [x, 0.55, 0.15] }),
    ),
  );
}
