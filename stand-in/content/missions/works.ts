// What moves in a story's map when its script says so: a gate that sinks, a lever, and what else a mill is made of.
import { type Mesh, merge, paintLight, place, turnToQuaternion, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab } from "../kit/shapes";
import { type MapBuilder, noCollision, type Thing } from "../maps/builder";
import type { Spot } from "../maps/plan";
import { bud } from "../maps/plants";
import { pairs } from "../maps/points";

export const timber = mix(palette.Bark, palette.Apricot, 0.2);

export const beam = (size: Vec3, at: Vec3, colour: Colour = timber): Mesh =>
  place(box({ size, colour, bevel: 0 }), { at });

/** As deep as the posts: monsters strike over 1.4 m, and must not reach anybody through the bars. */
const gateDepth = 1;

/** Bars between two posts, along x. Its clip "open" lets all of it into the ground, so that nothing stays in the way. */
export function sinkingGate(builder: MapBuilder, name: string, spot: Spot, wide: number, tall: number): void {
  const count = Math.round(wide / 0.6);
  const bars = Array.from({ length: count }, (_, i) =>
    beam([0.2, tall + (i % 2) * 0.2, 0.14], [((i + 0.5) / count - 0.5) * wide, 0, 0]),
  );
  const rails = [0.25, 0.75].map((share) => beam([wide, 0.2, 0.22], [0, share * tall, 0], palette.Brick));
  const sides = [-1, 1].map((side) => side * (wide / 2 + 0.3));
  const posts = sides.map((x) => beam([0.7, tall + 0.6, gateDepth], [x, 0, 0], palette.Stone));
  const knobs = sides.map((x) => place(bud(0.7, palette.Honey), { at: [x, tall + 0.85, 0] }));
  const at = builder.at(spot);
  builder.nodes.push({
    name,
    at,
    mesh: paintLight(merge(...bars, ...rails, ...posts, ...knobs), { shade: 0.5 }),
    extras: { defaultClip: "open" },
    children: [
      {
        name: `${name}_bars`,
        mesh: merge(beam([wide, tall, gateDepth], [0, 0, 0]), ...posts),
        extras: { collider: true },
      },
    ],
  });
  const values = [0, 0.12, -tall - 1.3].flatMap((up) => [at[0], at[1] + up, at[2]]);
  builder.clips.push({
    name: `${name}|open`,
    tracks: [{ node: name, path: "translation", times: [0, 0.25, 1.4], values }],
  });
}

/** With the clip "pull". */
export function oldLever(builder: MapBuilder, spot: Spot): void {
  const foot = beam([0.7, 0.5, 0.9], [0, 0, 0], palette.Stone);
  builder.stand({ mesh: paintLight(foot, { shade: 0.3 }), solid: foot }, spot);
  const handle = merge(
    beam([0.12, 1.1, 0.12], [0, 0, 0]),
    place(bud(0.34, palette.Brick), { at: [0, 1.15, 0] }),
  );
  builder.nodes.push({
    name: "OldLever",
    at: builder.at(spot, 0.4),
    turn: [-35, 0, 0],
    mesh: paintLight(handle),
    extras: { defaultClip: "pull", manual: true },
    children: [noCollision("OldLever")],
  });
  const values = [-35, 48, 40].flatMap((degrees) => turnToQuaternion([degrees, 0, 0]).toArray());
  builder.clips.push({
    name: "OldLever|pull",
    tracks: [{ node: "OldLever", path: "rotation", times: [0, 0.3, 0.45], values }],
  });
}

/** A water wheel that turns about z. */
export function waterWheel(radius: number): Mesh {
  const side = 2 * radius * Math.tan(Math.PI / 10);
  const pieces = Array.from({ length: 10 }, (_, i) =>
    place(
      merge(
        ...[-0.45, 0.45].map((z) => beam([side, 0.26, 0.12], [0, radius - 0.26, z], palette.Bark)),
        beam([0.12, 0.8, 1.1], [0, radius - 0.5, 0], i % 2 ? timber : palette.Brick),
        beam([0.16, radius - 0.3, 0.16], [0, 0, 0]),
      ),
      { turn: [0, 0, i * 36] },
    ),
  );
  return paintLight(merge(...pieces, bud([0.9, 0.9, 1.6], palette.Honey)));
}

/** Three sacks of flour. */
export function sacks(seed: number): Thing {
  const heap = pairs("0 0, 0.75 0.2, 0.3 -0.65").flatMap(([x, z], i) => {
    const colour = mix(palette.Cream, palette.Sand, 0.3 * i);
    return [
      place(blob({ size: [0.85, 1.05, 0.8], colour, detail: 1, seed: seed + i }), { at: [x, 0.42, z] }),
      place(bud([0.34, 0.3, 0.34], palette.Sand), { at: [x, 1, z] }),
    ];
  });
  return { mesh: paintLight(merge(...heap), { shade: 0.4 }), solid: beam([1.5, 1.5, 1.4], [0.35, 0, -0.2]) };
}

/** A round slab. */
export const disc = (radius: number, tall: number, colour: Colour): Mesh =>
  lathe({ profile: pairs(`${radius} 0, ${radius} ${tall}, 0 ${tall}`), colour, sides: 12, crease: 30 });

/** A toothed wheel that stands in the x-y plane. */
export function gear(radius: number, colour: Colour, teeth = 9): Mesh {
  const outline = Array.from({ length: teeth * 4 }, (_, i) => {
    const angle = ((i - 0.5) / (teeth * 4)) * Math.PI * 2;
    const reach = i % 4 < 2 ? radius : radius * 0.78;
    return [Math.sin(angle) * reach, -Math.cos(angle) * reach] as const;
  });
  const hub = lathe({
    profile: pairs(`${radius * 0.3} 0, ${radius * 0.24} 0.24, 0 0.24`),
    colour: mix(colour, palette.Ink, 0.4),
    sides: 6,
  });
  return merge(slab({ outline, depth: 0.24, colour }), place(hub, { turn: [90, 0, 0] }));
}
