// What scenes need beyond the parts of the towns: skies, painted grounds, and a few props.
import { seededRandom } from "../../../src/core/random";
import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { type Colour, lighter, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import { blendTone, circle, flat, glow, gradient, smoothLine, starPath, type Tone } from "./draw";
import { cloud, scene } from "./stage";

// Skies --------------------------------------------------------------------------------------------------

interface SkyOptions {
  /** From the top down to the horizon. */
  tones: readonly [Tone, Tone, Tone];
  /** Pixels from the top. */
  horizon: number;
  /** Far hills, the furthest first. */
  hills?: readonly Tone[];
  seed?: number;
  clouds?: number;
  cloudTone?: Tone;
  stars?: number;
  sun?: { x: number; y: number; r: number; tone: Tone };
}

export function sky({
  tones,
  horizon,
  hills = [],
  seed = 1,
  clouds = 0,
  cloudTone = "Snow",
  stars = 0,
  sun,
}: SkyOptions): string {
  const { width, height } = scene;
  const next = seededRandom(seed);
  const { fill, def } = gradient([
    [0, tones[0]],
    [(horizon / height) * 0.6, tones[1]],
    [horizon / height, tones[2]],
  ]);
  const parts = [def, `<rect width="${width}" height="${height}" fill="${fill}"/>`];
  for (let i = 0; i < stars; i++)
    parts.push(
      i % 9 === 0
        ? flat(starPath(next() * width, next() * horizon * 0.8, 4 + next() * 4, 4, 0.3), "Cream", 0.9)
        : flat(
            circle(next() * width, next() * horizon * 0.9, 0.8 + next() * 1.4),
            "Cream",
            0.4 + next() * 0.6,
          ),
    );
  if (sun)
    parts.push(
      glow(sun.x, sun.y, sun.r * 5, [
        [0, sun.tone, 0.75],
        [0.3, sun.tone, 0.3],
        [1, sun.tone, 0],
      ]),
      flat(circle(sun.x, sun.y, sun.r), blendTone(sun.tone, "Snow", 0.6)),
    );
  for (let i = 0; i < clouds; i++)
    parts.push(
      cloud(
        ((i + 0.2 + next() * 0.6) / clouds) * width,
        horizon * (0.12 + next() * 0.5),
        40 + next() * 50,
        cloudTone,
        0.65 + next() * 0.3,
      ),
    );
  hills.forEach((tone, i) => {
    const high = horizon - 14 - (hills.length - 1 - i) * 34;
    const points = Array.from({ length: 9 }, (_, k) => [
      (k / 8) * (width + 200) - 100,
      high - next() * 60 + 30,
    ]).flat();
    parts.push(flat(`${smoothLine(...points)}V${height}H-100Z`, tone));
  });
  return parts.join("");
}

// Grounds ------------------------------------------------------------------------------------------------

export type Ground = (x: number, z: number, far: number) => Colour;

const waves = (x: number, z: number): number =>
  (Math.sin(x * 1.3 + Math.sin(z * 0.9) * 1.2) + Math.sin(z * 1.7 + Math.sin(x * 0.7) * 1.4)) / 2;
const chance = (i: number, j: number): number => {
  const value = Math.sin(i * 127.1 + j * 311.7) * 43758.5453;
  return value - Math.floor(value);
};

/** Small round specks, one in some of the squares of a net: 0 outside, 1 in the middle. */
const specks = (x: number, z: number, size: number, share: number): number => {
  const [i, j] = [Math.floor(x / size), Math.floor(z / size)];
  if (chance(i + 17, j + 5) > share) return 0;
  const dx = x / size - i - 0.3 - chance(i, j) * 0.4;
  const dz = z / size - j - 0.3 - chance(j, i) * 0.4;
  return Math.max(0, 1 - Math.hypot(dx, dz) / 0.22);
};

/** Grass with lighter tufts, and a flower here and there. */
export const grass =
  (of: Colour = palette.Leaf, shine: Colour = palette.Honey): Ground =>
  (x, z, far) => {
    const tone = mix(of, shine, 0.1 + waves(x * 0.6, z * 0.6) * 0.08);
    if (far > 24) return tone;
    const flower = specks(x + 3, z, 0.42, 0.035);
    if (flower > 0.2) return flower > 0.7 ? palette.Honey : palette.Snow;
    return mix(tone, shine, Math.min(1, specks(x, z, 0.34, 0.35) * 2) * 0.24);
  };

/** Flagstones in rows, each a little different. */
export const stones =
  (of: Colour, size = 0.9, joint: Colour = mix(of, palette.Bark, 0.3)): Ground =>
  (x, z, far) => {
    const row = Math.floor(z / size);
    const long = x / (size * 1.35) + chance(row, 3) * 7;
    const column = Math.floor(long);
    const edge = Math.min(long - column, column + 1 - long) * 1.35;
    const side = Math.min(z / size - row, row + 1 - z / size);
    const k = chance(column, row);
    const stone = mix(
      of,
      k > 0.8 ? palette.Apricot : k > 0.5 ? palette.Cream : palette.Stone,
      0.08 + k * 0.13,
    );
    const gap = Math.max(0, 1 - Math.min(edge, side) / 0.055) * Math.max(0, 1 - far / 30);
    return mix(stone, joint, Math.min(1, gap) * 0.7);
  };

/** Sand or snow in soft drifts. */
export const drifts =
  (of: Colour, shade: Colour): Ground =>
  (x, z) =>
    mix(
      of,
      shade,
      Math.max(0, waves(x * 0.8, z * 1.6)) * 0.35 + Math.min(1, specks(x, z, 0.5, 0.2) * 2) * 0.2,
    );

export const boards =
  (of: Colour, wide = 0.42): Ground =>
  (x, z) => {
    const row = Math.floor(z / wide);
    const side = Math.min(z / wide - row, row + 1 - z / wide);
    const plank = mix(of, palette.Plum, chance(row, 7) * 0.2);
    return side < 0.06
      ? mix(plank, palette.Ink, 0.5)
      : mix(plank, palette.Honey, 0.08 + Math.sin(x * 3 + row * 2 + Math.sin(x * 1.1)) * 0.05);
  };

/** Water that takes the colour of the sky further away, with glints. */
export const water =
  (of: Colour, sky: Colour): Ground =>
  (x, z, far) => {
    const ripple = Math.sin(z * 5.2 + Math.sin(x * 1.4 + z * 0.8) * 1.6);
    const tone = mix(of, sky, Math.min(0.75, far / 46) + ripple * 0.07);
    return ripple > 0.9 && chance(Math.floor(x * 1.4), Math.floor(z * 5)) > 0.6 ? lighter(tone, 0.55) : tone;
  };

/** One ground within a shape (below 0), another outside, and a rim between them. */
export const within =
  (
    shape: (x: number, z: number) => number,
    inner: Ground,
    outer: Ground,
    rim?: Colour,
    wide = 0.25,
  ): Ground =>
  (x, z, far) => {
    const d = shape(x, z) + waves(x * 2, z * 2) * 0.12;
    if (rim && Math.abs(d) < wide)
      return mix(rim, d < 0 ? inner(x, z, far) : outer(x, z, far), (Math.abs(d) / wide) ** 2);
    return d < 0 ? inner(x, z, far) : outer(x, z, far);
  };

export const ovalShape =
  (atX: number, atZ: number, rx: number, rz = rx) =>
  (x: number, z: number): number =>
    (Math.hypot((x - atX) / rx, (z - atZ) / rz) - 1) * Math.min(rx, rz);

// Props --------------------------------------------------------------------------------------------------

const lit = (...parts: Mesh[]): Thing => ({ mesh: paintLight(merge(...parts), { shade: 0.5 }) });

/** A tent of two cloths with an open door to the front. */
export function tent(cloth: Colour, stripe: Colour, size = 1): Thing {
  const sides = 12;
  const parts: Mesh[] = [];
  for (let i = 0; i < sides; i++) {
    const [a, b] = [i, i + 1].map((k) => (k / sides) * Math.PI * 2 + Math.PI / sides) as [number, number];
    const colour = i % 2 ? stripe : cloth;
    const ring = (r: number, y: number, angle: number) =>
      [Math.sin(angle) * r, y, Math.cos(angle) * r] as const;
    const quad = (r0: number, y0: number, r1: number, y1: number) => {
      const points = [ring(r0, y0, a), ring(r0, y0, b), ring(r1, y1, b), ring(r1, y1, a)];
      const normal = [Math.sin((a + b) / 2), 0.45, Math.cos((a + b) / 2)];
      return {
        positions: points.flat(),
        normals: points.flatMap(() => normal),
        colours: points.flatMap(() => colour),
        uvs: [],
        indices: [0, 1, 2, 0, 2, 3],
      } as Mesh;
    };
    // The front stays open.
    if (i !== sides - 1) parts.push(quad(1.7, 0, 1.55, 1.25));
    parts.push(quad(1.78, 1.2, 0.04, 2.9));
  }
  parts.push(
    // It is dark inside.
    lathe({
      profile: [
        [1.3, 0],
        [1.3, 1.24],
      ],
      colour: mix(cloth, palette.Night, 0.72),
      sides: 12,
    }),
    tube({
      path: [
        [0, 2.7, 0],
        [0, 3.5, 0],
      ],
      radius: [0.045, 0.045],
      colour: palette.Bark,
      sides: 5,
    }),
    place(
      slab({
        outline: [
          [0, 0],
          [0.8, 0.22],
          [0, 0.45],
        ],
        depth: 0.03,
        colour: stripe,
      }),
      { at: [0, 3.02, 0] },
    ),
  );
  return { mesh: place(paintLight(merge(...parts), { shade: 0.5 }), { scale: size }) };
}

export function campfire(): Thing {
  const logs = Array.from({ length: 5 }, (_, i) =>
    place(
      tube({
        path: [
          [0, 0, 0.1],
          [0, 0.34, 0.62],
        ],
        radius: [0.08, 0.07],
        colour: palette.Bark,
        sides: 6,
      }),
      { turn: [0, i * 72, 0], at: [0, 0.06, 0] },
    ),
  );
  const ring = Array.from({ length: 9 }, (_, i) =>
    place(blob({ size: [0.3, 0.22, 0.26], colour: palette.Stone, detail: 0, seed: i }), {
      at: [Math.sin(i * 0.7) * 0.78, 0.06, Math.cos(i * 0.7) * 0.78],
    }),
  );
  const flame = (r: number, tall: number, colour: Colour) =>
    lathe({
      profile: [
        [r * 0.6, 0.05],
        [r, tall * 0.28],
        [r * 0.55, tall * 0.62],
        [0, tall],
      ],
      colour,
      sides: 8,
    });
  return {
    mesh: merge(
      paintLight(merge(...logs, ...ring), { shade: 0.3 }),
      place(flame(0.34, 1.05, [1, 0.62, 0.3]), { turn: [4, 0, -5] }),
      place(flame(0.22, 0.74, [1, 0.86, 0.45]), { at: [0.04, 0, 0.2], turn: [0, 0, 6] }),
    ),
  };
}

export function crystal(seed: number, colour: Colour, tall = 1.6): Thing {
  const next = seededRandom(seed);
  return lit(
    ...Array.from({ length: 4 }, (_, i) =>
      place(
        lathe({
          profile: [
            [0.2, -0.1],
            [0.26, 0.6],
            [0.16, 0.86],
            [0, 1],
          ],
          colour: mix(colour, palette.Snow, next() * 0.4),
          sides: 5,
          crease: 10,
        }),
        {
          at: [(next() - 0.5) * 0.7, 0, (next() - 0.5) * 0.5],
          turn: [(next() - 0.5) * 40, next() * 360, (next() - 0.5) * 44],
          scale: [tall * 0.8, tall * (i === 0 ? 1 : 0.45 + next() * 0.35), tall * 0.8],
        },
      ),
    ),
  );
}

/** Three basins above each other; the water stands in them. */
export function fountain(): Thing {
  const stone = mix(palette.Stone, palette.Cream, 0.35);
  const bowl = (r: number, y: number, foot: number) =>
    place(
      lathe({
        profile: [
          [foot, -0.5],
          [r * 0.7, -0.2],
          [r, 0.1],
          [r, 0.3],
          [r * 0.88, 0.3],
          [r * 0.84, 0.14],
        ],
        colour: stone,
        sides: 18,
        crease: 40,
      }),
      { at: [0, y, 0] },
    );
  const pool = (r: number, y: number) =>
    place(
      lathe({
        profile: [
          [r, 0],
          [0, 0.001],
        ],
        colour: mix(palette.Water, palette.Sky, 0.6),
        sides: 18,
      }),
      { at: [0, y, 0] },
    );
  const jets = Array.from({ length: 8 }, (_, i) =>
    place(
      tube({
        path: [
          [0, 3.3, 0],
          [0, 3.75, 0.35],
          [0, 3.5, 0.72],
          [0, 2.6, 1],
        ],
        radius: [0.05, 0.045, 0.04, 0.03],
        colour: mix(palette.Sky, palette.Snow, 0.6),
        sides: 5,
      }),
      { turn: [0, i * 45, 0] },
    ),
  );
  return lit(
    place(
      lathe({
        profile: [
          [2.9, -0.2],
          [2.9, 0.62],
          [2.6, 0.66],
          [2.56, 0.3],
        ],
        colour: stone,
        sides: 24,
        crease: 40,
      }),
      {},
    ),
    pool(2.6, 0.46),
    lathe({
      profile: [
        [0.7, 0],
        [0.34, 0.5],
        [0.3, 1.5],
      ],
      colour: stone,
      sides: 10,
    }),
    bowl(1.5, 1.85, 0.3),
    pool(1.34, 2.1),
    lathe({
      profile: [
        [0.26, 1.8],
        [0.2, 2.9],
      ],
      colour: stone,
      sides: 10,
    }),
    bowl(0.7, 3, 0.2),
    ...jets,
  );
}

export const banner = (cloth: Colour, mark: Colour, tall = 4.4): Thing =>
  lit(
    tube({
      path: [
        [0, 0, 0],
        [0, tall, 0],
      ],
      radius: [0.08, 0.06],
      colour: palette.Bark,
      sides: 6,
    }),
    place(blob({ size: [0.26, 0.26, 0.26], colour: palette.Honey }), { at: [0, tall, 0] }),
    place(box({ size: [1.3, 0.09, 0.09], colour: palette.Bark, bevel: 0 }), { at: [0.5, tall - 0.36, 0] }),
    place(
      slab({
        outline: [
          [0, 0],
          [0, -2],
          [0.5, -1.65],
          [1, -2],
          [1, 0],
        ],
        depth: 0.05,
        colour: cloth,
      }),
      { at: [0.06, tall - 0.34, 0], turn: [0, 0, 1] },
    ),
    place(
      lathe({
        profile: [
          [0.26, 0],
          [0, 0.02],
        ],
        colour: mark,
        sides: 5,
      }),
      { at: [0.56, tall - 1.16, 0.04], turn: [90, 0, 0] },
    ),
  );

export function bookshelf(seed: number, wide = 3.2, rows = 5): Thing {
  const next = seededRandom(seed);
  const wood = mix(palette.Bark, palette.Plum, 0.22);
  const colours = [
    palette.Brick,
    palette.Moss,
    palette.Water,
    palette.Honey,
    palette.Plum,
    palette.Rose,
    palette.Cream,
    palette.Pine,
  ];
  const parts: Mesh[] = [
    place(
      box({ size: [wide + 0.3, rows * 0.78 + 0.2, 0.08], colour: mix(wood, palette.Ink, 0.35), bevel: 0 }),
      { at: [0, 0, -0.28] },
    ),
    ...[-1, 1].map((side) =>
      place(box({ size: [0.16, rows * 0.78 + 0.26, 0.66], colour: wood, bevel: 0.02 }), {
        at: [side * (wide / 2 + 0.08), 0, 0],
      }),
    ),
  ];
  for (let row = 0; row <= rows; row++) {
    const y = row * 0.78;
    parts.push(place(box({ size: [wide + 0.1, 0.09, 0.62], colour: wood, bevel: 0 }), { at: [0, y, 0] }));
    if (row === rows) break;
    let x = -wide / 2 + 0.05;
    while (x < wide / 2 - 0.2) {
      const thick = 0.09 + next() * 0.11;
      const high = 0.42 + next() * 0.2;
      const gap = next() > 0.9;
      if (!gap)
        parts.push(
          place(
            box({
              size: [thick, high, 0.4],
              colour: colours[Math.floor(next() * colours.length)] ?? palette.Brick,
              bevel: 0.015,
            }),
            {
              at: [x + thick / 2, y + 0.09, 0.04],
              turn: [0, 0, next() > 0.88 ? 8 : 0],
            },
          ),
        );
      x += thick + 0.012 + (gap ? 0.12 : 0);
    }
  }
  return lit(...parts);
}

/** A float of leaves and petals with a candle. */
export const krathong = (petal: Colour): Thing => ({
  mesh: merge(
    paintLight(
      merge(
        lathe({
          profile: [
            [0.2, -0.06],
            [0.42, 0.03],
            [0.4, 0.14],
            [0, 0.15],
          ],
          colour: palette.Moss,
          sides: 12,
        }),
        ...Array.from({ length: 10 }, (_, i) =>
          place(
            slab({
              outline: [
                [-0.09, 0],
                [0.09, 0],
                [0, 0.3],
              ],
              depth: 0.03,
              colour: i % 2 ? petal : lighter(petal, 0.4),
            }),
            {
              turn: [32, i * 36, 0],
              at: [Math.sin((i * Math.PI) / 5) * 0.33, 0.08, Math.cos((i * Math.PI) / 5) * 0.33],
            },
          ),
        ),
        lathe({
          profile: [
            [0.045, 0.14],
            [0.045, 0.42],
          ],
          colour: palette.Cream,
          sides: 6,
        }),
      ),
    ),
    lathe({
      profile: [
        [0, 0.42],
        [0.045, 0.5],
        [0, 0.66],
      ],
      colour: [1, 0.85, 0.45],
      sides: 6,
    }),
  ),
});

/** A wall of arches, as round an arena. */
export function arches(count: number, colour: Colour, wide = 3, tall = 4.2): Thing {
  const parts: Mesh[] = [];
  for (let i = 0; i < count; i++) {
    const x = (i - (count - 1) / 2) * wide;
    const half = wide * 0.3;
    const bow = Array.from({ length: 9 }, (_, k) => {
      const a = Math.PI * (1 - k / 8);
      return [x + Math.cos(a) * half, tall * 0.5 + Math.sin(a) * half] as const;
    });
    parts.push(
      place(box({ size: [wide, tall * 0.5, 0.2], colour: mix(colour, palette.Night, 0.62), bevel: 0 }), {
        at: [x, 0, -0.6],
      }),
      place(box({ size: [wide, tall * 0.5, 0.2], colour: mix(colour, palette.Night, 0.62), bevel: 0 }), {
        at: [x, tall * 0.45, -0.6],
      }),
      place(box({ size: [wide * 0.4, tall * 0.5, 1], colour, bevel: 0.05 }), { at: [x + wide / 2, 0, 0] }),
    );
    // The part above the opening, from its left foot over the bow to the right one.
    for (let k = 0; k + 1 < bow.length; k++) {
      const [a, b] = [bow[k] ?? [0, 0], bow[k + 1] ?? [0, 0]];
      parts.push(
        slab({
          outline: [
            [a[0], a[1]],
            [b[0], b[1]],
            [b[0], tall],
            [a[0], tall],
          ],
          depth: 1,
          colour,
        }),
      );
    }
    parts.push(
      place(box({ size: [wide * 0.4, tall * 0.5, 1], colour, bevel: 0 }), {
        at: [x + wide / 2, tall * 0.5, 0],
      }),
    );
  }
  const long = count * wide;
  parts.push(
    place(box({ size: [wide * 0.2, tall, 1], colour, bevel: 0 }), { at: [-long / 2 + wide * 0.1, 0, 0] }),
    place(box({ size: [long + 0.3, 0.3, 1.3], colour: mix(colour, palette.Cream, 0.35), bevel: 0.04 }), {
      at: [0, tall, 0],
    }),
  );
  return lit(...parts);
}

export const snowman = (): Thing =>
  lit(
    place(blob({ size: [1.3, 1.2, 1.3], colour: palette.Snow, detail: 2 }), { at: [0, 0.5, 0] }),
    place(blob({ size: [0.92, 0.86, 0.92], colour: palette.Snow, detail: 2 }), { at: [0, 1.32, 0] }),
    place(
      lathe({
        profile: [
          [0.07, 0],
          [0, 0.36],
        ],
        colour: palette.Apricot,
        sides: 6,
      }),
      { at: [0, 1.36, 0.42], turn: [90, 0, 0] },
    ),
    ...[-1, 1].map((side) =>
      place(blob({ size: [0.09, 0.09, 0.09], colour: palette.Ink }), { at: [side * 0.16, 1.5, 0.4] }),
    ),
    place(
      lathe({
        profile: [
          [0.44, 0],
          [0.42, 0.06],
          [0.3, 0.08],
          [0.27, 0.42],
          [0, 0.44],
        ],
        colour: palette.Plum,
        sides: 12,
        crease: 30,
      }),
      { at: [0, 1.66, 0], turn: [0, 0, -8] },
    ),
    tube({
      path: [
        [-0.5, 0.7, 0],
        [-1, 1.1, 0.1],
      ],
      radius: [0.04, 0.03],
      colour: palette.Bark,
      sides: 5,
    }),
    tube({
      path: [
        [0.5, 0.7, 0],
        [1, 1, 0.1],
      ],
      radius: [0.04, 0.03],
      colour: palette.Bark,
      sides: 5,
    }),
  );

export const parasol = (a: Colour, b: Colour): Thing => {
  const parts: Mesh[] = [
    tube({
      path: [
        [0, 0, 0],
        [0.1, 2.5, 0],
      ],
      radius: [0.05, 0.05],
      colour: palette.Cream,
      sides: 6,
    }),
  ];
  for (let i = 0; i < 10; i++) {
    const [p, q] = [i, i + 1].map((k) => (k / 10) * Math.PI * 2) as [number, number];
    const points = [
      [0, 2.72, 0],
      [Math.sin(p) * 1.5, 2.1, Math.cos(p) * 1.5],
      [Math.sin(q) * 1.5, 2.1, Math.cos(q) * 1.5],
    ];
    parts.push({
      positions: points.flat(),
      normals: points.flatMap(() => [Math.sin((p + q) / 2) * 0.4, 0.9, Math.cos((p + q) / 2) * 0.4]),
      colours: points.flatMap(() => (i % 2 ? a : b)),
      uvs: [],
      indices: [0, 1, 2],
    });
  }
  return lit(...parts);
};

export const duck = (colour: Colour): Thing =>
  lit(
    place(blob({ size: [0.42, 0.34, 0.62], colour, detail: 2 }), { at: [0, 0.08, 0] }),
    place(blob({ size: [0.26, 0.26, 0.27], colour, detail: 2 }), { at: [0, 0.35, 0.2] }),
    place(box({ size: [0.12, 0.05, 0.16], colour: palette.Apricot, bevel: 0.01 }), { at: [0, 0.31, 0.36] }),
    ...[-1, 1].map((side) =>
      place(blob({ size: [0.045, 0.045, 0.045], colour: palette.Ink }), { at: [side * 0.08, 0.4, 0.31] }),
    ),
  );

/** A small boat with a sail, its keel below y 0. */
export const sailboat = (hull: Colour, sail: Colour): Thing =>
  lit(
    slab({
      outline: [
        [-1.5, -0.3],
        [1.3, -0.3],
        [1.9, 0.7],
        [-1.9, 0.62],
      ],
      depth: 1.2,
      colour: hull,
      bevel: 0.18,
    }),
    place(box({ size: [3.3, 0.08, 0.86], colour: mix(hull, palette.Cream, 0.4), bevel: 0 }), {
      at: [0, 0.62, 0],
    }),
    place(box({ size: [0.1, 3.6, 0.1], colour: palette.Bark, bevel: 0 }), { at: [0, 0.5, 0] }),
    slab({
      outline: [
        [0.1, 1.1],
        [1.7, 1.1],
        [0.1, 3.9],
      ],
      depth: 0.05,
      colour: sail,
    }),
    slab({
      outline: [
        [-0.1, 1.1],
        [-0.1, 3.4],
        [-1.2, 1.1],
      ],
      depth: 0.05,
      colour: mix(sail, palette.Brick, 0.55),
    }),
  );
