// Items and pets: each effect has one main part, so that every kind of part can be tried by using a thing.

import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab } from "../kit/shapes";
import { bud } from "../maps/plants";
import { pairs } from "../maps/points";
import {
  alphaTimer,
  bright,
  cards,
  type Effect,
  type Effects,
  fade,
  fountain,
  light,
  type Part,
  ribbon,
  ring,
  sparks,
  spiral,
  streaks,
} from "./parts";
import { debris, dust, effect, following, pillar, wave } from "./strokes";
import { burst, field, groundRing, projectile, puff } from "./templates";

/**
 * Wraps a single part in a root node named "use" and gives it a lifetime. The fields of more are
 * spread last, so they win over both life and afterLife. A part that runs longer than 1.2 needs
 * its own life here, as the raffle emblem does with 2.6.
 */
const one = (part: Part, life = 1.2, more: object = {}): Effect => ({
  control: { life, afterLife: 1, ...more },
  tree: { name: "use", k: [part] },
});

/**
 * Also colours the streaks of heal1, so a change here reaches beyond the numbered items.
 */
const hp = bright(palette.Rose);
const mp = bright(palette.Sky);
const sp = bright(palette.Honey);
/**
 * The order sets the item numbers: index 0 becomes usePotion1, useSalve1, useTonic1 and
 * useElixir1, all in Rose. Reordering recolours four families at once, and a fourth entry would
 * add a fourth item to each of them.
 */
const pools = [hp, mp, sp];

/**
 * The fireworks pair entry i with entry i + 2: firework1 gets Brick and Honey, firework2 Sky and
 * Leaf, firework3 Honey and Rose, firework4 Leaf and Water. The remainder by 6 there must follow
 * the length of this list.
 */
const colours = [
  palette.Brick,
  palette.Sky,
  palette.Honey,
  palette.Leaf,
  palette.Rose,
  palette.Water,
] as const;

/** A rocket goes up for 0.9 s and opens into a flower of sparks, low enough for its user's camera. */
const firework = (first: Colour, second: Colour, tex = "spark"): Effect => ({
  control: { life: 3, afterLife: 1.5 },
  tree: {
    name: "firework",
    k: [
      {
        name: "rocket",
        c: { ProjectileControl: { velocity: [0, 3.8, 0], life: 0.9 } },
        k: [
          {
            name: "stick",
            mesh: lathe({
              profile: [
                [0.04, -0.2],
                [0.05, 0.1],
                [0, 0.22],
              ],
              colour: first,
              sides: 5,
            }),
          },
          ribbon(bright(palette.Honey), 0.14, 0.5),
        ],
      },
      {
        ...fountain(bright(first), {
          tex,
          burst: 60,
          rate: 0,
          speed: [2.5, 4],
          life: [1, 1.7],
          size: 0.3,
          gravity: 0.25,
          shape: { type: 1, r: 0.1 },
          colours: [bright(first), bright(second)],
          at: [0, 3.4, 0],
        }),
        name: "flower",
      },
    ].map((part) =>
      part.name === "flower" && part.c
        ? { ...part, c: { ...part.c, shuriken: { ...(part.c["shuriken"] as object), delay: 0.9 } } }
        : part,
    ),
  },
});

/**
 * Builds a new mesh on each call, so the flags don't share one. The post is 0.07 thick, which is
 * why the first piece of cloth starts 0.04 from its middle.
 */
const pole = (): Mesh => place(box({ size: [0.07, 2.6, 0.07], colour: palette.Bark, bevel: 0 }), {});

