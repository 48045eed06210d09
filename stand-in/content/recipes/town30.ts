// Brindle Green, where every road starts: a round square with its well, nine houses, a pond, a terrace, three gates.
import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import { MapBuilder, type Thing } from "../maps/builder";
import { type HouseOptions, house } from "../maps/houses";
import type { Landscape, Patch } from "../maps/landscape";
import { makeGlow, water } from "../maps/materials";
import {
  blend,
  circle,
  lane,
  rectangle,
  rim,
  rolling,
  type Shape,
  type Spot,
  smooth,
  towards,
  union,
} from "../maps/plan";
import { bush, pine, roundTree, stone } from "../maps/plants";
import {
  barrel,
  bench,
  board,
  crate,
  fence,
  gate,
  lantern,
  lightOf,
  signpost,
  stall,
  well,
} from "../maps/things";
import { close, flagstones, gateSpot, layGround, meadow, settle } from "../maps/town";
import type { Recipe } from "../recipe";
import { townGround, towns } from "../tables/towns";

const plan = towns[30] ?? (undefined as never);

const square = circle(0, 0, 22);
const ways: readonly Shape[] = [
  lane(
    [
      [18, 0],
      [29, -2.4],
      [39, 1.6],
      [50, 0],
      [62, -3],
      [78, 3],
      [98, -2],
    ],
    4.8,
  ),
  lane(
    [
      [-18, 0],
      [-29, 2.2],
      [-40, -1.4],
      [-50, 0],
      [-62, 4],
      [-80, -2],
      [-100, 4],
    ],
    4.8,
  ),
  lane(
    [
      [0, 18],
      [2.4, 28],
      [-1.8, 38],
      [0, 50],
    ],
    4.4,
  ),
  lane(
    [
      [0, -18],
      [1.6, -25],
      [-0.6, -33],
      [0, -38],
    ],
    4.8,
  ),
  lane(
    [
      [15, 14],
      [20, 16.6],
      [23.4, 19.2],
    ],
    2.4,
  ),
  lane(
    [
      [-16, -12],
      [-23, -17],
      [-27.5, -21],
    ],
    2.2,
  ),
  lane(
    [
      [18, -9],
      [24, -12],
      [29, -14],
    ],
    4,
  ),
];
const yards = union(circle(26, -12, 5), circle(0, 50, 6.5), circle(0, -31, 5.5));

const terrace: Spot = [32, 26];
const pond: Spot = [-34, -26];
const pit = rectangle(37, -26, 5, 5, 12);
const rock: Spot = [-35, 23];

function height(x: number, z: number): number {
  const away = Math.hypot(x, z);
  const flat = smooth(0.5, 7, Math.min(square(x, z), yards(x, z), ...ways.map((way) => way(x, z))));
  const rim = smooth(50, 118, away);
  let y =
    townGround +
    rolling(x, z, 2) * 0.34 * flat +
    rim * (13 + rolling(x * 0.9, z * 0.9, 5) * 8) * (0.35 + 0.65 * flat);
  const up = Math.hypot(x - terrace[0], z - terrace[1]);
  y = blend(townGround + 4.5, y, smooth(5, 6.3, up));
  const down = Math.hypot(x - pond[0], (z - pond[1]) * 1.15);
  y = blend(45.1, y, smooth(4.4, 9.2, down));
  return y;
}

const paving = mix(palette.Sand, palette.Stone, 0.35);
const sand = mix(palette.Sand, palette.Apricot, 0.1);
const star: Shape = (x, z) => {
  // Eight points round the well, long ones towards the gates.
  const a = Math.atan2(x, z);
  const t = Math.abs(((((a / (Math.PI / 4)) % 1) + 1) % 1) - 0.5) * 2;
  const long = Math.abs(Math.cos(a * 2)) > 0.7 ? 7.2 : 5.4;
  return Math.hypot(x, z) - blend(3.6, long, t ** 1.6);
};

