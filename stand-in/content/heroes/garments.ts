// Clothes in clay: skins laid over the body, so that one cut fits every animal.
import type { Mark } from "../kit/bake";
import { ball, block, type ClayOptions, clayDistance, type Lump, limb, pair, ring } from "../kit/clay";
import type { Vec3 } from "../kit/mesh";
import type { Bone } from "./skeleton";

/** The body that clothes are cut for. */
interface Wearer {
  body: readonly Lump[];
  at(bone: Bone): Vec3;
}

/** One piece of clothing: clay to put on and marks to paint. Paints are names of the palette. */
export type Wear = (wearer: Wearer) => { lumps?: Lump[]; marks?: Mark[] };

type Region = (x: number, y: number, z: number) => number;

interface ShellOptions extends Omit<ClayOptions, "bone"> {
  over: readonly Lump[];
  /** Thickness of the cloth on a body of height 1. */
  thick?: number;
  /** The cloth ends where this rises above 0. */
  within: Region;
}

/** A layer over other lumps. It has no bone of its own and moves with what it covers. */
const shell = ({ over, thick = 0.014, within, paint, blend = 0.006, carve = false }: ShellOptions): Lump => ({
  paint,
  bone: "",
  blend,
  carve,
  distance(x, y, z) {
    const cut = within(x, y, z);
    const skin = clayDistance(over, x, y, z) - thick;
    // A round hem instead of a sharp one.
    const r = thick * 0.7;
    return Math.min(Math.max(skin, cut), -r) + Math.hypot(Math.max(0, skin + r), Math.max(0, cut + r));
  },
});

const between =
  (low: number, high: number): Region =>
  (_x, y) =>
    Math.max(low - y, y - high);

/** Along a limb, from a part of the way (0 to 1) to another. */
const along = (from: Vec3, to: Vec3, start: number, end: number): Region => {
  const way: Vec3 = [to[0] - from[0], to[1] - from[1], to[2] - from[2]];
  const length = Math.hypot(...way);
  return (x, y, z) => {
    const t = ((x - from[0]) * way[0] + (y - from[1]) * way[1] + (z - from[2]) * way[2]) / length;
    return Math.max(start * length - t, t - end * length);
  };
};

const both =
  (a: Region, b: Region): Region =>
  (x, y, z) =>
    Math.max(a(x, y, z), b(x, y, z));

const trunk = ["Hips", "Spine", "Chest"];
/** Wings and manes stay outside of the clothes. */
const on = (body: readonly Lump[], ...bones: string[]) =>
  body.filter(({ bone, paint }) => bones.includes(bone) && paint !== "wing" && paint !== "mane");

/** How far a body reaches from a point in a direction. */
function reach(body: readonly Lump[], [x, y, z]: Vec3, [dx, dz]: readonly [number, number], gap = 0): number {
  let t = 0.02;
  while (t < 0.5 && clayDistance(body, x + dx * t, y, z + dz * t) < gap) t += 0.003;
  return t;
}

/** Height on the trunk: 0 at the crotch, 1 at the collar. */
const heightOn = ({ at }: Wearer, part: number): number => {
  const low = at("Hips")[1] - 0.06;
  return low + (at("Neck")[1] + 0.005 - low) * part;
};

interface TopOptions {
  paint: string;
  /** Its hem on the trunk (0 to 1) and its collar. */
  from?: number;
  to?: number;
  thick?: number;
  /** Length of the sleeves: 0 none, 1 to the elbow, 2 to the wrist. */
  sleeves?: number;
  /** Paint of hem and cuffs. */
  trim?: string;
  /** False where something else covers the hem. */
  hem?: boolean;
}