/** A flag whose three pieces swing one after the other. */
function warFlag(n: number, colour: Colour): Effect {
  // The clips, their target nodes and the plays fields are all built from this prefix, and it
  // equals the key under which specialEffects stores the flag. Key and prefix have to change
  // together, or the clips would point at other names than the cloth has.
  const name = `warFlag${n}`;
  // Here k counts from 0. The outline starts at x = 0, so a piece turns about its near edge and
  // not about its middle. The share of Cream is 0, 0.08 and 0.16, which makes the cloth paler
  // towards its free end.
  const piece = (k: number) =>
    place(
      slab({
        outline: pairs("0 0, 0.45 0, 0.45 0.8, 0 0.8"),
        depth: 0.03,
        colour: mix(colour, palette.Cream, k * 0.08),
      }),
      {},
    );
  // Turns an angle about the y axis into a quaternion in the order x, y, z, w. Dividing by 360
  // instead of 180 gives the half angle that a quaternion needs: 16 degrees becomes about [0,
  // 0.139, 0, 0.990].
  const swing = (degrees: number) => [
    0,
    Math.sin((degrees * Math.PI) / 360),
    0,
    Math.cos((degrees * Math.PI) / 360),
  ];
  // Five keys, so every track needs five quaternions, which is twenty numbers. The first and the
  // last pose are equal, so the swing can start again without a jump.
  const times = [0, 0.4, 0.8, 1.2, 1.6];
  // Here k counts from 1, unlike in piece. The k * 4 is a standing bend: piece 1 goes through 4,
  // 20, 4, -12, 4 degrees and piece 3 through 12, 28, 12, -4, 12. As the pieces are nested, their
  // angles add up, so the free end turns from 4 + 8 + 12 = 24 degrees at rest to 20 + 24 + 28 = 72
  // at one extreme and -24 at the other.
  const clip = (k: number) => ({
    name: `${name}_piece${k}|wave`,
    tracks: [
      {
        node: `${name}_piece${k}`,
        path: "rotation" as const,
        times,
        values: [0, 16, 0, -16, 0].flatMap((d, i) => swing(d * (i % 2 ? 1 : 0.2) + k * 4)),
      },
    ],
  });
  // The pieces are built from the free end inwards, because each holder needs its child ready. The
  // step of 0.44 is a little less than the piece's width of 0.45, so neighbours overlap by 0.01
  // and no gap shows at the joint.
  const third: Part = {
    name: "piece3",
    at: [0.44, 0, 0],
    mesh: piece(2),
    plays: `${name}_piece3|wave`,
    wrap: 2,
  };
  // Carries the third piece as its child, so whatever this one turns, the third turns too. Its
  // position is measured from the first piece, not from the pole.
  const second: Part = {
    name: "piece2",
    at: [0.44, 0, 0],
    mesh: piece(1),
    plays: `${name}_piece2|wave`,
    wrap: 2,
    k: [third],
  };
  // The only piece placed against the pole: 0.04 out just clears the pole's half width of 0.035.
  // With an outline 0.8 high, the cloth reaches from 1.7 to 2.5.
  const first: Part = {
    name: "piece1",
    at: [0.04, 1.7, 0],
    mesh: piece(0),
    plays: `${name}_piece1|wave`,
    wrap: 2,
    k: [second],
  };
  // Only the first piece is listed, since the other two hang below it in the tree. Of the puff
  // just the tree is taken, so the flag's own control with its life of 60 rules. The clip numbers
  // 1 to 3 must match the piece names.
  return {
    control: { life: 60, afterLife: 1 },
    tree: { name: "flag", k: [{ name: "pole", mesh: pole() }, first, puff(palette.Sand).tree] },
    clips: [1, 2, 3].map(clip),
  };
}

/** A flask with a glass upper half; its picture tells glass from solid by its alpha. */
export const glassMaterial = (image: Uint8Array): GlbMaterial => ({
  name: "Opaque2",
  texture: { name: "flask", image },
  alpha: "BLEND",
  extras: { shader: "Opaque2" },
});

/**
 * A flask with a sparking fuse stands for 0.9, then a blast of cards and a scorch mark follow at
 * 0.95. The covers argument is the name of the picture on the blast cards. The helper still is a
 * const declared further down, so this function must not be called while the module is still
 * loading above it; specialEffects calls it later, when that is settled.
 */