const patches: readonly Patch[] = [
  { shape: circle(-28, 34, 15), colour: mix(palette.Leaf, palette.Honey, 0.16) },
  { shape: circle(40, -38, 17), colour: mix(palette.Leaf, palette.Moss, 0.25) },
  { shape: circle(-44, -12, 13), colour: mix(palette.Leaf, palette.Honey, 0.12) },
  { shape: circle(...terrace, 6.4), colour: mix(palette.Stone, palette.Bark, 0.25), play: 0.9 },
  { shape: circle(...terrace, 5), colour: mix(palette.Leaf, palette.Honey, 0.2) },
  { shape: rim(circle(...pond, 8.3), -20, 0), colour: mix(palette.Sand, palette.Leaf, 0.35) },
  { shape: circle(...pond, 6.6), colour: mix(palette.Sand, palette.Water, 0.35) },
  {
    shape: (x, z) => Math.min(...ways.map((way) => way(x, z)), yards(x, z)) - 0.4,
    colour: mix(palette.Leaf, palette.Bark, 0.34),
    play: 0.2,
  },
  { shape: union(...ways, yards), colour: sand, play: 0.35 },
  { shape: circle(0, 0, 22.7), colour: mix(palette.Stone, palette.Plum, 0.12), play: 0.1 },
  { shape: square, colour: paving, play: 0.3 },
  { shape: rim(circle(0, 0, 12.4), -0.45, 0.45), colour: mix(palette.Brick, palette.Sand, 0.42), play: 0.2 },
  { shape: circle(0, 0, 8.2), colour: mix(palette.Stone, palette.Cream, 0.3), play: 0.2 },
  { shape: star, colour: mix(palette.Honey, palette.Sand, 0.35), play: 0.2 },
  { shape: pit, colour: palette.Ink, hole: true },
];

interface Home extends HouseOptions {
  readonly at: Spot;
  readonly looks?: Spot;
}

// Behind the keepers, so that everybody stands before his own door.
const homes: readonly Home[] = [
  {
    seed: 1,
    at: [12.5, 29.5],
    looks: [4, 12],
    wide: 8,
    deep: 6.4,
    floors: 2,
    roof: palette.Brick,
    door: palette.Pine,
    flowers: palette.Rose,
  },
  {
    seed: 2,
    at: [-11.5, 30],
    looks: [-4, 12],
    wide: 7,
    deep: 6,
    roof: mix(palette.Honey, palette.Bark, 0.2),
    wall: mix(palette.Cream, palette.Sky, 0.25),
    door: palette.Water,
    gable: false,
  },
  {
    seed: 3,
    at: [26.8, 8.8],
    looks: [8, 3],
    wide: 8.6,
    deep: 6,
    floors: 2,
    roof: palette.Plum,
    door: palette.Honey,
    awning: [palette.Plum, palette.Cream],
    flowers: palette.Honey,
  },
  {
    seed: 4,
    at: [16.5, -23.5],
    looks: [6, -8],
    wide: 7.4,
    deep: 6.4,
    roof: mix(palette.Water, palette.Pine, 0.35),
    wall: palette.Sand,
    beams: mix(palette.Stone, palette.Plum, 0.3),
    door: palette.Plum,
  },
  {
    seed: 5,
    at: [27.5, -20.5],
    looks: [10, -8],
    wide: 6,
    deep: 5.6,
    roof: mix(palette.Leaf, palette.Pine, 0.4),
    door: palette.Apricot,
    flowers: palette.Apricot,
  },
  {
    seed: 6,
    at: [-23.4, 15.6],
    looks: [-8, 5],
    wide: 7.4,
    deep: 6,
    roof: mix(palette.Ink, palette.Stone, 0.4),
    wall: mix(palette.Stone, palette.Cream, 0.4),
    door: palette.Brick,
    awning: [palette.Brick, palette.Sand],
  },
  {
    seed: 7,
    at: [-28.5, 7.6],
    looks: [-6, 2],
    wide: 6.4,
    deep: 6,
    floors: 2,
    roof: palette.Apricot,
    door: palette.Sky,
    flowers: palette.Brick,
  },
  {
    seed: 8,
    at: [-27, -6.8],
    looks: [-6, -2],
    wide: 6.2,
    deep: 5.6,
    roof: mix(palette.Plum, palette.Rose, 0.4),
    wall: mix(palette.Cream, palette.Rose, 0.2),
    door: palette.Leaf,
    gable: true,
  },
  {
    seed: 9,
    at: [-21.6, -17.6],
    looks: [-6, -5],
    wide: 6.6,
    deep: 5.6,
    roof: mix(palette.Honey, palette.Apricot, 0.5),
    wall: palette.Sand,
    door: palette.Bark,
    gable: false,
  },
];

