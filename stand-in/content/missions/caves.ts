// What grows under the earth: pillars of rock, and crystals that shine.
import type { GlbMaterial } from "../kit/glb";
import { merge, paint, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { lathe } from "../kit/shapes";
import { type MapBuilder, noCollision, type Thing } from "../maps/builder";
import { water } from "../maps/materials";
import type { Spot } from "../maps/plan";
import { bud } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { pondSurface } from "../maps/shores";
import { lightOf } from "../maps/things";

export const caveRock = mix(palette.Plum, palette.Stone, 0.35);

/** Where still water ends in the dark. */
export const stillRim = mix(palette.Water, caveRock, 0.35);

export function crag(seed: number, radius: number, tall: number): Thing {
  const colour = mix(caveRock, seed % 2 ? palette.Night : palette.Water, 0.1 + (seed % 3) * 0.07);
  const shape = (profile: string) =>
    place(lathe({ profile: pairs(profile), colour, sides: 6, crease: 20 }), {
      scale: [radius, tall, radius],
      turn: [0, seed * 37, 0],
    });
  // Each of its edges belongs to another age of the mountain.
  const layers = [palette.Night, palette.Sand, palette.Plum, palette.Apricot, palette.Stone];
  const mesh = shape("1.1 -0.1, 0.95 0.3, 0.62 0.45, 0.5 0.75, 0 1");
  const banded = paint(mesh, ([, y], _normal, now) =>
    mix(now, layers[(Math.round((y / tall) * 9) + seed + layers.length) % layers.length], 0.26),
  );
  return {
    mesh: paintLight(banded, { shade: 1.5 }),
    solid: shape("1.1 -0.1, 0.95 0.3, 0.62 0.45, 0 0.45"),
  };
}

export function crystals(colour: Colour, glow?: GlbMaterial): Thing {
  const shards = triples("0 1.9 0, 24 1.2 70, 30 0.9 200, 20 1.3 300").map(([lean, tall, turn], i) => {
    const profile = pairs(`0.16 0, 0.28 ${tall * 0.7}, 0 ${tall}`);
    const shard = lathe({ profile, colour: mix(colour, palette.Snow, i * 0.12), sides: 5, crease: 20 });
    return place(place(shard, { turn: [lean, 0, 0], at: [0, 0, i ? 0.2 : 0] }), { turn: [0, turn, 0] });
  });
  const foot = lathe({ profile: pairs("0.8 0, 0.5 0.3, 0 0.35"), colour: caveRock, sides: 6, crease: 20 });
  const mesh = merge(...shards);
  const solid = lathe({ profile: pairs("0.6 0, 0.6 1.8, 0 1.8"), sides: 5 });
  return {
    mesh: paintLight(merge(foot, mesh)),
    parts: glow && [[lightOf([0, 1, 0], 1.6, 3.4), glow]],
    solid,
  };
}

/** A drop that falls from the dark again and again, into the puddle that it has made. */
export function drip(builder: MapBuilder, n: number, spot: Spot): void {
  const name = `Drip${n}`;
  const puddle = pondSurface((angle) => 1.1 + (n % 3) * 0.3 + Math.sin(angle * 2 + n) * 0.25, 12, stillRim);
  builder.add(place(puddle, { at: builder.at(spot, 0.04) }), water);
  const above = builder.at(spot, 9);
  builder.nodes.push({
    name,
    at: above,
    mesh: bud([0.09, 0.34, 0.09], mix(palette.Sky, palette.Snow, 0.5)),
    extras: { defaultClip: "fall" },
    children: [noCollision(name)],
  });
  const [x, y, z] = above;
  const heights = [0, -0.2, -2.2, -9.3, -9.3];
  builder.loop(name, "fall", {
    path: "translation",
    times: [0, 0.3, 0.75, 1.4, 2.2 + (n % 3) * 0.7],
    values: heights.flatMap((up) => [x, y + up, z]),
  });
}