function bomb(colour: Colour, covers: string, glass: GlbMaterial): Effect {
  // Pairs of radius and height: the belly is widest at 0.24, the neck goes up at 0.08 and stays
  // open at the top. The full height of 0.5 is used again as the divisor for the texture
  // coordinates, so change both together.
  const profile = [
    [0.02, 0],
    [0.2, 0.06],
    [0.24, 0.2],
    [0.16, 0.36],
    [0.08, 0.42],
    [0.08, 0.5],
  ] as const;
  // The flask is white for all six bombs. The bomb's colour goes to the blast cards alone, and the
  // look of the flask comes from the glass material.
  const flask = lathe({ profile, colour: [1, 1, 1], sides: 8, crease: 50 });
  // Filled with one pair per vertex, in the order of the positions. The list is put into a copy of
  // the mesh below, so flask itself isn't changed.
  const uvs: number[] = [];
  // Positions are flat triples, so i + 1 is the height. The first coordinate stays at 0.5 and the
  // second runs from 1 at the foot to 0 at the rim: height 0.2 gives 0.6. The picture is thus read
  // along one upright line, and the flask above height 0.25 takes its look from the picture's
  // upper half.
  for (let i = 0; i < flask.positions.length; i += 3) uvs.push(0.5, 1 - (flask.positions[i + 1] ?? 0) / 0.5);
  // Listed in the order they are seen. The fuse has an EffectControl of its own with a life of 0.9
  // and no ImageEmitter at its top level, so the delay added below passes it by.
  const parts: readonly Part[] = [
    // The fuse part ends itself when the blast begins.
    {
      name: "fuse",
      c: { EffectControl: { life: 0.9, afterLife: 0.1, followState: false, followPosition: false } },
      k: [
        { name: "flask", mesh: { ...flask, uvs }, material: glass },
        sparks(bright(palette.Honey), {
          rate: [40, 50],
          energy: [0.15, 0.3],
          box: [0.02, 0.02, 0.02],
          speed: [0, 1.4, 0],
          life: 0,
          at: [0, 0.55, 0],
        }),
      ],
    },
    {
      ...cards(colour, {
        tex: covers,
        covers: true,
        number: 14,
        time: 0.1,
        life: 0.9,
        size: [0.4, 1.1],
        box: [0.4, 0.3, 0.4],
        speed: 1.8,
        at: [0, 0.5, 0],
      }),
      name: "blast",
    },
    {
      name: "mark",
      at: [0, 0.03, 0],
      m: { shader: "Particle MultiplyDouble", tex: "scorch" },
      c: {
        ImageEmitter: {
          ...still(1.6),
          startWidth: 1.6,
          endWidth: 1.6,
          startHeight: 1.6,
          endHeight: 1.6,
          ImageEmitterMode: 1,
          ...fade([1, 1, 1]),
        },
      },
    },
  ];
  // The delay of 0.95 leaves a gap of 0.05 after the fuse's life. The mark starts then and lies
  // for 1.6, so it is done at 2.55, within the 2.2 of life and 1 of afterLife. If the fuse gets
  // longer, the delay and the life must grow with it.
  return {
    control: { life: 2.2, afterLife: 1 },
    tree: { name: "bomb", k: parts.map((part) => delayed(part, 0.95)) },
  };
}

/** One card that lies still for a while. */
const still = (life: number) => ({
  Delay: 0,
  Life: life,
  Emission: 1,
  EmissionTime: 0,
  repeatForever: false,
  startPosition: [0, 0, 0],
  useWorldSpace: false,
  localVelocity: 0,
  rndVelocity: 0,
  rndScale: 0,
  rndRotation: 0,
  startAngle: 0,
  spreadAngle: 0,
  rndLife: 0,
  worldVelocity: [0, 0, 0],
  Rotation: 0,
});

/**
 * Sets the Delay and does not add to it: a Delay already there is replaced. Only the part itself
 * is looked at, not its children.
 */
function delayed(part: Part, seconds: number): Part {
  // A part without components, or without this emitter, gives undefined here and is handed back as
  // it came.
  const emitter = part.c?.["ImageEmitter"];
  // With zero or negative seconds the same object is returned. Otherwise the part, its components
  // and the emitter are copied, so the caller's part keeps its old Delay and other components are
  // carried over.
  return emitter && seconds > 0
    ? { ...part, c: { ...part.c, ImageEmitter: { ...(emitter as object), Delay: seconds } } }
    : part;
}

/**
 * The number picks the picture, ticket1 to ticket4. The five alphas go 0, 1, 1, 1, 0, so the
 * picture comes in and goes out softly while it grows from 0.5 to 1.1. Its Life of 2.4 must fit in
 * the 2.6 that the raffle effects allow.
 */
