// The people of the towns: small clay animals of some 300 triangles, each told by its outline and its clothes.
import { ball, block, clayNormal, type Lump, limb, pair, ring, trail } from "../kit/clay";
import type { GlbMaterial } from "../kit/glb";
import { emptyMesh, type Mesh, place, type Vec3 } from "../kit/mesh";
import { type Colour, colour, mix, palette } from "../kit/palette";
import { simplify } from "../kit/simplify";
import { claySurface } from "../kit/surface";
import { type Eyes, paintLikeness } from "./likeness";
import { triples } from "./points";

export interface Figure {
  /** Metres from the feet to the top of the head. */
  readonly tall: number;
  /** A body of one metre, looking to +z. */
  readonly lumps: readonly Lump[];
  /** Painted shapes: what lies inside takes the paint, the last one wins. */
  readonly marks?: readonly { readonly shape: Lump; readonly on?: readonly string[] }[];
  readonly paints: Readonly<Record<string, Colour>>;
  readonly eyes: Eyes;
  readonly triangles?: number;
}

const c = colour;

interface Trunk {
  readonly wide?: number;
  readonly head?: Vec3;
  readonly headAt?: number;
  readonly arms?: boolean;
  /** Paint of the body below the neck. */
  readonly cloth?: string;
  readonly sleeve?: string;
  readonly hand?: string;
}

/** Body, arms, feet and a head; everything else makes the animal. */
const trunk = ({
  wide = 1,
  head = [0.235, 0.205, 0.2],
  headAt = 0.73,
  arms = true,
  cloth = "cloth",
  sleeve = cloth,
  hand = "fur",
}: Trunk = {}): Lump[] => [
  ball({ at: [0, 0.27, 0], radius: [0.185 * wide, 0.21, 0.165 * wide], paint: cloth }),
  ball({ at: [0, 0.43, 0], radius: [0.145 * wide, 0.15, 0.13 * wide], paint: cloth, blend: 0.06 }),
  limb({ from: [0, 0.5, 0], to: [0, headAt - 0.06, 0.01], radius: [0.1, 0.085], paint: "fur", blend: 0.03 }),
  ball({ at: [0, headAt, 0.01], radius: head, paint: "fur", blend: 0.02 }),
  ...pair((side) => [
    ball({
      at: [side * 0.095 * wide, 0.04, 0.05],
      radius: [0.075, 0.048, 0.105],
      paint: "foot",
      blend: 0.02,
    }),
    ...(arms
      ? [
          limb({
            from: [side * 0.14 * wide, 0.48, 0.01],
            to: [side * 0.245 * wide, 0.315, 0.07],
            radius: [0.062, 0.055],
            paint: sleeve,
            blend: 0.02,
          }),
          ball({ at: [side * 0.255 * wide, 0.275, 0.09], radius: 0.058, paint: hand, blend: 0.01 }),
        ]
      : []),
  ]),
];

const roundEars = (x: number, y: number, size: number, paint = "fur"): Lump[] =>
  pair((side) => ball({ at: [side * x, y, -0.01], radius: [size, size, size * 0.55], paint, blend: 0.015 }));
const pointedEars = (x: number, y: number, tall: number, wide: number, paint = "fur"): Lump[] =>
  pair((side) =>
    limb({
      from: [side * x, y, 0],
      to: [side * x * 1.3, y + tall, -0.01],
      radius: [wide, 0.012],
      flat: [0.5, [0, 0, 1]],
      paint,
      blend: 0.02,
    }),
  );
const muzzle = (y: number, size: number, ahead: number, paint = "light"): Lump =>
  ball({ at: [0, y, ahead], radius: [size, size * 0.72, size * 0.8], paint, blend: 0.03 });
const nose = (y: number, ahead: number, size = 0.03): Lump =>
  ball({ at: [0, y, ahead], radius: [size * 1.25, size * 0.85, size], paint: "dark", blend: 0.004 });
const scarf = (y = 0.545, thick = 0.04): Lump[] => [
  ring({
    at: [0, y, 0.005],
    radius: [0.115, 0.105],
    thick: [thick, thick * 1.1],
    paint: "scarf",
    blend: 0.01,
    turn: [8, 0, 0],
  }),
  limb({
    from: [0.05, y - 0.02, 0.125],
    to: [0.085, y - 0.2, 0.18],
    radius: [0.034, 0.042],
    flat: [0.5, [0, 0, 1]],
    paint: "scarf",
    blend: 0.01,
  }),
];
const apron = (paint = "apron"): { shape: Lump; on: string[] } => ({
  shape: block({ at: [0, 0.28, 0.16], half: [0.125, 0.2, 0.12], round: 0.05, paint }),
  on: ["cloth"],
});
const tailOf = (path: readonly Vec3[], radius: readonly number[], paint = "fur"): Lump[] =>
  trail({ path, radius, paint, blend: 0.03 });
const bands = (heights: readonly number[], z: number, size: Vec3, paint: string) =>
  heights.map((y) => ({ shape: ball({ at: [0, y, z], radius: size, paint }), on: ["fur"] }));

const wood = mix(palette.Bark, palette.Sand, 0.2);
const staff = (x: number, top: number): Lump =>
  limb({ from: [x, 0, 0.13], to: [x * 1.03, top, 0.1], radius: 0.024, paint: "wood", blend: 0.004 });