/** What the table names but what is no animal. `null`: it has a node of its own below. */
function things(glow: GlbMaterial): Record<string, Thing | null> {
  const lab = (colour: Colour, shape: "flask" | "gear"): Thing => {
    const sign =
      shape === "flask"
        ? lathe({
            profile: [
              [0.28, 0],
              [0.32, 0.16],
              [0.1, 0.48],
              [0.1, 0.72],
              [0.15, 0.76],
              [0, 0.76],
            ],
            colour,
            sides: 8,
          })
        : slab({
            outline: Array.from({ length: 16 }, (_, i) => {
              const a = (i / 16) * Math.PI * 2;
              const r = i % 4 < 2 ? 0.42 : 0.32;
              return [Math.cos(a) * r, 0.4 + Math.sin(a) * r] as const;
            }),
            depth: 0.16,
            colour,
            bevel: 0.03,
          });
    return {
      mesh: paintLight(
        merge(
          place(box({ size: [1.7, 0.9, 0.8], colour: mix(palette.Bark, palette.Sand, 0.3), bevel: 0.05 }), {
            at: [0, 0, -0.6],
          }),
          place(
            lathe({
              profile: [
                [0.13, 0],
                [0.16, 0.1],
                [0.05, 0.26],
                [0.05, 0.38],
                [0, 0.38],
              ],
              colour: palette.Water,
              sides: 6,
            }),
            { at: [-0.5, 0.9, -0.55] },
          ),
          place(
            lathe({
              profile: [
                [0.1, 0],
                [0.12, 0.08],
                [0.04, 0.2],
                [0.04, 0.3],
                [0, 0.3],
              ],
              colour: palette.Rose,
              sides: 6,
            }),
            { at: [-0.14, 0.9, -0.7] },
          ),
          place(box({ size: [0.14, 2.6, 0.14], colour: palette.Bark, bevel: 0 }), { at: [0.95, -0.1, -0.6] }),
          place(box({ size: [0.9, 0.1, 0.1], colour: palette.Bark, bevel: 0 }), { at: [0.6, 2.3, -0.6] }),
          place(sign, { at: [0.35, 1.52, -0.6] }),
        ),
        { shade: 0.4 },
      ),
      solid: place(box({ size: [2, 1.6, 0.8], bevel: 0 }), { at: [0.1, 0, -0.6] }),
    };
  };
  const altar: Thing = {
    mesh: paintLight(
      merge(
        lathe({
          profile: [
            [1.5, -0.2],
            [1.5, 0.16],
            [1.2, 0.2],
            [1.2, 0.36],
            [0, 0.36],
          ],
          colour: palette.Stone,
          sides: 10,
          crease: 30,
        }),
        ...[0, 1, 2].map((i) => {
          const a = (i / 3) * Math.PI * 2 + Math.PI;
          return place(
            box({
              size: [0.4, 2.1, 0.3],
              colour: mix(palette.Stone, palette.Sky, 0.25),
              bevel: 0.1,
              taper: [0.6, 0.7],
            }),
            { at: [Math.sin(a) * 1.05, 0.2, Math.cos(a) * 1.05], turn: [0, (a * 180) / Math.PI, 0] },
          );
        }),
        place(blob({ size: [0.5, 0.66, 0.5], colour: palette.Sky, detail: 0 }), { at: [0, 1.5, 0] }),
      ),
      { shade: 0.4 },
    ),
    parts: [[lightOf([0, 1.5, 0], 1.3, 2.6), glow]],
    solid: lathe({
      profile: [
        [1.2, -0.3],
        [1.2, 2],
        [0, 2],
      ],
      sides: 8,
    }),
  };
  const mailbox: Thing = {
    mesh: paintLight(
      merge(
        place(box({ size: [0.16, 0.9, 0.16], colour: palette.Bark, bevel: 0.03 }), {}),
        place(box({ size: [0.62, 0.52, 0.44], colour: palette.Brick, bevel: 0.1 }), { at: [0, 0.86, 0] }),
        place(box({ size: [0.36, 0.06, 0.04], colour: palette.Ink, bevel: 0 }), { at: [0, 1.14, 0.22] }),
        place(box({ size: [0.05, 0.36, 0.18], colour: palette.Honey, bevel: 0 }), { at: [0.34, 1.1, 0] }),
      ),
      { shade: 0.3 },
    ),
    solid: box({ size: [0.6, 1.5, 0.5], bevel: 0 }),
  };
  const mixer: Thing = {
    mesh: paintLight(
      merge(
        place(box({ size: [1.1, 0.85, 0.8], colour: mix(palette.Sky, palette.Snow, 0.4), bevel: 0.1 }), {}),
        place(
          lathe({
            profile: [
              [0.24, 0],
              [0.36, 0.6],
              [0.3, 0.62],
              [0, 0.55],
            ],
            colour: palette.Snow,
            sides: 8,
            crease: 30,
          }),
          { at: [0.1, 0.85, 0] },
        ),
        ...[0, 1, 2].map((i) =>
          place(box({ size: [0.17, 0.17, 0.17], colour: palette.Sky, bevel: 0.03 }), {
            at: [0.02 + i * 0.1, 1.4 + (i % 2) * 0.07, (i - 1) * 0.12],
            turn: [20 * i, 40 * i, 10],
          }),
        ),
        tube({
          path: [
            [0.55, 0.6, 0],
            [0.78, 0.64, 0],
            [0.8, 0.95, 0],
          ],
          radius: 0.04,
          colour: palette.Ink,
          sides: 5,
        }),
        place(blob({ size: [0.17, 0.17, 0.17], colour: palette.Brick, detail: 0 }), { at: [0.8, 1, 0] }),
      ),
      { shade: 0.3 },
    ),
    solid: box({ size: [1.1, 1.5, 0.8], bevel: 0 }),
  };
  const statue: Thing = {
    mesh: paintLight(
      merge(
        place(box({ size: [1.5, 0.9, 1.5], colour: palette.Stone, bevel: 0.1, taper: [0.86, 0.86] }), {
          at: [0, -0.15, 0],
        }),
        // A founder nobody remembers, worn round by the rain.
        place(blob({ size: [0.8, 1, 0.74], colour: mix(palette.Stone, palette.Moss, 0.22), detail: 1 }), {
          at: [0, 1.15, 0],
        }),
        place(blob({ size: [0.74, 0.66, 0.68], colour: mix(palette.Stone, palette.Moss, 0.12), detail: 1 }), {
          at: [0, 1.86, 0],
        }),
        ...[-1, 1].map((side) =>
          place(blob({ size: [0.17, 0.62, 0.14], colour: palette.Stone, detail: 0 }), {
            at: [side * 0.17, 2.36, 0],
            turn: [0, 0, -side * 12],
          }),
        ),
        tube({
          path: [
            [0.36, 1.2, 0.1],
            [0.62, 1.5, 0.3],
            [0.66, 2.1, 0.34],
          ],
          radius: 0.09,
          colour: palette.Stone,
          sides: 5,
        }),
      ),
      { shade: 0.5 },
    ),
    solid: box({ size: [1.4, 3, 1.4], bevel: 0 }),
  };
  return {
    AlchemistLab: lab(palette.Leaf, "flask"),
    EngineerLab: lab(palette.Honey, "gear"),
    StorageBox: null,
    TrashBin: null,
    Mailbox: mailbox,
    MessageBoard: board(11),
    IceMixer: mixer,
    LifeAltar: altar,
    SignPost1: signpost([
      [-8, palette.Brick],
      [172, palette.Rose],
      [82, palette.Leaf],
    ]),
    RankBoard: board(12, 2.4, palette.Honey),
    Statue1: statue,
  };
}