const emblem = (n: number): Part => ({
  name: "emblem",
  at: [0, 2, 0],
  c: {
    EmblemEmitter: {
      image: `ticket${n}`,
      Delay: 0,
      Life: 2.4,
      alpha1: 0,
      alpha2: 1,
      alpha3: 1,
      alpha4: 1,
      alpha5: 0,
      startWidth: 0.5,
      endWidth: 1.1,
      startHeight: 0.5,
      endHeight: 1.1,
    },
  },
});

/** Four cards side by side: lying, upright, in the node's plane, facing the camera. */
const fourCards = (hue: Colour): Part => ({
  name: "cards",
  at: [0, 1.1, 0],
  k: ([1, 2, 3, 0] as const).map((mode, i) => ({
    ...cards(hue, {
      tex: "cross",
      number: 3,
      time: 0.6,
      life: 0.9,
      size: [0.4, 0.12],
      box: [0.02, 0.02, 0.02],
      speed: 0.2,
      mode,
    }),
    name: `mode${mode}`,
    at: [(i - 1.5) * 0.55, 0, 0] as const,
  })),
});

/**
 * A paper shell, open below at radius 0.18 and closed on top at 0.74, with a bark-coloured band
 * round its mouth. The band has a radius of 0.19 and sits 0.02 lower, so its lower edge stands
 * clear of the paper.
 */
const lanternMesh = (colour: Colour): Mesh =>
  merge(
    lathe({
      profile: [
        [0.18, 0],
        [0.3, 0.2],
        [0.32, 0.5],
        [0.2, 0.7],
        [0, 0.74],
      ],
      colour: mix(colour, palette.Cream, 0.4),
      sides: 8,
      crease: 60,
    }),
    place(
      lathe({
        profile: [
          [0.19, 0],
          [0.19, 0.05],
        ],
        colour: palette.Bark,
        sides: 8,
      }),
      { at: [0, -0.02, 0] },
    ),
  );

/**
 * The whole lantern is moved by the velocity in its control: 0.9 upwards over a life of 14 makes
 * 12.6. The glow sits 0.3 above the paper's foot, inside the shell. Its cards live 1.5, as long as
 * a round of the emitter, so the light carries on from round to round; with no box and no speed
 * they stay in place.
 */
const skyLantern = (colour: Colour): Effect => ({
  control: { life: 14, afterLife: 1, velocity: [0.12, 0.9, 0.05] },
  tree: {
    name: "lantern",
    at: [0, 1.6, 0],
    k: [
      { name: "paper", mesh: lanternMesh(colour) },
      {
        ...cards(bright(palette.Honey), {
          tex: "glow",
          number: 3,
          time: 1.5,
          life: 1.5,
          size: [1.2, 1.2],
          box: [0, 0, 0],
          speed: 0,
          repeat: true,
        }),
        at: [0, 0.3, 0],
      },
    ],
  },
});

/**
 * A green dish, seven petals and a candle in one mesh. The petals stand on a circle of radius 0.2,
 * and the same share of a full round gives both place and turn, so they keep facing outwards: for
 * i = 1 that is 51.4 degrees, at x 0.156 and z 0.125. The candle starts at 0.12, just under the
 * dish's top of 0.14, so no gap shows, and ends at 0.38, below the glow that specialEffects puts
 * at 0.42.
 */
const krathong = (petals: Colour): Mesh =>
  merge(
    lathe({
      profile: [
        [0.2, 0],
        [0.3, 0.1],
        [0.24, 0.14],
        [0, 0.14],
      ],
      colour: palette.Moss,
      sides: 9,
      crease: 40,
    }),
    ...Array.from({ length: 7 }, (_, i) =>
      place(bud([0.12, 0.24, 0.06], petals), {
        at: [Math.sin((i / 7) * 6.283) * 0.2, 0.2, Math.cos((i / 7) * 6.283) * 0.2],
        turn: [22, (i / 7) * 360, 0],
      }),
    ),
    place(
      lathe({
        profile: [
          [0.03, 0.12],
          [0.03, 0.36],
          [0, 0.38],
        ],
        colour: palette.Cream,
        sides: 5,
      }),
      {},
    ),
  );

/**
 * Both wings share the line from the nose at z -0.4 to the tail at 0.22. The left one, at negative
 * x, names its corners in another order, so that all three pieces run the same way round; swapping
 * two corners would turn a piece inside out. The red mark is lifted by 0.012 to keep its face out
 * of the wing's plane.
 */