// Names are those of the town table without their numbers; a number of its own wins.
const figures: Readonly<Record<string, () => Figure>> = {
  RedPanda: () => ({
    tall: 1.25,
    lumps: [
      ...trunk({ wide: 1.05, head: [0.25, 0.205, 0.2] }),
      ...pointedEars(0.17, 0.86, 0.11, 0.085),
      ...pair((side) =>
        ball({ at: [side * 0.16, 0.68, 0.07], radius: [0.1, 0.085, 0.1], paint: "light", blend: 0.03 }),
      ),
      muzzle(0.685, 0.09, 0.19),
      nose(0.715, 0.255),
      ...tailOf(
        triples("0 0.16 -0.13, 0.1 0.14 -0.34, 0.2 0.32 -0.42, 0.2 0.56 -0.38"),
        [0.07, 0.1, 0.11, 0.05],
      ),
      ...scarf(),
    ],
    marks: [
      ...pair((side) =>
        ball({ at: [side * 0.09, 0.83, 0.18], radius: [0.05, 0.026, 0.07], paint: "light" }),
      ).map((shape) => ({ shape, on: ["fur"] })),
      { shape: ball({ at: [0.1, 0.14, -0.28], radius: [0.16, 0.16, 0.04], paint: "stripe" }), on: ["fur"] },
      { shape: ball({ at: [0.2, 0.3, -0.42], radius: [0.16, 0.045, 0.16], paint: "stripe" }), on: ["fur"] },
      { shape: ball({ at: [0.2, 0.46, -0.4], radius: [0.16, 0.04, 0.16], paint: "stripe" }), on: ["fur"] },
    ],
    paints: {
      fur: c("#C9622F"),
      light: palette.Snow,
      stripe: c("#F0B27A"),
      dark: palette.Ink,
      cloth: c("#C9622F"),
      foot: palette.Ink,
      scarf: palette.Moss,
    },
    eyes: { x: 0.1, y: 0.755, size: 0.034 },
  }),
  Bear: () => ({
    tall: 1.8,
    lumps: [
      ...trunk({ wide: 1.35, head: [0.215, 0.19, 0.185], headAt: 0.75 }),
      ...roundEars(0.15, 0.91, 0.065),
      muzzle(0.705, 0.09, 0.165),
      nose(0.735, 0.232, 0.034),
      ...scarf(0.575, 0.045),
    ],
    marks: [
      apron("vest"),
      { shape: block({ at: [0, 0.3, 0.2], half: [0.028, 0.3, 0.15], paint: "light" }), on: ["vest"] },
    ],
    paints: {
      fur: c("#8F5F41"),
      light: c("#E6C39A"),
      dark: palette.Ink,
      cloth: c("#8F5F41"),
      vest: palette.Pine,
      foot: c("#6E4632"),
      scarf: palette.Honey,
    },
    eyes: { x: 0.08, y: 0.785, size: 0.025 },
  }),
  Raccoon: () => ({
    tall: 1.3,
    lumps: [
      ...trunk({ head: [0.24, 0.19, 0.19] }),
      ...pointedEars(0.16, 0.85, 0.1, 0.07),
      ...pair((side) =>
        ball({ at: [side * 0.17, 0.68, 0.05], radius: [0.09, 0.075, 0.09], paint: "light", blend: 0.03 }),
      ),
      limb({ from: [0, 0.7, 0.13], to: [0, 0.685, 0.25], radius: [0.07, 0.04], paint: "light", blend: 0.03 }),
      nose(0.7, 0.285, 0.026),
      ...tailOf(
        triples("0 0.15 -0.13, -0.1 0.13 -0.33, -0.2 0.3 -0.42, -0.19 0.52 -0.4"),
        [0.06, 0.09, 0.1, 0.045],
      ),
    ],
    marks: [
      {
        shape: ball({ at: [0, 0.765, 0.17], radius: [0.2, 0.05, 0.14], paint: "dark" }),
        on: ["fur", "light"],
      },
      { shape: ball({ at: [-0.1, 0.13, -0.28], radius: [0.16, 0.16, 0.04], paint: "dark" }), on: ["fur"] },
      { shape: ball({ at: [-0.2, 0.28, -0.42], radius: [0.16, 0.04, 0.16], paint: "dark" }), on: ["fur"] },
      { shape: ball({ at: [-0.2, 0.43, -0.42], radius: [0.16, 0.035, 0.16], paint: "dark" }), on: ["fur"] },
    ],
    paints: {
      fur: c("#9A94A0"),
      light: palette.Snow,
      dark: c("#463C4E"),
      cloth: palette.Water,
      foot: c("#463C4E"),
    },
    eyes: { x: 0.09, y: 0.765, size: 0.03, white: palette.Snow },
  }),
  Owl: () =>
    owl(
      {
        fur: c("#8A6FA0"),
        light: palette.Cream,
        wing: c("#6B5285"),
        beak: palette.Honey,
        cloth: c("#8A6FA0"),
        foot: palette.Apricot,
      },
      1.15,
    ),
  Owl2: () =>
    owl(
      {
        fur: c("#E9DCC8"),
        light: palette.Snow,
        wing: c("#C79A7B"),
        beak: palette.Apricot,
        cloth: c("#E9DCC8"),
        foot: palette.Apricot,
      },
      1.3,
    ),
  Fox: () => ({
    tall: 1.45,
    lumps: [
      ...trunk({ wide: 0.92, head: [0.21, 0.18, 0.18] }),
      ...pointedEars(0.13, 0.85, 0.17, 0.075),
      ...pair((side) =>
        limb({
          from: [side * 0.1, 0.69, 0.06],
          to: [side * 0.235, 0.665, 0.02],
          radius: [0.08, 0.014],
          paint: "light",
          blend: 0.03,
        }),
      ),
      limb({
        from: [0, 0.7, 0.11],
        to: [0, 0.675, 0.27],
        radius: [0.078, 0.03],
        paint: "light",
        blend: 0.03,
      }),
      nose(0.69, 0.3, 0.024),
      // A traveller's cape and a full brush.
      limb({
        from: [0, 0.5, -0.05],
        to: [0, 0.2, -0.14],
        radius: [0.15, 0.2],
        flat: [0.42, [0, 0, 1]],
        paint: "cape",
        blend: 0.02,
      }),
      ring({ at: [0, 0.555, 0], radius: [0.13, 0.12], thick: [0.045, 0.04], paint: "cape", blend: 0.015 }),
      ...tailOf(
        triples("0.02 0.16 -0.15, 0.14 0.13 -0.32, 0.27 0.24 -0.36, 0.33 0.42 -0.32"),
        [0.05, 0.085, 0.1, 0.02],
      ),
    ],
    marks: [
      { shape: ball({ at: [0.36, 0.42, -0.32], radius: 0.14, paint: "light" }), on: ["fur"] },
      { shape: ball({ at: [0, 0.32, 0.2], radius: [0.09, 0.24, 0.12], paint: "light" }), on: ["cloth"] },
    ],
    paints: {
      fur: c("#E07F3C"),
      light: palette.Snow,
      dark: palette.Ink,
      cloth: c("#E07F3C"),
      cape: palette.Pine,
      foot: palette.Ink,
    },
    eyes: { x: 0.082, y: 0.755, size: 0.027 },
  }),
  Baboon: () => ({
    tall: 1.5,
    lumps: [
      ...trunk({ wide: 1.1, head: [0.18, 0.18, 0.17], headAt: 0.74 }),
      ...pair((side) =>
        ball({ at: [side * 0.15, 0.71, -0.02], radius: [0.11, 0.15, 0.11], paint: "mane", blend: 0.03 }),
      ),
      limb({
        from: [0, 0.71, 0.1],
        to: [0, 0.665, 0.24],
        radius: [0.085, 0.062],
        paint: "rose",
        blend: 0.02,
      }),
      nose(0.7, 0.292, 0.03),
      ...tailOf(triples("0 0.2 -0.14, -0.08 0.34 -0.3, -0.12 0.52 -0.27"), [0.032, 0.03, 0.036]),
      ball({ at: [0, 0.93, 0.01], radius: [0.13, 0.05, 0.12], paint: "hat", blend: 0.006 }),
      ring({ at: [0, 0.9, 0.015], radius: [0.155, 0.15], thick: [0.05, 0.018], paint: "hat", blend: 0.006 }),
    ],
    marks: [
      apron(),
      ...pair((side) =>
        ball({ at: [side * 0.055, 0.69, 0.2], radius: [0.028, 0.06, 0.09], paint: "blue" }),
      ).map((shape) => ({ shape, on: ["rose"] })),
    ],
    paints: {
      fur: c("#A97B52"),
      mane: c("#E0C595"),
      rose: palette.Rose,
      blue: c("#7FA6CF"),
      dark: palette.Ink,
      cloth: c("#A97B52"),
      apron: palette.Leaf,
      hat: palette.Honey,
      foot: c("#6E4632"),
    },
    eyes: { x: 0.07, y: 0.785, size: 0.024 },
  }),
  Catfish: () => ({
    tall: 1.4,
    lumps: [
      ...trunk({ wide: 1.2, head: [0.26, 0.19, 0.2], headAt: 0.72 }),
      limb({ from: [-0.14, 0.66, 0.13], to: [0.14, 0.66, 0.13], radius: 0.075, paint: "light", blend: 0.04 }),
      ...pair((side) =>
        trail({
          path: [
            [side * 0.17, 0.68, 0.17],
            [side * 0.3, 0.62, 0.2],
            [side * 0.36, 0.48, 0.17],
          ],
          radius: [0.022, 0.018, 0.008],
          paint: "fur",
          blend: 0.008,
        }),
      ),
      limb({
        from: [0, 0.86, -0.02],
        to: [0, 0.99, -0.1],
        radius: [0.09, 0.02],
        flat: [0.25, [1, 0, 0]],
        paint: "fin",
        blend: 0.02,
      }),
      ...tailOf(triples("0 0.2 -0.14, 0 0.2 -0.3"), [0.08, 0.04]),
      limb({
        from: [0, 0.2, -0.32],
        to: [0, 0.32, -0.42],
        radius: [0.06, 0.03],
        flat: [0.3, [1, 0, 0]],
        paint: "fin",
        blend: 0.02,
      }),
    ],
    marks: [
      { shape: block({ at: [0, 0.34, 0.2], half: [0.07, 0.24, 0.15], paint: "light" }), on: ["cloth"] },
      { shape: ball({ at: [0, 0.4, 0.19], radius: [0.03, 0.03, 0.05], paint: "gold" }) },
    ],
    paints: {
      fur: c("#5F7F9B"),
      light: c("#E9E2D2"),
      fin: c("#49637C"),
      gold: palette.Honey,
      cloth: c("#6B3E5E"),
      foot: c("#49637C"),
    },
    eyes: { x: 0.155, y: 0.79, size: 0.028, white: palette.Snow },
  }),
  Duck: () =>
    duck(
      {
        fur: c("#F7D774"),
        light: palette.Cream,
        beak: palette.Apricot,
        cloth: c("#F7D774"),
        wing: c("#EFC454"),
        foot: palette.Apricot,
        scarf: palette.Water,
      },
      1.15,
    ),
  Duck2: () =>
    duck(
      {
        fur: palette.Snow,
        light: palette.Snow,
        beak: palette.Apricot,
        cloth: palette.Snow,
        wing: c("#DCE3E6"),
        foot: palette.Apricot,
        scarf: palette.Plum,
      },
      1.1,
    ),
  Crocodile: () => ({
    tall: 1.7,
    lumps: [
      ...trunk({ wide: 1.15, head: [0.16, 0.14, 0.15], headAt: 0.76 }),
      limb({
        from: [0, 0.74, 0.08],
        to: [0, 0.7, 0.36],
        radius: [0.105, 0.07],
        flat: [0.72, [0, 1, 0]],
        paint: "fur",
        blend: 0.03,
      }),
      ...pair((side) => [
        ball({ at: [side * 0.085, 0.88, 0.03], radius: 0.055, paint: "fur", blend: 0.02 }),
        ball({ at: [side * 0.035, 0.775, 0.38], radius: 0.028, paint: "fur", blend: 0.01 }),
      ]),
      ...tailOf(triples("0 0.17 -0.14, 0.05 0.09 -0.38, 0.16 0.06 -0.58"), [0.12, 0.08, 0.02]),
      ...[0.52, 0.38, 0.24].map((y, i) =>
        limb({
          from: [0, y, -0.13 - i * 0.02],
          to: [0, y + 0.05, -0.21 - i * 0.02],
          radius: [0.04, 0.01],
          paint: "spike",
          blend: 0.01,
        }),
      ),
    ],
    marks: [
      { shape: ball({ at: [0, 0.66, 0.26], radius: [0.14, 0.045, 0.24], paint: "light" }), on: ["fur"] },
      apron(),
    ],
    paints: {
      fur: c("#6F9A58"),
      light: c("#E3DFA8"),
      spike: palette.Pine,
      cloth: c("#6F9A58"),
      apron: c("#8A5A3B"),
      foot: c("#55793F"),
    },
    eyes: { x: 0.088, y: 0.89, size: 0.024, white: palette.Honey },
  }),
  Humpback: () => ({
    tall: 1.85,
    lumps: [
      ball({ at: [0, 0.36, 0], radius: [0.29, 0.33, 0.26], paint: "cloth" }),
      ball({ at: [0, 0.61, 0.02], radius: [0.27, 0.23, 0.24], paint: "fur", blend: 0.06 }),
      ...pair((side) => [
        limb({
          from: [side * 0.25, 0.45, 0.03],
          to: [side * 0.38, 0.27, 0.1],
          radius: [0.07, 0.035],
          flat: [0.5, [0, 0, 1]],
          paint: "fur",
          blend: 0.02,
        }),
        ball({ at: [side * 0.12, 0.04, 0.08], radius: [0.09, 0.05, 0.12], paint: "foot", blend: 0.02 }),
        limb({
          from: [side * 0.02, 0.14, -0.32],
          to: [side * 0.16, 0.2, -0.42],
          radius: [0.05, 0.02],
          flat: [0.4, [0, 1, 0]],
          paint: "fur",
          blend: 0.02,
        }),
      ]),
      limb({ from: [0, 0.2, -0.2], to: [0, 0.14, -0.33], radius: [0.1, 0.05], paint: "fur", blend: 0.03 }),
      // The cook's hat.
      limb({ from: [0, 0.8, 0], to: [0, 0.88, 0], radius: 0.12, paint: "white", blend: 0.008 }),
      ball({ at: [0, 0.945, 0], radius: [0.165, 0.075, 0.155], paint: "white", blend: 0.02 }),
    ],
    marks: [
      { shape: ball({ at: [0, 0.55, 0.24], radius: [0.27, 0.095, 0.16], paint: "light" }), on: ["fur"] },
      {
        shape: ring({
          at: [0, 0.67, 0.2],
          radius: [0.17, 0.11],
          thick: [0.009, 0.2],
          turn: [90, 0, 0],
          paint: "line",
        }),
        on: ["light"],
      },
      ...pair((side) =>
        ball({ at: [side * 0.205, 0.605, 0.17], radius: [0.036, 0.026, 0.09], paint: "rose" }),
      ).map((shape) => ({ shape, on: ["fur", "light"] })),
      apron("white"),
    ],
    paints: {
      fur: c("#5C86A8"),
      light: palette.Cream,
      line: c("#41566B"),
      rose: c("#D98F96"),
      white: palette.Snow,
      cloth: c("#5C86A8"),
      foot: c("#41657F"),
    },
    eyes: { x: 0.155, y: 0.665, size: 0.02 },
  }),
  Turtle: () => ({
    tall: 1.2,
    lumps: [
      ...trunk({ wide: 1.05, head: [0.165, 0.145, 0.15], headAt: 0.8, cloth: "fur" }),
      limb({ from: [0, 0.5, 0.02], to: [0, 0.72, 0.03], radius: 0.085, paint: "fur", blend: 0.03 }),
      ball({ at: [0, 0.36, -0.13], radius: [0.275, 0.285, 0.165], paint: "shell", blend: 0.01 }),
      ring({
        at: [0, 0.36, -0.06],
        radius: [0.25, 0.26],
        thick: 0.035,
        turn: [90, 0, 0],
        paint: "rim",
        blend: 0.01,
      }),
      ring({ at: [0, 0.9, 0.02], radius: [0.15, 0.145], thick: [0.055, 0.015], paint: "hat", blend: 0.004 }),
      ball({ at: [0, 0.93, 0.01], radius: [0.12, 0.06, 0.12], paint: "hat", blend: 0.01 }),
    ],
    marks: [{ shape: ball({ at: [0, 0.32, 0.2], radius: [0.14, 0.2, 0.12], paint: "light" }), on: ["fur"] }],
    paints: {
      fur: c("#9DB877"),
      light: c("#F2E6B8"),
      shell: c("#8A6A45"),
      rim: palette.Honey,
      hat: palette.Sand,
      foot: c("#7F9A5C"),
    },
    eyes: { x: 0.085, y: 0.82, size: 0.024 },
  }),
  Hermit: () => ({
    tall: 1.45,
    lumps: [
      ...trunk({ wide: 1.05, head: [0.15, 0.155, 0.15], headAt: 0.75 }),
      limb({ from: [0, 0.73, 0.08], to: [0, 0.69, 0.2], radius: [0.09, 0.062], paint: "light", blend: 0.02 }),
      nose(0.71, 0.255, 0.022),
      ...pair((side) =>
        [
          trail({
            path: [
              [side * 0.06, 0.87, -0.01],
              [side * 0.12, 0.99, -0.06],
              [side * 0.16, 1, -0.17],
            ],
            radius: [0.036, 0.03, 0.01],
            paint: "horn",
            blend: 0.01,
          }),
          limb({
            from: [side * 0.13, 0.78, 0],
            to: [side * 0.25, 0.73, 0],
            radius: [0.036, 0.014],
            paint: "fur",
            blend: 0.01,
          }),
        ].flat(),
      ),
      limb({
        from: [0, 0.64, 0.18],
        to: [0, 0.44, 0.2],
        radius: [0.055, 0.012],
        paint: "light",
        blend: 0.02,
      }),
      staff(-0.3, 0.98),
    ],
    marks: [{ shape: block({ at: [0, 0.1, 0], half: [0.4, 0.07, 0.4], paint: "trim" }), on: ["cloth"] }],
    paints: {
      fur: c("#CFC6BC"),
      light: palette.Snow,
      dark: palette.Ink,
      horn: c("#8F7B6B"),
      cloth: c("#7B6A99"),
      trim: palette.Honey,
      wood,
      foot: palette.Ink,
    },
    eyes: { x: 0.068, y: 0.79, size: 0.021 },
  }),
  Skunk: () => ({
    tall: 1.35,
    lumps: [
      ...trunk({ head: [0.2, 0.18, 0.18] }),
      ...roundEars(0.14, 0.88, 0.05),
      limb({ from: [0, 0.7, 0.11], to: [0, 0.68, 0.23], radius: [0.075, 0.035], paint: "fur", blend: 0.03 }),
      nose(0.69, 0.265, 0.024),
      ...tailOf(triples("0 0.16 -0.13, 0 0.3 -0.32, 0 0.62 -0.36, 0 0.84 -0.24"), [0.07, 0.12, 0.15, 0.08]),
    ],
    marks: [
      { shape: block({ at: [0, 0.86, 0.02], half: [0.036, 0.14, 0.26], paint: "light" }), on: ["fur"] },
      { shape: block({ at: [0, 0.6, -0.42], half: [0.06, 0.42, 0.12], paint: "light" }), on: ["fur"] },
    ],
    paints: {
      fur: c("#4A4257"),
      light: palette.Snow,
      dark: palette.Rose,
      cloth: palette.Brick,
      foot: palette.Ink,
    },
    eyes: { x: 0.08, y: 0.76, size: 0.027, white: palette.Snow },
  }),
  Juni: () => guide(palette.Apricot, palette.Brick),
  Tomo: () => guide(palette.Water, palette.Honey),
  Lemur: () => ({
    tall: 1.35,
    lumps: [
      ...trunk({ wide: 0.95, head: [0.195, 0.17, 0.17] }),
      ...roundEars(0.16, 0.86, 0.06, "light"),
      limb({ from: [0, 0.7, 0.1], to: [0, 0.68, 0.23], radius: [0.07, 0.035], paint: "dark", blend: 0.03 }),
      ...tailOf(
        triples("0 0.16 -0.12, -0.1 0.34 -0.28, -0.24 0.62 -0.26, -0.22 0.84 -0.2"),
        [0.04, 0.055, 0.06, 0.045],
      ),
      // A tall hat, a bow tie, and the hammer that ends a bidding.
      ring({ at: [0, 0.895, 0], radius: [0.125, 0.115], thick: [0.05, 0.014], paint: "hat", blend: 0.004 }),
      limb({ from: [0, 0.91, 0], to: [0, 1.01, 0], radius: [0.1, 0.115], paint: "hat", blend: 0.006 }),
      ...pair((side) =>
        limb({
          from: [side * 0.012, 0.545, 0.125],
          to: [side * 0.075, 0.545, 0.12],
          radius: [0.014, 0.04],
          flat: [0.5, [0, 0, 1]],
          paint: "tie",
          blend: 0.004,
        }),
      ),
      limb({ from: [0.26, 0.25, 0.12], to: [0.29, 0.47, 0.2], radius: 0.018, paint: "wood", blend: 0.004 }),
      limb({ from: [0.21, 0.475, 0.2], to: [0.37, 0.455, 0.2], radius: 0.05, paint: "wood", blend: 0.004 }),
    ],
    marks: [
      { shape: ball({ at: [0, 0.72, 0.17], radius: [0.15, 0.12, 0.12], paint: "light" }), on: ["fur"] },
      ...pair((side) =>
        ball({ at: [side * 0.08, 0.755, 0.15], radius: [0.05, 0.05, 0.07], paint: "dark" }),
      ).map((shape) => ({ shape, on: ["light"] })),
      { shape: ball({ at: [0, 0.42, 0.2], radius: [0.075, 0.16, 0.14], paint: "light" }), on: ["cloth"] },
      ...[0.24, 0.17].map((y) => ({
        shape: ball({ at: [0, y, 0.18], radius: [0.016, 0.016, 0.05], paint: "gold" }),
        on: ["cloth"],
      })),
      { shape: block({ at: [0, 0.94, 0], half: [0.2, 0.016, 0.2], paint: "tie" }), on: ["hat"] },
      ...[0.3, 0.46, 0.62, 0.78].map((y) => ({
        shape: block({ at: [-0.2, y, -0.3], half: [0.2, 0.035, 0.12], paint: "dark" }),
        on: ["fur"],
      })),
    ],
    paints: {
      fur: c("#BDB3AD"),
      light: palette.Snow,
      dark: c("#4B3F4E"),
      cloth: palette.Plum,
      hat: c("#4B3F4E"),
      tie: palette.Honey,
      gold: palette.Honey,
      wood,
      foot: c("#4B3F4E"),
    },
    eyes: { x: 0.08, y: 0.755, size: 0.026, white: palette.Honey },
  }),
  Milo: () =>
    mouse(
      {
        fur: c("#C49B74"),
        light: palette.Cream,
        ear: palette.Rose,
        dark: palette.Ink,
        cloth: palette.Sky,
        foot: palette.Rose,
        scarf: palette.Brick,
      },
      0.95,
    ),
  Mouse: () =>
    mouse(
      {
        fur: c("#9B96A6"),
        light: palette.Snow,
        ear: palette.Rose,
        dark: palette.Ink,
        cloth: palette.Plum,
        foot: palette.Rose,
        scarf: palette.Honey,
      },
      1,
    ),
  Elder: () => ({
    tall: 1.4,
    lumps: [
      ...trunk({ wide: 1.15, head: [0.19, 0.17, 0.18] }),
      ...roundEars(0.15, 0.87, 0.045),
      limb({ from: [0, 0.7, 0.1], to: [0, 0.67, 0.25], radius: [0.085, 0.04], paint: "light", blend: 0.03 }),
      nose(0.69, 0.285, 0.028),
      ...scarf(0.55, 0.045),
      staff(0.32, 0.86),
    ],
    marks: [
      ...pair((side) =>
        limb({
          from: [side * 0.06, 0.7, 0.24],
          to: [side * 0.13, 0.86, 0.02],
          radius: [0.028, 0.05],
          paint: "dark",
        }),
      ).map((shape) => ({ shape, on: ["light", "fur"] })),
    ],
    paints: {
      fur: palette.Snow,
      light: palette.Snow,
      dark: c("#4B4350"),
      cloth: c("#8B8794"),
      scarf: palette.Moss,
      wood,
      foot: palette.Ink,
    },
    eyes: { x: 0.088, y: 0.765, size: 0.022, white: palette.Cream },
  }),
  MiniCat: () => ({
    tall: 0.62,
    lumps: [
      ball({ at: [0, 0.28, -0.05], radius: [0.17, 0.23, 0.2], paint: "fur" }),
      ball({ at: [0, 0.66, 0.05], radius: [0.27, 0.22, 0.22], paint: "fur", blend: 0.05 }),
      ...pointedEars(0.17, 0.8, 0.15, 0.09),
      ...pair((side) => [
        ball({ at: [side * 0.1, 0.05, 0.12], radius: [0.06, 0.055, 0.1], paint: "light", blend: 0.02 }),
        ball({ at: [side * 0.045, 0.6, 0.24], radius: [0.06, 0.045, 0.045], paint: "light", blend: 0.02 }),
      ]),
      ball({ at: [0, 0.635, 0.285], radius: [0.025, 0.018, 0.018], paint: "nose", blend: 0.004 }),
      ...tailOf(
        triples("0 0.1 -0.2, 0.18 0.07 -0.32, 0.32 0.16 -0.2, 0.34 0.34 -0.16"),
        [0.05, 0.048, 0.046, 0.04],
      ),
    ],
    marks: [
      ...bands([0.36, 0.2], -0.24, [0.3, 0.035, 0.16], "stripe"),
      { shape: block({ at: [0, 0.86, 0.1], half: [0.03, 0.07, 0.14], paint: "stripe" }), on: ["fur"] },
    ],
    paints: { fur: c("#F0A860"), light: palette.Snow, stripe: palette.Brick, nose: palette.Rose },
    eyes: { x: 0.11, y: 0.69, size: 0.038 },
  }),
  // Loaves, and three kittens: two asleep, and one who wants to know who is there.
  BreadBasket: () => ({
    tall: 0.78,
    lumps: [
      ball({ at: [0, 0.2, 0], radius: [0.5, 0.27, 0.36], paint: "wicker" }),
      ring({ at: [0, 0.36, 0], radius: [0.46, 0.32], thick: [0.05, 0.045], paint: "rim", blend: 0.01 }),
      ball({ at: [0, 0.37, 0], radius: [0.42, 0.07, 0.28], paint: "cloth", blend: 0.01 }),
      limb({
        from: [0.16, 0.42, -0.2],
        to: [0.4, 0.88, -0.24],
        radius: [0.085, 0.07],
        paint: "crust",
        blend: 0.01,
      }),
      limb({
        from: [-0.1, 0.44, -0.2],
        to: [-0.32, 0.84, -0.24],
        radius: [0.08, 0.07],
        paint: "crust",
        blend: 0.01,
      }),
      ball({ at: [0, 0.58, 0.06], radius: [0.16, 0.135, 0.135], paint: "fur", blend: 0.01 }),
      ...pointedEars(0.095, 0.67, 0.11, 0.058),
      ball({ at: [0, 0.55, 0.198], radius: [0.018, 0.013, 0.012], paint: "nose", blend: 0.003 }),
      ...pair((side) => [
        ball({ at: [side * 0.035, 0.53, 0.17], radius: [0.045, 0.035, 0.035], paint: "light", blend: 0.015 }),
        ball({ at: [side * 0.28, 0.45, 0.1], radius: [0.12, 0.095, 0.11], paint: "sleeper", blend: 0.01 }),
        limb({
          from: [side * 0.33, 0.5, 0.08],
          to: [side * 0.4, 0.59, 0.06],
          radius: [0.045, 0.01],
          flat: [0.5, [0, 0, 1]],
          paint: "sleeper",
          blend: 0.01,
        }),
      ]),
    ],
    marks: [
      ...[0.3, 0.2, 0.1].map((y) => ({
        shape: block({ at: [0, y, 0], half: [0.6, 0.014, 0.5], paint: "rim" }),
        on: ["wicker"],
      })),
      { shape: block({ at: [0, 0.7, 0.1], half: [0.022, 0.05, 0.12], paint: "stripe" }), on: ["fur"] },
    ],
    paints: {
      wicker: c("#C99A5B"),
      rim: c("#9A6B3C"),
      cloth: palette.Snow,
      crust: c("#D98B45"),
      fur: c("#F0A860"),
      sleeper: c("#F3C58E"),
      light: palette.Snow,
      stripe: palette.Brick,
      nose: palette.Rose,
    },
    eyes: { x: 0.062, y: 0.6, size: 0.025 },
    triangles: 300,
  }),
  Reindeer: () => ({
    tall: 1.8,
    lumps: [
      ...trunk({ wide: 0.95, head: [0.125, 0.13, 0.135], headAt: 0.7 }),
      limb({ from: [0, 0.68, 0.08], to: [0, 0.64, 0.2], radius: [0.08, 0.058], paint: "light", blend: 0.02 }),
      ball({ at: [0, 0.665, 0.252], radius: 0.034, paint: "nose", blend: 0.004 }),
      ...pair((side) =>
        [
          limb({
            from: [side * 0.11, 0.74, 0],
            to: [side * 0.22, 0.76, -0.01],
            radius: [0.036, 0.012],
            paint: "fur",
            blend: 0.01,
          }),
          trail({
            path: [
              [side * 0.05, 0.8, 0],
              [side * 0.12, 0.9, -0.03],
              [side * 0.13, 1, 0],
            ],
            radius: [0.026, 0.022, 0.012],
            paint: "horn",
            blend: 0.006,
          }),
          limb({
            from: [side * 0.11, 0.89, -0.02],
            to: [side * 0.23, 0.95, 0],
            radius: [0.022, 0.011],
            paint: "horn",
            blend: 0.006,
          }),
        ].flat(),
      ),
      ...scarf(0.53),
      block({
        at: [0, 0.33, 0.21],
        half: [0.1, 0.07, 0.025],
        turn: [-25, 0, 0],
        paint: "book",
        blend: 0.004,
      }),
    ],
    paints: {
      fur: c("#A77B57"),
      light: palette.Cream,
      nose: palette.Brick,
      horn: c("#6E5240"),
      cloth: c("#5D6F8E"),
      scarf: palette.Plum,
      book: palette.Brick,
      foot: palette.Ink,
    },
    eyes: { x: 0.06, y: 0.735, size: 0.02 },
  }),
  Firefly: () => ({
    tall: 0.95,
    lumps: [
      ...trunk({ wide: 0.85, head: [0.21, 0.19, 0.19] }),
      ball({ at: [0, 0.26, -0.18], radius: [0.14, 0.17, 0.14], paint: "light", blend: 0.02 }),
      ...pair((side) =>
        [
          trail({
            path: [
              [side * 0.07, 0.88, 0.03],
              [side * 0.14, 1, 0.06],
            ],
            radius: [0.018, 0.014],
            paint: "dark",
            blend: 0.006,
          }),
          ball({ at: [side * 0.145, 1.02, 0.065], radius: 0.035, paint: "light", blend: 0.004 }),
          limb({
            from: [side * 0.07, 0.5, -0.13],
            to: [side * 0.3, 0.62, -0.24],
            radius: [0.05, 0.1],
            flat: [0.2, [0, 0, 1]],
            paint: "wing",
            blend: 0.01,
          }),
        ].flat(),
      ),
    ],
    paints: {
      fur: c("#6B4F7A"),
      light: c("#FBE27A"),
      wing: c("#D8E8F2"),
      dark: palette.Ink,
      cloth: palette.Pine,
      foot: palette.Ink,
    },
    eyes: { x: 0.09, y: 0.75, size: 0.036, white: palette.Snow },
  }),
  PilotMole: () => ({
    tall: 1.1,
    lumps: [
      ...trunk({ wide: 1.2, head: [0.2, 0.19, 0.19], headAt: 0.7, hand: "rose" }),
      limb({ from: [0, 0.68, 0.12], to: [0, 0.67, 0.28], radius: [0.085, 0.035], paint: "fur", blend: 0.03 }),
      ball({ at: [0, 0.675, 0.315], radius: 0.04, paint: "rose", blend: 0.004 }),
      // Cap and goggles.
      ball({ at: [0, 0.79, -0.02], radius: [0.205, 0.14, 0.2], paint: "cap", blend: 0.006 }),
      ...pair((side) =>
        ball({
          at: [side * 0.075, 0.855, 0.14],
          radius: [0.062, 0.055, 0.035],
          paint: "glass",
          blend: 0.004,
        }),
      ),
      ...scarf(0.54, 0.045),
    ],
    paints: {
      fur: c("#5B4A5E"),
      rose: palette.Rose,
      cap: c("#8A5A3B"),
      glass: palette.Sky,
      cloth: c("#A8704A"),
      scarf: palette.Snow,
      foot: palette.Rose,
    },
    eyes: { x: 0.09, y: 0.725, size: 0.022 },
  }),
  Panther: () => ({
    tall: 1.85,
    lumps: [
      ...trunk({ wide: 1.08, head: [0.16, 0.145, 0.15], headAt: 0.77 }),
      ...roundEars(0.115, 0.89, 0.045),
      muzzle(0.735, 0.075, 0.13),
      nose(0.755, 0.192, 0.022),
      ...pair((side) =>
        ball({ at: [side * 0.19, 0.53, 0], radius: [0.085, 0.06, 0.085], paint: "gold", blend: 0.01 }),
      ),
      ...tailOf(
        triples("0 0.2 -0.13, 0.12 0.12 -0.34, 0.26 0.24 -0.4, 0.28 0.42 -0.38"),
        [0.034, 0.032, 0.032, 0.03],
      ),
    ],
    marks: [{ shape: block({ at: [0, 0.33, 0], half: [0.4, 0.035, 0.4], paint: "gold" }), on: ["cloth"] }],
    paints: {
      fur: c("#4B4560"),
      light: c("#6A6282"),
      dark: palette.Rose,
      gold: palette.Honey,
      cloth: palette.Brick,
      foot: palette.Ink,
    },
    eyes: { x: 0.065, y: 0.795, size: 0.022, white: palette.Honey },
  }),
  Alpaca: () => ({
    tall: 1.75,
    lumps: [
      ...trunk({ wide: 1.15, head: [0.12, 0.115, 0.13], headAt: 0.83, cloth: "fur" }),
      limb({ from: [0, 0.5, 0], to: [0, 0.76, 0.02], radius: [0.12, 0.095], paint: "fur", blend: 0.04 }),
      ball({ at: [0, 0.93, 0], radius: [0.11, 0.075, 0.1], paint: "fur", blend: 0.02 }),
      muzzle(0.8, 0.062, 0.135),
      nose(0.82, 0.185, 0.018),
      ...pair((side) =>
        limb({
          from: [side * 0.08, 0.93, -0.01],
          to: [side * 0.13, 1.02, -0.01],
          radius: [0.028, 0.01],
          paint: "fur",
          blend: 0.01,
        }),
      ),
      ...scarf(0.6, 0.045),
    ],
    paints: {
      fur: c("#F3E8D6"),
      light: palette.Snow,
      dark: palette.Ink,
      scarf: palette.Brick,
      foot: c("#B79A80"),
    },
    eyes: { x: 0.068, y: 0.85, size: 0.02 },
  }),
  Koala: () => ({
    tall: 1.2,
    lumps: [
      ...trunk({ wide: 1.1, head: [0.215, 0.19, 0.19] }),
      ...pair((side) =>
        ball({ at: [side * 0.235, 0.82, -0.01], radius: [0.1, 0.1, 0.055], paint: "ear", blend: 0.02 }),
      ),
      ball({ at: [0, 0.72, 0.2], radius: [0.048, 0.065, 0.036], paint: "dark", blend: 0.006 }),
      limb({ from: [0.3, 0.1, 0.12], to: [0.34, 1.05, -0.06], radius: 0.016, paint: "wood", blend: 0.004 }),
    ],
    marks: [
      ...[0.2, 0.32, 0.44].map((y) => ({
        shape: block({ at: [0, y, 0], half: [0.4, 0.025, 0.4], paint: "light" }),
        on: ["cloth"],
      })),
    ],
    paints: {
      fur: c("#A6A9B8"),
      ear: c("#D6CFDA"),
      light: palette.Snow,
      dark: palette.Ink,
      cloth: palette.Water,
      wood,
      foot: c("#8B8E9E"),
    },
    eyes: { x: 0.095, y: 0.765, size: 0.024 },
  }),
  Warthog: () => ({
    tall: 1.5,
    lumps: [
      ...trunk({ wide: 1.3, head: [0.18, 0.17, 0.17] }),
      limb({ from: [0, 0.7, 0.1], to: [0, 0.665, 0.27], radius: [0.1, 0.075], paint: "fur", blend: 0.03 }),
      ball({ at: [0, 0.67, 0.335], radius: [0.07, 0.055, 0.025], paint: "rose", blend: 0.01 }),
      ...pair((side) =>
        [
          trail({
            path: [
              [side * 0.07, 0.63, 0.27],
              [side * 0.15, 0.64, 0.3],
              [side * 0.17, 0.73, 0.29],
            ],
            radius: [0.024, 0.02, 0.008],
            paint: "light",
            blend: 0.006,
          }),
          ...pointedEars(0.15, 0.83, 0.08, 0.06).slice(side === 1 ? 0 : 1, side === 1 ? 1 : 2),
        ].flat(),
      ),
      ball({ at: [0, 0.88, -0.03], radius: [0.165, 0.085, 0.17], paint: "hat", blend: 0.006 }),
      ball({ at: [0, 0.9, 0.13], radius: [0.045, 0.045, 0.03], paint: "lamp", blend: 0.004 }),
    ],
    marks: [apron()],
    paints: {
      fur: c("#9A7460"),
      rose: palette.Rose,
      light: palette.Snow,
      hat: palette.Honey,
      lamp: c("#FFF3B0"),
      cloth: c("#9A7460"),
      apron: c("#5D6F8E"),
      foot: palette.Ink,
    },
    eyes: { x: 0.085, y: 0.775, size: 0.021 },
  }),
};