/** A chest or bin whose lid opens when it is used. */
function lidded(builder: MapBuilder, name: string, size: Vec3, body: Colour, lid: Colour): void {
  const at = plan.places.find((place) => place.name === name)?.at ?? [0, 0];
  const [w, h, d] = size;
  const turn = towards(at, [0, 0]);
  const lidName = `${name}_lid`;
  const open = [0, 0, 0, 1, ...[Math.sin(-0.5), 0, 0, Math.cos(-0.5)]];
  builder.nodes.push({
    name,
    at: builder.at(at),
    turn: [0, turn, 0],
    mesh: paintLight(
      merge(
        box({ size, colour: body, bevel: 0.06 }),
        place(box({ size: [w + 0.04, 0.1, d + 0.04], colour: lid, bevel: 0 }), { at: [0, h * 0.3, 0] }),
      ),
      { shade: 0.3 },
    ),
    extras: { defaultClip: "open" },
    children: [
      {
        name: lidName,
        at: [0, h, -d / 2],
        mesh: paintLight(
          merge(
            place(box({ size: [w + 0.08, 0.24, d + 0.08], colour: lid, bevel: 0.08 }), { at: [0, 0, d / 2] }),
            place(box({ size: [0.18, 0.2, 0.06], colour: palette.Honey, bevel: 0 }), {
              at: [0, -0.08, d + 0.04],
            }),
          ),
        ),
      },
      { name: `${name}_post`, mesh: box({ size: [w, 1.4, d], bevel: 0 }), extras: { collider: true } },
    ],
  });
  builder.clips.push(
    { name: `${name}|open`, tracks: [{ node: lidName, path: "rotation", times: [0, 0.35], values: open }] },
    {
      name: `${name}|close`,
      tracks: [
        { node: lidName, path: "rotation", times: [0, 0.3], values: [...open.slice(4), ...open.slice(0, 4)] },
      ],
    },
  );
}