const paperPlane = (): Mesh =>
  // The nose looks to -z, the front of all that flies; the left wing is marked red.
  merge(
    slabFlat("0 -0.4, 0.26 0.3, 0 0.22", palette.Snow),
    slabFlat("0 -0.4, 0 0.22, -0.26 0.3", palette.Snow),
    place(slabFlat("0 0, 0 0.1, -0.09 0.1", palette.Brick), { at: [-0.1, 0.012, 0.14] }),
  );

/** A thin piece lying in the x-z plane, by corners in x and z. */
function slabFlat(text: string, colour: Colour): Mesh {
  // The slab is drawn upright and then tipped over by -90 degrees about x, which sends y to -z.
  // That is why z is negated first: the nose at z -0.4 is drawn at y 0.4 and lands at -0.4 again.
  // Negating mirrors the outline, and reverse puts its corners back in the former direction.
  return place(
    slab({
      outline: pairs(text)
        .map(([x, z]) => [x, -z] as const)
        .reverse(),
      depth: 0.015,
      colour,
    }),
    { turn: [-90, 0, 0] },
  );
}

/**
 * A body with two wings on nodes of their own, as the clips turn nodes and not vertices. The name
 * whiteDove is written into the clips, so it has to stay equal to the key in specialEffects.
 */
const dove = (): Effect => {
  // The wing is pushed out by 0.24 within its mesh while its node stays in the middle of the dove,
  // so it beats from the body and not about its own centre. Here -1 is the left wing.
  const wing = (side: 1 | -1) =>
    place(blob({ size: [0.5, 0.05, 0.26], colour: palette.Snow, detail: 0 }), { at: [side * 0.24, 0, 0] });
  // Here side 1 means the left wing, the opposite of wing. For the left wing at negative x a turn
  // of +30 degrees about z points down, and for the right one -30 does, so both beat together. The
  // pose at 0.24 equals the one at 0, which lets the beat repeat without a jerk.
  const flap = (side: 1 | -1) => ({
    name: `whiteDove_wing${side === 1 ? "L" : "R"}|flap`,
    tracks: [
      {
        node: `whiteDove_wing${side === 1 ? "L" : "R"}`,
        path: "rotation" as const,
        times: [0, 0.12, 0.24],
        values: [30, -34, 30].flatMap((d) => {
          // Degrees to radians and halved in one step, with the sign of the side.
          const half = (d * side * Math.PI) / 360;
          // A quaternion about z, in the order x, y, z, w: 30 degrees gives about [0, 0, 0.259,
          // 0.966].
          return [0, 0, Math.sin(half), Math.cos(half)];
        }),
      },
    ],
  });
  // The wings are made with -1 for L and 1 for R, and their plays fields must spell the clip names
  // exactly. The velocity in the control carries body and wings along as one.
  return {
    control: { life: 9, afterLife: 0.5, velocity: [0, 1.7, 2.2] },
    tree: {
      name: "dove",
      at: [0, 1.4, 0],
      k: [
        {
          name: "body",
          mesh: merge(
            blob({ size: [0.2, 0.18, 0.44], colour: palette.Snow, detail: 1 }),
            place(bud([0.06, 0.05, 0.12], palette.Apricot), { at: [0, 0.03, -0.25] }),
          ),
        },
        { name: "wingL", mesh: wing(-1), plays: "whiteDove_wingL|flap", wrap: 2 },
        { name: "wingR", mesh: wing(1), plays: "whiteDove_wingR|flap", wrap: 2 },
      ],
    },
    clips: [flap(1), flap(-1)],
  };
};

/**
 * Shared by useDrink, the water ball with its splash, and the wake of the krathong mount further
 * down.
 */
const water = bright(palette.Water);

/**
 * A function and not a table, because the flask's picture comes from the caller; only the six
 * bombs use it. Numbered families are built from lists, with index 0 giving the name ending in 1,
 * so the order of a list decides which item gets which look. All of it lands in one object, where
 * a later key would replace an earlier one of the same name.
 */
