// The maps of the matches: a ring of sand, of stone or of boards in several sizes, walls in it, each team under its own banners.
import { pvpTeamOf, pvpTeamRules } from "../../../src/game/rules/team-rules";
import { emptyMesh, type Mesh, merge, paint, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, lathe } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import { banner } from "../maps/monuments";
import { circle, type Spot, towards } from "../maps/plan";
import { pairs } from "../maps/points";
import { floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { ropedPosts } from "../missions/ropes";
import { column, flagstones } from "../missions/ruins";
import { benches } from "../missions/stands";
import { missions } from "../missions/table";
import { stoneWall, teamColours } from "../missions/walls";
import { beam, timber } from "../missions/works";
import type { Recipe } from "../recipe";

/** Metres across and what one fights on, by mission. */
const arenas: Readonly<Record<number, readonly [size: number, floor: keyof typeof floors]>> = {
  108: [40, "sand"],
  208: [24, "boards"],
  408: [46, "stone"],
  608: [52, "sand"],
  918: [34, "boards"],
  967: [36, "sand"],
  982: [60, "stone"],
  984: [60, "boards"],
  985: [60, "sand"],
  986: [60, "stone"],
  989: [60, "boards"],
};

/** Fought without cover. */
const waterFight = 967;

interface Floor {
  /** By turns, from the edge to the middle. */
  readonly colours: readonly [Colour, Colour];
  /** One piece of what stands round it, along x. */
  readonly edge: (long: number, i: number) => Thing;
  /** Leaves the view open from one team's home to another's. */
  readonly cover: (size: number) => readonly (readonly [thing: Thing, spot: Spot, turn: number])[];
  readonly laid?: (radius: number) => Mesh;
}

const paving = mix(palette.Stone, palette.Sand, 0.25);
const board = mix(timber, palette.Sand, 0.35);

const floors = {
  sand: {
    colours: [mix(palette.Sand, palette.Cream, 0.12), mix(palette.Sand, palette.Bark, 0.09)],
    edge: ropedPosts,
    cover: (size) => [-1, 1].map((side) => [palisade(size * 0.11), [side * size * 0.12, 0], 0]),
  },
  stone: {
    colours: [paving, mix(paving, palette.Plum, 0.12)],
    edge: (long) => stoneWall(long, 0.9, 0.7, true),
    // What is left of two walls, and a column at the open end of each.
    cover: (size) =>
      [-1, 1].flatMap((side) => [
        [stoneWall(size * 0.1, 2.2, 0.9), [side * size * 0.14, side * size * -0.03], side * 28],
        [column(side + 2, 1.5 + side * 0.5), [side * size * 0.065, side * size * 0.02], 0],
      ]),
    laid: (radius) =>
      merge(
        flagstones([0, 0], radius * 0.44, radius * 0.44 + 3.4, mix(paving, palette.Cream, 0.2)),
        flagstones([0, 0], radius - 2.6, radius - 0.2, mix(paving, palette.Cream, 0.1), 3),
      ),
  },
  boards: {
    colours: [mix(board, palette.Night, 0.5), mix(board, palette.Night, 0.5)],
    edge: (long, i) => ({
      mesh: paintLight(
        merge(
          beam(
            [long, 0.62, 0.16],
            [0, 0.2, 0],
            i % 2 ? palette.Cream : mix(palette.Brick, palette.Apricot, 0.3),
          ),
          beam([0.26, 1.05, 0.34], [long / 2, 0, 0]),
        ),
        { shade: 0.4 },
      ),
      solid: box({ size: [long, 0.9, 0.7], bevel: 0 }),
    }),
    cover: (size) =>
      [-1, 1].map((side) => [palisade(size * 0.1), [side * size * 0.13, side * size * 0.05], side * 24]),
    laid: boards,
  },
} satisfies Record<string, Floor>;

/** Trunks side by side, as tall as a stone wall. */
function palisade(long: number): Thing {
  const count = Math.max(4, Math.round(long / 0.52));
  const trunks = Array.from({ length: count }, (_, i) => {
    const tall = 2.05 + Math.sin(i * 2.7) * 0.16;
    const colour = mix(timber, i % 2 ? palette.Sand : palette.Plum, 0.12 + (i % 3) * 0.05);
    const profile = pairs(`0.3 0, 0.28 ${tall}, 0 ${tall + 0.4}`);
    return place(lathe({ profile, colour, sides: 6, crease: 35 }), {
      at: [((i + 0.5) / count - 0.5) * long, 0, 0],
    });
  });
  const rails = [0.6, 1.6].map((y) => beam([long, 0.16, 0.7], [0, y, 0], palette.Bark));
  return {
    mesh: paintLight(merge(...trunks, ...rails), { shade: 0.5 }),
    solid: box({ size: [long, 2.2, 0.7], bevel: 0 }),
  };
}

/** Full to the brim, beside each team's home. */
function waterTub(): Thing {
  const tub = lathe({
    profile: pairs("0.95 0, 1.1 0.85, 0.96 0.85, 0.93 0.7, 0.6 0.72, 0 0.7"),
    colour: mix(timber, palette.Sand, 0.15),
    sides: 10,
    crease: 30,
  });
  const hoop = lathe({ profile: pairs("1.05 0.5, 1.08 0.64"), colour: palette.Bark, sides: 10 });
  const full = paint(tub, ([x, y, z], _normal, now) =>
    y > 0.69 && Math.hypot(x, z) < 0.95
      ? mix(palette.Water, palette.Sky, Math.hypot(x, z) < 0.7 ? 0.5 : 0.15)
      : now,
  );
  return {
    mesh: paintLight(merge(full, hoop), { shade: 0.4 }),
    solid: box({ size: [1.9, 0.9, 1.9], bevel: 0 }),
  };
}

/** Planks from one side of a round stage to the other, over the dark below it. */
function boards(radius: number): Mesh {
  const mesh = emptyMesh();
  const rows = Math.round(radius * 1.7);
  const wide = (radius * 2) / rows;
  for (let row = 0; row < rows; row++) {
    const [low, high] = [
      (row / rows) * 2 * radius - radius + 0.03,
      ((row + 1) / rows) * 2 * radius - radius - 0.03,
    ];
    const reach = (x: number): number => Math.sqrt(Math.max(0, radius ** 2 - x ** 2));
    const joint = Math.sin(row * 2.4) * 0.5;
    for (const [from, to] of [
      [-1, joint - 0.02 / wide / radius],
      [joint + 0.02 / wide / radius, 1],
    ] as const) {
      const chance = Math.abs(Math.sin(row * 12.9 + from * 4.1) * 437) % 1;
      const colour = mix(board, chance > 0.5 ? palette.Cream : palette.Plum, Math.abs(chance - 0.5) * 0.3);
      const first = mesh.positions.length / 3;
      for (const [x, share] of [
        [low, from],
        [low, to],
        [high, to],
        [high, from],
      ] as const) {
        mesh.positions.push(x, missionGround + 0.02, -share * reach(x));
        mesh.normals.push(0, 1, 0);
        mesh.colours.push(...colour);
      }
      mesh.indices.push(first, first + 2, first + 1, first, first + 3, first + 2);
    }
  }
  return mesh;
}

/** A start point for every place that a member can get, side by side with those of his team. */
function startsOf(code: number, teams: number, radius: number): Spot[] {
  const players = missions[code]?.players ?? 2;
  const block = pvpTeamRules.get(code)?.block ?? 0;
  const places = block > 0 ? block * teams * Math.ceil(players / teams / block) : players;
  const taken = new Array<number>(teams).fill(0);
  return Array.from({ length: places }, (_, i) => {
    const side = (pvpTeamOf(code, i + 1) - 1) % teams;
    const nth = taken[side] ?? 0;
    taken[side] = nth + 1;
    const aside = Math.ceil(nth / 2) * (nth % 2 ? 2.2 : -2.2);
    const angle = Math.PI + (side / teams) * Math.PI * 2 + aside / radius;
    return [Math.sin(angle) * radius, Math.cos(angle) * radius];
  });
}

async function makeArena(code: number, size: number, floor: Floor): Promise<Uint8Array> {
  const teams = missions[code]?.teams ?? 2;
  const radius = size / 2;
  const ground = circle(0, 0, radius + 0.6);
  const homes = ring(teams, radius - 5, 0, teams / 2);
  const field = await makeField({
    seed: 8,
    // The unseen wall stands well behind the stones, so that it doesn't push the camera.
    edge: radius + 3,
    // Sand is raked in rings, and stone worn in them.
    patches: [1, 0.8, 0.62, 0.42, 0.2].map((share, i) => ({
      shape: i === 0 ? ground : circle(0, 0, radius * share),
      colour: floor.colours[i % 2] ?? palette.Sand,
      play: 0.3,
    })),
    trees: treesRound(11, radius + 13),
    bare: ground,
    starts: startsOf(code, teams, radius - 5),
    furnish(builder) {
      if (floor.laid) builder.add(floor.laid(radius));
      builder.add(floorRing([0, 0], radius * 0.42, radius * 0.42 + 0.22, palette.Cream, 0.045));
      for (const [team, home] of homes.entries())
        builder.add(
          floorRing(home, 2.9, 3.14, mix(floor.colours[0], teamColours[team] ?? palette.Plum, 0.6), 0.06),
        );
      if (code === waterFight)
        for (const [x, z] of pairs("-6 13.6, 6 13.6, -6 -13.6, 6 -13.6")) builder.stand(waterTub(), [x, z]);
      else for (const [thing, spot, turn] of floor.cover(size)) builder.stand(thing, spot, { turn });
      const pieces = Math.round(size / 2);
      const long = 2 * radius * Math.tan(Math.PI / pieces);
      for (const [i, spot] of ring(pieces, radius + 0.4).entries())
        builder.stand(floor.edge(long + 0.1, i), spot, { turn: towards(spot, [0, 0]) });
      // The benches stand behind the stones, but not behind whoever arrives: there is his camera.
      const gaps = teams > 2 ? homes.map((_, i) => (i + 0.5) / teams) : [0.18, 0.32, 0.68, 0.82];
      for (const [i, share] of gaps.entries()) {
        const angle = Math.PI * (1 + 2 * share);
        const spot: Spot = [Math.sin(angle) * (radius + 5.2), Math.cos(angle) * (radius + 5.2)];
        const guests = benches(
          i + code,
          Math.min(9, radius * 0.4),
          teamColours[Math.round(share * teams) % teams],
        );
        builder.stand(guests, spot, { turn: towards(spot, [0, 0]) });
      }
      for (let team = 0; team < teams; team++) {
        const colour = teamColours[team] ?? palette.Plum;
        for (const side of [-1, 1]) {
          const angle = Math.PI + (team / teams) * Math.PI * 2 + (side * 4.4) / radius;
          const spot: Spot = [Math.sin(angle) * (radius + 1.5), Math.cos(angle) * (radius + 1.5)];
          builder.stand(banner(colour, palette.Cream), spot, { turn: towards(spot, [0, 0]) });
        }
      }
    },
  });
  return field.write();
}

export const recipe: Recipe = {
  name: "arenas",
  async make(out) {
    for (const [code, [size, floor]] of Object.entries(arenas))
      out.write(`assets/maps/m${code}.glb`, await makeArena(Number(code), size, floors[floor]));
  },
};