function makeTerrace(builder: MapBuilder, glow: GlbMaterial): void {
  const [x, z] = terrace;
  const angle = Math.atan2(0 - x, 0 - z);
  const steps = 15;
  const wood = mix(palette.Stone, palette.Sand, 0.4);
  // Each step stands on the ground, so that one walks on exactly what one sees.
  for (let i = 0; i < steps; i++) {
    const away = 5.1 + (steps - 1 - i) * 0.44 + 0.22;
    const high = (i + 1) * 0.3;
    const mesh = place(
      box({ size: [2.3, high + 0.3, 0.5], colour: i % 2 ? wood : mix(wood, palette.Plum, 0.07), bevel: 0 }),
      {
        at: [x + Math.sin(angle) * away, townGround - 0.3, -(z + Math.cos(angle) * away)],
        turn: [0, (-angle * 180) / Math.PI, 0],
      },
    );
    builder.add(mesh);
    builder.block(mesh);
  }
  const around = (degrees: number, r: number): Spot => [
    x + Math.sin(angle + (degrees * Math.PI) / 180) * r,
    z + Math.cos(angle + (degrees * Math.PI) / 180) * r,
  ];
  const rail = Array.from({ length: 13 }, (_, i) => around(22 + i * 26.4, 4.55)).map(
    ([px, pz]) => [px, -pz] as const,
  );
  const wall = fence(rail, () => townGround + 4.5);
  builder.add(wall.mesh);
  if (wall.solid) builder.block(wall.solid);
  builder.stand(roundTree(71, 4.6, mix(palette.Honey, palette.Apricot, 0.35)), around(150, 2.9));
  builder.stand(bench(), around(-90, 3.4), { turn: towards(around(-90, 3.4), [0, 0]) });
  builder.stand(lantern(glow, 2.5, 2.6), around(40, 4));
}

