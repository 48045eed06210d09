// What can be found in a mission's map: herbs for rabbits, treasure boxes for cats. Nobody bumps into either.
import { type Mesh, merge, paintLight, place, turnToQuaternion } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, tube } from "../kit/shapes";
import { type MapBuilder, noCollision } from "../maps/builder";
import { type Spot, towards } from "../maps/plan";
import { bud } from "../maps/plants";

const herbOf = (berry: Colour): Mesh =>
  merge(
    ...[0, 90, 180, 270].map((turn) =>
      place(place(bud([0.17, 0.46, 0.05], mix(palette.Pine, palette.Leaf, 0.4)), { at: [0, 0.2, 0] }), {
        turn: [42, turn, 0],
      }),
    ),
    ...[0, 120, 240].map((turn, i) =>
      place(place(bud(0.17, berry), { at: [0, 0.3 + i * 0.07, 0.07] }), { turn: [0, turn, 0] }),
    ),
  );

const herbs = { Herb_r: herbOf(palette.Brick), Herb_b: herbOf(mix(palette.Water, palette.Plum, 0.2)) };

export function growHerbs(builder: MapBuilder, name: keyof typeof herbs, spots: readonly Spot[]): void {
  for (const spot of spots) {
    const children = [noCollision(`Herb${builder.nodes.length}`)];
    builder.nodes.push({
      name,
      at: builder.at(spot),
      turn: [0, spot[0] * 40, 0],
      mesh: herbs[name],
      children,
    });
  }
}

/** Boxes of one kind share their name; each has a lid and a clip of its own. */
export function hideTreasure(builder: MapBuilder, kind: 1 | 2 | 3, spot: Spot, up = 0): void {
  const name = `TreasueBox${kind}`;
  const lid = `Lid${builder.nodes.length}`;
  const wood = [palette.Bark, palette.Brick, palette.Plum][kind - 1];
  const bands = (make: (x: number) => Mesh): Mesh[] => [-0.28, 0.28].map(make);
  const vault = (from: number, to: number, radius: number, colour: Colour | undefined): Mesh =>
    place(
      tube({
        path: [
          [from, 0, 0],
          [to, 0, 0],
        ],
        radius,
        colour,
        sides: 8,
        round: false,
      }),
      { at: [0, 0, 0.3], scale: [1, 0.7, 1] },
    );
  const body = merge(
    box({ size: [0.9, 0.46, 0.6], colour: wood, bevel: 0.04 }),
    ...bands((x) =>
      place(box({ size: [0.1, 0.46, 0.64], colour: palette.Honey, bevel: 0 }), { at: [x, 0, 0] }),
    ),
    place(bud([0.16, 0.2, 0.1], palette.Honey), { at: [0, 0.38, 0.31] }),
  );
  const top = merge(
    vault(-0.46, 0.46, 0.31, wood),
    ...bands((x) => vault(x - 0.05, x + 0.05, 0.33, palette.Honey)),
  );
  builder.nodes.push({
    name,
    at: builder.at(spot, up),
    turn: [0, towards(spot, [0, 0]), 0],
    mesh: paintLight(body, { shade: 0.2 }),
    extras: { defaultClip: "open" },
    children: [
      { name: lid, at: [0, 0.46, -0.3], mesh: paintLight(top), children: [noCollision(lid)] },
      noCollision(`${lid}_box`),
    ],
  });
  const values = [0, -12, -4, -118, -100].flatMap((degrees) => turnToQuaternion([degrees, 0, 0]).toArray());
  builder.clips.push({
    name: `${name}|open`,
    tracks: [{ node: lid, path: "rotation", times: [0, 0.15, 0.35, 0.75, 1], values }],
  });
}
