// The mole's cannon: a turning base, a barrel that pitches, two gears that run with it, and a seat behind.

import { type GlbNode, writeGlb } from "../kit/glb";
import { sampleClip } from "../kit/keyframes";
import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { palette } from "../kit/palette";
import { box, lathe, slab } from "../kit/shapes";
import { allRiders, seated } from "./rider";

type Axes = (x: number, y: number, z: number) => readonly [number, number, number];

/** Shapes are drawn upright, looking to +z; the parts have axes of their own, which the client turns them about. */
function inAxes(mesh: Mesh, axes: Axes): Mesh {
  const turned = (from: readonly number[]) => {
    const out: number[] = [];
    for (let i = 0; i < from.length; i += 3)
      out.push(...axes(from[i] ?? 0, from[i + 1] ?? 0, from[i + 2] ?? 0));
    return out;
  };
  return { ...mesh, positions: turned(mesh.positions), normals: turned(mesh.normals) };
}

/** The base: its z points up and its -x ahead. */
const baseAxes: Axes = (x, y, z) => [-z, -x, y];
const baseTurn = [-0.5, 0.5, 0.5, 0.5] as const;
/** The barrel points along its own z, and lies level when it is turned by -90 degrees about y. */
const barrelAxes: Axes = (x, y, z) => [y, -x, z];
const levelTurn = [0, -Math.SQRT1_2, 0, Math.SQRT1_2] as const;

const cog = (radius: number): Mesh => {
  const outline = Array.from({ length: 24 }, (_, i) => {
    const angle = (i / 24) * Math.PI * 2;
    const reach = i % 4 < 2 ? radius : radius * 0.78;
    return [Math.cos(angle) * reach, Math.sin(angle) * reach] as const;
  });
  return place(slab({ outline, depth: 0.07, colour: palette.Honey }), { turn: [0, 90, 0] });
};

const stand = merge(
  lathe({ profile: [[0.72, 0], [0.66, 0.1], [0.5, 0.16], [0.34, 0.34], [0, 0.36]], sides: 12, colour: palette.Bark }),
  lathe({ profile: [[0.69, 0.04], [0.69, 0.09]], sides: 12, colour: palette.Honey }),
); // biome-ignore format: a profile reads as one row

const carriage = merge(
  ...[-1, 1].map((side) =>
    place(box({ size: [0.1, 0.5, 0.5], bevel: 0.04, colour: palette.Brick, taper: [1, 0.6] }), {
      at: [side * 0.27, 0, 0.1],
    }),
  ),
  place(box({ size: [0.6, 0.12, 1], bevel: 0.04, colour: palette.Bark }), { at: [0, -0.04, -0.2] }),
  place(box({ size: [0.5, 0.1, 0.4], bevel: 0.04, colour: palette.Plum }), { at: [0, 0.06, -0.52] }),
);

const barrel = place(
  merge(
    lathe({ profile: [[0, -0.42], [0.17, -0.38], [0.22, -0.24], [0.2, 0.3], [0.17, 0.78], [0.23, 0.8], [0.23, 0.92], [0.15, 0.92], [0.13, 0.7], [0, 0.7]], sides: 12, colour: palette.Stone }),
    lathe({ profile: [[0.225, -0.06], [0.23, 0.04]], sides: 12, colour: palette.Honey }),
    lathe({ profile: [[0.2, 0.42], [0.205, 0.5]], sides: 12, colour: palette.Honey }),
    place(lathe({ profile: [[0.05, 0], [0.075, 0.05], [0, 0.1]], sides: 8, colour: palette.Honey }), { at: [0, -0.48, 0] }),
  ),
  { turn: [90, 0, 0] },
); // biome-ignore format: a profile reads as one row

export function cannonFile(name: string): Promise<Uint8Array> {
  const gear = (side: number, node: string): GlbNode => ({
    name: node,
    at: baseAxes(side * 0.37, 0.36, 0.16),
    mesh: inAxes(paintLight(cog(0.17)), baseAxes),
  });
  const turning: GlbNode = {
    name: "cannon1",
    at: [0, 0, 0.34],
    mesh: inAxes(paintLight(carriage), baseAxes),
    children: [
      {
        name: "cannon2",
        at: baseAxes(0, 0.42, 0.12),
        turn: levelTurn,
        mesh: inAxes(paintLight(barrel), barrelAxes),
      },
      gear(1, "gear1"),
      gear(-1, "gear2"),
      // The seat stands upright again, whatever the axes of what carries it.
      {
        name: "m_seat",
        at: baseAxes(0, 0.14, -0.52),
        turn: [0.5, -0.5, -0.5, 0.5],
        children: allRiders(seated),
      },
    ],
  };
  const base: GlbNode = { name: "turretBase", turn: baseTurn, children: [turning] };
  const rise = (at: number) => (at < 0.6 ? at / 0.6 : 1 + Math.sin((at - 0.6) * 7.85) * 0.12);
  return writeGlb({
    nodes: [
      {
        name,
        children: [
          { name: "m_stand", turn: [0, 180, 0], mesh: paintLight(stand, { shade: 0.3 }), children: [base] },
        ],
      },
    ],
    clips: [
      sampleClip({
        name: `${name}|root`,
        length: 1,
        keys: 1,
        pose: () => ({ m_stand: { scale: [1, 1, 1] } }),
      }),
      sampleClip({
        name: `${name}|create`,
        length: 0.8,
        keys: 10,
        pose: (at) => ({ m_stand: { scale: [rise(at), rise(at), rise(at)] } }),
      }),
      sampleClip({
        name: `${name}|fire`,
        length: 0.6,
        keys: 10,
        pose: (at) => ({
          m_stand: { scale: [1 + kick(at) * 0.08, 1 - kick(at) * 0.14, 1 + kick(at) * 0.08] },
        }),
      }),
    ],
  });
}

/** The whole cannon ducks when it fires. */
const kick = (at: number): number =>
  at < 0.15 ? at / 0.15 : Math.exp(-(at - 0.15) * 5) * Math.cos((at - 0.15) * 12);
