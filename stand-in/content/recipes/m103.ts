// Silent Mill: the yard with its wheel, the mill's inside, the millstone, and the crane of the opening shot.
import { makeSkeleton } from "../heroes/skeleton";
import { type GlbMaterial, type GlbNode, writeGlb } from "../kit/glb";
import { merge, paintLight, place, turnToQuaternion } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { house } from "../maps/houses";
import { circle, lane, oval, rectangle, towards, union } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { barrel, board, crate, lantern, signpost } from "../maps/things";
import { standPerson } from "../maps/town";
import { placeActors } from "../missions/actors";
import { floorRing, makeField, ring, treesRound } from "../missions/field";
import { noCollision } from "../missions/finds";
import { boulder, reeds, shelf } from "../missions/outdoors";
import { stoneWall } from "../missions/walls";
import { beam, disc, oldLever, sacks, sinkingGate, timber, waterWheel } from "../missions/works";
import { box, circle as dot, flat, form, stroke } from "../pictures/draw";
import { frame } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import { letters } from "../pictures/letters";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";
import { millHouse, millYard } from "../scripts/places";
import { over, view } from "../scripts/stage-items";
import { wheelHeight } from "../scripts/stories";

const figure = "Mouse1";

function furnishYard(builder: MapBuilder, glow: GlbMaterial): void {
  const { gate, door, wheel, miller, start } = millYard;
  const mill = { seed: 3, wide: 13, deep: 8, floors: 2, roof: palette.Brick, chimney: true } as const;
  builder.stand(house(mill, glow), [0, 25.6]);
  builder.stand(house({ seed: 6, wide: 6, deep: 6, roof: palette.Plum, gable: false }, glow), [9.6, 25]);
  // A walled porch, which only the gate lets anybody into.
  sinkingGate(builder, "MillGate", gate, 4, 2.4);
  for (const x of [-2.5, 2.5]) builder.stand(stoneWall(4.6, 2.4, 0.6), [x, 19.6], { turn: 90 });
  builder.nodes.push(
    { name: "MillDoor", at: builder.at(door) },
    {
      name: "MillWheel",
      at: builder.at(wheel, wheelHeight),
      mesh: waterWheel(3),
      children: [noCollision("MillWheel")],
    },
  );
  builder.wall(wheel, [6, 6, 1.4]);
  standPerson(builder, "Miller_npc", figure, miller, start);
  for (const spot of pairs("-3.8 16.4, 3.8 16.4, -3 -9")) builder.stand(lantern(glow), spot);
  for (const [i, spot] of pairs("6 -10.4, -5.6 19.6, -8 18.6").entries())
    builder.stand(sacks(i), spot, { turn: i * 80 });
  for (const [i, spot] of pairs("7.6 -11.6, -9.6 20, 5.4 -8.6").entries())
    builder.stand(i % 2 ? barrel(i) : crate(i, palette.Honey), spot, { turn: i * 40 });
  for (const x of [-10.5, 10.5]) builder.stand(stoneWall(13, 0.9, 0.7), [x, -3]);
  for (const spot of pairs("13.6 18.4, 15.6 20.6, 6 18.6, 12 17.8")) builder.stand(reeds(), spot);
  for (const [i, spot] of pairs("-19 -3, 20 -2, -15 17, 19 12, -12 -17").entries())
    builder.stand(boulder(i, 2.2 + (i % 3) * 0.6), spot, { turn: i * 50 });
  for (const [i, spot] of pairs("-7 -13, 10 -16, -12 21").entries())
    builder.stand(bush(i, 1.7, palette.Moss, palette.Rose), spot);
  builder.stand(signpost([[80, palette.Honey]]), [-3.6, -14]);
  builder.stand(shelf(3.4), [-17, 6], { turn: 90 });
}

