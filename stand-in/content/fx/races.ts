// Effects of the races that a rule of the game measures, aims or looks into: sizes, marked fronts, inner names.
import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, tube } from "../kit/shapes";
import { bud } from "../maps/plants";
import {
  bright,
  type Control,
  cards,
  type Effect,
  type Effects,
  fountain,
  light,
  type Part,
  ribbon,
  rim,
  sparks,
} from "./parts";
import { ghostly, ghostMaterial, iced, spike } from "./status-parts";
import { hues } from "./templates";

/**
 * A race that is missing from hues gets Cream instead of failing, so a misspelt race name shows
 * only as a pale effect. The argument is a plain string, and the compiler does not catch it.
 */
const hueOf = (race: string) => hues[race] ?? palette.Cream;

/** An arrow along z whose head looks to -z; its left feather is red. */
const arrow = (): Mesh =>
  merge(
    place(box({ size: [0.045, 0.9, 0.045], colour: palette.Bark, bevel: 0 }), {
      at: [0, 0, 0.45],
      turn: [-90, 0, 0],
    }),
    place(
      lathe({
        profile: [
          [0.07, 0],
          [0, 0.2],
        ],
        colour: palette.Stone,
        sides: 4,
      }),
      { at: [0, 0.022, -0.44], turn: [-90, 0, 0] },
    ),
    place(box({ size: [0.12, 0.02, 0.2], colour: palette.Brick, bevel: 0 }), { at: [-0.07, 0.015, 0.36] }),
    place(box({ size: [0.12, 0.02, 0.2], colour: palette.Snow, bevel: 0 }), { at: [0.07, 0.015, 0.36] }),
  );

/** A copy of the caster's own weapon flies: the effect itself brings only the wake. */
const handItem = (race: string, script: string, life = 1): Effect => ({
  control: { life, afterLife: 0.3 },
  tree: {
    name: "item",
    c: { ProjectileControl: { velocity: [0, 0, 18], life } },
    // The page turns the copy, which then points to the side.
    k: [
      { name: "held", turn: [0, -90, 0], c: { scripts: [script] } },
      { ...ribbon(hueOf(race), 0.2), at: [0, 0, 0.3] },
    ],
  },
});

/**
 * One object, not a copy, shared by the ghosts, the kettle, the camp fires, the ice block, the orb
 * and others. A change made to it through one effect would reach all of them; to vary a field for
 * one effect, spread it into a new object.
 */
const waits: Control = { life: 600, afterLife: 1 };

