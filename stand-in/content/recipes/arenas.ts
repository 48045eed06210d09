// The maps of the matches: a ring of sand, of stone or of boards in several sizes, walls in it, a gate for each team, and people all round.
import { pvpTeamOf, pvpTeamRules } from "../../../src/game/rules/team-rules";
import { emptyMesh, type Mesh, merge, paint, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, lathe, slab } from "../kit/shapes";
import type { MapBuilder, Thing } from "../maps/builder";
import { flagsOn } from "../maps/festoons";
import { paper } from "../maps/materials";
import { circle, curve, lane, oval, type Shape, type Spot, towards, union } from "../maps/plan";
import { roundTree } from "../maps/plants";
import { pairs } from "../maps/points";
import { footprints } from "../maps/tracks";
import { floorRing, makeField, missionGround, ring } from "../missions/field";
import { ropedPosts } from "../missions/ropes";
import { column, flagstones } from "../missions/ruins";
import { benches } from "../missions/stands";
import { missions } from "../missions/table";
import { stoneWall, teamColours } from "../missions/walls";
import { beam, timber } from "../missions/works";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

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
  /** What lies on it in place of rings. */
  readonly worn?: (radius: number) => readonly Shape[];
  /** One piece of what stands round it, along x. */
  readonly edge: (long: number, i: number) => Thing;
  /** Leaves the view open from one team's home to another's. */
  readonly cover: (size: number) => readonly (readonly [thing: Thing, spot: Spot, turn: number])[];
  readonly laid?: (radius: number) => Mesh;
  /** On both halves alike. */
  readonly tracks?: (radius: number) => Mesh;
}

const paving = mix(palette.Stone, palette.Sand, 0.25);
const board = mix(timber, palette.Sand, 0.35);

/** From gate to gate: round the palisades, and between them. Others run the same ways from the other side. */
const runs = [
  pairs("0 -1, -0.26 -0.5, -0.44 0, -0.2 0.5, 0 1"),
  pairs("-0.1 -0.62, 0 -0.2, 0.03 0.24, 0.14 0.66"),
];

