// Head pieces and trinkets, drawn on the head and then turned into the frame of its bone.
import { type Mesh, merge, paintLight, pairs, place, type Vec3 } from "../kit/mesh";
import { darker, lighter, palette } from "../kit/palette";
import { blob, lathe, slab, tube } from "../kit/shapes";

/** A round outline that swells out a few times. */
const petals = (inner: number, outer: number, points: number, count: number) =>
  Array.from({ length: points }, (_, i) => {
    const angle = (i / points) * Math.PI * 2;
    const reach = inner + (outer - inner) * (0.5 + 0.5 * Math.cos(angle * count));
    return [Math.sin(-angle) * reach, Math.cos(angle) * reach] as const;
  });

const plume = [[-0.04, 0], [0.04, 0], [0.2, 0.3], [0.19, 0.62], [0.04, 0.86], [-0.12, 0.6], [-0.13, 0.3]] as const; // biome-ignore format: an outline

/** A head piece stands on the crown: y 0 is the top of the skull, 1 its half width. */
const hats: Record<string, () => Mesh> = {
  flower: () =>
    merge(
      place(slab({ outline: petals(0.2, 0.36, 25, 5), depth: 0.1, colour: palette.Rose }), {
        at: [0.46, -0.1, 0.6],
        turn: [-24, 32, 0],
      }),
      place(blob({ size: [0.2, 0.2, 0.16], detail: 0, colour: palette.Honey }), { at: [0.49, -0.08, 0.65] }),
    ),
  feather: () =>
    merge(
      ...[palette.Brick, palette.Honey].map((colour, i) =>
        place(slab({ outline: plume, depth: 0.07, colour }), {
          at: [0.34 + i * 0.05, -0.2, 0.2 - i * 0.16],
          turn: [-8, 44, -14 - i * 16],
          scale: 1 - i * 0.2,
        }),
      ),
    ),
  bow: () =>
    merge(
      ...[-1, 1].map((side) =>
        place(
          slab({
            outline:
              side > 0
                ? pairs(0, -0.04, 0.22, -0.13, 0.22, 0.13, 0, 0.04)
                : pairs(-0.22, -0.13, 0, -0.04, 0, 0.04, -0.22, 0.13),
            depth: 0.1,
            bevel: 0.02,
            colour: palette.Brick,
          }),
          { at: [0.4, 0.06, 0.36], turn: [0, 20, -24] },
        ),
      ),
      place(blob({ size: [0.1, 0.1, 0.14], detail: 0, colour: palette.Honey }), { at: [0.4, 0.06, 0.36] }),
    ),
  leaf: () =>
    place(
      slab({
        outline: pairs(0, 0, 0.12, 0.12, 0.1, 0.3, 0, 0.42, -0.1, 0.3, -0.12, 0.12),
        depth: 0.04,
        colour: palette.Leaf,
      }),
      { at: [0, -0.03, 0.1], turn: [30, 0, -12] },
    ),
  cap: () =>
    merge(
      lathe({
        profile: pairs(0.52, 0, 0.5, 0.16, 0.36, 0.34, 0, 0.4),
        sides: 10,
        colour: palette.Brick,
      }),
      place(
        slab({
          outline: pairs(-0.36, 0, 0.36, 0, 0.26, 0.3, -0.26, 0.3),
          depth: 0.05,
          colour: darker(palette.Brick, 0.2),
        }),
        { at: [0, 0.03, 0.42], turn: [86, 0, 0] },
      ),
      place(blob({ size: [0.14, 0.1, 0.14], detail: 0, colour: palette.Honey }), { at: [0, 0.4, 0] }),
    ),
  straw: () =>
    merge(
      lathe({
        profile: pairs(0, -0.02, 0.86, -0.04, 0.86, 0.02, 0.44, 0.06, 0.4, 0.32, 0, 0.38),
        sides: 12,
        colour: palette.Sand,
      }),
      lathe({
        profile: [
          [0.46, 0.05],
          [0.455, 0.16],
        ],
        sides: 12,
        colour: palette.Brick,
      }),
    ),
  wizard: () =>
    merge(
      lathe({
        profile: pairs(0, -0.02, 0.8, -0.03, 0.8, 0.02, 0.42, 0.07, 0.28, 0.42, 0.15, 0.74),
        sides: 10,
        colour: palette.Night,
      }),
      place(
        lathe({
          profile: [
            [0.15, 0],
            [0, 0.3],
          ],
          sides: 10,
          colour: palette.Night,
        }),
        { at: [0, 0.73, 0], turn: [-38, 0, 0] },
      ),
      lathe({
        profile: [
          [0.44, 0.05],
          [0.41, 0.16],
        ],
        sides: 10,
        colour: palette.Honey,
      }),
    ),
  helm: () =>
    merge(
      lathe({
        profile: pairs(0.56, -0.06, 0.54, 0.14, 0.38, 0.32, 0, 0.4),
        sides: 10,
        colour: palette.Stone,
      }),
      lathe({
        profile: [
          [0.6, -0.08],
          [0.6, 0.02],
        ],
        sides: 10,
        colour: palette.Honey,
      }),
      place(
        slab({
          outline: pairs(-0.3, 0, 0.34, 0, 0.2, 0.26, -0.08, 0.34, -0.36, 0.2),
          depth: 0.09,
          bevel: 0.02,
          colour: palette.Brick,
        }),
        { at: [0, 0.3, -0.04], turn: [0, -90, 0] },
      ),
    ),
  top: () =>
    merge(
      lathe({
        profile: pairs(0, -0.02, 0.62, -0.02, 0.62, 0.04, 0.38, 0.06, 0.42, 0.52, 0, 0.54),
        sides: 10,
        colour: palette.Plum,
      }),
      lathe({
        profile: [
          [0.4, 0.05],
          [0.405, 0.17],
        ],
        sides: 10,
        colour: palette.Honey,
      }),
    ),
  crown: () =>
    merge(
      lathe({
        profile: [
          [0.4, 0],
          [0.44, 0.2],
        ],
        sides: 10,
        colour: palette.Honey,
      }),
      ...Array.from({ length: 5 }, (_, i) =>
        place(
          slab({
            outline: pairs(-0.13, 0, 0.13, 0, 0, 0.24),
            depth: 0.05,
            colour: palette.Honey,
          }),
          { at: [Math.sin(i * 1.257) * 0.42, 0.17, Math.cos(i * 1.257) * 0.42], turn: [0, i * 72, 0] },
        ),
      ),
      place(blob({ size: [0.14, 0.14, 0.08], detail: 0, colour: palette.Brick }), { at: [0, 0.11, 0.43] }),
    ),
  party: () =>
    merge(
      lathe({
        profile: [
          [0.4, 0],
          [0, 0.78],
        ],
        sides: 10,
        colour: palette.Apricot,
      }),
      lathe({
        profile: [
          [0.31, 0.2],
          [0.23, 0.36],
        ],
        sides: 10,
        colour: palette.Cream,
      }),
      place(blob({ size: [0.2, 0.2, 0.2], detail: 0, colour: palette.Water }), { at: [0, 0.8, 0] }),
    ),
};