export const specialEffects = (glass: GlbMaterial): Effects => ({
  ...Object.fromEntries(
    pools.map((hue, i) => [
      `usePotion${i + 1}`,
      one(sparks(hue, { tex: "spark", rate: [34, 40], size: [0.2, 0.34], at: [0, 0.3, 0] })),
    ]),
  ),
  ...Object.fromEntries(pools.map((hue, i) => [`useSalve${i + 1}`, one(ring(hue, { to: 1.4, number: 3 }))])),
  ...Object.fromEntries(pools.map((hue, i) => [`useTonic${i + 1}`, one(spiral(hue), 1.4)])),
  ...Object.fromEntries(pools.map((hue, i) => [`useElixir${i + 1}`, one(fourCards(hue), 1.6)])),
  heal1: one(streaks(hp, { number: 16 }), 1),
  useFood: one(
    fountain([1, 1, 1], {
      tex: "leafsheet",
      covers: true,
      sheet: [2, 2],
      colours: [palette.Leaf, palette.Apricot],
      size: 0.22,
      at: [0, 1.1, 0],
    }),
    1.2,
  ),
  useDesert: one(
    fountain([1, 1, 1], {
      tex: "heart",
      covers: true,
      colours: [palette.Rose, palette.Brick],
      size: 0.2,
      at: [0, 1.1, 0],
      speed: [1.6, 2.4],
      gravity: 0.4,
    }),
    1.2,
  ),
  useDrink: one(
    cards(water, {
      tex: "bubble",
      number: 16,
      time: 1,
      life: 1.1,
      size: [0.12, 0.3],
      speed: 0.2,
      rise: [0, 1.2, 0],
      at: [0, 0.8, 0],
    }),
    1.2,
  ),
  partyPopper: one(
    {
      ...fountain([1, 1, 1], {
        tex: "confetti",
        covers: true,
        rate: 0,
        burst: 70,
        speed: [4, 7],
        size: 0.12,
        angle: 22,
        gravity: 0.7,
        colours: [palette.Rose, palette.Sky],
        forward: true,
        life: [1.2, 2],
      }),
      at: [0, 1.2, 0],
    },
    2,
  ),
  fireCracker: one(
    fountain(bright(palette.Honey), { tex: "spark", burst: 30, speed: [2, 5], size: 0.2 }),
    1.4,
  ),
  ...Object.fromEntries([1, 2, 3, 4].map((n) => [`useRaffle${n}`, one(emblem(n), 2.6)])),
  waterBall: {
    control: { life: 1.4, afterLife: 0.4 },
    tree: {
      name: "ball",
      c: { ProjectileControl: { velocity: [0, 1.4, 11], life: 1.4 } },
      k: [
        {
          name: "water",
          mesh: blob({ size: [0.34, 0.34, 0.34], colour: mix(palette.Water, palette.Sky, 0.4), detail: 1 }),
        },
        ribbon(water, 0.3, 0.35),
      ],
    },
  },
  waterBall_hit: {
    control: { life: 1.2, afterLife: 0.5 },
    tree: {
      name: "splash",
      k: [
        {
          name: "puddle",
          at: [0, 0.04, 0],
          mesh: lathe({
            profile: [
              [0.9, 0],
              [0, 0.001],
            ],
            colour: mix(palette.Water, palette.Sky, 0.4),
            sides: 14,
          }),
          material: {
            name: "Puddle",
            alpha: "BLEND",
            extras: { shader: "Alpha-Diffuse", tint: [0.5, 0.5, 0.5, 0.35] },
          },
          c: alphaTimer(0.1, 0.5, 0.5, 0.35),
        },
        fountain(water, { tex: "drop", burst: 26, rate: 0, speed: [2, 3.4] }),
      ],
    },
  },
  paperPlane: {
    control: { life: 4, afterLife: 0.6 },
    tree: {
      name: "plane",
      at: [0, 1.5, 0],
      c: { ProjectileControl: { velocity: [0, 0.1, 5], life: 4 } },
      k: [
        { name: "paper", mesh: paperPlane() },
        {
          name: "wake",
          at: [0, 0, 0.3],
          m: light("band"),
          c: {
            TrailEmitter: {
              life: 0.9,
              isTimer: false,
              delay: 0,
              easeIn: 0,
              easeMiddle: 0,
              easeOut: 0,
              minDistance: 0.1,
              alwaysUp: true,
              uvHeight: 1,
              worldVelocity: 0,
              localVelocity: 0,
              startWidth: 0.3,
              endWidth: 0.05,
              TrailEmitterMode: 0,
              ...fade(bright(palette.Sky)),
              Color1: [...bright(palette.Sky), 0.8],
            },
          },
        },
      ],
    },
  },
  whiteDove: dove(),
  ...Object.fromEntries(
    [palette.Honey, palette.Water, palette.Brick, palette.Snow].map((colour, i) => [
      `warFlag${i + 1}`,
      warFlag(i + 1, colour),
    ]),
  ),
  skyLantern1: skyLantern(palette.Honey),
  skyLantern2: skyLantern(palette.Rose),
  ...Object.fromEntries(
    [palette.Rose, palette.Honey, palette.Sky].map((colour, i) => [
      `krathong${i + 1}`,
      {
        control: { life: 60, afterLife: 1, velocity: [0, 0, 0.12] as const },
        tree: {
          name: "krathong",
          k: [
            { name: "boat", mesh: krathong(colour) },
            {
              ...cards(bright(palette.Honey), {
                tex: "glow",
                number: 2,
                time: 1.2,
                life: 1.2,
                size: [0.6, 0.6],
                box: [0, 0, 0],
                speed: 0,
                repeat: true,
              }),
              at: [0, 0.42, 0] as const,
            },
          ],
        },
      },
    ]),
  ),
  krathongCoin: one(
    fountain([1, 1, 1], { tex: "coin", covers: true, burst: 12, rate: 0, speed: [1.5, 2.4], size: 0.16 }),
    1.2,
  ),
  ...Object.fromEntries(
    (
      [
        [palette.Stone, "smoke"],
        [palette.Rose, "petal"],
        [palette.Snow, "feather"],
        [palette.Cream, "smoke"],
        [palette.Night, "smoke"],
        [palette.Sky, "flake"],
      ] as const
    ).map(([colour, tex], i) => [`bomb${i + 1}`, bomb(colour, tex, glass)]),
  ),
  boostEraser: one(
    {
      ...cards(palette.Sand, {
        tex: "smoke",
        covers: true,
        number: 12,
        life: 0.8,
        size: [0.5, 1],
        box: [1, 0.1, 1],
        speed: 1,
      }),
      // High enough that the ground doesn't cut the clouds.
      at: [0, 0.45, 0],
    },
    1,
  ),
  boostEraser_hit: burst(bright(palette.Cream)),
  fireSeal: field(bright(palette.Apricot), 1.6),
  windSeal: field(bright(palette.Leaf), 1.6),
  ...Object.fromEntries(
    [0, 1, 2, 3].map((i) => [
      `firework${i + 1}`,
      firework(
        colours[i] ?? palette.Honey,
        colours[(i + 2) % 6] ?? palette.Sky,
        i === 3 ? "streak" : "spark",
      ),
    ]),
  ),
  firework5_oskerin: firework(palette.Rose, palette.Honey, "twinkle"),
  iceBucket: {
    control: { life: 1.6, afterLife: 0.8, followPosition: true },
    tree: {
      name: "bucket",
      at: [0, 2, 0],
      k: [
        {
          ...fountain(bright(palette.Sky), {
            tex: "drop",
            rate: 60,
            burst: 30,
            speed: [0.4, 1],
            gravity: 1.2,
          }),
        },
        {
          ...fountain(palette.Snow, {
            tex: "flake",
            covers: true,
            rate: 10,
            burst: 6,
            speed: [0.3, 1],
            size: 0.2,
          }),
          name: "ice",
        },
      ],
    },
  },
  frostBucket: {
    control: { life: 1.6, afterLife: 0.8, followPosition: true },
    tree: {
      name: "bucket",
      at: [0, 2, 0],
      k: [
        fountain(palette.Snow, {
          tex: "flake",
          covers: true,
          rate: 30,
          burst: 26,
          speed: [0.3, 1.2],
          size: 0.24,
        }),
      ],
    },
  },
});

