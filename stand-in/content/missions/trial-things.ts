// What the key trials are named after: drums, arrows, lanes, lanterns, corners, and somebody who watches.
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, meshOf, paint, paintLight, place, turnToQuaternion } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import { type MapBuilder, noCollision, type Thing } from "../maps/builder";
import type { Spot } from "../maps/plan";
import { bud } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { lightOf } from "../maps/things";
import { missionGround } from "./field";
import { beam, timber } from "./works";

/** A barrel with a skin at each end, on a cradle, turned to whoever comes from the south; `wide` metres across. */
export function drum(wide: number, colour: Colour): Thing {
  const [r, long] = [wide / 2, wide * 0.7];
  const belly = lathe({
    profile: [[0, 0], [r * 0.9, 0.01], [r * 1.02, long * 0.1], [r * 1.12, long / 2], [r * 1.02, long * 0.9], [r * 0.9, long - 0.01], [0, long]],
    colour,
    sides: 12,
    crease: 35,
  }); // biome-ignore format: a profile
  const skin = mix(palette.Cream, palette.Sand, 0.3);
  const painted = paint(belly, ([x, y, z], _normal, now) => {
    const away = Math.hypot(x, z) / r;
    if (y > 0.02 && y < long - 0.02) return y < long * 0.12 || y > long * 0.88 ? palette.Honey : now;
    return away < 0.1 ? mix(skin, palette.Brick, 0.5) : skin;
  });
  const up = r * 1.12 + 0.35;
  const legs = [-1, 1].flatMap((x) =>
    [-1, 1].map((z) =>
      place(beam([0.18, up + 0.3, 0.18], [0, 0, 0]), {
        at: [x * r * 0.95, 0, (z * long) / 3],
        turn: [0, 0, x * 14],
      }),
    ),
  );
  const cradle = [-1, 1].map((z) => beam([wide * 1.1, 0.2, 0.2], [0, 0.4, (z * long) / 3]));
  return {
    mesh: paintLight(
      merge(place(painted, { at: [0, up, -long / 2], turn: [90, 0, 0] }), ...legs, ...cradle),
      { shade: 0.6 },
    ),
    solid: box({ size: [wide * 1.1, up + r, long], bevel: 0 }),
  };
}

/** An arrow that lies on the level ground and points outward from the middle, at an angle from the north. */
export function floorArrow(angle: number, away: number, size: number, colour: Colour): Mesh {
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  const points = pairs("-0.22 -1, 0.22 -1, 0.22 0.1, 0.62 0.1, 0 1, -0.62 0.1, -0.22 0.1").flatMap(
    ([u, v]) => {
      const [aside, ahead] = [u * size, away + v * size];
      return [sin * ahead + cos * aside, missionGround + 0.035, -(cos * ahead - sin * aside)];
    },
  );
  return meshOf(points, [0, 1, 2, 0, 2, 6, 6, 3, 4, 6, 4, 5, 2, 3, 6], colour);
}

/** A painted gate under a bowed beam, from which an arrow hangs; it looks to +z. */
export function arrowGate(turn: number, colour: Colour): Thing {
  const posts = [-1, 1].flatMap((side) => [
    ...[0, 1, 2, 3].map((i) =>
      beam([0.42, 0.95, 0.42], [side * 2.1, i * 0.95, 0], i % 2 ? palette.Cream : colour),
    ),
    place(bud([0.7, 0.8, 0.7], palette.Honey), { at: [side * 2.1, 4.5, 0] }),
  ]);
  const bow = tube({
    path: triples("-3 3.5 0, -1.5 3.85 0, 0 3.95 0, 1.5 3.85 0, 3 3.5 0"),
    radius: 0.2,
    colour: mix(colour, palette.Plum, 0.2),
    sides: 5,
    round: false,
  });
  const sign = slab({
    outline: pairs("-0.3 -1, 0.3 -1, 0.3 0.1, 0.8 0.1, 0 1.05, -0.8 0.1, -0.3 0.1"),
    depth: 0.18,
    colour,
  });
  return {
    mesh: paintLight(merge(...posts, bow, place(sign, { at: [0, 2.5, 0.1], turn: [0, 0, turn] })), {
      shade: 0.8,
    }),
    solid: merge(...[-2.1, 2.1].map((x) => beam([0.6, 3, 0.6], [x, 0, 0]))),
  };
}

/** A lantern of paper that hangs from a bent pole. */
export function paperLantern(glow: GlbMaterial, colour: Colour, tall = 3.2): Thing {
  const pole = tube({
    path: [[0, 0, 0], [0, tall * 0.8, 0], [0.25, tall, 0], [0.75, tall, 0]],
    radius: [0.1, 0.07, 0.06, 0.05],
    colour: palette.Bark,
    sides: 5,
    round: false,
  }); // biome-ignore format: a path
  const shine = mix(colour, [1, 0.95, 0.75], 0.45);
  const ball = paint(
    lathe({ profile: pairs("0.16 0, 0.4 0.2, 0.42 0.42, 0.16 0.62, 0 0.63"), colour, sides: 8, crease: 60 }),
    ([, y], _normal, now) => mix(now, shine, 1 - Math.abs(y - 0.3) * 2.4),
  );
  const at = [0.75, tall - 0.85, 0] as const;
  return {
    mesh: merge(
      paintLight(pole, { shade: 0.5 }),
      place(ball, { at }),
      place(bud([0.07, 0.3, 0.07], palette.Brick), { at: [0.75, tall - 0.97, 0] }),
    ),
    parts: [[lightOf([at[0], at[1] + 0.3, 0], 0.95, 3.2), glow]],
    solid: box({ size: [0.36, 3, 0.36], bevel: 0 }),
  };
}

