// Echo Cave: its mouth with the way to the tunnel, and the hall of the Pebblit King.
import type { GlbMaterial } from "../kit/glb";
import { paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { fireflies } from "../maps/festoons";
import { lifeAltar } from "../maps/furniture";
import { water } from "../maps/materials";
import { circle, lane, rectangle, type Shape, type Spot, union } from "../maps/plan";
import { bud } from "../maps/plants";
import { pairs } from "../maps/points";
import { bankOf, pondSurface } from "../maps/shores";
import { standPerson } from "../maps/town";
import { placeActors } from "../missions/actors";
import { caveRock, crag, crystals, drip, stillRim } from "../missions/caves";
import { type FieldSpec, floorRing, makeField, ring } from "../missions/field";
import { hideTreasure } from "../missions/finds";
import { cairn, shelf, toadstools } from "../missions/outdoors";
import { beam, oldLever, sinkingGate } from "../missions/works";
import type { Recipe } from "../recipe";
import { caveMouth, kingsHall } from "../scripts/places";

const edge = 30;
const gravel = mix(palette.Stone, palette.Plum, 0.25);
const glints = [palette.Sky, palette.Rose, palette.Water];

/** What both caves have: a wall of crags with a gap to the north, and crystals to see by. */
function line(builder: MapBuilder, glow: GlbMaterial, lights: readonly Spot[]): void {
  for (const [i, spot] of ring(26, edge + 2.5, 0.8, 0.5).entries())
    builder.stand(crag(i, 4.4, 11 + (i % 4) * 2.2), spot, { up: -1 });
  for (const [i, spot] of lights.entries()) {
    // Only those at the walls are taller than a hero, who would be hidden behind one in a fight.
    const scale = Math.hypot(...spot) > 18 ? 1 + (i % 3) * 0.3 : 0.5;
    builder.stand(crystals(glints[i % 3], glow), spot, { turn: i * 67, scale });
    if (i < 3) drip(builder, i + 1, [spot[0] - 2.4, spot[1] + 2]);
    if (i % 2) builder.stand(toadstools(palette.Water), [spot[0] + 1.6, spot[1] - 0.8], { turn: i * 50 });
  }
  fireflies(builder, glow, [lights[1], lights[4]]);
}

const cave = (
  seed: number,
  ways: Shape,
  spec: Pick<FieldSpec, "starts" | "spawns" | "patches" | "furnish">,
) =>
  makeField({
    ...spec,
    seed,
    edge,
    rock: palette.Night,
    base: mix(caveRock, palette.Night, 0.25),
    patches: [{ shape: ways, colour: gravel }, ...(spec.patches ?? [])],
    tufts: 0,
    bare: ways,
  });

function makeMouth(): Promise<MapBuilder> {
  const { start, firefly, tunnel } = caveMouth;
  const spawns = pairs("-11 8, 10 12");
  const ways = union(
    lane(pairs("0 -30, 0 -18, -2 -6, 1.5 8, 0 30"), 4),
    ...spawns.map((at) => circle(...at, 5)),
  );
  return cave(21, ways, {
    starts: [start],
    spawns,
    async furnish(builder, glow) {
      line(builder, glow, pairs("-4.6 -13, 5 -6, -6 1, 16 6, -17 13, -5 23, 5 23, 17 -14, -20 -8"));
      for (const [i, spot] of pairs("-11 -8, 11 -11, 20.5 18.4, -9 18, 26.5 -2.4").entries())
        builder.stand(crag(i, 0.9 + (i % 2) * 0.1, 4 + (i % 3) * 1.5), spot);
      for (const side of [-1, 1]) builder.stand(crag(side + 2, 2, 8), [side * 4.4, tunnel[1] + 1]);
      const lintel = beam([9, 1.8, 2.4], [0, 0, 0], caveRock);
      builder.stand({ mesh: paintLight(lintel) }, [0, tunnel[1] + 1], { up: 4.4 });
      const dark = beam([6, 5, 0.4], [0, 0, 0], [0.02, 0.02, 0.04]);
      builder.stand({ mesh: dark, solid: dark }, [0, tunnel[1] + 1.6]);
      // It drips from the roof onto the path.
      for (const [i, spot] of pairs("1.2 -20, -2.6 -14.6, 0.4 -8.4, -3 -1.6, 1.8 4.6").entries())
        builder.add(
          place(
            pondSurface((angle) => 0.8 + (i % 3) * 0.22 + Math.sin(angle * 2 + i) * 0.2, 10, stillRim),
            {
              at: builder.at(spot, 0.04),
            },
          ),
          water,
        );
      for (let i = 0; i < 34; i++) {
        const [z, side] = [i * 0.95 - 22, i % 2 ? 1 : -1];
        const size = [0.34 + (i % 4) * 0.09, 0.22, 0.3] as const;
        const pebble = bud(size, mix(caveRock, palette.Stone, 0.2 + (i % 3) * 0.2));
        const x = side * (2.1 + Math.sin(i * 4.7) * 0.9) - 1;
        builder.add(place(pebble, { at: builder.at([x, z], 0.03), turn: [0, i * 50, 0] }));
      }
      builder.stand(shelf(3.4, 1, gravel), [-19, 2], { turn: 90 });
      hideTreasure(builder, 2, [-19, 2], 1);
      await standPerson(builder, "Firefly_npc", "Firefly1", firefly, start);
    },
  });
}

function makeHall(): Promise<MapBuilder> {
  const { start, altar, lever, gate, pool, king } = kingsHall;
  const ways = union(
    lane(pairs("0 -30, 0 -18, 1 -8, 0 5, 0 14"), 4),
    circle(...king, 8),
    circle(...altar, 3),
  );
  return cave(22, ways, {
    starts: [start],
    patches: [...bankOf(rectangle(...pool, 6.4, 6.4, 0, 1.6), 0.9, caveRock)],
    async furnish(builder, glow) {
      line(
        builder,
        glow,
        pairs("4.6 -17, -5 1.6, 7.4 2.4, 11 -9, 19 -16, -17 -9, -8 24, 8 24, -13 14, 14 13"),
      );
      sinkingGate(builder, "CaveGate", gate, 5, 3.2);
      for (const side of [-1, 1]) {
        for (let i = 0; i < 7; i++)
          builder.stand(crag(i + side + 1, 2.3, 5.5 + (i % 3) * 1.4), [
            side * (5.2 + i * 3.7),
            gate[1] + 1.2,
          ]);
        builder.wall([side * 17, gate[1] + 0.6], [28, 6, 1]);
      }
      oldLever(builder, lever);
      builder.apart("LifeAltar", lifeAltar(glow), altar);
      builder.nodes.push({ name: "Pool", at: builder.at(pool) });
      const surface = pondSurface((angle) => 3.2 + 0.4 * Math.sin(2 * angle) ** 2, 20, stillRim);
      builder.add(place(surface, { at: builder.at(pool, 0.05) }), water);
      builder.add(floorRing(king, 5, 5.5, palette.Honey));
      for (const [i, spot] of pairs("-4 27, 0 28, 4 27").entries())
        builder.stand(cairn(i), spot, { scale: 1.6 });
      const guards = pairs("-9 -3, -1 -1, 8 -4").map((spot) => ["Pebblit", spot] as const);
      await placeActors(builder, { 5: guards }, start);
    },
  });
}

export const recipe: Recipe = {
  name: "m201",
  async make(out) {
    out.write("assets/maps/m201_1.glb", await (await makeMouth()).write());
    out.write("assets/maps/m201_2.glb", await (await makeHall()).write());
  },
};
