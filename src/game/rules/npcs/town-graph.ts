// How the towns hang together by exits and airships, and the first hop of the cheapest way from one to another.
import { translate } from "../../../core/text";
import { airshipCamps } from "../economy/airship";
import type { StaticData, TownInteract } from "../static-data";

export interface TownEdge {
  readonly to: number;
  readonly via: "exit" | "fly";
  /** The exit, or the pilot. */
  readonly entry: TownInteract;
}

export type TownGraph = ReadonlyMap<number, readonly TownEdge[]>;

export interface Hop {
  readonly cost: number;
  /** Null when the player is there already. */
  readonly edge: TownEdge | null;
}

const costs = { exit: 1, fly: 3 };

export function buildTownGraph(towns: StaticData["towns"]): TownGraph {
  const camps = airshipCamps.map(({ town }) => town).filter((town) => Object.hasOwn(towns, town));
  return new Map(
    Object.entries(towns).map(([id, { interact = [] }]) => {
      const exits = interact.flatMap((entry): TownEdge | [] => {
        const { kind, town: to } = entry;
        return kind === "exit" && to && Object.hasOwn(towns, to) ? { to, via: "exit", entry } : [];
      });
      const flights = interact
        .filter(({ gui }) => gui === "TransportGui")
        .flatMap((entry) => camps.map((to): TownEdge => ({ to, via: "fly", entry })))
        .filter(({ to }) => to !== Number(id));
      return [Number(id), [...exits, ...flights]];
    }),
  );
}

/** Among ways of one cost, the one found first. */
export function cheapestHop(graph: TownGraph, from: number, to: number): Hop | null {
  const start = { town: from, cost: 0, edge: null };
  const open: (Hop & { readonly town: number })[] = [start];
  const known = new Map([[from, 0]]);
  for (let next = open.shift(); next; next = open.sort((a, b) => a.cost - b.cost).shift()) {
    if (next.town === to) return { cost: next.cost, edge: next.edge };
    for (const edge of graph.get(next.town) ?? []) {
      const cost = next.cost + costs[edge.via];
      if (cost >= (known.get(edge.to) ?? Number.POSITIVE_INFINITY)) continue;
      known.set(edge.to, cost);
      open.push({ town: edge.to, cost, edge: next.edge ?? edge });
    }
  }
  return null;
}

export function hopText({ to, via, entry }: TownEdge, townName: (id: number) => string): string {
  const values = { to: townName(to) };
  if (via === "fly") return translate("→ บินกับ Gaza ไป {to}", values);
  if (entry.name === "WarpAltar") return translate("→ ใช้แท่นวาร์ปไป {to}", values);
  return translate(entry.name.endsWith("Icon") ? "→ ใช้ประตูไป {to}" : "→ เดินไป {to}", values);
}
