// The maps that are played in another body: a yard of posts, a sea floor with its marches, and the plain of two gods.
import { swimScript } from "../../../src/game/rules/swim-script";
import { paintedMaterial } from "../kit/glb";
import { type Mesh, merge, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, tube } from "../kit/shapes";
import type { MapBuilder } from "../maps/builder";
import { banner } from "../maps/monuments";
import { circle, type Spot, towards } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs } from "../maps/points";
import { close } from "../maps/town";
import { type Actor, placeActors } from "../missions/actors";
import { marches, pathMarkers, pathPoint, racks, seaFloor } from "../missions/deep-plan";
import { type FieldSpec, floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { boulder, cairn, reeds } from "../missions/outdoors";
import { stoneWall } from "../missions/walls";
import type { Recipe } from "../recipe";
import { inScene, warpSpots } from "../scripts/body-stages";
import { writeScripts } from "../scripts/bundle";

const standing = (name: string, spots: string): Actor[] => pairs(spots).map((spot) => [name, spot]);

const tinYard: FieldSpec = {
  seed: 8,
  edge: 24,
  patches: [{ shape: circle(0, 0, 19), colour: mix(palette.Stone, palette.Sand, 0.5) }],
  trees: treesRound(12, 28),
  bare: circle(0, 0, 19),
  starts: pairs("0 -12, -3 -13, 3 -13"),
  async furnish(builder) {
    for (const [i, spot] of ring(8, 21, 0, 0.5).entries()) {
      const turn = towards(spot, [0, 0]);
      builder.stand(i % 2 ? banner(palette.Water, palette.Cream) : stoneWall(9, 2, 0.8), spot, { turn });
    }
    builder.add(floorRing([0, 0], 9.6, 10, palette.Honey));
    // Pairs for the arms, and a row for the drill.
    const posts = standing("TrainingPost", "-0.7 -5, 0.7 -5, -7 0, -7 1.4, 7 0, 7 1.4, 0 5, 0 6.4");
    await placeActors(builder, { 5: posts }, [0, -12]);
  },
};

const twoGods: FieldSpec = {
  seed: 9,
  edge: 42,
  base: mix(palette.Leaf, palette.Honey, 0.5),
  patches: [
    { shape: circle(-9, -12, 8), colour: palette.Apricot },
    { shape: circle(9, -12, 8), colour: mix(palette.Sky, palette.Cream, 0.4) },
  ],
  trees: treesRound(14, 46),
  bare: circle(0, -12, 17),
  starts: pairs("-9 -12, 9 -12"),
  async furnish(builder) {
    for (const [i, [x, z]] of warpSpots.entries()) {
      builder.add(floorRing([x, z], 2.4, 3, palette.Sky));
      builder.stand(cairn(i), [1.15 * x, 1.15 * z], { scale: 2 });
    }
    await placeActors(
      builder,
      { 5: standing("Pebblit", "-30 8, -16 22, -4 32, 8 28, 20 18, 32 4") },
      [0, -12],
    );
  },
};

/** Its head is toward -z. */
const fish = (colour: Colour): Mesh =>
  merge(
    blob({ size: [0.6, 0.85, 1.4], colour, detail: 0 }),
    place(blob({ size: [0.12, 0.9, 0.55], colour: palette.Cream, detail: 0 }), { at: [0, 0, 0.85] }),
    ...[-0.24, 0.24].map((x) =>
      place(blob({ size: [0.16, 0.16, 0.16], colour: palette.Ink, detail: 0 }), { at: [x, 0.12, -0.35] }),
    ),
  );

const school = (colour: Colour): Mesh =>
  merge(
    ...pairs("0 0.4, -1.1 -0.3, 1.1 -0.2, -0.7 1.2, 0.8 1.3").map(([x, y], i) =>
      place(fish(colour), { at: [x, y, i === 0 ? -1 : 0.5 * i - 0.6], scale: i === 0 ? 1.5 : 1 }),
    ),
  );

const trident = (): Mesh =>
  merge(
    box({ size: [0.14, 2.2, 0.14], colour: palette.Honey, bevel: 0 }),
    place(box({ size: [1.1, 0.14, 0.14], colour: palette.Honey, bevel: 0 }), { at: [0, 2, 0] }),
    ...[-0.48, 0, 0.48].map((x) =>
      place(box({ size: [0.18, 0.9, 0.14], colour: palette.Cream, bevel: 0, taper: [0.1, 0.1] }), {
        at: [x, 2.1, 0],
      }),
    ),
  );

function furnishSea(builder: MapBuilder): void {
  // The wall must reach from the floor to the surface.
  for (const height of [0, 15]) close(builder, 56, 28, seaFloor + height);
  for (const [i, spot] of [...ring(7, 20, 6), ...ring(10, 51, 2, 0.3)].entries()) {
    const beside: Spot = [spot[0] + 4, spot[1] + 2];
    builder.stand(boulder(i, 5 + (i % 3) * 2), spot, { turn: i * 50 });
    builder.stand(i % 2 ? reeds() : bush(i, 1.2, [palette.Rose, palette.Apricot][(i / 2) % 2]), beside, {
      scale: 3,
    });
  }
  for (let i = 0; i < pathMarkers; i += 1) {
    const [x, , z] = inScene(pathPoint(i));
    // biome-ignore format: a stalk
    const stalk = tube({ path: [[0, 0, 0], [0.2, 0.8, 0], [0, 1.4, 0]], radius: 0.08, colour: palette.Pine, sides: 4, round: false });
    const lamp = place(blob({ size: [0.7, 0.7, 0.7], colour: palette.Honey, detail: 0 }), {
      at: [0, 1.6, 0],
    });
    builder.add(place(merge(stalk, lamp), { at: [x, seaFloor, z] }));
  }
  const colours = [palette.Apricot, palette.Rose, palette.Honey];
  for (const [i, { from, type }] of marches.entries())
    builder.nodes.push({
      name: `March${i + 1}`,
      at: inScene(pathPoint(from)),
      mesh: [[school(colours[type]), paintedMaterial]],
    });
  for (const [i, at] of racks.entries())
    builder.nodes.push({ name: `Rack${i + 1}`, at: inScene(at), mesh: [[trident(), paintedMaterial]] });
}

const deepPatrol: FieldSpec = {
  seed: 6,
  edge: 56,
  relief: (_x, _z, height) => height - missionGround + seaFloor,
  base: mix(palette.Sand, palette.Water, 0.2),
  flowers: [palette.Rose, palette.Apricot],
  bare: circle(0, 0, 1),
  starts: pairs("-10 -37, -11 -40, -11 -34"),
  middle: [14, -37],
  furnish: furnishSea,
};

export const recipe: Recipe = {
  name: "body-missions",
  async make(out) {
    for (const [name, field] of Object.entries({ m801: tinYard, m963: deepPatrol, m992: twoGods }))
      out.write(`assets/maps/${name}.glb`, await (await makeField(field)).write());
    await writeScripts(out, "components", {
      [swimScript.march]: new URL("../scripts/components/annonite-march.ts", import.meta.url),
      [swimScript.gui]: new URL("../scripts/components/annonite-gui.ts", import.meta.url),
      [swimScript.pickUp]: new URL("../scripts/components/pick-up-icon.ts", import.meta.url),
    });
  },
};
