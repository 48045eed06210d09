// Houses of the picture-book kind: plaster and beams, sagging roofs, round-shouldered windows that glow at night.
import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { emptyMesh, type Mesh, merge, paintLight, place, type Vec3, withNormals } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, slab } from "../kit/shapes";
import { type Thing, withoutSide } from "./builder";
import { card, leaves } from "./materials";
import { bud } from "./plants";
import { pairs, triples } from "./points";

export interface HouseOptions {
  readonly seed: number;
  readonly wide: number;
  readonly deep: number;
  readonly floors?: 1 | 2;
  readonly wall?: Colour;
  readonly roof?: Colour;
  readonly beams?: Colour;
  readonly door?: Colour;
  /** Where the door is: metres from the middle. */
  readonly doorAt?: number;
  /** The gable looks to the front; else the eaves do. */
  readonly gable?: boolean;
  readonly chimney?: boolean;
  /** A cloth roof over the front. */
  readonly awning?: readonly [Colour, Colour];
  readonly flowers?: Colour;
  /** Somebody is at home, and it is evening: the panes are bright by themselves. */
  readonly lit?: boolean;
}

const darkGlass = mix(palette.Night, palette.Water, 0.42);
const litGlass: Colour = [1, 0.84, 0.46];

const quad = (width: number, height: number, colour: Colour, at: Vec3): Mesh => {
  const mesh = emptyMesh();
  for (const [x, y] of pairs("-1 -1, 1 -1, 1 1, -1 1")) {
    mesh.positions.push(at[0] + (x * width) / 2, at[1] + (y * height) / 2, at[2]);
    mesh.normals.push(0, 0, 1);
    mesh.colours.push(...colour);
  }
  mesh.indices.push(0, 1, 2, 0, 2, 3);
  return mesh;
};

/** A board on a wall, without the sides that nobody sees: its back and both ends. */
function plank(size: Vec3, at: Vec3, colour: Colour, turn = 0): Mesh {
  const open = withoutSide(box({ size, colour, bevel: 0 }), [0, 0, -1]);
  const ends: readonly Vec3[] = size[0] > size[1] ? triples("1 0 0, -1 0 0") : triples("0 1 0, 0 -1 0");
  return place(size[2] > 0.2 ? open : ends.reduce(withoutSide, open), { at, turn: [0, 0, turn] });
}

/** A roof over a box of this size: two sagging slopes with a soft kick at the eaves. The ridge runs along z. */
function roofOver(wide: number, deep: number, rise: number, colour: Colour, sag = 0.16, over = 0.55): Mesh {
  const half = wide / 2 + over;
  const slope = rise / (wide / 2);
  const thick = 0.2;
  const pieces = 3;
  // On a wide house the usual bend would lie below the plaster.
  const bend = Math.max(rise * 0.44, rise - slope * half * 0.5 + 0.04);
  const across: readonly (readonly [x: number, y: number])[] = [
    [-half, -over * slope * 0.55],
    [-half * 0.5, bend],
    [0, rise],
    [half * 0.5, bend],
    [half, -over * slope * 0.55],
  ];
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  const point = (k: number, i: number, low: boolean) => (k * across.length + i) * 2 + (low ? 1 : 0);
  for (let k = 0; k <= pieces; k++) {
    const t = (k / pieces) * 2 - 1;
    const dip = sag * (1 - t * t);
    across.forEach(([x, y], i) => {
      const ridge = 1 - Math.abs(i - 2) / 2;
      for (const low of [false, true]) {
        positions.push(
          x,
          y - dip * (0.4 + 0.6 * ridge) - (low ? thick : 0),
          t * (deep / 2 + over * (0.8 + 0.35 * ridge)),
        );
        colours.push(
          ...(low
            ? mix(colour, palette.Plum, 0.45)
            : mix(colour, i === 2 ? palette.Cream : palette.Plum, i === 2 ? 0.2 : i % 2 ? 0 : 0.14)),
        );
      }
    });
  }
  const side = (a: number, b: number, c: number, d: number) => indices.push(a, b, c, a, c, d);
  for (let k = 0; k < pieces; k++) {
    for (let i = 0; i < 4; i++) {
      side(point(k, i, false), point(k + 1, i, false), point(k + 1, i + 1, false), point(k, i + 1, false));
      side(point(k, i, true), point(k, i + 1, true), point(k + 1, i + 1, true), point(k + 1, i, true));
    }
    side(point(k, 0, true), point(k + 1, 0, true), point(k + 1, 0, false), point(k, 0, false));
    side(point(k, 4, false), point(k + 1, 4, false), point(k + 1, 4, true), point(k, 4, true));
  }
  for (let i = 0; i < 4; i++) {
    side(point(0, i, true), point(0, i, false), point(0, i + 1, false), point(0, i + 1, true));
    side(
      point(pieces, i, false),
      point(pieces, i, true),
      point(pieces, i + 1, true),
      point(pieces, i + 1, false),
    );
  }
  return withNormals({ positions, normals: positions, colours, uvs: [], indices }, 35);
}