/** Shirts, tunics, vests, breastplates. */
export const top =
  ({ paint, from = 0.05, to = 1, thick = 0.017, sleeves = 0.6, trim, hem = true }: TopOptions): Wear =>
  (wearer) => {
    const { body, at } = wearer;
    const low = heightOn(wearer, from);
    const high = heightOn(wearer, to);
    const lumps = [shell({ over: on(body, ...trunk), thick, within: between(low, high), paint })];
    const cuffs: Lump[] = [];
    for (const end of ["_L", "_R"] as const) {
      const [arm, fore, hand] = [at(`Arm${end}`), at(`Fore${end}`), at(`Hand${end}`)];
      const upper = Math.min(1, sleeves);
      const lower = sleeves - 1;
      const over = on(body, `Arm${end}`, `Fore${end}`);
      const keep = (x: number, y: number, z: number) => -along(arm, fore, -9, 0)(x, y, z);
      if (sleeves > 0)
        lumps.push(
          shell({
            over: on(body, `Arm${end}`),
            thick,
            within: along(arm, fore, -0.6, upper + (lower > 0 ? 0.3 : 0)),
            paint,
            blend: 0.012,
          }),
        );
      if (lower > 0)
        lumps.push(
          shell({
            over: on(body, `Fore${end}`),
            thick: thick * 1.25,
            within: along(fore, hand, -0.3, lower),
            paint,
            blend: 0.01,
          }),
        );
      if (trim && sleeves > 0)
        cuffs.push(
          shell({
            over,
            thick: thick + 0.007,
            within: both(
              lower > 0 ? along(fore, hand, lower - 0.25, lower) : along(arm, fore, upper - 0.25, upper),
              keep,
            ),
            paint: trim,
          }),
        );
    }
    if (trim && hem)
      cuffs.push(
        shell({
          over: on(body, ...trunk),
          thick: thick + 0.007,
          within: between(low, low + 0.03),
          paint: trim,
        }),
      );
    return { lumps: [...lumps, ...cuffs] };
  };

/** Trousers to a part of the leg: 1 the knee, 2 the ankle. */
export const trousers =
  ({
    paint,
    to = 1.6,
    thick = 0.012,
    waist = 0.35,
  }: {
    paint: string;
    to?: number;
    thick?: number;
    waist?: number;
  }): Wear =>
  (wearer) => {
    const { body, at } = wearer;
    const hem =
      to <= 1
        ? at("Leg_L")[1] + (at("Shin_L")[1] - at("Leg_L")[1]) * to
        : at("Shin_L")[1] + (at("Foot_L")[1] - at("Shin_L")[1]) * (to - 1);
    return {
      lumps: [
        shell({
          over: on(body, "Hips", "Spine", "Leg_L", "Leg_R", "Shin_L", "Shin_R"),
          thick,
          within: between(hem, heightOn(wearer, waist)),
          paint,
        }),
      ],
    };
  };

/** A skirt, the lower half of a robe or the tails of a coat; `open` leaves out a wedge in front. */
export const skirt =
  ({
    paint,
    to = 0.09,
    flare = 0.06,
    waist = 0.35,
    trim,
    open = 0,
  }: {
    paint: string;
    to?: number;
    flare?: number;
    waist?: number;
    trim?: string;
    open?: number;
  }): Wear =>
  (wearer) => {
    const { body, at } = wearer;
    const high = heightOn(wearer, waist);
    const hips = on(body, "Hips");
    const front = at("Hips")[2];
    const bell =
      (extra: number): Region =>
      (x, y, z) => {
        // The hips drawn down and outwards.
        const t = Math.max(0, (at("Hips")[1] - y) / (at("Hips")[1] - to));
        const grow = 1 + t * (flare / 0.12);
        return clayDistance(hips, x / grow, Math.max(y, at("Hips")[1]), z / grow) - 0.014 - extra;
      };
    const gap: Region = (x, _y, z) =>
      open > 0 ? (z > front ? open * 0.5 + (at("Hips")[1] - _y) * open * 1.5 - Math.abs(x) : -1) : -1;
    const cloth = (extra: number, low: number, top: number, of: string): Lump => ({
      paint: of,
      bone: "",
      blend: 0.006,
      carve: false,
      distance: (x, y, z) => Math.max(bell(extra)(x, y, z), between(low, top)(x, y, z), gap(x, y, z)),
    });
    return { lumps: [cloth(0, to, high, paint), ...(trim ? [cloth(0.007, to, to + 0.028, trim)] : [])] };
  };