function makePond(builder: MapBuilder): void {
  const [x, z] = pond;
  const surface = lathe({
    profile: [
      [7.4, 46],
      [0, 46.001],
    ],
    colour: mix(palette.Water, palette.Sky, 0.35),
    sides: 20,
  });
  builder.nodes.push({ name: "Pond", at: [x, 0, -z], mesh: surface, material: water });
  // Three ducks on their rounds.
  for (let i = 0; i < 3; i++) {
    const name = `PondDuck${i + 1}`;
    const colour = i === 0 ? palette.Snow : mix(palette.Bark, palette.Sand, i * 0.3);
    const size = i === 0 ? 1 : 0.72;
    const duck = merge(
      place(blob({ size: [0.42, 0.34, 0.62], colour, detail: 1 }), { at: [0, 0.08, 0] }),
      place(blob({ size: [0.24, 0.24, 0.25], colour, detail: 0 }), { at: [0, 0.4, 0.24] }),
      place(box({ size: [0.12, 0.05, 0.16], colour: palette.Apricot, bevel: 0 }), { at: [0, 0.36, 0.4] }),
    );
    const r = 2 + i * 1.1;
    const keys = 16;
    const long = 26 + i * 9;
    const direction = i % 2 ? -1 : 1;
    const at = (k: number) => (k / keys) * Math.PI * 2 * direction + i;
    builder.nodes.push({
      name,
      extras: { defaultClip: "swim" },
      children: [
        {
          name: `${name}_body`,
          mesh: place(duck, { scale: size }),
          children: [{ name: `${name}_off`, extras: { collider: true } }],
        },
      ],
    });
    builder.clips.push({
      name: `${name}|swim`,
      extras: { wrapMode: 2 },
      tracks: [
        {
          node: `${name}_body`,
          path: "translation",
          times: Array.from({ length: keys + 1 }, (_, k) => (k / keys) * long),
          values: Array.from({ length: keys + 1 }, (_, k) => [
            x + Math.sin(at(k)) * r,
            46 + (k % 2) * 0.02,
            -z + Math.cos(at(k)) * r * 0.8,
          ]).flat(),
        },
        {
          node: `${name}_body`,
          path: "rotation",
          times: Array.from({ length: keys + 1 }, (_, k) => (k / keys) * long),
          values: Array.from({ length: keys + 1 }, (_, k) => {
            const yaw = at(k) + (direction * Math.PI) / 2;
            return [0, Math.sin(yaw / 2), 0, Math.cos(yaw / 2)];
          }).flat(),
        },
      ],
    });
  }
  const next = seededRandom(9);
  for (let i = 0; i < 9; i++) {
    const a = next() * Math.PI * 2;
    const r = 7.6 + next() * 1.2;
    builder.stand(stone(i + 40, 0.5 + next() * 0.9), [x + Math.sin(a) * r, z + Math.cos(a) * r * 0.87]);
  }
  for (let i = 0; i < 12; i++) {
    const a = 2 + next() * 2.4;
    const r = 6.3 + next() * 0.8;
    const tall = 1 + next() * 0.7;
    const reed = merge(
      tube({
        path: [
          [0, -0.5, 0],
          [0.03, tall * 0.7, 0],
          [0.12, tall, 0],
        ],
        radius: 0.035,
        colour: palette.Moss,
        sides: 3,
        round: false,
      }),
      place(blob({ size: [0.11, 0.34, 0.11], colour: palette.Bark, detail: 0 }), { at: [0.12, tall, 0] }),
    );
    builder.stand({ mesh: reed }, [x + Math.sin(a) * r, z + Math.cos(a) * r * 0.87], { turn: next() * 360 });
  }
}