/**
 * Used by both rings of the death mount: the short wave of the jump and the lasting field while it
 * floats.
 */
const violet = bright(palette.Plum);

/**
 * The Snow is mixed in before the colour is brightened. It colours the burst of miniMultiStrike.
 */
const thunder = bright(mix(palette.Honey, palette.Snow, 0.4));

/** What pets do that templates don't say. */
export const petEffects: Effects = {
  miniCrystalDrop: {
    control: { life: 1, afterLife: 0.4 },
    tree: {
      name: "crystal",
      at: [0, 3, 0],
      c: { ProjectileControl: { velocity: [0, -6, 0], life: 0.5 } },
      k: [
        {
          name: "body",
          mesh: place(
            lathe({
              profile: [
                [0, -0.3],
                [0.14, 0],
                [0, 0.4],
              ],
              colour: palette.Sky,
              sides: 5,
            }),
            {},
          ),
        },
      ],
    },
  },
  miniMeteora: {
    control: { life: 1, afterLife: 0.5 },
    tree: {
      name: "meteor",
      at: [0, 4, 0],
      c: { ProjectileControl: { velocity: [0, -8, 0], life: 0.5 } },
      k: [
        { name: "body", mesh: blob({ size: [0.4, 0.4, 0.4], colour: palette.Brick, detail: 0, lumps: 0.2 }) },
        ribbon(bright(palette.Apricot), 0.4),
      ],
    },
  },
  miniEarthQuake: puff(palette.Bark),
  miniMultiStrike: burst(thunder, 1.4),
  miniThornStrike: burst(bright(palette.Leaf), 1.2),
  smallIceField: field(bright(palette.Sky), 1.6),
  smallAwareness: groundRing(bright(palette.Honey), 3),
};