/** So tall that whoever arrives still sees the owl's eyes below the top of his screen. */
const seekerScale = 0.64;

/** A stone owl on a pillar, who turns his head and sees everybody. */
export function seeker(builder: MapBuilder, spot: Spot): void {
  const [feathers, pale] = [mix(palette.Bark, palette.Plum, 0.25), mix(palette.Sand, palette.Cream, 0.4)];
  const body = merge(
    lathe({
      profile: pairs("1.5 0, 1.4 0.5, 1 0.7, 0.95 1.5, 1.2 1.7, 0 1.7"),
      colour: mix(palette.Stone, palette.Cream, 0.2),
      sides: 8,
      crease: 30,
    }),
    place(blob({ size: [2, 3, 1.8], colour: feathers, detail: 1 }), { at: [0, 3.1, 0] }),
    place(blob({ size: [1.35, 2.2, 0.8], colour: pale, detail: 1 }), { at: [0, 2.95, 0.6] }),
    ...[-1, 1].flatMap((side) => [
      place(blob({ size: [0.5, 2.2, 1.3], colour: mix(feathers, palette.Ink, 0.3), detail: 0 }), {
        at: [side * 0.98, 3.1, -0.1],
        turn: [8, 0, side * 8],
      }),
      place(bud([0.5, 0.3, 0.7], palette.Apricot), { at: [side * 0.42, 1.8, 0.75] }),
    ]),
  );
  builder.stand({ mesh: paintLight(body, { shade: 0.8 }), solid: box({ size: [2, 4, 2], bevel: 0 }) }, spot, {
    scale: seekerScale,
  });
  const disc = (radius: number, x: number, z: number, colour: Colour) =>
    place(lathe({ profile: pairs(`${radius} 0, ${radius * 0.9} 0.07, 0 0.1`), colour, sides: 10 }), {
      at: [x, 0.12, z],
      turn: [90, x * 22, 0],
    });
  const head = merge(
    blob({ size: [2.2, 1.7, 1.7], colour: feathers, detail: 1 }),
    ...[-0.5, 0.5].flatMap((x) => [
      disc(0.6, x, 0.66, pale),
      disc(0.4, x, 0.76, palette.Honey),
      disc(0.22, x, 0.87, palette.Ink),
      place(bud(0.13, palette.Snow), { at: [x + 0.1, 0.24, 1] }),
    ]),
    place(lathe({ profile: pairs("0.17 0, 0 0.5"), colour: palette.Apricot, sides: 4 }), {
      at: [0, -0.02, 0.8],
      turn: [130, 0, 0],
    }),
    ...triples("-0.78 0.52 26, 0.78 0.52 -26").map(([x, y, turn]) =>
      place(lathe({ profile: pairs("0.3 0, 0 0.85"), colour: feathers, sides: 4 }), {
        at: [x, y, 0],
        turn: [0, 0, turn],
      }),
    ),
  );
  const turns = [0, 0, 100, 100, 180, 180, 290, 290, 360];
  builder.nodes.push({
    name: "SeekerHead",
    at: builder.at(spot, 4.9 * seekerScale),
    scale: seekerScale,
    mesh: paintLight(head),
    extras: { defaultClip: "look" },
    children: [noCollision("SeekerHead")],
  });
  builder.loop("SeekerHead", "look", {
    path: "rotation",
    times: turns.map((_, i) => i * 1.3),
    values: turns.flatMap((degrees) => turnToQuaternion([0, degrees, 0]).toArray()),
  });
}

/** Two posts with a cloth between them, to run through. */
export function finish(wide: number, colours: readonly Colour[]): Thing {
  const posts = [-1, 1].map((side) => beam([0.28, 4.2, 0.28], [(side * wide) / 2, 0, 0], timber));
  const count = 12;
  const checks = Array.from({ length: count * 2 }, (_, i) =>
    beam(
      [wide / count, 0.45, 0.08],
      [((Math.floor(i / 2) + 0.5) / count - 0.5) * wide, 3.1 + (i % 2) * 0.45, 0],
      colours[(Math.floor(i / 2) + i) % colours.length],
    ),
  );
  return {
    mesh: paintLight(
      merge(
        ...posts,
        ...checks,
        ...[-1, 1].map((side) => place(bud(0.5, palette.Honey), { at: [(side * wide) / 2, 4.4, 0] })),
      ),
    ),
    solid: merge(...[-1, 1].map((side) => beam([0.4, 4, 0.4], [(side * wide) / 2, 0, 0]))),
  };
}