function makeYard(): Promise<MapBuilder> {
  const ways = union(lane(pairs("0 -40, -1 -28, 0 -18, 0.6 -8, 0 4, 0 21"), 3.4), oval(0, 9, 11, 8));
  const pond = oval(11.4, 20.4, 5.6, 2.6);
  return makeField({
    seed: 13,
    edge: 32,
    patches: [
      { shape: ways, colour: mix(palette.Sand, palette.Stone, 0.25) },
      { shape: pond, colour: palette.Water },
    ],
    trees: treesRound(15, 33),
    bare: union(ways, pond, rectangle(2, 25, 24, 10)),
    starts: [millYard.start],
    furnish: furnishYard,
  });
}

/** Empty nodes with a hero's bone names: the page puts a dressed hero on them. */
function bones(parent = "", [x, y, z]: readonly number[] = [0, 0, 0]): GlbNode[] {
  return makeSkeleton()
    .filter((joint) => joint.parent === parent)
    .map(({ name, at }) => ({ name, at: [at[0] - x, at[1] - y, at[2] - z], children: bones(name, at) }));
}

const roomRadius = 23;

async function furnishHouse(builder: MapBuilder, glow: GlbMaterial): Promise<void> {
  const { start, gate, lever, plate, guest, miller, lamps, backDoor } = millHouse;
  const pieces = 12;
  const long = 2 * roomRadius * Math.tan(Math.PI / pieces);
  for (const spot of ring(pieces, roomRadius + 0.4))
    builder.stand(stoneWall(long + 0.2, 6.5, 0.8), spot, { turn: towards(spot, [0, 0]) });
  for (const spot of ring(pieces, roomRadius, 0, 0.5))
    builder.stand({ mesh: paintLight(beam([0.9, 8, 0.9], [0, 0, 0]), { shade: 1 }) }, spot);
  builder.stand({ mesh: paintLight(beam([2.6, 3.4, 0.3], [0, 0, 0], palette.Brick)) }, [
    backDoor[0],
    -roomRadius + 0.1,
  ]);
  sinkingGate(builder, "GateIcon2", gate, 5, 3);
  for (const side of [-1, 1]) builder.stand(stoneWall(19.4, 3, 0.9), [side * 12.8, gate[1]]);
  oldLever(builder, lever);
  builder.apart("Lamp_rack", lantern(glow), lamps);
  for (const spot of pairs("7 6.8, -4 -17, 15 -4, -15 -4, 0 20")) builder.stand(lantern(glow), spot);
  builder.add(floorRing(plate, 0, 1.3, palette.Stone));
  builder.add(floorRing(plate, 1.3, 1.55, palette.Honey));
  builder.stand(board(2, 1.6), [plate[0], plate[1] + 2.4]);
  builder.stand({ mesh: paintLight(disc(0.7, 0.5, palette.Stone)) }, guest);
  builder.nodes.push(
    { name: "Plate", at: builder.at(plate) },
    {
      name: "Wolf",
      at: builder.at(guest, 0.5),
      turn: [0, towards(guest, start), 0],
      scale: 1.5,
      children: bones(),
    },
  );
  standPerson(builder, "Miller_npc", figure, miller, start);
  for (const [i, spot] of pairs("-10 6, 12 6, -7 18, 15 -14").entries())
    builder.stand(sacks(i), spot, { turn: i * 70, scale: 1.2 });
  for (const [i, spot] of pairs("-12.4 6.4, 14.4 6.2, 14 12, -17 -12").entries())
    builder.stand(i % 2 ? barrel(i) : crate(i, palette.Honey), spot, { turn: i * 40 });
  const thorns = pairs("-8 2.5, 0 3.5, 9 2.5, -5 18, 5 18").map((spot) => ["Thornling", spot] as const);
  await placeActors(builder, { 5: thorns }, start);
}

function makeHouse(): Promise<MapBuilder> {
  const floor = circle(0, 0, roomRadius + 2);
  return makeField({
    seed: 14,
    // The unseen wall stands well behind the stones, so that it doesn't push the camera.
    edge: roomRadius + 3,
    rock: palette.Night,
    base: mix(timber, palette.Sand, 0.35),
    patches: [
      { shape: rectangle(0, -2, 4.4, 42), colour: mix(palette.Stone, palette.Sand, 0.4) },
      { shape: circle(...millHouse.stone, 4.6), colour: mix(palette.Cream, palette.Sand, 0.4) },
    ],
    tufts: 0,
    groundTriangles: 600,
    bare: floor,
    starts: [millHouse.start],
    furnish: furnishHouse,
  });
}