/** Two of a family, told apart by their clothes. */
const guide = (cloth: Colour, scarf: Colour): Figure => ({
  tall: 1.35,
  lumps: [
    ...trunk({ wide: 0.9, head: [0.19, 0.17, 0.17] }),
    ...pointedEars(0.14, 0.84, 0.09, 0.06),
    limb({ from: [0, 0.7, 0.1], to: [0, 0.68, 0.22], radius: [0.07, 0.035], paint: "light", blend: 0.03 }),
    nose(0.69, 0.25, 0.022),
    ...tailOf(
      triples("0 0.16 -0.12, 0.08 0.36 -0.28, 0.16 0.68 -0.26, 0.1 0.86 -0.18"),
      [0.04, 0.055, 0.06, 0.045],
    ),
    staff(0.29, 1.02),
    limb({
      from: [0.3, 0.95, 0.1],
      to: [0.3, 0.88, 0.3],
      radius: [0.07, 0.05],
      flat: [0.2, [1, 0, 0]],
      paint: "scarf",
      blend: 0.004,
    }),
  ],
  marks: [
    ...pair((side) =>
      ball({ at: [side * 0.08, 0.755, 0.15], radius: [0.05, 0.05, 0.07], paint: "dark" }),
    ).map((shape) => ({ shape, on: ["fur"] })),
  ],
  paints: {
    fur: c("#BDB3AD"),
    light: palette.Snow,
    dark: c("#4B3F4E"),
    cloth,
    scarf,
    wood,
    foot: c("#4B3F4E"),
  },
  eyes: { x: 0.08, y: 0.755, size: 0.026, white: palette.Honey },
});

