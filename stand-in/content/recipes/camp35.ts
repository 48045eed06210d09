// Underground Camp: the diggings go on in a cave, by the light of lamps and crystals.
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { box, lathe } from "../kit/shapes";
import type { MapBuilder, Thing } from "../maps/builder";
import { moor } from "../maps/camps";
import { cart, ore, ores, pitProps, rails, strewOre } from "../maps/diggings";
import { makeTown, type TownSpec } from "../maps/make-town";
import { card, water } from "../maps/materials";
import { tent } from "../maps/monuments";
import { circle, lane, rolling, type Spot, smooth, towards, union } from "../maps/plan";
import { pairs } from "../maps/points";
import { crate, lightOf, stall } from "../maps/things";
import { caveRock, crag, crystals } from "../missions/caves";
import { toadstools } from "../missions/outdoors";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

/**
 * Builds the map of a cave and writes it as one glb file. The ways, the rails and the pool are
 * named once and used by the ground, the colours and the furnishing alike, so a change to one of
 * them carries through most of the map. The cave has no closed shell: the ground rises towards the
 * rim, a ring of crags stands round it, and cones hang overhead without a roof to hold them.
 */
const edge = 31;
/**
 * Lane, rails, cart and tunnels all lie on this z, and the ring of crags leaves its gaps here.
 */
const railsAt = -11;
const pool: Spot = [-3, 21];
const ship: Spot = [15.5, 15.5];

const ways = union(
  circle(0, 1, 7.5),
  lane(pairs("0 0, 3 -7, 4 -16, 4 -24"), 4.4),
  lane(pairs("0 0, 6 7, 13 12"), 3.6),
  lane(pairs("0 0, -6 7, -11 9"), 3),
  lane([[-27, railsAt], [0, railsAt], [27, railsAt]], 3.4), // biome-ignore format: three points
);

/**
 * The ground rolls only away from the ways, growing over six metres, and rises by 5 between 25 and
 * 40 metres from the middle. The last term digs the pool: full depth within 2.6 metres, nothing
 * beyond 5.6. The factor 1.25 makes it an oval, which the water matches with its scale of 0.8.
 */
const height = (x: number, z: number): number =>
  townGround +
  rolling(x, z, 35) * 0.2 * smooth(0, 6, ways(x, z)) +
  smooth(25, 40, Math.hypot(x, z)) * 5 -
  smooth(5.6, 2.6, Math.hypot(x - pool[0], (z - pool[1]) * 1.25)) * 0.56;

/** Where the rails go into the rock: timber round a hole. */
function tunnel(builder: MapBuilder, glow: GlbMaterial, side: 1 | -1): void {
  const x = side * 26.5;
  // Turns the front of the timber to the middle of the cave: -90 at the eastern end and 90 at the
  // western.
  const turn = side * -90;
  builder.stand(pitProps(4.2, 4.2), [x, railsAt], { turn });
  // A nearly black board stands in for the depth of the tunnel, and its solid stops people there.
  // The lamp is 1.2 in front of it, which brings it back to the timber.
  const hole: Thing = {
    mesh: box({ size: [4.4, 4, 0.3], colour: [0.03, 0.03, 0.06], bevel: 0 }),
    solid: box({ size: [5, 4, 0.6], bevel: 0 }),
    parts: [[lightOf([1.4, 3.3, 1.2], 0.8, 2.6), glow]],
  };
  builder.stand(hole, [x + side * 1.4, railsAt], { turn });
  // A crag on each side of the opening covers the edges of the board. The seeds are 2 and 3 in the
  // west, 4 and 5 in the east, so all four differ.
  for (const [i, away] of [4.6, -4.6].entries())
    builder.stand(crag(i + side + 3, 3, 9), [x + side * 1.2, railsAt + away], { up: -0.4 });
}

/** Hangs from a roof that is too high to be seen. */
function stalactites(builder: MapBuilder, spots: readonly Spot[]): void {
  // The profile starts at radius 0, so the point is at the bottom and is what gets placed. Points
  // hang 9.5 to 13.4 above the ground level, and the scale only lengthens the cone upwards from
  // there.
  const cones: Mesh[] = spots.map(([x, z], i) =>
    place(
      lathe({
        profile: [[0, 0], [0.5, 2.2], [1.3, 6.5], [1.5, 9]],
        colour: mix(caveRock, palette.Night, 0.25 + (i % 3) * 0.1),
        sides: 6,
        crease: 20,
      }),
      { at: [x, townGround + 9.5 + (i % 4) * 1.3, -z], scale: 0.8 + (i % 3) * 0.3, turn: [0, i * 50, 0] },
    ),
  ); // biome-ignore format: a profile in a line
  builder.add(paintLight(merge(...cones)), { name: "Roof" });
}