/** Boots: soles, shafts and a turned-down cuff. */
export const boots =
  ({ paint, cuff, high = 0.5 }: { paint: string; cuff?: string; high?: number }): Wear =>
  ({ body, at }) => ({
    lumps: (["_L", "_R"] as const).flatMap((end) => {
      const [shin, foot] = [at(`Shin${end}`), at(`Foot${end}`)];
      const height = foot[1] + (shin[1] - foot[1]) * high;
      const over = on(body, `Foot${end}`, `Shin${end}`);
      return [
        shell({ over, thick: 0.009, within: between(-1, height), paint }),
        ...(cuff
          ? [shell({ over, thick: 0.019, within: between(height - 0.024, height + 0.006), paint: cuff })]
          : []),
      ];
    }),
  });

export const gloves =
  ({ paint, cuff = paint }: { paint: string; cuff?: string }): Wear =>
  ({ body, at }) => ({
    lumps: (["_L", "_R"] as const).flatMap((end) => [
      shell({ over: on(body, `Hand${end}`), thick: 0.005, within: between(-1, 2), paint }),
      shell({
        over: on(body, `Fore${end}`),
        thick: 0.016,
        within: along(at(`Fore${end}`), at(`Hand${end}`), 0.6, 1.05),
        paint: cuff,
      }),
    ]),
  });

/** A belt with a buckle; the pouch hangs on the left. */
export const belt =
  ({
    paint = "Bark",
    buckle = "Honey",
    at: part = 0.36,
    pouch,
  }: {
    paint?: string;
    buckle?: string;
    at?: number;
    pouch?: string;
  }): Wear =>
  (wearer) => {
    const y = heightOn(wearer, part);
    const over = on(wearer.body, ...trunk);
    const side = reach(over, [0, y, 0.01], [0.6, 0.8], 0.018);
    return {
      lumps: [
        shell({ over, thick: 0.024, within: between(y - 0.016, y + 0.016), paint }),
        block({
          at: [0, y, reach(over, [0, y, 0.01], [0, 1], 0.018) + 0.022],
          half: [0.026, 0.022, 0.012],
          paint: buckle,
          bone: "Spine",
          blend: 0.003,
        }),
        ...(pouch
          ? [
              block({
                at: [0.6 * side + 0.008, y - 0.032, 0.8 * side + 0.02],
                half: [0.034, 0.034, 0.024],
                turn: [0, 36, 0],
                round: 0.016,
                paint: pouch,
                bone: "Hips",
                blend: 0.004,
              }),
            ]
          : []),
      ],
    };
  };

/** A thick scarf round the neck, with an end that lies on the left of the chest. */
export const scarf =
  ({ paint, end = true, thick = 0.03 }: { paint: string; end?: boolean; thick?: number }): Wear =>
  ({ at, body }) => {
    const [, y, z] = at("Neck");
    const over = on(body, ...trunk, "Neck");
    const neck: Vec3 = [0, y + 0.012, z];
    const wide = reach(over, neck, [1, 0]) + thick * 0.35;
    const deep = reach(over, neck, [0, 1]) + thick * 0.35;
    const tail: Region = (px, py, pz) =>
      pz < z
        ? 1
        : Math.max(Math.abs(px - 0.052 - (y - py) * 0.1) - 0.026 - (y - py) * 0.06, y - 0.13 - py, py - y);
    return {
      lumps: [
        ...(end ? [shell({ over: on(body, ...trunk), thick: 0.038, within: tail, paint })] : []),
        ring({
          at: neck,
          radius: [wide, deep],
          thick: [thick, thick * 0.95],
          turn: [6, 0, 0],
          paint,
          bone: "Neck",
          blend: 0.008,
        }),
      ],
    };
  };