export const recipe: Recipe = {
  name: "town30",
  async make(out) {
    const builder = new MapBuilder(height);
    const glow = await makeGlow();

    const trees: readonly (readonly [Spot, number, ("round" | "pine")?, Colour?])[] = [
      [[7.5, 39], 6],
      [[11, 42], 5],
      [[6.5, 45], 5.4, "round", palette.Honey],
      [[-7, 41], 5.6],
      [[-10.5, 38.5], 4.8],
      [[-12, 43.5], 6.4, "pine"],
      [[33, 13.5], 5.2],
      [[37, 11], 6, "pine"],
      [[37, 16], 5.4, "pine"],
      [[34, -7], 5.4, "round", palette.Apricot],
      [[39, -9], 4.8],
      [[36.5, -12.5], 6],
      [[8, -33], 5.4],
      [[12, -31.5], 4.6, "round", mix(palette.Rose, palette.Cream, 0.3)],
      [[11, -36.5], 6.2],
      [[-9, -32], 5],
      [[-13, -34], 6, "pine"],
      [[-10, -37], 5.6],
      [[-36, 10], 5.6],
      [[-40, 7.5], 5, "round", palette.Honey],
      [[-41, 12], 6.2],
      [[-35, -11], 5.4],
      [[-39, -14], 6.4, "pine"],
      [[-42, -9.5], 5],
      [[-20, 27], 5.4, "round", mix(palette.Leaf, palette.Honey, 0.4)],
      [[-24, 31], 6],
      [[-18.5, 33], 4.8],
      [[24, 33], 5.8, "pine"],
      [[21, 37], 6.6, "pine"],
      [[27, 38], 5.6],
      [[-41, -33], 5.8],
      [[-28, -36], 5],
      [[26, -33], 5.6, "pine"],
      [[22, -36], 5.2],
    ];

    const walls = homes.map(({ at, wide, deep, looks = [0, 0] }) =>
      rectangle(at[0], at[1], wide + 1.6, deep + 1.6, -towards(at, looks), 1),
    );
    const crowns = trees.map(([[x, z], tall]) => circle(x - 0.6, z + 0.5, tall * 0.33));
    const land: Landscape = {
      near: 56,
      far: 152,
      height,
      patches,
      base: palette.Leaf,
      shades: [...walls, ...crowns, circle(0, 0, 2.6)],
      triangles: 5200,
      hills: mix(palette.Moss, palette.Pine, 0.25),
    };
    layGround(builder, land, 44, 30);
    close(builder, 57);

    const built = union(
      ...homes.map(({ at, wide, deep, looks = [0, 0] }) =>
        rectangle(at[0], at[1], wide + 1, deep + 1, -towards(at, looks)),
      ),
    );
    builder.add(
      flagstones(
        [0, 0],
        8.6,
        21.4,
        [
          mix(paving, palette.Cream, 0.28),
          mix(paving, palette.Stone, 0.5),
          mix(paving, palette.Apricot, 0.16),
        ],
        (x, z) => Math.abs(Math.hypot(x, z) - 12.9) + 0.2,
      ),
      { name: "Stones" },
      [0, 0],
    );
    const open = union(...patches.slice(3).map(({ shape }) => shape), built);
    meadow(builder, 150, 52, open, [palette.Cream, palette.Honey, palette.Rose, palette.Sky], 8);

    for (const home of homes)
      builder.stand(house(home, glow), home.at, { turn: towards(home.at, home.looks ?? [0, 0]) });
    trees.forEach(([spot, tall, kind = "round", colour], i) => {
      builder.stand(kind === "pine" ? pine(i + 5, tall) : roundTree(i + 5, tall, colour), spot, { up: -0.1 });
    });

    builder.stand(well(), [0, 0]);
    settle(builder, plan, [0, 0], things(glow));
    lidded(
      builder,
      "StorageBox",
      [1.1, 0.62, 0.74],
      mix(palette.Bark, palette.Apricot, 0.25),
      mix(palette.Bark, palette.Plum, 0.25),
    );
    lidded(builder, "TrashBin", [0.7, 0.9, 0.7], palette.Moss, mix(palette.Moss, palette.Ink, 0.35));
    makeTerrace(builder, glow);
    makePond(builder);

    // Gates, and the ring of old stones that leads to the guilds.
    for (const exit of plan.exits) {
      const spot = gateSpot(exit);
      if (exit.name !== "WarpAltar") {
        builder.stand(gate(palette.Honey, glow, 6), spot, { turn: towards(spot, [0, 0]) });
        continue;
      }
      for (let i = 0; i < 7; i++) {
        const a = (i / 7) * Math.PI * 2 + Math.PI / 7;
        if (Math.abs(a - Math.PI) < 0.5) continue;
        const at: Spot = [Math.sin(a) * 4.6, 50 + Math.cos(a) * 4.6];
        const mesh = paintLight(
          place(
            box({
              size: [1.2, 3 + (i % 3) * 0.5, 0.7],
              colour: mix(palette.Stone, palette.Sky, 0.2),
              bevel: 0.16,
              taper: [0.72, 0.8],
            }),
            { turn: [(i % 2) * 3, 0, (i % 3) - 1] },
          ),
          { shade: 1 },
        );
        builder.stand(
          { mesh, solid: box({ size: [1.1, 3, 0.7], bevel: 0 }), parts: [[lightOf([0, 2, 0.5], 0.7), glow]] },
          at,
          { turn: towards(at, [0, 50]), up: -0.2 },
        );
      }
    }

    const lamps: readonly Spot[] = [
      [9, 20.3],
      [-9, 20.3],
      [21.6, -4.4],
      [-22, -0.9 + 3.4],
      [5.2, -21.6],
      [-5.4, -21.4],
      [35, -1.8],
      [-35.4, 3.6],
      [4.6, 33],
      [4.4, -32],
      [45, 3.6],
      [-45, -3.4],
    ];
    for (const spot of lamps) builder.stand(lantern(glow), spot, { turn: towards(spot, [0, 0]) - 90 });

    // Things that somebody has put down and means to fetch later.
    const small: readonly (readonly [Thing, Spot, number?])[] = [
      [
        stall([palette.Honey, palette.Cream], [palette.Brick, palette.Leaf, palette.Apricot]),
        [29.2, -10.6],
        towards([29.2, -10.6], [20, -9]),
      ],
      [crate(1, palette.Brick), [29.6, -14.2], 20],
      [crate(2, palette.Leaf), [28.4, -15.2], -35],
      [barrel(1), [23.2, 12.9]],
      [barrel(2), [24, 13.6]],
      [crate(3, palette.Apricot), [22, 4.9 + 1.2], 80],
      [barrel(3), [-19.2, 12.9]],
      [crate(4), [-18.6, 14.2], 30],
      [crate(5, palette.Honey), [-24.2, 3.6], 10],
      [bench(), [-3.4, 6.8], towards([-3.4, 6.8], [0, 0])],
      [bench(), [6.9, -3.2], towards([6.9, -3.2], [0, 0])],
      [bench(), [-6.9, -3.4], towards([-6.9, -3.4], [0, 0])],
      [bench(), [-27.8, -24], towards([-27.8, -24], pond)],
      [bush(1, 1.5, palette.Moss, palette.Rose), [16.4, 20.6]],
      [bush(2, 1.3), [-16.6, 20.2]],
      [bush(3, 1.6, palette.Moss, palette.Cream), [22.5, -15.8]],
      [bush(4, 1.2), [-15.2, -19.6]],
      [bush(5, 1.4, palette.Moss, palette.Honey), [-24, -11.6]],
      [bush(6, 1.5), [6.6, 25]],
      [bush(7, 1.3, palette.Moss, palette.Rose), [-5.8, 25.6]],
      [stone(20, 1.4), [31, -2 - 3.8]],
      [stone(21, 1.1), [-31.5, 6 + 6.4]],
    ];
    for (const [thing, spot, turn = 0] of small) builder.stand(thing, spot, { turn });

    // A rock that nobody reaches, and a pit that nobody should.
    const ring = (x: number, z: number, r: number, count: number) =>
      Array.from(
        { length: count + 1 },
        (_, i) =>
          [
            x + Math.sin((i / count) * Math.PI * 2) * r,
            -(z + Math.cos((i / count) * Math.PI * 2) * r),
          ] as const,
      );
    const onGround = (x: number, z: number) => height(x, -z);
    for (const line of [ring(rock[0], rock[1], 3.4, 9), ring(37, -26, 4.6, 12)]) {
      const { mesh, solid } = fence(line, onGround);
      builder.add(mesh);
      if (solid) builder.block(solid);
    }
    builder.stand(stone(30, 3.6), rock);
    builder.stand(
      { mesh: place(box({ size: [0.06, 1.7, 0.06], colour: palette.Bark, bevel: 0 }), {}) },
      rock,
      { up: 1.6 },
    );
    builder.stand(
      {
        mesh: place(
          slab({
            outline: [
              [0, 0],
              [0.8, 0.25],
              [0, 0.5],
            ],
            depth: 0.05,
            colour: palette.Brick,
          }),
          { at: [0, 1.15, 0] },
        ),
      },
      rock,
      { up: 1.6, turn: 35 },
    );
    builder.add(
      paintLight(
        place(box({ size: [5.4, 5, 5.4], colour: mix(palette.Bark, palette.Ink, 0.5), bevel: 0 }), {
          at: [37, townGround - 6.4, 26],
          turn: [0, 12, 0],
        }),
      ),
    );

    for (const [n, camera] of [
      [1, [0, -36]],
      [2, [48, 0]],
      [3, [-48, 0]],
      [4, [0, 48]],
    ] as const)
      builder.start(n, plan.starts[n] ?? [0, 0], camera as Spot);

    console.log(`town30: ${builder.triangles} triangles`);
    out.write("assets/maps/town30.glb", await builder.write());
  },
};