/** A ghost in armour: a figure of stiff parts, each moved by a joint of its own. */
function ghost(
  name: string,
  clips: readonly string[],
  colour: readonly [number, number, number],
  sword: boolean,
): Effect {
  // Everything that leans with the trunk goes into this one mesh, because it is bound to that
  // joint alone. The arm at x = 0.42 is left out: it is a mesh of its own further down, so that it
  // can swing. The places are measured from the figure's feet, not from a joint.
  const body = merge(
    lathe({
      profile: [
        [0.26, 0.04],
        [0.42, 0.2],
        [0.27, 0.85],
        [0.34, 1.2],
        [0.12, 1.38],
        [0, 1.4],
      ],
      colour: mix(colour, palette.Night, 0.2),
      sides: 8,
    }),
    ...[-1, 1].map((side) =>
      place(blob({ size: [0.34, 0.26, 0.34], colour: mix(colour, palette.Honey, 0.35), detail: 1 }), {
        at: [0.38 * side, 1.24, 0],
      }),
    ),
    place(blob({ size: [0.44, 0.46, 0.44], colour, detail: 1 }), { at: [0, 1.62, 0] }),
    place(box({ size: [0.26, 0.05, 0.04], colour: palette.Night, bevel: 0 }), { at: [0, 1.64, -0.2] }),
    // A plume that falls back over the helmet, and the arm that carries nothing.
    ...[0, 28, 56].map((lean) => place(spike(palette.Brick, 0.4, 0.07, lean), { at: [0, 1.8, 0.04] })),
    place(box({ size: [0.15, 0.5, 0.17], colour, bevel: 0.03 }), { at: [-0.42, 0.72, 0] }),
  );
  // The origin is the grip: the guard lies at 0 and the blade runs from 0.1 up to 1.2, so the
  // sword turns about the hand when its node is turned. Its turn of -70 lays it ahead with the
  // point 20 degrees above level. It reaches the tree only when sword is true.
  const blade = merge(
    place(box({ size: [0.08, 1.1, 0.03], colour: palette.Snow, bevel: 0, taper: [0.3, 1] }), {
      at: [0, 0.1, 0],
    }),
    place(box({ size: [0.34, 0.06, 0.08], colour: palette.Honey, bevel: 0 }), {}),
  );
  // Each row is one key: the second, the arm's and the trunk's turn in degrees about x, and the
  // trunk's height. Seconds must rise from row to row. root and walk end on the row they began
  // with, so they can repeat without a jump; cast holds its pose by giving the same row at 0.3 and
  // 0.8. ko and unsummon end away from rest, fallen over or sunk by 1.9.
  const shapes: Readonly<
    Record<string, readonly (readonly [seconds: number, arm: number, lean: number, up: number])[]>
  > = {
    root: [
      [0, 0, 0, 0],
      [1, 4, 1, 0.05],
      [2, 0, 0, 0],
    ],
    walk: [
      [0, 10, 6, 0],
      [0.4, -10, 6, 0.06],
      [0.8, 10, 6, 0],
    ],
    cast: [
      [0, 0, 0, 0],
      [0.3, -150, -6, 0.1],
      [0.8, -150, -6, 0.1],
      [1.1, 0, 0, 0],
    ],
    nAttack: [
      [0, 0, 0, 0],
      [0.2, -120, -10, 0],
      [0.35, 60, 14, 0],
      [0.8, 0, 0, 0],
    ],
    ko: [
      [0, 0, 0, 0],
      [0.5, 20, -70, -0.2],
      [1, 20, -80, -0.3],
    ],
    unsummon: [
      [0, 0, 0, 0],
      [0.8, 0, 0, -1.9],
    ],
  };
  // A turn about x as a quaternion in the order x, y, z, w. It holds half the angle, which is why
  // the division is by 360 and not 180. For example, 0 gives [0, 0, 0, 1], and -150 gives about
  // [-0.966, 0, 0, 0.259].
  const about = (degrees: number) => [
    Math.sin((degrees * Math.PI) / 360),
    0,
    0,
    Math.cos((degrees * Math.PI) / 360),
  ];
  // The tree below calls its node only "trunk", while joints and tracks ask for it with the
  // effect's name in front, as in guardian_trunk. If the node is renamed, this must follow, and
  // the name passed in must stay the key under which raceSpecials keeps the ghost.
  const trunk = `${name}_trunk`;
  // This node hangs under the trunk, so it takes over the trunk's lean and height and adds its own
  // turn.
  const arm = `${name}_arm`;
  // The two joints carry no mesh themselves. Body and sleeve stand beside them in the tree and
  // follow through their joints lists, so both are placed in the figure's measures. Sword and
  // shield are real children of the arm and are placed from the shoulder: the sword's -0.4 under
  // 1.15 puts the grip at 0.75, near the sleeve's lower end at 0.72. The names come after the
  // spread of ghostly, so that they win over any name it brings.
  return {
    control: waits,
    tree: {
      name: "figure",
      k: [
        {
          name: "trunk",
          k: [
            {
              name: "arm",
              at: [0.42, 1.15, 0],
              k: sword
                ? [{ name: "sword", exact: true, at: [0, -0.4, -0.12], turn: [-70, 0, 0], mesh: blade }]
                : [
                    {
                      name: "shield",
                      at: [0, -0.35, -0.14],
                      mesh: place(
                        lathe({
                          profile: [
                            [0.34, 0],
                            [0, 0.08],
                          ],
                          colour: palette.Honey,
                          sides: 8,
                        }),
                        { turn: [-90, 0, 0] },
                      ),
                    },
                  ],
            },
          ],
        },
        { ...ghostly(body), name: "body", joints: [trunk] },
        {
          ...ghostly(place(box({ size: [0.17, 0.5, 0.17], colour, bevel: 0.03 }), { at: [0.42, 0.72, 0] })),
          name: "sleeve",
          joints: [arm],
        },
      ],
    },
    clips: clips.map((clip) => {
      // A clip name that shapes does not know gives no rows, and so a clip whose tracks are empty,
      // not an error.
      const keys = shapes[clip] ?? [];
      // All three tracks share these times, so each must bring one value per row: four numbers for
      // a rotation, three for a translation. nAttack has 4 rows, hence 16 and 12 numbers.
      const times = keys.map(([seconds]) => seconds);
      // Lean and height go to the trunk, the arm's turn to the arm. As both turn about x and the
      // arm is the trunk's child, the angles add up: in cast, -6 and -150 make -156 for the sword
      // arm.
      return {
        name: `${name}|${clip}`,
        tracks: [
          { node: trunk, path: "rotation", times, values: keys.flatMap(([, , lean]) => about(lean)) },
          { node: trunk, path: "translation", times, values: keys.flatMap(([, , , up]) => [0, up, 0]) },
          { node: arm, path: "rotation", times, values: keys.flatMap(([, turn]) => about(turn)) },
        ],
      };
    }),
  };
}

