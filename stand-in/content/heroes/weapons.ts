// The weapons of the heroes, drawn beside the body and then turned into the frame of the hand.
import { type Mesh, merge, paintLight, pairs, place, triples, type Vec3 } from "../kit/mesh";
import { type Colour, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";

/** Three steps of splendour: wood, iron, gold. */
interface Make {
  /**
   * It also colours the stock of the gun and the crossbow, so a change here shows on more than
   * round handles.
   */
  shaft: Colour;
  /**
   * Not just cutting edges: the gun's barrel, the wrench's head and the spikes of the fist take it
   * too.
   */
  blade: Colour;
  /**
   * Mostly small fittings, but it is the main colour of the fist, the totem's head and the
   * shield's rim.
   */
  trim: Colour;
  /** Grows a little with each step. */
  size: number;
}

/**
 * The place in this list is the look, so the order matters: `weaponsOf` maps over it and writes
 * look + 1 into the file name.
 */
const makes: readonly [Make, Make, Make] = [
  { shaft: palette.Bark, blade: palette.Sand, trim: palette.Brick, size: 1 },
  { shaft: palette.Ink, blade: palette.Stone, trim: palette.Honey, size: 1.1 },
  { shaft: palette.Brick, blade: palette.Snow, trim: palette.Honey, size: 1.16 },
];

/**
 * A quarter turn about x, which brings +y to +z.
 */
const ahead: Vec3 = [90, 0, 0];

/** A turned shape that lies along +z instead of standing. */
const lying = (mesh: Mesh, at: Vec3 = [0, 0, 0]): Mesh => place(mesh, { turn: ahead, at });

/** A slab on its edge, its height along +z: for blades. */
function edgewise(mesh: Mesh): Mesh {
  // Each vertex (x, y, z) becomes (z, x, y): the outline's x turns into height, its y into length
  // and the slab's depth into thickness along x. So the outline point (0.034, 0.08) ends at y
  // 0.034, z 0.08. Such a cyclic swap is a pure rotation, so triangles keep their winding;
  // swapping just two axes would turn them inside out.
  const turned = (from: readonly number[]) => from.map((_, i) => from[i % 3 === 0 ? i + 2 : i - 1] ?? 0);
  // Normals need the same swap as positions. The rest can be shared, as neither the number nor the
  // order of the vertices changes.
  return { ...mesh, positions: turned(mesh.positions), normals: turned(mesh.normals) };
}

/**
 * Profile points are radius and height, and radius 0 at both ends closes the shape. The knob
 * starts 0.025 behind `from` and overlaps the shaft by 0.01: for the sword's -0.06 it runs from
 * -0.085 to -0.05.
 */
const grip = ({ shaft, trim }: Make, from: number, to: number, radius = 0.018): Mesh =>
  merge(
    lying(
      lathe({
        profile: [
          [0, from],
          [radius, from],
          [radius, to],
          [0, to],
        ],
        sides: 6,
        colour: shaft,
      }),
    ),
    lying(
      lathe({
        profile: [
          [0, from - 0.025],
          [radius * 1.6, from - 0.012],
          [radius * 1.2, from + 0.01],
          [0, from + 0.01],
        ],
        sides: 6,
        colour: trim,
      }),
    ),
  );

/**
 * One half of the head, x pointing away from the shaft. It begins and ends at x = 0, inside the
 * shaft, so a mirrored copy meets it there without a gap.
 */
const axeHead = [[0, 0.27], [0.06, 0.25], [0.15, 0.2], [0.175, 0.3], [0.15, 0.4], [0.06, 0.35], [0, 0.33]] as const; // biome-ignore format: an outline

/** Each weapon is held at the origin and points to +z, its upper side to +y; on a body of height 1. */
const kinds: Record<string, (make: Make, look: number) => Mesh> = {
  // The guard's shift along y is half its height at every look, such as 0.19 and -0.095 for look
  // 2; change both together.
  sword: (make, look) =>
    merge(
      grip(make, -0.06, 0.06),
      place(box({ size: [0.035, 0.15 + look * 0.02, 0.03], bevel: 0.01, colour: make.trim }), {
        at: [0, -0.075 - look * 0.01, 0.07],
      }),
      edgewise(
        slab({
          outline: [
            [-0.034, 0.08],
            [0.034, 0.08],
            [0.042 + look * 0.006, 0.4],
            [0, 0.5 + look * 0.04],
            [-0.03 - look * 0.006, 0.4],
          ],
          depth: 0.026,
          bevel: 0.009,
          colour: make.blade,
        }),
      ),
    ),
  // The barrel's profile runs out to 0.31 and then back to 0.26 at the axis, which makes a hollow
  // mouth. Its axis lies at y 0.05. `weaponsOf` repeats these measures for `firePoint`, so a
  // longer or higher barrel needs a new mark there.
  gun: (make, look) =>
    merge(
      place(box({ size: [0.036, 0.1, 0.05], bevel: 0.012, colour: make.shaft }), {
        at: [0, -0.06, -0.005],
        turn: [-20, 0, 0],
      }),
      place(box({ size: [0.046, 0.056, 0.15], bevel: 0.014, colour: make.shaft }), { at: [0, 0.02, 0.05] }),
      lying(
        lathe({
          profile: [
            [0, 0.1],
            [0.026, 0.1],
            [0.026, 0.24],
            [0.05 + look * 0.008, 0.31],
            [0.034, 0.31],
            [0, 0.26],
          ],
          sides: 8,
          colour: make.blade,
        }),
        [0, 0.05, 0],
      ),
      lying(
        lathe({
          profile: [
            [0.036, 0.14],
            [0.036, 0.17],
          ],
          sides: 8,
          colour: make.trim,
        }),
        [0, 0.05, 0],
      ),
    ),
  // The bow has one radius for each of its five path points. The string is a V whose middle is
  // drawn back from z 0.155 to 0.08.
  crossbow: (make, look) =>
    merge(
      place(box({ size: [0.034, 0.034, 0.32], bevel: 0.01, colour: make.shaft }), { at: [0, 0.01, 0.09] }),
      place(box({ size: [0.03, 0.08, 0.036], bevel: 0.01, colour: make.shaft }), { at: [0, -0.06, 0] }),
      tube({
        path: [
          [-0.17 - look * 0.02, 0.03, 0.15],
          [-0.09, 0.03, 0.22],
          [0, 0.03, 0.245],
          [0.09, 0.03, 0.22],
          [0.17 + look * 0.02, 0.03, 0.15],
        ],
        radius: [0.01, 0.018, 0.022, 0.018, 0.01],
        sides: 5,
        colour: make.trim,
      }),
      tube({
        path: triples(-0.16, 0.03, 0.155, 0, 0.045, 0.08, 0.16, 0.03, 0.155),
        radius: 0.006,
        sides: 3,
        colour: palette.Cream,
      }),
    ),
  /** For the hand that draws: a copy of it flies with each shot. */
  bolt: (make, look) =>
    merge(
      place(box({ size: [0.014, 0.014, 0.3], bevel: 0, colour: make.shaft }), { at: [0, 0, 0.06] }),
      place(lathe({ profile: pairs(0.026, 0, 0, 0.08), sides: 4, colour: make.blade }), {
        at: [0, 0, 0.2],
        turn: [90, 0, 0],
      }),
      ...[0, 120, 240].map((turn) =>
        place(
          place(box({ size: [0.006, 0.036, 0.08], bevel: 0, colour: make.trim }), { at: [0, 0.024, -0.06] }),
          {
            turn: [0, 0, turn + look * 20],
          },
        ),
      ),
    ),
  // Looks 0 to 2 get one, two or three prongs. Each is drawn bending to +x; the 90 degrees bring
  // the first one to the upper side. They start at 0.32, inside the shaft that ends at 0.34.
  staff: (make, look) =>
    merge(
      grip(make, -0.3, 0.34, 0.017),
      ...[0, 1, 2].slice(0, look + 1).map((i) =>
        place(
          tube({
            path: triples(0, 0, 0.32, 0.06, 0, 0.37, 0.045, 0, 0.44),
            radius: [0.014, 0.014, 0.007],
            sides: 4,
            colour: make.trim,
          }),
          { turn: [0, 0, 90 + i * 120] },
        ),
      ),
      place(
        blob({
          size: [0.085, 0.085, 0.13],
          detail: 0,
          colour: look === 0 ? palette.Sky : look === 1 ? palette.Water : palette.Rose,
        }),
        { at: [0, 0, 0.43] },
      ),
    ),
  // Cover, pages, clasp and emblem thicken by the same 0.008 a look. That keeps the clasp 0.012
  // and the emblem 0.014 thicker than the cover, so they don't sink into it.
  book: (make, look) =>
    merge(
      place(
        box({
          size: [0.05 + look * 0.008, 0.2, 0.16],
          bevel: 0.012,
          colour: look === 0 ? palette.Brick : look === 1 ? palette.Water : palette.Plum,
        }),
        { at: [0, -0.08, 0.06] },
      ),
      place(box({ size: [0.035 + look * 0.008, 0.18, 0.15], bevel: 0, colour: palette.Cream }), {
        at: [0, -0.07, 0.072],
      }),
      place(box({ size: [0.062 + look * 0.008, 0.035, 0.05], bevel: 0.006, colour: make.trim }), {
        at: [0, 0.002, 0.125],
      }),
      place(
        slab({
          outline: pairs(-0.03, 0, 0.03, 0, 0, 0.05),
          depth: 0.064 + look * 0.008,
          colour: make.trim,
        }),
        { at: [0, -0.01, 0.06], turn: [0, 90, 0] },
      ),
    ),
  // An outer arc of nine points, then an inner one walked backwards, so that the outline closes
  // into a band without crossing itself. Angle 0 points at the grip; the outer arc runs from 0.5
  // to 5.78 radians, which leaves the opening on that side.
  scepter: (make, look) =>
    merge(
      grip(make, -0.1, 0.18, 0.016),
      edgewise(
        slab({
          outline: Array.from(
            { length: 9 },
            (_, i) => [Math.sin(0.5 + i * 0.66) * 0.075, 0.25 - Math.cos(0.5 + i * 0.66) * 0.075] as const,
          ).concat(
            Array.from(
              { length: 7 },
              (_, i) => [Math.sin(5 - i * 0.66) * 0.045, 0.262 - Math.cos(5 - i * 0.66) * 0.045] as const,
            ),
          ),
          depth: 0.03,
          colour: make.trim,
        }),
      ),
      place(
        blob({
          size: [0.05, 0.05, 0.05],
          detail: 0,
          colour: look === 0 ? palette.Rose : look === 1 ? palette.Sky : palette.Brick,
        }),
        { at: [0, 0, 0.26] },
      ),
    ),
  // Both far points move by the same 0.02 a look, so the blade grows longer while the slant of its
  // tip stays.
  dagger: (make, look) =>
    merge(
      grip(make, -0.045, 0.045, 0.016),
      place(box({ size: [0.03, 0.09, 0.022], bevel: 0.008, colour: make.trim }), { at: [0, -0.045, 0.052] }),
      edgewise(
        slab({
          outline: [
            [-0.022, 0.06],
            [0.022, 0.06],
            [0.034, 0.2 + look * 0.02],
            [0.008, 0.3 + look * 0.02],
          ],
          depth: 0.02,
          bevel: 0.007,
          colour: make.blade,
        }),
      ),
    ),
  // The feathers are counted from their middle, (1 + look) / 2. With look 1 the three stand at y
  // -0.045, 0 and 0.045, turned by 108, 90 and 72 degrees, and so spread like a fan. Each eye is
  // one blob 0.06 long across a head 0.05 deep.
  totem: (make, look) =>
    merge(
      grip(make, -0.16, 0.16, 0.018),
      edgewise(
        slab({
          outline: pairs(-0.05, 0.16, 0.05, 0.16, 0.085, 0.27, 0.07, 0.38, -0.07, 0.38, -0.085, 0.27),
          depth: 0.05,
          bevel: 0.014,
          colour: make.trim,
        }),
      ),
      ...[-1, 1].map((side) =>
        place(blob({ size: [0.06, 0.034, 0.034], detail: 0, colour: palette.Cream }), {
          at: [0, side * 0.034, 0.3],
        }),
      ),
      ...Array.from({ length: 2 + look }, (_, i) =>
        place(
          slab({
            outline: pairs(-0.018, 0, 0.018, 0, 0, 0.11),
            depth: 0.016,
            colour: i % 2 ? palette.Water : palette.Honey,
          }),
          { at: [0, (i - (1 + look) / 2) * 0.045, 0.37], turn: [90 - (i - (1 + look) / 2) * 18, 0, 0] },
        ),
      ),
    ),
  // The outline is concave: it dips from 0.37 to 0.3 between the jaws. A look widens just the two
  // points at 0.28, so the jaws keep their opening.
  wrench: (make, look) =>
    merge(
      grip(make, -0.07, 0.2, 0.022),
      edgewise(
        slab({
          outline: [
            [-0.03, 0.2],
            [0.03, 0.2],
            [0.075 + look * 0.008, 0.28],
            [0.07, 0.37],
            [0.03, 0.37],
            [0.028, 0.3],
            [-0.028, 0.3],
            [-0.03, 0.37],
            [-0.07, 0.37],
            [-0.075 - look * 0.008, 0.28],
          ],
          depth: 0.045,
          colour: make.blade,
        }),
      ),
    ),
  // The row of spikes stays centred for any number: one at 0 for look 0, and -0.058, 0 and 0.058
  // for look 2.
  fist: (make, look) =>
    merge(
      blob({ size: [0.14, 0.14, 0.15], detail: 1, colour: make.trim }),
      ...Array.from({ length: look + 1 }, (_, i) =>
        lying(
          lathe({
            profile: pairs(0.028, 0, 0.018, 0.03, 0, 0.034),
            sides: 6,
            colour: make.blade,
          }),
          [0, (i - look / 2) * 0.058, 0.06],
        ),
      ),
    ),
  // Mirroring x reverses the way round the outline, and `reverse` restores it, so both halves face
  // outward alike. The ring from 0.25 to 0.36 covers the joint at 0.27 to 0.33.
  axe: (make, look) =>
    merge(
      grip(make, -0.16, 0.4, 0.021),
      ...(look === 0 ? [1] : [1, -1]).map((side) =>
        edgewise(
          slab({
            outline: side > 0 ? axeHead : axeHead.map(([x, y]) => [-x, y] as const).reverse(),
            depth: 0.045,
            bevel: 0.01,
            colour: make.blade,
          }),
        ),
      ),
      lying(
        lathe({
          profile: [
            [0.034, 0.25],
            [0.034, 0.36],
          ],
          sides: 6,
          colour: make.trim,
        }),
      ),
    ),
  // Side tines stand 0.06 off the shaft, so they come together with the 0.15 wide bar that joins
  // them to it.
  lance: (make, look) =>
    merge(
      grip(make, -0.3, 0.34, 0.019),
      ...(look === 0 ? [0] : [-1, 0, 1]).map((tine) =>
        lying(
          lathe({
            profile: [
              [0.026, 0],
              [0.03, 0.02],
              [0, tine === 0 ? 0.17 : 0.12],
            ],
            sides: 5,
            colour: make.blade,
          }),
          [0, tine * 0.06, 0.34],
        ),
      ),
      ...(look === 0
        ? []
        : [
            place(box({ size: [0.03, 0.15, 0.03], bevel: 0.008, colour: make.trim }), {
              at: [0, -0.075, 0.33],
            }),
          ]),
    ),
  shield: (make, look) => {
    // The point at y -0.2 hangs down. The origin lies inside the outline, so scaling the points
    // draws them in from every side.
    const outline = [
      [0, -0.2],
      [0.13, -0.08],
      [0.15, 0.1],
      [0, 0.16],
      [-0.15, 0.1],
      [-0.13, -0.08],
    ] as const;
    // The panel shares the rim's place and turn and is 0.012 deeper; with less depth than the rim
    // it would vanish inside it.
    const inner = outline.map(([x, y]) => [x * 0.78, y * 0.78] as const);
    // The three parts need the same turn of 62 degrees. The boss sits 0.022 in x and 0.012 in z
    // from the others, which is 0.025 along the direction the turned face looks.
    return merge(
      place(slab({ outline, depth: 0.04, bevel: 0.012, colour: make.trim }), {
        at: [0.05, 0, 0.04],
        turn: [0, 62, 0],
      }),
      place(
        slab({
          outline: inner,
          depth: 0.052,
          bevel: 0.01,
          colour: look === 0 ? palette.Brick : look === 1 ? palette.Water : palette.Night,
        }),
        { at: [0.05, 0, 0.04], turn: [0, 62, 0] },
      ),
      place(blob({ size: [0.07, 0.07, 0.05], detail: 0, colour: palette.Honey }), {
        at: [0.072, 0, 0.052],
        turn: [0, 62, 0],
      }),
    );
  },
};

/** What each race fights with: the hand's weapon, and what the other hand gets with the third look. */
const arms: Record<string, readonly [right: string, left: string]> = {
  rab: ["gun", "gun"],
  wlf: ["sword", "sword"],
  cat: ["dagger", "dagger"],
  mnk: ["totem", "totem"],
  pgn: ["staff", "scepter"],
  shp: ["book", "staff"],
  mol: ["gun", "wrench"],
  chm: ["bolt", "crossbow"],
  bat: ["scepter", "book"],
  pnd: ["fist", "fist"],
  bsn: ["axe", "axe"],
  whl: ["lance", "shield"],
};

/** Gloves come in pairs, the knight never goes without the shield, nor a bolt without its crossbow. */
const inseparable = ["fist", "shield", "crossbow"];

export interface Part {
  /**
   * Name without an ending, such as `gun3` or `gun3_l`.
   */
  file: string;
  /**
   * Already scaled and in the frame of the weapon node; it must not be scaled again.
   */
  mesh: Mesh;
  /** An empty node in the same frame, such as a gun's muzzle. */
  mark?: { name: string; at: Vec3 };
}

/** From the hand's own directions into the frame of its weapon node, which is turned half round about x. */
const toMount = (mesh: Mesh, scale: number): Mesh => place(mesh, { turn: [180, 0, 0], scale });

/** The weapons of a race by look (0 to 2); the last comes in two parts. `scale` is the body's size in metres. */
export function weaponsOf(code: string, scale: number): readonly (readonly Part[])[] {
  // An unknown code gets swords instead of an error.
  const [right, left] = arms[code] ?? ["sword", "sword"];
  return makes.map((make, look) => {
    // The test looks at the left name. So `rab` gets one gun for looks 0 and 1 and two for look 2,
    // while `whl` has its shield from the start.
    const names = look === 2 || inseparable.includes(left) ? [right, left] : [right];
    return names.map((kind, hand): Part => {
      // Weapons are drawn for a body of height 1. The mark below needs this factor too, since it
      // doesn't pass through `toMount`.
      const size = make.size * scale * 1.12;
      // `kinds` is keyed by plain strings, so the compiler won't notice a misspelt name in `arms`;
      // it ends here as a merge of nothing.
      const drawn = kinds[kind]?.(make, look) ?? merge();
      // The suffix keeps two equal weapons of one look apart. `paintLight` comes before the half
      // turn, while +y is still the upper side.
      const part: Part = {
        file: `${kind}${look + 1}${hand === 0 ? "" : "_l"}`,
        mesh: toMount(paintLight(drawn), size),
      };
      // The muzzle is drawn at y 0.05, z 0.32, just before the barrel's end at 0.31. The half turn
      // about x flips both signs, which is written out here by hand.
      return kind === "gun"
        ? { ...part, mark: { name: "firePoint", at: [0, -0.05 * size, -0.32 * size] } }
        : part;
    });
  });
}