function owl(paints: Record<string, Colour>, tall: number): Figure {
  return {
    tall,
    lumps: [
      ball({ at: [0, 0.36, 0], radius: [0.25, 0.34, 0.22], paint: "cloth" }),
      ball({ at: [0, 0.73, 0.01], radius: [0.27, 0.22, 0.22], paint: "fur", blend: 0.06 }),
      ...pair((side) => [
        limb({
          from: [side * 0.15, 0.88, 0],
          to: [side * 0.24, 1, 0.01],
          radius: [0.06, 0.012],
          paint: "wing",
          blend: 0.02,
        }),
        limb({
          from: [side * 0.22, 0.5, 0],
          to: [side * 0.27, 0.2, -0.02],
          radius: [0.09, 0.04],
          flat: [0.55, [1, 0, 0.2]],
          paint: "wing",
          blend: 0.015,
        }),
        ball({ at: [side * 0.1, 0.03, 0.09], radius: [0.06, 0.035, 0.09], paint: "foot", blend: 0.01 }),
      ]),
      limb({
        from: [0, 0.725, 0.2],
        to: [0, 0.66, 0.27],
        radius: [0.045, 0.012],
        paint: "beak",
        blend: 0.006,
      }),
    ],
    marks: [
      ...pair((side) =>
        ball({ at: [side * 0.11, 0.76, 0.19], radius: [0.115, 0.115, 0.12], paint: "light" }),
      ).map((shape) => ({ shape, on: ["fur"] })),
      { shape: ball({ at: [0, 0.3, 0.2], radius: [0.15, 0.2, 0.12], paint: "light" }), on: ["cloth"] },
    ],
    paints,
    eyes: { x: 0.105, y: 0.765, size: 0.046 },
  };
}