/** A window on the front: frame, four panes, a sill, and flowers on it if wanted. */
function windowAt(
  at: Vec3,
  size: number,
  frame: Colour,
  flowers: Colour | undefined,
  seed: number,
  lit = false,
): [Mesh, Mesh] {
  const [x, y, z] = at;
  const parts = [plank([size + 0.2, size * 1.15 + 0.2, 0.12], [x, y - 0.1, z], frame)];
  const glass = lit ? litGlass : darkGlass;
  for (const side of [-1, 1]) {
    const pane = quad(size * 0.44, size * 1.06, glass, [x + side * size * 0.25, y + size * 0.58, z + 0.065]);
    // The upper edge mirrors the sky.
    mix(glass, palette.Sky, lit ? 0 : 0.5).forEach((part, k) => {
      pane.colours[6 + k] = part;
      pane.colours[9 + k] = part;
    });
    parts.push(pane);
  }
  if (flowers) {
    const next = seededRandom(seed);
    parts.push(
      plank([size + 0.16, 0.2, 0.26], [x, y - 0.14, z + 0.15], mix(palette.Bark, palette.Brick, 0.3)),
    );
    for (let i = 0; i < 3; i++)
      parts.push(
        place(bud([0.44, 0.38, 0.34], i === 1 ? palette.Moss : flowers), {
          at: [x + (i - 1) * size * 0.36, y + 0.12 + next() * 0.06, z + 0.18],
          turn: [0, next() * 360, 0],
        }),
      );
  } else {
    parts.push(plank([size + 0.44, 0.12, 0.3], [x, y - 0.2, z + 0.08], mix(frame, palette.Cream, 0.2)));
  }
  // The panes shine, and light the wall round them.
  const middle: Vec3 = [x, y + size * 0.58, z + 0.09];
  const glow = merge(
    card(middle, [size * 0.47, 0, 0], [0, size * 0.53, 0], [0.4, 0.4, 0.6, 0.6]),
    card(middle, [size * 1.15, 0, 0], [0, size * 1.25, 0]),
  );
  return [merge(...parts), glow];
}

function doorAt(x: number, z: number, colour: Colour, frame: Colour): Mesh {
  const arch = (wide: number, tall: number): [number, number][] => {
    const out: [number, number][] = [
      [-wide / 2, 0],
      [wide / 2, 0],
    ];
    for (let i = 0; i <= 4; i++) {
      const a = (i / 4) * Math.PI;
      out.push([(Math.cos(a) * wide) / 2, tall - wide * 0.32 + Math.sin(a) * wide * 0.32]);
    }
    return out;
  };
  return merge(
    place(slab({ outline: arch(1.5, 2.45), depth: 0.22, colour: frame }), { at: [x, 0, z] }),
    place(slab({ outline: arch(1.16, 2.24), depth: 0.1, colour }), { at: [x, 0.04, z + 0.13] }),
    place(bud(0.13, palette.Honey), { at: [x + 0.42, 1.05, z + 0.2] }),
    plank([1.9, 0.18, 0.9], [x, -0.06, z + 0.45], palette.Stone),
  );
}

