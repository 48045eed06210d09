// Parts for those who fight from afar: things that fly, fall and whirl, circles to cast in, and parts that come late.
import type { Mesh, Vec3 } from "../kit/mesh";
import type { Colour } from "../kit/palette";
import { cards, type Effect, type Part, ribbon, ring, sparks } from "./parts";
import { spins, travels, whileCasting } from "./props";
import { disc, effect } from "./strokes";
import { burst } from "./templates";

type Fields = Readonly<Record<string, unknown>>;

/** The field of each component that says when it begins or ends. */
// biome-ignore format: a table
const clocks: Readonly<Record<string, string>> = {
  ImageEmitter: "Delay", RingEmitter: "Delay", LineEmitter: "Delay", VortexEmitter: "Delay", EmitterControl: "Delay",
  AlphaTimer: "FadeDelay", EffectControl: "life",
};

function shifted(name: string, fields: Fields, seconds: number): Fields {
  const clock = clocks[name];
  if (clock) return { ...fields, [clock]: Number(fields[clock] ?? 0) + seconds };
  if (name !== "shuriken") return fields;
  if (fields["loop"]) return { ...fields, delay: seconds };
  const bursts = (fields["bursts"] as number[][]).map(([at = 0, count]) => [at + seconds, count]);
  return { ...fields, len: 1 + seconds, bursts };
}

/** The same parts, so many seconds later. */
export const late = (seconds: number, ...parts: Part[]): Part[] =>
  parts.map((part) => ({
    ...part,
    keys: part.keys?.map((keys) => ({ ...keys, times: [...keys.times].map((time) => time + seconds) })),
    c:
      part.c &&
      Object.fromEntries(
        Object.entries(part.c).map(([name, fields]) => [name, shifted(name, fields as Fields, seconds)]),
      ),
    k: part.k && late(seconds, ...part.k),
  }));

export const body = (mesh: Mesh): Part => ({ name: "body", mesh });

/** They go from one place to another, and are gone when they are there. */
export const crosses = (from: Vec3, to: Vec3, seconds: number, ...parts: Part[]): Part => ({
  ...travels(seconds, [from, to], ...parts),
  c: { EffectControl: { life: seconds, afterLife: 0.05 } },
});

export const whirls = (period: number, ...parts: Part[]): Part => spins(period, [0, 1, 0], ...parts);

/** They swell to their size, stay, and shrink away at the end of the life. */
export const swells = (growing: number, life: number, ...parts: Part[]): Part => ({
  name: "swells",
  keys: [
    {
      path: "scale",
      times: [0, growing, Math.max(growing + 0.01, life - 0.2), life + 0.02],
      values: [0.01, 1, 1, 0.001].flatMap((size) => [size, size, size]),
    },
  ],
  k: parts,
});

/** What a flying thing leaves behind. */
export const wake = (of: Colour, tex: string, size: number): Part[] => [
  ribbon(of, size, 0.3),
  sparks(of, {
    tex,
    rate: [30, 36],
    energy: [0.25, 0.5],
    size: [0.6 * size, size],
    box: [0.2 * size, 0.2 * size, 0.2 * size],
    speed: [0, 0, 0],
    life: 0,
  }),
];

/** A light that stays, round whatever it is put on. */
export const shine = (of: Colour, size: number, tex = "glow"): Part =>
  cards(of, {
    tex,
    number: 3,
    time: 0.3,
    life: 0.3,
    size: [size, size],
    box: [0, 0, 0],
    speed: 0,
    repeat: true,
  });

export const castCircle = (of: Colour, tex: string): Effect =>
  whileCasting([
    disc(of, 1.1, 0),
    ring(of, { from: 1.7, to: 0.5, wide: 0.25, life: 1, repeat: true, up: 0.14 }),
    sparks(of, { tex, rate: [9, 11], size: [0.25, 0.4], box: [1, 0.1, 1], life: 0 }),
  ]);

/** Pictures that burst from a point. */
export const scatter = (
  of: Colour,
  tex: string,
  number: number,
  speed: number,
  size = 0.45,
  life = 0.6,
): Part =>
  cards(of, {
    tex,
    number,
    time: 0,
    life,
    size: [size, 0.4 * size],
    box: [0.2, 0.2, 0.2],
    speed,
    // Whoever stands in the smoke stays in sight.
    strength: tex === "smoke" ? 0.55 : 1,
  });

export const flare = (of: Colour, size: number, ...parts: Part[]): Effect =>
  effect(0.6, [burst(of, size).tree, ...parts]);

/** Pictures that drift over a whole field; a negative speed lets them fall. */
export const weather = (
  of: Colour,
  tex: string,
  radius: number,
  life: number,
  speed: Vec3,
  size = 0.5,
): Part =>
  sparks(of, {
    tex,
    rate: [10 * radius, 12 * radius],
    energy: [0.7, 1.1],
    size: [0.6 * size, size],
    box: [0.85 * radius, 0.5, 0.85 * radius],
    speed,
    life,
    at: [0, speed[1] < 0 ? -0.8 * speed[1] : 0.4, 0],
  });
