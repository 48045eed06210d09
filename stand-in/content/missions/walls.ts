// What the yards and arenas are built of.
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box } from "../kit/shapes";
import { type Thing, withoutSide } from "../maps/builder";

export const teamColours = [palette.Brick, palette.Water, palette.Leaf, palette.Honey, palette.Plum];

/** A stone between others shows two faces and a little of its rim, so eight vertices do. It is shaded as if it bulged. */
function walledIn([long, high, thick]: Vec3, colour: Colour): Mesh {
  const corners = [-1, 1].flatMap((z) => [-1, 1].flatMap((y) => [-1, 1].map((x) => [x, y, z])));
  const faces = [[4, 5, 7, 6], [1, 0, 2, 3], [6, 7, 3, 2], [0, 1, 5, 4], [5, 1, 3, 7], [0, 4, 6, 2]]; // biome-ignore format: a table
  return {
    positions: corners.flatMap(([x, y, z]) => [(x * long) / 2, ((y + 1) * high) / 2, (z * thick) / 2]),
    normals: corners.flatMap(([x, y, z]) => [0.08 * x, 0.12 * y, 0.99 * z]),
    colours: corners.flatMap(() => colour),
    uvs: [],
    indices: faces.flatMap(([a, b, c, d]) => [a, b, c, a, c, d]),
  };
}

/** Courses of large stones along x, under a coping of old brick. Nobody sees the ends of one that goes on in others. */
export function stoneWall(long: number, tall: number, thick: number, goesOn = false): Thing {
  const courses = Math.max(1, Math.round(tall / (tall > 4 ? 1.3 : 0.75)));
  const high = (tall - 0.16) / courses;
  const count = Math.max(1, Math.round(long / (high * 2.6)));
  const stones: Mesh[] = [];
  for (let row = 0; row < courses; row++)
    for (let i = row % 2 ? -0.5 : 0; i < count; i++) {
      const [from, to] = [Math.max(0, i) / count, Math.min(count, i + 1) / count];
      const shade = Math.sin(row * 4.1 + i * 2.3 + long);
      const colour = mix(
        palette.Stone,
        shade > 0 ? palette.Cream : palette.Plum,
        Math.abs(shade) * (shade > 0 ? 0.35 : 0.12),
      );
      const size = [(to - from) * long, high, thick + shade * 0.06] as const;
      const isEnd = !goesOn && (from === 0 || to === 1);
      const mesh = isEnd ? box({ size, colour, bevel: 0 }) : walledIn(size, colour);
      stones.push(place(mesh, { at: [((from + to) / 2 - 0.5) * long, row * high, 0] }));
    }
  const top = box({
    size: [long + 0.16, 0.16, thick + 0.22],
    colour: mix(mix(palette.Brick, palette.Stone, 0.55), palette.Plum, 0.12),
    bevel: 0,
  });
  const coping = goesOn ? withoutSide(withoutSide(top, [1, 0, 0]), [-1, 0, 0]) : top;
  return {
    mesh: paintLight(merge(...stones, place(coping, { at: [0, tall - 0.16, 0] })), { shade: 0.5 }),
    solid: box({ size: [long, tall, thick], bevel: 0 }),
  };
}