/** A cloth roof in stripes, sagging a little, with its front edge cut in scallops. */
export function awning(
  wide: number,
  deep: number,
  drop: number,
  [first, second]: readonly [Colour, Colour],
): Mesh {
  const stripes = Math.max(4, Math.round(wide / 0.55));
  const mesh = emptyMesh();
  const add = (points: readonly Vec3[], colour: Colour) => {
    const start = mesh.positions.length / 3;
    for (const at of points) {
      mesh.positions.push(...at);
      mesh.colours.push(...colour);
    }
    for (let i = 1; i + 1 < points.length; i++) mesh.indices.push(start, start + i, start + i + 1);
  };
  for (let i = 0; i < stripes; i++) {
    const colour = i % 2 ? second : first;
    const x0 = (i / stripes - 0.5) * wide;
    const x1 = ((i + 1) / stripes - 0.5) * wide;
    const y = (x: number, t: number) =>
      -drop * t - Math.sin(t * Math.PI) * 0.06 + (Math.abs(x) / wide) * 0.08;
    for (const [a, b] of pairs("0 0.5, 0.5 1"))
      add(
        [
          [x0, y(x0, a), deep * a],
          [x0, y(x0, b), deep * b],
          [x1, y(x1, b), deep * b],
          [x1, y(x1, a), deep * a],
        ],
        colour,
      );
    add(
      [
        [x0, y(x0, 1), deep],
        [(x0 + x1) / 2, y(x0, 1) - 0.3, deep + 0.03],
        [x1, y(x1, 1), deep],
      ],
      mix(colour, palette.Plum, 0.1),
    );
  }
  return withNormals({ ...mesh, normals: mesh.positions }, 30);
}

