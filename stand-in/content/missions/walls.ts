// What the yards and arenas are built of.
import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { box } from "../kit/shapes";
import type { Thing } from "../maps/builder";

export const teamColours = [palette.Brick, palette.Water, palette.Leaf, palette.Honey, palette.Plum];

/** Courses of large stones along x, under a red coping. */
export function stoneWall(long: number, tall: number, thick: number): Thing {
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
      const mesh = box({ size: [(to - from) * long, high, thick + shade * 0.06], colour, bevel: 0 });
      stones.push(place(mesh, { at: [((from + to) / 2 - 0.5) * long, row * high, 0] }));
    }
  const coping = box({
    size: [long + 0.16, 0.16, thick + 0.22],
    colour: mix(palette.Brick, palette.Apricot, 0.3),
    bevel: 0,
  });
  return {
    mesh: paintLight(merge(...stones, place(coping, { at: [0, tall - 0.16, 0] })), { shade: 0.5 }),
    solid: box({ size: [long, tall, thick], bevel: 0 }),
  };
}