/**
 * The bud stands at height 1, which is the box's own height, so the two must change together. The
 * mesh comes back plain; iceBlock passes it through iced and gives it ghostMaterial.
 */
const crystal = (): Mesh =>
  merge(
    // As wide as the distance at which these walls stand beside each other.
    box({
      size: [1.2, 1, 1.1],
      colour: mix(palette.Sky, palette.Snow, 0.4),
      bevel: 0.16,
      taper: [0.86, 0.86],
    }),
    place(bud([0.3, 0.5, 0.3], palette.Snow), { at: [0.2, 1, 0.1] }),
  );

/** The carnival's kettle, low enough to look over: its lid opens and lets the fire out. */
function carnival(): Effect {
  // The node "roof" with the effect's name in front, as the tracks ask for it. It must change
  // along with that node's name and with the key flameCarnival in raceSpecials.
  const roof = "flameCarnival_roof";
  // The roof node sits at the kettle's back rim, z = 0.24, and its mesh is moved by -0.24, so the
  // lid lies over the middle but turns about its back like a hinge. The open pose [0.64, 0, 0,
  // 0.768] is about 80 degrees round x, which lifts the front edge. close starts from the very
  // values where open ends; change both together. The fountain loops all the time and is not tied
  // to either clip.
  return {
    control: waits,
    tree: {
      name: "trap",
      k: [
        {
          name: "kettle",
          mesh: paintLight(
            merge(
              lathe({
                profile: [
                  [0.28, 0.12],
                  [0.42, 0.3],
                  [0.34, 0.56],
                  [0.24, 0.62],
                ],
                colour: palette.Brick,
                sides: 12,
              }),
              tube({
                path: [
                  [0, 0.32, -0.3],
                  [0, 0.42, -0.55],
                  [0, 0.66, -0.66],
                ],
                radius: [0.12, 0.08, 0.05],
                colour: palette.Honey,
              }),
              ...[-1, 1].map((side) =>
                place(box({ size: [0.08, 0.24, 0.5], colour: palette.Bark, bevel: 0 }), {
                  at: [0.24 * side, 0, 0],
                }),
              ),
            ),
            { shade: 0.4 },
          ),
        },
        {
          name: "roof",
          at: [0, 0.6, 0.24],
          mesh: merge(
            place(
              lathe({
                profile: [
                  [0, 0],
                  [0.27, 0],
                  [0.2, 0.08],
                  [0, 0.1],
                ],
                colour: palette.Honey,
                sides: 12,
              }),
              { at: [0, 0, -0.24] },
            ),
            place(box({ size: [0.08, 0.08, 0.08], colour: palette.Bark, bevel: 0 }), { at: [0, 0.1, -0.24] }),
          ),
        },
        { ...fountain(hueOf("mol"), { loop: true, rate: 14, burst: 0, size: 0.3 }), at: [0, 0.6, 0] },
      ],
    },
    clips: [
      {
        name: "flameCarnival|open",
        tracks: [{ node: roof, path: "rotation", times: [0, 0.5], values: [0, 0, 0, 1, 0.64, 0, 0, 0.768] }],
      },
      {
        name: "flameCarnival|close",
        tracks: [{ node: roof, path: "rotation", times: [0, 0.4], values: [0.64, 0, 0, 0.768, 0, 0, 0, 1] }],
      },
    ],
  };
}