/** A house whose front looks to +z, standing on y 0. */
export function house(options: HouseOptions, glow: GlbMaterial): Thing {
  const {
    seed,
    wide,
    deep,
    floors = 1,
    wall = [1, 0.955, 0.86],
    roof = palette.Brick,
    beams = palette.Bark,
    door = palette.Moss,
    doorAt: doorX = 0,
    gable = true,
    chimney = true,
    flowers,
  } = options;
  const next = seededRandom(seed);
  const low = 2.9;
  const high = floors === 2 ? 2.5 : 0;
  const jut = floors === 2 ? 0.35 : 0;
  const top = low + high;
  const front = deep / 2;
  const plaster = mix(wall, palette.Sand, 0.06);
  const parts: Mesh[] = [
    place(box({ size: [wide + 0.3, 0.85, deep + 0.3], colour: palette.Stone, bevel: 0 }), {
      at: [0, -0.4, 0],
    }),
    box({ size: [wide, low, deep], colour: plaster, bevel: 0.1 }),
  ];
  const glows: Mesh[] = [];
  if (high)
    parts.push(
      place(
        box({
          size: [wide + jut * 2, high, deep + jut * 2],
          colour: mix(wall, palette.Honey, 0.16),
          bevel: 0,
        }),
        { at: [0, low, 0] },
      ),
      place(box({ size: [wide + jut * 2 + 0.16, 0.26, deep + jut * 2 + 0.16], colour: beams, bevel: 0 }), {
        at: [0, low - 0.08, 0],
      }),
    );
  // The gable wall and the roof.
  const [span, length] = gable ? [wide + jut * 2, deep + jut * 2] : [deep + jut * 2, wide + jut * 2];
  const rise = span * (0.5 + next() * 0.08);
  const turn = gable ? 0 : 90;
  const upper = front + jut;
  parts.push(
    place(
      slab({
        outline: [
          [-span / 2, 0],
          [span / 2, 0],
          [0, rise - 0.12],
        ],
        depth: length - 0.16,
        colour: mix(wall, palette.Honey, 0.2),
      }),
      { at: [0, top, 0], turn: [0, turn, 0] },
    ),
    place(roofOver(span, length, rise, roof), { at: [0, top + 0.12, 0], turn: [0, turn, 0] }),
  );
  // Beams of the front.
  const post = (x: number, y: number, tall: number, z: number) =>
    parts.push(plank([0.2, tall, 0.14], [x, y, z], beams));
  for (const x of [-wide / 2 + 0.1, wide / 2 - 0.1]) post(x, 0.4, low - 0.4, front);
  if (high) {
    for (const x of [-span / 2 + 0.1, span / 2 - 0.1]) if (gable) post(x, low, high, upper);
    for (const side of [-1, 1])
      parts.push(
        plank([0.15, high * 1.05, 0.1], [side * (wide / 2 - 0.62), low + 0.05, upper], beams, side * 17),
      );
  }
  if (gable) {
    parts.push(
      plank([span + 0.1, 0.2, 0.14], [0, top - 0.05, upper], beams),
      plank([0.17, rise * 0.78, 0.12], [0, top, upper], beams),
    );
  }
  // Windows find their places round the door.
  const addWindow = (x: number, y: number, z: number, size: number, n: number) => {
    const [mesh, light] = windowAt(
      [x, y, z],
      size,
      mix(beams, palette.Cream, 0.12),
      flowers,
      seed + n * 7,
      options.lit,
    );
    parts.push(mesh);
    glows.push(light);
  };
  parts.push(doorAt(doorX, front, door, beams));
  const places = [-wide * 0.3, wide * 0.3, 0].filter(
    (x) => Math.abs(x - doorX) > 1.55 && Math.abs(x) + 0.7 < wide / 2,
  );
  if (!options.awning || wide > 6)
    places.forEach((x, i) => {
      addWindow(x, 1.15, front, 0.86, i);
    });
  if (high)
    [-wide * 0.27, wide * 0.27].forEach((x, i) => {
      addWindow(x, low + 0.75, upper, 0.82, i + 4);
    });
  // The sides that a lane passes are seen as well.
  for (const side of high ? [-1, 1] : [seed % 2 ? 1 : -1]) {
    const [mesh, light] = windowAt(
      [0, 1.2 + (high ? low - 0.4 : 0), (wide + (high ? jut * 2 : 0)) / 2],
      0.8,
      beams,
      undefined,
      seed,
      options.lit,
    );
    parts.push(place(mesh, { turn: [0, side * 90, 0] }));
    glows.push(place(light, { turn: [0, side * 90, 0] }));
  }
  if (chimney) {
    const x = (gable ? span : length) * 0.26;
    const z = (gable ? length : span) * -0.16;
    const foot = top + rise * 0.25;
    parts.push(
      place(
        box({
          size: [0.8, rise * 0.75 + 0.7, 0.7],
          colour: mix(palette.Brick, palette.Stone, 0.45),
          bevel: 0,
        }),
        { at: [x, foot, z], turn: [0, 0, 2] },
      ),
      place(box({ size: [1, 0.2, 0.9], colour: palette.Stone, bevel: 0 }), {
        at: [x - 0.05, foot + rise * 0.75 + 0.62, z],
      }),
    );
  }
  const cloths: Mesh[] = [];
  if (options.awning) {
    const cloth = awning(Math.min(wide, 5.4), 1.9, 0.6, options.awning);
    const width = Math.min(wide, 5.4) / 2 - 0.15;
    cloths.push(place(cloth, { at: [0, 2.75, front + 0.1] }));
    for (const side of [-1, 1]) parts.push(plank([0.1, 2.2, 0.1], [side * width, 0, front + 1.95], beams));
  }
  // Nothing stands quite straight.
  const lean = (next() - 0.5) * 0.05;
  const shear = (of: Mesh): Mesh => {
    const positions = of.positions.slice();
    for (let i = 0; i < positions.length; i += 3)
      positions[i] = (positions[i] ?? 0) + (positions[i + 1] ?? 0) * lean;
    return { ...of, positions };
  };
  return {
    mesh: shear(paintLight(merge(...parts), { shade: 1.3 })),
    parts: [[shear(merge(...glows)), glow], ...cloths.map((cloth) => [shear(cloth), leaves] as const)],
    solid: box({ size: [wide + jut, top + rise, deep + jut], bevel: 0 }),
  };
}

export { plank, quad };
