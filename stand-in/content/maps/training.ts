// What fighters leave before their tents: targets, racks of weapons, straw men, shields on a stand.
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, lathe, slab } from "../kit/shapes";
import type { Thing } from "./builder";
import { bud } from "./plants";
import { pairs } from "./points";

const wood = mix(palette.Bark, palette.Apricot, 0.12);
const steel = mix(palette.Stone, palette.Sky, 0.45);
const straw = mix(palette.Honey, palette.Sand, 0.4);

const beam = (size: Vec3, at: Vec3, turn: Vec3 = [0, 0, 0], colour: Colour = wood): Mesh =>
  place(box({ size, colour, bevel: 0 }), { at, turn });

/** A round of straw on three legs, with rings to aim at and an arrow that has hit. */
export function target(ring: Colour): Thing {
  const disc = (radius: number, deep: number, colour: Colour): Mesh =>
    lathe({ profile: [[radius, 0], [radius, deep], [0, deep + 0.01]], colour, sides: 12, crease: 30 }); // biome-ignore format: a profile
  const face = merge(
    disc(0.78, 0.24, straw),
    disc(0.6, 0.26, palette.Cream),
    disc(0.4, 0.28, ring),
    disc(0.17, 0.3, palette.Honey),
    beam([0.04, 0.62, 0.04], [0.1, 0.28, 0.12], [10, 0, -6], palette.Bark),
    beam([0.13, 0.14, 0.02], [0.16, 0.82, 0.22], [10, 40, -6], palette.Rose),
  );
  const legs = [
    beam([0.1, 2.3, 0.1], [-0.62, -0.1, 0.08], [-8, 0, -14]),
    beam([0.1, 2.3, 0.1], [0.62, -0.1, 0.08], [-8, 0, 14]),
    beam([0.1, 2.2, 0.1], [0, -0.1, -0.85], [22, 0, 0]),
  ];
  return {
    mesh: paintLight(merge(place(face, { at: [0, 1.25, 0], turn: [82, 0, 0] }), ...legs), { shade: 0.5 }),
    solid: box({ size: [1.5, 2, 0.9], bevel: 0 }),
  };
}

/** Swords, a spear and an axe lean on a bar; a shield in the guild's colour hangs on it. */
export function weaponRack(cloth: Colour, sign: Colour = palette.Cream): Thing {
  const blade = (x: number) => [
    beam([0.1, 1, 0.03], [x, 0.36, 0.2], [-14, 0, 0], steel),
    beam([0.32, 0.06, 0.08], [x, 0.34, 0.21], [-14, 0, 0], palette.Honey),
    beam([0.06, 0.26, 0.06], [x, 0.1, 0.28], [-14, 0, 0], palette.Bark),
  ];
  const shield = merge(
    slab({
      outline: pairs("0 -0.5, 0.4 -0.05, 0.42 0.42, -0.42 0.42, -0.4 -0.05"),
      depth: 0.1,
      colour: cloth,
    }),
    place(bud([0.3, 0.3, 0.12], sign), { at: [0, 0.08, 0.06] }),
  );
  const mesh = merge(
    ...[-1, 1].map((side) => beam([0.14, 1.4, 0.14], [side * 1.05, -0.1, 0])),
    beam([2.4, 0.12, 0.14], [0, 1.14, 0]),
    beam([2.2, 0.1, 0.3], [0, 0.1, 0.2]),
    ...[-0.8, -0.46].flatMap(blade),
    beam([0.06, 2.1, 0.06], [-0.1, 0.1, 0.24], [-12, 0, 0]),
    place(bud([0.16, 0.5, 0.06], steel), { at: [-0.1, 2.3, -0.24], turn: [-12, 0, 0] }),
    place(shield, { at: [0.56, 0.92, 0.14] }),
  );
  return { mesh: paintLight(mesh, { shade: 0.4 }), solid: box({ size: [2.3, 1.6, 0.6], bevel: 0 }) };
}

/** To try a sword on. */
export function strawMan(): Thing {
  const mesh = merge(
    beam([0.14, 1.9, 0.14], [0, 0, 0], undefined, palette.Bark),
    beam([1.3, 0.16, 0.16], [0, 1.2, 0], undefined, palette.Bark),
    place(box({ size: [0.6, 0.86, 0.42], colour: palette.Honey, bevel: 0.14 }), { at: [0, 0.72, 0] }),
    place(box({ size: [0.44, 0.44, 0.4], colour: mix(palette.Honey, palette.Cream, 0.4), bevel: 0.14 }), {
      at: [0, 1.66, 0],
    }),
  );
  return { mesh: paintLight(mesh, { shade: 0.4 }), solid: box({ size: [0.6, 2, 0.6], bevel: 0 }) };
}