/** A strap from the right shoulder to the left hip. */
export const strap =
  ({ paint = "Bark", width = 0.02 }: { paint?: string; width?: number }): Wear =>
  (wearer) => {
    const [low, high] = [heightOn(wearer, 0.2), heightOn(wearer, 0.95)];
    const slope = (high - low) / 0.2;
    const flat = Math.hypot(1, slope);
    return {
      lumps: [
        shell({
          over: on(wearer.body, ...trunk),
          thick: 0.022,
          within: (x, y) => Math.abs(y - (low + high) / 2 + x * slope) / flat - width,
          paint,
        }),
      ],
    };
  };

/** Round plates on the shoulders. */
export const shoulders =
  ({ paint, size = 0.062, rim }: { paint: string; size?: number; rim?: string }): Wear =>
  ({ at }) => ({
    lumps: pair((side, end) => {
      const [x, y, z] = at(`Arm${end}`);
      const place: Vec3 = [x + side * 0.018, y + 0.012, z];
      return [
        ...(rim
          ? [
              ball({
                at: [place[0] + side * 0.008, place[1] - 0.016, z],
                radius: [size * 1.02, size * 0.62, size * 1.08],
                turn: [0, 0, side * -28],
                paint: rim,
                bone: `Arm${end}`,
                blend: 0.003,
              }),
            ]
          : []),
        ball({
          at: place,
          radius: [size, size * 0.78, size * 1.02],
          turn: [0, 0, side * -28],
          paint,
          bone: `Arm${end}`,
          blend: 0.003,
        }),
      ];
    }),
  });

/** A cape on the back down to the height `to`: where there is a long tail, that is above its root. */
export const cape =
  ({ paint, to = 0.09, wide = 0.13 }: { paint: string; to?: number; wide?: number }): Wear =>
  ({ at, body }) => {
    const tail = at("Tail")[1];
    const over = on(body, ...trunk, ...(to < tail ? ["Tail"] : []));
    const y = at("Neck")[1] - 0.03;
    const back = (height: number) => {
      let z = -0.03;
      while (z > -0.4 && clayDistance(over, 0, height, z) < 0.022) z -= 0.004;
      return z;
    };
    const middle = (y + to) / 2;
    const out = Math.min(...[y, (y + middle) / 2, middle, Math.max(to, tail)].map(back)) - 0.012;
    const half = (lump: Lump): Lump => ({
      ...lump,
      distance: (x, py, z) => Math.max(lump.distance(x, py, z), to - py),
    });
    return {
      lumps: pair((side) => [
        limb({
          from: [side * 0.035, y, back(y) - 0.008],
          to: [side * wide * 0.45, middle, out],
          radius: [0.05, wide * 0.55],
          flat: [0.26, [0, 0, 1]],
          paint,
          bone: "Chest",
          blend: 0.01,
        }),
        limb({
          from: [side * wide * 0.45, middle, out],
          to: [side * wide * 0.6, to, out - 0.1 * (y - to)],
          radius: [wide * 0.55, wide * 0.62],
          flat: [0.22, [0, 0, 1]],
          paint,
          bone: to < tail ? "Tail" : "Chest",
          blend: 0.01,
        }),
      ]).map(half),
    };
  };

/** Painted marks of a suit: buttons in a row, an open front, an emblem. */
export const buttons =
  ({
    paint,
    from = 0.45,
    to = 0.85,
    count = 2,
  }: {
    paint: string;
    from?: number;
    to?: number;
    count?: number;
  }): Wear =>
  (wearer) => ({
    marks: Array.from({ length: count }, (_, i) => {
      const y = heightOn(wearer, from + ((to - from) * i) / Math.max(1, count - 1));
      return {
        shape: {
          paint,
          distance: (x: number, py: number, z: number) => (z < 0 ? 1 : Math.hypot(x, py - y) - 0.013),
        },
      };
    }),
  });