/** The piece worn without a hat, and the two hats of a race. */
export const hatsOf: Record<string, readonly [plain: string, first: string, second: string]> = {
  rab: ["flower", "straw", "top"],
  wlf: ["feather", "cap", "helm"],
  cat: ["bow", "top", "straw"],
  mnk: ["leaf", "straw", "helm"],
  pgn: ["leaf", "cap", "wizard"],
  shp: ["flower", "straw", "wizard"],
  mol: ["leaf", "cap", "helm"],
  chm: ["feather", "straw", "cap"],
  bat: ["bow", "wizard", "top"],
  pnd: ["leaf", "straw", "cap"],
  bsn: ["feather", "cap", "helm"],
  whl: ["flower", "cap", "helm"],
};

export interface Skull {
  /** Top of the skull above the Head joint, how far it lies ahead, and its half width there, in metres. */
  top: number;
  ahead: number;
  wide: number;
}

/**
 * A hat in the frame of the Head bone. Most files have their top towards +x, their front towards +y and the hero's left
 * towards +z; the second kind has its top towards -z, its front towards +x and the left towards -y.
 */
export function hat(name: string, { top, ahead: front, wide }: Skull, second = false): Mesh {
  const drawn = place(paintLight(hats[name]?.() ?? merge()), { scale: wide, at: [0, top, front] });
  const turned = (from: readonly number[]): number[] => {
    const out: number[] = [];
    for (let i = 0; i < from.length; i += 3) {
      const [x = 0, y = 0, z = 0] = from.slice(i, i + 3);
      out.push(...(second ? [z, -x, -y] : [y, z, x]));
    }
    return out;
  };
  return { ...drawn, positions: turned(drawn.positions), normals: turned(drawn.normals) };
}

export const trinkets: Record<string, () => Mesh> = {
  halo: () =>
    tube({
      path: Array.from(
        { length: 13 },
        (_, i): Vec3 => [Math.sin((i * Math.PI) / 6) * 0.16, 0, Math.cos((i * Math.PI) / 6) * 0.16],
      ),
      radius: 0.022,
      sides: 5,
      round: false,
      colour: lighter(palette.Honey, 0.3),
    }),
  bubbles: () =>
    merge(
      ...[0, 1, 2].map((i) =>
        place(blob({ size: [0.09, 0.09, 0.09], detail: 0, colour: i === 1 ? palette.Rose : palette.Sky }), {
          at: [Math.sin(i * 2.1) * 0.55, i * 0.12, Math.cos(i * 2.1) * 0.55],
        }),
      ),
    ),
  ribbon: () =>
    place(
      slab({
        outline: pairs(-0.14, -0.08, 0, -0.02, 0.14, -0.08, 0.14, 0.08, 0, 0.02, -0.14, 0.08),
        depth: 0.05,
        colour: palette.Rose,
      }),
      { at: [0, 0.06, -0.16] },
    ),
  badge: () =>
    place(
      slab({
        outline: Array.from(
          { length: 10 },
          (_, i) =>
            [
              Math.sin((i * Math.PI) / 5) * (i % 2 ? 0.035 : 0.075),
              Math.cos((i * Math.PI) / 5) * (i % 2 ? 0.035 : 0.075),
            ] as const,
        ).reverse(),
        depth: 0.03,
        colour: palette.Honey,
      }),
      { at: [0.08, 0.06, 0.17] },
    ),
};