/**
 * The radius grows from 0.4 of wide to wide: 0.64 to 1.6 by default, 1.04 to 2.6 for skySlasher.
 * The band's own width goes from 0.5 to 0.1 whatever wide is. The five colours are white and
 * change only in alpha, in from 0 and out to 0 again, so the race's hue comes from the material.
 * Its Life of 0.35 fits within the shortest control that uses it, 0.5.
 */
const slash = (race: string, wide = 1.6): Part => ({
  name: "slash",
  at: [0, 1, -0.5],
  m: light("band", hueOf(race)),
  c: {
    RingEmitter: {
      Delay: 0,
      Life: 0.35,
      Emission: 1,
      EmissionPeriod: 0.1,
      repeatForever: false,
      ringTri: 20,
      localVelocity: [0, 0, 1.2],
      rndVelocity: [0, 0, 0],
      rndRadius: 0,
      rndHeight: 0,
      startRadius: wide * 0.4,
      endRadius: wide,
      startWidth: 0.5,
      endWidth: 0.1,
      startHeight: 0,
      endHeight: 0,
      uvTile: 1,
      uvRotation: 0,
      Color1: [1, 1, 1, 0],
      Color2: [1, 1, 1, 1],
      Color3: [1, 1, 1, 0.8],
      Color4: [1, 1, 1, 0.4],
      Color5: [1, 1, 1, 0],
    },
  },
});

/** Logs with flames that lean together, and the light that they throw on the ground. */
function campFire(size: number): Effect {
  // Five logs in a circle. Their number stands in three places that must agree: the 5 in the
  // angle, the 72 degrees in the turn, and the list of indices that is mapped over this function.
  const log = (i: number) => {
    // In radians, for sine and cosine; the turn below gives the same angle in degrees. Log 1 gets
    // 1.257, which is 72 degrees, and stands at about x = 0.40, z = 0.13.
    const around = (i * 2 * Math.PI) / 5;
    // The foot stands 0.42 from the middle and the lean of -52 tips the top inwards. Log 0, 0.62
    // long, reaches 0.49 in and 0.38 up, so it ends just past the middle, where the logs cross.
    return place(box({ size: [0.12, 0.62, 0.12], colour: palette.Bark, bevel: 0 }), {
      at: [Math.sin(around) * 0.42, 0, Math.cos(around) * 0.42],
      turn: [-52, i * 72, 0],
    });
  };
  // Used twice: wide and fast for the outer flames, then narrower and slower for the heart, which
  // therefore stays low inside them. Sizes run from wide to 1.3 times wide, so 0.6 to 0.78 and
  // 0.36 to 0.47.
  const flames = (colour: Colour, rate: number, wide: number, high: number) =>
    sparks(colour, {
      tex: "smoke",
      covers: true,
      rate: [rate, rate],
      energy: [0.4, 0.8],
      size: [wide, wide * 1.3],
      box: [0.16, 0.05, 0.16],
      speed: [0, high, 0],
      grow: -1.3,
      life: 0,
      at: [0, 0.25, 0],
    });
  // Turn and scale sit on the root, so the parts below are laid out as if the fire stood upright
  // at size 1. At 1.3 the logs' circle of 0.42 becomes 0.55. The last part has no box and no
  // speed: it stays flat at 0.04 as the glow on the ground, and repeats every 1.2.
  return {
    control: waits,
    tree: {
      name: "fire",
      // The field that shows it lays it on its back.
      turn: [-90, 0, 0],
      scale: size,
      k: [
        { name: "logs", mesh: merge(...[0, 1, 2, 3, 4].map(log)) },
        flames(mix(palette.Apricot, palette.Brick, 0.3), 40, 0.6, 2.4),
        { ...flames(bright(palette.Honey), 30, 0.36, 1.6), name: "heart" },
        // They fly higher than the back of whoever stands before it.
        sparks(bright(palette.Honey), {
          tex: "spark",
          rate: [12, 14],
          energy: [1, 1.5],
          size: [0.15, 0.3],
          box: [0.35, 0.1, 0.35],
          speed: [0, 2.2, 0],
          life: 0,
          at: [0, 0.5, 0],
        }),
        cards(palette.Apricot, {
          tex: "smoke",
          covers: true,
          strength: 0.3,
          mode: 1,
          number: 3,
          time: 1.2,
          life: 1.2,
          size: [3, 3.4],
          box: [0, 0, 0],
          speed: 0,
          repeat: true,
          at: [0, 0.04, 0],
        }),
      ],
    },
  };
}