const floors = {
  sand: {
    colours: [mix(palette.Sand, palette.Cream, 0.12), mix(palette.Sand, palette.Bark, 0.13)],
    worn: (radius) => [
      union(
        ...[-radius, radius].flatMap((scale) =>
          runs.map((run) =>
            lane(
              run.map(([x, z]): Spot => [x * scale, z * scale]),
              radius * 0.13,
            ),
          ),
        ),
        oval(0, 0, radius * 0.3, radius * 0.2),
      ),
    ],
    tracks: (radius) =>
      merge(
        ...runs.map((run) => {
          const points = curve(run, 3).map(([x, z]): Spot => [x * radius, z * radius]);
          return footprints(points, ([x, z]) => [x, 0.02, -z], mix(palette.Sand, palette.Bark, 0.34), 1.2);
        }),
      ),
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

/** What is pulled aside when a match begins: a painted pole between two posts. */
function barrier(long: number, colour: Colour): Thing {
  const stripes = Array.from({ length: 7 }, (_, i) =>
    beam([long / 7, 0.2, 0.2], [((i + 0.5) / 7 - 0.5) * long, 0.72, 0], i % 2 ? palette.Cream : colour),
  );
  const posts = [-1, 1].map((side) => beam([0.34, 1.3, 0.34], [(side * long) / 2, 0, 0]));
  return {
    mesh: paintLight(merge(...stripes, ...posts), { shade: 0.4 }),
    solid: box({ size: [long, 0.9, 0.7], bevel: 0 }),
  };
}

/** Through it a team comes to the ring: two towers of trunks under its colour, and its shield between them. */
function teamGate(colour: Colour): Thing {
  const towers = [-1, 1].map((side) =>
    place(
      merge(
        lathe({ profile: pairs("0.95 0, 0.8 4.3, 0 4.3"), colour: timber, sides: 6, crease: 25 }),
        lathe({ profile: pairs("0 4.3, 1.35 4.2, 0 6.3"), colour, sides: 6, crease: 25 }),
        ...[0.9, 2.9].map(
          (y) =>
          lathe({ profile: [[0.98, y], [0.94, y + 0.3]], colour: palette.Honey, sides: 6 }), // biome-ignore format: a hoop
        ),
      ),
      { at: [side * 3.1, 0, 0] },
    ),
  );
  const cloth = [-2, -1, 0, 1, 2].map((i) =>
    place(
      slab({
        outline: pairs("-0.44 1.2, -0.44 0.2, 0 -0.2, 0.44 0.2, 0.44 1.2"),
        depth: 0.1,
        colour: i % 2 ? palette.Cream : colour,
      }),
      { at: [i * 0.9, 2.7, 0] },
    ),
  );
  const shield = lathe({ profile: pairs("1.15 0, 0.9 0.16, 0.3 0.2, 0 0.4"), colour: palette.Honey, sides: 8, crease: 25 }); // biome-ignore format: a shield
  return {
    mesh: paintLight(
      merge(
        ...towers,
        beam([6, 0.4, 0.5], [0, 3.8, 0], palette.Bark),
        ...cloth,
        place(shield, { at: [0, 4.6, 0.2], turn: [90, 0, 0] }),
      ),
      { shade: 1 },
    ),
  };
}

/** The most benches that the picture of a large arena can bear. */
const mostBenches = 14;

/** What stands between two gates: what closes the ring, flags, guests, trees. What is alike on all sides is made once and turned. */
function closeRing(builder: MapBuilder, code: number, teams: number, radius: number, floor: Floor): void {
  const turned = (share: number, out: number): Spot => {
    const angle = Math.PI + share * ((Math.PI * 2) / teams);
    return [Math.sin(angle) * out, Math.cos(angle) * out];
  };
  const parts: Mesh[] = floor.tracks ? [floor.tracks(radius)] : [];
  const set = (mesh: Mesh, spot: Spot) =>
    parts.push(place(mesh, { at: [spot[0], 0, -spot[1]], turn: [0, towards(spot, [0, 0]), 0] }));

  const pieces = Math.round(radius / teams);
  const long = 2 * radius * Math.tan(Math.PI / (pieces * teams));
  for (let i = 1; i < pieces; i++) set(floor.edge(long + 0.1, i).mesh, turned(i / pieces, radius + 0.4));
  // Nobody sits behind whoever comes through a gate.
  const away = radius + 4;
  const aside = (5.4 / away) * (teams / (Math.PI * 2));
  const room = 1 - 2 * aside;
  const metres = (room * away * Math.PI * 2) / teams;
  const count = Math.min(Math.floor(metres / 9), Math.floor(mostBenches / teams));
  const flags: Mesh[] = [];
  for (let i = 0; i <= count; i++) {
    const [pole, next] = [i, i + 1].map((k) => turned(aside + (room * k) / count, radius + 3.4));
    set(beam([0.16, 4.9, 0.16], [0, 0, 0], palette.Cream), pole);
    if (i === count) continue;
    const up = 4.7 - townGround;
    const line = flagsOn([...pole, up], [...next, up], [palette.Cream, palette.Honey, palette.Rose], 10, 0.6);
    parts.push(line.rope);
    flags.push(line.flags);
  }
  const side: Thing = { mesh: merge(...parts), parts: [[merge(...flags), paper]] };

  const guests = Array.from({ length: Math.max(4, teams) }, (_, i) =>
    benches(i + code, Math.min(8.4, metres / count - 0.7), teamColours[i % teams]),
  );
  const trees = [0, 1].map((kind): Thing => ({ mesh: roundTree(code + kind, 6, undefined, false).mesh }));
  for (let team = 0; team < teams; team++) {
    for (const [i, share] of (teams > 2 ? [0.3, 0.8] : [0.14, 0.32, 0.5, 0.64, 0.86]).entries())
      builder.apart(
        `Tree${team + 1}_${i + 1}`,
        trees[i % 2],
        turned(team + share, radius + 12 + (i % 2) * 3),
        {
          turn: i * 80 + team * 50,
        },
      );
    builder.apart(`Side${team + 1}`, side, [0, 0], { turn: (-360 * team) / teams });
    for (let i = 0; i < pieces; i++) {
      const spot = turned(team + i / pieces, radius + 0.4);
      const piece = i === 0 ? barrier(long, teamColours[team]) : floor.edge(long + 0.1, i);
      if (i === 0) builder.stand(piece, spot, { turn: towards(spot, [0, 0]) });
      else if (piece.solid)
        builder.block(place(piece.solid, { at: builder.at(spot), turn: [0, towards(spot, [0, 0]), 0] }));
    }
    for (let i = 0; i < count; i++) {
      const spot = turned(team + aside + (room * (i + 0.5)) / count, away);
      // Each sits on the side of those whose colour he wears.
      const own = (team + (i < count / 2 ? 0 : 1)) % teams;
      const bench = guests[(own + (i % 2) * teams) % guests.length];
      builder.apart(`Bench${team + 1}_${i + 1}`, bench, spot, { turn: towards(spot, [0, 0]) });
    }
    const gate = turned(team, radius + 4.6);
    builder.stand(teamGate(teamColours[team]), gate, { turn: towards(gate, [0, 0]) });
  }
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
  const ground = union(
    circle(0, 0, radius + 0.6),
    ...ring(teams, 1, 0, teams / 2).map(
      ([x, z]) =>
      lane([[x * radius, z * radius], [x * (radius + 12), z * (radius + 12)]], 4.4), // biome-ignore format: a way in
    ),
  );
  // Stone and boards are worn in rings.
  const worn = floor.worn?.(radius) ?? [0.8, 0.62, 0.42, 0.2].map((share) => circle(0, 0, radius * share));
  const homes = ring(teams, radius - 5, 0, teams / 2);
  const field = await makeField({
    seed: 8,
    // The unseen wall stands well behind the stones, so that it doesn't push the camera.
    edge: radius + 3,
    patches: [ground, ...worn].map((shape, i) => ({
      shape,
      colour: floor.colours[i % 2] ?? palette.Sand,
      play: 0.3,
    })),
    groundTriangles: 700,
    tufts: 24,
    woods: 7,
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
      closeRing(builder, code, teams, radius, floor);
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
