// The maps of the matches for cores and gates: two halves, each the other turned half round.
import { pvpTeamOf } from "../../../src/game/rules/team-rules";
import { mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { banner } from "../maps/monuments";
import { circle, lane, type Spot, union } from "../maps/plan";
import { stone } from "../maps/plants";
import { pairs } from "../maps/points";
import { type Actor, placeActors } from "../missions/actors";
import { floorRing, makeField, treesRound } from "../missions/field";
import { boulder } from "../missions/outdoors";
import { flagstones } from "../missions/ruins";
import { keep } from "../missions/stands";
import { stoneWall, teamColours } from "../missions/walls";
import type { Recipe } from "../recipe";

const edge = 54;
const wallAt = -26;

/** The first team's half, in the south. Towers stand out of reach of all that the other team has. */
// biome-ignore format: one match a line
const halves: Readonly<Record<number, { readonly places: number; readonly things: readonly Actor[] }>> = {
  983: { places: 10, things: [["ManaCore", [0, -36]], ["GuardTower", [-10, -23]], ["GuardTower", [10, -23]]] },
  987: { places: 20, things: [["VictoryCore", [0, -36]], ["VictoryTower", [-10, -23]], ["VictoryTower", [10, -23]]] },
  988: { places: 24, things: [["WarGate", [0, wallAt]], ["GuardTower", [9, -33]], ["TargetPractice", [-9, -33]], ["TargetPractice_l", [-15, -37]], ["YardBug", [-18, -16]]] },
};

const ofTeam = (team: number, [x, z]: Spot): Spot => (team === 1 ? [x, z] : [-x, -z]);

function startsOf(code: number, places: number): Spot[] {
  return Array.from({ length: places }, (_, i) => {
    const nth = i % (places / 2);
    return ofTeam(pvpTeamOf(code, i + 1), [Math.ceil(nth / 2) * (nth % 2 ? 2 : -2) + 4, -43]);
  });
}

function furnishHalf(builder: MapBuilder, team: number, walled: boolean): void {
  const colour = teamColours[team - 1];
  const at = (x: number, z: number): Spot => ofTeam(team, [x, z]);
  const facing = team === 1 ? 180 : 0;
  builder.add(
    flagstones(at(0, -36), 2.6, 7.2, mix(mix(palette.Sand, palette.Bark, 0.1), palette.Stone, 0.4), team),
  );
  builder.add(floorRing(at(0, -36), 4.6, 4.86, mix(palette.Sand, colour, 0.55), 0.045));
  builder.stand(keep(colour), at(0, -62), { turn: facing });
  // Old walls have come down beside the road; the team's banners stand among them.
  for (const [i, [x, z]] of (walled ? [] : pairs("-8.6 -15, 8.8 -11, 9.4 -27.6, -9 -28.4, 17 -24")).entries())
    builder.stand(stone(i + team * 9, 1.1 + (i % 3) * 0.35), at(x, z));
  for (const [x, z] of pairs("-7.4 -13, 7.8 -18"))
    builder.stand(banner(colour, palette.Cream), at(x, z), { turn: facing });
  for (const x of [-7, 14]) builder.stand(banner(colour, palette.Cream), at(x, -47));
  builder.stand(boulder(team, 4), at(14, -6));
  builder.stand(stoneWall(8, 2.2, 0.9), at(-9, -7));
  if (!walled) return;
  for (const side of [-1, 1]) builder.stand(stoneWall(45, 4.2, 1), at(side * 26.2, wallAt));
  builder.apart(`WarFlag${team}`, banner(colour, palette.Cream), at(5.4, wallAt + 1.8));
}

export const recipe: Recipe = {
  name: "sieges",
  async make(out) {
    const sand = union(
      lane(
        [
          [0, -40],
          [0, 0],
          [0, 40],
        ],
        12,
      ),
      circle(0, -38, 14),
      circle(0, 38, 14),
    );
    const woods = treesRound(12, edge + 3);
    // Wheels and feet have worn the middle pale.
    const road = lane(pairs("0 -46, 1.2 -20, -1.2 0, 1.2 20, 0 46"), 5);
    for (const [code, { places, things }] of Object.entries(halves)) {
      const half = (team: number) => things.map(([name, spot]): Actor => [name, ofTeam(team, spot)]);
      const field = await makeField({
        seed: 30,
        edge,
        patches: [
          { shape: sand, colour: mix(palette.Sand, palette.Bark, 0.14) },
          { shape: road, colour: palette.Sand },
        ],
        // None before the keeps.
        trees: {
          round: woods.round.filter(([x]) => Math.abs(x) > 12),
          pine: woods.pine.filter(([x]) => Math.abs(x) > 12),
        },
        tufts: 22,
        bare: sand,
        starts: startsOf(Number(code), places),
        async furnish(builder) {
          for (const team of [1, 2])
            furnishHalf(
              builder,
              team,
              things.some(([name]) => name === "WarGate"),
            );
          await placeActors(builder, { 1: half(1), 2: half(2) }, [0, 0]);
        },
      });
      out.write(`assets/maps/m${code}.glb`, await field.write());
    }
  },
};