function duck(paints: Record<string, Colour>, tall: number): Figure {
  return {
    tall,
    lumps: [
      ball({ at: [0, 0.33, -0.02], radius: [0.235, 0.27, 0.25], paint: "cloth" }),
      ball({ at: [0, 0.76, 0.03], radius: [0.19, 0.185, 0.185], paint: "fur", blend: 0.05 }),
      limb({ from: [0, 0.45, 0.02], to: [0, 0.65, 0.03], radius: [0.13, 0.11], paint: "fur", blend: 0.05 }),
      limb({
        from: [0, 0.72, 0.17],
        to: [0, 0.705, 0.33],
        radius: [0.085, 0.07],
        flat: [0.42, [0, 1, 0]],
        paint: "beak",
        blend: 0.012,
      }),
      limb({
        from: [0, 0.36, -0.22],
        to: [0, 0.5, -0.36],
        radius: [0.09, 0.02],
        paint: "cloth",
        blend: 0.03,
      }),
      trail({
        path: triples("0 0.93 0, 0.02 1 -0.04"),
        radius: [0.03, 0.01],
        paint: "fur",
        blend: 0.01,
      }),
      ...pair((side) => [
        limb({
          from: [side * 0.2, 0.42, 0.02],
          to: [side * 0.25, 0.26, -0.14],
          radius: [0.09, 0.04],
          flat: [0.5, [1, 0, 0]],
          paint: "wing",
          blend: 0.015,
        }),
        ball({ at: [side * 0.1, 0.03, 0.08], radius: [0.075, 0.03, 0.11], paint: "foot", blend: 0.01 }),
      ]),
      ...scarf(0.585, 0.045),
    ].flat(),
    paints,
    eyes: { x: 0.085, y: 0.8, size: 0.026 },
  };
}

