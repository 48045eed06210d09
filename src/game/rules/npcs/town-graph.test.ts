import { expect, test } from "vitest";
import type { TownInteract } from "../static-data";
import { buildTownGraph, cheapestHop } from "./town-graph";

const exit = (town: number): TownInteract => ({ kind: "exit", name: "Gate", pos: [0, 0, 0], town });
const pilot: TownInteract = { kind: "gui", name: "Gaza", pos: [0, 0, 0], gui: "TransportGui" };
const town = (...interact: TownInteract[]) => ({ start: {}, interact });
const graph = buildTownGraph({
  1: town(exit(2), exit(99), pilot),
  2: town(exit(3)),
  3: town(exit(4)),
  4: town(exit(32)),
  32: town(pilot),
});

test.for([
  ["at home there is no hop", 1, 1, [0, undefined]],
  ["three exits start with the first", 1, 4, [3, 2]],
  ["a flight beats four exits", 1, 32, [3, 32]],
  ["the airship flies only to its camps", 32, 1, null],
  ["an exit to an unknown town is none", 1, 99, null],
] as const)("%s", ([, from, to, wanted]) => {
  const hop = cheapestHop(graph, from, to);
  expect(hop && [hop.cost, hop.edge?.to]).toEqual(wanted);
});
