// Guild Plain: a wide meadow behind the stone ring, where guilds pitch their tents and hang out their colours.
import { type Colour, mix, palette } from "../kit/palette";
import { lifeAltar, mailbox, storageBox } from "../maps/furniture";
import { makeTown } from "../maps/make-town";
import { banner, campfire, tent } from "../maps/monuments";
import { circle, lane, rolling, type Spot, smooth, towards, union } from "../maps/plan";
import { bush, stone } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { layStreets } from "../maps/splat";
import { barrel, bench, crate, fence, stoneRing } from "../maps/things";
import { growWoods, spotOf, type Trees } from "../maps/town";
import { strawMan, target, weaponRack } from "../maps/training";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

const hearth = circle(0, 0, 7);
const ways = union(
  lane(pairs("0 -30, 2 -20, 0 0, -1 12"), 3.4),
  lane(pairs("0 0, 10 -3, 18 -6"), 2.8),
  lane(pairs("0 0, -8 2, -15 0"), 2.6),
  circle(0, -30, 6.4),
);

const height = (x: number, z: number): number => {
  const flat = smooth(0, 9, Math.min(hearth(x, z), ways(x, z)));
  const away = Math.hypot(x, z);
  return townGround + rolling(x, z, 6) * 0.7 * flat + smooth(46, 112, away) * (11 + rolling(x, z, 7) * 6);
};

const trees: Trees = {
  round: triples(
    "-26 -22 6, -30 -18 5.4, 27 -24 5.6, 31 20 6.2, 27 24 5.2, -32 16 5.8, 10 33 5.6, 38 -6 5.4, -40 -2 6",
  ),
  pine: triples("-24 30 6.6, -28 33 5.8, -20 34 6, 6 37 6.4, 40 10 6"),
  bright: [
    [palette.Honey, triples("-28 -26 5.2, 33 24 5")],
    [palette.Apricot, triples("30 -20 5, -35 19 5.2")],
  ],
};

// Tents stand in a half circle and look at the fire: place, cloth, flag.
const camps: readonly (readonly [Spot, Colour, Colour])[] = [
  [[-17, 15], palette.Brick, palette.Cream],
  [[-8, 22], palette.Honey, palette.Cream],
  [[4, 23], palette.Water, palette.Snow],
  [[15, 18], palette.Plum, palette.Sand],
  [[21, 8], palette.Leaf, palette.Cream],
  [[-22, 5], palette.Sky, palette.Snow],
];

export const recipe: Recipe = {
  name: "town31",
  async make(out) {
    const town = await makeTown({
      id: 31,
      height,
      patches: [{ shape: union(ways, hearth), colour: palette.Sand }],
      paved: union(ways, hearth, ...camps.map(([at]) => circle(...at, 3.4))),
      accent: palette.Brick,
      base: mix(palette.Leaf, palette.Honey, 0.06),
      trees,
      lamps: pairs("-4.6 -24, 4.8 -24.6, 6.4 6.2, -7 5.4, 11.6 -2.2"),
      flowers: [palette.Honey, palette.Brick, palette.Cream, palette.Sky],
      tufts: 210,
      shades: camps.map(([at]) => circle(...at, 3.3)),
      async ground(builder, land) {
        await layStreets(builder, land, {
          cobbled: circle(0, 0, 5),
          paths: union(ways, hearth),
          clover: union(circle(-22, -14, 15), circle(24, 14, 17), circle(14, -30, 12)),
        });
        growWoods(builder, land, 26, 31);
      },
      things: (glow) => ({ LifeAltar: lifeAltar(glow), Mailbox: mailbox(), StorageBox: null }),
      way: (_exit, glow) => stoneRing(glow),
      furnish(builder, glow, plan) {
        builder.stand(campfire(glow), [0, 0], { scale: 1.3 });
        for (const spot of pairs("3.4 2.2, -3.4 2.2, 0 -4.2"))
          builder.stand(bench(), spot, { turn: towards(spot, [0, 0]) });
        camps.forEach(([spot, first, second], i) => {
          builder.stand(tent([first, second], 2.5 + (i % 3) * 0.25), spot, { turn: towards(spot, [0, 0]) });
          const [x, z] = spot;
          const beside: Spot = [x * 0.84 - z * 0.17, z * 0.84 + x * 0.17];
          builder.stand(banner(first, second), beside, { turn: towards(beside, [0, 0]) });
        });
        storageBox(builder, spotOf(plan, "StorageBox"));
        for (const [i, spot] of pairs("-13.6 18.6, 12.4 20.6, 19.6 11.8").entries())
          builder.stand(i % 2 ? barrel(i) : crate(i, palette.Apricot), spot, { turn: i * 50 });
        for (const [i, spot] of pairs("-12 -20, 16 -18, 31 4, -34 8").entries())
          builder.stand(stone(i + 2, 1 + i * 0.3), spot);
        for (const [i, spot] of pairs("-9.4 -11, 9 -13, 24.6 -3").entries())
          builder.stand(bush(i + 2, 1.5, palette.Moss, palette.Rose), spot);
        // Straw men to try a sword on.
        for (const spot of pairs("24 -12, 27.4 -9.6, 27.6 -14"))
          builder.stand(strawMan(), spot, { turn: towards(spot, [18, -6]) });
        // What each guild trains with lies before its tent.
        const arms = "-12.6 11.6, -4.4 16.6, 7.4 17.6, 16.6 11.2, -16.6 8.2";
        for (const [i, spot] of pairs(arms).entries()) {
          const [, first, second] = camps[[0, 1, 2, 4, 5][i]];
          const thing = i % 2 ? target(first) : weaponRack(first, second);
          builder.stand(thing, spot, { turn: towards(spot, [0, -8]) });
        }
        for (const [i, spot] of pairs("-9.6 -14.6, 8.6 -17.4").entries())
          builder.stand(i ? target(palette.Brick) : weaponRack(palette.Water), spot, {
            turn: towards(spot, [0, -24]),
          });
        const yard = fence(pairs("21 17, 29 17, 32.5 11, 31 5.5"), (x, z) => height(x, -z));
        builder.add(yard.mesh);
        if (yard.solid) builder.block(yard.solid);
      },
    });
    out.write("assets/maps/town31.glb", await town.write());
  },
};