/**
 * Pairs of radius and height again: a belly of 0.13, a neck of 0.05 and a top closed at 0.33. The
 * size is for the bare bottle; potion makes it larger.
 */
const potionMesh = (colour: Colour): Mesh =>
  merge(
    lathe({
      profile: [
        [0.1, 0],
        [0.13, 0.08],
        [0.05, 0.24],
        [0.05, 0.32],
        [0, 0.33],
      ],
      colour,
      sides: 7,
      crease: 50,
    }),
  );
/**
 * The scale of 2.2 is applied to the bottle's mesh and not to the node, so the ring keeps its own
 * measures: the bottle becomes about 0.73 high with a radius of 0.29, and the ring spreads from
 * 0.2 to 0.6, out from under it. The potionType is handed on to the component as it is.
 */
const potion = (colour: Colour, potionType: number): Effect => ({
  control: { life: 600, afterLife: 0.5 },
  tree: {
    name: "potion",
    c: { CaravanMupo_potion: { potionType } },
    k: [
      { name: "bottle", mesh: place(potionMesh(colour), { scale: 2.2 }) },
      ring(bright(colour), { from: 0.2, to: 0.6, repeat: true }),
    ],
  },
});

/**
 * The outer key is the mount and the inner one the effect's name. Where effect puts several parts
 * together, only the tree of a burst or field is taken, so the time given to effect counts and not
 * theirs. In cannonBlast the wave's life of 0.9 fits within the 1.2 of the whole.
 */
export const mountEffects: Readonly<Record<string, Effects>> = {
  "mount:KrathongMount": {
    wave_ring: {
      control: { life: 1.4, afterLife: 0.8, followPosition: true, effectRotationMode: 1 },
      tree: { name: "wake", k: [ring(water, { from: 0.5, to: 1.8, wide: 0.25, number: 3, life: 1 })] },
    },
  },
  "mount:DiduVizezu": {
    nAttack_fx: effect(0.7, [burst(bright(palette.Apricot), 1.6).tree, dust(1.2)]),
    cannonBlast: effect(1.2, [
      burst(bright(palette.Apricot), 5).tree,
      wave(palette.Apricot, 24, { life: 0.9, height: 2 }),
      pillar(palette.Honey, 12, 4),
      dust(5, 16),
      debris(palette.Bark, "confetti", 30, 12, 0.4),
    ]),
    nAttack_fire: {
      ...projectile(
        bright(palette.Apricot),
        paintLight(blob({ size: [0.36, 0.36, 0.36], colour: palette.Ink, detail: 1 })),
        24,
        600,
      ),
    },
  },
  "mount:DeathMount": {
    jump_ring: effect(0.7, [wave(violet, 2.6), dust(1.4)]),
    float_ring: effect(600, [field(violet, 1.3).tree], following),
  },
  "mount:CaravanMupoMount": {
    potion_hpPotion1: potion(palette.Rose, 0),
    potion_mpPotion1: potion(palette.Sky, 2),
    potion_spPotion1: potion(palette.Honey, 4),
  },
};