/**
 * By race, then by the effect's inner name. The table is built once, when the module loads, so the
 * arrow functions it calls must be declared above it. A race with nothing special, like shp, keeps
 * an empty entry, so looking it up still gives an object. Each ghost lists only the clips it
 * needs: the guardian has no unsummon, the knights no walk, cast or ko.
 */
export const raceSpecials: Readonly<Record<string, Effects>> = {
  rab: {
    sniperCamera: {
      control: waits,
      tree: { name: "lens", k: [sparks(hueOf("rab"), { rate: [2, 3], life: 0 })] },
    },
  },
  wlf: {
    nAttack: { control: { life: 0.5, afterLife: 0.2 }, tree: { name: "cut", k: [slash("wlf")] } },
    skySlasher: { control: { life: 0.7, afterLife: 0.3 }, tree: { name: "cut", k: [slash("wlf", 2.6)] } },
  },
  pgn: {
    iceBlock: {
      control: waits,
      tree: { name: "ice", k: [{ name: "block", mesh: iced(crystal()), material: ghostMaterial }] },
    },
    arcticEmperor: {
      control: { life: 2, afterLife: 0.4 },
      tree: {
        name: "emperor",
        k: [
          {
            name: "veil",
            at: [0, 1.4, 0],
            mesh: blob({ size: [2.8, 2.8, 2.8], colour: palette.Sky, detail: 4 }),
            material: {
              name: "Veil",
              alpha: "BLEND",
              doubleSided: true,
              extras: { shader: "Particle Add", tint: [0.24, 0.34, 0.42, 0.3] },
            },
            c: { Penguin_arcticEmperor: { FadeEaseIn: 0.5, FadeMiddle: 0.8, FadeEaseOut: 0.7 } },
          },
          rim(palette.Snow, 2.9, 1.4, 2),
          cards(palette.Snow, {
            tex: "flake",
            covers: true,
            number: 24,
            time: 1.4,
            life: 1.2,
            size: [0.3, 0.15],
            box: [1.2, 1, 1.2],
            at: [0, 1, 0],
          }),
        ],
      },
    },
  },
  shp: {},
  mol: { flameCarnival: carnival() },
  chm: {
    nAttack: handItem("chm", "Chameleon_nAttack"),
    clearArrow: {
      control: { life: 1, afterLife: 0.2 },
      tree: {
        name: "clearArrow",
        exact: true,
        c: { ProjectileControl: { velocity: [0, 0, 22], life: 1 }, scripts: ["Chameleon_nAttack"] },
        k: [{ name: "arrow", exact: true }],
      },
    },
    needlePrison: { control: waits, tree: { name: "prison", c: { scripts: ["Chameleon_needlePrison"] } } },
    needlePrison_arrow: { control: waits, tree: { name: "needle", k: [{ name: "shaft", mesh: arrow() }] } },
    campFire1: campFire(1),
    campFire2: campFire(1.3),
  },
  bat: {
    guardian: ghost(
      "guardian",
      ["root", "walk", "cast", "nAttack", "ko"],
      mix(palette.Plum, palette.Sky, 0.45),
      true,
    ),
    mirageOrb: {
      control: waits,
      tree: {
        name: "orb",
        k: [
          {
            name: "shell",
            at: [0, 1, 0],
            mesh: blob({ size: [2, 2, 2], colour: palette.Plum, detail: 4 }),
            material: {
              name: "Orb",
              alpha: "BLEND",
              extras: { shader: "Particle Add", tint: [0.2, 0.1, 0.26, 0.2] },
            },
          },
          rim(hueOf("bat"), 2.15, 1, 2, true),
          sparks(hueOf("bat"), { life: 0, box: [0.8, 0.8, 0.8], at: [0, 1, 0] }),
        ],
      },
    },
  },
  whl: {
    kingdomKnight1: ghost(
      "kingdomKnight1",
      ["root", "nAttack", "unsummon"],
      mix(palette.Sky, palette.Snow, 0.4),
      false,
    ),
    kingdomKnight2: ghost(
      "kingdomKnight2",
      ["root", "nAttack", "unsummon"],
      mix(palette.Sky, palette.Water, 0.5),
      false,
    ),
  },
};