const cave: TownSpec = {
  id: 35,
  height,
  patches: [
    { shape: circle(...pool, 5), colour: mix(caveRock, palette.Water, 0.3), play: 0.2 },
    { shape: ways, colour: mix(palette.Stone, palette.Plum, 0.34), play: 0.2 },
  ],
  paved: union(ways, circle(...pool, 5)),
  accent: palette.Honey,
  base: mix(caveRock, palette.Night, 0.3),
  hills: palette.Night,
  lamps: pairs("-3.4 -8, 8.2 3.4, -8.6 4.6"),
  woods: 0,
  edge,
  triangles: 1500,
  furnish(builder, glow) {
    moor(builder, glow, palette.Honey, ship);
    // It has come down through a shaft, and some daylight with it.
    const [x, y, z] = builder.at(ship);
    // x, y and z come from builder.at and are already mesh coordinates, so z isn't negated again.
    // Two upright cards cross at a right angle, so the beam keeps some width from whichever side
    // one looks.
    const beam = (wide: number, turned: boolean) =>
      card([x, y + 9, z], turned ? [0, 0, wide] : [wide, 0, 0], [0, 13, 0]);
    // The third card lies flat as the patch of light, 0.1 above the ground so that the two
    // surfaces don't flicker through each other.
    builder.add(merge(beam(6, false), beam(6, true), card([x, y + 0.1, z], [7, 0, 0], [0, 0, -7])), glow);

    // Twenty-two places on a circle of radius 33.5, just outside the edge. The half step puts the
    // first one at about 8 degrees.
    for (let i = 0; i < 22; i++) {
      const angle = ((i + 0.5) / 22) * Math.PI * 2;
      const spot: Spot = [Math.sin(angle) * (edge + 2.5), Math.cos(angle) * (edge + 2.5)];
      // Keeps the tunnels open. Only places 6 and 15 are left out: they lie at z -9.4, which is
      // 1.6 from the rails.
      if (Math.abs(spot[1] - railsAt) < 3.6) continue;
      builder.stand(crag(i, 5.2, 12 + (i % 4) * 2.4), spot, { up: -4 });
    }
    for (const [i, spot] of pairs("-16.8 21.2, 10.6 25.4, 29.4 4, -17.4 -20.7, 16.9 -21.1").entries())
      builder.stand(crag(i + 1, 1.7 + (i % 2) * 0.7, 5 + (i % 3) * 1.6), spot);
    stalactites(builder, pairs("-8 6, 5 12, -14 -2, 13 -4, 0 -4, -4 18, 9 -15, -9 -14, 20 12"));

    // The rails end at 27 on both sides, past the timber at 26.5 and short of the dark board at
    // 27.9, so their ends are inside the tunnels.
    rails(builder, -27, 27, railsAt);
    for (const side of [-1, 1] as const) tunnel(builder, glow, side);
    builder.stand(cart([palette.Sky, palette.Rose]), [-6, railsAt]);
    builder.stand(pitProps(6, 4.6), [4, -6.4], { turn: 0 });

    // The largest find of all has been left where it grew.
    builder.stand(crystals(palette.Sky, glow), [0, 3.4], { scale: 2.3 });
    builder.stand(crystals(palette.Rose, glow), [1.9, 1.9], { scale: 1.1, turn: 130 });
    const glints = [palette.Water, palette.Rose, palette.Sky];
    for (const [i, spot] of pairs("-7.4 23.6, 1.6 24.4, -12 -17, 12.6 -6, -20 -4, 8 19").entries()) {
      // Colours and sizes both go round in threes, so each colour has its own size: 0.9, 1.2 and
      // 1.5. Every second cluster also gets toadstools beside it.
      builder.stand(crystals(glints[i % 3], glow), spot, { turn: i * 67, scale: 0.9 + (i % 3) * 0.3 });
      if (i % 2) builder.stand(toadstools(palette.Water), [spot[0] + 1.5, spot[1] - 1.2], { turn: i * 50 });
    }
    // An almost flat disc of radius 4.6. It lies 0.22 below the ground level, where the pool is
    // dug 0.56 deep, so the water is about 0.34 deep in the middle. Not counting the rolling of
    // the ground, the bank is still higher than the water at the rim and hides it.
    const surface = lathe({
      profile: [[4.6, 0], [0, 0.001]],
      colour: mix(palette.Water, palette.Night, 0.3),
      sides: 16,
    }); // biome-ignore format: a profile in a line
    builder.nodes.push({
      name: "Pool",
      at: [pool[0], townGround - 0.22, -pool[1]],
      scale: [1, 1, 0.8],
      mesh: surface,
      material: water,
    });

    strewOre(builder, pairs("-8.6 -14, 9.4 -13.6, -17 -14, 18 -8"), caveRock);
    builder.stand(ore(21, ores[1], caveRock), [-3.6, -0.6]);
    for (const [i, spot] of pairs("-3 -3.4, -4.2 -2.6, 8.6 -9").entries())
      builder.stand(crate(i + 5, ores[i]), spot, { turn: i * 25 });
    // The first tent gets the second pair of colours, since i is 0 there. Both look towards the
    // middle.
    for (const [i, spot] of pairs("-13 5, -12.4 13").entries())
      builder.stand(tent(i ? [palette.Plum, palette.Honey] : [palette.Water, palette.Cream], 2.3), spot, {
        turn: towards(spot, [0, 0]),
      });
    builder.stand(
      stall([palette.Honey, palette.Plum], [palette.Sky, palette.Rose, palette.Honey]),
      [-8.4, 10.6],
      {
        turn: towards([-8.4, 10.6], [0, 0]),
      },
    );
  },
};

export const recipe: Recipe = {
  name: "camp35",
  async make(out) {
    out.write("assets/maps/camp35.glb", await (await makeTown(cave)).write());
  },
};
