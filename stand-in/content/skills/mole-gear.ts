// The mole's iron things: what he launches, lays down and holds.
import {
  cards,
  type Effect,
  type Effects,
  fountain,
  type Part,
  ribbon,
  ring,
  sparks,
  streamer,
} from "../fx/parts";
import { block, carried, cloud, drum, laid, pops, spins, stoodUp, travels } from "../fx/props";
import { late } from "../fx/spellwork";
import { around, ball, solid, spike } from "../fx/status-parts";
import { disc, dust, effect, following, groundCross, moved, turnsThrough } from "../fx/strokes";
import { type Mesh, merge, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";

/**
 * Brick and Honey go by red and yellow here, so a change of either palette entry recolours the
 * marks on the whole set, the red plane among them.
 */
const { Bark, Brick: red, Honey: yellow, Ink, Moss, Sky, Snow, Stone, Water } = palette;
/**
 * Mixed once when the module loads and shared by the mine, the nuke, the mallet, the drill's
 * motor, the coil, the roller and the turret, so that they stay one metal.
 */
export const iron = mix(Stone, palette.Night, 0.4);

// What flies ----------------------------------------------------------------------------------------------

export const rocket = (of: Colour, size = 1): Mesh =>
  place(
    merge(
      drum(0.12, 0.5, of),
      place(drum(0.12, 0.22, red, 0), { at: [0, 0.5, 0] }),
      block([0.44, 0.16, 0.03], [0, 0, 0], red),
      block([0.03, 0.16, 0.44], [0, 0, 0], red),
    ),
    { scale: size },
  );
/**
 * Mesh and trail go into one carried effect, and neither gets a path or a speed here. The mesh has
 * to face the right way already: a rocket is built standing up and needs laying down first.
 */
export const smoking = (mesh: Mesh, trail: Colour, wide = 0.3): Effect =>
  carried(solid(mesh), streamer(trail, wide, 0.35));
/**
 * Returns a bare mesh rather than a part, so that it can be given to smoking or wrapped in solid.
 */
export const grenade = (of: Colour): Mesh =>
  merge(ball([0.3, 0.36, 0.3], [0, 0, 0], of), block([0.1, 0.12, 0.1], [0, 0.15, 0], Stone));
/**
 * The sticks are 0.7 long and lowered by 0.35, which puts their middle at the origin, so the
 * bundle tumbles about its centre. They reach 0.12 + 0.11 = 0.23 outwards, and the band of 0.25
 * just shows around them.
 */
export const dynamite = (): Part =>
  solid(
    around(3, 0.12, () => place(drum(0.11, 0.7, red), { at: [0, -0.35, 0] })),
    drum(0.25, 0.08, Ink),
  );

/**
 * The nose points to -z and the tail sits at z 1.25, which suits flight paths that run from
 * positive to negative z. Scaling comes after the merge, so proportions hold: wings 4 wide become
 * 3.2 at size 0.8 and 5.2 at size 1.3.
 */
const plane = (of: Colour, size: number): Part =>
  solid(
    place(
      merge(
        ball([0.7, 0.7, 3], [0, 0, 0], of),
        block([4, 0.1, 0.8], [0, 0, -0.3], of),
        block([1.5, 0.08, 0.45], [0, 0.1, 1.25], Snow),
        block([0.08, 0.6, 0.5], [0, 0.1, 1.25], Snow),
        ball([0.4, 0.4, 0.7], [0, 0.35, -0.3], Sky),
      ),
      { scale: size },
    ),
  );

/**
 * Each letter ends up in two effect names, so r gives fireBarrage_r and bombardment_r. A new
 * letter adds a fighter and a bomber at once, and renaming one renames both effects.
 */
const planeColours = { r: red, g: Moss, b: Water, k: Ink, w: Snow };

/** The fighter dives on the spot, and is lowest when its bullets land. The bomber passes over it level. */
export const planes: Effects = Object.fromEntries(
  Object.entries(planeColours).flatMap(([letter, of]) => [
    [
      `fireBarrage_${letter}`,
      effect(2.8, [
        pops(
          2.8,
          travels(
            2.8,
            [
              [0, 12, 36],
              [0, 7, 20],
              [0, 3.6, 4],
              [0, 5, -12],
              [0, 11, -28],
            ],
            plane(of, 0.8),
            ribbon(Snow, 0.4, 0.5),
          ),
        ),
      ]),
    ],
    [
      `bombardment_${letter}`,
      effect(2.8, [
        pops(
          2.8,
          travels(
            2.8,
            [
              [0, 6.5, 38],
              [0, 6.5, -38],
            ],
            plane(of, 1.3),
            ribbon(Snow, 0.6, 0.5),
          ),
        ),
      ]),
    ],
  ]),
);

/** His King Kaiser comes down in pieces, each wrapped in cloth, since nobody knows its colour yet. Then he climbs in. */
export function kaiserFalls(): Effect {
  // He climbs in after 4.9 seconds, and behind the steam the cloth is gone.
  const last = 5.05;
  // Three clouds, 1.2 apart in height, cover the figure from its feet to its hood. They start at
  // 4.75, which is 0.3 before the pieces shrink away at 5.05, so the change happens out of sight.
  const steam = [0.5, 1.7, 2.9].map((up) => moved([0, up, 0], cloud(Snow, 3, 0.9, 8)));
  const piece = (lands: number, ...meshes: Mesh[]): Part => ({
    name: "piece",
    keys: [
      {
        path: "scale",
        times: [0, lands - 0.41, lands - 0.4, last, last + 0.01],
        values: [0.001, 0.001, 1, 1, 0.001].flatMap((size) => [size, size, size]),
      },
      { path: "translation", times: [0, lands - 0.4, lands], values: [0, 11, 0, 0, 11, 0, 0, 0, 0] },
    ],
    k: [solid(...meshes)],
  });
  // The joints that all of them have.
  const joint = mix(palette.Plum, palette.Night, 0.25);
  // The scraps that burst out at 4.85 use this same colour, so they read as the wrapping being
  // torn off.
  const cloth = mix(palette.Sand, palette.Cream, 0.35);
  // The radius has to be a little more than the cloth at that height, or the rope sinks into it.
  // The body cloth widens from 1.2 to 1.28, hence ropes of 1.3.
  const rope = (radius: number, up: number): Mesh =>
    place(drum(radius, 0.1, Bark, radius, 10), { at: [0, up, 0] });
  // Side is 1 or -1 and mirrors the arm by turning the sign of x. The meshes come back as a list
  // to be spread into one piece, so that an arm falls as a whole.
  const arm = (side: number): Mesh[] => [
    ball([1, 0.95, 1.1], [1.3 * side, 2.5, 0], joint),
    block([0.34, 1, 0.34], [1.45 * side, 1.4, 0], joint),
    ball(0.98, [1.65 * side, 1.3, -0.3], cloth),
    ball([1.04, 0.1, 1.04], [1.65 * side, 1.3, -0.3], Bark),
  ];
  // Pieces land from the ground up: legs 2.4, body 2.9, arms 3.6 and 4.1, hood 4.5. Each shows 0.4
  // before it lands and drops 11 in that time, so the legs appear at 2.0. The list of dust times
  // repeats these landings and must change with them. A landing has to come before last, or the
  // scale keys fall out of order. The extra 0.8 lets steam and scraps fade.
  return effect(
    last + 0.8,
    [
      disc(Ink, 2.4, last),
      ring(Ink, { from: 0.4, to: 2.4, wide: 0.5, life: 1.2, repeat: true }),
      piece(2.4, ...[-1, 1].map((side) => ball([0.75, 0.6, 0.95], [0.5 * side, 0.3, -0.1], joint))),
      piece(
        2.9,
        place(drum(0.85, 0.3, joint, 1, 8), { at: [0, 0.5, 0] }),
        place(drum(1.2, 1.7, cloth, 1.28, 10), { at: [0, 0.8, 0] }),
        place(drum(1.28, 0.4, cloth, 0.7, 10), { at: [0, 2.5, 0] }),
        ...[1.1, 2].map((up) => rope(1.3, up)),
        ball([0.34, 0.3, 0.2], [0, 2.05, -1.28], Bark),
      ),
      piece(3.6, ...arm(1)),
      piece(4.1, ...arm(-1)),
      piece(
        4.5,
        place(drum(0.56, 0.9, cloth, 0.5, 8), { at: [0, 2.7, 0] }),
        place(drum(0.5, 0.3, cloth, 0.08, 8), { at: [0, 3.6, 0] }),
        rope(0.58, 2.95),
      ),
      ...[2.4, 2.9, 3.6, 4.1, 4.5].flatMap((time) => late(time, dust(2, 8))),
      ...late(4.75, ...steam),
      ...late(
        4.85,
        moved(
          [0, 1.9, 0],
          cards(cloth, {
            tex: "confetti",
            covers: true,
            number: 16,
            time: 0.1,
            life: 0.9,
            size: [0.5, 0.35],
            box: [1.3, 1.5, 1.3],
            speed: 3,
            spin: 4,
          }),
        ),
      ),
    ],
    { ...following, afterLife: 0 },
  );
}

// What lies in wait ---------------------------------------------------------------------------------------

const blinking = (of: Colour, radius: number): Part =>
  ring(of, { from: 0.3, to: radius, wide: 0.14, life: 1, number: 1, repeat: true });

/** As many studs as its level. */
export const mineOf =
  (of: Colour) =>
  (level: number): Effect =>
    carried(
      stoodUp(
        solid(
          drum(0.42, 0.13, iron, 0.32),
          ball(0.2, [0, 0.15, 0], of),
          around(level, 0.24, () => ball(0.1, [0, 0.13, 0], Snow, 0)),
        ),
        blinking(of, 0.9),
      ),
    );

/**
 * The body grows with the level but the red hand does not, so its height is raised separately. At
 * level 1 the body's top is at 1.25 and the hand at 1.37; at level 4 they are at about 1.63 and
 * 1.73.
 */
export const nuke = (level: number): Effect =>
  carried(
    solid(
      place(
        merge(
          ball([1, 1.2, 1], [0, 0.65, 0], yellow, 2),
          place(drum(0.52, 0.2, Ink), { at: [0, 0.55, 0] }),
          around(4, 0.4, () => block([0.06, 0.4, 0.35], [0, 0, 0], iron)),
        ),
        { scale: 0.9 + 0.1 * level },
      ),
    ),
    moved(
      [0, 1.25 + 0.12 * level, 0],
      spins(1, [0, -1, 0], solid(block([0.08, 0.08, 0.5], [0, 0, -0.2], red))),
    ),
    blinking(red, 3),
  );

/**
 * The radius sets the disc alone, while the cross stays at 1.4 whatever the size. The smoke starts
 * at 0.5, the top of the stick.
 */
export const signal = (of: Colour, radius: number): Effect =>
  carried(
    solid(drum(0.08, 0.5, of)),
    disc(of, radius, 0),
    groundCross(of, 1.4, 0),
    sparks(of, {
      tex: "smoke",
      covers: true,
      rate: [12, 14],
      size: [0.5, 0.9],
      box: [0.1, 0.1, 0.1],
      speed: [0, 3, 0],
      life: 0,
      at: [0, 0.5, 0],
    }),
  );

// What he holds -------------------------------------------------------------------------------------------

export const blade = (radius: number): Part =>
  spins(
    0.2,
    [0, 1, 0],
    solid(
      drum(radius, 0.06, Stone, radius, 12),
      around(12, radius, () => spike(Snow, 0.3 * radius, 0.1 * radius, 90)),
      drum(0.2 * radius, 0.14, red),
    ),
  );
/**
 * Ahead is -z, so the glove shoots out by 2.2, from -0.4 to -2.6. The point at -2.6 is given twice
 * to hold the glove at full reach before it comes back.
 */
export const gloveOnSpring = (): Part =>
  travels(
    0.5,
    [
      [0, 0.9, -0.4],
      [0, 0.9, -2.6],
      [0, 0.9, -2.6],
      [0, 0.9, -1.4],
      [0, 0.9, -0.4],
    ],
    solid(
      ball([1, 0.9, 1.1], [0, 0, 0], red),
      ball(0.45, [-0.45, 0.1, 0.1], red),
      laid(drum(0.32, 0.3, Snow), [0, 0, 0.75]),
    ),
    ribbon(Stone, 0.3, 0.25),
  );
/**
 * A negative turn about x tips the mallet forwards. It draws back from -10 to 8 degrees, then
 * falls to -88 in 0.16. The head is 1.3 long and starts at z 0.65, so it is centred on the handle.
 */
export const mallet = (): Part => ({
  name: "swings",
  keys: [
    turnsThrough(
      [0, 0.22, 0.38],
      [
        [-10, 0, 0],
        [8, 0, 0],
        [-88, 0, 0],
      ],
    ),
  ],
  at: [0, 0.6, 0],
  k: [
    solid(
      block([0.14, 1.9, 0.14], [0, 0, 0], Bark),
      laid(drum(0.5, 1.3, iron, 0.5, 12), [0, 1.9, 0.65]),
      ...[0.5, -0.25].map((z) => laid(drum(0.53, 0.2, yellow, 0.53, 12), [0, 1.9, z])),
      laid(drum(0.3, 0.04, Stone, 0.3, 12), [0, 1.9, 0.68]),
    ),
  ],
});
/**
 * The blades must follow the cone as it narrows. They stand at radius 0.49, 0.33 and 0.17, where
 * the cone measures 0.55, 0.40 and 0.25, so they are rooted in it and just poke out. Each ring is
 * turned 40 degrees past the last, like a thread. A new cone length or radius needs a new 0.16.
 */
export const drill = (): Part =>
  moved(
    [0, 0.9, -0.5],
    spins(
      0.15,
      [0, 0, 1],
      solid(
        laid(
          merge(
            drum(0.55, 2.4, Stone, 0, 12),
            ...[0, 1, 2].map((i) =>
              place(
                around(3, 0.49 - 0.16 * i, () => block([0.1, 0.5, 0.18], [0, 0, 0], yellow, [0, 0, 35])),
                { at: [0, 0.65 * i, 0], turn: [0, 40 * i, 0] },
              ),
            ),
            // What one sees from behind: the motor, with its fan.
            place(drum(0.42, 0.3, red, 0.5, 12), { at: [0, -0.3, 0] }),
            place(
              around(4, 0.19, () => block([0.13, 0.05, 0.3], [0, 0, 0], yellow)),
              { at: [0, -0.34, 0] },
            ),
            place(drum(0.1, 0.1, iron), { at: [0, -0.4, 0] }),
          ),
        ),
      ),
    ),
  );
/**
 * The rings shrink as they climb: radius 0.55 at height 1, 0.45 at 1.4 and 0.35 at 1.8, in keeping
 * with the tapering rod.
 */
export const coil = (): Part =>
  solid(
    drum(0.3, 2.2, iron, 0.12),
    ...[1, 1.4, 1.8].map((up) => place(drum(0.8 - 0.25 * up, 0.1, palette.Apricot), { at: [0, up, 0] })),
    ball(0.6, [0, 2.4, 0], Sky),
  );
/**
 * Turning by -90 lays the 3 long drum along x, and the shift of -1.5 centres it. The bars reach
 * 0.68 + 0.06 = 0.74 from the axle, which is 0.75 up, so they just clear the ground.
 */
export const roller = (): Part =>
  moved(
    [0, 0.75, -1.3],
    spins(
      0.6,
      [-1, 0, 0],
      solid(
        place(
          merge(
            drum(0.7, 3, iron, 0.7, 10),
            around(5, 0.68, () => block([0.2, 3, 0.12], [0, 0, 0], yellow)),
          ),
          { turn: [0, 0, -90], at: [-1.5, 0, 0] },
        ),
      ),
    ),
  );
/** A wall round him, with the mouth of the fire in front. */
export const turretBody = (): Mesh =>
  merge(
    around(6, 0.68, () => block([0.7, 0.55, 0.12], [0, 0, 0], iron)),
    around(6, 0.7, () => block([0.74, 0.1, 0.16], [0, 0.5, 0], red)),
    laid(drum(0.16, 0.7, iron, 0.2), [0, 0.85, -0.65]),
    laid(drum(0.24, 0.12, yellow), [0, 0.85, -1.3]),
    ...[-1, 1].map((side) => place(drum(0.16, 0.6, red), { at: [0.4 * side, 0.3, 0.62] })),
  );

/** Fire that is blown ahead over 12 m, and widens. */
export const jet = (of: Colour, size: number, rate: number): Part =>
  fountain(of, {
    tex: "smoke",
    covers: true,
    loop: true,
    forward: true,
    rate,
    burst: 0,
    speed: [15, 18],
    life: [0.55, 0.72],
    size,
    angle: 6,
    gravity: -0.05,
    colours: [of, mix(of, red, 0.4)],
  });
/**
 * An upward speed of 3 against a force of -9 turns the sparks over after a third of a second,
 * about 0.5 above their source.
 */
export const sparksFly = (at: readonly [number, number, number]): Part =>
  sparks(yellow, {
    tex: "spark",
    rate: [30, 36],
    energy: [0.3, 0.5],
    size: [0.2, 0.35],
    box: [0.3, 0.2, 0.3],
    speed: [0, 3, 0],
    force: [0, -9, 0],
    life: 0,
    at,
  });