function millstone(): Promise<Uint8Array> {
  const runner = merge(
    disc(1.35, 0.5, mix(palette.Stone, palette.Cream, 0.3)),
    beam([0.26, 1.3, 0.26], [0, 0, 0]),
    beam([1.9, 0.16, 0.16], [0.8, 0.9, 0]),
    place(disc(0.14, 0.4, palette.Brick), { at: [1.65, 0.9, 0] }),
  );
  const values = Array.from({ length: 13 }, (_, i) => turnToQuaternion([0, i * 90, 0]).toArray());
  const top = {
    name: "Runner",
    at: [0, 0.7, 0],
    mesh: paintLight(runner),
    children: [noCollision("Runner")],
  } as const;
  const drum = { name: "Drum", mesh: disc(1.6, 1.6, palette.Stone), extras: { collider: true } };
  return writeGlb({
    nodes: [
      {
        name: "Millstone",
        mesh: paintLight(disc(1.6, 0.7, palette.Stone), { shade: 0.4 }),
        children: [top, drum],
      },
    ],
    clips: [
      {
        name: "Millstone|turn",
        tracks: [
          { node: "Runner", path: "rotation", times: values.map((_, i) => i * 0.6), values: values.flat() },
        ],
      },
    ],
  });
}

/** From beside the wheel, over the Pebblits, back to the miller. */
function crane(): Promise<Uint8Array> {
  const keys = triples("15 4 9, 11 5.5 4, 6 6 -3, 3.4 4.6 -10, 2.4 3 -15").map(([x, up, z], i) =>
    view(over([x, z], up), over([7 - 1.4 * i, 22 - 2 * i], 3 - 0.6 * i)),
  );
  const times = keys.map((_, i) => i * 1.25);
  const [x, y, z, qx, qy, qz, qw] = keys[0];
  return writeGlb({
    nodes: [
      {
        name: "Crane",
        at: [x, y, z],
        turn: [qx, qy, qz, qw],
        extras: { defaultClip: "sweep", manual: true },
      },
    ],
    clips: [
      {
        name: "Crane|sweep",
        tracks: [
          { node: "Crane", path: "translation", times, values: keys.flatMap((key) => key.slice(0, 3)) },
          { node: "Crane", path: "rotation", times, values: keys.flatMap((key) => key.slice(3)) },
        ],
      },
    ],
  });
}

/** The room from above, with what to do there in its order. It needs no words. */
function plan(): string {
  const step = (n: number, mark: Sign, x: number, y: number): string =>
    sign(mark, x - 22, y - 22, 44) +
    form(dot(x - 26, y - 20, 12), "Honey", { line: 2 }) +
    letters(String(n), x - 26, y - 14, { size: 17, anchor: "middle" });
  return (
    frame(4, 4, 472, 292, 8) +
    flat(dot(240, 150, 124), "Sand") +
    stroke(dot(240, 150, 124), "Bark", 6) +
    stroke("M124 108H222M258 108H356", "Bark", 6) +
    flat(box(222, 104, 36, 8), "Brick") +
    step(1, "sword", 196, 170) +
    step(2, "hand", 296, 146) +
    step(3, "sword", 250, 68) +
    sign("gear", 280, 190, 36) +
    sign("book", 186, 214, 32)
  );
}

const pictures: readonly Picture[] = [
  ["res/gamegui/script/quill", 44, 44, sign("feather", 2, 2, 40)],
  ...["thai", "english"].map(
    (language): Picture => [`res/gamegui/tutorial/${language}/guide_103`, 480, 300, plan()],
  ),
];

export const recipe: Recipe = {
  name: "m103",
  async make(out) {
    out.write("assets/maps/m103_1.glb", await (await makeYard()).write());
    out.write("assets/maps/m103_2.glb", await (await makeHouse()).write());
    out.write("assets/prefabs/Millstone.glb", await millstone());
    out.write("assets/cameras/M103_MillYard1.glb", await crane());
    await hang(out, pictures);
  },
};