function mouse(paints: Record<string, Colour>, tall: number): Figure {
  return {
    tall,
    lumps: [
      ...trunk({ wide: 0.95, head: [0.2, 0.175, 0.18], headAt: 0.7 }),
      ...pair((side) =>
        ball({ at: [side * 0.185, 0.9, -0.01], radius: [0.115, 0.115, 0.045], paint: "fur", blend: 0.015 }),
      ),
      limb({ from: [0, 0.67, 0.11], to: [0, 0.65, 0.24], radius: [0.08, 0.03], paint: "light", blend: 0.03 }),
      nose(0.665, 0.27, 0.022),
      ...tailOf(triples("0 0.14 -0.13, 0.16 0.07 -0.28, 0.32 0.14 -0.24"), [0.022, 0.018, 0.01], "ear"),
      ...scarf(),
    ],
    marks: [
      ...pair((side) =>
        ball({ at: [side * 0.185, 0.9, 0.04], radius: [0.08, 0.08, 0.05], paint: "ear" }),
      ).map((shape) => ({ shape, on: ["fur"] })),
    ],
    paints,
    eyes: { x: 0.082, y: 0.735, size: 0.027 },
  };
}

/** The clay of the animal that stands in a town under this name. */
export function figureOf(name: string): Figure {
  const plain = name.replace(/_npc$/, "");
  const make = figures[plain] ?? figures[plain.replace(/\d+$/, "")];
  if (!make) throw new Error(`${name} has no figure`);
  return make();
}

