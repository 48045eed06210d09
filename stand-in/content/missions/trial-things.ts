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

/** A standing stone with an arrow on its face, which looks to +z. */
export function arrowStone(turn: number, colour: Colour): Thing {
  const stone = lathe({
    profile: pairs("1.15 0, 1.05 1.4, 0.8 2.9, 0 3.3"),
    colour: palette.Stone,
    sides: 6,
    crease: 30,
  });
  const arrow = slab({
    outline: pairs("-0.16 -0.6, 0.16 -0.6, 0.16 0.1, 0.45 0.1, 0 0.62, -0.45 0.1, -0.16 0.1"),
    depth: 0.16,
    colour,
  });
  return {
    mesh: paintLight(
      merge(place(stone, { scale: [1, 1, 0.55] }), place(arrow, { at: [0, 1.5, 0.56], turn: [-6, 0, turn] })),
      { shade: 0.8 },
    ),
    solid: box({ size: [1.9, 3, 1.1], bevel: 0 }),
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

/** A stone owl on a pillar, who turns his head and sees everybody. */
export function seeker(builder: MapBuilder, spot: Spot): void {
  const rock = mix(palette.Stone, palette.Cream, 0.2);
  const pillar = merge(
    lathe({
      profile: pairs("1.5 0, 1.4 0.5, 0.95 0.7, 0.85 2.2, 1.25 2.5, 1.2 2.8, 0 2.8"),
      colour: rock,
      sides: 8,
      crease: 30,
    }),
    place(blob({ size: [1.7, 1.9, 1.5], colour: mix(palette.Stone, palette.Plum, 0.3), detail: 1 }), {
      at: [0, 3.6, 0],
    }),
  );
  builder.stand(
    { mesh: paintLight(pillar, { shade: 0.8 }), solid: box({ size: [2, 4, 2], bevel: 0 }) },
    spot,
  );
  const eye = (x: number) =>
    merge(
      place(lathe({ profile: pairs("0.42 0, 0.4 0.1, 0 0.12"), colour: palette.Honey, sides: 10 }), {
        at: [x, 0.1, 0.62],
        turn: [90, 0, 0],
      }),
      place(lathe({ profile: pairs("0.2 0, 0 0.06"), colour: palette.Ink, sides: 8 }), {
        at: [x, 0.1, 0.74],
        turn: [90, 0, 0],
      }),
    );
  const head = merge(
    blob({ size: [1.75, 1.3, 1.35], colour: mix(palette.Stone, palette.Plum, 0.22), detail: 1 }),
    eye(-0.42),
    eye(0.42),
    place(lathe({ profile: pairs("0.13 0, 0 0.4"), colour: palette.Apricot, sides: 4 }), {
      at: [0, -0.02, 0.66],
      turn: [120, 0, 0],
    }),
    ...triples("-0.62 0.5 24, 0.62 0.5 -24").map(([x, y, turn]) =>
      place(lathe({ profile: pairs("0.22 0, 0 0.62"), colour: palette.Stone, sides: 4 }), {
        at: [x, y, 0],
        turn: [0, 0, turn],
      }),
    ),
  );
  const turns = [0, 0, 100, 100, 180, 180, 290, 290, 360];
  builder.nodes.push({
    name: "SeekerHead",
    at: builder.at(spot, 4.9),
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