export const openFront =
  ({
    paint,
    on: paints,
    from = 0,
    to = 1,
    wide = 0.05,
  }: {
    paint: string;
    on: readonly string[];
    from?: number;
    to?: number;
    wide?: number;
  }): Wear =>
  (wearer) => {
    const [low, high] = [heightOn(wearer, from), heightOn(wearer, to)];
    return {
      marks: [
        {
          on: paints,
          // A V that is widest at the collar.
          shape: {
            paint,
            distance: (x, y, z) =>
              z < 0
                ? 1
                : Math.max(
                    Math.abs(x) - wide * Math.max(0, (y - low) / (high - low)),
                    low - y,
                    y - high - 0.05,
                  ),
          },
        },
      ],
    };
  };

/** A painted sign on the chest: a sun, a heart, a star, a drop. */
export const emblem =
  ({
    paint,
    at: part = 0.66,
    size = 0.035,
    shape = "sun",
  }: {
    paint: string;
    at?: number;
    size?: number;
    shape?: "sun" | "star" | "heart" | "moon";
  }): Wear =>
  (wearer) => {
    const middle = heightOn(wearer, part);
    const outline = (x: number, y: number): number => {
      const angle = Math.atan2(x, y);
      if (shape === "heart") return Math.hypot(x, y + size * 0.15 - Math.abs(x) * 0.75) - size * 0.85;
      if (shape === "moon")
        return Math.max(Math.hypot(x, y) - size, size * 0.85 - Math.hypot(x - size * 0.5, y - size * 0.2));
      const [points, depth] = shape === "star" ? [5, 0.32] : [8, 0.18];
      return Math.hypot(x, y) - size * (1 - depth + depth * Math.cos(angle * points));
    };
    return { marks: [{ shape: { paint, distance: (x, y, z) => (z < 0 ? 1 : outline(x, y - middle)) } }] };
  };

/** Two straps over the shoulders that hold trousers up. */
export const braces =
  ({ paint, from = 0.5, apart = 0.075 }: { paint: string; from?: number; apart?: number }): Wear =>
  (wearer) => ({
    lumps: [
      shell({
        over: on(wearer.body, ...trunk),
        thick: 0.024,
        within: both(between(heightOn(wearer, from), 9), (x) => Math.abs(Math.abs(x) - apart) - 0.02),
        paint,
      }),
    ],
  });

/** Round glasses pushed up on the forehead, on a strap round the head. */
export const goggles =
  ({
    paint = "Bark",
    glass = "Sky",
    rim = "Honey",
    y = 0.9,
    apart = 0.068,
  }: {
    paint?: string;
    glass?: string;
    rim?: string;
    y?: number;
    apart?: number;
  } = {}): Wear =>
  ({ body }) => {
    const head = on(body, "Head");
    let z = 0.4;
    while (z > 0 && clayDistance(head, apart, y, z) > 0.006) z -= 0.004;
    return {
      lumps: [
        shell({
          over: head,
          thick: 0.014,
          within: (_x, py, pz) => Math.abs(py - y - 0.02 + pz * 0.12) - 0.016,
          paint,
        }),
        ...pair((side) => [
          ball({
            at: [side * apart, y, z],
            radius: [0.056, 0.056, 0.03],
            turn: [-38, side * 14, 0],
            paint: rim,
            bone: "Head",
            blend: 0.003,
          }),
          ball({
            at: [side * (apart + 0.003), y + 0.012, z + 0.014],
            radius: [0.04, 0.04, 0.026],
            turn: [-38, side * 14, 0],
            paint: glass,
            bone: "Head",
            blend: 0.002,
          }),
        ]),
      ],
    };
  };