interface Model {
  readonly mesh: Mesh;
  readonly material: GlbMaterial;
  readonly tall: number;
}

const made = new Map<string, Promise<Model>>();

/** The same on its feet and looking to +z, ready for a map. */
export function makeFigure(name: string): Promise<Model> {
  const known = made.get(name) ?? sculpt(name);
  made.set(name, known);
  return known;
}

async function sculpt(name: string): Promise<Model> {
  const { tall, lumps, marks = [], paints, eyes, triangles = 240 } = figureOf(name);
  const likeness = await paintLikeness({ lumps, eyes, paints, paintAt: (at) => paintAt(lumps, marks, at) });
  const fine = claySurface(lumps, [-0.62, -0.04, -0.75], [0.62, 1.14, 0.58], 0.021);
  const names = Object.keys(paints);
  /** What the picture shows needs no borders between its paints. */
  const pictured = names.length;
  const labels: number[] = [];
  for (let i = 0; i < fine.indices.length; i += 3) {
    const at = [0, 1, 2].map((axis) =>
      [0, 1, 2].reduce((sum, k) => sum + (fine.positions[(fine.indices[i + k] ?? 0) * 3 + axis] ?? 0) / 3, 0),
    ) as unknown as Vec3;
    const looksAhead = clayNormal(lumps, at, 0.02)[2] > 0.25;
    labels.push(looksAhead && likeness.isSeen(at) ? pictured : names.indexOf(paintAt(lumps, marks, at)));
  }
  const thin = simplify(fine, {
    triangles,
    labels,
    borders: 0.6,
    weight: (_x, y, z) => (y > 0.55 && z > 0 ? 2 : y < 0.03 ? 0.2 : 1),
  });
  const mesh = emptyMesh();
  thin.labels.forEach((label, face) => {
    const corners = [0, 1, 2].map((k) => {
      const v = (thin.indices[face * 3 + k] ?? 0) * 3;
      return thin.positions.slice(v, v + 3) as unknown as Vec3;
    });
    for (const at of corners) {
      mesh.indices.push(mesh.positions.length / 3);
      mesh.positions.push(...at);
      // The clay itself knows how round it is, better than so few triangles do.
      mesh.normals.push(...clayNormal(lumps, at, 0.025));
    }
    const paint = names[label] ?? "";
    mesh.uvs.push(
      ...(label === pictured ? likeness.place(corners) : corners.flatMap(() => likeness.swatch(paint))),
    );
  });
  const material = { name: "People", texture: likeness.texture };
  return { mesh: place(mesh, { scale: tall }), material, tall };
}

function paintAt(lumps: readonly Lump[], marks: NonNullable<Figure["marks"]>, [x, y, z]: Vec3): string {
  let paint = "";
  let least = 1e9;
  for (const lump of lumps) {
    if (lump.carve) continue;
    const d = lump.distance(x, y, z);
    if (d < least) {
      least = d;
      paint = lump.paint;
    }
  }
  for (const { shape, on } of marks)
    if ((!on || on.includes(paint)) && shape.distance(x, y, z) < 0) paint = shape.paint;
  return paint;
}
